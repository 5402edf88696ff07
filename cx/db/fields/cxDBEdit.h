#pragma once

#include "cxContainer.h"
#include "cxEditDefaults.h"

class TField;

// Answers an editor's questions from the field whose value it shows.
class TcxCustomDBEditDefaultValuesProvider : public TcxCustomEditDefaultValuesProvider {
    Q_OBJECT

public:
    void Create(TPersistent* owner) override;
    using TcxCustomEditDefaultValuesProvider::Create;

    TField* Field() const { return Field_; }
    void BindField(TField* field); // or null
    bool IsFieldActive() const;    // its dataset is open

    TAlignment DefaultAlignment() const override;
    TcxBlobKind DefaultBlobKind() const override;
    bool DataCanBeModified() const override;
    QString DataDisplayFormat() const override;
    QString DataEditFormat() const override;
    QString DataEditMask() const override;
    bool DataIsFloat() const override;
    bool DataIsNumber() const override; // and no handler gives it another text
    int DataTextSize() const override;
    double DataMaxValue() const override;
    double DataMinValue() const override;
    int DataPrecision() const override;
    bool DataIsReadOnly() const override;
    bool DataIsRequired() const override;
    bool IsDataBound() const override { return true; }
    bool DataIsBlob() const override;
    bool DataHasDisplayFormat(bool forEditing) const override;
    bool DataTakesAnyChar() const override;
    bool DataIsValidChar(QChar character) const override;

protected:
    void Destroy() override;

private:
    template <class T>
    const T* ActiveField() const; // null when it is closed, or of another class
    template <class TLimitOf>
    double Limit(TLimitOf limitOf) const;

    TField* Field_ = nullptr;
    Owned<TcxFreeNotificator> Notificator_;
};
