#pragma once

#include "cxGridTableController.h"

class TcxGridBandedColumn;
class TcxGridBandedTableView;

// What the user does with the headers of bands, and how keys lead through cells that stand in several rows.
class TcxGridBandedTableController : public TcxGridTableController {
public:
    explicit TcxGridBandedTableController(TcxGridBandedTableView& view);

    TcxGridBandedTableView& Table() const;

    bool HitTestStartsDrag(const TcxGridHitTest& hit) const override;
    std::unique_ptr<TcxDragAndDropObject> MakeDragObject(const TcxGridHitTest& press) override;

protected:
    std::vector<TcxCustomGridTableItem*> ItemsInFocusOrder() const override;
    void HandleKey(int& key, TShiftState shift) override;
    Owned<TcxGridTableCustomizationForm> MakeCustomizationForm() override;
    void PressHeader(const TcxGridHitTest& header) override;
    void FitPart(const TcxGridHitTest& edge) override;

private:
    TcxGridBandedColumn* ColumnBeside(bool below, bool cycles) const; // null: none
};
