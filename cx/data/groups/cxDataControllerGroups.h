#pragma once

#include <vector>

class TcxCustomDataController;

// The groups of a controller as its views use them.
class TcxDataControllerGroups {
public:
    explicit TcxDataControllerGroups(TcxCustomDataController& controller) : Controller_(controller) {}

    int LevelCount() const; // 0: not grouped
    int ItemIndexOfLevel(int level) const;
    int LevelOfItem(int itemIndex) const;           // -1 when it is not grouped
    void MoveItemToLevel(int itemIndex, int level); // -1 ungroups

    void ExpandRow(int rowIndex, bool expand, bool recursive);
    void ExpandAll(bool expand, bool recursive = true); // else only groups that have a row

    int ChildCount(int groupIndex) const; // -1: of the outermost groups
    int ChildGroupIndex(int groupIndex, int child) const;
    int ChildRecordIndex(int groupIndex, int child) const;
    int GroupIndexOfRow(int rowIndex) const;
    int LevelOfGroup(int groupIndex) const;

    // Adds all records of the group, in the order of their rows.
    void CollectGroupRecords(std::vector<int>& records, int groupIndex) const;
    void CollectRowRecords(std::vector<int>& records, int rowIndex) const;

private:
    TcxCustomDataController& Controller_;
};
