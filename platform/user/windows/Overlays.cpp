#include "Overlays.h"

#include "Caret.h"
#include "WindowPainting.h"

#include <QPainter>

#include <algorithm>

namespace {

struct TOverlay {
    int Id;
    TRect Rect; // on the screen
    QImage Image;
    int Thickness; // of an inverted frame, which has no image
};

std::vector<TOverlay>& Overlays() { // the newest one in front
    static std::vector<TOverlay> overlays;
    return overlays;
}

void Redraw(const TOverlay& overlay) {
    for (TWindow* window : TopLevelWindows()) {
        const TRect surface = SurfaceRect(window->Number);
        const TRect touched = overlay.Rect.Intersected(surface);
        if (!touched.Empty())
            window->Surface->Touched += QRect(touched.Moved(-surface.Left, -surface.Top));
    }
}

int Show(const TRect& rect, const QImage& image, int thickness) {
    static int lastId = 0;
    Overlays().push_back({++lastId, rect, image, thickness});
    Redraw(Overlays().back());
    return lastId;
}

std::vector<TOverlay>::iterator Find(int id) {
    return std::find_if(Overlays().begin(), Overlays().end(), [id](const TOverlay& o) { return o.Id == id; });
}

void Invert(QPainter& painter, const QRegion& region) {
    painter.setCompositionMode(QPainter::RasterOp_NotDestination);
    for (const QRect& rect : region)
        painter.fillRect(rect, Qt::black);
    painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
}

void Draw(QPainter& painter, const TOverlay& overlay, QPoint offset) {
    const QRect rect = QRect(overlay.Rect).translated(offset);
    if (!overlay.Image.isNull())
        painter.drawImage(rect.topLeft(), overlay.Image);
    else
        Invert(painter,
               QRegion(rect) -
                   QRect(overlay.Rect.Inflated(-overlay.Thickness, -overlay.Thickness)).translated(offset));
}

bool LiesUnderOthers(HWND topLevel, const TRect& part) {
    const auto caret = VisibleCaret();
    if (caret && TopLevelWindow(caret->Window) == topLevel)
        return true;
    const TPoint corner = SurfaceRect(topLevel).TopLeft();
    const TRect onScreen = part.Moved(corner.X, corner.Y);
    return std::ranges::any_of(
        Overlays(), [&](const TOverlay& overlay) { return !overlay.Rect.Intersected(onScreen).Empty(); });
}

} // namespace

int ShowOverlay(TPoint screenPoint, const QImage& image) {
    const QSize size = image.deviceIndependentSize().toSize();
    return Show(TRect::Bounds(screenPoint.X, screenPoint.Y, size.width(), size.height()), image, 0);
}

int ShowInvertedFrame(const TRect& screenRect, int thickness) {
    return Show(screenRect, {}, thickness);
}

void MoveOverlay(int id, TPoint screenPoint) {
    const auto overlay = Find(id);
    if (overlay == Overlays().end())
        return;
    Redraw(*overlay);
    overlay->Rect =
        TRect::Bounds(screenPoint.X, screenPoint.Y, overlay->Rect.Width(), overlay->Rect.Height());
    Redraw(*overlay);
}

void HideOverlay(int id) {
    const auto overlay = Find(id);
    if (overlay == Overlays().end())
        return;
    Redraw(*overlay);
    Overlays().erase(overlay);
}

QImage ComposedPicture(HWND topLevel) {
    const TRect surface = SurfaceRect(topLevel);
    return ComposedPicture(topLevel, {0, 0, surface.Width(), surface.Height()});
}

QImage ComposedPicture(HWND topLevel, const TRect& part) {
    const TWindow* window = FindWindow(topLevel);
    if (!window || !window->Surface)
        return {};
    const int density = window->Surface->Density;
    QImage picture = window->Surface->Image.copy(ToPixels(QRect(part), density));
    if (picture.isNull())
        return picture;
    picture.setDevicePixelRatio(density);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::SmoothPixmapTransform); // overlays have one pixel for each point
    const auto caret = VisibleCaret();
    if (caret && TopLevelWindow(caret->Window) == topLevel)
        Invert(painter,
               ShownOnSurface(*FindWindow(caret->Window), caret->Rect).translated(-part.Left, -part.Top));
    const TRect surface = SurfaceRect(topLevel);
    for (const TOverlay& overlay : Overlays())
        Draw(painter, overlay, QPoint(-surface.Left - part.Left, -surface.Top - part.Top));
    return picture;
}

void DrawComposedPicture(QPainter& painter, HWND topLevel, const TRect& part) {
    const TWindow* window = FindWindow(topLevel);
    if (!window || !window->Surface)
        return;
    const TSurface& surface = *window->Surface;
    const QRect pixels = ToPixels(QRect(part), surface.Density);
    painter.save();
    painter.scale(1.0 / surface.Density, 1.0 / surface.Density); // quick, as pixels are copied one to one
    if (LiesUnderOthers(topLevel, part)) {
        QImage composed = ComposedPicture(topLevel, part);
        composed.setDevicePixelRatio(1);
        painter.drawImage(pixels.topLeft(), composed);
    } else {
        painter.drawImage(pixels.topLeft(), surface.Image, pixels);
    }
    painter.restore();
}
