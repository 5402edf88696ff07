#pragma once

#include "cxGridHitTest.h"

#include "cxLookAndFeelPainters.h"

#include <vector>

// The header of a column with its parts; those that it doesn't show are empty.
struct TcxGridHeaderPlace {
    QPointer<TcxCustomGridTableItem> Item;
    TRect Bounds; // may cover the border of the header before it
    TcxNeighbors Neighbors;
    TRect Text;
    TRect SortMark;
    TRect FilterButton;
    TRect Glyph;
    TRect SizingEdge;     // reaches into the next header
    TRect VertSizingEdge; // reaches below it
};

// A band, as the headers show it: its own one above those of its columns, which stand in rows.
struct TcxGridBandPlace {
    QPointer<TCollectionItem> Band;
    bool IsFixed = false; // stays where it is when the others are scrolled
    TRect Room;           // where it is seen, and the cells below it: other bands lie over the rest
    TRect Bounds;         // with the headers of its columns
    TRect Header;         // empty: not shown
    TRect Text;
    TcxNeighbors Neighbors;
    TRect SizingEdge;        // reaches into the next band
    TRect Separator;         // of a fixed band from those that scroll; runs on through the rows
    std::vector<TRect> Rows; // that are shown, also those without columns
    int MinWidth = 0;        // without the separator, while the user sizes it
    int MaxWidth = 0;

    int Width() const { return Bounds.Width() - Separator.Width(); }
};

// The place of a column, the same in all rows. Across, it is where the column is seen, scrolled.
struct TcxGridItemPlace {
    QPointer<TcxCustomGridTableItem> Item;
    TcxGridHeaderPlace Header;
    int Left = 0;
    int CellLeft = 0; // the first column's cells begin behind the indents, unlike its header
    int CellRight = 0;
    int MinWidth = 0; // of the header, while the user sizes it
    int MaxWidth = 0;

    int Band = -1; // among those of the picture
    int BandRow = 0;
    int FirstLine = 0; // of the lines that a row has, down from the top
    int LineCount = 1;

    int HeaderWidth() const { return CellRight - Left; }
    int CellWidth() const { return CellRight - CellLeft; }
};

struct TcxGridFooterCellPlace {
    QPointer<TcxCustomGridTableItem> Item;
    int Place = 0;         // of its column, among those of the picture
    int SummaryIndex = -1; // among the items of the footer or the group
    TRect Bounds;
};

// Sums below the columns: at the end of a view, or of a group.
struct TcxGridFooterPlace {
    int Level = -1; // of the group that it sums up; -1: all
    TRect Bounds;
    TRect Separator;
    std::vector<TcxGridFooterCellPlace> Cells;
};

// What the views below a row take of the room that there is.
struct TcxGridDetailsSize {
    TSize Size;
    bool IsCut = false; // more room would show more
};

// A line of a card: the caption of an item, and beside it the value.
struct TcxGridCardLinePlace {
    QPointer<TcxCustomGridTableItem> Item;
    TRect Caption; // empty: not shown
    TRect Value;

    TRect Bounds() const { return Caption.United(Value); }
};

enum class TcxGridRowKind { Data, Group, NewItem };

struct TcxGridRowPlace {
    TcxCustomGridRecord Record;
    TcxGridRowKind Kind = TcxGridRowKind::Data;
    int Level = 0;       // how many indents stand before it
    int EndedGroups = 0; // how many groups end with this row
    bool IsExpanded = false;
    bool CanSizeHeight = false;
    bool AreDetailsCut = false;

    TRect Bounds;  // with all that belongs to it
    TRect Content; // what the focus frame surrounds: cells and preview, or the text of a group
    TRect Cells;
    TRect Preview;
    TRect ExpandButton;
    TRect Details;   // the view below it, with frame and tabs
    TRect Separator; // from the next row; of the row for a new record its coloured band
    TRect BottomLine;
    std::vector<TcxGridFooterPlace> Footers;

    std::vector<TcxGridCardLinePlace> Lines; // of a card
    int CardStrip = 0;                       // in which column of cards it stands, or in which row
};

// What a view shows, as rectangles in its site. A builder makes it from settings and sizes, and it never
// changes: painting and input read it, and a change in the view has a new one made. Code that calls handlers
// while it holds a layout must skip the rows and columns that have gone meanwhile.
class TcxGridLayout {
public:
    TRect Bounds;     // inside the frame, without scroll bars
    TRect GroupByBox; // empty when not shown, as the others
    TRect GroupByText;
    TRect Header; // as wide as the columns, scrolled with them
    TcxGridFooterPlace Footer;
    TRect FilterBox;
    TRect FilterText;
    TRect FilterCloseButton;
    TRect FilterActivateButton;
    TRect FilterCustomizeButton;
    TRect Indicator;  // beside header, rows and footer
    TRect Navigator;  // in the row of the horizontal scroll bar, which begins behind it
    TRect Scrollable; // what moves sideways: header, rows and footer, between the fixed bands
    TRect RowsArea;   // of the records, below the row for a new one

    std::vector<TcxGridBandPlace> Bands;          // from left to right; empty in views without bands
    std::vector<TcxGridItemPlace> Items;          // those that are shown; in bands the fixed ones first
    std::vector<TcxGridHeaderPlace> GroupHeaders; // in the group-by box
    std::vector<TcxGridRowPlace> Rows;            // that for a new record first

    // Cards stand in columns that follow each other to the right, or in rows that do so downwards.
    bool HasCardColumns = false;
    std::vector<TRect> CardSeparators;
    std::vector<TRect> CardSizingEdges;

    // Scrolling, clamped
    bool HasHorizontalBar = false;
    bool HasVerticalBar = false;
    int TopRow = 0;
    int MaxTopRow = 0;
    int RowCount = 0;        // to scroll through
    int VisibleRowCount = 1; // that are seen whole, at least one
    int LeftPos = 0;
    int DataWidth = 0;
    int RowHeight = 0; // that details without records keep free for one
    int LineCount = 1; // of the cells of a row, one below the other

    TcxGridLines GridLines = glBoth;
    int LevelIndent = 0; // the width of one

    const TcxGridItemPlace* PlaceOf(const TcxCustomGridTableItem* item) const; // null: not shown
    const TcxGridHeaderPlace* PlaceOfHeader(const TcxCustomGridTableItem* item,
                                            TcxGridContainer container) const;
    const TcxGridRowPlace* PlaceOfRow(int rowIndex) const;
    const TcxGridRowPlace* FirstRow() const; // that is seen, but for that of a new record
    int CardsPerStrip() const;               // in the first column or row of cards; at least one
    const TcxGridBandPlace* PlaceOfBand(const TCollectionItem* band) const;
    int MaxLeftPos() const { return std::max(DataWidth - RowsArea.Width(), 0); }

    // Cells
    TRect CellBounds(const TcxGridRowPlace& row, const TcxGridItemPlace& item) const;
    TRect FocusBounds(const TcxGridRowPlace& row, const TcxGridItemPlace& item) const; // on a card the line
    TcxBorders CellBorders(bool isLast, bool hasBottomLine = true) const; // that carry grid lines
    TcxBorders CellBorders(const TcxGridItemPlace& item) const;
    TRect EditorBounds(const TcxGridRowPlace& row, const TcxGridItemPlace& item) const; // not clipped
    TRect CellRoom(const TcxGridRowPlace& row, const TcxGridItemPlace& item) const;     // where it is seen
    TRect RoomOf(const TcxGridItemPlace& item) const; // where the column is seen: others lie over the rest
    TRect IndicatorBounds(const TcxGridRowPlace& row) const;
    TRect RowSizingEdge(const TcxGridRowPlace& row) const; // reaches into the next row's indicator
    TRect IndentBounds(const TcxGridRowPlace& row, int level) const;

    // Where a column that is being dragged would land: before the header with that number. -1: not there.
    int HeaderZoneAt(TPoint point) const;
    int GroupByZoneAt(TPoint point) const;

    TcxGridHitTest HitTestAt(TPoint point) const;
    // The same for headers alone. Those of a band may reach further down than they are painted.
    TcxGridHitTest HeaderHitTestAt(TPoint point, int marginBelow) const;

    // The area that has only moved since `old`, and how far. Nothing: more than that is different.
    struct TMove {
        TRect Area;
        int DX = 0;
        int DY = 0;
    };
    std::optional<TMove> MoveSince(const TcxGridLayout& old) const;

private:
    bool HitPart(TcxGridHitTest& hit) const;
    bool HitHeader(TcxGridHitTest& hit, int marginBelow) const;
    bool HitColumnHeader(const TcxGridHeaderPlace& header, TcxGridHitTest& hit) const;
    bool IsSeenAt(const TcxGridItemPlace& item, TPoint point) const;
    bool HitBand(const TcxGridBandPlace& band, TcxGridHitTest& hit, int marginBelow) const;
    bool HitIndicator(TcxGridHitTest& hit) const;
    bool HitFilterBox(TcxGridHitTest& hit) const;
    bool HitFooter(const TcxGridFooterPlace& footer, TcxGridHitTest& hit) const;
    bool HitRow(const TcxGridRowPlace& row, TcxGridHitTest& hit) const;
    bool HitCardEdge(TcxGridHitTest& hit) const;
    static void HitCard(const TcxGridRowPlace& card, TcxGridHitTest& hit);
};
