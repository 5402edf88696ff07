#include "cxGridLeaving.h"

#include "Guards.h"
#include "cxGridCustomTableView.h"

namespace {

struct TFate {
    TcxGridLeave Left;
    bool TakesValue;                               // that the editor holds; refused, it keeps the focus
    void (TcxDataControllerEditing::*EndRecord)(); // null: it goes on being edited
};

constexpr TFate Fates[] = {
    {TcxGridLeave::Cell, true, nullptr},
    {TcxGridLeave::Record, true, &TcxDataControllerEditing::PostEditing},
    {TcxGridLeave::Grid, true, nullptr},
    {TcxGridLeave::Form, true, &TcxDataControllerEditing::PostEditing}, // he may never come back
    {TcxGridLeave::Gone, false, nullptr},
    {TcxGridLeave::Changes, false, &TcxDataControllerEditing::CancelEditing},
};

// Between whom the focused record is shown: in which row of all, or beside which ones where only some are
// loaded.
std::pair<qint64, qint64> FocusedPlace(const TcxCustomDataController& data) {
    const int row = data.CurrentRowIndex();
    if (!data.InGridMode())
        return {row, data.RowTotal()};
    return {data.Provider().RecordId(row - 1), data.Provider().RecordId(row + 1)};
}

} // namespace

// The one place that says what becomes of an open editor and of the record that is being edited. The keys go
// back to the view when the editor had them and nobody else gets them.
// A new record that the program has begun may be for him to fill in elsewhere.
bool TcxCustomGridTableController::Leave(TcxGridLeave left) {
    if (View_.IsGoing())
        left = TcxGridLeave::Gone;
    else if (left == TcxGridLeave::Grid && View_.OptionsData()->CancelOnExit && IsInEmptyNew() &&
             View_.DataController()->Provider().IsInsertOfUser())
        left = TcxGridLeave::Changes;
    if (left != TcxGridLeave::Gone)
        Editing_.EndWord();
    const TcxHeldValue<bool> leaving(&View_, LeavesRecord_, left == TcxGridLeave::Record);
    const TFate& fate = *std::ranges::find(Fates, left, &TFate::Left);
    TcxCustomDataController* data = View_.DataController();
    const auto place = FocusedPlace(*data);
    return WhileAlive(
        &View_, [&] { return Editing_.Close(fate.TakesValue); },
        [&] {
            if (fate.EndRecord)
                (data->Editing().*fate.EndRecord)();
        },
        [&] { Selection_.RecordLeft(/*isInPlace*/ FocusedPlace(*data) == place); });
}
