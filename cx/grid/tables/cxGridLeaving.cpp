#include "cxGridLeaving.h"

#include "Guards.h"
#include "MessageQueue.h"
#include "cxGridCustomTableView.h"

namespace {

struct TFate {
    TcxGridLeave Left;
    bool TakesValue;                               // of the editor, which keeps the focus when it is refused
    void (TcxDataControllerEditing::*EndRecord)(); // null: the record stays in edit
};

constexpr TFate Fates[] = {
    {TcxGridLeave::Cell, true, nullptr},
    {TcxGridLeave::Record, true, &TcxDataControllerEditing::PostEditing},
    {TcxGridLeave::Grid, true, nullptr},
    {TcxGridLeave::Form, true, &TcxDataControllerEditing::PostEditing}, // the user may never come back
    {TcxGridLeave::Gone, false, nullptr},
    {TcxGridLeave::Changes, false, &TcxDataControllerEditing::CancelEditing},
};

// Identifies the place of the focused record: by its row, or by its neighbours where only some records are
// loaded.
std::pair<qint64, qint64> FocusedPlace(const TcxCustomDataController& data) {
    const int row = data.CurrentRowIndex();
    if (!data.InGridMode())
        return {row, data.RowTotal()};
    return {data.Provider().RecordId(row - 1), data.Provider().RecordId(row + 1)};
}

} // namespace

// The one place that decides what becomes of an open editor and of the record that is being edited. If the
// editor had the keyboard focus and no other control gets it, the view does. An empty new record that the
// user has begun is taken back when he leaves the grid. One that the program has begun stays: the user may be
// about to fill it in in other controls.
bool TcxCustomGridTableController::Leave(TcxGridLeave left) {
    if (View_.IsGoing())
        left = TcxGridLeave::Gone;
    else if (left == TcxGridLeave::Grid && View_.OptionsData()->CancelOnExit && IsInEmptyNew() &&
             View_.DataController()->Provider().IsInsertOfUser())
        left = TcxGridLeave::Changes;
    if (left != TcxGridLeave::Gone)
        Editing_.EndTyping();
    const TcxHeldValue<bool> follows(&View_, FollowsFocus_, FollowsFocus_ && left != TcxGridLeave::Record);
    const TFate& fate = *std::ranges::find(Fates, left, &TFate::Left);
    TcxCustomDataController* data = View_.DataController();
    const auto place = FocusedPlace(*data);
    const DestroyGuard gone(&View_);
    return WhileAlive(
        &View_, [&] { return Editing_.Close(fate.TakesValue); },
        [&] {
            try {
                if (fate.EndRecord)
                    (data->Editing().*fate.EndRecord)();
            } catch (...) { // the user goes on where he was
                if (!gone.Fired())
                    DespiteErrors([&] { Editing_.ShowEditAlways(); });
                throw;
            }
        },
        [&] { Selection_.RecordLeft(/*isInPlace*/ FocusedPlace(*data) == place); });
}
