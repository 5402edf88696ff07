#include "cxGraphics.h"

#include "ImageLists.h"
#include "Numbers.h"
#include "PlacedLine.h"
#include "TextLayout.h"

quint32 DirectionFlags(const TTextDirection& direction, TAlignment alignment) {
    constexpr quint32 horizontal[] = {tfLeft, tfRight, tfHCenter};
    return horizontal[direction.Aligned(alignment)] | (direction.FromRight ? quint32(tfRtlReading) : 0);
}

quint32 ConvertTextFlags(quint32 flags) {
    constexpr struct {
        TcxTextFlag Own;
        quint32 Platform;
    } Table[] = {
        {tfRight, DT_RIGHT},
        {tfHCenter, DT_CENTER},
        {tfBottom, DT_BOTTOM},
        {tfVCenter, DT_VCENTER},
        {tfSingleLine, DT_SINGLELINE},
        {tfNoClip, DT_NOCLIP},
        {tfExpandTabs, DT_EXPANDTABS},
        {tfWordBreak, DT_WORDBREAK | DT_EDITCONTROL},
        {tfEndEllipsis, DT_END_ELLIPSIS},
        {tfCalcOnly, DT_CALCRECT},
        {tfPathEllipsis, DT_PATH_ELLIPSIS},
        {tfRtlReading, DT_RTLREADING},
    };
    quint32 result = flags & tfShowPrefix ? 0 : quint32(DT_NOPREFIX);
    for (const auto& [own, platform] : Table)
        if (flags & own)
            result |= platform;
    return result;
}

void TcxCanvas::ReplaceFont(const TFont& font) {
    WrappedFont().Assign(&font);
}

// Lines and areas

void TcxCanvas::PaintPolygon(std::span<const TPoint> points) {
    Canvas_.Polygon({points.begin(), points.end()});
}

void TcxCanvas::PaintPolyline(std::span<const TPoint> points) {
    Canvas_.Polyline({points.begin(), points.end()});
}

void TcxCanvas::FillArea(const TRect& rect, const TBitmap* bitmap) {
    if (!bitmap || bitmap->Empty()) {
        Canvas_.FillRect(rect);
        return;
    }
    TBrush tiles;
    tiles.SetPattern(bitmap->Image().convertToFormat(QImage::Format_ARGB32_Premultiplied));
    std::swap(Canvas_.Brush, tiles);
    Canvas_.FillRect(rect);
    std::swap(Canvas_.Brush, tiles);
}

void TcxCanvas::FillColor(const TRect& rect, TColor color) {
    ChangeBrushColor(color);
    Canvas_.FillRect(rect);
}

void TcxCanvas::PaintFocusFrame(const TRect& rect) {
    Canvas_.DrawFocusRect(rect);
}

void TcxCanvas::InvertArea(const TRect& rect) {
    Canvas_.InvertRect(rect);
}

// Frames. At the corners the right side covers the top one, and the bottom side both its neighbours.

void TcxCanvas::PaintFrameSides(const TRect& rect, TColor color, int width, TcxBorders borders) {
    if (color == clDefault)
        color = WrappedBrush().Color();
    PaintTwoToneFrame(rect, color, color, borders, width);
}

void TcxCanvas::PaintTwoToneFrame(const TRect& rect, TColor leftTop, TColor rightBottom, TcxBorders borders,
                                  int width) {
    if (borders & bLeft)
        FillColor({rect.Left, rect.Top, rect.Left + width, rect.Bottom}, leftTop);
    if (borders & bTop)
        FillColor({rect.Left, rect.Top, rect.Right, rect.Top + width}, leftTop);
    if (borders & bRight)
        FillColor({rect.Right - width, rect.Top, rect.Right, rect.Bottom}, rightBottom);
    if (borders & bBottom)
        FillColor({rect.Left, rect.Bottom - width, rect.Right, rect.Bottom}, rightBottom);
}

void TcxCanvas::Paint3DEdgeRing(const TRect& rect, bool sunken, bool outer, TcxBorders borders) {
    if (sunken)
        PaintTwoToneFrame(rect, outer ? clBtnShadow : cl3DDkShadow, outer ? clBtnHighlight : cl3DLight,
                          borders);
    else
        PaintTwoToneFrame(rect, outer ? cl3DLight : clBtnHighlight, outer ? cl3DDkShadow : clBtnShadow,
                          borders);
}

// Pictures

void TcxCanvas::PaintGlyph(int x, int y, const TBitmap& bitmap, bool enabled, TColor background) {
    const bool ownColor = bitmap.TransparentMode() == TTransparentMode::Fixed;
    TCustomImageList glyph(bitmap.Width(), bitmap.Height());
    glyph.AddMasked(bitmap, ownColor ? bitmap.TransparentColor() : clDefault);
    if (background != clNone) {
        const TBrush brush = WrappedBrush();
        FillColor(TRect::Bounds(x, y, bitmap.Width(), bitmap.Height()), background);
        WrappedBrush() = brush;
    }
    glyph.Draw(Canvas_, x, y, 0, enabled);
}

// Text

namespace {

constexpr quint32 HorizontalFlags = tfLeft | tfRight | tfHCenter;
constexpr quint32 VerticalFlags = tfTop | tfBottom | tfVCenter;

// A text in the rectangle that it got, ready to be drawn once or, disabled, twice.
struct TPlacedText {
    QString Text;
    TRect Rect;
    quint32 Flags = 0;
    bool NeedsLayout = false;

    void Draw(TCanvas& canvas, int shift) const {
        const TRect rect = Rect.Moved(shift, shift);
        if (NeedsLayout)
            DrawText(canvas, Text, rect, ConvertTextFlags(Flags));
        else
            canvas.ExtTextOut(rect.Left, rect.Top, canvas.Brush.Style() == bsSolid,
                              Flags & tfNoClip ? nullptr : &rect, Text, Flags & tfRtlReading);
    }
};

// The start of what is aligned to the end of a range or centred in it.
int AlignedStart(int start, int end, int size, bool toEnd, bool centered, int spare) {
    if (toEnd)
        return end - size - spare;
    return centered ? HalfDown(start + end - size) : start;
}

} // namespace

void TcxCanvas::PaintText(const QString& text, const TRect& rect, quint32 flags, bool enabled) {
    if (text.isEmpty())
        return;
    const bool isSingleLine = flags & tfSingleLine;
    const TSize extent = MeasureText(text);
    if (extent.Width < rect.Width() && extent.Height < rect.Height() &&
        (isSingleLine || !text.contains('\n')))
        flags |= tfNoClip;

    TPlacedText placed{text, rect, flags,
                       !isSingleLine || flags & (tfShowPrefix | tfEndEllipsis | tfPathEllipsis)};
    const int shadow = enabled ? 0 : 1; // room for the light copy
    const quint32 vertical = flags & VerticalFlags;
    TRect& place = placed.Rect;
    std::optional<TcxClipScope> clip;
    if (!placed.NeedsLayout) {
        const quint32 horizontal = flags & HorizontalFlags;
        if (extent.Width < rect.Width())
            place.Left = AlignedStart(rect.Left, rect.Right, extent.Width, horizontal == tfRight,
                                      horizontal == tfHCenter, shadow);
        else if (flags & tfRtlReading || TPlacedLine::HasTurns(text))
            place.Left -= TPlacedLine(text, Canvas_.CharWidths(text).Begins(), {}, {}, flags & tfRtlReading)
                              .HiddenAtLeft(rect.Width());
        if (extent.Height < rect.Height())
            place.Top = AlignedStart(rect.Top, rect.Bottom, extent.Height, vertical == tfBottom,
                                     vertical == tfVCenter, shadow);
    } else if (!isSingleLine && (vertical & (tfBottom | tfVCenter))) {
        const TRect column{0, 0, rect.Width() - shadow, 0};
        const int height = MeasureTextBounds(text, column, flags & ~VerticalFlags).Height();
        place.Top = std::max(rect.Top, AlignedStart(rect.Top, rect.Bottom, height, !(vertical & tfVCenter),
                                                    !(vertical & tfBottom), shadow));
    }
    if (place.Left < rect.Left && !(flags & tfNoClip)) {
        clip.emplace(*this);
        NarrowClipRect(rect);
    }

    if (enabled) {
        placed.Draw(Canvas_, 0);
        return;
    }
    const TBrushStyle style = WrappedBrush().Style();
    const TColor color = WrappedFont().Color();
    WrappedBrush().SetStyle(bsClear);
    WrappedFont().SetColor(clBtnHighlight);
    placed.Draw(Canvas_, 1);
    WrappedFont().SetColor(clBtnShadow);
    placed.Draw(Canvas_, 0);
    WrappedFont().SetColor(color);
    WrappedBrush().SetStyle(style);
}

int TcxCanvas::MeasureFontHeight(const TFont& font) {
    ReplaceFont(font);
    return MeasureTextHeight(QStringLiteral("Qq"));
}

TRect TcxCanvas::MeasureTextBounds(const QString& text, const TRect& rect, quint32 flags) {
    TRect result = rect;
    DrawText(Canvas_, text, result, (ConvertTextFlags(flags) & ~DT_VCENTER) | DT_CALCRECT);
    const int freeWidth = rect.Width() - result.Width();
    const int freeHeight = rect.Height() - result.Height();
    return result.Moved(AlignedStart(0, freeWidth, 0, flags & tfRight, flags & tfHCenter, 0),
                        AlignedStart(0, freeHeight, 0, flags & tfBottom, flags & tfVCenter, 0));
}

// Clipping

void TcxCanvas::ApplyClipRegion(const QRegion& region, TcxRegionOperation operation) {
    if (operation == TcxRegionOperation::Copy) {
        DeviceContext().SelectClipRegion(region);
        return;
    }
    const QRegion other = region.translated(-QPoint(WindowOrigin()));
    const QRegion present = FetchClipRegion();
    switch (operation) {
    case TcxRegionOperation::Union:
        DeviceContext().SelectClipRegion(present | other);
        break;
    case TcxRegionOperation::Difference:
        DeviceContext().SelectClipRegion(present - other);
        break;
    default:
        DeviceContext().SelectClipRegion(present & other);
    }
}

// Colours

TColor MixSystemColors(int btnFacePercent, int highlightPercent, int windowPercent) {
    const QColor face = ToQColor(clBtnFace);
    const QColor highlight = ToQColor(clHighlight);
    const QColor window = ToQColor(clWindow);
    if (face == QColor(Qt::black) || face == QColor(Qt::white))
        return FromQColor(highlight);
    const auto mix = [&](int ofFace, int ofHighlight, int ofWindow) {
        const int sum = MulDiv(ofFace, btnFacePercent, 100) + MulDiv(ofHighlight, highlightPercent, 100) +
                        MulDiv(ofWindow, windowPercent, 100);
        return std::clamp(sum, 0, 255);
    };
    return RGB(mix(face.red(), highlight.red(), window.red()),
               mix(face.green(), highlight.green(), window.green()),
               mix(face.blue(), highlight.blue(), window.blue()));
}

TColor UltraFlatHotColor() {
    return MixSystemColors(-2, 30, 72);
}

TColor UltraFlatPressedColor() {
    return MixSystemColors(14, 44, 40);
}
