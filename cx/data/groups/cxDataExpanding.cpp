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

// Saves only visible groups that are expanded or selected, with the groups around them. Those that are
// selected stay so whatever the states.
void TcxDataExpandingInfos::Save(int states) {
    if (Held_ && states != 0)
        return;
    Clear();
    States_ = states;
    const TcxDataGroups& groups = Info_.Groups();
    Fields_ = groups.Fields();
    if (states == 0 && Info_.Selection().EntryCount() == 0)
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
        if (groupStates == 0)
            continue;
        std::vector<int> path;
        for (int index = i; index != -1 && saved[index] == -1; index = groups.GroupAt(index).Parent)
            path.push_back(index);
        for (; !path.empty(); path.pop_back()) {
            const int index = path.back(), parent = groups.GroupAt(index).Parent;
            saved[index] = int(Groups_.size());
            Groups_.push_back({parent == -1 ? -1 : saved[parent], groups.LevelOfGroup(index),
                               groups.GroupAt(index).Value, 0,
                               IsRenamed(index) ? RecordsOf(index) : std::vector<int>()});
        }
        Groups_[saved[i]].States = groupStates;
    }
}

void TcxDataExpandingInfos::SaveForReload() {
    Save(Expanded | Selected);
    for (TGroup& group : Groups_)
        group.Records.clear(); // they get other numbers
    Held_ = true;
}

// Whether none of its records has its value any more. Records that were read anew aren't those of the group.
bool TcxDataExpandingInfos::IsRenamed(int group) const {
    if (Info_.Controller().RecordsReloaded)
        return false;
    const TcxDataGroups& groups = Info_.Groups();
    const TcxDataGroupInfo& info = groups.GroupAt(group);
    for (int position = groups.FirstPosition(group); position <= groups.LastPosition(group); ++position)
        if (const int record = Info_.RecordListItem(position);
            record != -1 && CompareVariants(groups.ValueOf(record, info.Level), info.Value) == 0)
            return false;
    return true;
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

// The group that has just the records of the saved one; -1 when there is none.
int TcxDataExpandingInfos::GroupOfRecords(const TGroup& saved) const {
    if (saved.Records.empty())
        return -1;
    const int position = Info_.RecordListIndexOf(saved.Records.front());
    const int group = Info_.Groups().GroupOfPosition(position, saved.Level);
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
            found[i] = isKnown ? place->Group : GroupOfRecords(Groups_[i]);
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
