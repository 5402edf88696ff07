#include "cxGridTableController.h"

#include "cxGridSite.h"
#include "cxGridTableView.h"

TcxGridTableController::TcxGridTableController(TcxGridTableView& view) : TcxCustomGridTableController(view) {}

TcxGridTableView& TcxGridTableController::Table() const {
    return static_cast<TcxGridTableView&>(View());
}

void TcxGridTableController::SetLeftPos(int leftPos) {
    View().EnsureLayout();
    if (const auto layout = View().Layout())
        leftPos = std::clamp(leftPos, 0, layout->MaxLeftPos());
    if (std::exchange(LeftPos_, leftPos) != leftPos)
        View().NoteChange(gcScroll);
}

void TcxGridTableController::HandleMouseDown(TMouseButton button, TShiftState shift,
                                             const TcxGridHitTest& hit) {
    const bool closedFilter = FilterPopup_ && FilterPopup_->WasClosedBy(hit);
    if (button == mbLeft && hit.HitCode == ghtColumnHeaderFilterButton && !closedFilter)
        return DropDownFilter(hit);
    PressedColumn_ = button == mbLeft && hit.HitCode == ghtColumnHeader ? hit.Item : nullptr;
    TcxCustomGridTableController::HandleMouseDown(button, shift, hit);
}

void TcxGridTableController::HandleMouseUp(TMouseButton button, TShiftState shift,
                                           const TcxGridHitTest& hit) {
    const QPointer<TcxCustomGridTableItem> pressed = std::exchange(PressedColumn_, nullptr);
    if (button == mbLeft && pressed && View().Site()->WithinPressThreshold(hit.Pos.X, hit.Pos.Y))
        SortByHeader(pressed, shift);
    else
        TcxCustomGridTableController::HandleMouseUp(button, shift, hit);
}

void TcxGridTableController::SortByHeader(TcxCustomGridTableItem* item, TShiftState shift) {
    TcxGridDataController* data = View().DataController();
    const int index = item->Index();
    const TcxDataSortOrder old = data->SortOrderOfItem(index);
    TcxDataUpdate update(*data);
    if (shift & ssCtrl) {
        data->ChangeSortOrder(index, soNone);
    } else {
        if (!(shift & ssShift) && data->Groups().LevelOfItem(index) < 0)
            data->ClearSortOrders(/*keepGroupedItems*/ true);
        data->ChangeSortOrder(index, old == soAscending ? soDescending : soAscending);
    }
    update.Close();
}

// Filters

TcxGridCellState TcxGridTableController::StateOf(const TcxGridHitTest& part) const {
    return FilterPopup_ && FilterPopup_->IsOpenFor(part) ? TcxGridCellState::Pressed
                                                         : TcxCustomGridTableController::StateOf(part);
}

void TcxGridTableController::DropDownFilter(const TcxGridHitTest& button) {
    if (!FilterPopup_)
        FilterPopup_ = NewOwned<TcxGridFilterPopup>(&Table());
    FilterPopup_->DropDownFor(button);
}
