#include "cxDataGroups.h"

#include "cxCustomDataController.h"

#include "Text.h"
#include "cxVariants.h"

#include <algorithm>
#include <ranges>

void TcxDataGroups::Clear() {
    Fields_.clear();
    Groups_.clear();
    Innermost_.clear();
    RowCounts_ = {};
}

// A record opens new groups from the outermost level on at which it differs from the first record of the open
// group.
void TcxDataGroups::Build() {
    Clear();
    for (const auto& [field, order] : Info_.GroupingFields().Entries())
        Fields_.push_back(field);
    const int levels = LevelCount();
    if (levels == 0)
        return;
    struct TOpen {
        int Group;
        int FirstRecord;
    };
    std::vector<TOpen> open(levels, {-1, -1});
    const auto isOutdated = [&] { return LevelCount() != levels; }; // a handler took a field away
    for (int position = 0; position < Info_.RecordListCount(); ++position) {
        const int record = Info_.RecordListItem(position);
        int level = 0;
        while (position > 0 && level < levels && Compare(level, record, open[level].FirstRecord) == 0)
            ++level;
        if (isOutdated()) // the next pass groups anew
            return;
        for (; level < levels; ++level) {
            const TVariant value = ValueOf(record, level);
            if (isOutdated())
                return;
            const int index = GroupCount();
            const int parent = level == 0 ? -1 : open[level - 1].Group;
            const int first = level == levels - 1 ? position : index + 1;
            Groups_.push_back({false, level, parent, first, first, value, {}});
            for (int outer = 0; outer < level; ++outer)
                Groups_[open[outer].Group].Last = index;
            open[level] = {index, record};
            if (level == levels - 1)
                Innermost_.push_back(index);
        }
        Groups_.back().Last = position;
    }
    CountRows();
}

int TcxDataGroups::Compare(int level, int record1, int record2) const {
    const TcxCustomDataProvider& provider = Info_.Controller().Provider();
    return Info_.Order().CompareField(level, provider.GroupedAs(record1), provider.GroupedAs(record2));
}

// The outermost level at which the two records are in different groups; the number of levels when in none.
int TcxDataGroups::DifferingLevel(int position1, int position2) const {
    int level = 0;
    while (level < LevelCount() &&
           Compare(level, Info_.RecordListItem(position1), Info_.RecordListItem(position2)) == 0)
        ++level;
    return level;
}

// The outermost level of the groups that begin at the position; the number of levels when none does.
int TcxDataGroups::OpenedLevel(int position) const {
    int index = InnermostGroup(position);
    if (index == -1 || Groups_[index].First != position) // a handler that compares has freed a column
        return LevelCount();
    while (Groups_[index].Parent != -1 && Groups_[Groups_[index].Parent].First == index)
        index = Groups_[index].Parent;
    return Groups_[index].Level;
}

bool TcxDataGroups::StillHolds(int position) const {
    for (int level = 0; level < LevelCount(); ++level) {
        const TVariant value = ValueOf(Info_.RecordListItem(position), level);
        const int group = GroupOfPosition(position, level);
        if (group == -1 || CompareVariants(value, Groups_[group].Value) != 0)
            return false;
    }
    return (position == 0 || DifferingLevel(position - 1, position) == OpenedLevel(position)) &&
           (position + 1 == Info_.RecordListCount() ||
            DifferingLevel(position, position + 1) == OpenedLevel(position + 1));
}

// Rows

int TcxDataGroups::OwnRowCount(const TcxDataGroupInfo& group) const {
    return group.Expanded && IsInnermost(group) ? 1 + group.Last - group.First + 1 : 1;
}

void TcxDataGroups::CountRows() {
    std::vector<int> counts;
    counts.reserve(Groups_.size());
    int openLevel = 0; // groups of greater levels are hidden
    for (const TcxDataGroupInfo& group : Groups_) {
        const bool visible = group.Level <= openLevel;
        if (visible)
            openLevel = group.Level + group.Expanded;
        counts.push_back(visible ? OwnRowCount(group) : 0);
    }
    RowCounts_ = TcxPartialSums(counts);
}

// Changes the row counts of this group and those inside it only, unlike CountRows.
void TcxDataGroups::ChangeExpanded(int index, bool expanded) {
    TcxDataGroupInfo& group = Groups_[index];
    if (std::exchange(group.Expanded, expanded) == expanded || !IsVisible(index))
        return;
    RowCounts_.Set(index, OwnRowCount(group));
    ChangeChildrenVisible(index, expanded);
}

void TcxDataGroups::ChangeChildrenVisible(int index, bool visible) {
    if (IsInnermost(Groups_[index]))
        return;
    for (int child = Groups_[index].First; child <= Groups_[index].Last;) {
        const TcxDataGroupInfo& group = Groups_[child];
        RowCounts_.Set(child, visible ? OwnRowCount(group) : 0);
        if (group.Expanded)
            ChangeChildrenVisible(child, visible);
        child = (IsInnermost(group) ? child : group.Last) + 1;
    }
}

int TcxDataGroups::RowOfGroup(int index) const {
    int shown = index;
    for (int parent = Groups_[index].Parent; parent != -1; parent = Groups_[parent].Parent)
        if (!Groups_[parent].Expanded)
            shown = parent;
    return RowCounts_.SumBefore(shown);
}

// The group whose row it is, or that holds the data row.
int TcxDataGroups::VisibleGroup(int rowIndex) const {
    return rowIndex < 0 || RowCount() == 0 ? -1 : RowCounts_.IndexAt(std::min(rowIndex, RowCount() - 1));
}

TcxRowInfo TcxDataGroups::GetRowInfo(int rowIndex) const {
    const int index = VisibleGroup(rowIndex);
    const TcxDataGroupInfo& group = Groups_[index];
    const int groupRow = RowCounts_.SumBefore(index);
    if (groupRow == rowIndex)
        return {group.Expanded, group.Level, FirstPosition(index)};
    return {false, LevelCount(), group.First + rowIndex - groupRow - 1};
}

int TcxDataGroups::RowOfPosition(int position) const {
    const int index = InnermostGroup(position);
    if (index == -1 || !Groups_[index].Expanded || !IsVisible(index))
        return -1;
    return RowCounts_.SumBefore(index) + 1 + position - Groups_[index].First;
}

bool TcxDataGroups::IsVisible(int index) const {
    for (int parent = Groups_[index].Parent; parent != -1; parent = Groups_[parent].Parent)
        if (!Groups_[parent].Expanded)
            return false;
    return true;
}

// After a rebuild the focus stays on the row of a group, wherever in it the focused record is now. If only
// the record is known, a group gets the focus for its first one, and only if that can't be seen. After a
// collapse it goes to the row of the group that hides the record.
int TcxDataGroups::LocateFocusedRow(int position, int level, bool afterCollapse) {
    int index = InnermostGroup(position);
    if (index == -1)
        return -1;
    if (afterCollapse) {
        if (level == TcxDataFocusingInfo::DataRow && RowOfPosition(position) != -1)
            return RowOfPosition(position);
        while (level != -1 && Groups_[index].Level > level)
            index = Groups_[index].Parent;
        return RowOfGroup(index);
    }
    const bool isOfRecord = level == -1;
    if (isOfRecord ? Groups_[index].First == position && RowOfPosition(position) == -1
                   : level < LevelCount()) {
        for (int parent = Groups_[index].Parent;
             parent != -1 && Groups_[index].Level > level && (!isOfRecord || Groups_[parent].First == index);
             parent = Groups_[index].Parent)
            index = parent;
        MakeVisible(index, false);
        return RowOfGroup(index);
    }
    MakeVisible(index, true);
    return RowOfPosition(position);
}

// Groups and what is in them

int TcxDataGroups::InnermostGroup(int position) const {
    const auto next = std::partition_point(Innermost_.begin(), Innermost_.end(),
                                           [&](int index) { return Groups_[index].First <= position; });
    return position < 0 || next == Innermost_.begin() || Groups_[*(next - 1)].Last < position ? -1
                                                                                              : *(next - 1);
}

int TcxDataGroups::GroupOfPosition(int position, int level) const {
    int index = InnermostGroup(position);
    while (index != -1 && Groups_[index].Level > level)
        index = Groups_[index].Parent;
    return index;
}

int TcxDataGroups::GroupOfRecord(int record, int level, int parent) const {
    const int first = parent == -1 ? 0 : FirstPosition(parent);
    const int last = parent == -1 ? Info_.RecordListCount() - 1 : LastPosition(parent);
    const auto positions = std::views::iota(first, last + 1);
    const auto place = std::ranges::partition_point(
        positions, [&](int position) { return Compare(level, Info_.RecordListItem(position), record) < 0; });
    return place != positions.end() && Compare(level, Info_.RecordListItem(*place), record) == 0
               ? GroupOfPosition(*place, level)
               : -1;
}

int TcxDataGroups::GroupIndexOfRow(int rowIndex, int level) const {
    int index = VisibleGroup(rowIndex);
    if (index == -1 || level == -1)
        return index;
    while (index != -1 && Groups_[index].Level > level)
        index = Groups_[index].Parent;
    while (index != -1 && Groups_[index].Level < level)
        index = Groups_[index].First;
    return index;
}

int TcxDataGroups::LevelOfGroup(int index) const {
    return index >= 0 && index < GroupCount() ? Groups_[index].Level : -1;
}

TVariant TcxDataGroups::ValueOf(int record, int level) const {
    const TcxCustomDataController& controller = Info_.Controller();
    const TVariant value =
        controller.ComparableValue(controller.Provider().GroupedAs(record), *Fields_[level]);
    return VarIsStr(value) && controller.Options().testFlag(dcoCaseInsensitive) ? WithoutCase(value.ToText())
                                                                                : value;
}

int TcxDataGroups::FirstPosition(int index) const {
    while (!IsInnermost(Groups_[index]))
        index = Groups_[index].First;
    return Groups_[index].First;
}

int TcxDataGroups::LastPosition(int index) const {
    return IsInnermost(Groups_[index]) ? Groups_[index].Last : Groups_[Groups_[index].Last].Last;
}

int TcxDataGroups::ChildCount(int groupIndex) const {
    if (groupIndex < -1 || groupIndex >= GroupCount())
        return 0;
    if (groupIndex != -1 && IsInnermost(Groups_[groupIndex]))
        return Groups_[groupIndex].Last - Groups_[groupIndex].First + 1;
    return int(std::count_if(Groups_.begin(), Groups_.end(), [groupIndex](const TcxDataGroupInfo& group) {
        return group.Parent == groupIndex;
    }));
}

int TcxDataGroups::ChildGroupIndex(int groupIndex, int child) const {
    if (groupIndex < -1 || groupIndex >= GroupCount() || child < 0 ||
        (groupIndex != -1 && IsInnermost(Groups_[groupIndex])))
        return -1;
    for (int i = groupIndex + 1; i < GroupCount() && Groups_[i].Parent >= groupIndex; ++i)
        if (Groups_[i].Parent == groupIndex && child-- == 0)
            return i;
    return -1;
}

int TcxDataGroups::ChildRecordListPosition(int groupIndex, int child) const {
    if (groupIndex < 0 || groupIndex >= GroupCount() || !IsInnermost(Groups_[groupIndex]))
        return -1;
    const TcxDataGroupInfo& group = Groups_[groupIndex];
    return child >= 0 && child <= group.Last - group.First ? group.First + child : -1;
}

// Expanding

void TcxDataGroups::ChangeExpanding(int rowIndex, bool expanded, bool recursive) {
    const int index = VisibleGroup(rowIndex);
    if (index == -1 || RowCounts_.SumBefore(index) != rowIndex)
        return;
    if (recursive) {
        ChangeExpanded(index, false); // hidden groups can change without updating RowCounts_
        for (int i = index + 1; i < GroupCount() && Groups_[i].Level > Groups_[index].Level; ++i)
            Groups_[i].Expanded = expanded;
    }
    ChangeExpanded(index, expanded);
}

void TcxDataGroups::SetAllExpanded(bool expanded, bool recursive) {
    for (int i = GroupCount() - 1; i >= 0; --i) // a group hides those within it only after their turn
        if (recursive || IsVisible(i))
            Groups_[i].Expanded = expanded;
    CountRows();
}

void TcxDataGroups::ExpandGroups(const std::vector<int>& indexes) {
    for (const int index : indexes)
        Groups_[index].Expanded = true;
    CountRows();
}

bool TcxDataGroups::MakeVisible(int index, bool includeSelf) {
    bool changed = false;
    for (int i = includeSelf ? index : Groups_[index].Parent; i != -1; i = Groups_[i].Parent) {
        changed |= !Groups_[i].Expanded;
        ChangeExpanded(i, true);
    }
    return changed;
}

bool TcxDataGroups::MakePositionVisible(int position) {
    const int index = InnermostGroup(position);
    return index != -1 && MakeVisible(index, true);
}
