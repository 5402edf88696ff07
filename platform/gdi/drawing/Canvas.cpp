#include "Canvas.h"

void TBrush::SetColor(TColor color) {
    Color_ = color;
    if (Style_ == bsClear)
        Style_ = bsSolid;
}

TCanvas::TCanvas() : Font_(NewOwned<TFont>()) {}

TCanvas::TCanvas(TDeviceContext& context) : Font_(NewOwned<TFont>()), Context_(&context) {}

TCanvas::~TCanvas() = default;

TDeviceContext& TCanvas::Context() {
    static TDeviceContext noWindow;
    return Context_ ? *Context_ : noWindow;
}

TCanvas& ScreenCanvas() {
    static TCanvas canvas;
    return canvas;
}

// Pens and brushes

static QRgb PixelOf(TColor color) {
    return ToQColor(color).rgb();
}

static TRasterOp OperationOf(TPenMode mode) {
    switch (mode) {
    case pmNot:
        return TRasterOp::Invert;
    case pmXor:
        return TRasterOp::Xor;
    default:
        return TRasterOp::Copy;
    }
}

constexpr int HatchSize = 8; // in points

static bool OnHatch(TBrushStyle style, int x, int y, int density) {
    const int size = HatchSize * density;
    const bool horizontal = y < density;
    const bool vertical = x < density;
    const bool falling = (x - y + size) % size < density;
    const bool rising = (x + y) % size < density;
    switch (style) {
    case bsHorizontal:
        return horizontal;
    case bsVertical:
        return vertical;
    case bsFDiagonal:
        return falling;
    case bsBDiagonal:
        return rising;
    case bsCross:
        return horizontal || vertical;
    case bsDiagCross:
        return falling || rising;
    default:
        return true;
    }
}

static QImage HatchTile(TBrushStyle style, QRgb color, int density) {
    const int size = HatchSize * density;
    QImage tile(size, size, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < size; y++)
        for (int x = 0; x < size; x++)
            tile.setPixel(x, y, OnHatch(style, x, y, density) ? color : 0);
    return tile;
}

static QImage PatternTile(QImage pattern, QRgb black, QRgb white) {
    if (pattern.depth() == 1)
        for (int i = 0; i < pattern.colorCount(); i++)
            pattern.setColor(i, qGray(pattern.color(i)) < 128 ? black : white);
    return pattern.convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

std::optional<TInk> TCanvas::PenInk() const {
    if (Pen.Style == psClear || Pen.Color == clNone)
        return {};
    return TInk{PixelOf(Pen.Color), {}};
}

std::optional<TInk> TCanvas::BrushInk() {
    const QRgb color = PixelOf(Brush.Color());
    if (!Brush.Pattern().isNull())
        return TInk{color, PatternTile(Brush.Pattern(), PixelOf(Font_->Color()), color)};
    if (Brush.Style() == bsClear || Brush.Color() == clNone)
        return {};
    if (Brush.Style() == bsSolid)
        return TInk{color, {}};
    const int density = Context().Density();
    return TInk{color, HatchTile(Brush.Style(), color, density), density};
}

// Lines and areas

static constexpr int MaxPenWidth = 4000; // any number can come from a file

// Lengths in widths of the pen, by turns drawn and left out.
static std::vector<int> DashesOf(TPenStyle style) {
    switch (style) {
    case psDash:
        return {6, 3};
    case psDot:
        return {1, 1};
    case psDashDot:
        return {6, 3, 1, 3};
    case psDashDotDot:
        return {6, 3, 1, 3, 1, 3};
    default:
        return {};
    }
}

// A coordinate from a file may be too large to be multiplied by the density.
static int PixelAt(int place, int density) {
    return density == 1 ? place : std::clamp(place, -TRect::Farthest, TRect::Farthest) * density;
}

static TPoint PixelAt(TPoint point, int density) {
    return {PixelAt(point.X, density), PixelAt(point.Y, density)};
}

static TRect PixelsOf(const TRect& rect, int density) {
    const TPoint corner = PixelAt(rect.TopLeft(), density);
    return {corner.X, corner.Y, PixelAt(rect.Right, density), PixelAt(rect.Bottom, density)};
}

namespace {
// A line between two points, on a surface that may have several pixels for each. Straight ones cover just the
// pixels of their points.
class TPenLine {
public:
    TPenLine(TPoint from, TPoint to, int penWidth, int density)
        : Width_(penWidth), Density_(density), Pixels_(PixelOf(from), PixelOf(to)) {}

    int Length() const { return Pixels_.Length() / Density_; } // in points

    void AddTo(TRegionBuilder& region, int first, int end) const {
        const int last = Pixels_.Straight() ? (end - 1) * Density_ : end * Density_ - 1;
        Pixels_.AddTo(region, first * Density_, last + 1, Width_ * Density_);
    }

private:
    TPoint PixelOf(TPoint point) const {
        const int shift = Width_ * Density_ / 2 - Width_ / 2 * Density_; // to where the wider pen is centred
        return PixelAt(point, Density_) + TPoint{shift, shift};
    }

    int Width_;
    int Density_;
    TLine Pixels_;
};
} // namespace

// Dashes run on around corners.
QRegion TCanvas::Stroke(const std::vector<TPoint>& points) {
    const int width = std::clamp(Pen.Width, 1, MaxPenWidth);
    const std::vector<int> dashes = DashesOf(Pen.Style);
    size_t dash = 0;
    int done = 0; // how much of the dash has been drawn

    TRegionBuilder region;
    for (size_t i = 1; i < points.size(); i++) {
        const TPenLine line(points[i - 1], points[i], width, Context().Density());
        if (dashes.empty()) {
            line.AddTo(region, 0, line.Length());
            continue;
        }
        for (int at = 0; at < line.Length();) {
            const int length = dashes[dash] * width;
            const int end = std::min(at + length - done, line.Length());
            if (dash % 2 == 0) // the pen's own width makes the dash longer
                line.AddTo(region, at, std::max(at + 1, end - width + 1));
            done += end - at;
            at = end;
            if (done == length) {
                done = 0;
                dash = (dash + 1) % dashes.size();
            }
        }
    }
    return region.Region();
}

void TCanvas::LineTo(int x, int y) {
    Polyline({PenPos, {x, y}});
    PenPos = {x, y};
}

void TCanvas::Polyline(const std::vector<TPoint>& points) {
    if (const auto ink = PenInk())
        FillPixels(Context(), Stroke(points), *ink, OperationOf(Pen.Mode));
}

// Each pixel is painted once, so that a shape drawn twice by inverting is gone.
void TCanvas::PaintShape(const QRegion& shape, const QRegion& outline) {
    const TRasterOp operation = OperationOf(Pen.Mode);
    const std::optional<TInk> pen = PenInk();
    if (const auto brush = BrushInk())
        FillPixels(Context(), pen ? shape - outline : shape, *brush, operation);
    if (pen)
        FillPixels(Context(), outline, *pen, operation);
}

void TCanvas::Polygon(const std::vector<TPoint>& points) {
    if (points.empty())
        return;
    std::vector<TPoint> closed = points;
    closed.push_back(points.front());
    const int density = Context().Density();
    std::vector<TPoint> corners = points;
    for (TPoint& corner : corners)
        corner = PixelAt(corner, density);
    PaintShape(PolygonRegion(corners), Stroke(closed));
}

void TCanvas::Rectangle(const TRect& rect) {
    if (rect.Empty() || DashesOf(Pen.Style).empty()) {
        RoundRect(rect, 0, 0);
        return;
    }
    const int right = rect.Right - 1;
    const int bottom = rect.Bottom - 1;
    PaintShape(
        QRect(PixelsOf(rect, Context().Density())),
        Stroke({rect.TopLeft(), {right, rect.Top}, {right, bottom}, {rect.Left, bottom}, rect.TopLeft()}));
}

// What lies inside a closed line: the pixels with all four neighbours.
static QRegion InnerPixels(const QRegion& region) {
    return region & region.translated(1, 0) & region.translated(-1, 0) & region.translated(0, 1) &
           region.translated(0, -1);
}

void TCanvas::RoundRect(const TRect& rect, int cornerWidth, int cornerHeight) {
    if (rect.Empty())
        return;
    const int density = Context().Density();
    const TRect shape = PixelsOf(rect, density);
    cornerWidth *= density;
    cornerHeight *= density;
    const int penWidth = std::max(Pen.Width, 1);
    const int width = penWidth * density;
    const int before = Pen.Style == psInsideFrame ? 0 : penWidth / 2 * density;
    const int beyond = Pen.Style == psInsideFrame ? 0 : width - density - before;
    const int growth = before + beyond;
    const auto corner = [](int size, int change) { return size > 0 ? std::max(size + change, 0) : 0; };

    const TRect outer{shape.Left - before, shape.Top - before, shape.Right + beyond, shape.Bottom + beyond};
    const QRegion whole = RoundRectRegion(outer, corner(cornerWidth, growth), corner(cornerHeight, growth));
    QRegion inside = InnerPixels(whole);
    if (width > 1)
        inside &= RoundRectRegion(outer.Inflated(-width, -width), corner(cornerWidth, growth - 2 * width),
                                  corner(cornerHeight, growth - 2 * width));
    PaintShape(RoundRectRegion(shape, cornerWidth, cornerHeight), whole - inside);
}

void TCanvas::Ellipse(const TRect& rect) {
    RoundRect(rect, rect.Width(), rect.Height());
}

void TCanvas::FillRect(const TRect& rect) {
    FillRegion(QRect(rect));
}

void TCanvas::FillRegion(const QRegion& region) {
    if (const auto ink = BrushInk())
        FillPoints(Context(), region, *ink, TRasterOp::Copy);
}

static QRegion Frame(const TRect& rect) {
    return QRegion(rect) - QRect(rect.Inflated(-1, -1));
}

void TCanvas::FrameRect(const TRect& rect) {
    FillRegion(Frame(rect));
}

void TCanvas::DrawFocusRect(const TRect& rect) {
    QImage dots(2, 2, QImage::Format_ARGB32_Premultiplied);
    dots.fill(0);
    dots.setPixel(1, 0, 0xFFFFFFFF);
    dots.setPixel(0, 1, 0xFFFFFFFF);
    FillPoints(Context(), Frame(rect), {0, dots}, TRasterOp::Xor);
}

void TCanvas::InvertRect(const TRect& rect) {
    FillPoints(Context(), QRect(rect), {}, TRasterOp::Invert);
}

TColor TCanvas::Pixel(int x, int y) {
    const TDeviceContext& context = Context();
    const QPoint pixel = (QPoint(x, y) + context.Translation()) * context.Density();
    if (!context.CanDraw() || !context.Surface()->Image.valid(pixel))
        return clNone;
    return FromQColor(context.Surface()->Image.pixel(pixel));
}

void TCanvas::SetPixel(int x, int y, TColor color) {
    FillPoints(Context(), QRect(x, y, 1, 1), {PixelOf(color), {}}, TRasterOp::Copy);
}
