#include "DeviceContext.h"

#include <QPainter>

// Stands for a clip region that isn't set: larger than any window.
static constexpr QRect Everything(0, 0, 107374182, 107374182);

TDeviceContext::TDeviceContext(TSurface& surface, TPoint place, const QRegion& visible) {
    SetPlace(surface, place, visible);
}

void TDeviceContext::SetPlace(TSurface& surface, TPoint place, const QRegion& visible) {
    Surface_ = &surface;
    Place_ = place;
    Visible_ = visible.translated(place);
    SelectClipRegion(State_.Clip);
}

void TDeviceContext::ExcludeClipRect(const TRect& rect) {
    SelectClipRegion(ClipRegion() - QRect(rect.Moved(-State_.Origin.X, -State_.Origin.Y)));
}

void TDeviceContext::IntersectClipRect(const TRect& rect) {
    SelectClipRegion(ClipRegion() & QRect(rect.Moved(-State_.Origin.X, -State_.Origin.Y)));
}

void TDeviceContext::SelectClipRegion(const std::optional<QRegion>& region) {
    State_.Clip = region;
    Allowed_ = region ? Visible_ & region->translated(Place_) : Visible_;
}

QRegion TDeviceContext::ClipRegion() const {
    return State_.Clip.value_or(Everything);
}

bool TDeviceContext::RectVisible(const TRect& rect) const {
    return DrawingRegion().intersects(QRect(rect).translated(Translation()));
}

int TDeviceContext::Save() {
    Saved_.push_back(State_);
    return int(Saved_.size());
}

void TDeviceContext::Restore(int number) {
    if (number < 1 || number > int(Saved_.size()))
        return;
    const TState state = Saved_[number - 1];
    Saved_.resize(number - 1);
    SetWindowOrigin(state.Origin);
    SelectClipRegion(state.Clip);
}

QPoint TDeviceContext::Translation() const {
    return Place_ - State_.Origin;
}

QRegion TDeviceContext::DrawingRegion() const {
    return Surface_ ? Allowed_ & Surface_->Area() : QRegion();
}

// A surface that nobody shows for a while must not gather a rectangle for every pixel set on it.
void TDeviceContext::Touch(const QRect& points) {
    constexpr int ManyRects = 50;
    QRegion& touched = Surface_->Touched;
    touched += points;
    if (touched.rectCount() > ManyRects)
        touched = touched.boundingRect();
}

std::unique_ptr<QPainter> TDeviceContext::Painter(const TRect& area) {
    return PainterOf(DrawingRegion() & QRect(area).translated(Translation()));
}

std::unique_ptr<QPainter> TDeviceContext::Painter() {
    return PainterOf(DrawingRegion());
}

std::unique_ptr<QPainter> TDeviceContext::PainterOf(const QRegion& points) {
    static QImage nowhere(1, 1, QImage::Format_RGB32); // keeps the painter usable where nothing can be drawn
    if (points.isEmpty()) {
        auto painter = std::make_unique<QPainter>(&nowhere);
        painter->setClipRect(QRect());
        return painter;
    }
    Touch(points.boundingRect());
    auto painter = std::make_unique<QPainter>(&Surface_->Image);
    painter->setClipRegion(ToPixels(points, Density()));
    if (Density() > 1)
        painter->scale(Density(), Density());
    painter->translate(Translation());
    return painter;
}
