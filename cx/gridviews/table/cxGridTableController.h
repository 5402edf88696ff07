#pragma once

#include "cxGridCustomTableController.h"
#include "cxGridFilterPopup.h"

class TcxGridTableView;

// What the user does with a table beyond its records: its headers, and scrolling sideways.
class TcxGridTableController : public TcxCustomGridTableController {
public:
    explicit TcxGridTableController(TcxGridTableView& view);

    int LeftPos() const { return LeftPos_; }
    void SetLeftPos(int leftPos);

    void HandleMouseDown(TMouseButton button, TShiftState shift, const TcxGridHitTest& hit) override;
    void HandleMouseUp(TMouseButton button, TShiftState shift, const TcxGridHitTest& hit) override;
    TcxGridCellState StateOf(const TcxGridHitTest& part) const override;

    void DropDownFilter(const TcxGridHitTest& button); // of a header

private:
    TcxGridTableView& Table() const;
    void SortByHeader(TcxCustomGridTableItem* item, TShiftState shift);

    QPointer<TcxCustomGridTableItem> PressedColumn_;
    Owned<TcxGridFilterPopup> FilterPopup_; // from the first time on
    int LeftPos_ = 0;
};
