#include "cxMonthList.h"

#include "Guards.h"
#include "cxCalendar.h"
#include "cxControlRoutines.h"

void TMonthListBox::Create(TcxCustomCalendar* calendar) {
    Calendar_ = calendar;
    TcxCustomPopupWindow::Create(static_cast<TControl*>(calendar));
    OwnerParent = calendar;
    Adjustable = false;
    SetControlStyle(csCaptureMouse | csOpaque);
    SetTakesFocus(false);
    SetFollowTopmost(true);
    ScrollTimer_ = NewOwned<TTimer>(nullptr);
    ScrollTimer_->SetEnabled(false);
    ScrollTimer_->OnTimer = [this](QObject*) { Scroll(); };
}

void TMonthListBox::Destroy() {
    ScrollTimer_.reset();
    TcxCustomPopupWindow::Destroy();
}

void TMonthListBox::Open() {
    const TcxCalendarLayout& layout = Calendar_->Layout();
    const TRect caption = layout.CaptionRect();
    SetFont(&Calendar_->CurrentFont());
    ItemHeight_ = layout.HeaderRect().Height() - 2;
    ItemIndex_ = ItemCount / 2;
    TopMonth_ = MonthNumberOf(Calendar_->FirstDate()) - ItemIndex_;
    const TSize size{6 * layout.ColumnWidth() + 2, ItemCount * ItemHeight_ + 2};
    const TPoint middle =
        Calendar_->ClientToScreen({(caption.Left + caption.Right) / 2, (caption.Top + caption.Bottom) / 2});
    Place_ = {middle.X - size.Width / 2, middle.Y - size.Height / 2};
    SetBounds(Place_.X, Place_.Y, size.Width, size.Height);
    ShowPopupWindow();
}

void TMonthListBox::AfterShow() {
    SetMouseCapture(true);
    TcxCustomPopupWindow::AfterShow();
}

void TMonthListBox::AfterClose() {
    ScrollTimer_->SetEnabled(false);
    TcxCustomPopupWindow::AfterClose();
}

TRect TMonthListBox::ItemRect(int index) const {
    return TRect::Bounds(1, 1 + index * ItemHeight_, ClientWidth() - 2, ItemHeight_);
}

void TMonthListBox::Paint() {
    TcxCanvas& canvas = FrameCanvas();
    canvas.ReplaceFont(CurrentFont());
    for (int i = 0; i < ItemCount; ++i) {
        const bool hot = i == ItemIndex_;
        canvas.FillColor(ItemRect(i), hot ? clWindowText : clWindow);
        const std::optional<TDateTime> month = FirstDateOfMonth(TopMonth_ + i);
        if (!month)
            continue;
        canvas.WrappedFont().SetColor(hot ? clWindow : clWindowText);
        canvas.WrappedBrush().SetStyle(bsClear);
        canvas.PaintText(MonthAndYear(*month), ItemRect(i), tfHCenter | tfVCenter | tfSingleLine);
        canvas.WrappedBrush().SetStyle(bsSolid);
    }
    canvas.PaintFrameSides(ClientRect(), clBlack);
}

void TMonthListBox::SetItemIndex(int index) {
    const int old = std::exchange(ItemIndex_, index);
    if (old == index)
        return;
    for (const int changed : {old, index})
        if (changed >= 0)
            InvalidateControlRect(this, ItemRect(changed));
}

// The farther away, the faster.
void TMonthListBox::ScrollBeyond(int distance, int direction) {
    static constexpr int intervals[] = {500, 250, 100, 50};
    ScrollDirection_ = direction;
    ScrollTimer_->SetInterval(intervals[std::min(distance / ItemHeight_, 3)]);
    ScrollTimer_->SetEnabled(true);
}

void TMonthListBox::Scroll() {
    const int top = TopMonth_ + ScrollDirection_;
    if (!FirstDateOfMonth(ScrollDirection_ < 0 ? top : top + ItemCount - 1))
        return;
    TopMonth_ = top;
    Invalidate();
}

void TMonthListBox::MouseMove(TShiftState shift, int x, int y) {
    if (!WhileAlive(this, [&] { TcxCustomPopupWindow::MouseMove(shift, x, y); }))
        return;
    const TPoint mouse = Calendar_->ScreenToClient(ClientToScreen({x, y}));
    const bool trembles = Calendar_->WithinPressThreshold(mouse.X, mouse.Y);
    const bool inside = ClientRect().Contains({x, y});
    SetItemIndex(trembles ? ItemCount / 2 : inside ? std::min(y / ItemHeight_, ItemCount - 1) : -1);
    if (y < 0)
        ScrollBeyond(-y, -1);
    else if (y >= ClientHeight())
        ScrollBeyond(y - ClientHeight() + 1, 1);
    else
        ScrollTimer_->SetEnabled(false);
}

void TMonthListBox::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const std::optional<TDateTime> month =
        ItemIndex_ >= 0 ? FirstDateOfMonth(TopMonth_ + ItemIndex_) : std::nullopt;
    const bool open = WhileAlive(
        this, [&] { TcxCustomPopupWindow::MouseUp(button, shift, x, y); }, [&] { ClosePopupWindow(); });
    if (open && month)
        Calendar_->SetFirstDate(*month);
}
