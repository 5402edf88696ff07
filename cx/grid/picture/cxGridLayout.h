#pragma once

#include "cxGridHitTest.h"

#include <vector>

// The header of a column with its parts; those that it doesn't show are empty.
struct TcxGridHeaderPlace {
    QPointer<TcxCustomGridTableItem> Item;
    TRect Bounds;
    TRect Text;
    TRect SortMark;
    TRect FilterButton;
    TRect Glyph;
    TRect SizingEdge; // reaches into the next header
};

// The place of a column, the same in all rows. Across, it is where the column is seen, scrolled.
struct TcxGridItemPlace {
    QPointer<TcxCustomGridTableItem> Item;
    TcxGridHeaderPlace Header;
    TRect FooterCell;
    int CellLeft = 0; // the first column's cells begin behind the indents, unlike its header
    int CellRight = 0;
};

enum class TcxGridRowKind { Data, Group, NewItem };

struct TcxGridRowFooterPlace {
    int Level = 0; // of the group that it sums up
    TRect Bounds;
};

struct TcxGridRowPlace {
    TcxCustomGridRecord Record;
    TcxGridRowKind Kind = TcxGridRowKind::Data;
    int Level = 0; // how many indents stand before it
    TRect Bounds;  // with all that belongs to it
    TRect Content; // what the focus frame surrounds: cells and preview, or the text of a group
    TRect Cells;
    TRect Preview;
    TRect ExpandButton;
    TRect Details;
    TRect Separator;
    std::vector<TcxGridRowFooterPlace> Footers;
};

// What a view shows, as rectangles in its site. A builder makes it whole from settings and sizes, and nobody
// changes it: painting and input read it, and whoever changes something has the next one made. Who holds it
// while calling out finds in it rows and columns that have gone since, and skips them.
class TcxGridLayout {
public:
    TRect Bounds;     // inside the frame, without scroll bars
    TRect GroupByBox; // empty when not shown, as the others
    TRect Header;
    TRect Footer;
    TRect FilterBox;
    TRect FilterCloseButton;
    TRect FilterActivateButton;
    TRect FilterCustomizeButton;
    TRect Indicator;
    TRect Navigator;
    TRect RowsArea; // of the records, below the row for a new one

    std::vector<TcxGridItemPlace> Items;          // those that are shown
    std::vector<TcxGridHeaderPlace> GroupHeaders; // in the group-by box
    std::vector<TcxGridRowPlace> Rows;            // that for a new record first

    // Scrolling, clamped
    int TopRow = 0;
    int MaxTopRow = 0;
    int RowCount = 0;        // to scroll through
    int VisibleRowCount = 1; // that are seen whole, at least one
    int LeftPos = 0;
    int DataWidth = 0;

    const TcxGridItemPlace* PlaceOf(const TcxCustomGridTableItem* item) const; // null: not shown
    const TcxGridRowPlace* PlaceOfRow(int rowIndex) const;
    TRect CellBounds(const TcxGridRowPlace& row, const TcxGridItemPlace& item) const;
    int MaxLeftPos() const { return std::max(DataWidth - RowsArea.Width(), 0); }

    TcxGridHitTest HitTestAt(TPoint point) const;
};
