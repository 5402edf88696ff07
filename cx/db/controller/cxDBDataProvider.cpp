#include "cxDBDataProvider.h"

#include "Database.h"
#include "Guards.h"
#include "cxDB.h"
#include "cxDBData.h"
#include "cxDataUtils.h"
#include "cxVariants.h"

#include <QScopeGuard>

#include <set>

// All providers, whose links may show the same dataset.
static std::vector<TcxDBDataProvider*>& DataSetProviderList() {
    static std::vector<TcxDBDataProvider*> list;
    return list;
}

static const TcxDBDataField& DBField(const TcxCustomDataField& field) {
    return static_cast<const TcxDBDataField&>(field);
}

template <class TRead>
auto TcxDBDataProvider::ReadRow(int row, TRead read) const {
    auto& link = const_cast<TcxDBDataLink&>(Link_);
    const auto goBack = qScopeGuard([&link, cursor = link.ActiveRecord()] { link.SetActiveRecord(cursor); });
    link.SetActiveRecord(row);
    return read();
}

template <class TRead>
auto TcxDBDataProvider::ReadPlace(int place, TRead read) const {
    return ReadRow(place - Link_.RowsBefore(), read);
}

TcxDBDataProvider::TcxDBDataProvider(TcxDBDataController& controller) : TcxCustomDataProvider(controller) {
    DataSetProviderList().push_back(this);
}

TcxDBDataProvider::~TcxDBDataProvider() {
    std::erase(DataSetProviderList(), this);
}

TcxDBDataController& TcxDBDataProvider::Controller() const {
    return static_cast<TcxDBDataController&>(TcxCustomDataProvider::Controller());
}

TcxDBDataSelection& TcxDBDataProvider::Selection() const {
    return static_cast<TcxDBDataSelection&>(Controller().Info().Selection());
}

std::vector<TcxDBDataProvider*> TcxDBDataProvider::Siblings() const {
    std::vector<TcxDBDataProvider*> siblings;
    for (TcxDBDataProvider* each : DataSetProviderList())
        if (DataSet() && each->DataSet() == DataSet())
            siblings.push_back(each);
    return siblings;
}

// The state of the source

bool TcxDBDataProvider::GridModeActive() const {
    return Controller().DataModeController()->GridMode() && !Grouped &&
           !(DataSet() && DataSet()->IsUniDirectional()) && !Controller().IsDetailLevelController();
}

bool TcxDBDataProvider::SmartRefreshActive() const {
    return Controller().DataModeController()->SmartRefresh() && Controller().HasRecordKeys();
}

bool TcxDBDataProvider::IsSourceOpen() const {
    return Link_.Active();
}

// The cursor of a detail dataset can only follow one of the masters' details at a time.
bool TcxDBDataProvider::FollowsFocus() const {
    const TcxDBDataModeController& mode = *Controller().DataModeController();
    if (!IsSourceOpen() || !(GridModeActive() || mode.SyncMode()) || DataSet()->IsUniDirectional())
        return false;
    return !Controller().IsDetail() || ((!mode.DetailInSQLMode || DetailPositioned_) &&
                                        (Controller().HasRecordKeys() || GridModeActive()));
}

bool TcxDBDataProvider::CanProvideData() const {
    return IsSourceOpen() && !DataSet()->ControlsDisabled();
}

bool TcxDBDataProvider::IsStructureAvailable() const {
    return DataSet() && !DataSet()->Fields().empty() && (DataSet()->Active() || !DataSet()->DefaultFields());
}

bool TcxDBDataProvider::AtSourceStart() const {
    return !IsSourceOpen() || DataSet()->Bof();
}

bool TcxDBDataProvider::AtSourceEnd() const {
    if (!IsSourceOpen() || DataSet()->Eof())
        return true;
    return Controller().IsDetailClone() && !GridModeActive() &&
           (VarIsEmpty(Controller().MasterKeyValues()) ||
            (DataSet()->State() == dsBrowse && Controller().CursorIsInOtherMaster()));
}

bool TcxDBDataProvider::HasEditingRecord() const {
    return DataSet() && DataSet()->IsEditing();
}

bool TcxDBDataProvider::InsertInProgress() const {
    return DataSet() && DataSet()->State() == dsInsert;
}

// What is typed into it elsewhere isn't in it yet.
bool TcxDBDataProvider::RecordModified() const {
    return DataSet() && (DataSet()->Modified() || std::ranges::any_of(Siblings(), [this](const auto* each) {
                             return each != this && each->Controller().IsBeingTyped();
                         }));
}

bool TcxDBDataProvider::ModifyAllowed() const {
    return FollowsFocus() && DataSet()->CanModify();
}

bool TcxDBDataProvider::DeleteAllowed() const {
    return ModifyAllowed() && !DataSet()->IsEmpty();
}

int TcxDBDataProvider::SourceFocusedRecord() const {
    if (!InsertInProgress())
        return Controller().FindCursorRecordIndex();
    return EditingRecord() == cxNoEditingRecord ? -1 : EditingRecord();
}

int TcxDBDataProvider::CursorRecord() const {
    const TcxDBDataController& controller = Controller();
    if (GridModeActive())
        return Link_.ActiveRecord();
    const bool hasOwnQuery = controller.DataModeController()->DetailInSQLMode && controller.IsDetailClone();
    if (!IsSourceOpen() || DataSet()->IsEmpty() || (hasOwnQuery && !DetailPositioned_))
        return -1;
    const int record = controller.Storage().RecordWithId(DataSet()->RowId(), DataSet()->RecNo() - 1);
    const bool isFound = !hasOwnQuery || (record != -1 && IsReading(record));
    return isFound ? record : controller.FindRecordByKeys(controller.CursorKeyValues());
}

// A query that was opened again for its master may have numbered its rows in another way.
bool TcxDBDataProvider::IsReading(int record) const {
    const TcxDBDataController& controller = Controller();
    return HasLastingIds() || !controller.HasRecordKeys() ||
           VariantsCompareEqual(controller.RecordKeyValues(record), controller.CursorKeyValues());
}

// The cursor

void TcxDBDataProvider::StepFirst() {
    TcxCustomDataProvider::StepFirst();
    if (!GridModeActive()) // all records will be read
        Link_.TakeChanges();
    if (!DataSet())
        return;
    if (!Controller().IsDetailClone() || GridModeActive()) {
        if (IsSourceOpen())
            DataSet()->First();
        return;
    }
    const TVariant keys = Controller().MasterKeyValues();
    if (VarIsEmpty(keys))
        return;
    const DestroyGuard gone(&Controller());
    const bool reopened =
        Controller().DataModeController()->DetailFirst(Controller().DetailKeyFieldNames(), keys);
    if (gone.Fired())
        return;
    if (reopened) {
        FieldsRecreated = true;
        SavePosition();
        Link_.TakeChanges();
    }
    SetDetailPositioned(true);
}

void TcxDBDataProvider::StepLast() {
    if (IsSourceOpen())
        DataSet()->Last();
}

void TcxDBDataProvider::StepBy(int distance) {
    if (IsSourceOpen())
        DataSet()->MoveBy(distance);
}

// One whose record has gone was taken elsewhere, and nobody meant that.
bool TcxDBDataProvider::NoteCursor() {
    if (!IsSourceOpen() || HasEditingRecord())
        return true;
    const QString before = std::exchange(Cursor_, DataSet()->Bookmark());
    return before != Cursor_ && (before.isEmpty() || BookmarkValid(before));
}

// Leaving an edited record saves it, which may put it elsewhere: only its bookmark finds the other one then.
// So does coming to one whose editing this controller hasn't seen begin.
bool TcxDBDataProvider::StepToRecord(int record) {
    const QString bookmark = QString::number(RecordId(record));
    if (HasEditingRecord() && EditingRecord() == cxNoEditingRecord &&
        !WhileAlive(&Controller(), [this] { DataSet()->CheckBrowseMode(); }))
        return false;
    const bool isThere = BookmarkValid(bookmark);
    if (isThere && DataSet()->Bookmark() != bookmark)
        DataSet()->SetBookmark(bookmark);
    return isThere;
}

// In grid mode the dataset alone knows the records.
qint64 TcxDBDataProvider::RecordId(int record) const {
    if (!GridModeActive())
        return TcxCustomDataProvider::RecordId(record);
    return IsSourceOpen() && !DataSet()->IsEmpty() ? DataSet()->IdAt(Link_.RowsBefore() + record)
                                                   : cxNewRowId;
}

int TcxDBDataProvider::RecordWithId(qint64 id, int expected) {
    if (!GridModeActive())
        return TcxCustomDataProvider::RecordWithId(id, expected);
    if (!HasRecordWithId(id))
        return -1;
    const int row = DataSet()->PlaceOf(id) - Link_.RowsBefore();
    if (row >= 0 && row < Link_.RecordCount())
        return row;
    return WhileAlive(&Controller(), [&] { DataSet()->SetBookmark(QString::number(id)); })
               ? Link_.ActiveRecord()
               : -1;
}

bool TcxDBDataProvider::HasRecordWithId(qint64 id) const {
    if (!GridModeActive())
        return TcxCustomDataProvider::HasRecordWithId(id);
    return DataSet() && DataSet()->PlaceOf(id) != -1;
}

// The rows of a query are numbered anew each time.
bool TcxDBDataProvider::HasLastingIds() const {
    return !GridModeActive() && IsSourceOpen() && DataSet()->CanModify();
}

// Out of the window, however the cursor stands in it.
void TcxDBDataProvider::ScrollBuffer(int distance) {
    if (!GridModeActive() || distance == 0 || !CanProvideData())
        return;
    distance += distance < 0 ? -Link_.ActiveRecord() : Link_.RecordCount() - Link_.ActiveRecord() - 1;
    WhileAlive(
        &Controller(), [&] { DataSet()->MoveBy(distance); },
        [this] { Controller().Selection().SyncSingleSelection(); },
        [this] { Controller().Selection().ChangeFocusedRowSelected(true); });
}

bool TcxDBDataProvider::HasRecordsBeyond(bool forward) const {
    return GridModeActive() && (forward ? Link_.RowsBehind() : Link_.RowsBefore()) > 0;
}

void TcxDBDataProvider::SavePosition() {
    if (IsSourceOpen())
        Saved_ = {DataSet()->Bookmark(), Link_.ActiveRecord(), DataSet()->Bof(), DataSet()->Eof()};
}

// The same record, and if possible in the same row of the window.
void TcxDBDataProvider::RestorePosition() {
    if (!BookmarkValid(Saved_.Bookmark))
        return;
    try {
        WhileAlive(
            &Controller(), [this] { DataSet()->SetBookmark(Saved_.Bookmark); },
            [this] { Link_.PlaceCursorAt(Saved_.Row); },
            [this] {
                if (Saved_.Bof && IsSourceOpen() && DataSet()->RecNo() == 1)
                    DataSet()->Prior();
            },
            [this] {
                if (Saved_.Eof && IsSourceOpen() && DataSet()->RecNo() == DataSet()->RecordCount())
                    DataSet()->Next();
            });
    } catch (const EDatabaseError&) { // the place is a convenience
    }
}

QString TcxDBDataProvider::BookmarkOfRow(int row) const {
    return IsSourceOpen() ? ReadRow(row, [this] { return DataSet()->Bookmark(); }) : QString();
}

bool TcxDBDataProvider::BookmarkValid(const QString& bookmark) const {
    return DataSet() && DataSet()->BookmarkValid(bookmark);
}

int TcxDBDataProvider::CompareBookmarks(const QString& a, const QString& b) const {
    return Link_.Active() ? DataSet()->CompareBookmarks(a, b) : -1;
}

// Several controllers on one dataset

// The records are read anew: nobody could tell to which of them an edit belongs.
void TcxDBDataProvider::DoSilently(const std::function<void()>& act) {
    const auto cancel = [this] {
        if (HasEditingRecord())
            DataSet()->Cancel();
    };
    TcxCustomDataProvider::DoSilently([&] {
        if (DataSet())
            WithControlsDisabled(*DataSet(), [&] { WhileAlive(&Controller(), cancel, act); });
        else
            act();
    });
}

bool TcxDBDataProvider::IsOther(bool TcxDBDataProvider::*busy) const {
    return std::ranges::any_of(Siblings(),
                               [=, this](const auto* each) { return each != this && each->*busy; });
}

// Whether the new record is among details that are open.
bool TcxDBDataProvider::IsShownBelowMaster() const {
    return Controller().IsDetailLevelController() &&
           std::ranges::any_of(Siblings(), [](const TcxDBDataProvider* each) {
               const TcxDBDataController& detail = each->Controller();
               return detail.IsDetailClone() && !detail.CursorIsInOtherMaster() &&
                      each->EditingRecord() != cxNoEditingRecord;
           });
}

// Rows of the window

// A new record may have no row there yet.
template <class TResult>
TResult TcxDBDataProvider::ReadLinked(int row, const TcxCustomDataField& field,
                                      TResult (TField::*read)() const) const {
    const TField* source = DBField(field).Field();
    if (!source || !IsSourceOpen())
        return TResult();
    if (row >= 0 && row < Link_.RecordCount())
        return ReadRow(row, [&] { return (source->*read)(); });
    return InsertInProgress() ? (source->*read)() : TResult();
}

TVariant TcxDBDataProvider::LinkedValue(int row, const TcxCustomDataField& field) const {
    const TVariant value = ReadLinked(row, field, &TField::Value);
    return VarIsEmpty(value) ? TVariant::Null() : value;
}

QString TcxDBDataProvider::LinkedDisplayText(int row, const TcxCustomDataField& field) const {
    return ReadLinked(row, field, &TField::DisplayText);
}

// Since the records were read, others may have written a value, or a query may have been opened for another
// master.
QString TcxDBDataProvider::TextWithoutValue(int record, const TField& field) const {
    const int place = IsSourceOpen() && record >= 0 ? DataSet()->PlaceOf(RecordId(record)) : -1;
    const auto read = [&] { return field.IsNull() && IsReading(record) ? field.DisplayText() : QString(); };
    return IsOfThis(place) ? ReadPlace(place, read) : QString();
}

int TcxDBDataProvider::GridBufferSize() const {
    const int count = Controller().DataModeController()->GridModeBufferCount();
    return count > 0 ? count : Controller().DefaultGridModeBufferCount();
}

// The cursor stays at the record that somebody edits. A new one isn't there yet.
void TcxDBDataProvider::ReadBesideEdit(const std::function<void()>& read) {
    Link_.TakeChanges();
    const auto isThere = [this](int place) {
        return IsSourceOpen() && place < DataSet()->RecordCount() + InsertInProgress();
    };
    const auto readSaved = [&] {
        if (!DataSet()->Bookmark().isEmpty())
            read();
    };
    const DestroyGuard gone(&Controller());
    for (int place = 0; !gone.Fired() && isThere(place); ++place)
        ReadPlace(place, readSaved);
}

// Whose row was in the window before stays the same record, with its details.
void TcxDBDataProvider::ReadGridModeRecords() {
    TcxDBDataController& controller = Controller();
    Link_.TakeChanges();
    Link_.SetBufferCount(GridBufferSize());
    const std::vector<qint64> ids = Link_.RowIds();
    const std::set<qint64> shown(ids.begin(), ids.end());
    if (!WhileAlive(&controller, [&] { RemoveRecords([&](qint64 id) { return !shown.contains(id); }); }))
        return;
    for (int row = 0; row < int(ids.size()); ++row) {
        const bool isNew = controller.StoredRecordCount() == row; // all others stand before it
        PlaceRecord(isNew ? -1 : controller.Storage().RecordWithId(ids[row], row), row, ids[row]);
    }
    while (controller.StoredRecordCount() > int(ids.size())) // a new one has the number of one that had gone
        controller.RemoveRecord(controller.StoredRecordCount() - 1);
    WhileAlive(
        &controller, [&] { controller.DropDetailsOfOtherKeys(); }, [this] { Selection().DropInvalid(); });
}

void TcxDBDataProvider::ResizeGridBuffer() {
    TcxDataUpdate update(Controller());
    WhileAlive(
        &Controller(), [this] { ReadGridModeRecords(); },
        [this] { Controller().RequestRecordUpdate(dcRecord, -1, -1); },
        [this] { Controller().RefreshFocus(); });
    update.Close();
}

std::unique_ptr<TcxValueDefReader> TcxDBDataProvider::MakeValueReader() {
    return std::make_unique<TcxValueDefDBReader>();
}

void TcxDBDataProvider::AfterRecordStored(int record) {
    if (record < Controller().StoredRecordCount()) // else a handler has taken it away
        Controller().Storage().SetRecordId(record, DataSet()->RowId());
}

// The dataset reports

void TcxDBDataLink::ActiveChanged() {
    if (Provider_.Controller().IsDestroying())
        return;
    const TcxHeldValue<bool> activating(&Provider_.Controller(), Provider_.Activating_, true);
    Provider_.SourceActiveChanged(Active());
}

void TcxDBDataLink::DataSetChanged() {
    Provider_.CatchUp();
}

// Fields may have other captions, widths or formats, too. Where all records are read, they are linked then.
void TcxDBDataLink::LayoutChanged() {
    TcxDBDataController& controller = Provider_.Controller();
    if (!controller.IsDestroying())
        WhileAlive(
            &controller,
            [&] {
                if (controller.InGridMode())
                    controller.LinkAllFields();
            },
            [this] { Provider_.CatchUp(); }, [&] { controller.FlagChanges(vcLayout); });
}

void TcxDBDataLink::DataSetScrolled(int distance) {
    if (!Provider_.Controller().IsDestroying())
        Provider_.SourceScrolled(distance);
}

// Others may write into a record as soon as the cursor comes to it, before the focus does.
void TcxDBDataLink::EditingChanged() {
    const TcxDBDataController& controller = Provider_.Controller();
    if (controller.IsDestroying())
        return;
    const int focused = controller.CurrentRecordIndex();
    if (!Provider_.HasEditingRecord())
        Provider_.EndEdit();
    else if (Provider_.FollowsFocus() && !Provider_.InsertInProgress() &&
             !controller.Editing().NewRowIsFocused() &&
             (focused == -1 || focused == controller.FindCursorRecordIndex()))
        Provider_.EditingStarted();
}

// What is in an editor stays to be taken, unless its own field got another value.
void TcxDBDataLink::RecordChanged(TField* field) {
    if (Provider_.Controller().IsDestroying())
        return;
    const TcxDBDataController& controller = Provider_.Controller();
    const bool isOthers = controller.IsDetail() && !Provider_.DetailPositionedForThis();
    WhileAlive(
        &controller,
        [&] {
            if (Provider_.HasEditingRecord() && !isOthers)
                Provider_.RememberEditedRecord();
        },
        [&] {
            if (field && field == controller.FieldInEditor())
                Provider_.ClearEditStarted();
        });
}

void TcxDBDataLink::RecordRenumbered(qint64 old, qint64 now) {
    TcxDBDataController& controller = Provider_.Controller();
    TcxDataStorage& storage = controller.Storage();
    if (const int record = storage.RecordWithId(old, Provider_.EditingRecord()); record != -1)
        storage.SetRecordId(record, now);
    const bool wasInNewRow = controller.Editing().IsNewRowRecord(Provider_.EditingRecord());
    if (wasInNewRow) // which he leaves now, wherever the cursor goes then
        Provider_.Cursor_.clear();
    else if (Provider_.Cursor_ == QString::number(old) || Provider_.IsShownBelowMaster())
        Provider_.Cursor_ = QString::number(now);
    controller.RecordRenumbered(wasInNewRow ? cxNewRowId : old, now);
}

void TcxDBDataLink::UpdateData() {
    Provider_.FinishEditState();
}

void TcxDBDataLink::FocusControl(TField*& field) {
    TcxDBDataController& controller = Provider_.Controller();
    for (int item = 0; item < controller.CountItems(); ++item)
        if (controller.FieldOfItem(item) == field) {
            if (controller.FocusItemEditor(item))
                field = nullptr;
            return;
        }
}

// Only the editor knows what was typed since another value of the record was set.
void TcxDBDataProvider::FinishEditState() {
    if (Controller().IsDestroying())
        return;
    WhileAlive(
        &Controller(), [this] { Controller().UpdateEditData(); },
        [this] {
            if (SmartRefreshActive())
                Link_.RecordChanged(nullptr);
        },
        [this] { ClearEditStarted(); });
}

void TcxDBDataProvider::SourceActiveChanged(bool active) {
    const DestroyGuard gone(&Controller());
    TcxCustomDataProvider::SourceActiveChanged(active);
    if (gone.Fired())
        return;
    if (active && IsSourceOpen())
        Controller().Filter()->DataSetOpened();
    else if (!active && DataSet() && DataSet()->DefaultFields())
        Controller().UnlinkAllFields();
}

void TcxDBDataProvider::SourceScrolled(int distance) {
    const bool gridMode = GridModeActive();
    WhileAlive(
        &Controller(),
        [&] {
            if (gridMode && distance != 0)
                FollowWindow();
        },
        [&] { TcxCustomDataProvider::SourceScrolled(distance); },
        [&] {
            if (gridMode && Controller().DataSetSequenced())
                Controller().GridModeScrolled();
        });
}

// It has other rows now, though none of them has changed.
void TcxDBDataProvider::FollowWindow() {
    TcxDBDataController& controller = Controller();
    const std::vector<qint64> ids = Link_.RowIds();
    for (int row = 0; row < std::min(int(ids.size()), controller.StoredRecordCount()); ++row)
        controller.Storage().SetRecordId(row, ids[row]);
    controller.Info().NoteRecordsChanged(true);
    WhileAlive(
        &controller, [&] { controller.GridBufferShifted(); },
        [&] {
            if (!controller.Details().RelationList().NoDetailsLinked())
                controller.Details().CollapseEveryDetail();
        });
}

void TcxDBDataProvider::CatchUp() {
    if (Controller().IsDestroying() || Controller().DetailHoldsOtherMaster() ||
        (GridModeActive() && !InsertInProgress() && Controller().CursorIsInOtherMaster()))
        return;
    if (!GridModeActive() && Link_.Changes().All() && !HasEditingRecord()) { // whoever edits would lose it
        Link_.TakeChanges();
        return SourceLayoutChanged(0);
    }
    TcxDataUpdate update(Controller());
    WhileAlive(
        &Controller(), [this] { GridModeActive() ? ResizeGridBuffer() : TakeOverChanges(); },
        [this] {
            if (GridModeActive() && InsertInProgress()) // the window has its row already
                FollowInsert();
        },
        [&] { update.Close(); }, // a neighbour has the focus now where the focused record has gone
        [this] { InsertInProgress() ? FollowInsert() : Link_.DataSetScrolled(0); });
}

// Each record becomes what the dataset has, where it has it.
void TcxDBDataProvider::TakeOverChanges() {
    if (Link_.Changes().All())
        return;
    std::vector<qint64> ids = Link_.TakeChanges().Ids();
    if (InsertInProgress())
        std::erase(ids, DataSet()->RowId()); // only who follows it has that one
    if (ids.empty() || !IsSourceOpen())
        return;
    const auto others =
        std::ranges::stable_partition(ids, [this](qint64 id) { return IsOfThis(DataSet()->PlaceOf(id)); });
    const std::set<qint64> leaving(others.begin(), others.end());
    ids.erase(others.begin(), others.end());
    std::ranges::sort(ids, {}, [this](qint64 id) { return DataSet()->PlaceOf(id); });
    const DestroyGuard gone(&Controller());
    if (!leaving.empty())
        RemoveRecords([&, first = *leaving.begin(), last = *leaving.rbegin()](qint64 id) {
            return id >= first && id <= last && leaving.contains(id); // millions are asked
        });
    for (const qint64 id : ids)
        if (!gone.Fired() && IsSourceOpen())
            PutRecord(id);
    if (!gone.Fired())
        Controller().DropDetailsOfOtherKeys();
}

// Saving what is typed in their details may take away others.
template <class TGoes>
void TcxDBDataProvider::RemoveRecords(TGoes goes) {
    TcxDBDataController& controller = Controller();
    std::vector<std::pair<int, qint64>> leaving;
    for (int record = controller.StoredRecordCount() - 1; record >= 0; --record)
        if (const qint64 id = controller.Storage().RecordId(record); goes(id))
            leaving.emplace_back(record, id);
    for (const auto& [record, id] : leaving)
        if (!WhileAlive(&controller, [&] { controller.SaveDetailsOf(record); }))
            return;
    for (const auto& [record, id] : leaving)
        if (const int now = controller.Storage().RecordWithId(id, record); now != -1)
            controller.RemoveRecord(now);
}

// The record, or a new one with this id when it is -1, becomes that with the number `to`.
void TcxDBDataProvider::PlaceRecord(int record, int to, qint64 id) {
    if (record == -1)
        Controller().Storage().SetRecordId(Controller().InsertRecordAt(to), id);
    else if (record != to)
        Controller().ShiftRecord(record, to);
}

bool TcxDBDataProvider::IsOfThis(int place) const {
    const TcxDBDataController& controller = Controller();
    return place >= 0 && !controller.IsDetailLevelController() &&
           (!controller.IsDetailClone() ||
            (!VarIsEmpty(controller.MasterKeyValues()) &&
             !ReadPlace(place, [&] { return controller.CursorIsInOtherMaster(); })));
}

// That of the nearest row before it; a new one may have none. -1: there is none.
int TcxDBDataProvider::RecordBefore(int place) const {
    int record = -1;
    for (int i = 1; i <= 2 && i <= place && record == -1; ++i)
        record = Controller().Storage().RecordWithId(DataSet()->IdAt(place - i), place - i);
    return record;
}

void TcxDBDataProvider::PutRecord(qint64 id) {
    TcxDBDataController& controller = Controller();
    const int place = DataSet()->PlaceOf(id), before = RecordBefore(place);
    const int known = controller.Storage().RecordWithId(id, place);
    const int record = before + (known == -1 || known > before);
    PlaceRecord(known, record, id);
    WhileAlive(
        &controller, [&] { ReadPlace(place, [&] { ReadRecordAgain(record); }); },
        [&] { controller.RequestRecordUpdate(dcRecord, -1, record); });
}
