#include "WinControls.h"

#include "Forms.h"
#include "Guards.h"
#include "Input.h"
#include "MessageQueue.h"
#include "Pointer.h"

#include <algorithm>

TWinControl* FindControl(HWND window) {
    return dynamic_cast<TWinControl*>(WindowHandler(window));
}

TForm* GetParentForm(const TControl* control) {
    while (control && control->Parent())
        control = control->Parent();
    return qobject_cast<TForm*>(const_cast<TControl*>(control));
}

void TWinControl::BeforeDestruction() {
    TForm* form = GetParentForm(this);
    Leaving_ = true;
    if (form && !IsDestroying())
        form->ControlUnavailable(this); // while the controls in it can still get CM_EXIT
    TControl::BeforeDestruction();
}

void TWinControl::Destroy() {
    DespiteErrors([this] { ShowWindow(Handle_, TShowState::Hide); }); // all its children disappear at once
    while (ControlCount() > 0) {
        const QPointer<TControl> child = Controls(ControlCount() - 1);
        RemoveControl(child);
        if (child && !child->Parent()) // unless a handler has moved it
            Free(child);
    }
    DespiteErrors([this] { DestroyWnd(); });
    TControl::Destroy();
}

// The window

HWND TWinControl::Handle() {
    HandleNeeded();
    return Handle_;
}

void TWinControl::HandleNeeded() {
    if (HandleAllocated() || IsDestroying())
        return;
    const DestroyGuard guard(this);
    if (Parent_)
        Parent_->HandleNeeded(); // makes this one too
    if (!guard.Fired() && !HandleAllocated())
        CreateHandle();
}

void TWinControl::CreateParams(TWindowParams& params) {
    params.Parent = Parent_ ? Parent_->Handle() : NoWindow;
    params.Bounds = BoundsRect();
    params.Text = Text();
    params.Visible = WantsToShow();
    params.Enabled = Enabled();
    params.Region = Region_;
}

void TWinControl::CreateWnd() {
    TWindowParams params;
    CreateParams(params);
    CreateWindow(Handle_, params, *this);
}

void TWinControl::CreateHandle() {
    const DestroyGuard guard(this);
    ToldShowing_ = false;
    CreateWnd();
    for (size_t i = 0; !guard.Fired() && i < Windows_.size();) {
        const TWinControl* child = Windows_[i];
        Windows_[i]->HandleNeeded();
        if (!guard.Fired() && i < Windows_.size() && Windows_[i] == child) // else the next child is at i now
            ++i;
    }
    if (!guard.Fired())
        TellShowing();
}

// Tells this control and those in it whether they show, the inner ones first, where that has changed. What
// lies in a hidden control hears of it when that shows again.
void TWinControl::TellShowing() {
    for (const TWinControl* outer = Parent_; outer; outer = outer->Parent_)
        if (!outer->Visible_)
            return;
    const DestroyGuard guard(this);
    const std::vector<QPointer<TWinControl>> inner(Windows_.begin(), Windows_.end());
    for (size_t i = 0; !guard.Fired() && Visible_ && i < inner.size(); ++i)
        if (inner[i] && inner[i]->Parent_ == this)
            DespiteErrors([&] { inner[i]->TellShowing(); });
    if (!guard.Fired() && HandleAllocated() && std::exchange(ToldShowing_, Visible_) != Visible_)
        Perform(CM_SHOWINGCHANGED);
}

void TWinControl::DestroyWnd() {
    const QPointer<TWinControl> self = this;
    const HWND window = Handle_;
    InAnyCase([=] { DestroyWindow(window); },
              [&] {
                  if (!self || Handle_ != window) // WM_NCDESTROY cleared it, or a handler made another
                      return;
                  Handle_ = NoWindow;
                  for (TWinControl* child : Windows_)
                      child->DestroyWnd(); // whose window went with this one
              });
}

void TWinControl::RecreateWnd() {
    if (!HandleAllocated())
        return;
    const DestroyGuard guard(this);
    const QPointer<TWinControl> focused = FindControl(GetFocus());
    const bool hadFocus = ContainsControl(focused);
    InAnyCase(
        [&] {
            InAnyCase([this] { DestroyWnd(); },
                      [&] {
                          if (!guard.Fired())
                              HandleNeeded();
                      });
        },
        [&] {
            if (!guard.Fired() && Parent_)
                Parent_->PlaceWindow(this);
            if (hadFocus && focused)
                ::SetFocus(focused->Handle());
        });
}

bool TWinControl::Showing() const {
    return IsWindowVisible(Handle_);
}

// Children

TControl* TWinControl::Controls(int index) const {
    const size_t i = size_t(index);
    return i < Graphics_.size() ? Graphics_[i] : Windows_.at(i - Graphics_.size());
}

bool TWinControl::ContainsControl(const TControl* control) const {
    while (control && control != this)
        control = control->Parent();
    return control != nullptr;
}

namespace {

template <class T>
void EraseLast(std::vector<T*>& list, T* item) { // searched from the end, as mostly new controls go
    const auto found = std::find(list.rbegin(), list.rend(), item);
    if (found != list.rend())
        list.erase(std::next(found).base());
}

} // namespace

void TWinControl::InsertControl(TControl* control) {
    auto* window = qobject_cast<TWinControl*>(control);
    const QPointer<TWinControl> self = this;
    const QPointer<TControl> inserted = control;
    const auto isHere = [&] { return self && inserted && control->Parent_ == this; };
    control->Parent_ = this;
    if (window) {
        Windows_.push_back(window);
        TabList_.push_back(window);
    } else {
        Graphics_.push_back(control);
    }
    if (window && window->HandleAllocated()) { // it was a window of the desktop
        for (const HWND owned : OwnedWindows(window->Handle_))
            SetOwner(owned, Handle_);
        DespiteErrors([=] { window->DestroyWnd(); }); // a handler may make a new one, but inside this window
        if (!isHere())
            return;
    }
    control->RememberAnchors();
    control->FollowParent();
    if (isHere() && window && HandleAllocated())
        window->HandleNeeded();
    if (!isHere())
        return;
    control->Invalidate();
    AlignControl(control);
}

void TWinControl::RemoveControl(TControl* control) {
    const QPointer<TWinControl> self = this;
    const QPointer<TControl> removed = control;
    const auto isHere = [&] { return self && removed && control->Parent_ == this; };
    if (!IsDestroying())
        DespiteErrors([=] { TakeFromPointer(control); });
    if (!isHere())
        return;
    if (auto* window = qobject_cast<TWinControl*>(control)) {
        const bool leaving = std::exchange(window->Leaving_, true);
        if (TForm* form = GetParentForm(this))
            form->ControlUnavailable(window);
        while (isHere() && window->HandleAllocated()) // a handler may make a new one
            DespiteErrors([=] { window->DestroyWnd(); });
        if (removed)
            window->Leaving_ = leaving;
        if (!isHere())
            return;
        EraseLast(Windows_, window);
        EraseLast(TabList_, window);
    } else {
        control->SetMouseCapture(false);
        if (!isHere())
            return;
        control->Invalidate();
        EraseLast(Graphics_, control);
    }
    ForgetPointer(control);
    control->Parent_ = nullptr;
    if (!IsDestroying())
        AlignControl(control);
}

namespace {

template <class T>
void MoveWithin(std::vector<T*>& list, T* item, size_t index) {
    std::erase(list, item);
    list.insert(list.begin() + ptrdiff_t(std::min(index, list.size())), item);
}

} // namespace

void TWinControl::Restack(TControl* control, bool toFront) {
    auto* window = qobject_cast<TWinControl*>(control);
    if (!window) {
        MoveWithin(Graphics_, control, toFront ? Graphics_.size() : 0);
        control->Invalidate();
        return;
    }
    MoveWithin(Windows_, window, toFront ? Windows_.size() : 0);
    PlaceWindow(window);
}

void TWinControl::PlaceWindow(TWinControl* child) {
    if (!child->HandleAllocated())
        return;
    const auto next = std::find(Windows_.begin(), Windows_.end(), child) + 1;
    HWND inFront = HWND_TOP;
    if (next != Windows_.end() && (*next)->HandleAllocated())
        inFront = (*next)->Handle();
    SetWindowPos(child->Handle(), inFront, {}, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}

void TWinControl::GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const {
    for (int i = 0; i < ControlCount(); ++i)
        if (Controls(i)->Owner() == root)
            visit(Controls(i));
}

void TWinControl::SetChildOrder(TComponent* child, int order) {
    if (auto* window = qobject_cast<TWinControl*>(child)) {
        MoveWithin(Windows_, window, size_t(std::max(order - int(Graphics_.size()), 0)));
        PlaceWindow(window);
    } else if (auto* control = qobject_cast<TControl*>(child)) {
        MoveWithin(Graphics_, control, size_t(std::max(order, 0)));
    }
}

TControl* TWinControl::ControlAtPos(TPoint point, bool allowDisabled, bool allowWindowed) const {
    const auto isHit = [&](TControl* control) {
        if (!control->Visible() || !control->BoundsRect().Contains(point) ||
            !(allowDisabled || control->Enabled()))
            return false;
        return control->Perform({.Msg = CM_HITTEST, .Point = point - control->BoundsRect().TopLeft()}) != 0;
    };
    if (allowWindowed)
        for (auto i = Windows_.rbegin(); i != Windows_.rend(); ++i)
            if (isHit(*i))
                return *i;
    const auto found = std::find_if(Graphics_.rbegin(), Graphics_.rend(), isHit);
    return found == Graphics_.rend() ? nullptr : *found;
}

TControl* FindDragTarget(TPoint screenPoint, bool allowDisabled) {
    TWinControl* window = FindControl(WindowFromPoint(screenPoint));
    if (!window)
        return nullptr;
    TControl* control = window->ControlAtPos(window->ScreenToClient(screenPoint), allowDisabled);
    return control ? control : window;
}

// Notices

void TWinControl::Broadcast(TMessage& message) {
    const DestroyGuard guard(this);
    for (int i = 0; !guard.Fired() && i < ControlCount() && message.Result == 0; ++i)
        Controls(i)->WndProc(message);
}

void TWinControl::NotifyControls(int msg) {
    std::vector<QPointer<TControl>> children; // a handler may take some away, and the others still hear of it
    for (int i = 0; i < ControlCount(); ++i)
        children.emplace_back(Controls(i));
    for (const auto& child : children)
        if (child && child->Parent_ == this)
            child->Perform(msg);
}

void TWinControl::CMColorChanged(TMessage& message) {
    TControl::CMColorChanged(message);
    NotifyControls(CM_PARENTCOLORCHANGED);
}

void TWinControl::CMFontChanged(TMessage& message) {
    TControl::CMFontChanged(message);
    NotifyControls(CM_PARENTFONTCHANGED);
}

void TWinControl::CMBiDiModeChanged(TMessage& message) {
    TControl::CMBiDiModeChanged(message);
    NotifyControls(CM_PARENTBIDIMODECHANGED);
}

void TWinControl::CMShowHintChanged(TMessage& message) {
    TControl::CMShowHintChanged(message);
    NotifyControls(CM_PARENTSHOWHINTCHANGED);
}

void TWinControl::SetCtl3D(bool ctl3D) {
    ParentCtl3D_ = false;
    if (std::exchange(Ctl3D_, ctl3D) != ctl3D)
        Perform(CM_CTL3DCHANGED);
}

void TWinControl::SetParentCtl3D(bool parentCtl3D) {
    if (std::exchange(ParentCtl3D_, parentCtl3D) != parentCtl3D && parentCtl3D)
        Perform(CM_PARENTCTL3DCHANGED);
}

void TWinControl::CMParentCtl3DChanged(TMessage&) {
    if (!ParentCtl3D_ || !Parent() || Parent()->Ctl3D() == Ctl3D_)
        return;
    Ctl3D_ = Parent()->Ctl3D();
    Perform(CM_CTL3DCHANGED);
}

void TWinControl::CMCtl3DChanged(TMessage&) {
    Invalidate();
    NotifyControls(CM_PARENTCTL3DCHANGED);
}

bool TWinControl::StoresProperty(const QByteArray& name) const {
    return name == "Ctl3D" ? !ParentCtl3D_ : TControl::StoresProperty(name);
}

void TWinControl::CMEnabledChanged(TMessage& message) {
    const DestroyGuard guard(this);
    if (TForm* form = GetParentForm(this); form && !Enabled())
        form->ControlUnavailable(this);
    if (guard.Fired())
        return;
    EnableWindow(Handle_, Enabled());
    if (!guard.Fired())
        TControl::CMEnabledChanged(message);
}

void TWinControl::CMVisibleChanged(TMessage&) {
    const DestroyGuard guard(this);
    if (!Visible_)
        HideHintOf(this);
    if (TForm* form = GetParentForm(this); form && !Visible_)
        form->ControlUnavailable(this);
    if (guard.Fired())
        return;
    if (WantsToShow() && !Parent())
        HandleNeeded();
    if (guard.Fired() || !HandleAllocated())
        return;
    ShowWindow(Handle_, WantsToShow() ? TShowState::Show : TShowState::Hide);
    if (!guard.Fired())
        TellShowing();
}

void TWinControl::ShowControl(TControl*) {
    if (Parent_)
        Parent_->ShowControl(this);
}
