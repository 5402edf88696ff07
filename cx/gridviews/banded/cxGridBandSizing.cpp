#include "cxGridBandSizing.h"

#include "Guards.h"
#include "cxGridBandedTableView.h"

// A band

TcxGridBandSizingObject::TcxGridBandSizingObject(TcxGridBandedTableView& view, const TcxGridHitTest& press)
    : TcxCustomGridSizingObject(view, press.Pos), Band_(BandOf(press)) {}

TcxGridBandPlace TcxGridBandSizingObject::Place() const {
    const TcxGridBandPlace* place = View()->Layout()->PlaceOfBand(Band_);
    return place ? *place : TcxGridBandPlace();
}

int TcxGridBandSizingObject::Size() const {
    return Place().Width();
}

int TcxGridBandSizingObject::LimitSize(int size) const {
    const TcxGridBandPlace place = Place();
    return std::min(std::max(size, place.MinWidth), place.MaxWidth);
}

TRect TcxGridBandSizingObject::SizingLineBounds(int size) const {
    const TcxGridBandPlace place = Place();
    if (place.Bounds.Empty())
        return {};
    const int right = place.Bounds.Right + size - place.Width();
    return {right - 2, place.Bounds.Top, right, View()->Layout()->RowsArea.Bottom};
}

void TcxGridBandSizingObject::ApplySize(int size) {
    auto* view = static_cast<TcxGridBandedTableView*>(View());
    if (!Band_)
        return;
    WhileAlive(
        view, [&] { Band_->SetWidthWhileSizing(size); },
        [&] {
            if (Band_)
                view->OnBandSizeChanged(view, Band_);
        });
}

// The lines of a column

TcxGridColumnVertSizingObject::TcxGridColumnVertSizingObject(TcxGridBandedTableView& view,
                                                             const TcxGridHitTest& press)
    : TcxCustomGridSizingObject(view, press.Pos), Column_(press.Item) {}

TcxGridItemPlace TcxGridColumnVertSizingObject::Place() const {
    const TcxGridItemPlace* place = View()->Layout()->PlaceOf(Column_);
    return place ? *place : TcxGridItemPlace();
}

int TcxGridColumnVertSizingObject::LineHeight() const {
    const TcxGridItemPlace place = Place();
    return std::max(place.Header.Bounds.Height() / place.LineCount, 1);
}

int TcxGridColumnVertSizingObject::Size() const {
    return Place().Header.Bounds.Height();
}

int TcxGridColumnVertSizingObject::LimitSize(int size) const {
    const int line = LineHeight();
    return std::max((size + line / 2) / line, 1) * line;
}

TRect TcxGridColumnVertSizingObject::SizingLineBounds(int size) const {
    const TcxGridItemPlace place = Place();
    const TRect& view = View()->Layout()->Bounds;
    const int bottom = place.Header.Bounds.Top + size;
    return place.Header.Bounds.Empty() ? TRect() : TRect{view.Left, bottom - 1, view.Right, bottom};
}

void TcxGridColumnVertSizingObject::ApplySize(int size) {
    auto* column = static_cast<TcxGridBandedColumn*>(Column_.data());
    if (!column)
        return;
    WhileAlive(
        View(), [&] { column->Position()->SetLineCount(size / LineHeight()); },
        [&] {
            if (Column_)
                View()->OnColumnSizeChanged(View(), column);
        });
}
