#include "cxGridCellViewInfo.h"

void TcxCustomGridCellViewInfo::Place(const TRect& bounds, TcxBorders borders, int borderWidth) {
    const auto width = [&](TcxBorder side) { return borders & side ? borderWidth : 0; };
    Borders = borders;
    BorderWidth = borderWidth;
    Bounds = bounds;
    InnerBounds = {bounds.Left + width(bLeft), bounds.Top + width(bTop), bounds.Right - width(bRight),
                   bounds.Bottom - width(bBottom)};
    TextBounds = InnerBounds.Inflated(-2, -2);
}

// The corners belong to the strips of the sides.
TRect TcxCustomGridCellViewInfo::BorderStrip(TcxBorder side) const {
    switch (side) {
    case bLeft:
        return {Bounds.Left, Bounds.Top, InnerBounds.Left, Bounds.Bottom};
    case bTop:
        return {InnerBounds.Left, Bounds.Top, InnerBounds.Right, InnerBounds.Top};
    case bRight:
        return {InnerBounds.Right, Bounds.Top, Bounds.Right, Bounds.Bottom};
    case bBottom:
        return {InnerBounds.Left, InnerBounds.Bottom, InnerBounds.Right, Bounds.Bottom};
    }
    return {};
}
