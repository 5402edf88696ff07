#include "Forms.h"
#include "Input.h"

#include <algorithm>

// Which controls can have the focus, and in which order Tab visits them.

bool TWinControl::CanFocus() const {
    const TForm* form = GetParentForm(this);
    for (const TWinControl* control = this; control && control != form; control = control->Parent())
        if (!control->Visible() || !control->Enabled() || control->Leaving_)
            return false;
    return form != nullptr;
}

bool TWinControl::Focused() const {
    return HandleAllocated() && ::GetFocus() == Handle_;
}

void TWinControl::SetFocus() {
    TakeFocus(TFocusReason::Program);
}

void TWinControl::TakeFocus(TFocusReason reason) {
    TForm* form = GetParentForm(this);
    if (!CanFocus() || !form->CanFocus())
        throw EInvalidOperation(QStringLiteral("Cannot focus a disabled or invisible window"));
    form->SetFocusedControl(this, reason);
}

// The control that keeps the focus may have told the user why, or has nothing to say.
void TWinControl::TakeFocusToAct(TFocusReason reason) {
    const DestroyGuard guard(this);
    TakeFocus(reason);
    if (!guard.Fired() && !Focused())
        throw EAbort();
}

void TWinControl::WMSetFocus(TMessage& message) {
    TForm* form = GetParentForm(this);
    if (form && form != this)
        form->WindowFocused(this, message.Reason);
}

void TWinControl::CMEnter(TMessage&) {
    DoEnter();
}

void TWinControl::CMExit(TMessage&) {
    DoExit();
}

void TWinControl::DoEnter() {
    OnEnter(this);
}

void TWinControl::DoExit() {
    OnExit(this);
}

// Order

int TWinControl::TabOrder() const {
    if (!Parent() || IsLoading())
        return WantedTabOrder_;
    const auto& list = Parent()->TabList_;
    return int(std::find(list.begin(), list.end(), this) - list.begin());
}

void TWinControl::SetTabOrder(int order) {
    WantedTabOrder_ = order;
    if (!Parent() || order < 0)
        return;
    auto& list = Parent()->TabList_;
    std::erase(list, this);
    list.insert(list.begin() + ptrdiff_t(std::min(size_t(order), list.size())), this);
}

// While a form is being read, a control may ask for a place among siblings that are still to come.
void TWinControl::RestoreTabOrder() {
    auto controls = TabList_;
    std::stable_sort(controls.begin(), controls.end(), [](const TWinControl* a, const TWinControl* b) {
        return a->WantedTabOrder_ < b->WantedTabOrder_;
    });
    for (TWinControl* control : controls)
        control->SetTabOrder(control->WantedTabOrder_);
}

void TWinControl::GetTabOrderList(std::vector<TWinControl*>& list) const {
    for (TWinControl* control : TabList_) {
        list.push_back(control);
        control->GetTabOrderList(list);
    }
}

TWinControl* TWinControl::FindNextControl(TWinControl* current, bool forward, bool checkTabStop,
                                          bool checkParent) const {
    std::vector<TWinControl*> list;
    GetTabOrderList(list);
    if (!forward)
        std::reverse(list.begin(), list.end());
    const auto found = std::find(list.begin(), list.end(), current);
    if (found != list.end())
        std::rotate(list.begin(), found + 1, list.end());
    const auto next = std::find_if(list.begin(), list.end(), [=, this](const TWinControl* control) {
        return control->CanFocus() && (!checkTabStop || control->TakesTab()) &&
               (!checkParent || control->Parent() == this);
    });
    return next == list.end() ? nullptr : *next;
}

void TWinControl::SelectNext(TWinControl* current, bool forward, bool checkTabStop) {
    if (TWinControl* next = FindNextControl(current, forward, checkTabStop, !checkTabStop))
        next->SetFocus();
}

TWinControl* TWinControl::FindFocusPlace(const TWinControl* left) const {
    std::vector<TWinControl*> list;
    GetTabOrderList(list);
    const auto isOutside = [=](const TWinControl* other) { return !left || !left->ContainsControl(other); };
    // The list may have only controls inside left, not left itself.
    const auto place = std::find_if_not(list.begin(), list.end(), isOutside);
    std::rotate(list.begin(), place, list.end());
    const auto next = std::find_if(list.begin(), list.end(), [=](const TWinControl* other) {
        return other->CanFocus() && other->TakesTab() && other->TakesStrayFocus() && isOutside(other);
    });
    return next == list.end() ? nullptr : *next;
}

void TWinControl::SelectFirst() {
    TWinControl* first = FindFocusPlace(nullptr);
    if (!first)
        first = FindNextControl(nullptr, true, false, false);
    if (first) // also while its form is hidden
        GetParentForm(first)->SetActiveControl(first);
}
