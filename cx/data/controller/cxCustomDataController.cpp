#include "cxCustomDataController.h"

#include "cxDataKeys.h"

#include "Guards.h"
#include "MessageQueue.h"

void TcxDataControllerNotifier::Create(TcxCustomDataController* controller) {
    Controller_ = controller;
    TComponent::Create(nullptr);
}

void TcxDataControllerNotifier::Notification(TComponent* component, TOperation operation) {
    TComponent::Notification(component, operation);
    if (operation == TOperation::Remove)
        Controller_->ComponentRemoved(component);
}

TcxDataUpdate::TcxDataUpdate(TcxCustomDataController& controller)
    : Controller_(controller), Gone_(&controller) {
    controller.BeginUpdate();
}

TcxDataUpdate::~TcxDataUpdate() {
    try {
        Close();
    } catch (...) { // there is another error already
    }
}

void TcxDataUpdate::Close() {
    if (std::exchange(Open_, false) && !Gone_.Fired())
        Controller_.EndUpdate();
}

// Life

TcxCustomDataController::TcxCustomDataController() = default;
TcxCustomDataController::~TcxCustomDataController() = default;

void TcxCustomDataController::Create(TComponent* owner) {
    TPersistent::Create();
    Owner_ = owner;
    Notifier_ = NewOwned<TcxDataControllerNotifier>(this);
    Storage_ = std::make_unique<TcxDataStorage>();
    Storage_->InternalRecordsCleared = [this] {
        Provider_->InternalRecordsCleared();
        Editing_.ForgetNewRowRecord();
    };
    Fields_ = std::make_unique<TcxCustomDataFieldList>(*this);
    Provider_ = MakeProvider();
    Filter_.reset(MakeFilter());
    Summary_.reset(MakeSummary());
    Info_ = std::make_unique<TcxCustomDataControllerInfo>(*this);
    Selection_ = MakeControllerSelection();
}

void TcxCustomDataController::BeforeDestruction() {
    Destroying_ = true;
    TPersistent::BeforeDestruction();
}

void TcxCustomDataController::Destroy() {
    if (OwningRelation_ && OwningRelation_->DetailController() == this)
        OwningRelation_->SetDetailController(nullptr);
    LoseMaster();
    if (Storage_)
        Storage_->ClearRecords(false);
    Notifier_.reset();
    Details_.FreeRelations();
    Info_.reset();
    Summary_.reset();
    Filter_.reset();
    Fields_.reset();
    Provider_.reset();
    Storage_.reset();
    TPersistent::Destroy();
}

bool TcxCustomDataController::OwnerLoading() const {
    return Owner_ && Owner_->IsLoading();
}

bool TcxCustomDataController::OwnerDestroying() const {
    return IsDestroying() || (Owner_ && Owner_->IsDestroying());
}

void TcxCustomDataController::Assign(const TPersistent* source) {
    const auto* controller = qobject_cast<const TcxCustomDataController*>(source);
    if (!controller) {
        TPersistent::Assign(source);
        return;
    }
    SetFilter(controller->Filter());
    SetSummary(controller->Summary());
    OnCompare = controller->OnCompare;
    OnDataChanged = controller->OnDataChanged;
    OnGroupingChanged = controller->OnGroupingChanged;
    OnRecordChanged = controller->OnRecordChanged;
    OnSortingChanged = controller->OnSortingChanged;
    OnDetailExpanding = controller->OnDetailExpanding;
    OnDetailExpanded = controller->OnDetailExpanded;
    OnDetailCollapsing = controller->OnDetailCollapsing;
    OnDetailCollapsed = controller->OnDetailCollapsed;
}

void TcxCustomDataController::SetOptions(TcxDataControllerOptions options) {
    if (options == Options_)
        return;
    Options_ = options;
    RequestFullUpdate();
}

// The classes of its parts

std::unique_ptr<TcxCustomDataField> TcxCustomDataController::MakeField(TcxCustomDataFieldList& list) {
    return std::make_unique<TcxCustomDataField>(list);
}

std::unique_ptr<TcxCustomDataProvider> TcxCustomDataController::MakeProvider() {
    return std::make_unique<TcxCustomDataProvider>(*this);
}

std::unique_ptr<TcxDataControllerSelection> TcxCustomDataController::MakeControllerSelection() {
    return std::make_unique<TcxDataControllerSelection>(*this);
}

std::unique_ptr<TcxDataSelection> TcxCustomDataController::MakeSelection() {
    return std::make_unique<TcxDataSelection>(*this);
}

std::unique_ptr<TcxCustomDataRelation> TcxCustomDataController::MakeRelation(TcxCustomDataRelationList& list,
                                                                             QObject* item) {
    return std::make_unique<TcxCustomDataRelation>(list, item);
}

TcxDataFilterCriteria* TcxCustomDataController::MakeFilter() {
    return New<TcxDataFilterCriteria>(this);
}

TcxDataSummary* TcxCustomDataController::MakeSummary() {
    return New<TcxDataSummary>(this);
}

// Items and their fields

TcxCustomDataField* TcxCustomDataController::AddField() {
    return Fields_->AddField(MakeField(*Fields_));
}

TcxCustomDataField* TcxCustomDataController::AddInternalField() {
    std::unique_ptr<TcxCustomDataField> field = MakeField(*Fields_);
    field->SetInternal(true);
    return Fields_->AddField(std::move(field));
}

void TcxCustomDataController::AddItem(QObject* item) {
    if (Fields_->FieldByItem(item))
        RaiseDataControllerError("Item already exists");
    AddField()->Item = item;
}

// Dropping an item drops its filter conditions, so other rows are shown: the edited record is saved first, or
// else its edit is cancelled. No error may keep the item from going.
void TcxCustomDataController::EndEditingBeforeDrop(QObject* item) {
    if (OwnerDestroying() || !Filter_->FindCriterionFor(item))
        return;
    WhileAlive(
        this, [this] { DespiteErrors([this] { Editing_.PostEditing(); }); },
        [this] { DespiteErrors([this] { Editing_.CancelEditing(); }); });
}

void TcxCustomDataController::DropItem(QObject* item) {
    if (!WhileAlive(this, [&] { EndEditingBeforeDrop(item); }))
        return;
    TcxCustomDataField* field = Fields_->FieldByItem(item);
    if (!field)
        return;
    TcxDataUpdate update(*this);
    Filter_->BeginUpdate(); // its handlers may ask for the items: they run once the field is gone
    WhileAlive(
        this, [&] { Fields_->FreeField(field); }, [&] { Filter_->EndUpdate(); }, [&] { update.Close(); });
}

void TcxCustomDataController::FieldRemoving(TcxCustomDataField& field) {
    if (RecordHandleField_ == &field)
        RecordHandleField_ = nullptr;
    Details_.FieldRemoved(&field);
    if (Destroying_)
        return;
    Info_->DropField(&field);
    Filter_->RemoveCriteriaFor(&field);
    Summary_->RemoveFieldReferences(&field);
    Search_.FieldRemoved(&field);
}

void TcxCustomDataController::ComponentRemoved(TComponent* component) {
    Fields_->ComponentRemoved(component);
}

void TcxCustomDataController::ReorderFields() {
    for (int i = 0; i < CountItems(); ++i)
        if (TcxCustomDataField* field = Fields_->FieldByItem(ItemObject(i)))
            field->MoveTo(i);
    FlagChanges(vcLayout);
}

int TcxCustomDataController::ItemIDOf(const QObject* item) const {
    Q_UNUSED(item)
    return -1;
}

QObject* TcxCustomDataController::ItemWithID(int id) const {
    for (int i = 0; id != -1 && i < CountItems(); ++i)
        if (QObject* item = Fields_->FieldAt(i)->Item; item && ItemIDOf(item) == id)
            return item;
    return nullptr;
}

const TcxValueType* TcxCustomDataController::ValueTypeClassOfItem(int itemIndex) const {
    ValidateItemIndex(itemIndex);
    return Fields_->FieldAt(itemIndex)->ActualValueType();
}

void TcxCustomDataController::SetItemValueType(int itemIndex, const TcxValueType* type) {
    if (ValueTypeClassOfItem(itemIndex) == type)
        return;
    TcxCustomDataField* field = Fields_->FieldAt(itemIndex);
    const DestroyGuard gone(this);
    field->AssignValueType(type);
    if (HasExternalSource())
        RebuildStructure();
    if (!gone.Fired())
        Info_->FieldChanged(field);
    if (!gone.Fired())
        ItemValueTypeChanged(itemIndex);
}

bool TcxCustomDataController::ItemTextStored(int itemIndex) const {
    ValidateItemIndex(itemIndex);
    return Fields_->FieldAt(itemIndex)->IsTextStored();
}

void TcxCustomDataController::SetItemTextStored(int itemIndex, bool value) {
    if (ItemTextStored(itemIndex) == value)
        return;
    Fields_->FieldAt(itemIndex)->AssignTextStored(value);
    Info_->FieldChanged(Fields_->FieldAt(itemIndex));
}

bool TcxCustomDataController::ItemCompareAsTextFlag(int itemIndex) const {
    ValidateItemIndex(itemIndex);
    return Fields_->FieldAt(itemIndex)->CompareAsText;
}

void TcxCustomDataController::ChangeItemComparedAsText(int itemIndex, bool value) {
    if (ItemCompareAsTextFlag(itemIndex) == value)
        return;
    Fields_->FieldAt(itemIndex)->CompareAsText = value;
    Info_->FieldChanged(Fields_->FieldAt(itemIndex));
}

bool TcxCustomDataController::ItemComparedAsText(int itemIndex) const {
    const TcxValueType* type = ValueTypeClassOfItem(itemIndex);
    return ItemSortsByDisplayText(itemIndex, true) ||
           (Options_.testFlag(dcoAnsiSort) && type && type->IsText());
}

bool TcxCustomDataController::ItemSortsByDisplayText(int itemIndex, bool defaultValue) const {
    Q_UNUSED(itemIndex)
    Q_UNUSED(defaultValue)
    return false;
}

QString TcxCustomDataController::ItemFilterCaption(const QObject* item) const {
    Q_UNUSED(item)
    return {};
}

QString TcxCustomDataController::ItemFilterFieldName(const QObject* item) const {
    return ItemFilterCaption(item);
}

void TcxCustomDataController::ValidateItemIndex(int itemIndex) const {
    if (itemIndex < 0 || itemIndex >= CountItems())
        RaiseDataControllerError("ItemIndex out of range");
}

bool TcxCustomDataController::HasRecord(int record) const {
    return record >= 0 ? record < StoredRecordCount()
                       : record == Provider_->SavedRecord() || record == Editing_.NewRowRecordIndex();
}

void TcxCustomDataController::ValidateRecordIndex(int record) const {
    if (!HasRecord(record))
        RaiseDataControllerError("RecordIndex out of range");
}

void TcxCustomDataController::ValidateRecordAndItem(int record, int itemIndex) const {
    ValidateRecordIndex(record);
    ValidateItemIndex(itemIndex);
}

// What an editing view answers

TcxEditedForm TcxCustomDataController::ItemEditedForm(int itemIndex) const {
    Q_UNUSED(itemIndex)
    return TcxEditedForm::Text;
}

bool TcxCustomDataController::FocusItemEditor(int itemIndex) {
    Q_UNUSED(itemIndex)
    return false;
}

bool TcxCustomDataController::HandleActionExecute(TCustomAction& action) {
    Q_UNUSED(action)
    return false;
}

bool TcxCustomDataController::HandleActionUpdate(TCustomAction& action) {
    Q_UNUSED(action)
    return false;
}
