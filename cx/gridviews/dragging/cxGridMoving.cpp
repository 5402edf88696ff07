#include "cxGridMoving.h"

#include "Guards.h"
#include "Overlays.h"
#include "cxGridSite.h"
#include "cxGridTableView.h"

#include <QPainter>

namespace {

constexpr int ScrollInterval = 35;
constexpr int ArrowWidth = 11;
constexpr int ArrowLength = 9;

} // namespace

QImage InsertionArrow(TcxScrollDirection pointsTo) {
    using enum TcxScrollDirection;
    const bool isUpright = pointsTo == Up || pointsTo == Down;
    QPolygon down({{3, 0}, {7, 0}, {7, 3}, {10, 3}, {5, 8}, {0, 3}, {3, 3}});
    if (!isUpright)
        for (QPoint& point : down)
            point = point.transposed();
    QImage image(isUpright ? QSize(ArrowWidth, ArrowLength) : QSize(ArrowLength, ArrowWidth),
                 QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setBrush(QColor(0, 255, 0));
    painter.drawPolygon(down);
    painter.end();
    return image.mirrored(/*horizontal*/ pointsTo == Left, /*vertical*/ pointsTo == Up);
}

TcxCustomGridMovingObject::TcxCustomGridMovingObject(TcxGridTableView& view)
    : TcxDragAndDropObject(*view.Site()), View_(&view),
      Scrolling_(ScrollInterval, [this](TcxScrollDirection direction) {
          if (!View_)
              return;
          const DestroyGuard gone(View_);
          View_->Controller().ScrollStep(direction);
          bool accepted = false;
          if (!gone.Fired() && Control().DragDropState() == ddpRunning)
              MoveTo(CurrentPos(), accepted); // something else lies under the mouse now
      }) {}

TcxCustomGridMovingObject::~TcxCustomGridMovingObject() {
    HideAll();
}

void TcxCustomGridMovingObject::StartDragging() {
    WhileAlive(
        &Control(), [&] { Picture_ = TakePicture(); }, [&] { Control().Update(); },
        [&] { TcxDragAndDropObject::StartDragging(); },
        [&] {
            bool accepted = false;
            if (Control().DragDropState() == ddpRunning)
                MoveTo(CurrentPos(), accepted);
        });
}

void TcxCustomGridMovingObject::TrackDrag(TPoint point, bool& accepted) {
    if (!View_)
        return;
    accepted = FindPlace(point);
    PointAt(PlaceToPointAt());
    MovePicture();
    Scrolling_.Go(View_->Controller().SideScrollDirectionAt(point));
    TcxDragAndDropObject::TrackDrag(point, accepted);
}

void TcxCustomGridMovingObject::StopDragging(bool accepted) {
    Scrolling_.Go(TcxScrollDirection::None);
    HideAll();
    TcxDragAndDropObject::StopDragging(accepted);
    if (accepted && View_)
        Drop();
}

TCursor TcxCustomGridMovingObject::CursorForAcceptance(bool accepted) const {
    return accepted ? crArrow : CanRemove() ? crcxRemove : crcxNoDrop;
}

void TcxCustomGridMovingObject::MovePicture() {
    const TPoint place = Control().ClientToScreen(CurrentPos()) - Picture_.HotSpot;
    if (Overlay_ == 0)
        Overlay_ = ShowOverlay(place, Picture_.Image);
    else
        MoveOverlay(Overlay_, place);
}

TRect TcxCustomGridMovingObject::ArrowRoom() const {
    return View_->Layout()->Bounds;
}

void TcxCustomGridMovingObject::PointAt(std::optional<TRect> place) {
    if (PointedAt_ == place)
        return;
    PointedAt_ = place;
    for (int& arrow : Arrows_)
        HideOverlay(std::exchange(arrow, 0));
    if (!place)
        return;
    const TRect room = ArrowRoom();
    const int left = std::clamp(place->Left, room.Left, room.Right - 1);
    const int right = std::clamp(place->Right, left, room.Right);
    const auto show = [&](TcxScrollDirection pointsTo, int x, int y) {
        return ShowOverlay(Control().ClientToScreen(TPoint{x, y}), InsertionArrow(pointsTo));
    };
    using enum TcxScrollDirection;
    if (ArrowsPointDown()) {
        Arrows_[0] = show(Down, left - ArrowWidth / 2, place->Top - ArrowLength);
        Arrows_[1] = show(Up, left - ArrowWidth / 2, place->Bottom);
    } else {
        Arrows_[0] = show(Right, left - ArrowLength, place->Top - ArrowWidth / 2);
        Arrows_[1] = show(Left, right, place->Top - ArrowWidth / 2);
    }
}

void TcxCustomGridMovingObject::HideAll() {
    PointedAt_.reset();
    for (int* overlay : {&Overlay_, &Arrows_[0], &Arrows_[1]})
        HideOverlay(std::exchange(*overlay, 0));
}
