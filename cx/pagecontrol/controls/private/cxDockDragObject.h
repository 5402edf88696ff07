#pragma once

#include "Dragging.h"
#include "Geometry.h"

class TcxPageControl;

// Takes a docked control to another page control, or out of all of them.
class TcxDockDragObject : public TDragObject {
    Q_OBJECT

public:
    using TDragObject::Create;
    void Create(TControl* client) { Client_ = client; }

    TCursor GetDragCursor(bool accepted, int x, int y) override;
    void Finished(QObject* target, int x, int y, bool accepted) override;

private:
    TcxPageControl* SiteAt(TPoint screenPoint) const;

    QPointer<TControl> Client_;
};
