#pragma once

#include "cxGridTablePainting.h"

class TcxGridBand;
class TcxGridBandedTableView;

// Paints a table whose columns stand in bands. Fixed bands come first: the others don't draw over them.
class TcxGridBandedTablePainting : public TcxGridTablePainting {
public:
    TcxGridBandedTablePainting(TcxGridBandedTableView& view, const TcxGridLayout& layout, TcxCanvas& canvas);

    // Of a band that is being dragged: neither hot nor pressed.
    void PaintDraggedHeader(const TcxGridBandPlace& band) { PaintBandHeader(band, /*isDragged*/ true); }
    using TcxGridTablePainting::PaintDraggedHeader;

private:
    void PaintHeaders() override;
    void PaintCellsArea(const TcxGridRowPlace& row) override;

    void PaintBand(const TcxGridBandPlace& place, int number);
    void PaintBandHeader(const TcxGridBandPlace& place, bool isDragged = false);
    void PaintBandHeaderContent(const TcxGridBandPlace& place, const TcxCustomGridCellViewInfo& cell);
    bool HasFreeRoom() const;
    void PaintBandArea(const TcxGridRowPlace& row, const TcxGridBandPlace& place);
    void AddInnerLines(const TcxGridRowPlace& row);

    TcxGridBandedTableView& View_;
    const bool HasFreeRoom_;
};
