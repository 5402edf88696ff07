#include "Application.h"
#include "Asking.h"
#include "FormNotices.h"
#include "Input.h"
#include "Menus.h"

// Which handler gets a window's message, and the way of a key through the form.

void TWinControl::WndProc(TMessage& message) {
    const TAsking working(Whole());
    const HWND window = Handle_; // a handler may free this control
    if (RouteMouse(message)) {
        if (message.Msg == WM_RBUTTONUP)
            DefaultWindowProc(window, message); // asks for the context menu
        return;
    }
    switch (message.Msg) {
    case WM_PAINT:
        return WMPaint(message);
    case WM_ERASEBKGND:
        return WMEraseBkgnd(message);
    case WM_SETFOCUS:
        return WMSetFocus(message);
    case WM_KILLFOCUS:
        return WMKillFocus(message);
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
        return WMKeyDown(message);
    case WM_KEYUP:
    case WM_SYSKEYUP:
        return WMKeyUp(message);
    case WM_CHAR:
        return WMChar(message);
    case WM_SYSCHAR: // keys with Alt press buttons, and type nothing where there is none
        return;
    case WM_GETDLGCODE:
        return WMGetDlgCode(message);
    case WM_IME_COMPOSITION:
        return WMImeComposition(message);
    case WM_IME_REQUEST:
        return WMImeRequest(message);
    case WM_IME_SELECT:
        return WMImeSelect(message);
    case WM_SETCURSOR:
        return WMSetCursor(message);
    case WM_SIZE:
        return WMSize(message);
    case WM_WINDOWPOSCHANGING:
        return WMWindowPosChanging(message);
    case WM_WINDOWPOSCHANGED:
        return WMWindowPosChanged(message);
    case WM_MOUSEWHEEL:
        return WMMouseWheel(message);
    case WM_NCCALCSIZE:
        return WMNCCalcSize(message);
    case WM_NCPAINT:
        return WMNCPaint(message);
    case WM_HSCROLL:
        return WMHScroll(message);
    case WM_VSCROLL:
        return WMVScroll(message);
    case CM_CTL3DCHANGED:
        return CMCtl3DChanged(message);
    case CM_PARENTCTL3DCHANGED:
        return CMParentCtl3DChanged(message);
    case CM_DIALOGKEY:
        return CMDialogKey(message);
    case CM_SHOWINGCHANGED:
        return CMShowingChanged(message);
    case CM_FOCUSCHANGED:
        return CMFocusChanged(message);
    case CM_FORMCLOSING:
        return Broadcast(message);
    case CM_ENTER:
        return CMEnter(message);
    case CM_EXIT:
        return CMExit(message);
    case CN_KEYDOWN:
    case CN_SYSKEYDOWN:
        return CNKeyDown(message);
    case CN_CHAR:
    case CN_SYSCHAR:
        return CNChar(message);
    case WM_SYSCOLORCHANGE:
        return WMSysColorChange(message);
    case WM_SETTINGCHANGE:
        return WMSettingChange(message);
    case WM_NCDESTROY:
        Region_ = WindowRegion(Handle_);
        Handle_ = NoWindow;
        return;
    case WM_SETREDRAW:
    case WM_NCLBUTTONDOWN: // on a scroll bar
        return DefaultWindowProc(window, message);
    default:
        TControl::WndProc(message);
        if (message.Msg == WM_RBUTTONUP)
            DefaultWindowProc(window, message);
    }
}

void TWinControl::WMContextMenu(TMessage& message) {
    const DestroyGuard guard(this);
    const bool fromKeyboard = message.Point == TPoint{-1, -1};
    if (TControl* inner = fromKeyboard ? nullptr : ControlAtPos(ScreenToClient(message.Point), false))
        inner->Perform(message);
    if (!guard.Fired() && message.Result == 0)
        TControl::WMContextMenu(message);
    if (!guard.Fired() && message.Result == 0)
        DefaultWindowProc(Handle_, message); // asks the parent
}

// Keys, before the window gets them

namespace {

// A text that names no keys can't be pressed.
bool HasKeys(const TCustomAction& action, TShortCut keys) {
    try {
        return !action.ShortCut().isEmpty() && TextToShortCut(action.ShortCut()) == keys;
    } catch (const EConvertError&) {
        return false;
    }
}

// Carries out the action of the form's lists that has these keys.
bool ExecuteShortCut(const TComponent& form, const TMessage& message) {
    const TShortCut keys{message.Key, message.Shift & (ssShift | ssAlt | ssCtrl)};
    for (const TComponent* component : form.Components())
        if (const auto* list = qobject_cast<const TActionList*>(component))
            for (TCustomAction* action : list->Actions())
                if (HasKeys(*action, keys))
                    return action->Execute();
    return false;
}

} // namespace

bool TWinControl::HandleShortCut(const TMessage& message) {
    for (TControl* control = this; control; control = control->Parent())
        if (control->PopupMenu() && control->PopupMenu()->IsShortCut(message.Key, message.Shift))
            return true;
    TForm* form = GetParentForm(this);
    if (form && form->Menu() && form->Menu()->IsShortCut(message.Key, message.Shift))
        return true;
    for (const TControl* control = this; control; control = control->Parent()) // also of a docked form
        if (qobject_cast<const TForm*>(control) && ExecuteShortCut(*control, message))
            return true;
    return false;
}

namespace {

// Keys that move the focus or press a button unless the control answers one of these codes.
int CodesThatKeep(int key) {
    switch (key) {
    case VK_TAB:
        return DLGC_WANTTAB | DLGC_WANTALLKEYS;
    case VK_LEFT:
    case VK_RIGHT:
    case VK_UP:
    case VK_DOWN:
        return DLGC_WANTARROWS | DLGC_WANTALLKEYS;
    case VK_RETURN:
    case VK_ESCAPE:
        return DLGC_WANTALLKEYS;
    default:
        return 0;
    }
}

} // namespace

void TWinControl::CNKeyDown(TMessage& message) {
    Application().Hints().Cancel();
    const DestroyGuard guard(this);
    message.Result = HandleShortCut(message);
    if (message.Result != 0 || guard.Fired() || message.Msg != CN_KEYDOWN)
        return;
    const int codes = CodesThatKeep(message.Key);
    if (codes == 0)
        return;
    TMessage wanted = message;
    wanted.Msg = WM_GETDLGCODE;
    wanted.Result = 0;
    if ((Perform(wanted) & codes) != 0 || guard.Fired())
        return;
    if (TForm* form = GetParentForm(this)) {
        TMessage question = message;
        question.Msg = CM_DIALOGKEY;
        message.Result = form->Perform(question);
    }
}

void TWinControl::CNChar(TMessage& message) {
    if (message.Msg == CN_CHAR && (Perform(WM_GETDLGCODE) & DLGC_WANTCHARS) != 0)
        return;
    if (TForm* form = GetParentForm(this)) {
        TMessage question = message;
        question.Msg = CM_DIALOGCHAR;
        message.Result = form->Perform(question);
    }
}

void TWinControl::CMDialogKey(TMessage& message) {
    Broadcast(message);
}

void TWinControl::CMDialogChar(TMessage& message) {
    Broadcast(message);
}

void TWinControl::CMFocusChanged(TMessage& message) {
    Broadcast(message);
}

// Keys

namespace {

TForm* Previewer(TWinControl* control) {
    TForm* form = GetParentForm(control);
    return form && form != control && form->KeyPreview ? form : nullptr;
}

} // namespace

void TWinControl::WMKeyDown(TMessage& message) {
    const DestroyGuard guard(this);
    if (TWinControl* form = Previewer(this))
        form->KeyDown(message.Key, message.Shift);
    if (message.Key != 0 && !guard.Fired())
        KeyDown(message.Key, message.Shift);
    if (message.Key == 0 || guard.Fired())
        return;
    if (message.Key == VK_F1)
        Application().HelpFor(this);
    else
        DefaultWindowProc(Handle_, message);
}

void TWinControl::WMKeyUp(TMessage& message) {
    const DestroyGuard guard(this);
    if (TWinControl* form = Previewer(this))
        form->KeyUp(message.Key, message.Shift);
    if (message.Key != 0 && !guard.Fired())
        KeyUp(message.Key, message.Shift);
    if (message.Key != 0 && !guard.Fired())
        DefaultWindowProc(Handle_, message);
}

void TWinControl::WMChar(TMessage& message) {
    const DestroyGuard guard(this);
    if (TWinControl* form = Previewer(this))
        form->KeyPress(message.Char);
    if (!message.Char.isNull() && !guard.Fired())
        KeyPress(message.Char);
}

void TWinControl::KeyDown(int& key, TShiftState shift) {
    OnKeyDown(this, key, shift);
}

void TWinControl::KeyUp(int& key, TShiftState shift) {
    OnKeyUp(this, key, shift);
}

void TWinControl::KeyPress(QChar& key) {
    OnKeyPress(this, key);
}
