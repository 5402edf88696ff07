#pragma once

#include "Menus.h"
#include "cxControlRoutines.h"
#include "cxControls.h"
#include "cxLookAndFeelPainters.h"

// One of the platform's buttons with a look-and-feel. It knows when the mouse is over it, and its context
// menu may be of any kind.
template <class TBase>
class TcxDrawnButton : public TBase, public IcxMouseTrackingCaller {
public:
    void Create(TComponent* owner) override {
        LookAndFeel_ = NewOwned<TcxLookAndFeel>(this);
        TBase::Create(owner);
        LookAndFeel_->OnChanged = [this](TcxLookAndFeel*, TcxLookAndFeelValues) { this->Invalidate(); };
    }

    TcxLookAndFeel* LookAndFeel() const { return LookAndFeel_.get(); }
    void SetLookAndFeel(const TcxLookAndFeel* lookAndFeel) { LookAndFeel_->Assign(lookAndFeel); }

    TPopupMenu* PopupMenu() const override { return qobject_cast<TPopupMenu*>(ContextMenu_.data()); }
    TComponent* ContextMenu() const { return ContextMenu_; }
    void SetContextMenu(TComponent* menu) { // a TPopupMenu or an IcxPopupCapableMenu
        const bool fits = qobject_cast<TPopupMenu*>(menu) || dynamic_cast<IcxPopupCapableMenu*>(menu);
        ContextMenu_ = fits ? menu : nullptr;
    }

    void MouseLeft() override {
        StopMouseLeaveWatch(this);
        SetMouseInside(false);
    }

protected:
    void Destroy() override {
        StopMouseLeaveWatch(this);
        TBase::Destroy();
        LookAndFeel_.reset();
    }

    bool MouseInside() const { return MouseInside_; }

    void CMMouseEnter(TMessage& message) override {
        SetMouseInside(true);
        StartMouseLeaveWatch(this, this->ClientRect(), this);
        TBase::CMMouseEnter(message);
    }
    void CMMouseLeave(TMessage& message) override {
        MouseLeft();
        TBase::CMMouseLeave(message);
    }
    void WMEraseBkgnd(TMessage& message) override { message.Result = 1; } // it paints all of itself
    void DoContextPopup(TPoint point, bool& handled) override {
        const DestroyGuard guard(this);
        TBase::DoContextPopup(point, handled);
        if (handled || guard.Fired())
            return;
        const TPoint place = this->ClientToScreen(point == TPoint{-1, -1} ? TPoint() : point);
        handled = ShowPopupMenuFor(this, ContextMenu(), place.X, place.Y);
    }

private:
    void SetMouseInside(bool inside) {
        if (std::exchange(MouseInside_, inside) != inside)
            this->Invalidate();
    }

    Owned<TcxLookAndFeel> LookAndFeel_;
    QPointer<TComponent> ContextMenu_;
    bool MouseInside_ = false;
};
