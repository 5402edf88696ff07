#include "Buttons.h"

#include "Captions.h"
#include "Edges.h"
#include "Forms.h"
#include "Input.h"

// Pushing

TButtonControl::TButtonControl() {
    SetControlStyle(csCaptureMouse | csSetCaption); // a second click is a click, not a double click
}

void TButtonControl::SetPressed(bool pressed) {
    if (std::exchange(Pressed_, pressed) != pressed)
        Invalidate();
}

void TButtonControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TInputControl::MouseDown(button, shift, x, y);
    if (!guard.Fired() && button == mbLeft) // unless a handler has ended the press
        SetPressed(ControlState().testFlag(csLButtonDown));
}

void TButtonControl::MouseMove(TShiftState shift, int x, int y) {
    if (ControlState().testFlag(csLButtonDown))
        SetPressed(ClientRect().Contains({x, y}));
    TInputControl::MouseMove(shift, x, y);
}

void TButtonControl::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    if (button == mbLeft && Pressed_) {
        SetPressed(false);
        if (ClientRect().Contains({x, y}))
            Push();
    }
    if (!guard.Fired())
        TInputControl::MouseUp(button, shift, x, y);
}

void TButtonControl::WMCaptureChanged(TMessage& message) {
    if (ControlState().testFlag(csLButtonDown)) // the capture was taken away
        SetPressed(false);
    TInputControl::WMCaptureChanged(message);
}

void TButtonControl::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TInputControl::KeyDown(key, shift);
    if (!guard.Fired() && key == VK_SPACE && Focused())
        SetPressed(true);
}

void TButtonControl::KeyUp(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TInputControl::KeyUp(key, shift);
    if (guard.Fired() || key != VK_SPACE || !Pressed_ || ControlState().testFlag(csLButtonDown))
        return;
    SetPressed(false);
    Push();
}

void TButtonControl::WMSetFocus(TMessage& message) {
    Invalidate();
    TInputControl::WMSetFocus(message);
}

void TButtonControl::WMKillFocus(TMessage& message) {
    Pressed_ = false;
    Invalidate();
    TInputControl::WMKillFocus(message);
}

void TButtonControl::CMTextChanged(TMessage& message) {
    TInputControl::CMTextChanged(message);
    Invalidate();
}

void TButtonControl::CMDialogChar(TMessage& message) {
    if (!IsAccelerator(message.Char, Caption()) || !CanFocus())
        return TInputControl::CMDialogChar(message);
    message.Result = 1;
    const DestroyGuard guard(this);
    if (TakesFocusWhenPushed())
        TakeFocusToAct(TFocusReason::Key);
    if (!guard.Fired())
        Push();
}

void TButtonControl::Paint() {
    PaintItem(Canvas(), {Pressed_, Focused(), IsDefault(), Enabled()});
}

// Push buttons

void TButton::Create(TComponent* owner) {
    TButtonControl::Create(owner);
    SetBounds(0, 0, 75, 25);
    SetTabStop(true);
}

void TButton::Click() {
    const QPointer<TForm> form = GetParentForm(this);
    if (form)
        form->ModalResult = ModalResult;
    try {
        TButtonControl::Click();
    } catch (...) { // the dialog stays open
        if (form)
            form->ModalResult = mrNone;
        throw;
    }
}

void TButton::SetDefault(bool isDefault) {
    Default_ = isDefault;
    const TForm* form = GetParentForm(this);
    Perform(CM_FOCUSCHANGED, 0, form ? form->ActiveControl() : nullptr);
}

void TButton::CMFocusChanged(TMessage& message) {
    const auto* button = qobject_cast<TButton*>(message.Object);
    const bool active = button ? button == this : Default_;
    if (std::exchange(Active_, active) != active)
        Invalidate();
    TButtonControl::CMFocusChanged(message);
}

void TButton::CMDialogKey(TMessage& message) {
    const bool isMeant = (message.Key == VK_RETURN && Active_) || (message.Key == VK_ESCAPE && Cancel);
    if (!isMeant || (message.Shift & (ssShift | ssAlt | ssCtrl)) || !CanFocus())
        return TButtonControl::CMDialogKey(message);
    message.Result = 1;
    if (message.Flag)
        return; // the key is held down: it clicks only once
    const DestroyGuard guard(this);
    TWinControl* focused = GetParentForm(this)->ActiveControl();
    const bool accepted = message.Key == VK_ESCAPE || !focused || focused->PostInput();
    if (!guard.Fired() && accepted && CanFocus())
        Click();
}

void TButton::PaintItem(TCanvas& canvas, const TButtonState& state) {
    TRect rect = ClientRect();
    if (state.Default || state.Pressed) {
        canvas.Brush.SetColor(clWindowFrame);
        canvas.FrameRect(rect);
        rect = rect.Inflated(-1, -1);
    }
    DrawFrameControl(canvas, rect, TFrameControl::PushButton,
                     {.Pushed = state.Pressed, .Flat = state.Pressed});
    const int shift = state.Pressed ? 1 : 0;
    DrawCaption(canvas, Caption(), ClientRect().Moved(shift, shift),
                TextDirection().Flags(taCenter) | DT_VCENTER | DT_SINGLELINE, state.Enabled);
    if (state.Focused)
        canvas.DrawFocusRect(ClientRect().Inflated(-4, -4));
}

// Marks with a text

void TCheckControl::Create(TComponent* owner) {
    TButtonControl::Create(owner);
    SetBounds(0, 0, 97, 17);
}

void TCheckControl::SetAlignment(TAlignment alignment) {
    Alignment_ = alignment;
    Invalidate();
}

void TCheckControl::SetWordWrap(bool wrap) {
    WordWrap_ = wrap;
    Invalidate();
}

void TCheckControl::PaintItem(TCanvas& canvas, const TButtonState& state) {
    constexpr int TextGap = 4;
    const TRect client = ClientRect();
    const TTextDirection direction = TextDirection();
    const bool markFirst = Alignment_ != taLeftJustify;
    TRect mark = client;
    TRect room = client;
    if (markFirst) {
        mark.Right = mark.Left + CheckCellSize;
        room.Left = mark.Right + TextGap;
    } else {
        mark.Left = mark.Right - CheckCellSize;
        room.Right = mark.Left - TextGap;
        room.Left += 1; // for the focus
    }
    PaintMark(canvas, direction.Placed(mark, client), state);
    if (Caption().isEmpty())
        return;

    const quint32 flags = direction.Flags() | (WordWrap_ ? quint32(DT_WORDBREAK) : quint32(DT_SINGLELINE));
    TRect text = room;
    DrawText(canvas, Caption(), text, flags | DT_CALCRECT);
    text.Right = std::min(text.Right, room.Right);
    text = direction.Placed(text.Moved(0, (room.Height() - text.Height()) / 2), client);
    DrawCaption(canvas, Caption(), text, flags, state.Enabled);
    if (state.Focused)
        canvas.DrawFocusRect(text.Inflated(1, 1).Intersected(client));
}

static TFrameState MarkState(bool checked, bool grayed, const TButtonState& state) {
    return {.Checked = checked, .Grayed = grayed, .Pushed = state.Pressed, .Inactive = !state.Enabled};
}

void TCheckBox::Create(TComponent* owner) {
    TCheckControl::Create(owner);
    SetTabStop(true);
}

void TCheckBox::SetState(TCheckBoxState state) {
    if (state == State_)
        return;
    State_ = state;
    Invalidate();
    if (!ClicksDisabled)
        Click();
}

void TCheckBox::Toggle() {
    if (State_ == cbUnchecked && AllowGrayed)
        SetState(cbGrayed);
    else
        SetChecked(State_ != cbChecked);
}

void TCheckBox::PaintMark(TCanvas& canvas, const TRect& rect, const TButtonState& state) {
    DrawFrameControl(canvas, rect, TFrameControl::CheckBox,
                     MarkState(State_ != cbUnchecked, State_ == cbGrayed, state));
}

void TRadioButton::SetChecked(bool checked) {
    if (checked == Checked_)
        return;
    Checked_ = checked;
    SetTabStop(checked);
    Invalidate();
    if (!checked)
        return;
    const DestroyGuard guard(this);
    UncheckSiblings();
    if (!guard.Fired() && !ClicksDisabled)
        Click();
}

bool TRadioButton::TakesTab() const {
    std::vector<TWinControl*> inOrder;
    if (Parent() && !TabStop())
        Parent()->GetTabOrderList(inOrder);
    const TRadioButton* first = nullptr;
    for (const TWinControl* control : inOrder) {
        const auto* radio = qobject_cast<const TRadioButton*>(control);
        if (!radio || radio->Parent() != Parent() || !radio->CanFocus())
            continue;
        if (radio->TabStop())
            return false;
        if (!first)
            first = radio;
    }
    return TabStop() || first == this;
}

void TRadioButton::UncheckSiblings() {
    for (int i = 0; Parent() && i < Parent()->ControlCount(); ++i)
        if (auto* other = qobject_cast<TRadioButton*>(Parent()->Controls(i)); other && other != this)
            other->SetChecked(false);
}

void TRadioButton::CMDialogKey(TMessage& message) {
    const bool forward = message.Key == VK_RIGHT || message.Key == VK_DOWN;
    const bool backward = message.Key == VK_LEFT || message.Key == VK_UP;
    if (!Focused() || !(forward || backward) || (message.Shift & (ssAlt | ssCtrl)))
        return TCheckControl::CMDialogKey(message);
    message.Result = 1;
    TWinControl* next = this;
    do
        next = Parent()->FindNextControl(next, forward, /*checkTabStop*/ false, /*checkParent*/ true);
    while (next && next != this && !qobject_cast<TRadioButton*>(next));
    const QPointer<TRadioButton> radio = qobject_cast<TRadioButton*>(next);
    if (!radio || radio == this)
        return;
    radio->TakeFocusToAct(TFocusReason::Key);
    if (radio)
        radio->SetChecked(true);
}

void TRadioButton::PaintMark(TCanvas& canvas, const TRect& rect, const TButtonState& state) {
    DrawFrameControl(canvas, rect, TFrameControl::Radio, MarkState(Checked_, false, state));
}
