#include "MergeSort.h"
#include "cxCustomDataController.h"

// The pass that brings the rows up to date with what changed.

void TcxCustomDataControllerInfo::ApplyChanges() {
    if (Changes_ == 0 || IsLocked())
        return;
    const DestroyGuard gone(&Controller_);
    while (!gone.Fired() && Changes_ != 0 && !IsLocked())
        Update();
}

// A filter or a comparison may raise. The rows are made usable and reported before the error is raised again.
void TcxCustomDataControllerInfo::Update() {
    std::exception_ptr error;
    const auto attempt = [&error](const auto& step) {
        try {
            step();
        } catch (...) {
            if (!error)
                error = std::current_exception();
        }
    };
    const DestroyGuard gone(&Controller_);
    Updating_ = true;
    attempt([this] {
        Controller_.UpdateGroupingMode();
        do { // again when a handler changed something meanwhile
            const unsigned changes = std::exchange(Changes_, 0);
            Reported_ |= changes;
            BuildRows(changes);
        } while (Changes_ & (ciRebuild | ciRegroup | ciResort));
    });
    if (gone.Fired()) // a comparison freed the controller, or a move of the focus
        std::rethrow_exception(error);
    if (error)
        attempt([this] { ShowUngrouped(); });
    Expanding_.Clear();
    Order_.DropKeys();
    Reported_ |= std::exchange(Changes_, 0);
    if (std::exchange(SelectionRowsMoved_, false))
        RefreshSelectionRows();
    if (Reported_ & ciRows)
        Controller_.Selection().SyncSingleSelection();
    if (Reported_ & ciData)
        attempt([this] { RecalculateSummaries(); });
    Updating_ = false;
    attempt([this] { ReportChanges(); });
    if (error)
        std::rethrow_exception(error);
}

void TcxCustomDataControllerInfo::BuildRows(unsigned changes) {
    SyncRecordNumbers();
    if (changes & ciResort && GroupingFields_.Count() > 0 && RecordsMayChangeGroup()) {
        changes |= ciRegroup;
        Reported_ |= ciData; // groups have other sums then
    }
    std::ranges::sort(Touched_, {}, &TcxRecordShifts::TNote::Record);
    if (std::exchange(SelectionRowsMoved_, false))
        RefreshSelectionRows(); // selected groups are saved by their rows
    int states = 0;
    if (Controller_.Options().testFlag(dcoSaveExpanding)) {
        if (changes & (ciRebuild | ciRegroup))
            states |= TcxDataExpandingInfos::Expanded;
        if (changes & ciRows && Selection_->EntryCount() > 0)
            states |= TcxDataExpandingInfos::Selected;
    }
    if (changes & ciRows)
        Expanding_.Save(states);
    const bool moved = BuildRecordList(changes);
    if (Changes_ & (ciRebuild | ciRegroup | ciResort)) // a comparison regrouped: the next round does it
        Groups_.Clear();
    else if (moved && (changes & ciRegroup || Groups_.LevelCount() != GroupingFields_.Count()))
        Groups_.Build();
    if (changes & (ciRegroup | ciResort))
        FocusTopRowIfResorted();
    if (moved || (changes & ciExpanding && states != 0)) {
        Order_.DropKeys(); // groups are also sought for records that a filter hides, which have none
        Expanding_.Restore();
        int position;
        if (!Controller_.InGridMode() && !Selection_->FindRow(Selection_->AnchorRowIndex(), position))
            Selection_->ResetAnchor();
    }
    SyncFocusedRow();
    Controller_.CheckRecordFocusChange();
}

// Whether records may belong to other groups although the grouping is the same: their values changed, or an
// edited record is held in its row.
bool TcxCustomDataControllerInfo::RecordsMayChangeGroup() const {
    return AllTouched_ || !Touched_.empty() || HeldRecord() != -1;
}

bool TcxCustomDataControllerInfo::MayHaveChanged(int record) const {
    return AllTouched_ || std::ranges::binary_search(Touched_, record, {}, &TcxRecordShifts::TNote::Record);
}

// False when every row still shows what it showed.
bool TcxCustomDataControllerInfo::BuildRecordList(unsigned changes) {
    if (!(changes & (ciRebuild | ciRegroup | ciResort)))
        return false;
    TcxSortingFieldList fields;
    fields.AppendMissing(GroupingFields_);
    fields.AppendMissing(SortingFields_);
    Order_ = TcxRecordOrder(Controller_, fields);
    bool moved = true;
    if (changes & ciRebuild && !AllTouched_ && !OrderChanged_ && !Controller_.InGridMode()) {
        moved = PlaceTouchedRecords();
    } else {
        if (changes & ciRebuild || AllTouched_) {
            AllTouched_ = true; // stays set when a filter or comparison raises
            Groups_.Clear();
            FillRecordList();
            FilterRecordList();
        }
        SortRecordList();
    }
    if (changes & ciRebuild || AllTouched_)
        Touched_.clear();
    AllTouched_ = OrderChanged_ = false;
    return moved;
}

void TcxCustomDataControllerInfo::FillRecordList() {
    std::vector<int> records(Controller_.StoredRecordCount());
    std::iota(records.begin(), records.end(), 0);
    RecordList_ = TcxRecordList(records);
}

void TcxCustomDataControllerInfo::FilterRecordList() {
    if (!Controller_.Search().HasTextFilter() && !Controller_.Filter()->IsFilterApplied())
        return;
    std::vector<int> records = RecordList_.ToVector();
    if (std::erase_if(records, [this](int record) { return !PassesFilters(record); }) == 0)
        return;
    RecordList_ = TcxRecordList(records);
    ClearWholeSelection();
}

// The record that is being edited always passes.
bool TcxCustomDataControllerInfo::PassesFilters(int record) const {
    return record == Controller_.Provider().EditingRecord() ||
           ((!Controller_.Search().HasTextFilter() || Controller_.Search().MatchesTextFilter(record)) &&
            (!Controller_.Filter()->IsFilterApplied() || Controller_.Filter()->IsSatisfiedByRecord(record)));
}

void TcxCustomDataControllerInfo::ClearWholeSelection() {
    if (Selection_->EntryCount() > 0 || Selection_->AnchorRowIndex() != -1)
        Selection_->ClearAll();
}

void TcxCustomDataControllerInfo::SortRecordList() {
    if (Controller_.InGridMode() || RecordList_.Count() == 0)
        return;
    std::vector<int> records = RecordList_.ToVector();
    if (const int next = Controller_.Provider().NextNeighbour(); next >= 0)
        records.push_back(next); // the held record is placed by this one, even if a filter hides it
    if (Order_.Count() > 0)
        Order_.PrepareKeys(records);
    records.resize(RecordList_.Count());
    const int heldRecord = HeldRecord();
    const bool holds = heldRecord != -1 && std::erase(records, heldRecord) > 0;
    if (Order_.Count() > 0)
        Order_.Sort(records);
    else if (!std::is_sorted(records.begin(), records.end()))
        std::sort(records.begin(), records.end());
    RecordList_ = TcxRecordList(records);
    if (holds)
        PutRecord(heldRecord);
}

// The record that keeps its row while it is edited: before NextNeighbour(), or as the last of its group. -1:
// none.
int TcxCustomDataControllerInfo::HeldRecord() const {
    const TcxCustomDataProvider& provider = Controller_.Provider();
    const bool held = IsGrouped() || provider.PreviousNeighbour() != cxNoEditingRecord ||
                      provider.NextNeighbour() != cxNoEditingRecord;
    return held && provider.EditingRecord() >= 0 ? provider.EditingRecord() : -1;
}

// The held record keeps its group and stands right before NextNeighbour(), whatever its values are now.
int TcxCustomDataControllerInfo::CompareRows(int record1, int record2) const {
    if (record1 == record2)
        return 0;
    if (const int held = HeldRecord(); held != -1 && (record1 == held || record2 == held)) {
        const TcxCustomDataProvider& provider = Controller_.Provider();
        const int old1 = provider.GroupedAs(record1), old2 = provider.GroupedAs(record2);
        for (int level = 0; level < std::min(GroupingFields_.Count(), Order_.Count()); ++level)
            if (const int result = Order_.CompareField(level, old1, old2))
                return result;
        const int next = provider.NextNeighbour();
        if (record1 == held) {
            if (next == cxNoEditingRecord)
                return 1;
            if (record2 == next)
                return -1;
            record1 = next;
        } else if (record2 == held) {
            if (next == cxNoEditingRecord)
                return -1;
            if (record1 == next)
                return 1;
            record2 = next;
        }
    }
    return Order_.Compare(record1, record2);
}

// Inserts a record into the sorted list.
void TcxCustomDataControllerInfo::PutRecord(int record) {
    RecordList_.Insert(RecordList_.PartitionPoint([&](int other) { return CompareRows(other, record) < 0; }),
                       record);
}

// Takes the records that changed out of the list, and puts back those that pass the filters. False when each
// of them stands where it belongs.
bool TcxCustomDataControllerInfo::PlaceTouchedRecords() {
    std::vector<int> touched = TouchedRecords();
    if (!RecordList_.DropGone() &&
        std::ranges::all_of(touched, [this](int record) { return KeepsPlace(record); }))
        return false;
    const auto hidden = std::stable_partition(touched.begin(), touched.end(),
                                              [this](int record) { return PassesFilters(record); });
    const bool hides = std::any_of(hidden, touched.end(),
                                   [this](int record) { return RecordList_.PositionOf(record) != -1; });
    for (const int record : touched)
        if (const int position = RecordList_.PositionOf(record); position != -1)
            RecordList_.Delete(position);
    for (const int record : std::span(touched.begin(), hidden))
        PutRecord(record);
    if (hides)
        ClearWholeSelection();
    return true;
}

// The touched records and the held one, whose neighbour may have moved.
std::vector<int> TcxCustomDataControllerInfo::TouchedRecords() const {
    std::vector<int> records;
    for (const TcxRecordShifts::TNote& touch : Touched_)
        if (records.empty() || records.back() != touch.Record)
            records.push_back(touch.Record);
    if (const int held = HeldRecord(); held != -1 && !std::ranges::binary_search(records, held))
        records.push_back(held);
    return records;
}

bool TcxCustomDataControllerInfo::KeepsPlace(int record) const {
    const int position = RecordListIndexOf(record);
    if (PassesFilters(record) != (position != -1))
        return false;
    if (position == -1)
        return true;
    return (position == 0 || CompareRows(RecordList_[position - 1], record) < 0) &&
           (position + 1 == RecordListCount() || CompareRows(record, RecordList_[position + 1]) < 0) &&
           (Groups_.LevelCount() == 0 || Groups_.StillHolds(position));
}

// What is left when a filter or a comparison raised: rows that show records as they are stored.
void TcxCustomDataControllerInfo::ShowUngrouped() {
    if (!AllTouched_)
        FillRecordList();
    AllTouched_ = true;
    Groups_.Clear();
    RemapSelectionByRecord();
    SyncFocusedRow();
}

// Sorting has saved what was edited. A record that is edited all the same keeps the focus.
void TcxCustomDataControllerInfo::FocusTopRowIfResorted() {
    if (!Controller_.Options().testFlag(dcoFocusTopRowAfterSorting) ||
        !(Controller_.GroupingChanged || Controller_.SortingChanged || Controller_.RecordsReloaded) ||
        Controller_.Provider().HasEditingRecord())
        return;
    Controller_.RecordsReloaded = false;
    Focusing_.RowIndex = Focusing_.RecordIndex = Focusing_.Level = -1;
    if (!WhileAlive(&Controller_, [this] { ChangeFocusedRow(0, false); }))
        throw EAbort();
    if (Selection_->EntryCount() > 0)
        Selection_->ClearAll();
}

void TcxCustomDataControllerInfo::RecalculateSummaries() {
    const TComponent* owner = Controller_.Owner();
    if (!owner || !(owner->ComponentState() & (csReading | csDestroying)))
        Controller_.Summary()->Recalculate();
}

void TcxCustomDataControllerInfo::ReportChanges() {
    static constexpr std::pair<unsigned, TcxViewChange> Reports[] = {
        {ciLayout | ciResort, vcLayout},
        {ciRebuild | ciRegroup | ciExpanding, vcData},
        {ciFocus | ciRefocus | ciRecords, vcFocus},
        {ciSelection, vcSelection},
        {ciData, vcSummary},
    };
    TcxViewChanges changes;
    for (const auto& [flags, change] : Reports)
        changes.setFlag(change, Reported_ & flags);
    changes.setFlag(vcSorting, Controller_.SortingChanged);
    changes.setFlag(vcGrouping, Controller_.GroupingChanged);
    Reported_ = 0;
    Controller_.SortingChanged = Controller_.GroupingChanged = Controller_.RecordsReloaded = false;
    Controller_.FlagChanges(changes);
}
