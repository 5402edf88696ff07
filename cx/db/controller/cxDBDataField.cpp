#include "cxDBDataField.h"

#include "Fields.h"
#include "cxDB.h"
#include "cxDBData.h"

TcxDBDataField::~TcxDBDataField() {
    if (Parent_)
        std::erase(Parent_->SubFields_, this);
    SetSubFields({});
}

TcxDBDataController& TcxDBDataField::Controller() const {
    return static_cast<TcxDBDataController&>(TcxCustomDataField::Controller());
}

static const TcxDBDataField* SharedField(const TcxCustomDataField* field) {
    return static_cast<const TcxDBDataField*>(field->ReferenceField());
}

TField* TcxDBDataField::Field() const {
    const TcxDBDataField* shared = SharedField(this);
    return shared ? shared->Field() : Field_;
}

bool TcxDBDataField::IsLookup() const {
    return Field() && Field()->IsLookup();
}

const std::vector<TcxDBDataField*>& TcxDBDataField::SubFields() const {
    const TcxDBDataField* shared = SharedField(this);
    return shared ? shared->SubFields() : SubFields_;
}

// Sub-fields that are freed remove themselves from `SubFields_`.
void TcxDBDataField::SetSubFields(const QStringList& names) {
    const auto sameName = [](const TcxDBDataField* field, const QString& name) {
        return field->FieldName_ == name;
    };
    if (std::equal(SubFields_.begin(), SubFields_.end(), names.begin(), names.end(), sameName))
        return;
    while (!SubFields_.empty())
        List().FreeField(SubFields_.back());
    for (const QString& name : names) {
        auto* field = static_cast<TcxDBDataField*>(Controller().AddInternalField());
        field->Parent_ = this;
        SubFields_.push_back(field);
        field->BindToName(name);
    }
}

void TcxDBDataField::CollectKeyDataFields(std::vector<const TcxCustomDataField*>& fields) const {
    if (SubFields().empty())
        fields.push_back(this);
    else
        fields.insert(fields.end(), SubFields().begin(), SubFields().end());
}

// Fields of one name share their values.
void TcxDBDataField::BindToName(const QString& name) {
    List().RedirectReferences(*this);
    LinkReferenceField(nullptr);
    FieldName_ = name;
    Field_ = nullptr;
    const bool isSingle = !name.isEmpty() && !HasSeveralFieldNames(name);
    SetSubFields(isSingle ? QStringList() : SplitFieldNames(name)); // no other field uses the old ones now
    for (int i = 0; isSingle && i < List().FieldCount(); ++i) {
        auto* other = static_cast<TcxDBDataField*>(List().FieldAt(i));
        if (other != this && !other->ReferenceField() && SameFieldName(other->FieldName_, name)) {
            LinkReferenceField(other);
            return TellItems(/*typeChanged*/ false);
        }
    }
}

void TcxDBDataField::LinkToField(TField* field) {
    Field_ = field;
    if (!field)
        return;
    ControllerNotifier().FreeNotification(field);
    UpdateFromField();
    if (!HasSeveralFieldNames(FieldName_))
        SetSubFields(field->IsLookup() ? SplitFieldNames(field->Lookup().KeyFields) : QStringList());
}

// Drops the stored values only if their type changes, or if texts begin or cease to be stored with them.
void TcxDBDataField::UpdateFromField() {
    const bool showsText =
        !InternalFlag() && Controller().ItemEditedForm(FieldIndex()) == TcxEditedForm::Text;
    const bool needsText = FieldNeedsDisplayText(Field_, showsText);
    const TcxValueType* type = ValueTypeClassOfField(Field_);
    const bool typeChanged = type != ActualValueType();
    if (typeChanged || needsText != IsTextStored()) {
        StartRecreate();
        AssignTextStored(needsText);
        AssignValueType(type);
        FinishRecreate();
    }
    TellItems(typeChanged);
}

// The items that show its values. Fields of one type may have different editors, as dates and times.
void TcxDBDataField::TellItems(bool typeChanged) {
    const DestroyGuard gone(&Controller());
    for (int i = 0; !gone.Fired() && i < List().ItemFieldCount(); ++i) {
        const TcxCustomDataField* each = List().FieldAt(i);
        if ((each == this || each->ReferenceField() == this) &&
            (typeChanged || !Controller().ItemEditorFitsField(i)))
            Controller().ItemValueTypeChanged(i);
    }
}

bool TcxDBDataField::IsInternalField() const {
    return TcxCustomDataField::IsInternalField() || !Field() || Controller().InGridMode();
}

bool TcxDBDataField::IsFieldAvailable(TcxEditedForm form) const {
    if (!TcxCustomDataField::IsFieldAvailable(form) || !Field())
        return false;
    if (!IsLookup())
        return FieldCanBeModified(Field(), form == TcxEditedForm::Value);
    return form == TcxEditedForm::Key && std::ranges::all_of(SubFields(), [](const TcxDBDataField* field) {
               return field->IsFieldAvailable(TcxEditedForm::Value);
           });
}

// Each record gets a number of its own from the database.
bool TcxDBDataField::SharesGroupValue() const {
    if (!TcxCustomDataField::SharesGroupValue())
        return false;
    return IsLookup() ? std::ranges::all_of(SubFields(), &TcxDBDataField::SharesGroupValue)
                      : Field()->DataType() != ftAutoInc;
}

void TcxDBDataField::ComponentRemoved(TComponent* component) {
    if (component == Field_)
        Field_ = nullptr;
}

void TcxDBDataField::TakeOverData(TcxCustomDataField& source) {
    TcxCustomDataField::TakeOverData(source);
    auto& field = static_cast<TcxDBDataField&>(source);
    Field_ = std::exchange(field.Field_, nullptr);
    SubFields_ = std::exchange(field.SubFields_, {});
    for (TcxDBDataField* each : SubFields_)
        each->Parent_ = this;
}

// Reading

static const TField* FieldOf(const TcxValueDef* def) {
    return FieldOf(*def->LinkedItem());
}

TVariant TcxValueDefDBReader::ReadValue(const TcxValueDef* def) const {
    return FieldOf(def)->Value();
}

QString TcxValueDefDBReader::ReadDisplayText(const TcxValueDef* def) const {
    return FieldOf(def)->DisplayText();
}

// Columns without a field belong to the controller, such as that of the details.
bool TcxValueDefDBReader::SkipsValueDef(const TcxValueDef* def) const {
    return !FieldOf(def);
}
