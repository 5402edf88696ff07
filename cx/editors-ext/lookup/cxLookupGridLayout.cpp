#include "cxLookupGridLayout.h"

TcxLookupGridLayout::TcxLookupGridLayout(const TcxLookupGridRoom& room, TcxAutoWidthObject& columns)
    : Room_(room), ColumnEdges_{room.Bounds.Left} {
    columns.TargetWidth = std::max(room.Bounds.Width(), 0);
    columns.DistributeWidths();
    for (int i = 0; i < columns.Count(); ++i)
        ColumnEdges_.push_back(ColumnEdges_.back() + columns.ItemAt(i).FittedWidth);
    ScrollTo(room.TopRow);
}

// Columns

TRect TcxLookupGridLayout::HeaderRect(int column) const {
    return {ColumnEdges_[column], Room_.Bounds.Top, ColumnEdges_[column + 1], RowsTop()};
}

int TcxLookupGridLayout::ColumnLine(int column) const {
    const bool isLast = column == ColumnCount() - 1;
    return Room_.Lines == glBoth || Room_.Lines == glVertical || (Room_.Lines == glHorizontal && isLast);
}

// Rows

int TcxLookupGridLayout::RowStep() const {
    return HasColumns() ? Room_.RowHeight + (Room_.Lines == glBoth || Room_.Lines == glHorizontal) : 0;
}

int TcxLookupGridLayout::RowsThatFit() const {
    return RowStep() > 0 ? std::max((Room_.Bounds.Bottom - RowsTop()) / RowStep(), 1) : 0;
}

int TcxLookupGridLayout::VisibleRowCount() const {
    return std::min(RowsThatFit(), Room_.RowCount - Room_.TopRow);
}

int TcxLookupGridLayout::LastRow() const {
    const int below = Room_.TopRow + VisibleRowCount();
    const bool cutsOne = VisibleRowCount() > 0 && below < Room_.RowCount &&
                         RowsTop() + VisibleRowCount() * RowStep() < Room_.Bounds.Bottom;
    return cutsOne ? below : below - 1;
}

bool TcxLookupGridLayout::IsWhollyVisible(int row) const {
    return row >= Room_.TopRow && row < Room_.TopRow + VisibleRowCount();
}

// Vertical lines end in one below the last row, unless the grid ends there.
int TcxLookupGridLayout::RowLine(int row) const {
    if (Room_.Lines != glVertical)
        return Room_.Lines != glNone;
    const int bottom = RowsTop() + (row - Room_.TopRow) * RowStep() + Room_.RowHeight;
    return row == Room_.RowCount - 1 && bottom != Room_.Bounds.Bottom;
}

TRect TcxLookupGridLayout::RowRect(int row) const {
    if (row < Room_.TopRow || row > LastRow())
        return {};
    const int top = RowsTop() + (row - Room_.TopRow) * RowStep();
    return {ColumnEdges_.front(), top, ColumnEdges_.back(), top + Room_.RowHeight + RowLine(row)};
}

TRect TcxLookupGridLayout::RowContent(int row) const {
    TRect rect = RowRect(row);
    rect.Right -= ColumnLine(ColumnCount() - 1);
    rect.Bottom -= RowLine(row);
    return rect;
}

TRect TcxLookupGridLayout::CellRect(int row, int column) const {
    const TRect rect = RowContent(row);
    return {ColumnEdges_[column], rect.Top, ColumnEdges_[column + 1] - ColumnLine(column), rect.Bottom};
}

TRect TcxLookupGridLayout::VisibleRowsRect() const {
    if (VisibleRowCount() <= 0)
        return {};
    return {ColumnEdges_.front(), RowsTop(), ColumnEdges_.back(),
            RowRect(Room_.TopRow + VisibleRowCount() - 1).Bottom};
}

TRect TcxLookupGridLayout::RestBelow() const {
    const int top = VisibleRowCount() > 0 ? RowRect(LastRow()).Bottom : RowsTop();
    return {Room_.Bounds.Left, top, Room_.Bounds.Right, Room_.Bounds.Bottom};
}

TRect TcxLookupGridLayout::RestBeside() const {
    return {ColumnEdges_.back(), Room_.Bounds.Top, Room_.Bounds.Right, Room_.Bounds.Bottom};
}

void TcxLookupGridLayout::ScrollTo(int topRow) {
    Room_.TopRow = 0;
    if (RowStep() == 0 || Room_.RowCount == 0)
        return;
    topRow = std::clamp(topRow, 0, Room_.RowCount - 1);
    const bool fillsTheRoom = RowsTop() + (Room_.RowCount - topRow) * RowStep() >= Room_.Bounds.Bottom;
    Room_.TopRow = fillsTheRoom ? topRow : std::max(Room_.RowCount - RowsThatFit(), 0);
}

int TcxLookupGridLayout::HeightOfWholeRows(int height) const {
    if (RowStep() == 0)
        return height;
    const int count = std::min(std::max((height - HeaderHeight()) / RowStep(), 1), Room_.RowCount);
    return HeightForRows(std::max(count, 1));
}

TcxLookupGridHit TcxLookupGridLayout::HitTest(TPoint point) const {
    TcxLookupGridHit hit;
    if (!Room_.Bounds.Contains(point) || !HasColumns())
        return hit;
    for (int i = 0; i < ColumnCount(); ++i)
        if (point.X >= ColumnEdges_[i] && point.X < ColumnEdges_[i + 1])
            hit.Column = i;
    if (hit.Column < 0)
        return hit;
    if (point.Y < RowsTop()) {
        hit.Part = TcxLookupGridPart::Header;
        return hit;
    }
    const int row = Room_.TopRow + (point.Y - RowsTop()) / RowStep();
    if (RowRect(row).Contains(point)) {
        hit.Part = TcxLookupGridPart::Row;
        hit.Row = row;
    }
    return hit;
}
