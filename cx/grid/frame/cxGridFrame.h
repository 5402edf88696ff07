#pragma once

#include "Borders.h"
#include "Panels.h"

namespace cxGridFrame {
Q_NAMESPACE

enum TBevelKind { bkNone, bkTile, bkSoft, bkFlat };
Q_ENUM_NS(TBevelKind)

enum TBevelEdge { beLeft = 1, beTop = 2, beRight = 4, beBottom = 8 };
Q_DECLARE_FLAGS(TBevelEdges, TBevelEdge)
Q_FLAG_NS(TBevelEdges)
Q_DECLARE_OPERATORS_FOR_FLAGS(TBevelEdges)
} // namespace cxGridFrame

// What surrounds a grid outside of its own border: bevels, and within them an empty margin.
struct TcxGridFrame {
    cxGridFrame::TBevelKind Kind = cxGridFrame::bkNone;
    cxGridFrame::TBevelEdges Edges =
        cxGridFrame::beLeft | cxGridFrame::beTop | cxGridFrame::beRight | cxGridFrame::beBottom;
    TPanelBevel Inner = bvRaised;
    TPanelBevel Outer = bvLowered;
    int BevelWidth = 1;
    int BorderWidth = 0;

    TInsets Insets() const;
    void Paint(TCanvas& canvas, TRect rect, TColor color) const;
};
