#pragma once

#include "Fonts.h"
#include "Pixels.h"
#include "Shapes.h"

#include <vector>

class TBitmap;
class TGraphic;

// Curves are always solid.
enum TPenStyle { psSolid, psDash, psDot, psDashDot, psDashDotDot, psClear, psInsideFrame };
enum TPenMode { pmCopy, pmNot, pmXor };

struct TPen {
    TColor Color = clBlack;
    int Width = 1; // Width / 2 pixels lie left of the line or above it
    TPenStyle Style = psSolid;
    TPenMode Mode = pmCopy;
};

enum TBrushStyle {
    bsSolid,
    bsClear,
    bsHorizontal,
    bsVertical,
    bsFDiagonal,
    bsBDiagonal,
    bsCross,
    bsDiagCross
};

// What areas are filled with. Hatches and pictures repeat from the canvas origin.
class TBrush {
public:
    TColor Color() const { return Color_; }
    void SetColor(TColor color); // a clear brush becomes solid
    TBrushStyle Style() const { return Style_; }
    void SetStyle(TBrushStyle style) { Style_ = style; }
    const QImage& Pattern() const { return Pattern_; }

    // Null: no pattern. An image of one bit paints black in the text colour, white in the brush colour.
    void SetPattern(const QImage& pattern) { Pattern_ = pattern; }

private:
    TColor Color_ = clWhite;
    TBrushStyle Style_ = bsSolid;
    QImage Pattern_;
};

// Draws on a device context with a pen, a brush and a font. Nothing but text is antialiased; lines leave out
// their last pixel.
class TCanvas {
public:
    TCanvas();
    explicit TCanvas(TDeviceContext& context);
    virtual ~TCanvas();
    TCanvas(const TCanvas&) = delete;
    TCanvas& operator=(const TCanvas&) = delete;

    TPen Pen;
    TBrush Brush;
    TFont& Font() const { return *Font_; }
    TRasterOp CopyMode = TRasterOp::Copy;
    TPoint PenPos;

    // The context of the moment. A control's canvas asks its window for it.
    virtual TDeviceContext& Context();

    // Lines and areas
    void MoveTo(int x, int y) { PenPos = {x, y}; }
    void LineTo(int x, int y);
    void Polyline(const std::vector<TPoint>& points);
    void Polygon(const std::vector<TPoint>& points);
    void Rectangle(const TRect& rect);
    void RoundRect(const TRect& rect, int cornerWidth, int cornerHeight);
    void Ellipse(const TRect& rect);
    void FillRect(const TRect& rect);
    void FillRegion(const QRegion& region); // in points from the canvas origin
    void FrameRect(const TRect& rect);      // one pixel wide, in the brush's colour
    void DrawFocusRect(const TRect& rect);  // drawn twice it is gone
    void InvertRect(const TRect& rect);
    TColor Pixel(int x, int y);
    void SetPixel(int x, int y, TColor color);

    // Pictures
    void Draw(int x, int y, const TGraphic& graphic);
    void StretchDraw(const TRect& rect, const TGraphic& graphic);
    void CopyRect(const TRect& target, TCanvas& source, const TRect& sourceRect); // by CopyMode
    void BrushCopy(const TRect& target, const TBitmap& bitmap, const TRect& sourceRect, TColor transparent);

    // The source counts in the image's pixels. An image that is finer than one pixel for each point says so
    // by its device pixel ratio.
    void DrawImage(const TRect& target, const QImage& image, const QRect& source, TRasterOp operation);

    // Text. Width is the sum of the characters' widths, with CharacterExtra. Where a width for tabs is
    // given, they reach to its next multiple.
    TCharWidths CharWidths(QStringView text, int tabWidth = 0) const;
    TSize TextExtent(QStringView text, int tabWidth = 0);
    int TextWidth(QStringView text, int tabWidth = 0) { return TextExtent(text, tabWidth).Width; }
    int TextHeight(QStringView text) { return TextExtent(text).Height; }
    TFontMetrics TextMetrics();

    // How many characters fit when the text is cut behind them; a width equal to the maximum still does.
    int FitText(QStringView text, int maxWidth, int tabWidth = 0);

    // Both fill what lies behind unless the brush is clear: the cell of the text, or the whole rectangle,
    // which also clips the text.
    void TextOut(int x, int y, const QString& text);
    void TextRect(const TRect& rect, int x, int y, const QString& text);

    // TPlacedLine tells what readsFromRight means.
    void ExtTextOut(int x, int y, bool opaque, const TRect* clip, QStringView text,
                    bool readsFromRight = false);

    // Draws a part of a line whose places count from x. It looks as in the whole line, where letters may
    // join.
    void DrawLine(int x, int y, bool opaque, const TRect* clip, const TPlacedLine& line,
                  TPlacedLine::TRange part);

    // Places a text that is drawn from x, for DrawLine. Of a long one only what may be seen is measured.
    TPlacedLine PlaceSeen(int x, const TRect* clip, QStringView text, bool readsFromRight, int tabWidth = 0,
                          QStringView before = {}, QStringView behind = {});

    // The outline of the text as it is drawn there.
    QPainterPath TextOutline(int x, int y, const TPlacedLine& line);

    int CharacterExtra = 0; // pixels after each character that doesn't join its neighbours
    bool AlignToBaseline = false;
    bool UpdatePenPos = false; // text starts at the pen and moves it

private:
    TRect SeenArea(const TRect* clip);
    int Overhang();
    std::optional<TInk> PenInk() const;
    std::optional<TInk> BrushInk();

    // The density is that of the image, in whose pixels the source counts.
    void DrawPixels(const TRect& target, const QImage& image, const QRect& source, int density,
                    TRasterOp operation);
    void DrawInOtherDensity(const TRect& target, const QImage& image, const QRect& source, int density);

    // These regions count in pixels.
    QRegion Stroke(const std::vector<TPoint>& points);
    void PaintShape(const QRegion& shape, const QRegion& outline);

    Owned<TFont> Font_;
    TDeviceContext* Context_ = nullptr;
};

// The canvas of no window. It measures with real fonts and draws nothing.
TCanvas& ScreenCanvas();
