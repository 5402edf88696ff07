#include "cxDBDataProvider.h"

#include "Database.h"
#include "Guards.h"
#include "cxDB.h"
#include "cxDBData.h"
#include "cxDataUtils.h"
#include "cxVariants.h"

// All providers, whose links may show the same dataset.
static std::vector<TcxDBDataProvider*>& DataSetProviderList() {
    static std::vector<TcxDBDataProvider*> list;
    return list;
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

// All details of a master are loaded from their own query, as it is opened for other masters, too.
bool TcxDBDataProvider::GridModeActive() const {
    const TcxDBDataModeController& mode = *Controller().DataModeController();
    return mode.GridMode() && !Grouped && !Controller().IsDetailLevelController() &&
           !(mode.DetailInSQLMode() && Controller().IsDetailClone());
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
    if (!IsSourceOpen() || !(GridModeActive() || mode.SyncMode()))
        return false;
    return !Controller().IsDetail() || ((!mode.DetailInSQLMode() || DetailPositioned_) &&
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

// Also true while the user types into the record in another view, whose text isn't in the dataset yet.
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
    const bool hasOwnQuery = controller.DataModeController()->DetailInSQLMode() && controller.IsDetailClone();
    if (!IsSourceOpen() || DataSet()->IsEmpty() || (hasOwnQuery && !DetailPositioned_))
        return -1;
    const int record = controller.Storage().RecordWithId(DataSet()->RowId(), DataSet()->RecNo() - 1);
    const bool isFound = !hasOwnQuery || (record != -1 && IsReading(record));
    return isFound ? record : controller.FindRecordByKeys(controller.CursorKeyValues());
}

// A query that is opened again for its master may number its rows differently, so keys are compared.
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

// When its record is deleted the cursor comes to another one, which doesn't count as a move.
bool TcxDBDataProvider::NoteCursor() {
    if (!IsSourceOpen() || HasEditingRecord())
        return true;
    const QString before = std::exchange(Cursor_, DataSet()->Bookmark());
    return before != Cursor_ && (before.isEmpty() || BookmarkValid(before));
}

// Leaving the edited record saves it, which may move the rows, so the new record is found by its bookmark. An
// edit that another control has begun is saved even when it is in this very record.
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

// The rows of a query are numbered anew each time that it is opened.
bool TcxDBDataProvider::HasLastingIds() const {
    return !GridModeActive() && IsSourceOpen() && DataSet()->CanModify();
}

// Moves the cursor `distance` rows beyond the edge of the window.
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
    } catch (const EDatabaseError&) { // to fail here does no harm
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

// Searching rows that aren't loaded

bool TcxDBDataProvider::GridModeSearch(const QString& text, bool forward, bool fromNext) {
    const int item = Controller().Search().TypedItemIndex();
    if (!IsSourceOpen() || HasEditingRecord() || DataSet()->IsEmpty() || item == -1)
        return false;
    const auto matches = [&] {
        return SameTextOrPrefix(Controller().FilterDisplayText(Link_.ActiveRecord(), item), text, true);
    };
    const DestroyGuard gone(&Controller());
    if (!fromNext && matches()) {
        if (!gone.Fired())
            Controller().RefreshFocus();
        return true;
    }
    bool found = false;
    DoSilently([&] {
        SavePosition();
        found = SearchFrom(matches, forward, !fromNext);
        if (!found)
            RestorePosition();
    });
    if (!found || gone.Fired())
        return false;
    Controller().Selection().SyncSingleSelection();
    Controller().FlagChanges(vcLayout);
    return true;
}

// Steps on to the next record that matches. With `wraps` it continues at the other end, once around.
bool TcxDBDataProvider::SearchFrom(const std::function<bool()>& matches, bool forward, bool wraps) {
    const int count = DataSet()->RecordCount(), start = DataSet()->RecNo();
    const int reach = wraps ? count - 1 : forward ? count - start : start - 1;
    for (int i = 0; i < reach; ++i) {
        if (DataSet()->MoveBy(forward ? 1 : -1) == 0)
            forward ? DataSet()->First() : DataSet()->Last();
        if (matches())
            return true;
    }
    return false;
}

// Several controllers on one dataset

// Cancels what is being edited: once `act` has read the records anew, nothing tells which one it belonged to.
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

bool TcxDBDataProvider::AnotherBegins() const {
    return std::ranges::any_of(Siblings(),
                               [this](const auto* each) { return each != this && each->Begins_; });
}

// Whether an open detail shows the new record.
bool TcxDBDataProvider::IsShownBelowMaster() const {
    return Controller().IsDetailLevelController() &&
           std::ranges::any_of(Siblings(), [](const TcxDBDataProvider* each) {
               const TcxDBDataController& detail = each->Controller();
               return detail.IsDetailClone() && !detail.CursorIsInOtherMaster() &&
                      each->EditingRecord() != cxNoEditingRecord;
           });
}

// Whether the new record of another control can only belong to the master of these details. In grid mode
// those of all masters follow it.
bool TcxDBDataProvider::IsOfOnlyMaster() const {
    return std::ranges::none_of(Siblings(), [this](const TcxDBDataProvider* each) {
        const TcxDBDataController& other = each->Controller();
        return each->GridModeActive() && other.IsDetailClone() &&
               !VariantsCompareEqual(other.MasterKeyValues(), Controller().MasterKeyValues());
    });
}

// Rows of the window

// A new record may have no row there yet.
template <class TResult>
TResult TcxDBDataProvider::ReadLinked(int row, const TcxCustomDataField& field,
                                      TResult (TField::*read)() const) const {
    const TField* source = FieldOf(field);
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

// Empty when the dataset's row has a value by now, as another control may have written it, or is another
// record, as the query may have been opened for another master.
QString TcxDBDataProvider::TextWithoutValue(int record, const TField& field) const {
    const int place = IsSourceOpen() && record >= 0 ? DataSet()->PlaceOf(RecordId(record)) : -1;
    const auto read = [&] { return field.IsNull() && IsReading(record) ? field.DisplayText() : QString(); };
    return IsOfThis(place) ? ReadPlace(place, read) : QString();
}

// Details

void TcxDBDataProvider::SetDetailPositioned(bool value) {
    const DestroyGuard gone(&Controller());
    if (const TcxCustomDataRelation* relation = Controller().OwningRelation(); value && relation)
        TcxDataControllerDetails::VisitDetailPath(*relation, [this](TcxCustomDataController& clone) {
            if (auto* other = qobject_cast<TcxDBDataController*>(&clone); other && other != &Controller())
                other->LoseFocusToOtherDetail();
        });
    if (!gone.Fired() && std::exchange(DetailPositioned_, value) != value)
        Controller().DetailActiveChanged(value);
}

// Several details may share a dataset: whether an event of its record concerns this one.
bool TcxDBDataProvider::DetailPositionedForThis() const {
    const TcxDataControllerEditing& editing = Controller().Editing();
    if (!Controller().IsDetail() || Controller().DataModeController()->DetailInSQLMode() || !FollowsFocus())
        return DetailPositioned_;
    if (Begins_ || AnotherBegins())
        return Begins_;
    return Controller().CurrentRowIndex() != -1 || (editing.NewRowIsFocused() && InsertInProgress());
}

// Looks for a detail without moving the dataset's cursor, as a detail may be edited there.
bool TcxDBDataProvider::SourceHasChildren(int record, int relationIndex) const {
    TcxDBDataController& master = Controller();
    const auto* relation =
        static_cast<const TcxDBDataRelation*>(master.Details().RelationList().RelationAt(relationIndex));
    const TcxDBDataController* level = relation->DetailLevel();
    if (!level)
        return TcxCustomDataProvider::SourceHasChildren(record, relationIndex);
    const QString names = level->MasterDetailKeyNames();
    const TVariant keys = relation->MasterKeyValues(record);
    bool hasChildren = true;
    if (master.OnDetailHasChildren) {
        master.OnDetailHasChildren(&master, record, relationIndex, names, keys, hasChildren);
        return hasChildren;
    }
    const TcxDBDataModeController& mode = *level->DataModeController();
    if (mode.GridMode() || mode.DetailInSQLMode())
        return true;
    if (!level->Provider().IsSourceOpen() || names.isEmpty())
        return false;
    const QString twice = names + ";" + names; // an array for any record found, even of Nulls
    return VarIsArray(level->DataSet()->Lookup(names, keys, twice));
}
