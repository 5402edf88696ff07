#pragma once

#include "Variant.h"
#include "cxDataTypes.h"
#include "cxPartialSums.h"

#include <vector>

class TcxCustomDataControllerInfo;
class TcxCustomDataField;

struct TcxDataGroupInfo {
    bool Expanded = false;
    int Level = 0;
    int Parent = -1;
    // First and Last are positions in the record list for the innermost level, else the first and last
    // descendant.
    int First = 0;
    int Last = 0;
    TVariant Value; // that its records had when they were grouped, as TcxDataGroups::ValueOf gives it
    TVariant SummaryValues;
};

// The groups of the shown records: every group is followed by those within it. Empty when nothing is grouped.
class TcxDataGroups {
public:
    explicit TcxDataGroups(TcxCustomDataControllerInfo& info) : Info_(info) {}

    void Build(); // anew from the record list and the grouping fields, all collapsed
    void Clear();
    // Whether the record at this position, whose values changed, still belongs where it stands, to groups of
    // its values.
    bool StillHolds(int position) const;

    int LevelCount() const { return int(Fields_.size()); }
    const std::vector<TcxCustomDataField*>& Fields() const { return Fields_; }
    TcxCustomDataField* FieldAt(int level) const { return Fields_[level]; }
    int GroupCount() const { return int(Groups_.size()); }
    const TcxDataGroupInfo& GroupAt(int index) const { return Groups_[index]; }
    void SetSummaryValues(int index, const TVariant& values) { Groups_[index].SummaryValues = values; }

    int RowCount() const { return RowCounts_.Total(); }
    int RowOfGroup(int index) const;           // inside a collapsed group: the row of that one
    TcxRowInfo GetRowInfo(int rowIndex) const; // with a position instead of the record
    int RowOfPosition(int position) const;     // its data row, -1 when that is hidden
    bool MakePositionVisible(int position);    // expands what hides it; false when nothing did

    // The row to focus for the record at this position: a group row of this level if there is one.
    int LocateFocusedRow(int position, int level, bool afterCollapse);

    int GroupIndexOfRow(int rowIndex, int level = -1) const; // of a data row the innermost group
    int GroupOfPosition(int position, int level) const;
    // Inside `parent`, or anywhere for -1; the record may be hidden by a filter.
    int GroupOfRecord(int record, int level, int parent) const;
    int LevelOfGroup(int index) const;             // -1 when there is none
    TVariant ValueOf(int record, int level) const; // by which it is grouped, in the form that is compared
    int FirstPosition(int index) const;
    int LastPosition(int index) const;
    int ChildCount(int groupIndex) const; // -1: of the outermost groups
    int ChildGroupIndex(int groupIndex, int child) const;
    int ChildRecordListPosition(int groupIndex, int child) const;

    void ChangeExpanding(int rowIndex, bool expanded, bool recursive);
    void SetAllExpanded(bool expanded, bool recursive = true);
    void ExpandGroups(const std::vector<int>& indexes);
    bool IsVisible(int index) const; // has a row of its own

private:
    bool IsInnermost(const TcxDataGroupInfo& group) const { return group.Level == LevelCount() - 1; }
    int Compare(int level, int record1, int record2) const; // 0 when they are in one group
    int DifferingLevel(int position1, int position2) const;
    int OpenedLevel(int position) const;
    int InnermostGroup(int position) const;
    int VisibleGroup(int rowIndex) const;
    bool MakeVisible(int index, bool includeSelf);
    int OwnRowCount(const TcxDataGroupInfo& group) const;
    void ChangeExpanded(int index, bool expanded);
    void ChangeChildrenVisible(int index, bool visible);
    void CountRows();

    TcxCustomDataControllerInfo& Info_;
    std::vector<TcxCustomDataField*> Fields_;
    std::vector<TcxDataGroupInfo> Groups_;
    std::vector<int> Innermost_; // those whose children are records
    TcxPartialSums RowCounts_;   // of each group its own row and those of its records, if they are shown
};
