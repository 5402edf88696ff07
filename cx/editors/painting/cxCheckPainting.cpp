#include "cxCheckPainting.h"

#include "Bitmap.h"
#include "Edges.h"
#include "cxContainer.h"
#include "cxEditViewInfo.h"
#include "dxThemeConsts.h"

#include <QPainter>

namespace {

constexpr int FrameWidth = 2;

bool HasGlyph(const TcxCheckImage& image) {
    return image.GlyphCount > 0 && IsGlyphAssigned(image.Glyph);
}

bool IsTicked(const TcxCheckImage& image) {
    return image.State == cbsChecked || (image.State == cbsGrayed && image.NullStyle == nssGrayedChecked);
}

bool IsInactive(const TcxCheckImage& image) {
    return image.State == cbsGrayed && image.NullStyle == nssInactive;
}

// The strip holds unchecked, checked and grayed, and may hold all three again pressed.
void PaintGlyphMark(TcxCanvas& canvas, const TRect& rect, const TcxCheckImage& image) {
    int index = image.State + (image.ButtonState == cxbsPressed ? 3 : 0);
    if (index >= image.GlyphCount && index > 2)
        index %= 3;
    const TBitmap& strip = *image.Glyph;
    const int x = index * (strip.Width() / image.GlyphCount);
    const int y = (strip.Height() - rect.Height()) / 2;
    const Owned<TBitmap> cell = NewOwned<TBitmap>();
    cell->SetImage(strip.Image().copy(x, y, rect.Width(), rect.Height()));
    if (strip.TransparentMode() == TTransparentMode::Fixed)
        cell->SetTransparentColor(strip.TransparentColor());
    canvas.PaintGlyph(rect.Left, rect.Top, *cell, image.ButtonState != cxbsDisabled, image.BackgroundColor);
}

void PaintMarkFrame(TcxCanvas& canvas, const TRect& rect, const TcxCheckImage& image) {
    const bool lit = image.ButtonState == cxbsHot || image.ButtonState == cxbsPressed ||
                     (image.Active && image.ButtonState != cxbsDisabled);
    const bool isUltraFlat = image.BorderStyle == cbsUltraFlat;
    TcxContainerViewInfo frame;
    frame.PaintedBorderStyle = isUltraFlat ? cbsSingle : image.BorderStyle;
    frame.LineWidth = BorderWidthOf(image.BorderStyle);
    frame.LineColor = !isUltraFlat ? image.BorderColor : lit ? clHighlight : clBtnShadow;
    const int gap = FrameWidth - frame.LineWidth;
    if (gap > 0 && image.BackgroundColor != clNone)
        canvas.PaintFrameSides(rect, image.BackgroundColor, gap);
    frame.FrameBorder(canvas, rect.Inflated(-gap, -gap));
}

// The pixels in which the system's checked box differs from the empty one.
const QRegion& TickShape() {
    static const QRegion shape = [] {
        const QImage cells = CheckCells();
        QRegion tick;
        for (int y = 0; y < CheckCellSize; ++y)
            for (int x = 0; x < CheckCellSize; ++x)
                if (cells.pixel(x, y) != cells.pixel(x + CheckCellSize, y))
                    tick += QRect(x, y, 1, 1);
        return tick;
    }();
    return shape;
}

// Draws the tick as an image, which looks smoother on a fine screen than rectangles.
void PaintTick(TcxCanvas& canvas, const TRect& rect, TColor color) {
    QImage tick(CheckCellSize, CheckCellSize, QImage::Format_ARGB32_Premultiplied);
    tick.fill(0);
    for (const QRect& part : TickShape())
        QPainter(&tick).fillRect(part, ToQColor(color));
    const TcxClipScope clip(canvas);
    canvas.NarrowClipRect(rect.Inflated(-FrameWidth, -FrameWidth));
    canvas.Wrapped().DrawImage(TRect::Bounds(rect.Left, rect.Top, CheckCellSize, CheckCellSize), tick,
                               tick.rect(), TRasterOp::Copy);
}

void PaintUltraFlatMark(TcxCanvas& canvas, const TRect& rect, const TcxCheckImage& image) {
    const TcxButtonState state = image.ButtonState;
    TColor face = clWindow;
    if (state == cxbsHot || state == cxbsPressed)
        face = TcxUltraFlatLookAndFeelPainter::Instance().ButtonFaceColor(state);
    else if (state == cxbsDisabled || IsInactive(image))
        face = clBtnFace;
    const TRect inside = rect.Inflated(-FrameWidth, -FrameWidth);
    canvas.FillColor(inside, face);
    if (!IsTicked(image))
        return;
    const TColor color = image.State == cbsChecked && state != cxbsDisabled ? clBtnText : clBtnShadow;
    PaintTick(canvas, rect, color);
}

// The system draws its own frame too, which is cut off.
void PaintSystemMark(TcxCanvas& canvas, const TRect& rect, const TcxCheckImage& image) {
    const bool disabled = image.ButtonState == cxbsDisabled;
    const TcxClipScope clip(canvas);
    canvas.NarrowClipRect(rect.Inflated(-FrameWidth, -FrameWidth));
    DrawFrameControl(canvas.Wrapped(), rect, TFrameControl::CheckBox,
                     {.Checked = IsTicked(image),
                      .Grayed = disabled || image.State == cbsGrayed,
                      .Pushed = disabled || image.ButtonState == cxbsPressed,
                      .Inactive = disabled ? !IsTicked(image) : IsInactive(image),
                      .Flat = image.BorderStyle != cbs3D});
}

} // namespace

TSize CheckBoxImageSize(TcxCanvas& canvas, const TcxCheckImage& image) {
    if (HasGlyph(image))
        return {image.Glyph->Width() / image.GlyphCount, image.Glyph->Height()};
    constexpr TSize system{CheckCellSize, CheckCellSize};
    constexpr int checkedNormal = 5;
    if (!image.Themed)
        return system;
    return CallGetThemePartSize({AcquireThemeHandle(totButton), BP_CHECKBOX, checkedNormal}, canvas, TS_TRUE,
                                system);
}

void DrawCheckBox(TcxCanvas& canvas, const TRect& rect, const TcxCheckImage& given) {
    if (rect.Empty())
        return;
    TcxCheckImage image = given;
    if (image.State == cbsGrayed && image.NullStyle == nssUnchecked)
        image.State = cbsUnchecked;
    if (HasGlyph(image))
        return PaintGlyphMark(canvas, rect, image);
    if (image.Themed) {
        if (image.BackgroundColor != clNone)
            canvas.FillColor(rect, image.BackgroundColor);
        const int state = image.State * 4 + ThemeStateOfButtonState(image.ButtonState);
        return CallDrawThemeBackground({AcquireThemeHandle(totButton), BP_CHECKBOX, state}, canvas, rect);
    }
    PaintMarkFrame(canvas, rect, image);
    if (image.BorderStyle == cbsUltraFlat)
        PaintUltraFlatMark(canvas, rect, image);
    else
        PaintSystemMark(canvas, rect, image);
}
