#pragma once

#include "cxEditDefaults.h"

class TcxCustomEdit;

// Between an edit that stands alone and its data. This one has none: the value stays in the edit.
class TcxEditDataBinding {
public:
    explicit TcxEditDataBinding(TcxCustomEdit& edit) : Edit_(edit) {}
    virtual ~TcxEditDataBinding() = default;
    TcxEditDataBinding(const TcxEditDataBinding&) = delete;
    TcxEditDataBinding& operator=(const TcxEditDataBinding&) = delete;

    virtual Owned<TcxCustomEditDefaultValuesProvider> CreateDefaultValuesProvider() {
        return NewOwned<TcxCustomEditDefaultValuesProvider>(nullptr);
    }

    virtual bool CanModify() const { return true; }
    virtual bool AllowsEditing() { return true; } // asks the data to be edited
    virtual bool Modified() const;
    virtual void UpdateDisplayValue();
    virtual void PostValue(const TVariant& value) { Q_UNUSED(value) }

protected:
    TcxCustomEdit& Edit() const { return Edit_; }

private:
    TcxCustomEdit& Edit_;
};
