#include "cxRecordMark.h"

#include "cxCustomDataController.h"
#include "cxVariants.h"

bool IsNewRowAmongOthers(const TcxCustomDataController& controller, int record) {
    return record >= 0 && controller.InGridMode() && controller.Editing().NewRowIsFocused() &&
           controller.Provider().InsertInProgress() && record == controller.RecordForEditing();
}

TcxRecordMark::TcxRecordMark(const TcxCustomDataController& controller, int rowIndex) {
    const TcxDataGroups& groups = controller.Info().Groups();
    const auto rowAt = [&](int index) {
        return index >= 0 && index < controller.RowTotal() ? controller.FillRowInfo(index) : TcxRowInfo();
    };
    TcxRowInfo row = rowAt(rowIndex);
    if (IsNewRowAmongOthers(controller, row.RecordIndex))
        row = rowAt(++rowIndex);
    if (row.RecordIndex < 0)
        return;
    Row_ = rowIndex;
    if (row.Level == groups.LevelCount())
        RecordId_ = controller.Provider().RecordId(row.RecordIndex);
    else
        for (int level = 0; level <= row.Level; ++level)
            GroupValues_.push_back(groups.ValueOf(row.RecordIndex, level));
}

int TcxRecordMark::FindRow(TcxCustomDataController& controller) const {
    if (Row_ == -1)
        return -1;
    if (!GroupValues_.empty()) {
        const int group = FindGroup(controller);
        return group == -1 ? -1 : controller.Info().Groups().RowOfGroup(group);
    }
    const int expected = Row_ < controller.RowTotal() ? controller.FillRowInfo(Row_).RecordIndex : -1;
    const int record = controller.Provider().RecordWithId(RecordId_, expected);
    return record == -1 ? -1 : controller.RowOfRecord(record, /*makeVisible*/ true);
}

int TcxRecordMark::FindGroup(const TcxCustomDataController& controller) const {
    const TcxDataGroups& groups = controller.Info().Groups();
    const int expected = groups.GroupIndexOfRow(Row_);
    if (IsGroup(controller, expected))
        return expected;
    for (int group = 0; group < groups.GroupCount(); ++group)
        if (IsGroup(controller, group))
            return group;
    return -1;
}

bool TcxRecordMark::IsGroup(const TcxCustomDataController& controller, int group) const {
    const TcxDataGroups& groups = controller.Info().Groups();
    int level = int(GroupValues_.size()) - 1;
    if (groups.LevelOfGroup(group) != level)
        return false;
    const int record = controller.Info().RecordListItem(groups.FirstPosition(group));
    while (level >= 0 && record != -1 &&
           VariantsCompareEqual(groups.ValueOf(record, level), GroupValues_[level]))
        --level;
    return level == -1;
}
