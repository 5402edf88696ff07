#include "BorderDrawing.h"

#include "DocumentRoot.h"

#include <QPainter>

#include <cmath>

namespace {

// A box can be much higher than any window: only the part between these two is drawn.
constexpr int HighestTop = -200;
constexpr int LowestBottom = 5000;

TRect Reachable(TRect rect) {
    rect.Top = std::max(rect.Top, HighestTop);
    rect.Bottom = std::min(rect.Bottom, LowestBottom);
    return rect;
}

TRect Within(const TRect& outer, const std::array<int, 4>& widths) {
    return {outer.Left + widths[sdLeft], outer.Top + widths[sdTop], outer.Right - widths[sdRight],
            outer.Bottom - widths[sdBottom]};
}

// The side between two rectangles, its ends cut at the corners.
std::vector<TPoint> SideOf(const TRect& outer, const TRect& inner, TSide side) {
    const auto corners = [](const TRect& r) {
        return std::array<TPoint, 4>{
            TPoint{r.Left, r.Top}, {r.Right, r.Top}, {r.Right, r.Bottom}, {r.Left, r.Bottom}};
    };
    const size_t from = size_t(side);
    const size_t to = (from + 1) % 4;
    return {corners(outer)[from], corners(outer)[to], corners(inner)[to], corners(inner)[from]};
}

// Where sides of one pixel meet in different colours, the later one has the corner.
constexpr TSide InDrawingOrder[] = {sdLeft, sdTop, sdRight, sdBottom};

bool HasStrokes(TBorderLine line) {
    return line == blDashed || line == blDotted;
}

TSide Before(TSide side) { // clockwise
    return TSide((side + 3) % 4);
}

TSide After(TSide side) {
    return TSide((side + 1) % 4);
}

int WidthBetween(const TRect& outer, const TRect& inner, TSide side) {
    switch (side) {
    case sdTop:
        return inner.Top - outer.Top;
    case sdRight:
        return outer.Right - inner.Right;
    case sdBottom:
        return outer.Bottom - inner.Bottom;
    default:
        return inner.Left - outer.Left;
    }
}

// A side of one pixel is a whole line: a shape that thin would lose its ends.
TRect LineOf(const TRect& outer, const TRect& inner, TSide side) {
    switch (side) {
    case sdTop:
        return {outer.Left, outer.Top, outer.Right, inner.Top};
    case sdRight:
        return {inner.Right, outer.Top, outer.Right, outer.Bottom};
    case sdBottom:
        return {outer.Left, inner.Bottom, inner.Right, outer.Bottom};
    default:
        return {outer.Left, outer.Top, inner.Left, inner.Bottom};
    }
}

class TBorderPainter {
public:
    TBorderPainter(TCanvas& canvas, const TRect& outer, const TRect& inner, const TBorderLook& look)
        : Canvas_(canvas), Outer_(outer), Inner_(inner), Look_(look) {}

    void Paint(TSide side);
    void PaintStrokes();

private:
    int WidthOf(TSide side) const { return WidthBetween(Outer_, Inner_, side); }
    bool GoesOn(TSide from, TSide to) const;
    std::array<int, 4> Widths(const std::function<int(int)>& part) const;
    void Fill(const TRect& outer, const TRect& inner, TSide side, TColor color);
    int Stroke(TSide side, int done);

    TCanvas& Canvas_;
    TRect Outer_;
    TRect Inner_;
    const TBorderLook& Look_;
};

std::array<int, 4> TBorderPainter::Widths(const std::function<int(int)>& part) const {
    std::array<int, 4> widths;
    for (const TSide side : {sdTop, sdRight, sdBottom, sdLeft})
        widths[side] = part(WidthOf(side));
    return widths;
}

void TBorderPainter::Fill(const TRect& outer, const TRect& inner, TSide side, TColor color) {
    Canvas_.Brush.SetColor(color);
    if (WidthBetween(outer, inner, side) == 1)
        return Canvas_.FillRect(LineOf(outer, inner, side));
    const TPen pen = std::exchange(Canvas_.Pen, {.Style = psClear});
    Canvas_.Polygon(SideOf(outer, inner, side));
    Canvas_.Pen = pen;
}

void TBorderPainter::Paint(TSide side) {
    if (WidthOf(side) <= 0)
        return;
    const TColor color = Look_.Colors[side];
    const bool isLit = side == sdTop || side == sdLeft;
    switch (Look_.Lines[side]) {
    case blNone:
        break;
    case blSolid:
        Fill(Outer_, Inner_, side, color);
        break;
    case blInset:
        Fill(Outer_, Inner_, side, isLit ? DarkerColor(color) : color);
        break;
    case blOutset:
        Fill(Outer_, Inner_, side, isLit ? color : DarkerColor(color));
        break;
    case blGroove:
    case blRidge: {
        const TRect middle = Within(Outer_, Widths([](int width) { return width / 2; }));
        const bool outerIsDark = isLit == (Look_.Lines[side] == blGroove);
        Fill(Outer_, middle, side, outerIsDark ? DarkerColor(color) : color);
        Fill(middle, Inner_, side, outerIsDark ? color : DarkerColor(color));
        break;
    }
    case blDouble: {
        const auto third = [](int width) { return width / 3 + (width % 3 == 2); };
        Fill(Outer_, Within(Outer_, Widths(third)), side, color);
        Fill(Within(Outer_, Widths([&](int width) { return width - third(width); })), Inner_, side, color);
        break;
    }
    case blDashed: // see PaintStrokes
    case blDotted:
        break;
    }
}

bool TBorderPainter::GoesOn(TSide from, TSide to) const {
    return Look_.Lines[from] == Look_.Lines[to] && Look_.Colors[from] == Look_.Colors[to] &&
           WidthOf(from) == WidthOf(to);
}

// Strokes go on around the corner from one side to the next that looks the same.
void TBorderPainter::PaintStrokes() {
    int done = 0; // of the line
    for (const TSide side : InDrawingOrder) {
        if (!HasStrokes(Look_.Lines[side]) || WidthOf(side) <= 0)
            continue;
        if (side == sdLeft || !GoesOn(Before(side), side))
            done = 0;
        done += Stroke(side, done);
    }
}

// Draws the strokes of one side, clockwise between the middles of its corners; a stroke that reaches a corner
// fills it. Returns the distance between the middles. The strokes count from the corner even when that is out
// of view, so they don't move when the page is scrolled.
int TBorderPainter::Stroke(TSide side, int done) {
    const bool isUpright = side == sdLeft || side == sdRight;
    const bool isBackward = side == sdLeft || side == sdBottom;
    const TRect line = LineOf(Outer_, Inner_, side);
    const int start = WidthOf(Before(side)) / 2;
    const int end = WidthOf(After(side)) / 2;
    const int length = (isUpright ? line.Height() : line.Width()) - start - end;
    const int stroke = WidthOf(side) * (Look_.Lines[side] == blDotted ? 1 : 4);
    const int step = stroke + 2 * WidthOf(side);

    const int hidden = !isUpright ? 0 : isBackward ? line.Bottom - LowestBottom : HighestTop - line.Top;
    const int shown = isUpright ? LowestBottom - HighestTop : length;
    const int first = std::max(0, hidden) / step * step - done % step;
    std::vector<QRect> strokes;
    for (int at = first; at < std::min(length, first + shown + 2 * step); at += step) {
        if (at + stroke <= 0)
            continue;
        const int from = at <= 0 ? 0 : start + at;
        const int to = at + stroke >= length ? start + length + end : start + at + stroke;
        if (isUpright)
            strokes.emplace_back(line.Left, isBackward ? line.Bottom - to : line.Top + from, line.Width(),
                                 to - from);
        else
            strokes.emplace_back(isBackward ? line.Right - to : line.Left + from, line.Top, to - from,
                                 line.Height());
    }
    const auto painter = Canvas_.Context().Painter(Outer_);
    painter->setPen(Qt::NoPen);
    painter->setBrush(ToQColor(Look_.Colors[side]));
    painter->drawRects(strokes.data(), int(strokes.size()));
    return length;
}

} // namespace

TBorderLook BorderLookOf(const TBoxPixels& box) {
    TBorderLook look;
    for (const TSide side : {sdTop, sdRight, sdBottom, sdLeft}) {
        look.Lines[side] = TBorderLine(box.BorderStyle(side));
        look.Colors[side] = TColor(box.BorderColor(side));
    }
    return look;
}

void DrawBorder(TCanvas& canvas, const TRect& outer, const TRect& inner, TColor background,
                const TBorderLook& look) {
    const auto hasGaps = [](TBorderLine line) { return HasStrokes(line) || line == blDouble; };
    const TRect from = Reachable(outer);
    const TRect to = Reachable(inner);
    if (background != TransparentColor && std::any_of(look.Lines.begin(), look.Lines.end(), hasGaps)) {
        canvas.Brush.SetColor(background);
        canvas.FillRegion(QRegion(from) - QRegion(to));
    }
    TBorderPainter painter(canvas, from, to, look);
    for (const TSide side : InDrawingOrder)
        painter.Paint(side);
    TBorderPainter(canvas, outer, inner, look).PaintStrokes();
}

void DrawBevel(const TSectionList& document, TCanvas& canvas, const TRect& rect, int width, bool raised) {
    const bool onWhite = ColorToRGB(document.DocumentColor()) == clWhite;
    DrawBevelWithColors(canvas, rect, width, raised, onWhite ? clSilver : clBtnHighlight, clBtnShadow);
}

void DrawBevelWithColors(TCanvas& canvas, const TRect& rect, int width, bool raised, TColor light,
                         TColor dark) {
    const TColor lit = raised ? light : dark;
    const TColor shaded = raised ? dark : light;
    const TBorderLook look{{blSolid, blSolid, blSolid, blSolid}, {lit, shaded, shaded, lit}};
    DrawBorder(canvas, rect, rect.Inflated(-width, -width), TransparentColor, look);
}

TColor DarkerColor(TColor color) {
    const quint32 rgb = ColorToRGB(color);
    const auto darker = [&](int shift) { return int(std::nearbyint((rgb >> shift & 0xFF) * 0.75)); };
    return RGB(darker(0), darker(8), darker(16));
}

void DrawWrappedText(TCanvas& canvas, const TRect& rect, const QString& text) {
    const TBrush brush = canvas.Brush;
    canvas.Brush.SetStyle(bsClear);
    const int lineHeight = canvas.TextHeight(u"A");
    int top = rect.Top;
    QString line;
    const auto drawLine = [&] {
        if (!line.isEmpty() && top + lineHeight <= rect.Bottom)
            canvas.TextRect(rect, rect.Left, top, line);
        top += line.isEmpty() ? 0 : lineHeight;
        line.clear();
    };
    for (const QString& word : text.split(QLatin1Char(' '), Qt::SkipEmptyParts)) {
        if (top + lineHeight > rect.Bottom)
            break;
        if (canvas.TextWidth(line + word) > rect.Width())
            drawLine();
        line += word + QLatin1Char(' ');
    }
    drawLine();
    canvas.Brush = brush;
}

void DrawControlFrame(TCanvas& canvas, const TRect& rect, bool gray, bool raised) {
    canvas.Brush.SetColor(gray ? clBtnFace : clWhite);
    canvas.FillRect({rect.Left, rect.Top, rect.Right - 1, rect.Bottom - 1});
    DrawBevelWithColors(canvas, rect, 2, raised, clSilver, clBtnShadow);
}
