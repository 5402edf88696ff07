#pragma once

#include "Cursors.h"
#include "Geometry.h"
#include "Objects.h"

#include <QPointer>

class TControl;

// What is dragged, when it is more than the control itself. OnStartDrag may bring one; it is then the source
// that the targets hear of, and it is freed when the drag has ended.
class TDragObject : public TPersistent {
    Q_OBJECT

public:
    virtual TControl* FindTarget(TPoint screen);
    virtual TCursor GetDragCursor(bool accepted, int x, int y); // point in the target, or on the screen
    virtual void Finished(QObject* target, int x, int y, bool accepted);
};

// Drags a control.
class TDragControlObject : public TDragObject {
    Q_OBJECT

public:
    void Create(TControl* control);
    TControl* Control() const;

    TCursor GetDragCursor(bool accepted, int x, int y) override;

private:
    QPointer<TControl> Control_;
};

// A control that others can be docked into. It is a drag's target, with a TDockDragObject as the source.
class IDockSite {
public:
    virtual bool CanDock(TControl& client, TPoint screen) = 0;
    virtual bool HasDocked(const TControl& client) const = 0;
    virtual bool Undock(TControl& client) = 0; // false: it may not go

protected:
    ~IDockSite() = default;
};

// Docks a control into another site. A form can also be dragged out of a site, onto the desktop.
class TDockDragObject : public TDragObject {
    Q_OBJECT

public:
    void Create(TControl* control);
    static TDockDragObject* Start(TControl& control); // asks OnStartDock first; null: the control has gone
    TControl* Control() const;

    TControl* FindTarget(TPoint screen) override;
    TCursor GetDragCursor(bool accepted, int x, int y) override;
    void Finished(QObject* target, int x, int y, bool accepted) override;

private:
    void PutOnDesktop();

    QPointer<TControl> Control_;
    TPoint Start_;
};

void CancelDrag();
