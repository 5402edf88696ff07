#include "cxExtendedPainting.h"

TRect Draw3DFrame(TcxCanvas& canvas, const TRect& rect, TColor topLeft, TColor bottomRight) {
    const auto& [left, top, right, bottom] = rect;
    canvas.FillColor({left, top, left + 1, bottom}, topLeft);
    canvas.FillColor({left, top, right, top + 1}, topLeft);
    canvas.FillColor({right - 1, top + 1, right, bottom}, bottomRight);
    canvas.FillColor({left + 1, bottom - 1, right, bottom}, bottomRight);
    return rect.Inflated(-1, -1);
}

void DrawColorBox(TcxCanvas& canvas, const TRect& rect, TColor frameColor, TcxColorBoxContent content,
                  TColor backColor, TColor fillColor) {
    if (rect.Empty())
        return;
    canvas.PaintFrameSides(rect, backColor);
    const TRect box = rect.Inflated(-1, -1);
    const TRect inside = box.Inflated(-1, -1);
    canvas.FillColor(inside, content == TcxColorBoxContent::Color ? fillColor : backColor);
    if (content == TcxColorBoxContent::Hatched) {
        canvas.WrappedBrush().SetColor(fillColor);
        canvas.WrappedBrush().SetStyle(bsDiagCross);
        canvas.Wrapped().FillRect(inside);
        canvas.WrappedBrush().SetStyle(bsSolid);
    }
    canvas.PaintFrameSides(box, frameColor);
}

quint32 MakeVertFlag(TcxEditVertAlignment vert) {
    static constexpr quint32 vertical[] = {tfTop, tfBottom, tfVCenter};
    return vertical[vert];
}

int NormalizedAngle(int angle) {
    return (angle % 360 + 360) % 360;
}

bool SetRotatedFont(TcxCanvas& canvas, const TFont& font, int angle) {
    canvas.ReplaceFont(font);
    const bool isTrueType = IsTrueType(font);
    if (isTrueType && NormalizedAngle(angle) != 0)
        canvas.WrappedFont().SetOrientation(NormalizedAngle(angle) * 10);
    return isTrueType;
}
