#include "Guards.h"
#include "cxGrid.h"
#include "cxGridCustomTableView.h"
#include "cxGridDataCells.h"
#include "cxGridSite.h"

namespace {

constexpr int PullInterval = 10;

bool IsPlain(TShiftState shift) {
    return !(shift & (ssShift | ssCtrl));
}

} // namespace

// Presses. Focusing a record may save another one, and so move the rows: from then on the focused record is
// the pressed one, and its cell is looked for again.

void TcxCustomGridTableController::HandleMouseDown(TMouseButton button, TShiftState shift,
                                                   const TcxGridHitTest& hit) {
    Editing_.StopWaiting();
    Selection_.BeforeMove();
    Press_ = hit;
    PressedId_.reset();
    const bool isLeft = button == mbLeft;
    if (isLeft && hit.HitCode == ghtNavigator)
        return View_.Navigator().MouseDown(hit.Pos);
    if (isLeft && hit.HitCode == ghtExpandButton)
        return ToggleRecord(hit.Record);
    if (button == mbMiddle || !hit.IsOnRecord())
        return;
    const bool isDouble = shift.testFlag(ssDouble);
    OpensLater_ = !isDouble && hit.Item && hit.Item->Focused() && hit.Record.IsFocusedRecord();
    const TcxHeldValue<bool> pressing(&View_, KeepsStill_, true);
    const bool expands = isLeft && isDouble && hit.Record.ExpandsOnDoubleClick();
    bool reacts = false;
    WhileAlive(
        &View_, [&] { reacts = isLeft && IsPlain(shift) && HotCell_.ReactsToMouse(hit); },
        [&] { return FocusRecord(hit.Record); },
        [&] {
            if (hit.Item)
                PutFocusedItem(hit.Item);
        },
        [&] { Selection_.ByPress(shift); },
        [&] {
            Press_.Record = FocusedRecord();
            PressedId_ = FocusedRecordId();
            if (expands)
                ToggleRecord(Press_.Record);
            else if (reacts && hit.Item == FocusedItem_)
                EditPressedCell(hit, shift, hit.Pos);
        },
        [&] {
            if (View_.OptionsBehavior()->PullFocusing)
                PulledTo_ = hit.Pos;
        });
}

// Opens the editor with a press at the place in the cell that the user saw there, though the cell may have
// moved since.
void TcxCustomGridTableController::EditPressedCell(const TcxGridHitTest& press, TShiftState shift,
                                                   TPoint point) {
    const bool isDrag = !View_.Site()->WithinPressThreshold(point.X, point.Y);
    TPoint way; // by which the cell has moved since the press
    WhileAlive(
        &View_, [&] { View_.EnsureLayout(); },
        [&] {
            const auto layout = View_.Layout();
            const TcxGridRowPlace* row = layout ? layout->PlaceOfRow(FocusedRecord().RowIndex()) : nullptr;
            const TcxGridItemPlace* item = layout ? layout->PlaceOf(FocusedItem_) : nullptr;
            if (row && item)
                way = layout->CellBounds(*row, *item).TopLeft() - press.Cell.TopLeft();
            return row && item;
        },
        [&] { Editing_.ShowEditByMouse(shift, point + way); },
        [&] { Editing_.TakeRestOfClick(shift, point + way); },
        [&] {
            if (isDrag)
                Editing_.TakeDrag(press.Pos + way, point + way);
        });
}

void TcxCustomGridTableController::ToggleRecord(TcxCustomGridRecord record) {
    if (record.IsUnfolded())
        record.FoldUp();
    else
        OpenRecord(record);
}

// A user who presses "Cancel edit" or "Delete record" wants no check of the text: the focus stays in the
// editor until the button is let go.
bool TcxCustomGridTableController::GivesUpEditAt(const TcxGridHitTest& hit) const {
    const auto isOn = [&](TcxNavigatorButtonIndex button) {
        return View_.Navigator().ButtonBounds(button).Contains(hit.Pos);
    };
    return HoldsFocusInEditor() && (isOn(nbCancel) || isOn(nbDelete));
}

// Releases. Wherever else the press was, it has taken the focus from the editor, and so closed it.

void TcxCustomGridTableController::HandleMouseUp(TMouseButton button, TShiftState shift,
                                                 const TcxGridHitTest& hit) {
    WhileAlive(
        &View_, [&] { return !HandleRelease(button, shift, hit); }, [&] { Editing_.ShowEditAlways(); });
}

bool TcxCustomGridTableController::HandleRelease(TMouseButton button, TShiftState shift,
                                                 const TcxGridHitTest& hit) {
    const TcxGridHitTest press = std::exchange(Press_, {});
    StopPulling();
    if (press.HitCode == ghtNavigator) {
        const auto openCell = [this] { return std::pair(Editing_.EditingItem(), FocusedRecordId()); };
        const auto old = openCell();
        WhileAlive(
            &View_, [&] { View_.Navigator().MouseUp(hit.Pos); },
            [&] {
                const bool isOther = openCell() != old;  // which a handler has opened
                if (!isOther && !Editing_.HasNewValue()) // nothing is lost
                    Leave(TcxGridLeave::Cell);
            });
        return false;
    }
    const bool isClick = hit.IsSameAs(press) || press.Cell.Contains(hit.Pos) || // where the cell was pressed
                         View_.Site()->WithinPressThreshold(hit.Pos.X, hit.Pos.Y);
    return WhileAlive(
        &View_,
        [&] {
            if (button == mbLeft && (isClick || (hit.IsOnRecord() && hit.Record == press.Record)))
                Selection_.ByRelease(shift);
        },
        [&] {
            const bool isOnValue = press.HitCode == ghtCell || press.HitCode == ghtPreview;
            return isClick && isOnValue && HoldsPressedRecord() && ClickCell(button, shift, press, hit.Pos);
        });
}

// Called also for a preview, for a column that can't take the focus, and where rows are selected whole.
// False: the click doesn't open the cell, or the view has gone.
bool TcxCustomGridTableController::ClickCell(TMouseButton button, TShiftState shift,
                                             const TcxGridHitTest& press, TPoint point) {
    const DestroyGuard gone(&View_);
    if (CellClickHandled(button, shift, press) || gone.Fired() || button != mbLeft || !IsPlain(shift) ||
        !HoldsPressedRecord() || press.Item != FocusedItem_)
        return false;
    const TcxCustomGridTableOptionsBehavior& behavior = *View_.OptionsBehavior();
    if (behavior.ImmediateEditor || behavior.AlwaysShowEditor)
        EditPressedCell(press, shift, point);
    else if (OpensLater_)
        Editing_.ShowEditLater();
    return true;
}

bool TcxCustomGridTableController::MakeCell(TcxGridDataCells& cells, const TcxCustomGridRecord& record,
                                            TcxCustomGridTableItem* item) const {
    const auto layout = View_.Layout();
    const TcxGridRowPlace* row = layout ? layout->PlaceOfRow(record.RowIndex()) : nullptr;
    const TcxGridItemPlace* place = layout ? layout->PlaceOf(item) : nullptr;
    return record && row && place && cells.Make(record, item, RoomOfCell(View_, *layout, *row, *place));
}

bool TcxCustomGridTableController::CellClickHandled(TMouseButton button, TShiftState shift,
                                                    TcxGridHitTest clicked) {
    bool handled = false;
    TcxGridDataCells cells(View_, View_.Site()->DrawingCanvas());
    clicked.Record = FocusedRecord(); // which may have moved since the press
    if (MakeHitCell(cells, clicked))
        View_.OnCellClick(&View_, cells.Cell, button, shift, handled);
    return handled;
}

std::optional<TcxGridCellHint> TcxCustomGridTableController::HintAt(const TcxGridHitTest& hit) const {
    const bool isEdited = hit.Item && hit.Item == Editing_.EditingItem() && hit.Record.IsFocusedRecord();
    if (!View_.OptionsBehavior()->CellHints || isEdited)
        return {};
    const DestroyGuard gone(&View_);
    const auto layout = View_.Layout();
    TcxCanvas& canvas = View_.Site()->DrawingCanvas();
    TcxGridDataCells cells(View_, canvas);
    if (!MakeHitCell(cells, hit) || gone.Fired())
        return {};
    const TcxGridRowPlace* row = layout->PlaceOfRow(hit.Record.RowIndex());
    const TcxGridItemPlace* place = layout->PlaceOf(hit.Item);
    const TRect room = row && place ? layout->CellRoom(*row, *place) : layout->RowsArea;
    const auto cut = cells.Cell.EditViewInfo->TextHintAt(canvas, hit.Pos, room);
    if (!cut)
        return {};
    return TcxGridCellHint{cut->Text, cut->Rect, cells.Cell.Bounds, cut->IsMultiLine, cells.Cell.Params.Font};
}

bool TcxCustomGridTableController::MakeHitCell(TcxGridDataCells& cells, const TcxGridHitTest& hit) const {
    return hit.HitCode == ghtCell && MakeCell(cells, hit.Record, hit.Item);
}

// Moves. While the button is held the focus may follow the mouse, also beyond the records.

void TcxCustomGridTableController::HandleMouseMove(TShiftState shift, const TcxGridHitTest& hit) {
    WhileAlive(
        &View_, [&] { HotCell_.Track(hit); }, [&] { View_.Navigator().MouseMove(hit.Pos); },
        [&] {
            if (PulledTo_ && shift.testFlag(ssLeft))
                PullFocus(hit);
        });
}

// The focus moves only when the mouse itself goes to another record, not when it trembles, or when records
// scroll beneath it.
void TcxCustomGridTableController::PullFocus(const TcxGridHitTest& hit) {
    const bool pulls = Press_.HitCode == ghtNone;
    if (!pulls && View_.Site()->WithinPressThreshold(hit.Pos.X, hit.Pos.Y))
        return;
    const TPoint last = *std::exchange(PulledTo_, hit.Pos);
    PullTimer_.reset();
    const auto layout = View_.Layout();
    if (!layout)
        return;
    if (hit.Record) {
        if (layout->HitTestAt(last).Record != hit.Record)
            PullFocusTo([&] { FocusRecord(hit.Record); });
        return;
    }
    const TRect& area = layout->RowsArea;
    const bool across = layout->HasCardColumns; // that follow each other to the right
    const bool before = across ? hit.Pos.X < area.Left : hit.Pos.Y < area.Top;
    if (!before && (across ? hit.Pos.X < area.Right : hit.Pos.Y < area.Bottom))
        return;
    PullTimer_ = NewOwned<TTimer>(nullptr);
    PullTimer_->SetInterval(PullInterval);
    PullTimer_->OnTimer = [this, before](QObject*) {
        const int row = View_.DataController()->CurrentRowIndex() + (before ? -1 : 1);
        if (row >= 0 && row < View_.DataController()->RowTotal())
            PullFocusTo([&] { MoveFocusToRow(row); });
    };
}

void TcxCustomGridTableController::PullFocusTo(const std::function<void()>& focus) {
    Press_ = {}; // no click any more
    WhileAlive(
        &View_, focus, [&] { Selection_.SelectFocusedOnly(); },
        [&] {
            if (View_.Site())
                View_.Site()->Update();
        });
}

void TcxCustomGridTableController::StopPulling() {
    PulledTo_.reset();
    PullTimer_.reset();
}

void TcxCustomGridTableController::MouseLeftSite() {
    StopPulling();
    HotCell_.Leave();
    View_.Navigator().MouseLeave();
}

// Drags

void TcxCustomGridTableController::GridDragStarting() {
    Leave(TcxGridLeave::Cell);
}

void TcxCustomGridTableController::GridDragEnded(bool) {
    Editing_.ShowEditAlways();
}

void TcxCustomGridTableController::DragStarting() {
    StopPulling();
    Leave(TcxGridLeave::Record);
}

void TcxCustomGridTableController::ChooseDragCursor(TDragObject&) {
    View_.Site()->DragCursor =
        View_.DataController()->Selection().SelectedRowCount() > 1 ? crcxMultiDrag : crcxDrag;
}

void TcxCustomGridTableController::DragOver(QObject*, const TcxGridHitTest& hit, TDragState state, bool&) {
    Dragging_.Over(hit, state);
}

void TcxCustomGridTableController::DragDropped(QObject*, const TcxGridHitTest& hit) {
    Dragging_.Dropped(hit);
}

void TcxCustomGridTableController::DragEnded(QObject*) {
    Dragging_.End();
}
