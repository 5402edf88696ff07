#include "Application.h"
#include "Captions.h"
#include "Desktop.h"
#include "Input.h"
#include "Menus.h"
#include "MessageQueue.h"
#include "Screen.h"

#include <QScopeGuard>

#include <algorithm>

// Which control of a form has the focus, and which controls are told of it.

bool TForm::CanFocus() const {
    return Parent() ? TCustomControl::CanFocus() : Visible() && Enabled();
}

void TForm::SetFocus() {
    if (Parent() || !CanFocus())
        return TCustomControl::SetFocus(); // which raises when it cannot
    SetActiveWindow(Handle());
}

void TForm::SetActiveControl(TWinControl* control) {
    if (control == ActiveControl_)
        return;
    if (control && (GetParentForm(control) != this || !(IsLoading() || control->CanFocus())))
        throw EInvalidOperation(QStringLiteral("Cannot focus a disabled or invisible window"));
    if (Active_)
        SetFocusedControl(control ? control : this);
    else
        ActiveControl_ = control;
}

// How the focus moves. ActiveControl_ says first where it shall go; then one step follows the other, each
// chosen by what is left to do, until the entered controls and the window with the focus agree with it. So a
// handler may change anything meanwhile: the next step starts from what is there then.

void TForm::SetFocusedControl(TWinControl* control, TFocusReason reason) {
    ++FocusRequests_;
    ChangeActiveControl(control == this ? nullptr : control);
    if (const std::exception_ptr error = MoveFocus(reason))
        std::rethrow_exception(error);
}

void TForm::ChangeActiveControl(TWinControl* control) {
    if (std::exchange(ActiveControl_, control) != control)
        FocusAnnounced_ = false;
}

bool TForm::TakesFocus() const {
    return !IsDestroying() && !Parent() && ApplicationActive() && IsWindowVisible(Handle_) &&
           IsWindowEnabled(Handle_);
}

// Returns the first error of a handler; the remaining steps are done all the same.
std::exception_ptr TForm::MoveFocus(TFocusReason reason) {
    const DestroyGuard guard(this);
    const TFocusMove outer = std::exchange(FocusMove_, {.Running = true, .Message = MessagesInWork()});
    const auto end = qScopeGuard([&] {
        if (!guard.Fired())
            FocusMove_ = outer;
    });

    HandleNeeded();
    std::exception_ptr error;
    bool wasActive = false;
    for (bool goesOn = true; goesOn && !guard.Fired() && TakesFocus();) {
        const bool isActive = GetActiveWindow() == Handle_;
        if (wasActive && !isActive)
            break; // a handler has opened another window; the rest follows when this one is active again
        wasActive = isActive;
        try {
            goesOn = TakeFocusStep(reason);
        } catch (const std::exception&) {
            if (error)
                HandleCurrentException();
            else
                error = std::current_exception();
        }
    }
    return error;
}

bool TForm::TakeFocusStep(TFocusReason reason) {
    FocusMove_.Passing = false; // still set if a handler has raised in FocusWindowOf
    TWinControl* target = ActiveControl_ ? ActiveControl_ : this;
    if (!Entered_.empty() && !Entered_.back()->ContainsControl(target)) {
        LeaveInnermost();
        return true;
    }
    if (::GetFocus() != target->Handle())
        return FocusWindowOf(target, reason);
    FocusHolder_ = ActiveControl_;

    if (target != Innermost()) {
        while (target->Parent() != Innermost())
            target = target->Parent();
        Entered_.push_back(target);
        target->Perform({.Msg = CM_ENTER, .Reason = reason});
        return true;
    }
    if (std::exchange(FocusAnnounced_, true))
        return false;
    const DestroyGuard guard(this);
    Perform(CM_FOCUSCHANGED, 0, ActiveControl_);
    if (!guard.Fired())
        Screen().OnActiveControlChange(&Screen());
    return true;
}

// A control that raises in CM_EXIT keeps the focus, if it still can and no handler has moved the focus.
void TForm::LeaveInnermost() {
    if (FinishComposing())
        return; // its handlers may have changed Entered_
    const QPointer<TWinControl> left = Entered_.back();
    const int request = FocusRequests_;
    const DestroyGuard guard(this);
    Entered_.pop_back();
    try {
        left->Perform(CM_EXIT);
    } catch (...) {
        if (!guard.Fired() && request == FocusRequests_ && left && left->ContainsControl(FocusHolder_) &&
            CanHoldFocus(FocusHolder_)) {
            if (left->Parent() == Innermost())
                Entered_.push_back(left);
            ChangeActiveControl(FocusHolder_);
        }
        throw;
    }
}

// False: the window can't have the focus now, as while it is being recreated.
bool TForm::FocusWindowOf(TWinControl* target, TFocusReason reason) {
    const DestroyGuard guard(this);
    const HWND window = target->Handle();
    const int request = FocusRequests_;
    FocusMove_.Passing = true;
    ::SetFocus(window, reason);
    return !guard.Fired() && (::GetFocus() == window || request != FocusRequests_ || !IsWindow(window));
}

bool TForm::CanHoldFocus(const TWinControl* control) const {
    return control && control != this && GetParentForm(control) == this && control->CanFocus();
}

// A control's window has got the focus, perhaps without TWinControl::SetFocus.
void TForm::WindowFocused(TWinControl* control, TFocusReason reason) {
    if (control != ActiveControl_ && !FocusMove_.GivingBack)
        SetFocusedControl(control, reason);
}

void TForm::LeaveControls(const TWinControl* outer) {
    const DestroyGuard guard(this);
    const QPointer<const TWinControl> leaving = outer;
    while (!guard.Fired() && !Entered_.empty() &&
           (!outer || (leaving && leaving->ContainsControl(Entered_.back())))) {
        bool hasComposed = false;
        DespiteErrors([&] { hasComposed = FinishComposing(); });
        if (guard.Fired() || hasComposed)
            continue; // its handlers may have changed Entered_
        const TWinControl* left = Entered_.back();
        DespiteErrors([this] { LeaveInnermost(); });
        if (!guard.Fired() && !Entered_.empty() && Entered_.back() == left)
            Entered_.pop_back(); // it has refused, but must lose the focus
    }
}

static void Report(const std::exception_ptr& error) {
    if (error)
        DespiteErrors([&] { std::rethrow_exception(error); });
}

void TForm::ControlUnavailable(TWinControl* control) {
    if (control == this || IsDestroying())
        return;
    const QPointer<TWinControl> leaving = control;
    const auto isInside = [&](const TWinControl* other) {
        return other && leaving && leaving->ContainsControl(other);
    };
    const bool hadFocus = isInside(FindControl(::GetFocus()));
    if (!hadFocus && !isInside(ActiveControl_) && (Entered_.empty() || !isInside(Entered_.back())))
        return;
    const DestroyGuard guard(this);
    if (isInside(ActiveControl_))
        ChangeActiveControl(FindFocusPlace(control));
    LeaveControls(control);
    if (guard.Fired() || GetActiveWindow() != Handle_)
        return;
    if (!MovingFocus())
        Report(MoveFocus(TFocusReason::Program));
    else if (isInside(FindControl(::GetFocus())))
        ::SetFocus(Handle_); // until the current move of the focus goes on
}

// Whether this is called by one of the handlers of a move, which will go on when it returns.
bool TForm::MovingFocus() const {
    return FocusMove_.Running && FocusMove_.Message == MessagesInWork();
}

// Activation

void TForm::WMActivate(TMessage& message) {
    Active_ = message.Flag;
    Application().Hints().Cancel();
    if (IsDestroying())
        return;
    if (!message.Flag) {
        Deactivate();
        return;
    }
    const DestroyGuard guard(this);
    Screen().FormActivated(this);
    if (!guard.Fired())
        Activate();
    if (guard.Fired() || !Active_ || FocusMove_.Passing || ContainsControl(FindControl(::GetFocus())))
        return;
    FocusAnnounced_ = false;
    if (!FocusMove_.Running || !CanHoldFocus(FocusHolder_))
        return FocusActiveControl();
    // A handler of the move under way has shown another window. The move goes on when it returns.
    FocusMove_.GivingBack = true;
    ::SetFocus(FocusHolder_->Handle());
    if (!guard.Fired())
        FocusMove_.GivingBack = false;
}

void TForm::FocusActiveControl() {
    TWinControl* control = ActiveControl_;
    if (!control || !control->CanFocus())
        control = FindFocusPlace(control);
    SetFocusedControl(control ? control : this);
}

void TForm::WMSetFocus(TMessage& message) {
    if (Parent())
        return TCustomControl::WMSetFocus(message);
    if (FocusMove_.Passing || MovingFocus())
        return;
    if (ActiveControl_ && ActiveControl_->CanFocus() && ActiveControl_->HandleAllocated())
        SetFocusedControl(ActiveControl_, message.Reason);
}

void TForm::Activate() {
    OnActivate(this);
}

void TForm::Deactivate() {
    OnDeactivate(this);
}

void TForm::CMDialogKey(TMessage& message) {
    TCustomControl::CMDialogKey(message); // the controls are asked first
    if (message.Result != 0 || (message.Shift & (ssAlt | ssCtrl)))
        return;
    const int key = message.Key;
    TWinControl* next = nullptr;
    if (key == VK_TAB)
        next = FindNextControl(ActiveControl_, !message.Shift.testFlag(ssShift), /*checkTabStop*/ true,
                               /*checkParent*/ false);
    else if (key >= VK_LEFT && key <= VK_DOWN && ActiveControl_)
        next = ActiveControl_->Parent()->FindNextControl(ActiveControl_, key == VK_RIGHT || key == VK_DOWN,
                                                         /*checkTabStop*/ false, /*checkParent*/ true);
    else
        return;
    message.Result = 1;
    if (next)
        next->TakeFocus(TFocusReason::Key);
}

void TForm::CMDialogChar(TMessage& message) {
    TCustomControl::CMDialogChar(message);
    if (message.Result != 0 || !message.Shift.testFlag(ssAlt) || !Menu())
        return;
    const std::vector<TMenuEntry> bar = Menu()->Entries();
    const auto found = std::find_if(bar.begin(), bar.end(), [&](const TMenuEntry& item) {
        return item.Visible && item.Enabled && IsAccelerator(message.Char, item.Caption);
    });
    if (found == bar.end())
        return;
    message.Result = 1;
    Desktop().OpenMenu(Handle(), found->Id);
}
