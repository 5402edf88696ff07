#pragma once

#include "cxGridDataCells.h"
#include "cxGridLayout.h"
#include "cxGridPainting.h"
#include "cxLookAndFeelPainters.h"

class TcxGridColumn;
class TcxGridTableView;

TcxButtonState ButtonStateOf(TcxGridCellState state);
TcxDrawBackground FilledWith(const TBitmap* bitmap); // null: the painter decides
TcxGridDataCellRoom PreviewRoom(const TcxGridTableView& view, const TcxGridLayout& layout,
                                const TcxGridRowPlace& row);

// Paints the picture of a table once. What it has painted is cut out, so that no cell draws over the header.
//
//   cxGridTablePainting.cpp      what stands around the rows
//   cxGridTablePaintingRows.cpp  the rows
class TcxGridTablePainting : protected TcxGridPainting {
public:
    TcxGridTablePainting(TcxGridTableView& view, const TcxGridLayout& layout, TcxCanvas& canvas);
    virtual ~TcxGridTablePainting() = default;

    void Run();

    // Of a column that is being dragged: neither hot nor pressed.
    void PaintDraggedHeader(const TcxGridHeaderPlace& header, TcxGridContainer container);

protected:
    virtual void PaintHeaders();                           // before or after what lies below them
    virtual void PaintCellsArea(const TcxGridRowPlace&) {} // what no cell covers

    void PaintHeader(const TcxGridItemPlace& item);
    // Paints only in `room`, since fixed bands may lie over a column. Later paintings leave that area alone.
    template <class F>
    void PaintInRoom(const TRect& bounds, const TRect& room, F paint) {
        const TRect seen = bounds.Intersected(room);
        {
            const TcxClipScope clip(Canvas());
            Canvas().NarrowClipRect(seen);
            paint();
        }
        if (!ViewGone())
            CutOut(seen);
    }

    TcxCustomGridCellViewInfo MakeCell(TcxGridHitCode kind, const TRect& bounds,
                                       const TcxViewParams& params) const;
    TcxContentParams ContentOf(const TcxCustomGridCellViewInfo& cell) const;
    TcxViewParams WithBitmap(TcxViewParams params, int bitmap) const;
    void AddLine(const TRect& line, const TRect& room); // drawn at the end, over all cells
    void AddLines(const TcxCustomGridCellViewInfo& cell, const TRect& room);

    const TcxGridLayout& Layout_;
    const TcxPainter Painter_;

private:
    // Parts
    void PaintGroupByBox();
    void PaintFilterBox();
    void PaintIndicator();
    void PaintHeaderPart();
    void PaintFooterPart();
    void PaintRows();
    void PaintBackground();

    template <class F>
    void PaintPart(TcxCustomGridCellViewInfo& part, bool cellsFirst, F paintCells);
    void PaintPartBackground(TcxCustomGridCellViewInfo& part);
    void PaintHeader(const TcxGridHeaderPlace& place, TcxGridContainer container, bool isDragged = false);
    void PaintHeaderContent(const TcxGridHeaderPlace& place, const TcxCustomGridCellViewInfo& cell,
                            TcxButtonState state);
    void PaintFooter(const TcxGridFooterPlace& footer, const TcxCustomGridRecord& record);
    void PaintFooterCell(const TcxGridFooterPlace& footer, const TcxGridFooterCellPlace& place,
                         const TcxCustomGridRecord& record);
    template <class F>
    void PaintIndicatorItem(const TRect& bounds, int bitmap, const TcxCustomGridRecord& record, F paint);
    TcxIndicatorGlyph GlyphOf(const TcxCustomGridRecord& record) const;

    // Rows
    void PaintRow(const TcxGridRowPlace& row);
    void PaintContent(const TcxGridRowPlace& row);
    void PaintGroupText(const TcxGridRowPlace& row);
    void PaintCells(const TcxGridRowPlace& row);
    void PaintPreview(const TcxGridRowPlace& row);
    void PaintDataCell(const TcxGridRowPlace& row, TcxCustomGridTableItem* item, TcxGridDataCellRoom room,
                       int bitmap, const TRect& seen);
    void PaintEmptyRow(const TcxGridRowPlace& row);
    void PaintExpandColumn(const TcxGridRowPlace& row);
    void PaintBesideDetails(const TcxGridRowPlace& row);
    bool ShowsNewItemInfo(const TcxGridRowPlace& row) const;
    void PaintNewItemInfo(const TcxGridRowPlace& row);
    void PaintRowFooters(const TcxGridRowPlace& row);
    void PaintIndents(const TcxGridRowPlace& row);
    TcxViewParams IndentParams(int level) const;
    void PaintSeparator(const TcxGridRowPlace& row);
    void PaintRecordFocus(const TcxGridRowPlace& row);
    void AddLines(const TcxCustomGridCellViewInfo& cell) { AddLines(cell, Layout_.Bounds); }

    // What drawing a part or a cell needs
    TcxViewParams ParamsOf(int style, int bitmap) const;
    TcxButtonState StateOf(TcxGridHitCode part, TcxCustomGridTableItem* item = nullptr,
                           TcxGridContainer container = TcxGridContainer::None) const;

    TcxGridTableView& View_;
    TcxGridDataCells Cells_;
    std::vector<TRect> Lines_; // drawn at the end, over all cells
};
