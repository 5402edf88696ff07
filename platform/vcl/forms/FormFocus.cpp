#include "Application.h"
#include "Captions.h"
#include "Desktop.h"
#include "Input.h"
#include "Menus.h"
#include "MessageQueue.h"
#include "Screen.h"

#include <algorithm>

// Which control of a form has the focus, and who hears of it.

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

void TForm::SetFocusedControl(TWinControl* control) {
    const bool takesFocus = ApplicationActive() && IsWindowVisible(Handle()) && IsWindowEnabled(Handle());
    if (!takesFocus) { // when it becomes active
        ActiveControl_ = control == this ? nullptr : control;
        return;
    }
    const DestroyGuard guard(this);
    const int change = ++FocusChange_;
    if (!LeaveControls(control, TRefusal::Allowed))
        return;
    ActiveControl_ = control == this ? nullptr : control;
    ::SetFocus(control->Handle());
    if (!guard.Fired() && change == FocusChange_)
        EnterControls(control);
}

bool TForm::LeaveControls(const TWinControl* next, TRefusal refusal) {
    const DestroyGuard guard(this);
    const int change = FocusChange_;
    std::vector<QPointer<TWinControl>> left;
    while (!Entered_.empty() && !Entered_.back()->ContainsControl(next)) {
        left.emplace_back(Entered_.back());
        Entered_.pop_back();
        try {
            left.back()->Perform(CM_EXIT);
        } catch (...) {
            if (refusal == TRefusal::Overruled) {
                HandleCurrentException();
            } else {
                if (guard.Fired() || change != FocusChange_)
                    throw;
                if (left.back())
                    Entered_.push_back(left.back()); // this one has not been left
                left.pop_back();
                if (!left.empty() && left.front())
                    EnterControls(left.front());
                throw;
            }
        }
        if (guard.Fired() || change != FocusChange_)
            return false;
    }
    return true;
}

void TForm::EnterControls(TWinControl* control) {
    std::vector<QPointer<TWinControl>> path;
    for (TWinControl* outer = control; outer && outer != this; outer = outer->Parent())
        path.emplace_back(outer);
    const DestroyGuard guard(this);
    const int change = FocusChange_;
    for (auto i = path.rbegin(); i != path.rend(); ++i) {
        if (!*i || std::find(Entered_.begin(), Entered_.end(), *i) != Entered_.end())
            continue;
        Entered_.push_back(*i);
        (*i)->Perform(CM_ENTER);
        if (guard.Fired() || change != FocusChange_)
            return;
    }
    Perform(CM_FOCUSCHANGED, 0, ActiveControl_);
    if (!guard.Fired())
        Screen().OnActiveControlChange(&Screen());
}

TWinControl* TForm::NextOutside(const TWinControl* control) const {
    std::vector<TWinControl*> list;
    GetTabOrderList(list);
    const auto isOutside = [=](const TWinControl* other) { return !control->ContainsControl(other); };
    // A control may stand in the list by what is in it.
    const auto place = std::find_if_not(list.begin(), list.end(), isOutside);
    std::rotate(list.begin(), place, list.end());
    const auto next = std::find_if(list.begin(), list.end(), [=](const TWinControl* other) {
        return other->CanFocus() && other->TabStop() && isOutside(other);
    });
    return next == list.end() ? nullptr : *next;
}

void TForm::ControlUnavailable(TWinControl* control) {
    const auto isInside = [=](const TWinControl* other) { return other && control->ContainsControl(other); };
    const bool concerned =
        isInside(ActiveControl_) || std::any_of(Entered_.begin(), Entered_.end(), isInside);
    if (control == this || IsDestroying() || !concerned)
        return;
    const QPointer<TWinControl> next = isInside(ActiveControl_) ? NextOutside(control) : ActiveControl_;

    const DestroyGuard guard(this);
    ++FocusChange_;
    const bool hadFocus = control->ContainsControl(FindControl(::GetFocus()));
    if (!LeaveControls(next ? next.data() : this, TRefusal::Overruled))
        return;
    ActiveControl_ = next;
    if (hadFocus && !guard.Fired())
        SetFocusedControl(next ? next.data() : this);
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
    if (!guard.Fired() && Active_ && !ContainsControl(FindControl(::GetFocus())))
        FocusActiveControl();
}

void TForm::FocusActiveControl() {
    TWinControl* control = ActiveControl_;
    if (!control || !control->CanFocus())
        control = FindNextControl(ActiveControl_, true, true, false);
    SetFocusedControl(control ? control : this);
}

void TForm::WMSetFocus(TMessage&) {
    if (ActiveControl_ && ActiveControl_->CanFocus() && ActiveControl_->HandleAllocated())
        SetFocusedControl(ActiveControl_);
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
    if (key == VK_TAB) {
        SelectNext(ActiveControl_, !message.Shift.testFlag(ssShift), /*checkTabStop*/ true);
        message.Result = 1;
    } else if (key >= VK_LEFT && key <= VK_DOWN && ActiveControl_) {
        ActiveControl_->Parent()->SelectNext(ActiveControl_, key == VK_RIGHT || key == VK_DOWN,
                                             /*checkTabStop*/ false);
        message.Result = 1;
    }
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
