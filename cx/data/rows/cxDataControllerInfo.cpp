#include "cxDataControllerInfo.h"

#include "cxCustomDataController.h"

TcxCustomDataControllerInfo::TcxCustomDataControllerInfo(TcxCustomDataController& controller)
    : Controller_(controller), Groups_(*this), Expanding_(*this), Selection_(controller.MakeSelection()) {
    SortingFields_.OnChanged = [this] {
        Changes_ |= ciResort;
        OrderChanged_ = true;
    };
    GroupingFields_.OnChanged = [this] {
        Changes_ |= ciRegroup | ciResort | ciData;
        OrderChanged_ = true;
    };
    Selection_->OnChanged = [this] {
        Changes_ |= ciSelection;
        if (Controller_.Summary()->Options().testFlag(soSelectedRecords))
            Changes_ |= ciData;
    };
}

TcxCustomDataControllerInfo::~TcxCustomDataControllerInfo() = default;

void TcxCustomDataControllerInfo::EndUpdate() {
    --LockCount_;
    ApplyChanges();
}

// Requests

void TcxCustomDataControllerInfo::RequestDataRefresh() {
    AllTouched_ = true;
    RequestRecordsRefresh();
}

void TcxCustomDataControllerInfo::RequestRecordsRefresh() {
    Changes_ |= ciRebuild | ciData;
    if (SortingFields_.Count() > 0)
        Changes_ |= ciResort;
    if (GroupingFields_.Count() > 0)
        Changes_ |= ciRegroup;
    ApplyChanges();
}

// The record may have gone: handlers run between a change and its note.
void TcxCustomDataControllerInfo::TouchRecord(int record) {
    if (AllTouched_ || record < 0 || record >= Controller_.StoredRecordCount())
        return;
    const TcxRecordShifts::TNote note = Shifts_.Note(record);
    if (!Touched_.empty() && Touched_.back() == note)
        return;
    Touched_.push_back(note);
    AllTouched_ = int(Touched_.size()) > RecordList_.Count() / 8 + 16; // building all anew is quicker then
}

void TcxCustomDataControllerInfo::RequestFocusRefresh() {
    Changes_ |= ciRefocus;
    SyncRecordNumbers();
    const TcxCustomDataProvider& provider = Controller_.Provider();
    const int record = provider.FollowsFocus() ? provider.SourceFocusedRecord() : Focusing_.RecordIndex;
    if (Controller_.IsBeingTyped()) // a user who types in a record must not land on a group's row
        Focusing_.Level = TcxDataFocusingInfo::DataRow;
    else if (!Focusing_.IsDataRow() && record != Focusing_.RecordIndex)
        Focusing_.Level = -1;
    Focusing_.RecordIndex = record;
    ApplyChanges();
}

void TcxCustomDataControllerInfo::RequestSummaryRefresh(bool onlyTexts) {
    Changes_ |= onlyTexts ? ciLayout : ciData;
    ApplyChanges();
}

void TcxCustomDataControllerInfo::NoteExpandingChange() {
    Changes_ |= ciExpanding;
    SelectionRowsMoved_ = true;
}

void TcxCustomDataControllerInfo::NoteRecordsChanged(bool focusedRecordTouched) {
    Changes_ |= ciRecords;
    if (focusedRecordTouched)
        PrevFocusing_.Touched = true;
}

// Records that come and go

void TcxCustomDataControllerInfo::RecordInserted(int record) {
    Shifts_.RecordInserted(record);
    TouchRecord(record);
}

void TcxCustomDataControllerInfo::RecordDeleted(int record) {
    Shifts_.RecordDeleted(record);
}

void TcxCustomDataControllerInfo::RecordMoved(int record, int to) {
    Shifts_.RecordMoved(record, to);
    TouchRecord(to);
}

void TcxCustomDataControllerInfo::RecordsAppended(int oldCount, int newCount) {
    for (int record = oldCount; record < newCount && !AllTouched_; ++record)
        TouchRecord(record);
}

void TcxCustomDataControllerInfo::RecordsCut(int newCount) {
    Shifts_.RecordsCut(newCount);
}

// Until the next pass, callers see the rows of the last one, without the records that have gone since.
void TcxCustomDataControllerInfo::SyncRecordNumbers() const {
    if (Shifts_.IsEmpty())
        return;
    const TcxNewRecordNumbers numbers(std::exchange(Shifts_, {}), Touched_);
    std::erase_if(Touched_, [](const TcxRecordShifts::TNote& touch) { return touch.Record == -1; });
    SyncFocus(numbers);
    SyncSelection(numbers);
    RecordList_.Renumber(numbers);
}

// When the focused record goes, the focus passes to the one shown after it, or to the one before it when only
// that is in the same group.
void TcxCustomDataControllerInfo::SyncFocus(const TcxNewRecordNumbers& numbers) const {
    if (Focusing_.RecordIndex < 0)
        return;
    const int index = numbers[Focusing_.RecordIndex];
    const int position = index == -1 ? RecordList_.PositionOf(Focusing_.RecordIndex) : -1;
    Focusing_.RecordIndex = index;
    if (position == -1)
        return;
    const auto nearest = [&](int step) {
        int i = position + step;
        while (i >= 0 && i < RecordList_.Count() && (RecordList_[i] == -1 || numbers[RecordList_[i]] == -1))
            i += step;
        return i >= 0 && i < RecordList_.Count() ? i : -1;
    };
    int heir = nearest(1);
    if (const int levels = Groups_.LevelCount(); levels > 0) {
        const int group = Groups_.GroupOfPosition(position, levels - 1);
        if (heir == -1 || Groups_.GroupOfPosition(heir, levels - 1) != group) {
            const int previous = nearest(-1);
            if (previous != -1 && Groups_.GroupOfPosition(previous, levels - 1) == group)
                heir = previous;
            else if (Focusing_.IsDataRow())
                Focusing_.Level = -1; // the row of the next group, rather than opening it
        }
    }
    if (heir != -1)
        Focusing_.RecordIndex = numbers[RecordList_[heir]];
}

void TcxCustomDataControllerInfo::SyncSelection(const TcxNewRecordNumbers& numbers) const {
    if (Selection_->EntryCount() == 0 || Controller_.InGridMode())
        return;
    Selection_->Remap([&](TcxDataSelection::TEntry& entry) {
        if (entry.Level != TcxDataSelection::GroupLevel)
            entry.Index = numbers[entry.Index];
        return entry.Level == TcxDataSelection::GroupLevel || entry.Index != -1;
    });
}

// Sorting and grouping

// Handlers are told of a request only if it leaves other entries in the list.
template <class F>
static bool Changes(const TcxSortingFieldList& fields, F request) {
    const std::vector<TcxSortingFieldList::TEntry> before = fields.Entries();
    request();
    return fields.Entries() != before;
}

void TcxCustomDataControllerInfo::ChangeSortOrder(TcxCustomDataField* field, TcxDataSortOrder order) {
    Controller_.SortingChanged |= Changes(SortingFields_, [&] { SortingFields_.SetSortOrder(field, order); });
    GroupingFields_.SyncOrders(SortingFields_);
    ApplyChanges();
}

void TcxCustomDataControllerInfo::MoveSortingField(TcxCustomDataField* field, int index) {
    const int current = SortingFields_.IndexOf(field);
    if (current == -1)
        return;
    index = std::clamp(index, 0, SortingFields_.Count() - 1);
    Controller_.SortingChanged |= Changes(SortingFields_, [&] { SortingFields_.Move(current, index); });
    ApplyChanges();
}

void TcxCustomDataControllerInfo::ClearSorting(bool keepGrouped) {
    Controller_.SortingChanged |= Changes(SortingFields_, [&] {
        keepGrouped ? SortingFields_.KeepOnly(GroupingFields_) : SortingFields_.Clear();
    });
    GroupingFields_.SyncOrders(SortingFields_);
    ApplyChanges();
}

void TcxCustomDataControllerInfo::ChangeGroupIndex(TcxCustomDataField* field, int index) {
    Controller_.GroupingChanged |=
        Changes(GroupingFields_, [&] { GroupingFields_.MoveFieldTo(field, index); });
    GroupingFields_.SyncOrders(SortingFields_);
    ApplyChanges();
}

void TcxCustomDataControllerInfo::DropField(TcxCustomDataField* field) {
    SortingFields_.Remove(field);
    if (GroupingFields_.IndexOf(field) != -1) {
        Selection_->ClearAll();
        GroupingFields_.Remove(field);
        GroupingFields_.SyncOrders(SortingFields_);
    }
    if (std::ranges::count(Groups_.Fields(), field) > 0)
        Groups_.Clear(); // else the next pass would save expanded groups by the dropped field
    Expanding_.FieldChanged(field);
    ApplyChanges();
}

void TcxCustomDataControllerInfo::FieldChanged(TcxCustomDataField* field) {
    Changes_ |= ciLayout;
    AllTouched_ = true;
    SortingFields_.TouchField(field);
    GroupingFields_.TouchField(field);
    if (GroupingFields_.IndexOf(field) != -1)
        Selection_->ClearAll();
    Expanding_.FieldChanged(field);
    ApplyChanges();
}

// Records and rows

const TcxRecordList& TcxCustomDataControllerInfo::Records() const {
    SyncRecordNumbers();
    return RecordList_;
}

int TcxCustomDataControllerInfo::RecordListItem(int position) const {
    const TcxRecordList& records = Records();
    const int record = position < 0 || position >= records.Count() ? -1 : records[position];
    return record < Controller_.StoredRecordCount() ? record : -1;
}

int TcxCustomDataControllerInfo::RecordListIndexOf(int record) const {
    return Records().PositionOf(record);
}

std::vector<int> TcxCustomDataControllerInfo::RecordPositions() const {
    std::vector<int> positions(Controller_.StoredRecordCount(), -1);
    for (int i = 0; i < RecordListCount(); ++i)
        if (const int record = RecordListItem(i); record != -1)
            positions[record] = i;
    return positions;
}

int TcxCustomDataControllerInfo::RowCount() const {
    return Groups_.LevelCount() > 0 ? Groups_.RowCount() : RecordListCount();
}

TcxRowInfo TcxCustomDataControllerInfo::GetRowInfo(int rowIndex) const {
    ValidateRowIndex(rowIndex);
    if (Groups_.LevelCount() == 0)
        return {false, 0, RecordListItem(rowIndex)};
    TcxRowInfo info = Groups_.GetRowInfo(rowIndex);
    info.RecordIndex = RecordListItem(info.RecordIndex);
    return info;
}

int TcxCustomDataControllerInfo::RowIndexOfRecord(int record, bool makeVisible) {
    const int position = RecordListIndexOf(record);
    if (position == -1 || Groups_.LevelCount() == 0)
        return position;
    if (makeVisible && Groups_.RowOfPosition(position) == -1) {
        ChangeGroups([&] { Groups_.MakePositionVisible(position); });
        const int row = Groups_.RowOfPosition(position);
        ApplyChanges();
        return row;
    }
    return Groups_.RowOfPosition(position);
}

void TcxCustomDataControllerInfo::ValidateRowIndex(int rowIndex) const {
    if (rowIndex < 0 || rowIndex >= RowCount())
        RaiseDataControllerError("RowIndex out of range");
}

// Selection and groups

TcxDataSelection& TcxCustomDataControllerInfo::Selection() const {
    SyncRecordNumbers();
    return *Selection_;
}

void TcxCustomDataControllerInfo::ChangeRowSelected(int rowIndex, bool select) {
    ValidateRowIndex(rowIndex);
    const DestroyGuard gone(&Controller_);
    if (select && !IsRowSelected(rowIndex) && !Controller_.CanSelectRow(rowIndex))
        return;
    if (gone.Fired() || rowIndex >= RowCount()) // CanSelectRow() may have removed rows
        return;
    const TcxRowInfo row = GetRowInfo(rowIndex);
    int position;
    const bool selected = Selection().FindRow(rowIndex, position);
    if (selected && !select) {
        Selection_->RemoveAt(position);
    } else if (!selected && select && HasRecords(rowIndex)) {
        const bool isGroup = row.Level < Groups_.LevelCount();
        Selection_->AddEntry(position,
                             {isGroup ? TcxDataSelection::GroupLevel : row.Level,
                              isGroup ? Groups_.GroupIndexOfRow(rowIndex) : row.RecordIndex, rowIndex});
    }
    ApplyChanges();
}

// All records of a group's row may have gone since the last pass.
bool TcxCustomDataControllerInfo::HasRecords(int rowIndex) const {
    const TcxRowInfo row = GetRowInfo(rowIndex);
    if (row.RecordIndex != -1 || row.Level == Groups_.LevelCount())
        return row.RecordIndex != -1;
    const int group = Groups_.GroupIndexOfRow(rowIndex);
    for (int position = Groups_.FirstPosition(group); position <= Groups_.LastPosition(group); ++position)
        if (RecordListItem(position) != -1)
            return true;
    return false;
}

void TcxCustomDataControllerInfo::ClearSelection() {
    Selection_->Clear();
    ApplyChanges();
}

bool TcxCustomDataControllerInfo::IsRowSelected(int rowIndex) const {
    ValidateRowIndex(rowIndex);
    return Selection().IsRowSelected(rowIndex);
}

void TcxCustomDataControllerInfo::RemapSelectionByRecord() {
    if (Selection().EntryCount() == 0 || Controller_.InGridMode())
        return;
    constexpr int FewEntries = 8;
    const std::vector<int> positions =
        Selection_->EntryCount() > FewEntries ? RecordPositions() : std::vector<int>();
    Selection_->Remap([&](TcxDataSelection::TEntry& entry) {
        if (entry.Level == TcxDataSelection::GroupLevel || entry.Index >= Controller_.StoredRecordCount())
            return false;
        entry.Level = 0;
        entry.RowIndex = positions.empty() ? RecordListIndexOf(entry.Index) : positions[entry.Index];
        return true;
    });
}

// Called after the records were read again. With keys or lasting ids the selected ones are found again later.
void TcxCustomDataControllerInfo::DropRemovedRecordsFromSelection() {
    if (Selection().EntryCount() == 0)
        return;
    const int count = Controller_.StoredRecordCount();
    if (count == 0) {
        Selection_->ClearAll();
    } else if (!Controller_.RecognizesRecords()) {
        Selection_->Remap([count](const TcxDataSelection::TEntry& entry) {
            return entry.Level == TcxDataSelection::GroupLevel || entry.Index < count;
        });
    }
}

// Groups opened or closed: each entry stands in another row now, or in none.
void TcxCustomDataControllerInfo::RefreshSelectionRows() {
    if (Groups_.LevelCount() == 0)
        return;
    if (Selection().EntryCount() == 0)
        return Selection_->ResetAnchor(); // the anchor follows selected rows only
    const std::vector<int> positions = RecordPositions();
    Selection_->Remap([&](TcxDataSelection::TEntry& entry) {
        if (entry.Level == TcxDataSelection::GroupLevel)
            entry.RowIndex = entry.Index < Groups_.GroupCount() && Groups_.IsVisible(entry.Index)
                                 ? Groups_.RowOfGroup(entry.Index)
                                 : -1;
        else
            entry.RowIndex = entry.Index >= int(positions.size()) || positions[entry.Index] == -1
                                 ? -1
                                 : Groups_.RowOfPosition(positions[entry.Index]);
        return true;
    });
}

void TcxCustomDataControllerInfo::ChangeExpanding(int rowIndex, bool expanded, bool recursive) {
    ValidateRowIndex(rowIndex);
    if (!CanChangeExpanding())
        return;
    ChangeGroups([&] { Groups_.ChangeExpanding(rowIndex, expanded, recursive); });
    FollowExpanding(expanded);
}

void TcxCustomDataControllerInfo::ChangeAllExpanding(bool expanded, bool recursive) {
    if (!CanChangeExpanding())
        return;
    ChangeGroups([&] { Groups_.SetAllExpanded(expanded, recursive); });
    FollowExpanding(expanded);
}

bool TcxCustomDataControllerInfo::CanChangeExpanding() const {
    return Groups_.LevelCount() > 0 && !Controller_.Options().testFlag(dcoGroupsAlwaysExpanded);
}

// `change` opens or closes groups. The focused row is the same one afterwards, unless it is hidden now.
template <class F>
void TcxCustomDataControllerInfo::ChangeGroups(const F& change) {
    const int group = Groups_.GroupIndexOfRow(Focusing_.RowIndex);
    const int place = group == -1 ? 0 : Focusing_.RowIndex - Groups_.RowOfGroup(group);
    change();
    NoteExpandingChange();
    if (group == -1 || !Groups_.IsVisible(group) || (place > 0 && !Groups_.GroupAt(group).Expanded))
        return;
    Focusing_.RowIndex = Groups_.RowOfGroup(group) + place;
    if (!((Changes_ | Reported_) & ciFocus))
        PrevFocusing_.RowIndex = Focusing_.RowIndex;
}

void TcxCustomDataControllerInfo::FollowExpanding(bool expanded) {
    TcxDataUpdate update(Controller_);
    if (!expanded)
        ChangeFocusedRow(LocateFocusedRow(true), false);
    update.Close();
}
