#include "cxGridBandedTableController.h"

#include "cxGridBandMoving.h"
#include "cxGridBandSizing.h"
#include "cxGridBandedCustomizationForm.h"
#include "cxGridBandedTableView.h"

TcxGridBandedTableController::TcxGridBandedTableController(TcxGridBandedTableView& view)
    : TcxGridTableController(view) {}

TcxGridBandedTableView& TcxGridBandedTableController::Table() const {
    return static_cast<TcxGridBandedTableView&>(View());
}

// Headers

void TcxGridBandedTableController::PressHeader(const TcxGridHitTest& header) {
    if (auto* band = BandOf(header); band && header.HitCode == ghtBandHeader)
        band->OnHeaderClick(band);
    else
        TcxGridTableController::PressHeader(header);
}

void TcxGridBandedTableController::FitPart(const TcxGridHitTest& edge) {
    if (auto* band = BandOf(edge); band && edge.HitCode == ghtBandHeaderSizingEdge)
        band->ApplyBestFit();
    else
        TcxGridTableController::FitPart(edge);
}

// Drags

bool TcxGridBandedTableController::HitTestStartsDrag(const TcxGridHitTest& hit) const {
    const auto* band = BandOf(hit);
    switch (hit.HitCode) {
    case ghtBandHeader:
        return band && band->MovingAllowed();
    case ghtBandHeaderSizingEdge:
        return band && band->SizingAllowed();
    case ghtColumnHeaderVertSizingEdge:
        return bool(hit.Item);
    default:
        return TcxGridTableController::HitTestStartsDrag(hit);
    }
}

std::unique_ptr<TcxDragAndDropObject>
TcxGridBandedTableController::MakeDragObject(const TcxGridHitTest& press) {
    switch (press.HitCode) {
    case ghtBandHeader:
        return std::make_unique<TcxGridBandHeaderMovingObject>(Table(), press);
    case ghtBandHeaderSizingEdge:
        return std::make_unique<TcxGridBandSizingObject>(Table(), press);
    case ghtColumnHeaderVertSizingEdge:
        return std::make_unique<TcxGridColumnVertSizingObject>(Table(), press);
    case ghtColumnHeader:
        return std::make_unique<TcxGridBandedColumnHeaderMovingObject>(Table(), press);
    default:
        return TcxGridTableController::MakeDragObject(press);
    }
}

Owned<TcxGridTableCustomizationForm> TcxGridBandedTableController::MakeCustomizationForm() {
    return NewOwned<TcxGridBandedTableCustomizationForm>(&Table());
}
