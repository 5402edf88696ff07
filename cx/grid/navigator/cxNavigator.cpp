#include "cxNavigator.h"

#include "Forms.h"
#include "MessageTimers.h"
#include "cxLookAndFeelPainters.h"

namespace {

constexpr int FirstRepeatDelay = 400;
constexpr int RepeatDelay = 100;

bool Repeats(int index) {
    return index == nbPrior || index == nbNext;
}

} // namespace

TcxNavigator::~TcxNavigator() {
    StopRepeatTimer();
    if (Host_ && Host_->CaptureOwner() == this)
        Host_->SetCaptureOwner(nullptr);
}

// Places

std::vector<TcxNavigator::TCell> TcxNavigator::Cells(TcxPainter painter, TPoint topLeft, TSize size) const {
    std::vector<TCell> cells;
    for (int index = 0; index < NavigatorButtonCount; ++index)
        if (const TcxNavigatorButton* button = Buttons_.ButtonAt(index); button->Visible())
            cells.push_back({button, {}, {}});
    if (cells.empty())
        return cells;

    const int count = int(cells.size());
    int width = 0;
    for (int i = 0; i < count; ++i) {
        TCell& cell = cells[i];
        cell.Borders = painter->ButtonGroupBorders(count, i);
        const int cellWidth = cell.Button->ImageSize().Width + cell.Borders.Left + cell.Borders.Right + 1;
        cell.Bounds = TRect::Bounds(topLeft.X + width, topLeft.Y, cellWidth, size.Height);
        width += cellWidth;
    }
    const int growth = std::max(size.Width - width, 0) / count;
    for (int i = 0; i < count; ++i) {
        cells[i].Bounds.Left += i * growth;
        cells[i].Bounds.Right += (i + 1) * growth;
    }
    return cells;
}

std::vector<TcxNavigator::TCell> TcxNavigator::Cells() const {
    if (!Host_)
        return {};
    return Cells(Host_->PainterClass(), Bounds_.TopLeft(), {Bounds_.Width(), Bounds_.Height()});
}

int TcxNavigator::NaturalWidth(TcxPainter painter) const {
    const std::vector<TCell> cells = Cells(painter, {}, {});
    return cells.empty() ? 0 : cells.back().Bounds.Right;
}

void TcxNavigator::PlaceIn(TcxControl* host, const TRect& bounds) {
    Host_ = host;
    Bounds_ = bounds;
}

TRect TcxNavigator::ButtonBounds(TcxNavigatorButtonIndex index) const {
    for (const TCell& cell : Cells())
        if (cell.Button->ButtonIndex() == index)
            return cell.Bounds;
    return {};
}

int TcxNavigator::ButtonAt(TPoint point) const {
    if (!Bounds_.Contains(point))
        return None;
    for (const TCell& cell : Cells())
        if (cell.Bounds.Contains(point))
            return cell.Button->ButtonIndex();
    return None;
}

void TcxNavigator::Invalidate(int index) const {
    if (index != None && Host_)
        Host_->InvalidateArea(ButtonBounds(TcxNavigatorButtonIndex(index)));
}

// Looks

bool TcxNavigator::IsEnabled(int index) const {
    return Host_ && Host_->Enabled() && Buttons_.ButtonAt(index)->IsEnabledNow();
}

TcxButtonState TcxNavigator::StateOf(int index) const {
    if (!PaintedEnabled_[index])
        return cxbsDisabled;
    if (index != HotButton_)
        return cxbsNormal;
    return index == PressedButton_ ? cxbsPressed : cxbsHot;
}

bool TcxNavigator::IsSelected() const {
    return HotButton_ != None || PressedButton_ != None;
}

void TcxNavigator::UpdateEnabledStates() {
    for (int index = 0; index < NavigatorButtonCount; ++index)
        if (PaintedEnabled_[index] != IsEnabled(index))
            Invalidate(index);
}

void TcxNavigator::Paint(TcxCanvas& canvas) {
    const std::vector<TCell> cells = Cells();
    for (int i = 0; i < int(cells.size()); ++i)
        PaintCell(canvas, cells[i], int(cells.size()), i);
    if (!cells.empty() && Host_->PainterClass()->ButtonsTrackHot())
        Host_->PainterClass()->PaintSlimButtonFrame(
            canvas, {Bounds_.Left, Bounds_.Top, cells.back().Bounds.Right, Bounds_.Bottom}, /*down*/ false,
            IsSelected());
}

void TcxNavigator::PaintCell(TcxCanvas& canvas, const TCell& cell, int cellCount, int cellIndex) {
    if (!canvas.IsAreaVisible(cell.Bounds))
        return;
    const int index = cell.Button->ButtonIndex();
    PaintedEnabled_[index] = IsEnabled(index);
    const TcxButtonState state = StateOf(index);
    Host_->PainterClass()->PaintPlainButton(canvas, cell.Bounds, state, cellCount, cellIndex, clWindow);

    const TRect& bounds = cell.Bounds;
    TRect area{bounds.Left + cell.Borders.Left, bounds.Top + cell.Borders.Top,
               bounds.Right - cell.Borders.Right - 1, bounds.Bottom - cell.Borders.Bottom - 1};
    const TSize image = cell.Button->ImageSize();
    if (image.Width <= area.Width() && image.Height <= area.Height())
        area = TRect::Bounds(bounds.Left + (bounds.Width() - image.Width) / 2,
                             bounds.Top + (bounds.Height() - image.Height) / 2, image.Width, image.Height);
    if (state == cxbsPressed)
        area = area.Moved(1, 1);
    const TcxClipScope clip(canvas);
    canvas.NarrowClipRect(area);
    cell.Button->DrawImage(canvas.Wrapped(), area.TopLeft(), state != cxbsDisabled);
}

// Mouse

void TcxNavigator::SetHotButton(int index) {
    if (index == HotButton_)
        return;
    const bool wasSelected = IsSelected();
    const int old = std::exchange(HotButton_, index);
    if (wasSelected != IsSelected() && Host_)
        Host_->InvalidateArea(Bounds_); // the frame around them all
    Invalidate(old);
    Invalidate(index);
    if (index == None)
        Hint_.Cancel();
    else if (Hint_.IsShown())
        Hint_.ShowNow(HintText());
    else
        ShowHintSoon();
}

QString TcxNavigator::HintText() const {
    const TForm* form = Host_ ? GetParentForm(Host_) : nullptr;
    if (!ShowHint || HotButton_ == None || (form && !form->Active()))
        return {};
    return Buttons_.ButtonAt(HotButton_)->GetHintText().section('|', 0, 0); // the rest is for a status bar
}

void TcxNavigator::ShowHintSoon() {
    Hint_.ShowSoon([this] { return HintText(); });
}

void TcxNavigator::MouseDown(TPoint point) {
    SetHotButton(ButtonAt(point));
    Hint_.Cancel();
    if (HotButton_ == None || !IsEnabled(HotButton_))
        return;
    PressedButton_ = HotButton_;
    Invalidate(PressedButton_);
    StartRepeatTimer(FirstRepeatDelay);
    Host_->SetCaptureOwner(this);
}

void TcxNavigator::MouseMove(TPoint point) {
    SetHotButton(ButtonAt(point));
}

void TcxNavigator::MouseUp(TPoint point) {
    SetHotButton(ButtonAt(point));
    ShowHintSoon();
    const int pressed = PressedButton_;
    if (pressed == None)
        return;
    Host_->SetCaptureOwner(nullptr); // which ends the press
    if (pressed == HotButton_ && IsEnabled(pressed))
        Click(pressed);
}

void TcxNavigator::CaptureLost() {
    StopRepeatTimer();
    PressedButton_ = None;
    if (Host_)
        Host_->InvalidateArea(Bounds_); // also the frame around them all
}

// Clicks

void TcxNavigator::Click(int index) {
    const DestroyGuard guard(&Buttons_);
    Buttons_.ButtonAt(index)->Click();
    if (!guard.Fired())
        UpdateEnabledStates();
}

void TcxNavigator::StartRepeatTimer(int delay) {
    StopRepeatTimer();
    if (Repeats(PressedButton_))
        RepeatTimer_ = SetTimer(NoWindow, 0, delay, [this] { Repeat(); });
}

void TcxNavigator::StopRepeatTimer() {
    KillTimer(NoWindow, std::exchange(RepeatTimer_, 0));
}

void TcxNavigator::Repeat() {
    StopRepeatTimer(); // for good when a handler raises
    const DestroyGuard guard(&Buttons_);
    if (PressedButton_ == HotButton_ && IsEnabled(PressedButton_))
        Click(PressedButton_);
    if (!guard.Fired() && PressedButton_ != None)
        StartRepeatTimer(RepeatDelay);
}
