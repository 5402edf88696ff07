#include "Guards.h"
#include "cxDBData.h"

#include <set>

// What the dataset tells, and how the records follow.

void TcxDBDataLink::ActiveChanged() {
    if (Provider_.Controller().IsDestroying())
        return;
    const TcxHeldValue<bool> activating(&Provider_.Controller(), Provider_.Activating_, true);
    Provider_.SourceActiveChanged(Active());
}

void TcxDBDataLink::DataSetChanged() {
    Provider_.CatchUp();
}

// The dataset may have new fields. Reading all records links them; in grid mode it is done here.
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

// Another control may begin to edit as soon as the cursor comes to a record, before the focus has followed.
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

// The view's editor still has a text to be taken, unless its own field is the one that has changed.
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
    Provider_.Selection().RecordRenumbered(old, now);
    const bool wasInNewRow = controller.Editing().IsNewRowRecord(Provider_.EditingRecord());
    if (wasInNewRow) // the focus leaves it now, as if the cursor was moved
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
    if (controller.IsDestroying() || (controller.IsDetail() && !Provider_.DetailPositionedForThis()))
        return;
    for (int item = 0; item < controller.CountItems(); ++item)
        if (controller.FieldOfItem(item) == field) {
            if (controller.FocusItemEditor(item))
                field = nullptr;
            return;
        }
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

// The window has moved: it has other rows now, though none of them has changed.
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

// Brings the records to what the dataset has now.
void TcxDBDataProvider::CatchUp() {
    if (Controller().IsDestroying() || Controller().DetailHoldsOtherMaster())
        return;
    if (Controller().IsDetailLevelController() && !HasEditingRecord() &&
        !WhileAlive(&Controller(), [this] { Controller().ForgetWhoHasDetails(); }))
        return;
    if (!GridModeActive() && Link_.Changes().All() && !HasEditingRecord()) { // else the edit is cancelled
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
        [&] { update.Close(); }, // a neighbour gets the focus where the focused record has gone
        [this] { InsertInProgress() ? FollowInsert() : Link_.DataSetScrolled(0); });
}

// The records that have changed

// Whether the row at this place of the dataset is the controller's: a detail has only those of its master.
bool TcxDBDataProvider::IsOfThis(int place) const {
    const TcxDBDataController& controller = Controller();
    return place >= 0 && !controller.IsDetailLevelController() &&
           (!controller.IsDetailClone() ||
            (!VarIsEmpty(controller.MasterKeyValues()) &&
             !ReadPlace(place, [&] { return controller.CursorIsInOtherMaster(); })));
}

// Saves the details of the records first. That may remove other records, so ids find them again.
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

// Moves the record to the number `to`. With -1 a new one is added there, which gets this id.
void TcxDBDataProvider::PlaceRecord(int record, int to, qint64 id) {
    if (record == -1)
        Controller().Storage().SetRecordId(Controller().InsertRecordAt(to), id);
    else if (record != to)
        Controller().ShiftRecord(record, to);
}

// The record of the row before this place. A new row may have none: then that of the row before it. -1: none.
int TcxDBDataProvider::RecordBefore(int place) const {
    int record = -1;
    for (int i = 1; i <= 2 && i <= place && record == -1; ++i)
        record = Controller().Storage().RecordWithId(DataSet()->IdAt(place - i), place - i);
    return record;
}

// Reads the row with this id into its record, which comes behind that of the row before it.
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

// Records that have gone, or belong to another master now, are removed. All others are read again, or added,
// at their places in the dataset.
void TcxDBDataProvider::TakeOverChanges() {
    if (Link_.Changes().All())
        return;
    std::vector<qint64> ids = Link_.TakeChanges().Ids();
    if (InsertInProgress())
        std::erase(ids, DataSet()->RowId()); // FollowInsert adds the new record, if at all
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
            return id >= first && id <= last && leaving.contains(id); // quick, as all records are asked
        });
    for (const qint64 id : ids)
        if (!gone.Fired() && IsSourceOpen())
            PutRecord(id);
    if (!gone.Fired())
        Controller().DropDetailsOfOtherKeys();
}

// In grid mode: the records around the cursor

int TcxDBDataProvider::GridBufferSize() const {
    const int count = Controller().DataModeController()->GridModeBufferCount();
    return count > 0 ? count : Controller().DefaultGridModeBufferCount();
}

// A row that was in the window before keeps its record, and so its details.
void TcxDBDataProvider::ReadGridModeRecords() {
    TcxDBDataController& controller = Controller();
    Link_.TakeChanges();
    Link_.SetBufferCount(GridBufferSize());
    const std::vector<qint64> ids = Link_.RowIds();
    const std::set<qint64> shown(ids.begin(), ids.end());
    if (!WhileAlive(&controller, [&] { RemoveRecords([&](qint64 id) { return !shown.contains(id); }); }))
        return;
    for (int row = 0; row < int(ids.size()); ++row) {
        const bool isNew = controller.StoredRecordCount() == row; // no old record is left to be placed
        PlaceRecord(isNew ? -1 : controller.Storage().RecordWithId(ids[row], row), row, ids[row]);
    }
    while (controller.StoredRecordCount() > int(ids.size())) // a new row had the id of one that has gone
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

// All records

std::unique_ptr<TcxValueDefReader> TcxDBDataProvider::MakeValueReader() {
    return std::make_unique<TcxValueDefDBReader>();
}

void TcxDBDataProvider::AfterRecordStored(int record) {
    if (record < Controller().StoredRecordCount()) // else a handler has taken it away
        Controller().Storage().SetRecordId(record, DataSet()->RowId());
}

// Reads all records while the cursor stays at the one that is edited. A new one isn't among them yet.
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
