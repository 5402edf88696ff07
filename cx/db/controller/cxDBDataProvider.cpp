#include "cxDBDataProvider.h"

#include "Database.h"
#include "Guards.h"
#include "cxDB.h"
#include "cxDBData.h"
#include "cxDataUtils.h"

constexpr qint64 NewRecordId = std::numeric_limits<qint64>::min();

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
    const int cursor = link.ActiveRecord();
    link.SetActiveRecord(row);
    std::invoke_result_t<TRead> result;
    InAnyCase([&] { result = read(); }, [&] { link.SetActiveRecord(cursor); });
    return result;
}

TcxDBDataProvider::TcxDBDataProvider(TcxDBDataController& controller) : TcxCustomDataProvider(controller) {
    DataSetProviderList().push_back(this);
}

TcxDBDataProvider::~TcxDBDataProvider() {
    std::erase(DataSetProviderList(), this);
    for (TcxDBDataProvider* other : DataSetProviderList())
        std::erase(other->Waiting_, this);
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
    return !Controller().IsDetail() ||
           (mode.DetailInSyncMode && (!mode.DetailInSQLMode || DetailPositioned_) &&
            (Controller().HasRecordKeys() || GridModeActive()));
}

bool TcxDBDataProvider::CanProvideData() const {
    return IsSourceOpen() && !DataSet()->ControlsDisabled();
}

bool TcxDBDataProvider::IsStructureAvailable() const {
    return DataSet() && !DataSet()->Fields().empty() && (DataSet()->Active() || !DataSet()->DefaultFields());
}

bool TcxDBDataProvider::AtSourceStart() const {
    return Link_.Bof();
}

bool TcxDBDataProvider::AtSourceEnd() const {
    if (Link_.Eof() || !Controller().IsDetailClone() || GridModeActive())
        return Link_.Eof();
    return VarIsEmpty(Controller().MasterKeyValues()) ||
           (DataSet()->State() == dsBrowse && Controller().CursorIsInOtherMaster());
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
    return IsSourceOpen() && DataSet()->CanModify() && FollowsFocus();
}

bool TcxDBDataProvider::DeleteAllowed() const {
    return ModifyAllowed() && !DataSet()->IsEmpty();
}

int TcxDBDataProvider::SourceFocusedRecord() const {
    if (!InsertInProgress())
        return BufferRow_;
    if (!ReloadingGrid_)
        return EditingRecord();
    return Controller().Editing().NewRowIsFocused() ? Controller().Editing().NewRowRecordIndex() : BufferRow_;
}

// The cursor

void TcxDBDataProvider::StepFirst() {
    const TcxHeldValue<bool> stepping(&Controller(), SteppingFirst_, true);
    TcxCustomDataProvider::StepFirst();
    if (!GridModeActive()) { // all records will be read
        BufferRow_ = -1;
        MustCatchUp_ = ChangeMissed_ = false;
        ForgetLastEdit();
    }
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
    if (reopened)
        SavePosition();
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
bool TcxDBDataProvider::StepToRecord(int record) {
    const QString bookmark = QString::number(RecordId(record));
    const bool isThere = BookmarkValid(bookmark);
    if (isThere && DataSet()->Bookmark() != bookmark)
        DataSet()->SetBookmark(bookmark);
    return isThere;
}

// In grid mode the dataset alone knows the records, and a new one not before it is saved.
qint64 TcxDBDataProvider::RecordId(int record) const {
    if (!GridModeActive())
        return TcxCustomDataProvider::RecordId(record);
    return !IsSourceOpen() || DataSet()->IsEmpty() || (InsertInProgress() && record == Link_.ActiveRecord())
               ? NewRecordId
               : ReadRow(record, [this] { return DataSet()->RowId(); });
}

int TcxDBDataProvider::RecordWithId(qint64 id, int expected) {
    if (!GridModeActive())
        return TcxCustomDataProvider::RecordWithId(id, expected);
    if (!HasRecordWithId(id))
        return -1;
    if (id == NewRecordId)
        return Link_.ActiveRecord();
    for (int row = 0; row < Link_.RecordCount(); ++row)
        if (RecordId(row) == id)
            return row;
    DataSet()->SetBookmark(QString::number(id));
    return Link_.ActiveRecord();
}

bool TcxDBDataProvider::HasRecordWithId(qint64 id) const {
    if (!GridModeActive())
        return TcxCustomDataProvider::HasRecordWithId(id);
    return id == NewRecordId ? InsertInProgress() : BookmarkValid(QString::number(id));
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
        Saved_ = {DataSet()->Bookmark(), Link_.ActiveRecord(), Link_.Bof(), Link_.Eof()};
}

// The same record, and if possible in the same row of the window.
void TcxDBDataProvider::RestorePosition() {
    if (!BookmarkValid(Saved_.Bookmark))
        return;
    try {
        DataSet()->SetBookmark(Saved_.Bookmark);
        Link_.PlaceCursorAt(Saved_.Row);
        if (Saved_.Bof && DataSet()->RecNo() == 1)
            DataSet()->Prior();
        if (Saved_.Eof && DataSet()->RecNo() == DataSet()->RecordCount())
            DataSet()->Next();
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

void TcxDBDataProvider::LocateStarted() {
    TcxCustomDataProvider::LocateStarted();
    if (HasEditingRecord())
        LetAllSpeak();
}

// What will be saved or taken back is a change that all have to show.
void TcxDBDataProvider::LetAllSpeak() {
    for (TcxDBDataProvider* each : Siblings())
        if (!each->Controller().IsDetailLevelController())
            each->MustCatchUp_ = true;
}

// The records are read anew: nobody could tell to which of them an edit belongs.
void TcxDBDataProvider::LockNotifications() {
    TcxCustomDataProvider::LockNotifications();
    Locked_.push_back(DataSet());
    if (!DataSet())
        return;
    DataSet()->DisableControls();
    if (HasEditingRecord()) {
        LetAllSpeak();
        DataSet()->Cancel();
    }
}

void TcxDBDataProvider::UnlockNotifications() {
    const QPointer<TDataSet> dataSet = Locked_.back();
    Locked_.pop_back();
    const DestroyGuard gone(&Controller());
    InAnyCase(
        [&] {
            if (dataSet)
                dataSet->EnableControls();
        },
        [&] {
            if (!gone.Fired())
                TcxCustomDataProvider::UnlockNotifications();
        });
}

bool TcxDBDataProvider::IsOtherAdding() const {
    return std::ranges::any_of(
        Siblings(), [this](const TcxDBDataProvider* each) { return each != this && each->Adding_; });
}

// The busy one tells this one later.
bool TcxDBDataProvider::IsOtherProviderBusy() {
    for (TcxDBDataProvider* each : Siblings())
        if (each != this && each->IsLocked()) {
            if (std::find(each->Waiting_.begin(), each->Waiting_.end(), this) == each->Waiting_.end())
                each->Waiting_.push_back(this);
            return true;
        }
    return false;
}

bool TcxDBDataProvider::MustKeepQuiet() const {
    const auto isBusy = [this](const TcxDBDataProvider* each) {
        return each->IsLocked() || each->SyncingOthers_ || (each->IsLocating() && GridModeActive());
    };
    const auto siblings = Siblings();
    const auto busy = std::ranges::find_if(siblings, isBusy);
    return busy != siblings.end() && !MustCatchUp_ &&
           ((*busy)->SyncingOthers_ || !(GridModeActive() && Controller().IsLocating()));
}

// Each once: while this one is still busy, they wait again. Those whose dataset has closed or gone meanwhile
// hear of that instead.
void TcxDBDataProvider::SyncWaiting() {
    if (SyncingOthers_)
        return;
    const TcxHeldValue<bool> syncing(&Controller(), SyncingOthers_, true);
    const DestroyGuard gone(&Controller());
    for (size_t left = Waiting_.size(); left > 0 && !gone.Fired() && !Waiting_.empty(); --left) {
        TcxDBDataProvider* other = Waiting_.front();
        Waiting_.erase(Waiting_.begin());
        if (other->IsSourceOpen())
            other->Link_.DataSetChanged();
    }
}

// Rows of the window

template <class TRead>
auto TcxDBDataProvider::ReadLinked(int row, const TcxCustomDataField& field, TRead read) const {
    using TResult = std::invoke_result_t<TRead, const TField&>;
    const TField* source = DBField(field).Field();
    const auto readSource = [&] { return source->IsNull() ? TResult() : read(*source); };
    if (!source || !IsSourceOpen())
        return TResult();
    if (row >= 0 && row < Link_.RecordCount())
        return ReadRow(row, readSource);
    return InsertInProgress() ? readSource() : TResult();
}

TVariant TcxDBDataProvider::LinkedValue(int row, const TcxCustomDataField& field) const {
    const TVariant value = ReadLinked(row, field, [](const TField& source) { return source.Value(); });
    return VarIsEmpty(value) ? TVariant::Null() : value;
}

QString TcxDBDataProvider::LinkedDisplayText(int row, const TcxCustomDataField& field) const {
    return ReadLinked(row, field, [](const TField& source) { return source.DisplayText(); });
}

int TcxDBDataProvider::GridBufferSize() const {
    const int count = Controller().DataModeController()->GridModeBufferCount();
    return count > 0 ? count : Controller().DefaultGridModeBufferCount();
}

void TcxDBDataProvider::ReadGridModeRecords() {
    Link_.SetBufferCount(GridBufferSize());
    Controller().Storage().ClearRecords(true);
    Controller().Storage().ChangeRecordCount(Link_.RecordCount());
    BufferRow_ = Link_.ActiveRecord();
    Selection().DropInvalid();
}

void TcxDBDataProvider::ReloadGridBuffer() {
    if (!GridModeActive() || !IsSourceOpen())
        return;
    Link_.SetBufferCount(GridBufferSize());
    BufferRow_ = Link_.ActiveRecord();
    const bool sameCount = Controller().StoredRecordCount() == Link_.RecordCount();
    const DestroyGuard gone(&Controller());
    SourceDataChanged(sameCount ? dcRecord : dcFull, -1, -1);
    if (sameCount && !gone.Fired())
        Controller().RefreshFocus();
}

// Whoever edits a record meanwhile goes on with it.
void TcxDBDataProvider::ResizeGridBuffer() {
    const bool inNewRow = Controller().Editing().IsNewRowRecord(EditingRecord()),
               editStarted = IsEditStarted();
    const TcxHeldValue<bool> own(&Controller(), DataChangeLocked, HasEditingRecord());
    if (!WhileAlive(&Controller(), [this] { ReloadGridBuffer(); }) || !HasEditingRecord())
        return;
    if (!inNewRow)
        EditingRecord_ = BufferRow_;
    if (editStarted)
        SetEditStarted();
}

std::unique_ptr<TcxValueDefReader> TcxDBDataProvider::MakeValueReader() {
    return std::make_unique<TcxValueDefDBReader>();
}

void TcxDBDataProvider::AfterRecordStored(int record) {
    if (record >= Controller().StoredRecordCount()) // a handler has taken it away
        return;
    Controller().Storage().SetRecordId(record, DataSet()->RowId());
    // The cursor is to go back to it.
    if (BufferRow_ == -1 && !Saved_.Bookmark.isEmpty() && Saved_.Bookmark == DataSet()->Bookmark())
        BufferRow_ = record;
}

// The dataset made its fields anew while it opened.
void TcxDBDataProvider::FieldGone() {
    FieldsRecreated |= SteppingFirst_ && DataSet() && !DataSet()->Active();
}

// The dataset reports

void TcxDBDataLink::ActiveChanged() {
    if (Provider_.Controller().IsDestroying())
        return;
    const TcxHeldValue<bool> activating(&Provider_.Controller(), Provider_.Activating_, true);
    Provider_.Settle([this] { Provider_.SourceActiveChanged(Active()); });
}

void TcxDBDataLink::DataSetChanged() {
    Provider_.Settle([this] { Provider_.CatchUp(false); });
}

void TcxDBDataLink::LayoutChanged() {
    Provider_.Settle([this] { Provider_.CatchUp(true); });
}

void TcxDBDataLink::DataSetScrolled(int distance) {
    if (!Provider_.Controller().IsDestroying())
        Provider_.Settle([&] { Provider_.SourceScrolled(distance); });
}

void TcxDBDataLink::EditingChanged() {
    if (Provider_.Controller().IsDestroying())
        return;
    if (!Provider_.HasEditingRecord())
        Provider_.EndEdit();
    else if (Provider_.FollowsFocus() && !Provider_.InsertInProgress() &&
             !Provider_.Controller().Editing().NewRowIsFocused())
        Provider_.EditingStarted();
}

// What is in an editor stays to be taken, unless its own field got another value.
void TcxDBDataLink::RecordChanged(TField* field) {
    if (Provider_.Controller().IsDestroying())
        return;
    const TcxDBDataController& controller = Provider_.Controller();
    const bool isOthers = controller.IsDetail() && controller.DataModeController()->DetailInSyncMode &&
                          !Provider_.DetailPositionedForThis();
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

// Once saved, a new record is followed, wherever the cursor goes then.
void TcxDBDataLink::UpdateData() {
    if (Provider_.Controller().IsDestroying())
        return;
    WhileAlive(
        &Provider_.Controller(), [this] { Provider_.FinishEditState(); },
        [this] {
            if (Provider_.InsertInProgress() && Provider_.RecordModified())
                Provider_.Cursor_.clear();
        });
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
    const bool gridMode = GridModeActive(), editStarted = IsEditStarted();
    const DestroyGuard gone(&Controller());
    if (!gridMode) {
        BufferRow_ += distance;
    } else {
        BufferRow_ = Link_.ActiveRecord();
        if (distance != 0) {
            Controller().Info().NoteRecordsChanged(true);
            Controller().GridBufferShifted();
            if (!gone.Fired() && !Controller().Details().RelationList().NoDetailsLinked())
                Controller().Details().CollapseEveryDetail();
        }
    }
    if (!gone.Fired())
        TcxCustomDataProvider::SourceScrolled(distance);
    if (!gone.Fired() && editStarted && HasEditingRecord()) // nobody has taken what is in the editor
        SetEditStarted();
    if (!gone.Fired() && gridMode && Controller().DataSetSequenced())
        Controller().GridModeScrolled();
}

// A detail that moves the cursor about, or opens its query anew, changes nothing for the others.
void TcxDBDataProvider::SourceLayoutChanged(int kind) {
    const bool detailReads = std::ranges::any_of(Siblings(), [](const TcxDBDataProvider* each) {
        return each->IsLocked() && each->Controller().IsDetail();
    });
    if (!detailReads)
        TcxCustomDataProvider::SourceLayoutChanged(kind);
    else if (CanProvideData())
        Controller().LinkAllFields();
}

// The view hears of all at once: the row for new records would be empty before it is left.
void TcxDBDataProvider::Settle(const std::function<void()>& catchUp) {
    const DestroyGuard gone(&Controller());
    InAnyCase(catchUp, [&] {
        if (const auto update = gone.Fired() ? nullptr : std::move(Settling_))
            update->Close();
    });
}

void TcxDBDataProvider::CatchUp(bool anyRows) {
    const bool missed = std::exchange(ChangeMissed_, true); // as this one will be, unless it is followed
    if (Controller().IsDestroying() || IsOtherProviderBusy() || Controller().DetailHoldsOtherMaster() ||
        (GridModeActive() && !InsertInProgress() && Controller().CursorIsInOtherMaster()))
        return;
    if (MustKeepQuiet()) {
        Link_.DataSetScrolled(0);
        return;
    }
    LayoutMissed_ |= anyRows;
    if (LayoutMissed_ && !HasEditingRecord())
        ReadAnew();
    else if (GridModeActive())
        CatchUpGrid();
    else if (HasEditingRecord() && !InsertInProgress()) // reading all would take the record from who edits it
        Link_.DataSetScrolled(0);
    else {
        ChangeMissed_ = missed;
        InsertInProgress() ? FollowInsert() : CatchUpRecords();
    }
}

void TcxDBDataProvider::ReadAnew() {
    LayoutMissed_ = false;
    Deleting_ = -1;
    ForgetLastEdit();
    SourceLayoutChanged(0);
}

void TcxDBDataProvider::CatchUpGrid() {
    const TcxHeldValue<bool> reloading(&Controller(), ReloadingGrid_, true);
    TcxDataUpdate update(Controller());
    WhileAlive(
        &Controller(), [this] { ReloadGridBuffer(); }, [this] { Selection().DropInvalid(); },
        [this] { Controller().CheckRecordFocusChange(); },
        [this] {
            if (InsertInProgress())
                FollowInsert();
        });
    update.Close();
}

// With smart refresh only the edited record is read again, unless somebody else's came or went. Without it
// records are known by their places.
void TcxDBDataProvider::CatchUpRecords() {
    const DestroyGuard gone(&Controller());
    bool isDone = false;
    if (!SmartRefreshActive()) {
        isDone = ApplyCursorRow();
    } else {
        ChangeMissed_ = true; // a new record lies where it was begun, not where its row is
        ApplyEditedRecord();
        isDone = !gone.Fired() && IsSourceOpen() &&
                 (Deleting_ != -1 || Controller().StoredRecordCount() == DataSet()->RecordCount());
    }
    if (gone.Fired())
        return;
    ForgetLastEdit();
    if (isDone)
        Link_.DataSetScrolled(0);
    else if (IsSourceOpen())
        SourceDataChanged(dcFull, -1, -1);
}
