#pragma once

#include "Objects.h"
#include "Variant.h"

#include <functional>

class TCustomAction;

// What connects an editor with a value stored elsewhere. This base stores nothing.
class TcxCustomDataBinding : public TPersistent {
    Q_OBJECT

public:
    virtual void Create(TPersistent* owner, int kind);

    TPersistent* GetOwner() const override { return Owner_; }
    int Kind() const { return Kind_; }

    // Set by the control that owns the binding.
    std::function<void()> DataChange, StateChange, UpdateData;
    virtual void SignalDataChange();
    virtual void SignalStateChange();
    virtual void SignalUpdateData();

    virtual bool HandleActionExecute(TCustomAction& action);
    virtual bool HandleActionUpdate(TCustomAction& action);

    virtual bool CanReadValue() const { return true; }
    virtual bool CanModifyValue() const { return true; }
    virtual TVariant ReadStoredValue(int kind, bool focused) const;
    virtual void WriteStoredValue(int kind, const TVariant& value);
    virtual void ResetValue() {}   // the user took back what was typed
    virtual void UpdateOnExit() {} // the editor loses the focus

private:
    TPersistent* Owner_ = nullptr;
    int Kind_ = 0;
};
