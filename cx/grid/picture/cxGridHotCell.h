#pragma once

#include "cxGridDataCells.h"

// The cell under the mouse, while its editor looks different there: buttons light up.
class TcxGridHotCell {
public:
    explicit TcxGridHotCell(TcxCustomGridTableView& view) : View_(view) {}

    void Track(const TcxGridHitTest& hit); // the view may have gone afterwards
    void Leave() { Track({}); }
    bool IsHot() const { return Hit_.HitCode != ghtNone; }

    bool ReactsToMouse(const TcxGridHitTest& hit) const; // a press there is already one on the editor
    TcxEditMouse MouseIn(const TcxCustomGridRecord& record, const TcxCustomGridTableItem* item) const;

private:
    void Compute(const TcxGridHitTest& hit);

    TcxCustomGridTableView& View_;
    TcxGridHitTest Hit_;                     // ghtNone: none is hot
    std::unique_ptr<TcxGridDataCells> Cell_; // how it looks now
};
