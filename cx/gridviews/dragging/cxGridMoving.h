#pragma once

#include "cxDragAndDrop.h"
#include "cxGridDragScrolling.h"

#include <QImage>
#include <QPointer>

class TcxGridTableView;

// What goes with the mouse, and where the mouse holds it.
struct TcxGridDraggedPicture {
    QImage Image;
    TPoint HotSpot;
};

// Moves a header, of a column or a band: its picture goes with the mouse, and two arrows point to where it
// would land. At the sides the view scrolls.
class TcxCustomGridMovingObject : public TcxDragAndDropObject {
public:
    explicit TcxCustomGridMovingObject(TcxGridTableView& view);
    ~TcxCustomGridMovingObject() override;

protected:
    TcxGridTableView* View() const { return View_; } // null: it has gone meanwhile

    virtual TcxGridDraggedPicture TakePicture() = 0; // may run events: afterwards the view may have gone
    virtual bool FindPlace(TPoint point) = 0;        // where it would land. False: nowhere
    virtual std::optional<TRect>
    PlaceToPointAt() const = 0;                           // before its left edge; none: nothing would change
    virtual bool ArrowsPointDown() const { return true; } // and up; else from both sides to its upper edge
    virtual TRect ArrowRoom() const;                      // across, in the site
    virtual bool CanRemove() const = 0;                   // by dropping it elsewhere
    virtual void Drop() = 0;                              // at the last place that was found

    void StartDragging() override;
    void TrackDrag(TPoint point, bool& accepted) override;
    void StopDragging(bool accepted) override;
    TCursor CursorForAcceptance(bool accepted) const override;

private:
    void MovePicture();
    void PointAt(std::optional<TRect> place);
    void HideAll();

    QPointer<TcxGridTableView> View_;
    TcxGridDraggedPicture Picture_;
    int Overlay_ = 0;                // 0: it isn't shown
    std::optional<TRect> PointedAt_; // in the site
    int Arrows_[2] = {};
    TcxGridDragScrolling Scrolling_;
};

// An arrow that points to a place from one of its sides. The tip is in the middle.
QImage InsertionArrow(TcxScrollDirection pointsTo);
