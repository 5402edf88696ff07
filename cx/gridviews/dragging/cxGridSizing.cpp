#include "cxGridSizing.h"

#include "Guards.h"
#include "Overlays.h"
#include "cxGridSite.h"
#include "cxGridTableView.h"

TcxCustomGridSizingObject::TcxCustomGridSizingObject(TcxGridTableView& view, TPoint press)
    : TcxDragAndDropObject(*view.Site()), View_(&view), Press_(press), Point_(press) {}

TcxCustomGridSizingObject::~TcxCustomGridSizingObject() {
    HideLine();
}

int TcxCustomGridSizingObject::NewSize() const {
    const TPoint delta = Point_ - Press_;
    return LimitSize(StartSize_ + (IsHorizontal() ? delta.X : delta.Y));
}

void TcxCustomGridSizingObject::StartDragging() {
    StartSize_ = Size();
    ShowLine();
    TcxDragAndDropObject::StartDragging();
}

void TcxCustomGridSizingObject::TrackDrag(TPoint point, bool& accepted) {
    if (!View_)
        return;
    Point_ = point;
    accepted = true;
    ShowLine();
    TcxDragAndDropObject::TrackDrag(point, accepted);
}

void TcxCustomGridSizingObject::StopDragging(bool accepted) {
    HideLine();
    TcxDragAndDropObject::StopDragging(accepted);
    if (accepted && View_ && NewSize() != StartSize_)
        ApplySize(NewSize());
}

void TcxCustomGridSizingObject::ShowLine() {
    const TRect line = SizingLineBounds(NewSize());
    const TPoint place = Control().ClientToScreen(line.TopLeft());
    if (Line_ != 0)
        return MoveOverlay(Line_, place);
    if (!line.Empty())
        Line_ = ShowInvertedFrame(TRect::Bounds(place.X, place.Y, line.Width(), line.Height()), 1);
}

void TcxCustomGridSizingObject::HideLine() {
    HideOverlay(std::exchange(Line_, 0));
}

// Columns

// Null when the column isn't shown any more.
const TcxGridItemPlace* TcxGridColumnHorzSizingObject::Place() const {
    return View()->Layout()->PlaceOf(Column_);
}

int TcxGridColumnHorzSizingObject::Size() const {
    return Place() ? Place()->HeaderWidth() : 0;
}

int TcxGridColumnHorzSizingObject::LimitSize(int size) const {
    const TcxGridItemPlace* place = Place();
    return place ? std::min(std::max(size, place->MinWidth), place->MaxWidth) : size;
}

TRect TcxGridColumnHorzSizingObject::SizingLineBounds(int size) const {
    const TcxGridItemPlace* place = Place();
    if (!place)
        return {};
    const int right = place->Left + size;
    return {right - 1, place->Header.Bounds.Top, right, View()->Layout()->RowsArea.Bottom};
}

void TcxGridColumnHorzSizingObject::ApplySize(int size) {
    const TcxGridItemPlace* place = Place();
    if (!place)
        return;
    auto* column = static_cast<TcxGridColumn*>(Column_.data());
    WhileAlive(
        View(), [&] { column->SetWidthWhileSizing(size - (place->CellLeft - place->Left)); },
        [&] {
            if (Column_)
                View()->OnColumnSizeChanged(View(), column);
        });
}

// Rows

// Null when the row isn't shown any more.
const TcxGridRowPlace* TcxGridRowSizingObject::Place() const {
    return View()->Layout()->PlaceOfRow(Row_.RowIndex());
}

int TcxGridRowSizingObject::Size() const {
    const TcxGridRowPlace* place = Place();
    return !place                                 ? 0
           : place->Kind == TcxGridRowKind::Group ? place->Content.Height()
                                                  : place->Cells.Height();
}

TRect TcxGridRowSizingObject::SizingLineBounds(int size) const {
    const TcxGridRowPlace* place = Place();
    if (!place)
        return {};
    const TRect& view = View()->Layout()->Bounds;
    const int bottom = place->Bounds.Bottom + size - Size();
    return {view.Left, bottom - 1, view.Right, bottom};
}

void TcxGridRowSizingObject::ApplySize(int size) {
    SetRowHeight(*View(), Row_, size);
}

void SetRowHeight(TcxGridTableView& view, const TcxCustomGridRecord& row, int height) {
    if (row.IsGroupingRow())
        view.OptionsView()->SetGroupRowHeight(height);
    else
        view.OptionsView()->SetDataRowHeight(height);
}
