#include "cxCustomDataController.h"

#include "Guards.h"
#include "cxDataKeys.h"

// How changes are collected and reported to the view, the application and the listeners: once for each
// outermost BeginUpdate and EndUpdate. Any of these may change the data again, or free the controller.

void TcxCustomDataController::BeginUpdate() {
    Info_->BeginUpdate();
}

void TcxCustomDataController::EndUpdate() {
    const DestroyGuard gone(this);
    Info_->EndUpdate();
    if (!gone.Fired())
        SendPendingChanges();
}

void TcxCustomDataController::BeginPreservingUpdate() {
    if (PreservingDepth_++ > 0)
        return;
    BeginUpdate();
    SaveObject_ = std::make_unique<TcxSaveObject>();
    SaveObject_->Save(*this);
}

void TcxCustomDataController::EndPreservingUpdate() {
    if (--PreservingDepth_ > 0)
        return;
    const std::unique_ptr<TcxSaveObject> saved = std::move(SaveObject_);
    InAnyCase(
        this, [&] { saved->Restore(*this); }, [this] { EndUpdate(); });
}

void TcxCustomDataController::FlagChanges(TcxViewChanges changes) {
    PendingChanges_ |= changes;
    SendPendingChanges();
}

// What changed in the records

// Merges a change with those noted before: two values of one record make dcRecord, two records make dcFull.
void TcxCustomDataController::TChangeRecord::Add(TcxDataChangeKind kind, int itemIndex, int recordIndex) {
    if (!Noted)
        *this = {true, kind, itemIndex, recordIndex};
    else if (kind == Kind && itemIndex == ItemIndex && recordIndex == RecordIndex)
        return;
    else if (kind <= dcRecord && Kind <= dcRecord && recordIndex == RecordIndex)
        *this = {true, dcRecord, -1, recordIndex};
    else
        *this = {true, dcFull, -1, -1};
}

void TcxCustomDataController::RequestRecordUpdate(TcxDataChangeKind kind, int itemIndex, int record) {
    if (kind > dcRecord || record == -1)
        Info_->TouchAllRecords();
    else
        Info_->TouchRecord(record);
    RequestTouchedUpdate(kind, itemIndex, record);
}

void TcxCustomDataController::RequestTouchedUpdate(TcxDataChangeKind kind, int itemIndex, int record) {
    const DestroyGuard gone(this);
    Change_.Add(kind, itemIndex, record);
    if (kind == dcAppended || kind == dcDeleted)
        Info_->NoteRecordsChanged(false);
    if (kind == dcFull)
        RefreshStructure(false);
    else
        Info_->RequestRecordsRefresh();
    if (!gone.Fired() && !Provider_->HasEditingRecord())
        ForgetWhoHasDetails();
}

void TcxCustomDataController::RequestFullUpdate() {
    TcxDataUpdate update(*this);
    Info_->RequestDataRefresh();
    update.Close();
}

void TcxCustomDataController::RequestInfoUpdate(bool onlyTexts) {
    Info_->RequestSummaryRefresh(onlyTexts);
}

void TcxCustomDataController::ApplyFilterChange() {
    const DestroyGuard gone(this);
    Editing_.CancelEditing();
    if (!gone.Fired())
        RequestFullUpdate();
    if (gone.Fired())
        return;
    CheckRecordFocusChange();
    Selection().SyncSingleSelection();
}

// Telling the view and the listeners

void TcxCustomDataController::SendPendingChanges() {
    if (!PendingChanges_ || Info_->IsLocked())
        return;
    const DestroyGuard gone(this);
    if (std::exchange(LayoutPending_, false)) {
        ProviderLayoutChanged(0);
        if (gone.Fired())
            return;
    }
    const TcxViewChanges changes = std::exchange(PendingChanges_, {});
    const std::pair<TcxViewChanges, std::function<void()>> steps[] = {
        {vcFocus, [this] { TellFocusChanged(); }},
        {vcSelection, [this] { Selection_->TellChange(); }},
        {vcSearch, [this] { TellControl(TcxSearchChangedInfo()); }},
        {vcSavedRecord, [this] { TellControl(TcxBookmarkChangedInfo()); }},
        {vcGrouping,
         [this] {
             if (!Owner_ || !Owner_->ComponentState().testFlag(csReading))
                 OnGroupingChanged(this);
         }},
        {vcSorting, [this] { TellSortingChanged(); }},
        {vcCloneReloaded,
         [this] {
             if (DetailRole() == TDetailRole::Clone)
                 DetailLevelController()->RefreshFocus();
         }},
    };
    if (changes & vcData)
        TellDataChanged();
    else if (changes & (vcLayout | vcDetails | vcSummary))
        TellControl(TcxLayoutChangedInfo());
    else if (changes & vcEditing)
        TellControl(TcxUpdateRecordInfo(CurrentRecordIndex()));
    for (const auto& [flag, tell] : steps)
        if (!gone.Fired() && changes & flag)
            tell();
}

void TcxCustomDataController::TellControl(const TcxUpdateControlInfo& info) {
    const auto handler = OnUpdateControl; // a copy: the handler may reassign OnUpdateControl
    if (handler)
        handler(info);
}

void TcxCustomDataController::TellDataChanged() {
    auto [noted, kind, itemIndex, record] = std::exchange(Change_, {});
    if (kind == dcValue && itemIndex == -1)
        kind = dcRecord;
    if (kind <= dcRecord && record == -1 && !Editing_.IsNewRowRecord(-1))
        kind = dcFull;
    const DestroyGuard gone(this);
    TellControl(TcxDataChangedInfo(kind, itemIndex, record));
    if (!gone.Fired())
        TellListeners(kind, itemIndex, record);
}

void TcxCustomDataController::TellListeners(TcxDataChangeKind kind, int itemIndex, int record) {
    if (OwnerDestroying())
        return;
    DataChangeDeferred_ = OwnerLoading();
    if (DataChangeDeferred_)
        return;
    const DestroyGuard gone(this);
    if (!IsDetailLevelController()) {
        if (kind <= dcRecord && (record != -1 || Editing_.IsNewRowRecord(-1)))
            OnRecordChanged(this, record, itemIndex);
        if (!gone.Fired())
            OnDataChanged(this);
        if (gone.Fired())
            return;
    }
    if (InGridMode() && Provider_->IsLocating())
        return;
    const auto listeners = Listeners_;
    for (const auto& listener : listeners) {
        if (gone.Fired())
            return;
        if (std::find(Listeners_.begin(), Listeners_.end(), listener) != Listeners_.end())
            (*listener)(this);
    }
}

void TcxCustomDataController::AddDataChangedListener(const TNotifyEvent& listener) {
    Listeners_.push_back(std::make_shared<TNotifyEvent>(listener));
}

void TcxCustomDataController::RemoveDataChangedListener(const TNotifyEvent& listener) {
    const auto place = std::find_if(Listeners_.begin(), Listeners_.end(),
                                    [&](const auto& other) { return *other == listener; });
    if (place != Listeners_.end())
        Listeners_.erase(place);
}

void TcxCustomDataController::OwnerLoaded() {
    const DestroyGuard gone(this);
    Filter_->OwnerLoaded();
    if (Filter_->IsFilterApplied())
        RequestFullUpdate(); // a filter that comes with a form waits until all of the form is there
    if (!gone.Fired() && DataChangeDeferred_)
        TellListeners(dcFull, -1, -1);
    if (!gone.Fired())
        Summary_->OwnerLoaded();
}

void TcxCustomDataController::AfterDataReloaded() {
    if (DetailRole() == TDetailRole::Clone)
        FlagChanges(vcCloneReloaded);
}

void TcxCustomDataController::TellFocusChanged() {
    const TcxDataFocusingInfo before = Info_->PrevFocusing(), now = Info_->Focusing();
    const int record = CurrentRecordIndex();
    Info_->FocusReported();
    const DestroyGuard gone(this);
    if (before.RowIndex != now.RowIndex)
        TellControl(TcxFocusedRowChangedInfo(before.RowIndex, now.RowIndex));
    if (gone.Fired() || (before.RecordIndex < 0 && record < 0 && !before.Touched))
        return;
    TellControl(TcxFocusedRecordChangedInfo(before.RecordIndex, record, before.RowIndex, now.RowIndex,
                                            before.Touched));
    if (!gone.Fired())
        Search_.StopSearch();
}

void TcxCustomDataController::TellSortingChanged() {
    if (TellingSorting_ || (Owner_ && Owner_->ComponentState().testFlag(csReading)))
        return;
    const TcxHeldValue<bool> telling(this, TellingSorting_, true);
    OnSortingChanged(this);
}
