#include "cxGridBandedTableController.h"

#include "Guards.h"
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
    if (auto* band = BandOf(header))
        band->OnHeaderClick(band);
    else
        TcxGridTableController::PressHeader(header);
}

void TcxGridBandedTableController::FitPart(const TcxGridHitTest& edge) {
    if (auto* band = BandOf(edge))
        band->ApplyBestFit();
    else
        TcxGridTableController::FitPart(edge);
}

// Keys

// Line by line, each across all bands.
std::vector<TcxCustomGridTableItem*> TcxGridBandedTableController::ItemsInFocusOrder() const {
    std::vector<std::pair<int, TcxCustomGridTableItem*>> columns; // with their first lines
    for (const TcxGridBand* band : Table().Bands()->Visible()) {
        int line = 0;
        for (const TcxGridBandRow* row : band->Rows().Visible()) {
            for (TcxGridBandedColumn* column : row->VisibleColumns())
                columns.push_back({line, column});
            line += row->LineCount();
        }
    }
    std::ranges::stable_sort(columns, {}, &std::pair<int, TcxCustomGridTableItem*>::first);
    std::vector<TcxCustomGridTableItem*> items;
    std::ranges::transform(columns, std::back_inserter(items),
                           &std::pair<int, TcxCustomGridTableItem*>::second);
    return items;
}

// The next one above or below the focused one in its band that may take the focus.
TcxGridBandedColumn* TcxGridBandedTableController::ColumnBeside(bool below, bool cycles) const {
    const auto* focused = static_cast<const TcxGridBandedColumn*>(FocusedItem());
    const TcxGridBandRows::TPlace place =
        focused ? focused->Position()->VisiblePlace() : TcxGridBandRows::TPlace();
    if (place.Row < 0)
        return nullptr;
    const auto rows = focused->Position()->Band()->Rows().Visible();
    const int count = int(rows.size());
    for (int step = 1; step < count; ++step) {
        const int row = place.Row + (below ? step : -step);
        if (!cycles && (row < 0 || row >= count))
            return nullptr;
        const auto columns = rows[(row + count) % count]->VisibleColumns();
        if (columns.empty())
            continue;
        TcxGridBandedColumn* column = columns[std::min(place.Col, int(columns.size()) - 1)];
        if (column->FocusingAllowed())
            return column;
    }
    return nullptr;
}

// Up and Down lead through the rows of a band before they leave the record. They enter the next record at the
// near end of the band.
void TcxGridBandedTableController::HandleKey(int& key, TShiftState shift) {
    const bool down = key == VK_DOWN;
    if ((!down && key != VK_UP) || !HasFocusedCells())
        return TcxGridTableController::HandleKey(key, shift);
    if (TcxGridBandedColumn* column = ColumnBeside(down, /*cycles*/ false)) {
        key = 0;
        PutFocusedItem(column);
        return;
    }
    const QPointer<TcxCustomGridTableItem> before = FocusedItem();
    WhileAlive(
        &View(), [&] { return StepRow(down); },
        [&] { return View().IsGridFocusedView() && HasFocusedCells(); }, // else it went into details
        [&] { return FocusedItem() == before; }, // else a new record begins at its first cell
        [&] {
            if (TcxGridBandedColumn* column = ColumnBeside(down, /*cycles*/ true))
                PutFocusedItem(column);
        });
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
