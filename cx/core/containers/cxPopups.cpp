#include "cxPopups.h"

#include "Clock.h"
#include "Hooks.h"
#include "Input.h"
#include "MessageQueue.h"
#include "Screen.h"
#include "cxControlRoutines.h"
#include "cxDropDownWindow.h"

#include <QScopeGuard>

#include <algorithm>

TcxPopups::TcxPopups() {
    Hooks_ = {SetHook(THookPoint::BeforeWindow,
                      [this](HWND window, TMessage& message) {
                          if (!Shown_.empty())
                              SeeMessage(window, message);
                          return false;
                      }),
              SetHook(THookPoint::FromQueue,
                      [this](HWND, TMessage& message) {
                          return message.Msg == WM_SYSKEYDOWN && !Shown_.empty() && SeeKey(message);
                      }),
              SetHook(THookPoint::BeforeMouse, [this](HWND window, TMessage& message) {
                  return (!Shown_.empty() || LeftForOwner_.Popup) && SeePress(window, message);
              })};
}

TcxPopups::~TcxPopups() {
    for (const int hook : Hooks_)
        RemoveHook(hook);
}

bool TcxPopups::Contains(const TcxCustomPopupWindow* popup) const {
    return std::find(Shown_.begin(), Shown_.end(), popup) != Shown_.end();
}

void TcxPopups::ForEach(const std::function<void(TcxCustomPopupWindow&)>& visit) {
    const std::vector<TcxCustomPopupWindow*> popups(Shown_.rbegin(), Shown_.rend());
    for (TcxCustomPopupWindow* popup : popups)
        if (Contains(popup) && !popup->IsDestroying())
            visit(*popup);
}

void TcxPopups::CloseWhere(const std::function<bool(TcxCustomPopupWindow&)>& condition) {
    ForEach([&](TcxCustomPopupWindow& popup) {
        if (condition(popup))
            popup.ClosePopupWindow();
    });
}

void TcxPopups::CloseFrom(size_t first) {
    const std::vector<TcxCustomPopupWindow*> later(Shown_.begin() + ptrdiff_t(first), Shown_.end());
    CloseWhere([&](TcxCustomPopupWindow& popup) {
        return std::find(later.begin(), later.end(), &popup) != later.end();
    });
}

// Popups that are disabled by a dialog stay open: one of them has opened it.
void TcxPopups::CloseLeft(TcxCustomPopupWindow& left) {
    const HWND active = GetActiveWindow();
    if (active == NoWindow) // the user has gone to another program, and will come back to it
        return;
    const DestroyGuard guard(&left);
    bool found = false;
    CloseWhere([&](TcxCustomPopupWindow& popup) {
        found = found || IsControlWindow(&popup, active);
        return !found && popup.HandleAllocated() && IsWindowEnabled(popup.Handle());
    });
    if (found || guard.Fired())
        return;
    if (IsControlWindow(left.OwnerForm(), active))
        LeftForOwner_ = {&left, Clock().Milliseconds()};
    left.ClosePopupWindow();
}

// What happens to the owners

void TcxPopups::SeeMessage(HWND window, const TMessage& message) {
    switch (message.Msg) {
    case WM_DESTROY:
        return CloseWhere([=](TcxCustomPopupWindow& popup) { return IsControlWindow(&popup, window); });
    case WM_CLOSE:
    case WM_MOVE:
        return CloseWhere(
            [=](TcxCustomPopupWindow& popup) { return IsControlWindow(popup.OwnerForm(), window); });
    case WM_SHOWWINDOW:
        return message.Flag ? void() : OwnerHidden(window);
    case WM_ACTIVATEAPP:
        return message.Flag ? void() : ProgramLeft();
    case WM_ACTIVATE:
        return message.Flag && message.Other == NoWindow ? ProgramEntered() : void();
    case WM_NCACTIVATE:
        return message.Flag ? void() : FormLeft(window, message.Other);
    }
}

// Hidden: the owner, or something that it lies in.
void TcxPopups::OwnerHidden(HWND window) {
    TWinControl* hidden = FindControl(window);
    const auto first = std::find_if(Shown_.begin(), Shown_.end(), [=](const TcxCustomPopupWindow* popup) {
        return hidden && popup->OwnerControl() && hidden->ContainsControl(popup->OwnerControl());
    });
    CloseFrom(size_t(first - Shown_.begin()));
}

// The owner is told, too: it may have counted as focused while its popup was open.
static void CloseBehind(TcxCustomPopupWindow& popup) {
    const QPointer<TcxControl> owner = qobject_cast<TcxControl*>(popup.OwnerControl());
    popup.ClosePopupWindow();
    if (owner && !owner->IsBeingDestroyed())
        owner->FocusSwitched();
}

void TcxPopups::ProgramLeft() {
    ForEach([](TcxCustomPopupWindow& popup) {
        if (TForm* form = popup.OwnerForm(); form && form->HandleAllocated())
            PostMessage(form->Handle(), WM_NCACTIVATE);
        if (!popup.TakesFocus() || Screen().ActiveForm() != &popup)
            CloseBehind(popup);
    });
}

// Perhaps by another window than the popup that was active when the user left.
void TcxPopups::ProgramEntered() {
    ForEach([this](TcxCustomPopupWindow& popup) {
        if (popup.TakesFocus())
            CloseLeft(popup);
    });
}

// Going to another form closes the popups that don't take the focus. A dialog, which disables this form,
// leaves them open. While the form has popups it goes on looking active.
void TcxPopups::FormLeft(HWND window, HWND next) {
    const QPointer<TForm> form = qobject_cast<TForm*>(FindControl(window));
    const auto* nextForm = qobject_cast<TForm*>(FindControl(next));
    if (nextForm && !qobject_cast<const TcxPopupWindow*>(nextForm) && IsWindowEnabled(window))
        ForEach([&](TcxCustomPopupWindow& popup) {
            if (!popup.TakesFocus() && form && popup.OwnerForm() == form)
                CloseBehind(popup);
        });
    const bool hasPopup = std::any_of(Shown_.begin(), Shown_.end(), [=](const TcxCustomPopupWindow* popup) {
        return form && popup->OwnerForm() == form;
    });
    if (form && ApplicationActive() && (ClosingForPress_ || hasPopup))
        form->SkipNextNCActivate = true;
}

// Presses and keys

namespace {

// Some desktops activate the form that is pressed before they tell of the press.
constexpr qint64 ActivationTime = 100;

// Whether the window lies in the form. If that is a popup, popups that were opened from it count, too.
bool LiesIn(const TForm* form, HWND window) {
    const TForm* place = GetParentForm(FindControl(window));
    if (qobject_cast<const TcxCustomPopupWindow*>(form))
        while (place && place != form) {
            const auto* popup = qobject_cast<const TcxCustomPopupWindow*>(place);
            place = popup ? popup->OwnerForm() : nullptr;
        }
    return place && place == form;
}

bool IsOnOwner(const TcxCustomPopupWindow& popup, HWND window, TPoint screen) {
    const auto* owner = qobject_cast<const TWinControl*>(popup.OwnerControl());
    return (!owner || owner->ContainsControl(FindControl(window))) &&
           popup.OwnerScreenBounds().Contains(screen);
}

} // namespace

bool TcxPopups::SeePress(HWND window, const TMessage& message) {
    const bool onFrame = message.Msg == WM_NCLBUTTONDOWN;
    if (!onFrame && message.Msg != WM_LBUTTONDOWN && message.Msg != WM_LBUTTONDBLCLK)
        return false;
    const TPoint screen = onFrame ? message.Point : ClientToScreen(window, message.Point);
    TcxCustomPopupWindow* left = std::exchange(LeftForOwner_.Popup, nullptr);
    if (left && Clock().Milliseconds() - LeftForOwner_.Time < ActivationTime && !onFrame &&
        IsOnOwner(*left, window, screen))
        left->ClosedByClick = true;
    bool discard = false;
    ForEach([&](TcxCustomPopupWindow& popup) {
        const bool closesItself = popup.TakesFocus() && !IsControlWindow(&popup, GetActiveWindow());
        if (!closesItself && !LiesIn(&popup, window) && LiesIn(popup.OwnerForm(), window))
            discard |= CloseForPress(popup, !onFrame && IsOnOwner(popup, window, screen));
    });
    return discard;
}

// True when the owner was pressed and has been freed or hidden by the closing.
bool TcxPopups::CloseForPress(TcxCustomPopupWindow& popup, bool onOwner) {
    const QPointer<TControl> owner = popup.OwnerControl();
    const DestroyGuard guard(&popup);
    const bool outer = std::exchange(ClosingForPress_, true);
    popup.ClosingByRequest_ = true;
    popup.ClosedByClick = onOwner;
    const auto done = qScopeGuard([&] {
        ClosingForPress_ = outer;
        if (!guard.Fired())
            popup.ClosingByRequest_ = false;
    });
    popup.ClosePopupWindow();
    return onOwner && (!owner || owner->IsDestroying() || !owner->Visible());
}

bool TcxPopups::SeeKey(const TMessage& message) {
    const int key = message.Key;
    TcxCustomPopupWindow& newest = *Shown_.back();
    if (newest.TakesFocus() && newest.RunsModalLoop)
        return key == VK_RETURN || key == VK_MENU || key == VK_SPACE; // they are for menus
    if (newest.AcceptsKey(key))
        return false;
    TForm* form = newest.OwnerForm();
    if (form && !message.Text.isEmpty() && message.Text[0] > ' ') // Alt and a letter may press its button
        PostMessage(form->Handle(),
                    {.Msg = WM_SYSCHAR, .Shift = message.Shift, .Key = key, .Char = message.Text[0]});
    return true;
}
