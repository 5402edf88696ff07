#pragma once

#include "Cursors.h"
#include "Objects.h"

#include <QPointer>

class TControl;

// What is dragged, when it is more than the control itself. OnStartDrag may bring one; it is then the source
// that the targets hear of, and it is freed when the drag has ended.
class TDragObject : public TPersistent {
    Q_OBJECT

public:
    virtual TCursor GetDragCursor(bool accepted, int x, int y); // on the target, or the screen without one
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

void CancelDrag();
