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

// Saves only visible groups that are expanded or selected, with the groups around them.
void TcxDataExpandingInfos::Save(int states) {
    if (Held_ && states != 0)
        return;
    Clear();
    States_ = states;
    const TcxDataGroups& groups = Info_.Groups();
    Fields_ = groups.Fields();
    if (states == 0)
        return;
    const bool allExpanded = Info_.Controller().Options().testFlag(dcoGroupsAlwaysExpanded);
    std::vector<int> saved(groups.GroupCount(), -1); // by group its index in Groups_
    for (int i = 0; i < groups.GroupCount(); ++i) {
        const TcxDataGroupInfo& group = groups.GroupAt(i);
        if (!groups.IsVisible(i))
            continue;
        int groupStates = group.Expanded && !allExpanded ? Expanded : 0;
        if (states & Selected && Info_.Selection().IsRowSelected(groups.RowOfGroup(i))) {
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
            Groups_.push_back(Describe(index, parent == -1 ? -1 : saved[parent]));
        }
        Groups_[saved[i]].States = groupStates;
    }
}

void TcxDataExpandingInfos::SaveForReload() {
    Save(Expanded | Selected);
    for (TGroup& group : Groups_)
        group.FirstRecord = -1; // records get other numbers
    Held_ = true;
}

// Takes the group's value from a record that hasn't changed, if there is one.
TcxDataExpandingInfos::TGroup TcxDataExpandingInfos::Describe(int index, int parent) const {
    const TcxDataGroups& groups = Info_.Groups();
    TGroup result = {parent, groups.GroupAt(index).Level, {}, 0, -1, 0};
    const int first = groups.FirstPosition(index), last = groups.LastPosition(index);
    for (int position = first; position <= last; ++position) {
        const int record = Info_.RecordListItem(position);
        if (record == -1)
            continue;
        if (!Info_.IsTouched(record) || Info_.AllTouched()) {
            result.Value = groups.ValueOf(record, result.Level);
            result.FirstRecord = -1;
            return result;
        }
        if (result.RecordCount++ == 0) {
            result.Value = groups.ValueOf(record, result.Level);
            result.FirstRecord = record;
        }
    }
    return result;
}

bool TcxDataExpandingInfos::IsSame(const TGroup& saved, int group) const {
    const int first = Info_.Groups().FirstPosition(group), last = Info_.Groups().LastPosition(group);
    return saved.FirstRecord == -1 ||
           (last - first + 1 == saved.RecordCount && Info_.RecordListItem(first) == saved.FirstRecord);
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
    if (Info_.Focusing().Level == groups.LevelCount()) // opens the focused row's group: it may be selected
        groups.MakePositionVisible(Info_.RecordListIndexOf(Info_.Focusing().RecordIndex));
    RestoreSelection(found);
}

// For each saved group its present index; -1 when no group has its value now.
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
                known.push_back({parent == -1 ? -1 : savedOf[parent],
                                 groups.ValueOf(Info_.RecordListItem(groups.FirstPosition(i)), level), i});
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
            if (place != known.end() && !isBefore(wanted, *place) && IsSame(Groups_[i], place->Group))
                found[i] = place->Group;
        }
    }
    return found;
}

// Where selected groups were saved, records in collapsed groups leave the selection; else they stay in it
// without a row.
void TcxDataExpandingInfos::RestoreSelection(const std::vector<int>& found) {
    TcxDataSelection& selection = Info_.Selection();
    const int count = selection.EntryCount();
    if (count == 0)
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
        if (found[i] == -1 || !(Groups_[i].States & Selected))
            continue;
        const int row = groups.RowOfGroup(found[i]);
        int position;
        if (!selection.FindRow(row, position))
            selection.AddEntry(position, {TcxDataSelection::GroupLevel, found[i], row});
        if (Groups_[i].States & Anchor)
            selection.SetAnchorRowIndex(row);
    }
    if (selection.EntryCount() != count)
        selection.FireChanged();
}
