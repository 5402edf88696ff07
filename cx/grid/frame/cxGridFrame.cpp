#include "cxGridFrame.h"

#include "Edges.h"

using namespace cxGridFrame;

static constexpr TInsets InsetsOf(int size, int edges) {
    return {edges & beLeft ? size : 0, edges & beTop ? size : 0, edges & beRight ? size : 0,
            edges & beBottom ? size : 0};
}

TInsets TcxGridFrame::Insets() const {
    const int bevels = Kind == bkNone ? 0 : (int(Inner != bvNone) + int(Outer != bvNone)) * BevelWidth;
    const TInsets edges = InsetsOf(bevels, Edges);
    return {edges.Left + BorderWidth, edges.Top + BorderWidth, edges.Right + BorderWidth,
            edges.Bottom + BorderWidth};
}

void TcxGridFrame::Paint(TCanvas& canvas, TRect rect, TColor color) const {
    static constexpr quint32 styles[] = {0, 0, BF_SOFT, BF_FLAT};
    const TInsets insets = Insets();
    canvas.Brush.SetColor(color);
    for (const TRect& side : {TRect{rect.Left, rect.Top, rect.Left + insets.Left, rect.Bottom},
                              {rect.Right - insets.Right, rect.Top, rect.Right, rect.Bottom},
                              {rect.Left, rect.Top, rect.Right, rect.Top + insets.Top},
                              {rect.Left, rect.Bottom - insets.Bottom, rect.Right, rect.Bottom}})
        canvas.FillRect(side);
    if (Kind == bkNone)
        return;
    for (const TPanelBevel bevel : {Outer, Inner})
        for (int i = 0; bevel != bvNone && i < BevelWidth; ++i) {
            if (bevel == bvSpace) {
                const TInsets space = InsetsOf(1, Edges);
                rect = {rect.Left + space.Left, rect.Top + space.Top, rect.Right - space.Right,
                        rect.Bottom - space.Bottom};
            } else {
                DrawEdge(canvas, rect, bevel == bvLowered ? BDR_SUNKENOUTER : BDR_RAISEDINNER,
                         quint32(int(Edges)) | styles[Kind] | BF_ADJUST);
            }
        }
}
