#include "cxPopupEdit.h"

#include "ComboBoxes.h"
#include "Input.h"
#include "MessageQueue.h"

static bool DropsDownItself(const TControl* control) {
    while (control && !qobject_cast<const TComboBox*>(control) &&
           !qobject_cast<const TcxCustomDropDownEdit*>(control))
        control = control->Parent();
    return control;
}

// F4 and Alt+Up close the window. A control that the program puts here doesn't handle them, whereas the
// controls of other kinds of editors do.
void TcxPopupEditPopupWindow::KeyDown(int& key, TShiftState shift) {
    const bool closes = shift.testFlag(ssAlt) ? key == VK_UP : key == VK_F4;
    if (!closes || !qobject_cast<const TcxPopupEdit*>(&Edit()) || DropsDownItself(FindControl(GetFocus())))
        return TcxCustomEditPopupWindow::KeyDown(key, shift);
    key = 0;
    AcceptAndClose();
}

// The window may still hold the control, when a handler frees the edit while it closes.
void TcxCustomPopupEdit::Destroy() {
    ReleasePopupContent();
    TcxCustomDropDownEdit::Destroy();
}

Owned<TcxCustomEditPopupWindow> TcxCustomPopupEdit::CreatePopupWindow() {
    return NewOwned<TcxPopupEditPopupWindow>(this);
}

void TcxCustomPopupEdit::PreparePopup() {
    const TControl* control = PopupControl();
    const auto* window = qobject_cast<const TWinControl*>(control);
    if (control == this || (window && window->ContainsControl(this))) {
        static constexpr TcxResourceString text{u"Circular referencing is not allowed"};
        throw EcxEditError(ResolveResourceString(text));
    }
    TcxCustomDropDownEdit::PreparePopup();
}

TWinControl* TcxCustomPopupEdit::PopupFocusControl() {
    return qobject_cast<TWinControl*>(PopupControl());
}

// Passes Tab on, to move the focus, and in a cell Enter, too.
void TcxCustomPopupEdit::GoOnByKey(int key, TShiftState shift) {
    if (key == VK_TAB || IsInplace())
        PostMessage(InnerOrSelf()->Handle(), {.Msg = WM_KEYDOWN, .Shift = shift, .Key = key});
}

// The control in the window

void TcxCustomPopupEdit::DisplayPopup() {
    TcxCustomDropDownEdit::DisplayPopup();
    if (!Adopted_.Control)
        AdoptPopupControl();
}

void TcxCustomPopupEdit::AdoptPopupControl() {
    const QPointer<TControl> control = PopupControl();
    if (!control)
        return;
    const DestroyGuard guard(this);
    PopupWindow()->SetFont(&Parent()->CurrentFont()); // which the control may follow
    PopupWindow()->SetColor(Parent()->Color());
    FreeNotification(control);
    Adopted_ = {control, control->Parent(), control->Align(), control->BoundsRect(), control->Visible()};
    if (auto* form = qobject_cast<TForm*>(control.data())) {
        Adopted_.BorderStyle = form->BorderStyle();
        form->SetBorderStyle(Forms::bsNone);
    }
    if (!guard.Fired() && control)
        control->SetParent(PopupWindow());
    if (!guard.Fired() && control)
        control->SetAlign(alClient);
    if (!guard.Fired() && control)
        control->SetVisible(true);
}

void TcxCustomPopupEdit::ReleasePopupContent() {
    const TAdopted old = std::exchange(Adopted_, {});
    TControl* control = old.Control;
    if (!control)
        return;
    auto* form = qobject_cast<TForm*>(control);
    const auto giveBorder = [&] {
        if (form)
            form->SetBorderStyle(old.BorderStyle);
    };
    const auto showAgain = [&] {
        if (form || old.Parent) // by itself it would become a window of the desktop
            control->SetVisible(old.Visible);
    };
    WhileAlive(
        control, [&] { control->SetVisible(false); }, [&] { control->SetParent(old.Parent); },
        [&] { control->SetAlign(old.Align); }, [&] { control->SetBoundsRect(old.Bounds); }, giveBorder,
        showAgain);
}

// The window opens in the size of the control, which fills it from then on.
TSize TcxCustomPopupEdit::PopupContentSize() {
    if (!Adopted_.Control)
        return {};
    return PopupShown() ? Adopted_.Control->BoundsRect().Size() : Adopted_.Bounds.Size();
}

void TcxCustomPopupEdit::HandlePopupClosed() {
    WhileAlive(
        this, [&] { ReleasePopupContent(); }, [&] { TcxCustomDropDownEdit::HandlePopupClosed(); });
}

void TcxCustomPopupEdit::Notification(TComponent* component, TOperation operation) {
    TcxCustomDropDownEdit::Notification(component, operation);
    if (operation != TOperation::Remove || component != Adopted_.Control)
        return;
    Adopted_ = {}; // it is being freed, so there is nothing to give back
    ClosePopup(/*accept*/ false);
}
