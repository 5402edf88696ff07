#pragma once

#include "cxGridDragOpening.h"
#include "cxGridDragScrolling.h"

class TcxCustomGridTableController;

// What a drag of records, or from another control, does to the records that it passes: it highlights them,
// focuses them, opens them when it rests, and scrolls at the edges.
class TcxGridRecordDragging {
public:
    explicit TcxGridRecordDragging(TcxCustomGridTableController& controller);

    void Over(const TcxGridHitTest& hit, TDragState state);
    void Dropped(const TcxGridHitTest& hit);
    void End(); // or it left

    TcxCustomGridRecord HighlightedRecord() const { return Highlighted_; }

private:
    void Highlight(const TcxCustomGridRecord& record);
    void Focus(const TcxGridHitTest& hit);
    void OpenLater(const TcxGridHitTest& hit);

    TcxCustomGridTableController& Controller_;
    TcxCustomGridRecord Highlighted_;
    TcxGridDragScrolling Scrolling_;
    TcxGridDragOpening Opening_;
};
