#include "cxCustomDataController.h"
#include "cxVariants.h"

void TcxDataExpandingInfos::Clear() {
    States_ = 0;
    Held_ = false;
    Fields_.clear();
    Groups_.clear();
}

void TcxDataExpandingInfos::FieldChanged(const TcxCustomDataField* field) {
    if (std::find(Fields_.begin(), Fields_.end(), field) != Fields_.end()) {
        Fields_.clear();
        Groups_.clear();
    }
}

void TcxDataExpandingInfos::FocusMoved() {
    for (TGroup& group : Groups_)
        group.States &= ~Focused;
}

// Saves only visible groups that are expanded, selected or focused, with the groups around them. Those that
// are selected or focused stay so whatever the states.
void TcxDataExpandingInfos::Save(int states) {
    if (Held_ && states != 0)
        return;
    Clear();
    States_ = states;
    const TcxDataGroups& groups = Info_.Groups();
    Fields_ = groups.Fields();
    const int focused = FocusedGroup();
    if (states == 0 && Info_.Selection().EntryCount() == 0 && focused == -1)
        return;
    const bool allExpanded = Info_.Controller().Options().testFlag(dcoGroupsAlwaysExpanded);
    std::vector<int> saved(groups.GroupCount(), -1); // by group its index in Groups_
    for (int i = 0; i < groups.GroupCount(); ++i) {
        const TcxDataGroupInfo& group = groups.GroupAt(i);
        if (!groups.IsVisible(i))
            continue;
        int groupStates = group.Expanded && !allExpanded ? Expanded : 0;
        if (Info_.Selection().IsRowSelected(groups.RowOfGroup(i))) {
            const bool isAnchor = Info_.Selection().AnchorRowIndex() == groups.RowOfGroup(i);
            groupStates |= isAnchor ? Selected | Anchor : Selected;
        }
        if (i == focused)
            groupStates |= Focused;
        if (groupStates == 0)
            continue;
        std::vector<int> path;
        for (int index = i; index != -1 && saved[index] == -1; index = groups.GroupAt(index).Parent)
            path.push_back(index);
        for (; !path.empty(); path.pop_back()) {
            const int index = path.back(), parent = groups.GroupAt(index).Parent;
            saved[index] = int(Groups_.size());
            Groups_.push_back({parent == -1 ? -1 : saved[parent], groups.LevelOfGroup(index),
                               groups.GroupAt(index).Value, RecordLeftIn(index)});
            if (Groups_.back().Record == -1)
                Groups_.back().Records = RecordsOf(index);
        }
        Groups_[saved[i]].States = groupStates;
    }
    if (Info_.Controller().RecordsReloaded)
        ForgetRecords();
}

void TcxDataExpandingInfos::SaveForReload() {
    Save(Expanded | Selected);
    ForgetRecords();
    Held_ = true;
}

// Records that are read anew get other numbers.
void TcxDataExpandingInfos::ForgetRecords() {
    for (TGroup& group : Groups_) {
        group.Record = -1;
        group.Records.clear();
    }
}

// The one whose row has the focus. When all its records were removed, that passes to another group.
int TcxDataExpandingInfos::FocusedGroup() const {
    const TcxDataFocusingInfo& focusing = Info_.Focusing();
    return focusing.IsGroupRow()
               ? Info_.Groups().GroupOfPosition(Info_.RecordListIndexOf(focusing.RecordIndex), focusing.Level)
               : -1;
}

// A record that has the group's value, or hasn't changed since it was grouped; -1 when there is none.
int TcxDataExpandingInfos::RecordLeftIn(int group) const {
    const TcxDataGroups& groups = Info_.Groups();
    const TcxDataGroupInfo& info = groups.GroupAt(group);
    for (int position = groups.FirstPosition(group); position <= groups.LastPosition(group); ++position)
        if (const int record = Info_.RecordListItem(position);
            record != -1 && (!Info_.MayHaveChanged(record) ||
                             CompareVariants(groups.ValueOf(record, info.Level), info.Value) == 0))
            return record;
    return -1;
}

std::vector<int> TcxDataExpandingInfos::RecordsOf(int group) const {
    const TcxDataGroups& groups = Info_.Groups();
    std::vector<int> records;
    for (int position = groups.FirstPosition(group); position <= groups.LastPosition(group); ++position)
        if (const int record = Info_.RecordListItem(position); record != -1)
            records.push_back(record);
    std::ranges::sort(records);
    return records;
}

// For a saved group whose value no group has now: the one to which its record belongs, which may have another
// first record and so another value, or, when all records have changed, the one that has just the same. -1
// when there is none.
int TcxDataExpandingInfos::GroupByRecords(const TGroup& saved, int parent) const {
    const TcxDataGroups& groups = Info_.Groups();
    if (saved.Record != -1) {
        if (!Info_.Controller().ComparisonOf(*Fields_[saved.Level]).MayJoinValues())
            return -1;
        const int group = groups.GroupOfRecord(saved.Record, saved.Level, parent);
        if (Groups_.empty()) // a handler that compares has changed a field
            throw EAbort();
        return group;
    }
    if (saved.Records.empty())
        return -1;
    const int position = Info_.RecordListIndexOf(saved.Records.front());
    const int group = groups.GroupOfPosition(position, saved.Level);
    return group != -1 && RecordsOf(group) == saved.Records ? group : -1;
}

void TcxDataExpandingInfos::Restore() {
    TcxDataGroups& groups = Info_.Groups();
    if (Info_.Controller().Options().testFlag(dcoGroupsAlwaysExpanded))
        groups.SetAllExpanded(true);
    if (Fields_ != groups.Fields()) {
        if (Info_.Selection().EntryCount() > 0)
            Info_.Selection().ClearAll();
        return;
    }
    if (groups.LevelCount() == 0) {
        Info_.RemapSelectionByRecord();
        return;
    }
    const std::vector<int> found = FindGroups();
    std::vector<int> expanded;
    for (size_t i = 0; i < found.size(); ++i)
        if (found[i] != -1 && Groups_[i].States & States_ & Expanded)
            expanded.push_back(found[i]);
    if (!expanded.empty())
        groups.ExpandGroups(expanded);
    for (size_t i = 0; i < found.size(); ++i)
        if (Groups_[i].States & Focused)
            Info_.FocusGroupAgain(found[i]);
    if (Info_.Focusing().IsDataRow()) // opens the focused row's group: it may be selected
        groups.MakePositionVisible(Info_.RecordListIndexOf(Info_.Focusing().RecordIndex));
    RestoreSelection(found);
}

// For each saved group its present index; -1 when it has gone.
std::vector<int> TcxDataExpandingInfos::FindGroups() const {
    struct TKnown {
        int Parent; // among the saved ones
        TVariant Value;
        int Group;
    };
    const TcxDataGroups& groups = Info_.Groups();
    std::vector<int> found(Groups_.size(), -1);
    for (int level = 0; level < groups.LevelCount(); ++level) {
        std::vector<int> savedOf(groups.GroupCount(), -1); // by group one level up its index in Groups_
        for (size_t i = 0; i < Groups_.size(); ++i)
            if (Groups_[i].Level == level - 1 && found[i] != -1)
                savedOf[found[i]] = int(i);
        std::vector<TKnown> known;
        for (int i = 0; i < groups.GroupCount() && !Groups_.empty(); ++i) {
            const int parent = groups.GroupAt(i).Parent;
            if (groups.GroupAt(i).Level == level && (parent == -1 || savedOf[parent] != -1))
                known.push_back({parent == -1 ? -1 : savedOf[parent], groups.GroupAt(i).Value, i});
        }
        const auto isBefore = [](const TKnown& a, const TKnown& b) {
            return a.Parent != b.Parent ? a.Parent < b.Parent : CompareVariants(a.Value, b.Value) < 0;
        };
        std::stable_sort(known.begin(), known.end(), isBefore);
        for (size_t i = 0; i < Groups_.size(); ++i) {
            const TKnown wanted = {Groups_[i].Parent, Groups_[i].Value, -1};
            if (Groups_[i].Level != level)
                continue;
            const auto place = std::lower_bound(known.begin(), known.end(), wanted, isBefore);
            const bool isKnown = place != known.end() && !isBefore(wanted, *place);
            const int parent = Groups_[i].Parent == -1 ? -1 : found[Groups_[i].Parent];
            if (isKnown)
                found[i] = place->Group;
            else if (level == 0 || parent != -1)
                found[i] = GroupByRecords(Groups_[i], parent);
        }
    }
    return found;
}

// Where selected groups were saved, records in collapsed groups leave the selection; else they stay in it
// without a row.
void TcxDataExpandingInfos::RestoreSelection(const std::vector<int>& found) {
    TcxDataSelection& selection = Info_.Selection();
    if (selection.EntryCount() == 0 && !(States_ & Selected))
        return;
    const TcxDataGroups& groups = Info_.Groups();
    const std::vector<int> positions = Info_.RecordPositions();
    selection.Remap([&](TcxDataSelection::TEntry& entry) {
        if (entry.Level != groups.LevelCount() || entry.Index >= int(positions.size()))
            return false;
        entry.RowIndex = groups.RowOfPosition(positions[entry.Index]);
        return entry.RowIndex != -1 || !(States_ & Selected);
    });
    for (size_t i = 0; i < found.size(); ++i) {
        if (found[i] == -1 || !(Groups_[i].States & Selected) || !groups.IsVisible(found[i]))
            continue;
        const int row = groups.RowOfGroup(found[i]);
        int position;
        if (!selection.FindRow(row, position))
            selection.AddEntry(position, {TcxDataSelection::GroupLevel, found[i], row});
        if (Groups_[i].States & Anchor)
            selection.SetAnchorRowIndex(row);
    }
}
