#pragma once

#include "cxClasses.h"
#include "cxGraphics.h"

// What decides where the parts of a lookup grid lie.
struct TcxLookupGridRoom {
    TRect Bounds; // without frame and scroll bar
    int HeaderHeight = 0;
    int RowHeight = 0; // without its line
    TcxGridLines Lines = glBoth;
    int RowCount = 0;
    int TopRow = 0;
};

enum class TcxLookupGridPart { None, Header, Row };
struct TcxLookupGridHit {
    TcxLookupGridPart Part = TcxLookupGridPart::None;
    int Row = -1;
    int Column = -1;
};

// Where headers and rows of a lookup grid lie. All rows are equally high; those that don't fit as a whole at
// the bottom are cut off. Lines lie inside of their columns and below their rows.
class TcxLookupGridLayout {
public:
    TcxLookupGridLayout() = default;
    TcxLookupGridLayout(const TcxLookupGridRoom& room, TcxAutoWidthObject& columns);

    int ColumnCount() const { return int(ColumnEdges_.size()) - 1; }
    TRect HeaderRect(int column) const;

    int TopRow() const { return Room_.TopRow; }
    void ScrollTo(int topRow); // the nearest that leaves no room below while rows lie above
    int LastRow() const;       // of those that can be seen, if only in part
    int VisibleRowCount() const;
    bool IsWhollyVisible(int row) const;
    TRect RowRect(int row) const; // empty when it can't be seen
    TRect RowContent(int row) const;
    TRect CellRect(int row, int column) const; // what its lines leave
    TRect VisibleRowsRect() const;             // of whole rows
    TRect RestBelow() const;
    TRect RestBeside() const;

    int HeightForRows(int count) const { return HeaderHeight() + count * RowStep(); }
    int HeightOfWholeRows(int height) const; // the nearest that cuts no row, and has at least one

    TcxLookupGridHit HitTest(TPoint point) const;

private:
    bool HasColumns() const { return ColumnCount() > 0 && ColumnEdges_.back() > ColumnEdges_.front(); }
    int HeaderHeight() const { return HasColumns() ? Room_.HeaderHeight : 0; }
    int RowStep() const; // 0 without columns
    int RowsTop() const { return Room_.Bounds.Top + HeaderHeight(); }
    int RowsThatFit() const;
    int RowLine(int row) const;
    int ColumnLine(int column) const;

    TcxLookupGridRoom Room_;
    std::vector<int> ColumnEdges_{0};
};
