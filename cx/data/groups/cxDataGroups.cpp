#include "cxDataGroups.h"

void TcxDataGroups::Build() {}

void TcxDataGroups::Clear() {
    Fields_.clear();
    Groups_.clear();
}

bool TcxDataGroups::StillHolds(int) const {
    return false;
}

int TcxDataGroups::RowCount() const {
    return 0;
}

TcxRowInfo TcxDataGroups::GetRowInfo(int) const {
    return {};
}

int TcxDataGroups::RowOfPosition(int) const {
    return -1;
}

bool TcxDataGroups::MakePositionVisible(int) {
    return false;
}

int TcxDataGroups::LocateFocusedRow(int, int, bool) {
    return -1;
}

int TcxDataGroups::GroupIndexOfRow(int, int) const {
    return -1;
}

int TcxDataGroups::GroupOfPosition(int, int) const {
    return -1;
}

int TcxDataGroups::LevelOfGroup(int) const {
    return -1;
}

int TcxDataGroups::ChildCount(int) const {
    return 0;
}

int TcxDataGroups::ChildGroupIndex(int, int) const {
    return -1;
}

int TcxDataGroups::ChildRecordListPosition(int, int) const {
    return -1;
}

void TcxDataGroups::ChangeExpanding(int, bool, bool) {}

void TcxDataGroups::SetAllExpanded(bool) {}
