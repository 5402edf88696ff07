#include "cxDataControllerGroups.h"

int TcxDataControllerGroups::LevelCount() const {
    return 0;
}

int TcxDataControllerGroups::ItemIndexOfLevel(int) const {
    return -1;
}

int TcxDataControllerGroups::LevelOfItem(int) const {
    return -1;
}

void TcxDataControllerGroups::MoveItemToLevel(int, int) {}

void TcxDataControllerGroups::ExpandRow(int, bool, bool) {}

int TcxDataControllerGroups::ChildCount(int) const {
    return 0;
}

int TcxDataControllerGroups::ChildGroupIndex(int, int) const {
    return -1;
}

int TcxDataControllerGroups::ChildRecordIndex(int, int) const {
    return -1;
}

int TcxDataControllerGroups::GroupIndexOfRow(int) const {
    return -1;
}

int TcxDataControllerGroups::LevelOfGroup(int) const {
    return -1;
}

void TcxDataControllerGroups::CollectGroupRecords(std::vector<int>&, int) const {}

void TcxDataControllerGroups::CollectRowRecords(std::vector<int>&, int) const {}
