#include "cxRadioPainting.h"

#include "cxControlRoutines.h"

static bool IsThemed(const TcxRadioImage& image) {
    return image.Painter == &TcxWinXPLookAndFeelPainter::Instance();
}

TRect RadioGlyphRect(const TcxRadioImage& image) {
    const TSize size = image.Painter->RadioGlyphSize();
    const int indent = IsThemed(image) || image.IsInplace ? 0 : 1;
    const int left =
        image.Alignment == taLeftJustify ? image.Bounds.Right - size.Width : image.Bounds.Left + indent;
    return TRect::Bounds(left, image.Bounds.Top + (image.Bounds.Height() - size.Height) / 2, size.Width,
                         size.Height);
}

// Around the caption, in the room beside the glyph.
static TInsets TextMargins(const TcxRadioImage& image) {
    const bool themed = IsThemed(image);
    if (image.IsInplace)
        return themed ? TInsets{3, 0, 0, 0} : TInsets{5, 0, 1, 0};
    if (image.Alignment != taLeftJustify)
        return {themed ? 3 : 5, -1, image.WordWrap && !themed ? 2 : 0, 0};
    return {themed ? 0 : 2, -1, !image.WordWrap ? 1 : themed ? 3 : 6, 0};
}

static void DrawCaption(TcxCanvas& canvas, const TcxRadioImage& image, const TRect& glyph) {
    TRect room = image.Bounds;
    (image.Alignment == taLeftJustify ? room.Right : room.Left) =
        image.Alignment == taLeftJustify ? glyph.Left : glyph.Right;
    room = image.Direction.Placed(DeflateRectBy(room, TextMargins(image)), image.Bounds);
    const quint32 flags = DirectionFlags(image.Direction) | tfVCenter | tfShowPrefix |
                          (image.WordWrap ? tfNoClip | tfWordBreak : tfSingleLine);
    canvas.WrappedBrush().SetStyle(bsClear);
    canvas.PaintText(image.Caption, room, flags, !image.Engraved);
    canvas.WrappedBrush().SetStyle(bsSolid);
    if (!image.Focused)
        return;
    TRect most = image.IsInplace ? image.Bounds.Inflated(0, -1) : image.Bounds;
    if (image.Alignment == taLeftJustify)
        most.Right = glyph.Left;
    TRect frame = canvas.MeasureTextBounds(image.Caption, room, flags).Inflated(1, 1);
    ++frame.Bottom;
    canvas.PaintFocusFrame(frame.Intersected(image.Direction.Placed(most, image.Bounds)));
}

void DrawRadioButton(TcxCanvas& canvas, const TcxRadioImage& image) {
    const TcxClipScope clip(canvas);
    canvas.NarrowClipRect(image.Bounds);
    if (image.BackgroundColor != clNone)
        canvas.FillColor(image.Bounds, image.BackgroundColor);
    const TRect glyph = RadioGlyphRect(image);
    image.Painter->PaintRadioGlyph(canvas, image.Direction.Placed(glyph, image.Bounds).Left, glyph.Top,
                                   image.State, image.Checked, image.Focused, clDefault, image.Emphasized);
    if (!image.Caption.isEmpty())
        DrawCaption(canvas, image, glyph);
}
