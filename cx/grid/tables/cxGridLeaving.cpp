#include "cxGridLeaving.h"

#include "Guards.h"
#include "cxGridCustomTableView.h"

namespace {

enum class TRecordFate { Stays, IsPosted, IsCancelled };

struct TFate {
    TcxGridLeave Left;
    bool TakesValue; // that the editor holds; refused, it keeps the focus
    TRecordFate Record;
};

constexpr TFate Fates[] = {
    {TcxGridLeave::Cell, true, TRecordFate::Stays},
    {TcxGridLeave::Record, true, TRecordFate::IsPosted},
    {TcxGridLeave::Grid, true, TRecordFate::Stays},
    {TcxGridLeave::Form, true, TRecordFate::IsPosted}, // he may never come back
    {TcxGridLeave::Gone, false, TRecordFate::Stays},
    {TcxGridLeave::Changes, false, TRecordFate::IsCancelled},
};

// Between whom the focused record is shown: in which row of all, or beside which ones where only some are
// loaded.
std::pair<qint64, qint64> FocusedPlace(const TcxCustomDataController& data) {
    const int row = data.CurrentRowIndex();
    if (!data.InGridMode())
        return {row, data.RowTotal()};
    const bool isFirst = row <= 0 && !data.HasRecordsBeyond(/*forward*/ false);
    return {isFirst ? 0 : data.Provider().RecordId(row - 1), data.Provider().RecordId(row + 1)};
}

} // namespace

// The one place that says what becomes of an open editor and of the record that is being edited. The keys go
// back to the view when the editor had them and nobody else gets them.
// A new record that the program has begun may be for him to fill in elsewhere.
bool TcxCustomGridTableController::Leave(TcxGridLeave left) {
    if (View_.IsGoing())
        left = TcxGridLeave::Gone;
    else if ((left == TcxGridLeave::Grid || left == TcxGridLeave::Form) &&
             View_.OptionsData()->CancelOnExit && IsInEmptyNew() &&
             View_.DataController()->Provider().IsInsertOfUser())
        left = TcxGridLeave::Changes;
    if (left != TcxGridLeave::Gone)
        Editing_.EndWord();
    const TcxHeldValue<bool> leaving(&View_, LeavesRecord_, LeavesRecord_ || left == TcxGridLeave::Record);
    const TFate& fate = *std::ranges::find(Fates, left, &TFate::Left);
    TcxCustomDataController* data = View_.DataController();
    const auto place = FocusedPlace(*data);
    bool closed = false;
    return WhileAlive(
               &View_, [&] { closed = Editing_.Close(fate.TakesValue); },
               [&] {
                   if (!closed || !data->Editing().InEditState())
                       return;
                   if (fate.Record == TRecordFate::IsPosted)
                       data->Editing().PostEditing();
                   else if (fate.Record == TRecordFate::IsCancelled)
                       data->Editing().CancelEditing();
               },
               [&] { Selection_.RecordLeft(/*isInPlace*/ FocusedPlace(*data) == place); }) &&
           closed;
}
