#include "cxTrackBarThumbs.h"

namespace {

using TPoints = std::vector<TPoint>;

struct TThumbShape {
    TPoints Light;
    TPoints InnerShadow;
    TPoints OuterShadow;
    TPoints Face;
};

// Light falls from the top left, so no shape can be made by turning another one.
TThumbShape ShapeOf(const TRect& rect, TcxThumbTip tip, int half) {
    const auto& [l, t, r, b] = rect;
    switch (tip) {
    case TcxThumbTip::Down:
        return {
            {{r, t}, {l, t}, {l, b - half}, {l + half, b}},
            {{l + half, b - 1}, {r - 1, b - half}, {r - 1, t + 1}},
            {{l + half, b}, {r, b - half}, {r, t}},
            {{r - 1, t + 1},
             {l + 1, t + 1},
             {l + 1, b - half},
             {l + half - 1, b - 1},
             {l + half, b - 1},
             {r - 1, b - half}},
        };
    case TcxThumbTip::Right:
        return {
            {{l, b}, {l, t}, {r - half, t}, {r, t + half}},
            {{l + 1, b}, {r - half, b}, {r - 1, b - half + 1}},
            {{l, b + 1}, {r - half, b + 1}, {r, b - half + 1}},
            {{l + 1, b},
             {l + 1, t + 1},
             {r - half, t + 1},
             {r - 1, t + half},
             {r - 1, t + half + 1},
             {r - half, b}},
        };
    case TcxThumbTip::Up:
        return {
            {{l, b}, {l, t + half}, {l + half, t}},
            {{l + half, t + 1}, {r - 1, t + half}, {r - 1, b - 1}, {l, b - 1}},
            {{l + half, t}, {r, t + half}, {r, b}, {l, b}},
            {{r - 1, b - 1},
             {l + 1, b - 1},
             {l + 1, t + half},
             {l + half - 1, t + 1},
             {l + half, t + 1},
             {r - 1, t + half}},
        };
    default:
        return {
            {{r, t}, {l + half, t}, {l, t + half}},
            {{r - 1, t + 1}, {r - 1, b}, {l + half, b}, {l + 1, b - half + 1}},
            {{r, t}, {r, b + 1}, {l + half, b + 1}, {l, b - half + 1}},
            {{r - 1, b},
             {r - 1, t + 1},
             {l + half, t + 1},
             {l + 1, t + half},
             {l + 1, t + half + 1},
             {l + half, b}},
        };
    }
}

} // namespace

void DrawPointedThumb(TcxCanvas& canvas, const TRect& rect, TcxThumbTip tip, int thumbLength,
                      TcxLookAndFeelKind kind, TColor faceColor) {
    struct TColors {
        TColor Light;
        TColor InnerShadow; // clNone: not drawn
        TColor OuterShadow;
    };
    static constexpr TColors byKind[] = {
        {clBtnHighlight, clNone, clBtnShadow},
        {clBtnHighlight, clBtnShadow, cl3DDkShadow},
        {clWindowText, clNone, clWindowText},
    };
    const TThumbShape shape = ShapeOf(rect, tip, thumbLength / 2);
    canvas.WrappedPen().Color = faceColor;
    canvas.ChangeBrushColor(faceColor);
    canvas.PaintPolygon(shape.Face);

    const auto stroke = [&](const TPoints& points, TColor color) {
        if (color == clNone)
            return;
        canvas.WrappedPen().Color = color;
        canvas.PaintPolyline(points);
        canvas.FillColor(TRect::Bounds(points.back().X, points.back().Y, 1, 1), color);
    };
    const TColors& colors = byKind[kind];
    stroke(shape.Light, colors.Light);
    stroke(shape.InnerShadow, colors.InnerShadow);
    stroke(shape.OuterShadow, colors.OuterShadow);
}
