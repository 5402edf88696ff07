#pragma once

#include "cxGridCellViewInfo.h"

#include "Guards.h"

class TcxCustomGridTableView;
class TcxGridDataCells;
struct TcxGridDataCellRoom;

template <class TView>
using TcxGridDrawEvent = TEvent<TView*, TcxCanvas&, const TcxCustomGridCellViewInfo&, bool& /*done*/>;

// What the paintings of all kinds of views share. A painting is made for one time. Handlers may free the view
// while it runs; then nothing that belonged to it may be touched any more, not even the canvas.
class TcxGridPainting {
protected:
    TcxGridPainting(TcxCustomGridTableView& view, TcxCanvas& canvas);
    ~TcxGridPainting();

    bool ViewGone() const { return Gone_.Fired(); }
    TcxCanvas& Canvas() const { return Canvas_; }

    // Lets a handler draw the cell. If it doesn't, the cell gets the colours and font that the handler left
    // on the canvas. True: the cell is drawn, or the view has gone.
    template <class TView>
    bool DrawnBy(const TcxGridDrawEvent<TView>& event, TView* view, TcxCustomGridCellViewInfo& cell) {
        if (!event.Assigned())
            return false;
        PutParamsOnCanvas(cell.Params);
        bool done = false;
        event(view, Canvas_, cell, done);
        if (ViewGone())
            return true;
        if (!done)
            TakeParamsFromCanvas(cell.Params);
        return done;
    }

    // The value of a record as its editor shows it. False: the view has gone, or what the cell belongs to.
    bool PaintValue(TcxGridDataCells& cells, const TcxCustomGridRecord& record, TcxCustomGridTableItem* item,
                    TcxGridDataCellRoom room, TcxGridHitCode kind, const TBitmap* background);
    bool IsFocusedValue(const TcxCustomGridRecord& record, const TcxCustomGridTableItem* item) const;
    void FillBackground(const TRect& rect, const TcxViewParams& params);
    void PaintCellText(const TcxCustomGridCellViewInfo& cell,
                       quint32 flags = tfSingleLine | tfEndEllipsis); // of TcxTextFlag
    void PaintFocusFrame(const TRect& rect); // a plain one without the keyboard focus, or none
    void CutOut(const TRect& rect) { Canvas_.CutClipRect(rect); }

private:
    void PutParamsOnCanvas(const TcxViewParams& params);
    void TakeParamsFromCanvas(TcxViewParams& params);

    TcxCustomGridTableView& View_;
    TcxCanvas& Canvas_;
    const DestroyGuard Gone_;
    Owned<TFont> HandlerFont_; // that the last handler left
};
