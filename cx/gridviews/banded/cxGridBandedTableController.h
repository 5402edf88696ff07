#pragma once

#include "cxGridTableController.h"

class TcxGridBandedTableView;

// What the user does with the headers of bands.
class TcxGridBandedTableController : public TcxGridTableController {
public:
    explicit TcxGridBandedTableController(TcxGridBandedTableView& view);

    TcxGridBandedTableView& Table() const;

    bool HitTestStartsDrag(const TcxGridHitTest& hit) const override;
    std::unique_ptr<TcxDragAndDropObject> MakeDragObject(const TcxGridHitTest& press) override;

protected:
    Owned<TcxGridTableCustomizationForm> MakeCustomizationForm() override;
    void PressHeader(const TcxGridHitTest& header) override;
    void FitPart(const TcxGridHitTest& edge) override;
};
