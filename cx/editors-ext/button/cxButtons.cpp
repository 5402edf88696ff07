#include "cxButtons.h"

#include "Actions.h"
#include "Captions.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "Screen.h"
#include "dxThemeConsts.h"

#include <QScopeGuard>

static constexpr int CM_BUTTONMENUDROP = WM_USER + 1; // to itself, when the press has been handled

// Colours

void TcxButtonColors::Set(TcxButtonState state, TColor color) {
    Colors_[state] = color == clNone ? TColor(clDefault) : color;
    Button_->Invalidate();
}

TcxButtonColors::TcxButtonAssignedColors TcxButtonColors::AssignedColors() const {
    TcxButtonAssignedColors assigned;
    for (size_t state = 0; state < Colors_.size(); ++state)
        assigned.setFlag(TAssigned(1 << state), Colors_[state] != clDefault);
    return assigned;
}

void TcxButtonColors::SetAssignedColors(TcxButtonAssignedColors assigned) {
    for (size_t state = 0; Button_->IsDesigning() && state < Colors_.size(); ++state)
        if (!assigned.testFlag(TAssigned(1 << state)))
            Set(TcxButtonState(state), clDefault);
}

void TcxButtonColors::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxButtonColors*>(source);
    if (!other)
        return TPersistent::Assign(source);
    Colors_ = other->Colors_;
    Button_->Invalidate();
}

// Settings

void TcxCustomButton::Create(TComponent* owner) {
    Glyph_ = std::make_unique<TcxButtonGlyph>([this] { Invalidate(); });
    Colors_ = NewOwned<TcxButtonColors>(this);
    TcxDrawnButton::Create(owner);
    SetControlStyle(ControlStyle() | csOpaque);
}

void TcxCustomButton::Destroy() {
    TcxDrawnButton::Destroy();
    Colors_.reset();
    Glyph_.reset();
}

void TcxCustomButton::SetGlyph(const TBitmap* glyph) {
    if (glyph)
        UseSystemPaint_ = false;
    Glyph_->SetBitmap(glyph);
}

void TcxCustomButton::SetMargin(int margin) {
    if (margin >= -1)
        Change(Margin_, margin);
}

void TcxCustomButton::ActionChange(TCustomAction& action, bool keepOwn) {
    const DestroyGuard guard(this);
    TcxDrawnButton::ActionChange(action, keepOwn);
    const TCustomImageList* images =
        !guard.Fired() && action.ActionList() ? action.ActionList()->Images() : nullptr;
    const int index = action.ImageIndex();
    if (images && Glyph()->Empty() && index >= 0 && index < images->Count())
        Glyph()->SetImage(images->Image(index));
}

// Painting

bool TcxCustomButton::NativeDrawn() const {
    return Kind_ == cxbkStandard && UseSystemPaint_ && Glyph()->Empty() &&
           LookAndFeel()->Kind() == lfStandard && !(LookAndFeel()->NativeStyle() && ThemesUsable());
}

TRect TcxCustomButton::ArrowRect() const {
    constexpr int width = 15;
    TRect rect = ClientRect();
    rect.Left = rect.Right - width;
    return rect;
}

TcxButtonState TcxCustomButton::StateToPaint(const TButtonState& state) const {
    const bool isForMenu = Kind_ == cxbkDropDown || (ArrowPressed_ && MouseCapture());
    const bool isMain = state.Focused || state.Default || (IsDesigning() && Default());
    return !state.Enabled                                                            ? cxbsDisabled
           : (state.Pressed && !isForMenu) || Dropped_                               ? cxbsPressed
           : MouseInside() && LookAndFeel()->ActivePainterClass()->ButtonsTrackHot() ? cxbsHot
           : isMain                                                                  ? cxbsDefault
                                                                                     : cxbsNormal;
}

void TcxCustomButton::PaintItem(TCanvas& canvas, const TButtonState& state) {
    if (NativeDrawn())
        return TcxDrawnButton::PaintItem(canvas, state);
    const TcxPainter painter = LookAndFeel()->ActivePainterClass();
    const TcxButtonState look = StateToPaint(state);
    TColor face = Colors_->Of(look);
    canvas.Font().SetColor(painter->ButtonGlyphColor(look));
    const DestroyGuard guard(this);
    OnGetDrawParams(this, look, face, &canvas.Font());
    if (guard.Fired())
        return;

    TcxCanvas target(canvas);
    TRect rect = ClientRect();
    if (painter == &TcxWinXPLookAndFeelPainter::Instance() &&
        CallIsThemeBackgroundPartiallyTransparent({AcquireThemeHandle(totButton), BP_PUSHBUTTON, 1}))
        CallDrawThemeParentBackground(Handle(), target, &rect);
    const TRect arrow = ArrowRect();
    if (Kind_ == cxbkDropDownButton)
        rect.Right = arrow.Left + 2; // the parts share their frame
    const TColor textColor = canvas.Font().Color();
    painter->PaintButton(target, rect, {}, look, /*drawFrame*/ true, face, textColor);
    const int shift = look == cxbsPressed ? painter->PressedCaptionShift() : 0;
    PaintContent(target, rect.Moved(shift, shift), look);
    if (Kind_ == cxbkDropDownButton) {
        painter->PaintButton(target, arrow, {}, look, /*drawFrame*/ true, face, textColor);
        painter->PaintStateArrow(target, arrow, look, arDown);
    }
    if (state.Focused && !Dropped_)
        target.PaintFocusFrame(painter->ButtonFocusArea(target, rect));
}

void TcxCustomButton::PaintContent(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) {
    TCanvas& target = canvas.Wrapped();
    const TButtonContent content = PlaceButtonContent(rect, Glyph_->Size(), MeasureCaption(target, Caption()),
                                                      Layout_, Margin_, Spacing_, TextDirection());
    Glyph_->Paint(canvas, content.Glyph.TopLeft(), state);
    target.Brush.SetStyle(bsClear);
    const quint32 flags = TextDirection().Flags(taCenter) | DT_NOCLIP;
    if (state == cxbsDisabled) { // engraved
        const TColor color = target.Font().Color();
        target.Font().SetColor(clBtnHighlight);
        DrawText(target, Caption(), content.Text.Moved(1, 1), flags);
        target.Font().SetColor(color);
    }
    DrawText(target, Caption(), content.Text, flags);
    target.Brush.SetStyle(bsSolid);
}

// The menu

void TcxCustomButton::Click() {
    if (Kind_ == cxbkDropDown)
        RequestMenuDrop();
    else
        TcxDrawnButton::Click();
}

void TcxCustomButton::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    ArrowPressed_ = Kind_ == cxbkDropDownButton && ArrowRect().Contains({x, y});
    if (button == mbLeft && Dropped_) { // a press while the menu is open only closes it
        SetDropped(false);
        SetMouseCapture(false);
        return TcxDrawnButton::MouseDown(button, shift, x, y);
    }
    const DestroyGuard guard(this);
    TcxDrawnButton::MouseDown(button, shift, x, y);
    if (!guard.Fired() && button == mbLeft && (Kind_ == cxbkDropDown || ArrowPressed_))
        RequestMenuDrop();
}

bool TcxCustomButton::OpensMenu(int key, TShiftState shift) const {
    return Kind_ == cxbkDropDownButton && (key == VK_UP || key == VK_DOWN) && (shift & (ssAlt | ssShift));
}

void TcxCustomButton::WMGetDlgCode(TMessage& message) {
    TcxDrawnButton::WMGetDlgCode(message);
    if (OpensMenu(message.Key, message.Shift)) // else the form would move the focus
        message.Result |= DLGC_WANTARROWS;
}

void TcxCustomButton::KeyDown(int& key, TShiftState shift) {
    if (!OpensMenu(key, shift))
        return TcxDrawnButton::KeyDown(key, shift);
    key = 0;
    if (!Dropped_)
        RequestMenuDrop();
}

void TcxCustomButton::RequestMenuDrop() {
    if (DropDownMenu_)
        PostMessage(Handle(), {.Msg = CM_BUTTONMENUDROP});
}

void TcxCustomButton::WndProc(TMessage& message) {
    if (message.Msg == CM_BUTTONMENUDROP)
        DropMenu();
    else
        TcxDrawnButton::WndProc(message);
}

static int HeightOf(const TPopupMenu& menu) {
    constexpr int frame = 2;
    return frame + int(menu.Items()->Items().size()) * Metrics().MenuBarHeight;
}

bool TcxCustomButton::IsPressWaiting() {
    TQueuedMessage press;
    return PeekMessage(press, Handle(), WM_LBUTTONDOWN, WM_LBUTTONDOWN, /*remove*/ false) ||
           PeekMessage(press, Handle(), WM_LBUTTONDBLCLK, WM_LBUTTONDBLCLK, /*remove*/ false);
}

void TcxCustomButton::DropMenu() {
    if (!DropDownMenu_ || Kind_ == cxbkStandard || Dropped_)
        return;
    const DestroyGuard guard(this);
    SetMouseCapture(false); // the menu gets the release
    if (guard.Fired() || !DropDownMenu_)
        return;
    SetDropped(true);
    const auto closed = qScopeGuard([&] {
        if (!guard.Fired() && !IsPressWaiting()) // a press that closed the menu must not reopen it
            SetDropped(false);
    });
    Update();
    if (guard.Fired() || !DropDownMenu_)
        return;
    TPoint place = ClientToScreen({0, Height()});
    const int menuHeight = HeightOf(*DropDownMenu_);
    if (place.Y + menuHeight > Screen().Height())
        place.Y -= menuHeight + Height() + 2;
    DropDownMenu_->Popup(place.X, place.Y);
}
