#pragma once

#include "Variant.h"
#include "cxEditTypes.h"

class TcxCustomEditProperties;

enum TcxBlobKind { bkNone, bkGraphic = 2, bkMemo, bkOle };

// What the data behind an editor gives for settings that aren't set. This class has no data.
class TcxCustomEditDefaultValuesProvider : public TcxInterfacedPersistent {
    Q_OBJECT

public:
    void DoChanged();   // tells the edits that ask it
    void ClearUsages(); // no properties ask it any more

    virtual TAlignment DefaultAlignment() const { return taLeftJustify; }
    virtual TcxBlobKind DefaultBlobKind() const { return bkMemo; }
    virtual bool DataCanBeModified() const { return true; }
    virtual QString DataDisplayFormat() const { return {}; }
    virtual QString DataEditFormat() const { return {}; }
    virtual QString DataEditMask() const { return {}; }
    virtual bool DataIsFloat() const { return false; }
    virtual bool DataIsNumber() const { return DataIsFloat(); }
    bool DataIsWhole() const { return DataIsNumber() && !DataIsFloat(); }
    virtual int DataTextSize() const { return 0; }
    virtual double DataMaxValue() const { return 0; }
    virtual double DataMinValue() const { return 0; }
    virtual int DataPrecision() const { return 15; }
    virtual bool DataIsReadOnly() const { return false; }
    virtual bool DataIsRequired() const { return false; }
    virtual bool IsDataBound() const { return false; }
    virtual bool DataIsBlob() const { return false; }
    virtual bool DataHasDisplayFormat(bool forEditing) const {
        Q_UNUSED(forEditing)
        return false;
    }
    virtual bool DataTakesAnyChar() const { return false; }
    virtual bool DataIsValidChar(QChar character) const {
        Q_UNUSED(character)
        return true;
    }

    TNotifyEvent OnChanged;

protected:
    void Destroy() override;

private:
    friend class TcxCustomEditProperties;

    TcxListenerList<TcxCustomEditProperties> Users_;
};
