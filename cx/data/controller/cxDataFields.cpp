#include "cxDataFields.h"

#include "cxCustomDataController.h"

TcxCustomDataField::~TcxCustomDataField() = default;

TcxCustomDataController& TcxCustomDataField::Controller() const {
    return List_.Controller();
}

TcxDataControllerNotifier& TcxCustomDataField::ControllerNotifier() const {
    return Controller().Notifier();
}

void TcxCustomDataField::SetInternal(bool value) {
    Internal_ = value;
    List_.Renumber();
}

bool TcxCustomDataField::IsFieldAvailable(TcxEditedForm form) const {
    Q_UNUSED(form)
    return ActualValueDef() || Controller().HasExternalSource();
}

// Not what can't be written, such as calculated fields.
bool TcxCustomDataField::SharesGroupValue() const {
    return IsFieldAvailable(TcxEditedForm::Value) || IsFieldAvailable(TcxEditedForm::Key);
}

const TcxCustomDataField& TcxCustomDataField::Origin() const {
    const TcxCustomDataField* field = this;
    while (field->Reference_)
        field = field->Reference_;
    return *field;
}

void TcxCustomDataField::AssignValueType(const TcxValueType* type) {
    if (Reference_ || type == ValueType_)
        return;
    StartRecreate();
    ValueType_ = type;
    FinishRecreate();
}

void TcxCustomDataField::AssignTextStored(bool value) {
    if (Reference_ || value == TextStored_)
        return;
    TextStored_ = value;
    if (!ValueDef_)
        return;
    TcxDataStorage& storage = Controller().Storage();
    TcxValueDef* old = std::exchange(ValueDef_, storage.AddValueDef(ValueType_, this, Internal_, value));
    storage.MoveValues(old, ValueDef_);
    storage.RemoveValueDef(old);
}

void TcxCustomDataField::StartRecreate() {
    if (RecreateLock_++ == 0)
        DropValueDef();
}

void TcxCustomDataField::FinishRecreate() {
    if (--RecreateLock_ > 0 || !ValueType_)
        return;
    DropValueDef();
    ValueDef_ = Controller().Storage().AddValueDef(ValueType_, this, Internal_, TextStored_);
}

void TcxCustomDataField::DropValueDef() {
    if (TcxValueDef* def = std::exchange(ValueDef_, nullptr))
        Controller().Storage().RemoveValueDef(def);
}

void TcxCustomDataField::LinkReferenceField(TcxCustomDataField* field) {
    if (field == Reference_)
        return;
    while (field && field->Reference_)
        field = field->Reference_;
    if (field == this)
        return;
    if (!Reference_)
        AssignValueType(nullptr);
    Reference_ = field;
}

void TcxCustomDataField::TakeOverData(TcxCustomDataField& source) {
    Reference_ = nullptr;
    TextStored_ = source.TextStored_;
    ValueType_ = std::exchange(source.ValueType_, nullptr);
    ValueDef_ = std::exchange(source.ValueDef_, nullptr);
    if (ValueDef_)
        Controller().Storage().RelinkValueDef(ValueDef_, this);
}

void TcxCustomDataField::MoveTo(int index) {
    auto& fields = List_.Fields_;
    const auto first = fields.begin();
    if (Index_ < index)
        std::rotate(first + Index_, first + Index_ + 1, first + index + 1);
    else
        std::rotate(first + index, first + Index_, first + Index_ + 1);
    List_.Renumber();
}

void TcxCustomDataField::NotifyStructureChanged() {
    TcxCustomDataProvider& provider = Controller().Provider();
    if (!provider.IsLocked())
        provider.SourceLayoutChanged(1);
}

TcxCustomDataField* TcxCustomDataFieldList::FieldByItem(const QObject* item) const {
    if (item)
        for (const auto& field : Fields_)
            if (field->Item == item)
                return field.get();
    return nullptr;
}

TcxCustomDataField* TcxCustomDataFieldList::AddField(std::unique_ptr<TcxCustomDataField> field) {
    const auto place = field->Internal_ ? Fields_.end() : Fields_.begin() + ItemFieldCount_;
    TcxCustomDataField* result = Fields_.insert(place, std::move(field))->get();
    Renumber();
    return result;
}

bool TcxCustomDataFieldList::Has(const TcxCustomDataField& field) const {
    return std::ranges::any_of(Fields_, [&](const auto& own) { return own.get() == &field; });
}

// The controller forgets the field while it is still whole; then the fields that share its values take them
// over.
void TcxCustomDataFieldList::FreeField(TcxCustomDataField* field) {
    FieldDestroyed = true;
    Controller_.FieldRemoving(*field);
    RedirectReferences(*field);
    const std::unique_ptr<TcxCustomDataField> gone = std::move(Fields_[field->Index_]);
    Fields_.erase(Fields_.begin() + field->Index_);
    Renumber();
    gone->DropValueDef();
}

void TcxCustomDataFieldList::Clear() {
    while (!Fields_.empty())
        FreeField(Fields_.back().get());
}

void TcxCustomDataFieldList::ComponentRemoved(TComponent* component) {
    for (size_t i = 0; i < Fields_.size(); ++i) // a field may free others
        Fields_[i]->ComponentRemoved(component);
}

void TcxCustomDataFieldList::Renumber() {
    ItemFieldCount_ = 0;
    for (size_t i = 0; i < Fields_.size(); ++i) {
        Fields_[i]->Index_ = int(i);
        ItemFieldCount_ += !Fields_[i]->Internal_;
    }
}

void TcxCustomDataFieldList::RedirectReferences(TcxCustomDataField& gone) {
    TcxCustomDataField* heir = nullptr;
    for (const auto& field : Fields_) {
        if (field->Reference_ != &gone)
            continue;
        if (heir) {
            field->LinkReferenceField(heir);
        } else {
            heir = field.get();
            heir->TakeOverData(gone);
        }
    }
}
