#include "cxDBData.h"

#include "Guards.h"
#include "MessageQueue.h"
#include "cxDB.h"
#include "cxDBDataControllerSelection.h"
#include "cxSavingEdits.h"
#include "cxVariants.h"

#include <QScopeGuard>

// Life

void TcxDBDataController::Create(TComponent* owner) {
    DataModeController_ = NewOwned<TcxDBDataModeController>(this);
    TcxCustomDataController::Create(owner);
}

// The filter comes last, as its handler gets the dataset and the names of its fields.
void TcxDBDataController::Assign(const TPersistent* source) {
    TcxDataUpdate update(*this);
    if (const auto* controller = qobject_cast<const TcxDBDataController*>(source)) {
        SetDataModeController(controller->DataModeController());
        SetDataSource(controller->DataSource());
        SetKeyFieldNames(controller->KeyFieldNames());
        SetDetailKeyFieldNames(controller->DetailKeyFieldNames());
        SetMasterKeyFieldNames(controller->MasterKeyFieldNames());
        OnDetailHasChildren = controller->OnDetailHasChildren;
    }
    TcxCustomDataController::Assign(source);
    update.Close();
}

void TcxDBDataController::OwnerLoaded() {
    WhileAlive(
        this,
        [this] {
            if (Provider().IsStructureAvailable())
                ProviderLayoutChanged(0);
        },
        [this] { TcxCustomDataController::OwnerLoaded(); });
}

std::unique_ptr<TcxCustomDataField> TcxDBDataController::MakeField(TcxCustomDataFieldList& list) {
    return std::make_unique<TcxDBDataField>(list);
}

std::unique_ptr<TcxCustomDataProvider> TcxDBDataController::MakeProvider() {
    return std::make_unique<TcxDBDataProvider>(*this);
}

std::unique_ptr<TcxDataControllerSelection> TcxDBDataController::MakeControllerSelection() {
    return std::make_unique<TcxDBDataControllerSelection>(*this);
}

std::unique_ptr<TcxDataSelection> TcxDBDataController::MakeSelection() {
    return std::make_unique<TcxDBDataSelection>(*this);
}

std::unique_ptr<TcxCustomDataRelation> TcxDBDataController::MakeRelation(TcxCustomDataRelationList& list,
                                                                         QObject* item) {
    return std::make_unique<TcxDBDataRelation>(list, item);
}

TcxDataFilterCriteria* TcxDBDataController::MakeFilter() {
    return New<TcxDBDataFilterCriteria>(this);
}

ClassOf<TcxDataSummaryItem> TcxDBDataController::SummaryItemClass() const {
    return ClassOf<TcxDataSummaryItem>::Of<TcxDBDataSummaryItem>();
}

// An edit that another control has begun in the new dataset is saved, as reading all records would end it.
void TcxDBDataController::SetDataSource(TDataSource* source) {
    const QPointer<TDataSource> next = source; // handlers of what is saved may free it
    if (source == DataSource() || !SaveEdited(*this))
        return;
    WhileAlive(
        this,
        [&] {
            if (!OnlyReads() && next && next->DataSet() && next->DataSet()->Active())
                next->DataSet()->CheckBrowseMode();
        },
        [&] { Provider().DataLink().SetDataSource(next); }, [this] { DataSourceReplaced(); });
}

// Items and their fields

TcxDBDataField& TcxDBDataController::ItemField(int itemIndex) const {
    ValidateItemIndex(itemIndex);
    return static_cast<TcxDBDataField&>(*Fields().FieldAt(itemIndex));
}

void TcxDBDataController::ChangeItemFieldName(int itemIndex, const QString& name) {
    TcxDBDataField& field = ItemField(itemIndex);
    if (field.FieldName() == name || !SaveEdited(*this))
        return;
    TcxDataUpdate update(*this);
    WhileAlive(
        this, [&] { field.BindToName(name); }, [this] { ProviderLayoutChanged(0); });
    update.Close();
}

TField* TcxDBDataController::FieldOfItem(int itemIndex) const {
    return ItemField(itemIndex).Field();
}

bool TcxDBDataController::ItemEditorFitsField(int itemIndex) const {
    Q_UNUSED(itemIndex)
    return true;
}

const QString& TcxDBDataController::FieldNameOfItem(int itemIndex) const {
    return ItemField(itemIndex).FieldName();
}

// An item that is bound to a field gets its value type from the dataset.
void TcxDBDataController::SetItemValueType(int itemIndex, const TcxValueType* type) {
    if (!FieldOfItem(itemIndex))
        TcxCustomDataController::SetItemValueType(itemIndex, type);
}

QString TcxDBDataController::ItemFilterFieldName(const QObject* item) const {
    const auto* field = static_cast<const TcxDBDataField*>(Fields().FieldByItem(item));
    if (!field || !field->Field())
        return {};
    const bool ignoreOrigin = Filter()->IgnoreOrigin();
    if (!field->IsLookup())
        return FieldFilterName(field->Field(), ignoreOrigin);
    QStringList names;
    for (const TcxDBDataField* key : field->SubFields())
        names += FieldFilterName(key->Field(), ignoreOrigin);
    return names.join(';');
}

void TcxDBDataController::BuildKeyField(TcxDBDataField*& field, const QString& names) {
    if (field ? field->FieldName() == names : names.isEmpty())
        return;
    TcxDataUpdate update(*this);
    if (names.isEmpty()) {
        Fields().FreeField(std::exchange(field, nullptr));
    } else {
        if (!field)
            field = static_cast<TcxDBDataField*>(AddInternalField());
        field->BindToName(names);
    }
    ProviderLayoutChanged(0);
    update.Close();
}

void TcxDBDataController::LinkField(TcxCustomDataField& field) {
    auto& dataField = static_cast<TcxDBDataField&>(field);
    if (!dataField.ReferenceField() && DataSet())
        dataField.LinkToField(DataSet()->FindField(dataField.FieldName()));
}

void TcxDBDataController::UnlinkAllFields() {
    for (int i = 0; i < Fields().FieldCount(); ++i)
        if (auto* field = static_cast<TcxDBDataField*>(Fields().FieldAt(i)); !field->ReferenceField())
            field->LinkToField(nullptr);
}

// Values

bool TcxDBDataController::IsProviderField(const TcxCustomDataField& field) const {
    return TcxCustomDataController::IsProviderField(field) || FieldOf(field);
}

static bool IsLookupField(const TcxCustomDataField& field) {
    return static_cast<const TcxDBDataField&>(field).IsLookup();
}

// The value of a lookup field is that of its key fields.
TVariant TcxDBDataController::SubFieldValues(int record, const TcxDBDataField& field) const {
    return FieldsValue(record, {field.SubFields().begin(), field.SubFields().end()});
}

TVariant TcxDBDataController::ReadFieldValue(int record, const TcxCustomDataField& field) const {
    return IsLookupField(field) ? SubFieldValues(record, static_cast<const TcxDBDataField&>(field))
                                : TcxCustomDataController::ReadFieldValue(record, field);
}

TVariant TcxDBDataController::FilterFieldValue(int record, const TcxCustomDataField& field) const {
    return IsLookupField(field) ? SubFieldValues(record, static_cast<const TcxDBDataField&>(field))
                                : TcxCustomDataController::FilterFieldValue(record, field);
}

const TcxValueDef* TcxDBDataController::FilterValueDef(const TcxCustomDataField& field) const {
    return IsLookupField(field) ? nullptr : TcxCustomDataController::FilterValueDef(field);
}

// Records hold days and times of day alike, as moments. The field knows which part of them its texts have.
QString TcxDBDataController::FieldDisplayText(int record, const TcxCustomDataField& field) const {
    const TField* own = FieldOf(field);
    if (InGridMode() || field.IsTextStored() || !qobject_cast<const TDateTimeField*>(own))
        return TcxCustomDataController::FieldDisplayText(record, field);
    const TVariant moment = FieldValue(record, field);
    return VarIsNull(moment) ? QString() : own->TextOf(moment, /*forDisplay*/ true);
}

// A value that doesn't fit its column's type, as "soon" among dates, is Null in the records. The field has
// its text.
QString TcxDBDataController::TextInPlaceOfValue(int record, int itemIndex) const {
    const TField* field = FieldOfItem(itemIndex);
    return field && field->HasTextsWithoutValue() ? Provider().TextWithoutValue(record, *field) : QString();
}

QString TcxDBDataController::DisplayTextAt(int record, int itemIndex) const {
    const QString text = TcxCustomDataController::DisplayTextAt(record, itemIndex);
    return text.isEmpty() ? TextInPlaceOfValue(record, itemIndex) : text;
}

// Records without a value are one group, whatever texts some of them have in its place.
QString TcxDBDataController::GroupDisplayText(int record, int itemIndex) const {
    const QString text = TcxCustomDataController::GroupDisplayText(record, itemIndex);
    const bool isOnlyText = !text.isEmpty() && !ItemTextStored(itemIndex) &&
                            VarIsNull(ValueAt(record, itemIndex)) &&
                            text == TextInPlaceOfValue(record, itemIndex);
    return isOnlyText ? QString() : text;
}

// The dataset

int TcxDBDataController::DataSetRecordCount() const {
    return Provider().IsSourceOpen() ? DataSet()->RecordCount() : 0;
}

int TcxDBDataController::DataSetRecNo() const {
    return Provider().IsSourceOpen() ? DataSet()->RecNo() : -1;
}

void TcxDBDataController::MoveDataSetRecNo(int number) {
    if (Provider().IsSourceOpen())
        DataSet()->SetRecNo(number);
}

bool TcxDBDataController::DataSetSequenced() const {
    return DataSet() && DataSet()->IsSequenced();
}

void TcxDBDataController::RefreshSource() {
    if (WhileAlive(this, [this] { EndDetailEditing(); }) && Provider().IsSourceOpen())
        DataSet()->Refresh();
}

void TcxDBDataController::EnsureBrowseMode() {
    if (IsGoing())
        return;
    WhileAlive(
        this, [this] { EndDetailEditing(); },
        [this] {
            if (Provider().IsSourceOpen())
                DataSet()->CheckBrowseMode();
        });
}

// Actions for data sources work with that of the view which has the focus.

bool TcxDBDataController::HandleActionExecute(TCustomAction& action) {
    return DataSource() && DataSource()->ExecuteAction(action);
}

bool TcxDBDataController::HandleActionUpdate(TCustomAction& action) {
    return DataSource() && DataSource()->UpdateAction(action);
}

// Grid mode

int TcxDBDataController::DefaultGridModeBufferCount() const {
    return 100;
}

void TcxDBDataController::RefreshGridModeBuffer() {
    if (!InGridMode() || !Provider().IsSourceOpen())
        return;
    const TcxHeldValue<bool> refreshing(this, RefreshingBuffer_, true);
    Provider().ResizeGridBuffer();
}

bool TcxDBDataController::InGridModeUpdate() const {
    return TcxCustomDataController::InGridModeUpdate() || RefreshingBuffer_;
}

bool TcxDBDataController::GridModeSearch(const QString& text, bool forward, bool fromNext) {
    const TcxDataControllerSearch::THold hold(Search());
    return Provider().GridModeSearch(text, forward, fromNext);
}

int TcxDBDataController::RecordForEditing() const {
    return InGridMode() ? Provider().DataLink().ActiveRecord() : TcxCustomDataController::RecordForEditing();
}

void TcxDBDataController::VisitRows(bool selectedOnly, const TRowVisitor& visit) {
    if (!InGridMode() || !Provider().IsSourceOpen()) {
        TcxCustomDataController::VisitRows(selectedOnly, visit);
        return;
    }
    const auto visitFocused = [&] {
        if (CurrentRowIndex() != -1)
            visit(CurrentRowIndex(), FillRowInfo(CurrentRowIndex()));
    };
    if (selectedOnly && !Selection().MultiSelect()) {
        visitFocused();
        return;
    }
    const DestroyGuard gone(this);
    const auto visitAll = [&] {
        for (DataSet()->First(); !gone.Fired() && !Provider().AtSourceEnd();) {
            visitFocused();
            if (!gone.Fired())
                Provider().StepNext();
        }
    };
    const auto visitSelected = [&] {
        for (const QString& bookmark : QStringList(SelectedRecords().Bookmarks())) {
            if (gone.Fired() || !Provider().BookmarkValid(bookmark))
                continue;
            DataSet()->SetBookmark(bookmark);
            visitFocused();
        }
    };
    const QString place = DataSet()->Bookmark();
    InAnyCase(
        this, [&] { selectedOnly ? visitSelected() : visitAll(); },
        [&] {
            if (Provider().BookmarkValid(place))
                DataSet()->SetBookmark(place);
        });
}

void TcxDBDataController::CheckGridMode() const {
    if (!InGridMode())
        RaiseDataControllerError("DataController not in GridMode");
}

QString TcxDBDataController::SelectedBookmark(int index) const {
    CheckGridMode();
    if (!Selection().MultiSelect())
        return CurrentRowIndex() == -1 ? QString() : Provider().BookmarkOfRow(CurrentRowIndex());
    return SelectedRecords().Bookmarks().value(index);
}

QString TcxDBDataController::AnchorBookmark() const {
    CheckGridMode();
    return SelectedRecords().AnchorBookmark();
}

void TcxDBDataController::RebuildStructure() {
    if (!InGridMode())
        Provider().DataLink().SetBufferCount(1);
    TcxCustomDataController::RebuildStructure();
}

// Saves what is edited in open details, as reloading closes them. If that fails, the exception stops the
// reload, unless the dataset has closed.
static void SaveOpenDetails(TcxDBDataController& master) {
    bool anyOpen = false;
    master.Details().RelationList().ForEachLinkObject([&](TcxDetailLinkObject&, int) { anyOpen = true; });
    if (anyOpen && master.Provider().IsSourceOpen())
        master.EndDetailEditing();
    else if (anyOpen)
        DespiteErrors([&] { master.EndDetailEditing(); });
}

void TcxDBDataController::ReloadRecords() {
    if (!WhileAlive(this, [this] { SaveOpenDetails(*this); }))
        return;
    BeginPreservingUpdate();
    InAnyCase(
        this,
        [this] {
            WhileAlive(
                this, [this] { Filter()->DataModeChanged(); },
                [this] { TcxCustomDataController::ReloadRecords(); });
        },
        [this] { EndPreservingUpdate(); });
}

// Keys

void TcxDBDataController::SetKeyFieldNames(const QString& names) {
    if (names == KeyFieldNames_ || !SaveEdited(*this))
        return;
    KeyFieldNames_ = names;
    BuildKeyField(KeyField_, names);
}

bool TcxDBDataController::HasRecordKeys() const {
    return KeyField_ && !InGridMode();
}

void TcxDBDataController::CollectKeyFields(std::vector<const TcxCustomDataField*>& fields) const {
    if (KeyField_)
        KeyField_->CollectKeyDataFields(fields);
}

TVariant TcxDBDataController::CursorKeyValues() const {
    return DataSet()->FieldValues(KeyFieldNames_);
}

TVariant TcxDBDataController::RecordKeyValues(int record) const {
    std::vector<const TcxCustomDataField*> keys;
    CollectKeyFields(keys);
    return FieldsValue(record, keys);
}

// `keyValues` are put into a record of their own, to compare them in the types that the records have.
int TcxDBDataController::FindRecordByKeys(const TVariant& keyValues) const {
    std::vector<const TcxCustomDataField*> keys;
    CollectKeyFields(keys);
    const auto hasStorage = [](const TcxCustomDataField* key) { return key->ActualValueDef(); };
    const bool fits =
        keys.size() == 1
            ? !VarIsArray(keyValues)
            : VarIsArray(keyValues) && keyValues.HighBound() - keyValues.LowBound() + 1 == int(keys.size());
    if (!HasRecordKeys() || !fits || !std::ranges::all_of(keys, hasStorage))
        return -1;
    const int wanted = Storage().AllocateInternalRecord();
    const auto freeWanted = qScopeGuard([=, this] { Storage().DeleteRecord(wanted); });
    try {
        for (size_t i = 0; i < keys.size(); ++i)
            Storage().SetRecordValue(wanted, keys[i]->ActualValueDef(),
                                     keys.size() == 1 ? keyValues : keyValues[keyValues.LowBound() + int(i)]);
    } catch (const EVariantError&) { // no record can have such keys
        return -1;
    }
    const auto matches = [&](int record) {
        return std::ranges::all_of(keys, [&](const TcxCustomDataField* key) {
            return Storage().CompareRecords(record, wanted, key->ActualValueDef()) == 0;
        });
    };
    for (int record = 0; record < StoredRecordCount(); ++record)
        if (matches(record))
            return record;
    return -1;
}

bool TcxDBDataController::LocateByKey(const TVariant& keyValues) {
    if (!InGridMode()) {
        const int record = FindRecordByKeys(keyValues);
        const int row = record == -1 ? -1 : RowOfRecord(record, true);
        return row != -1 && MoveToRow(row);
    }
    if (!Provider().IsSourceOpen() || KeyFieldNames_.isEmpty())
        return false;
    const DestroyGuard gone(this);
    bool found = false;
    Provider().DoLocating([&] { found = DataSet()->Locate(KeyFieldNames_, keyValues); });
    if (found && !gone.Fired())
        Selection().ChangeFocusedRowSelected(true);
    return found;
}
