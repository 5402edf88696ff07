#include "Forms.h"
#include "Input.h"

// Controls that are taken from one site to another.

void TDockDragObject::Create(TControl* control) {
    TDragObject::Create();
    Control_ = control;
    Start_ = GetCursorPos();
}

TDockDragObject* TDockDragObject::Start(TControl& control) {
    TDockDragObject* object = nullptr;
    const DestroyGuard guard(&control);
    control.OnStartDock(&control, object);
    if (!guard.Fired())
        return object ? object : New<TDockDragObject>(&control);
    Free(object);
    return nullptr;
}

TControl* TDockDragObject::Control() const {
    return Control_;
}

// The innermost site under the pointer that takes the control.
TControl* TDockDragObject::FindTarget(TPoint screen) {
    const DestroyGuard guard(this);
    QPointer<TControl> control = TDragObject::FindTarget(screen);
    while (!guard.Fired() && Control_ && control) {
        auto* site = dynamic_cast<IDockSite*>(control.data());
        if (site && site->CanDock(*Control_, screen))
            return control;
        control = control ? control->Parent() : nullptr;
    }
    return nullptr;
}

TCursor TDockDragObject::GetDragCursor(bool accepted, int, int) {
    return accepted || qobject_cast<TForm*>(Control_.data()) ? crDrag : crNoDrop;
}

void TDockDragObject::Finished(QObject* target, int x, int y, bool accepted) {
    const bool cancelled = CurrentShiftState().testFlag(ssLeft); // the button is still pressed
    const QPointer<TControl> control = Control_;
    if (!accepted && !cancelled && qobject_cast<TForm*>(control.data()))
        PutOnDesktop();
    if (control)
        control->OnEndDock(control, target, x, y);
}

static TWinControl* DockSiteOf(const TControl& client) {
    for (TWinControl* parent = client.Parent(); parent; parent = parent->Parent())
        if (const auto* site = dynamic_cast<IDockSite*>(parent); site && site->HasDocked(client))
            return parent;
    return nullptr;
}

// Does nothing when the form was dropped on the site that it is docked in.
void TDockDragObject::PutOnDesktop() {
    const QPointer<TControl> control = Control_;
    const TPoint place = GetCursorPos();
    TWinControl* site = DockSiteOf(*control);
    if (!site)
        return control->SetBounds(control->Left() + place.X - Start_.X, control->Top() + place.Y - Start_.Y,
                                  control->Width(), control->Height());
    for (const TControl* under = TDragObject::FindTarget(place); under; under = under->Parent())
        if (under == site)
            return;
    if (dynamic_cast<IDockSite*>(site)->Undock(*control) && control)
        control->SetBounds(place.X, place.Y, control->Width(), control->Height());
}
