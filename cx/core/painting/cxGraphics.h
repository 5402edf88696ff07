#pragma once

#include "Canvas.h"
#include "ClassOf.h"
#include "Controls.h"

#include <span>

class TBitmap;

namespace cxGraphics {
Q_NAMESPACE

enum TcxBorder { bLeft = 1, bTop = 2, bRight = 4, bBottom = 8 };
Q_DECLARE_FLAGS(TcxBorders, TcxBorder)
Q_FLAG_NS(TcxBorders)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxBorders)

enum TcxGridLines { glBoth, glNone, glVertical, glHorizontal };
Q_ENUM_NS(TcxGridLines)

enum TcxAlignmentVert { vaTop, vaBottom, vaCenter };
Q_ENUM_NS(TcxAlignmentVert)
} // namespace cxGraphics
using namespace cxGraphics;

inline constexpr TcxBorders AllBorders = TcxBorders(bLeft | bTop | bRight | bBottom);

// How text lies in its rectangle. Left and top unless said otherwise; "&" is shown as it is without
// tfShowPrefix.
enum TcxTextFlag : quint32 {
    tfLeft = 1,
    tfRight = 2,
    tfHCenter = 4,
    tfTop = 8,
    tfBottom = 16,
    tfVCenter = 32,
    tfSingleLine = 64,
    tfNoClip = 128,
    tfExpandTabs = 256,
    tfShowPrefix = 512,
    tfWordBreak = 1024,
    tfEndEllipsis = 2048,
    tfCalcOnly = 4096,
    tfPathEllipsis = 8192,
    tfRtlReading = 16384, // the lines as a whole run from right to left
};

quint32 DirectionFlags(const TTextDirection& direction, TAlignment alignment = taLeftJustify);
quint32 ConvertTextFlags(quint32 flags); // to those of the platform's text layout

// How a region changes another.
enum class TcxRegionOperation { Copy, Union, Difference, Intersection };

// Draws on one of the platform's canvases what the controls of this library need again and again. The canvas
// must outlive it.
class TcxCanvas {
public:
    explicit TcxCanvas(TCanvas& canvas) : Canvas_(canvas) {}
    virtual ~TcxCanvas() = default;
    TcxCanvas(const TcxCanvas&) = delete;
    TcxCanvas& operator=(const TcxCanvas&) = delete;

    TCanvas& Wrapped() const { return Canvas_; }
    TBrush& WrappedBrush() const { return Canvas_.Brush; }
    TFont& WrappedFont() const { return Canvas_.Font(); }
    TPen& WrappedPen() const { return Canvas_.Pen; }
    TDeviceContext& DeviceContext() const { return Canvas_.Context(); }
    TPoint WindowOrigin() const { return DeviceContext().WindowOrigin(); }
    void ReplaceFont(const TFont& font);
    void ChangeBrushColor(TColor color) { WrappedBrush().SetColor(color); }

    // Lines and areas
    void PutPixel(int x, int y, TColor color) { Canvas_.SetPixel(x, y, color); }
    void MovePenTo(int x, int y) { Canvas_.MoveTo(x, y); }
    void StrokeLineTo(int x, int y) { Canvas_.LineTo(x, y); }
    void PaintPolygon(std::span<const TPoint> points);
    void PaintPolyline(std::span<const TPoint> points);
    void FillArea(const TRect& rect, const TBitmap* bitmap = nullptr); // tiled from the canvas origin
    void FillColor(const TRect& rect, TColor color);
    void PaintFocusFrame(const TRect& rect); // a second call erases it, as with InvertArea
    void InvertArea(const TRect& rect);

    // Frames just inside the rectangle. clDefault draws with the brush as it is.
    void PaintFrameSides(const TRect& rect, TColor color, int width = 1, TcxBorders borders = AllBorders);
    void PaintTwoToneFrame(const TRect& rect, TColor leftTop, TColor rightBottom,
                           TcxBorders borders = AllBorders, int width = 1);
    void Paint3DEdgeRing(const TRect& rect, bool sunken, bool outer, TcxBorders borders = AllBorders);

    // Pictures
    void PlaceGraphic(int x, int y, const TGraphic& graphic) { Canvas_.Draw(x, y, graphic); }
    void PaintGlyph(int x, int y, const TBitmap& bitmap, bool enabled = true, TColor background = clNone);

    // Text, by TcxTextFlag
    void PaintText(const QString& text, const TRect& rect, quint32 flags, bool enabled = true);
    TSize MeasureText(const QString& text) { return Canvas_.TextExtent(text); }
    int MeasureTextWidth(const QString& text) { return MeasureText(text).Width; }
    int MeasureTextHeight(const QString& text) { return MeasureText(text).Height; }
    int MeasureFontHeight(const TFont& font); // the canvas keeps this font
    // The text's extent, aligned within the rectangle that was given.
    TRect MeasureTextBounds(const QString& text, const TRect& rect, quint32 flags);

    // Clipping, relative to the canvas origin except for TcxRegionOperation::Copy.
    void CutClipRect(const TRect& rect) { DeviceContext().ExcludeClipRect(rect); }
    void NarrowClipRect(const TRect& rect) { DeviceContext().IntersectClipRect(rect); }
    bool IsAreaVisible(const TRect& rect) const { return DeviceContext().RectVisible(rect); }
    QRegion FetchClipRegion() const { return DeviceContext().ClipRegion(); }
    void ApplyClipRegion(const QRegion& region, TcxRegionOperation operation = TcxRegionOperation::Copy);

private:
    TCanvas& Canvas_;
};

// Keeps the clip region and the origin of a canvas as they were.
class TcxClipScope {
public:
    explicit TcxClipScope(TcxCanvas& canvas) : Context_(canvas.DeviceContext()), Saved_(Context_.Save()) {}
    ~TcxClipScope() { Context_.Restore(Saved_); }
    TcxClipScope(const TcxClipScope&) = delete;
    TcxClipScope& operator=(const TcxClipScope&) = delete;

private:
    TDeviceContext& Context_;
    int Saved_;
};

// Measures where there is no window yet.
class TcxScreenCanvas : public TcxCanvas {
public:
    TcxScreenCanvas() : TcxCanvas(Own_) {}

private:
    TCanvas Own_;
};

// Tints of the selection colour for buttons under the mouse and pressed ones, from the system colours of the
// moment.
TColor MixSystemColors(int btnFacePercent, int highlightPercent, int windowPercent);
TColor UltraFlatHotColor();
TColor UltraFlatPressedColor();
