#include "cxGridMoving.h"

#include "Guards.h"
#include "Overlays.h"
#include "cxGridSite.h"
#include "cxGridTableView.h"

#include <QPainter>

namespace {

constexpr int ScrollInterval = 35;
constexpr TSize ArrowSize{11, 9};

} // namespace

QImage InsertionArrow(bool pointsDown) {
    QImage image(ArrowSize.Width, ArrowSize.Height, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setBrush(QColor(0, 255, 0));
    painter.drawPolygon(QPolygon({{3, 0}, {7, 0}, {7, 3}, {10, 3}, {5, 8}, {0, 3}, {3, 3}}));
    painter.end();
    return pointsDown ? image : image.mirrored();
}

TcxCustomGridMovingObject::TcxCustomGridMovingObject(TcxGridTableView& view, TcxGridDraggedPicture picture)
    : TcxDragAndDropObject(*view.Site()), View_(&view), Picture_(std::move(picture)),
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
    Control().Update();
    TcxDragAndDropObject::StartDragging();
    bool accepted = false;
    MoveTo(CurrentPos(), accepted);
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

void TcxCustomGridMovingObject::PointAt(std::optional<TRect> place) {
    if (PointedAt_ == place)
        return;
    PointedAt_ = place;
    for (int& arrow : Arrows_)
        HideOverlay(std::exchange(arrow, 0));
    const auto layout = View_ ? View_->Layout() : nullptr;
    if (!place || !layout)
        return;
    const int x = std::clamp(place->Left, layout->Bounds.Left, layout->Bounds.Right - 1);
    const TPoint tip = Control().ClientToScreen(TPoint{x - ArrowSize.Width / 2, place->Top});
    Arrows_[0] = ShowOverlay({tip.X, tip.Y - ArrowSize.Height}, InsertionArrow(/*pointsDown*/ true));
    Arrows_[1] = ShowOverlay({tip.X, tip.Y + place->Height()}, InsertionArrow(/*pointsDown*/ false));
}

void TcxCustomGridMovingObject::HideAll() {
    PointedAt_.reset();
    for (int* overlay : {&Overlay_, &Arrows_[0], &Arrows_[1]})
        HideOverlay(std::exchange(*overlay, 0));
}
