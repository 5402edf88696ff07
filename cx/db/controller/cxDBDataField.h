#pragma once

#include "cxDataFields.h"

class TField;
class TcxDBDataController;

// A column of the controller, bound to a field of the dataset. Bound to several fields ("a;b") it has a
// sub-field for each of them, and bound to a lookup field one for each key field.
class TcxDBDataField : public TcxCustomDataField {
public:
    using TcxCustomDataField::TcxCustomDataField;
    ~TcxDBDataField() override;

    TcxDBDataController& Controller() const;

    const QString& FieldName() const { return FieldName_; } // or several, as "a;b"
    void BindToName(const QString& name);
    TField* Field() const; // null while there is none
    void LinkToField(TField* field);
    bool IsLookup() const;

    const std::vector<TcxDBDataField*>& SubFields() const;
    void CollectKeyDataFields(std::vector<const TcxCustomDataField*>& fields) const; // sub-fields, or itself

    bool IsInternalField() const override;
    bool IsFieldAvailable(TcxEditedForm form) const override;
    bool SharesGroupValue() const override;
    void ComponentRemoved(TComponent* component) override;
    void TakeOverData(TcxCustomDataField& source) override;

private:
    void SetSubFields(const QStringList& names);
    void UpdateFromField();
    void TellItems(bool typeChanged);

    QString FieldName_;
    TField* Field_ = nullptr;
    std::vector<TcxDBDataField*> SubFields_;
    TcxDBDataField* Parent_ = nullptr;
};

inline TField* FieldOf(const TcxCustomDataField& field) { // of the dataset; null while there is none
    return static_cast<const TcxDBDataField&>(field).Field();
}

// Reads the record at the dataset's cursor.
class TcxValueDefDBReader : public TcxValueDefReader {
public:
    TVariant ReadValue(const TcxValueDef* def) const override;
    QString ReadDisplayText(const TcxValueDef* def) const override;
    bool SkipsValueDef(const TcxValueDef* def) const override;
};
