#include "Guards.h"
#include "Input.h"
#include "cxControlRoutines.h"
#include "cxGrid.h"
#include "cxGridSite.h"
#include "cxGridSizing.h"
#include "cxGridTablePainting.h"
#include "cxGridTableView.h"

// Headers, edges and buttons under the mouse.

namespace {

bool IsFilterBoxButton(TcxGridHitCode code) {
    return code == ghtFilterCloseButton || code == ghtFilterActivateButton ||
           code == ghtFilterCustomizeButton;
}

bool IsHeader(TcxGridHitCode code) {
    return code == ghtColumnHeader || code == ghtBandHeader;
}

// Where a part is painted that looks different under the mouse.
TRect BoundsOf(const TcxGridLayout& layout, const TcxGridHitTest& part) {
    switch (part.HitCode) {
    case ghtFilterCloseButton:
        return layout.FilterCloseButton;
    case ghtFilterActivateButton:
        return layout.FilterActivateButton;
    case ghtFilterCustomizeButton:
        return layout.FilterCustomizeButton;
    case ghtColumnHeader:
    case ghtColumnHeaderFilterButton: { // a grouped column may have both
        TRect bounds;
        for (const TcxGridContainer container : {TcxGridContainer::GroupByBox, TcxGridContainer::Header})
            if (const TcxGridHeaderPlace* header = layout.PlaceOfHeader(part.Item, container))
                bounds = bounds.United(header->Bounds);
        return bounds;
    }
    case ghtBandHeader:
        if (const TcxGridBandPlace* place = layout.PlaceOfBand(part.Band))
            return place->Header;
        return {};
    default:
        return {};
    }
}

} // namespace

// Looks

TCursor TcxGridTableController::CursorAt(const TcxGridHitTest& hit) const {
    switch (hit.HitCode) {
    case ghtColumnHeaderHorzSizingEdge:
    case ghtBandHeaderSizingEdge:
        return GridHorzSizeCursor;
    case ghtRowSizingEdge:
    case ghtColumnHeaderVertSizingEdge:
        return GridVertSizeCursor;
    default:
        return crDefault;
    }
}

TcxGridCellState TcxGridTableController::StateOf(const TcxGridHitTest& part) const {
    if (FilterPopup_ && FilterPopup_->IsOpenFor(part))
        return TcxGridCellState::Pressed;
    TcxGridHitTest pressed = Pressed_;
    if (part.HitCode == ghtColumnHeader)
        pressed.Container = part.Container; // a grouped column may have two headers
    const bool isPressed = pressed.HitCode != ghtNone && part.IsSameAs(pressed);
    const bool isHot = Hot_.HitCode != ghtNone && part.IsSameAs(Hot_);
    if (isPressed && (isHot || IsHeader(part.HitCode)))
        return TcxGridCellState::Pressed;
    return isPressed || isHot ? TcxGridCellState::Hot : TcxGridCellState::Normal;
}

void TcxGridTableController::MakeHot(const TcxGridHitTest& hit) {
    const bool tracksHeaders = View().ViewLookAndFeelPainter()->SortMarkOption();
    const bool canBeHot = IsFilterBoxButton(hit.HitCode) || hit.HitCode == ghtColumnHeaderFilterButton ||
                          (IsHeader(hit.HitCode) && tracksHeaders);
    const TcxGridHitTest hot = canBeHot ? hit : TcxGridHitTest();
    if (hot.IsSameAs(Hot_))
        return;
    RepaintPart(std::exchange(Hot_, hot));
    RepaintPart(Hot_);
}

void TcxGridTableController::RepaintPart(const TcxGridHitTest& part) {
    if (const auto layout = View().Layout(); layout && part.HitCode != ghtNone)
        View().PostRectInvalidation(BoundsOf(*layout, part));
}

// Presses

void TcxGridTableController::HandleMouseDown(TMouseButton button, TShiftState shift,
                                             const TcxGridHitTest& hit) {
    const bool closedFilter = FilterPopup_ && FilterPopup_->WasClosedBy(hit);
    if (button != mbLeft)
        return TcxCustomGridTableController::HandleMouseDown(button, shift, hit);
    if (hit.HitCode == ghtColumnHeaderFilterButton)
        return closedFilter ? void() : DropDownFilter(hit);
    const bool isDouble = shift.testFlag(ssDouble);
    if (isDouble && (hit.HitCode == ghtColumnHeaderHorzSizingEdge || hit.HitCode == ghtRowSizingEdge ||
                     hit.HitCode == ghtBandHeaderSizingEdge))
        return FitPart(hit);
    if (IsFilterBoxButton(hit.HitCode) || (IsHeader(hit.HitCode) && !isDouble)) {
        Pressed_ = hit;
        MakeHot(hit);
        RepaintPart(Pressed_);
    }
    if (IsHeader(Pressed_.HitCode))
        PressHeader(TcxGridHitTest(Pressed_));
    else
        TcxCustomGridTableController::HandleMouseDown(button, shift, hit);
}

void TcxGridTableController::DropDownFilter(const TcxGridHitTest& button) {
    if (!FilterPopup_)
        FilterPopup_ = NewOwned<TcxGridFilterPopup>(&Table());
    WhileAlive(
        &View(), [&] { FilterPopup_->DropDownFor(button); }, // the release is for the list
        [&] { Editing().ShowEditAlways(); });
}

void TcxGridTableController::PressHeader(const TcxGridHitTest& header) {
    const QPointer column = static_cast<TcxGridColumn*>(header.Item.data());
    if (!column)
        return;
    WhileAlive(
        &Table(), [&] { column->OnHeaderClick(column); },
        [&] {
            if (column)
                Table().OnColumnHeaderClick(&Table(), column);
        });
}

// Fits the width of a column, or the height of a row, to its texts.
void TcxGridTableController::FitPart(const TcxGridHitTest& edge) {
    if (edge.HitCode == ghtRowSizingEdge)
        return SetRowHeight(Table(), edge.Record, 0);
    const QPointer<TcxCustomGridTableItem> item = edge.Item;
    WhileAlive(
        &Table(), [&] { item->FitWidthToContent(); },
        [&] {
            if (item)
                Table().OnColumnSizeChanged(&Table(), static_cast<TcxGridColumn*>(item.data()));
        });
}

// Releases

bool TcxGridTableController::HandleRelease(TMouseButton button, TShiftState shift,
                                           const TcxGridHitTest& hit) {
    const TcxGridHitTest pressed = button == mbLeft ? std::exchange(Pressed_, {}) : TcxGridHitTest();
    RepaintPart(pressed);
    const bool isNear = View().Site() && View().Site()->WithinPressThreshold(hit.Pos.X, hit.Pos.Y);
    bool opens = false;
    WhileAlive(
        &View(), [&] { opens = TcxCustomGridTableController::HandleRelease(button, shift, hit); },
        [&] {
            if (pressed.HitCode == ghtColumnHeader && pressed.Item && isNear &&
                pressed.Item->SortingAllowed())
                SortByHeader(static_cast<TcxGridColumn*>(pressed.Item.data()), shift);
            else if (IsFilterBoxButton(pressed.HitCode) && hit.IsSameAs(pressed))
                ClickFilterBox(pressed.HitCode);
        });
    return opens;
}

// With Shift the column joins those that are sorted by already, with Ctrl it leaves them. The record that is
// edited is saved first, for it is sorted as well.
void TcxGridTableController::SortByHeader(TcxGridColumn* column, TShiftState shift) {
    const QPointer held = column;
    if (!Leave(TcxGridLeave::Record) || !held)
        return;
    const TcxWaitCursor wait;
    TcxCustomDataController* data = View().DataController();
    const int index = column->Index();
    const TcxDataSortOrder old = column->SortOrder();
    TcxGridViewUpdate update(View());
    if (shift.testFlag(ssCtrl)) {
        data->ChangeSortOrder(index, soNone);
    } else {
        if (!shift.testFlag(ssShift) && column->GroupIndex() < 0)
            data->ClearSortOrders(/*keepGroupedItems*/ true);
        data->ChangeSortOrder(index, old == soAscending ? soDescending : soAscending);
    }
    WhileAlive(
        &View(), [&] { update.Close(); }, [&] { ScrollRecordIntoView(data->CurrentRowIndex()); });
}

void TcxGridTableController::ClickFilterBox(TcxGridHitCode button) {
    TcxDataFilterCriteria* filter = View().DataController()->Filter();
    switch (button) {
    case ghtFilterCloseButton:
        return filter->ClearItems();
    case ghtFilterActivateButton:
        return filter->SetActive(!filter->Active());
    case ghtFilterCustomizeButton:
        return View().Filtering()->CustomizeFilter();
    default:
        return;
    }
}

// Moves

bool TcxGridTableController::MakeHitCell(TcxGridDataCells& cells, const TcxGridHitTest& hit) const {
    if (hit.HitCode != ghtPreview)
        return TcxCustomGridTableController::MakeHitCell(cells, hit);
    const auto layout = View().Layout();
    const TcxGridRowPlace* row = layout ? layout->PlaceOfRow(hit.Record.RowIndex()) : nullptr;
    return row && Table().Preview()->Active() && hit.Item == Table().Preview()->Column() &&
           cells.Make(hit.Record, hit.Item, PreviewRoom(Table(), *layout, *row));
}

void TcxGridTableController::HandleMouseMove(TShiftState shift, const TcxGridHitTest& hit) {
    MakeHot(hit);
    TcxCustomGridTableController::HandleMouseMove(shift, hit);
}

void TcxGridTableController::MouseLeftSite() {
    MakeHot({});
    RepaintPart(std::exchange(Pressed_, {}));
    TcxCustomGridTableController::MouseLeftSite();
}
