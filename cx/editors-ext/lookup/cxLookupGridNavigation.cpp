#include "cxControlRoutines.h"
#include "cxLookupGrid.h"

// Moving the focus and the rows

void TcxCustomLookupGrid::SetTopRowIndex(int row) {
    const DestroyGuard guard(this);
    const int old = Layout_.TopRow();
    row = TopRowFromBuffer(row);
    if (guard.Fired())
        return;
    Layout_.ScrollTo(row);
    if (Layout_.TopRow() == old)
        return;
    ForgetMouse();
    Invalidate();
    RefreshScrollBars();
}

// Rows beyond the loaded ones are fetched first.
int TcxCustomLookupGrid::TopRowFromBuffer(int row) {
    TcxCustomDataController& data = *DataController_;
    if (!data.InGridMode() || RowCount() == 0)
        return row;
    const int count = RowCount();
    const int lastTop = count - Layout_.VisibleRowCount();
    const int nearest = row < 0 ? 0 : row >= count ? count - 1 : std::min(row, lastTop);
    if (row < nearest ? !data.AtFirstRow() : row > nearest && !data.AtLastRow())
        data.ScrollGridModeBuffer(row - nearest);
    return nearest;
}

void TcxCustomLookupGrid::MakeFocusedRowVisible() {
    const int row = FocusedRowIndex();
    if (row < 0 || Layout_.VisibleRowCount() <= 0 || Layout_.IsWhollyVisible(row))
        return;
    SetTopRowIndex(row < Layout_.TopRow() ? row : row - Layout_.VisibleRowCount() + 1);
}

void TcxCustomLookupGrid::ChooseFocusedRow(bool chosen) {
    Chosen_ = TcxRecordMark(*DataController_, chosen ? FocusedRowIndex() : -1);
    DataController_->Selection().ChangeFocusedRowSelected(chosen);
}

int TcxCustomLookupGrid::ChosenRow() const {
    return Chosen_.FindRow(*DataController_);
}

void TcxCustomLookupGrid::FocusAndSelectRow(int row, bool selected) {
    WhileAlive(
        this, [&] { SetFocusedRowIndex(row); }, [&] { ChooseFocusedRow(selected); });
}

void TcxCustomLookupGrid::FocusNextRow(bool forward) {
    if (RowCount() == 0)
        return;
    TcxCustomDataController& data = *DataController_;
    const DestroyGuard guard(this);
    int row = FocusedRowIndex();
    const auto isAtEnd = [&] { return forward ? data.AtLastRow() : data.AtFirstRow(); };
    if (data.InGridMode() && row == (forward ? RowCount() - 1 : 0) && !isAtEnd()) {
        data.ScrollGridModeBuffer(forward ? 1 : -1);
        if (guard.Fired())
            return;
        if (!isAtEnd()) // the rows have moved under the focus
            row += forward ? -1 : 1;
    }
    if (RowCount() > 0)
        FocusAndSelectRow(std::clamp(row + (forward ? 1 : -1), 0, RowCount() - 1), /*selected*/ true);
}

void TcxCustomLookupGrid::ScrollPage(bool down) {
    const int distance = std::max(Layout_.VisibleRowCount() - 1, 1);
    SetTopRowIndex(Layout_.TopRow() + (down ? distance : -distance));
}

void TcxCustomLookupGrid::PageUp() {
    const auto scroll = [this] {
        if (FocusedRowIndex() == Layout_.TopRow())
            ScrollPage(/*down*/ false);
    };
    if (RowCount() > 0 && WhileAlive(
                              this, [this] { MakeFocusedRowVisible(); }, scroll))
        SetFocusedRowIndex(Layout_.TopRow());
}

void TcxCustomLookupGrid::PageDown() {
    const auto lastWhole = [this] { return Layout_.TopRow() + Layout_.VisibleRowCount() - 1; };
    const auto scroll = [&] {
        if (FocusedRowIndex() == lastWhole())
            ScrollPage(/*down*/ true);
    };
    if (RowCount() > 0 && WhileAlive(
                              this, [this] { MakeFocusedRowVisible(); }, scroll))
        SetFocusedRowIndex(lastWhole());
}

void TcxCustomLookupGrid::FocusColumn(int index) {
    WhileAlive(
        this, [&] { SetFocusedColumnIndex(index); }, [this] { MakeFocusedRowVisible(); });
}

void TcxCustomLookupGrid::FocusEnd(bool last, TShiftState shift) {
    if (!shift.testFlag(ssCtrl) && !Options_->RowSelect())
        FocusColumn(last ? Columns_->Count() - 1 : 0);
    else if (RowCount() > 0)
        last ? DataController_->FocusLastRow() : DataController_->FocusFirstRow();
}

void TcxCustomLookupGrid::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TcxControl::KeyDown(key, shift);
    if (guard.Fired())
        return;
    switch (key) {
    case VK_RETURN:
        return OnCloseUp(this, FocusedRowIndex() >= 0);
    case VK_PRIOR:
        return PageUp();
    case VK_NEXT:
        return PageDown();
    case VK_HOME:
    case VK_END:
        return FocusEnd(key == VK_END, shift);
    case VK_LEFT:
    case VK_RIGHT:
        return FocusColumn(FocusedColumnIndex() + (key == VK_RIGHT ? 1 : -1));
    case VK_UP:
    case VK_DOWN:
        return FocusNextRow(key == VK_DOWN);
    }
}

// The scroll bar counts one row more at each end where more rows can be loaded.

void TcxCustomLookupGrid::FillScrollBarData() {
    const bool isPart = DataController_->InGridMode();
    const int before = isPart && !DataController_->AtFirstRow();
    const int after = isPart && !DataController_->AtLastRow();
    LoadScrollBarRange(sbVertical, {.Max = before + RowCount() + after - 1,
                                    .Page = Layout_.VisibleRowCount(),
                                    .Position = before + Layout_.TopRow()});
}

void TcxCustomLookupGrid::ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) {
    if (kind != sbVertical)
        return;
    const bool isPart = DataController_->InGridMode();
    const auto before = [&] { return isPart && !DataController_->AtFirstRow() ? 1 : 0; };
    const DestroyGuard guard(this);
    switch (code) {
    case scLineUp:
    case scLineDown:
        SetTopRowIndex(Layout_.TopRow() + (code == scLineDown ? 1 : -1));
        break;
    case scPageUp:
    case scPageDown:
        ScrollPage(code == scPageDown);
        break;
    case scTrack:
        if (isPart) // follows when the thumb is let go
            return;
        [[fallthrough]];
    case scPosition:
    case scTop:
    case scBottom:
        SetTopRowIndex(position - before());
        break;
    case scEndScroll:
        break;
    }
    if (!guard.Fired())
        position = before() + Layout_.TopRow();
}

// The mouse

void TcxCustomLookupGrid::ForgetMouse() {
    IgnoredMouse_ = GetMousePosition();
}

void TcxCustomLookupGrid::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxControl::MouseDown(button, shift, x, y);
    if (guard.Fired())
        return;
    const TcxLookupGridHit hit = Layout_.HitTest({x, y});
    if (hit.Part == TcxLookupGridPart::Header && button == mbLeft)
        return SortByClick(hit.Column, shift);
    if (hit.Part != TcxLookupGridPart::Row)
        return;
    if (button == mbLeft) // else the row isn't chosen, but a menu may be about it
        RowPressed_ = true;
    WhileAlive(
        this, [&] { ChooseSeenRow(hit.Row); }, [&] { SetFocusedColumnIndex(hit.Column); });
}

void TcxCustomLookupGrid::SortByClick(int column, TShiftState shift) {
    TcxLookupGridColumn* clicked = Columns_->Items(column);
    if (!Options_->ColumnSorting || !clicked->Sorting())
        return;
    const DestroyGuard guard(this);
    const auto sort = [&] {
        const TcxDataSortOrder old = clicked->SortOrder();
        if (shift.testFlag(ssCtrl))
            return clicked->SetSortOrder(soNone);
        if (!shift.testFlag(ssShift))
            DataController_->ClearSortOrders(/*keepGroupedItems*/ true);
        clicked->SetSortOrder(old == soAscending ? soDescending : soAscending);
    };
    InAnyCase([&] { ChangeAtOnce(sort); },
              [&] {
                  if (!guard.Fired())
                      MakeFocusedRowVisible();
              });
}

void TcxCustomLookupGrid::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxControl::MouseMove(shift, x, y);
    if (guard.Fired())
        return;
    const bool isIdle = IgnoredMouse_ == GetMousePosition();
    if (!isIdle)
        IgnoredMouse_.reset();
    if (MouseCapture() ? RowPressed_ : IsPopup_ && !isIdle)
        FollowMouse({x, y});
}

// After a press, small moves of the mouse still mean the pressed row.
void TcxCustomLookupGrid::FollowMouse(TPoint point) {
    if (RowPressed_ && WithinPressThreshold(point.X, point.Y))
        point = PressPoint();
    const TRect rows = Layout_.VisibleRowsRect();
    const int row = Layout_.HitTest(point).Row; // the last one may be cut off
    if (RowPressed_ && row < 0 && (point.Y < rows.Top || point.Y > rows.Bottom))
        return SetScrolling(point.Y < rows.Top ? TcxScrollDirection::Up : TcxScrollDirection::Down);
    SetScrolling(TcxScrollDirection::None);
    if (row >= 0)
        ChooseSeenRow(row);
}

// Doesn't scroll, as the next move of the mouse would then choose a neighbour of the row.
void TcxCustomLookupGrid::ChooseSeenRow(int row) {
    const TcxHeldValue<bool> keepsView(this, KeepsView_, true);
    FocusAndSelectRow(row, /*selected*/ true);
}

void TcxCustomLookupGrid::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxControl::MouseUp(button, shift, x, y);
    if (guard.Fired())
        return;
    SetScrolling(TcxScrollDirection::None);
    if (std::exchange(RowPressed_, false))
        OnCloseUp(this, WithinPressThreshold(x, y) || IsPointOverRow({x, y}));
}

void TcxCustomLookupGrid::AbortMouseAction() {
    SetScrolling(TcxScrollDirection::None);
    RowPressed_ = false;
    TcxControl::AbortMouseAction();
}

// Scrolling while the mouse is held above or below the rows

void TcxCustomLookupGrid::SetScrolling(TcxScrollDirection direction) {
    if (std::exchange(Scrolling_, direction) == direction)
        return;
    if (!ScrollTimer_) {
        ScrollTimer_ = NewOwned<TTimer>(nullptr);
        ScrollTimer_->OnTimer = [this](QObject*) { AutoScrollStep(); };
        ScrollTimer_->SetInterval(50);
    }
    ScrollTimer_->SetEnabled(direction != TcxScrollDirection::None);
}

void TcxCustomLookupGrid::AutoScrollStep() {
    const TRect rows = Layout_.VisibleRowsRect();
    const int y = ScreenToClient(GetMousePosition()).Y;
    if (RowCount() == 0 || (y >= rows.Top && y <= rows.Bottom))
        return;
    const int target = y < rows.Top ? Layout_.TopRow() - 1 : Layout_.TopRow() + Layout_.VisibleRowCount() + 1;
    WhileAlive(
        this, [&] { SetFocusedRowIndex(std::clamp(target, 0, RowCount() - 1)); },
        [this] { MakeFocusedRowVisible(); }, [this] { ChooseFocusedRow(false); });
}

void TcxCustomLookupGrid::FocusSwitched() {
    InvalidateRow(FocusedRowIndex());
    TcxControl::FocusSwitched();
}
