#include "Guards.h"
#include "cxCustomDataController.h"
#include "cxRecordMark.h"
#include "cxSavingEdits.h"

int TcxDataControllerGroups::LevelCount() const {
    return Controller_.Info().GroupingFields().Count();
}

int TcxDataControllerGroups::ItemIndexOfLevel(int level) const {
    return Controller_.Info().GroupingFields().EntryAt(level).Field->FieldIndex();
}

int TcxDataControllerGroups::LevelOfItem(int itemIndex) const {
    Controller_.ValidateItemIndex(itemIndex);
    return Controller_.Info().GroupingFields().IndexOf(Controller_.Fields().FieldAt(itemIndex));
}

void TcxDataControllerGroups::MoveItemToLevel(int itemIndex, int level) {
    if (LevelOfItem(itemIndex) != level && SaveEdited(Controller_))
        Controller_.Info().ChangeGroupIndex(Controller_.Fields().FieldAt(itemIndex), level);
}

// The record that is being edited, and those with an edited record in their details.
static std::vector<int> EditedRecords(TcxCustomDataController& controller) {
    std::vector<int> records;
    if (const int edited = controller.Provider().EditingRecord(); edited >= 0)
        records.push_back(edited);
    controller.Details().ForEachClone([&](TcxCustomDataController& clone, int) {
        if (!EditedRecords(clone).empty())
            records.push_back(clone.OwningMasterRecord());
    });
    return records;
}

// An edit within the group is saved before the group collapses: if saving fails, the record must still be
// visible.
void TcxDataControllerGroups::ExpandRow(int rowIndex, bool expand, bool recursive) {
    TcxCustomDataControllerInfo& info = Controller_.Info();
    const bool closes = !expand && info.CanChangeExpanding() && info.GetRowInfo(rowIndex).Expanded;
    const std::vector<int> edited = closes ? EditedRecords(Controller_) : std::vector<int>();
    std::vector<int> hidden;
    if (!edited.empty())
        CollectRowRecords(hidden, rowIndex);
    if (std::ranges::find_first_of(hidden, edited) != hidden.end()) {
        const TcxRecordMark row(Controller_, rowIndex);
        if (!SaveEdited(Controller_))
            return;
        rowIndex = row.FindRow(Controller_);
        if (rowIndex == -1)
            return;
    }
    info.ChangeExpanding(rowIndex, expand, recursive);
}

void TcxDataControllerGroups::ExpandAll(bool expand, bool recursive) {
    TcxCustomDataControllerInfo& info = Controller_.Info();
    const bool hidesEdited = !expand && info.CanChangeExpanding() && !EditedRecords(Controller_).empty();
    if (!hidesEdited || SaveEdited(Controller_))
        info.ChangeAllExpanding(expand, recursive);
}

int TcxDataControllerGroups::ChildCount(int groupIndex) const {
    return Controller_.Info().Groups().ChildCount(groupIndex);
}

int TcxDataControllerGroups::ChildGroupIndex(int groupIndex, int child) const {
    return Controller_.Info().Groups().ChildGroupIndex(groupIndex, child);
}

int TcxDataControllerGroups::ChildRecordIndex(int groupIndex, int child) const {
    return Controller_.Info().RecordListItem(
        Controller_.Info().Groups().ChildRecordListPosition(groupIndex, child));
}

int TcxDataControllerGroups::GroupIndexOfRow(int rowIndex) const {
    return Controller_.Info().Groups().GroupIndexOfRow(rowIndex);
}

int TcxDataControllerGroups::LevelOfGroup(int groupIndex) const {
    return Controller_.Info().Groups().LevelOfGroup(groupIndex);
}

void TcxDataControllerGroups::CollectGroupRecords(std::vector<int>& records, int groupIndex) const {
    const TcxDataGroups& groups = Controller_.Info().Groups();
    if (groups.LevelOfGroup(groupIndex) == -1)
        return;
    for (int position = groups.FirstPosition(groupIndex); position <= groups.LastPosition(groupIndex);
         ++position)
        if (const int record = Controller_.Info().RecordListItem(position); record != -1)
            records.push_back(record);
}

void TcxDataControllerGroups::CollectRowRecords(std::vector<int>& records, int rowIndex) const {
    CollectGroupRecords(records, GroupIndexOfRow(rowIndex));
}
