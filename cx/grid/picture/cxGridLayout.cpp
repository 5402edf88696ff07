#include "cxGridLayout.h"

#include "cxGridCustomTableView.h"
#include "cxGridLevel.h"
#include "cxGridTableItem.h"

namespace {

constexpr int HeaderZoneMargin = 15; // a header may be dropped so far above and below the others

// The rectangle that a row's cell has in a column, between top and bottom of the first.
TRect AcrossColumn(const TRect& room, int left, int right) {
    return {left, room.Top, right, room.Bottom};
}

// The gap between headers at which a point lies: each reaches from the middle of one header to that of the
// next.
template <class T, class F>
int ZoneAt(const std::vector<T>& places, TPoint point, F bounds) {
    return int(std::find_if(places.begin(), places.end(),
                            [&](const T& place) {
                                const TRect rect = bounds(place);
                                return point.X < (rect.Left + rect.Right) / 2;
                            }) -
               places.begin());
}

} // namespace

bool TcxGridHitTest::IsSameAs(const TcxGridHitTest& other) const {
    return HitCode == other.HitCode && GridView == other.GridView && Level == other.Level &&
           Record == other.Record && Item == other.Item && Container == other.Container &&
           Index == other.Index;
}

bool TcxGridHitTest::IsOnRecord() const {
    return HitCode == ghtRecord || HitCode == ghtCell || HitCode == ghtPreview || HitCode == ghtRowIndicator;
}

const TcxGridItemPlace* TcxGridLayout::PlaceOf(const TcxCustomGridTableItem* item) const {
    const auto found = std::find_if(Items.begin(), Items.end(),
                                    [&](const TcxGridItemPlace& place) { return place.Item == item; });
    return item && found != Items.end() ? &*found : nullptr;
}

const TcxGridHeaderPlace* TcxGridLayout::PlaceOfHeader(const TcxCustomGridTableItem* item,
                                                       TcxGridContainer container) const {
    if (container == TcxGridContainer::Header) {
        const TcxGridItemPlace* place = PlaceOf(item);
        return place ? &place->Header : nullptr;
    }
    const auto found = std::ranges::find(GroupHeaders, item, &TcxGridHeaderPlace::Item);
    return container == TcxGridContainer::GroupByBox && found != GroupHeaders.end() ? &*found : nullptr;
}

const TcxGridRowPlace* TcxGridLayout::PlaceOfRow(int rowIndex) const {
    const auto found = std::find_if(Rows.begin(), Rows.end(), [&](const TcxGridRowPlace& place) {
        return place.Record.RowIndex() == rowIndex;
    });
    return found == Rows.end() ? nullptr : &*found;
}

// Cells

// In the row for a new record no indents stand before the first cell.
TRect TcxGridLayout::CellBounds(const TcxGridRowPlace& row, const TcxGridItemPlace& item) const {
    const int left = row.Kind == TcxGridRowKind::NewItem ? item.Left : item.CellLeft;
    return AcrossColumn(row.Cells, left, item.CellRight);
}

// Where only rows have lines, one more ends them at the right.
TcxBorders TcxGridLayout::CellBorders(bool isLast, bool hasBottomLine) const {
    TcxBorders borders;
    borders.setFlag(bRight,
                    GridLines == glBoth || GridLines == glVertical || (GridLines == glHorizontal && isLast));
    borders.setFlag(bBottom, hasBottomLine && (GridLines == glBoth || GridLines == glHorizontal));
    return borders;
}

TRect TcxGridLayout::EditorBounds(const TcxGridRowPlace& row, const TcxGridItemPlace& item) const {
    const TcxBorders borders = CellBorders(item);
    TRect bounds = CellBounds(row, item);
    bounds.Right -= borders & bRight ? 1 : 0;
    bounds.Bottom -= borders & bBottom ? 1 : 0;
    return bounds.Inflated(-1, -1);
}

TRect TcxGridLayout::EditorRoom(const TcxGridRowPlace& row) const {
    const TRect across = AcrossColumn(row.Cells, Scrollable.Left, Scrollable.Right);
    return row.Kind == TcxGridRowKind::NewItem ? across : across.Intersected(RowsArea);
}

TRect TcxGridLayout::IndicatorBounds(const TcxGridRowPlace& row) const {
    return AcrossColumn(row.Bounds, Indicator.Left, Indicator.Right);
}

TRect TcxGridLayout::RowSizingEdge(const TcxGridRowPlace& row) const {
    return {Indicator.Left, row.Bounds.Bottom - 4, Indicator.Right, row.Bounds.Bottom + 4};
}

TRect TcxGridLayout::IndentBounds(const TcxGridRowPlace& row, int level) const {
    const int left = row.Bounds.Left + level * LevelIndent;
    return AcrossColumn(row.Bounds, left, left + LevelIndent);
}

// Zones

int TcxGridLayout::HeaderZoneAt(TPoint point) const {
    TRect zones = Header;
    zones.Right = Scrollable.Right;
    if (Header.Empty() || !zones.Inflated(0, HeaderZoneMargin).Contains(point))
        return -1;
    return ZoneAt(Items, point, [](const TcxGridItemPlace& item) { return item.Header.Bounds; });
}

int TcxGridLayout::GroupByZoneAt(TPoint point) const {
    if (!GroupByBox.Contains(point))
        return -1;
    return ZoneAt(GroupHeaders, point, [](const TcxGridHeaderPlace& header) { return header.Bounds; });
}

// Hit tests

TcxGridHitTest TcxGridLayout::HitTestAt(TPoint point) const {
    TcxGridHitTest hit;
    hit.Pos = point;
    if (Navigator.Contains(point))
        hit.HitCode = ghtNavigator;
    else if (Bounds.Contains(point) && !HitIndicator(hit) && !HitPart(hit))
        std::find_if(Rows.begin(), Rows.end(), [&](const TcxGridRowPlace& row) { return HitRow(row, hit); });
    return hit;
}

bool TcxGridLayout::HitIndicator(TcxGridHitTest& hit) const {
    if (!Indicator.Contains(hit.Pos))
        return false;
    hit.HitCode = ghtIndicator;
    const bool overHeader = Header.Height() > 0 && hit.Pos.Y < Header.Bottom;
    if (overHeader || hit.Pos.Y >= Scrollable.Bottom - Footer.Bounds.Height())
        return true;
    for (const TcxGridRowPlace& row : Rows)
        if (row.CanSizeHeight && RowSizingEdge(row).Contains(hit.Pos)) {
            hit.HitCode = ghtRowSizingEdge;
            hit.Record = row.Record;
            return true;
        }
    for (const TcxGridRowPlace& row : Rows)
        if (IndicatorBounds(row).Contains(hit.Pos)) {
            hit.HitCode = ghtRowIndicator;
            hit.Record = row.Record;
            return true;
        }
    return true;
}

bool TcxGridLayout::HitPart(TcxGridHitTest& hit) const {
    const auto onHeader = [&](const TcxGridHeaderPlace& header) {
        const bool onButton = header.FilterButton.Contains(hit.Pos);
        hit.HitCode = onButton ? ghtColumnHeaderFilterButton : ghtColumnHeader;
        hit.Item = header.Item;
    };
    if (GroupByBox.Contains(hit.Pos)) {
        hit.HitCode = ghtGroupByBox;
        hit.Container = TcxGridContainer::GroupByBox;
        for (const TcxGridHeaderPlace& header : GroupHeaders)
            if (header.Bounds.Contains(hit.Pos))
                onHeader(header);
        return true;
    }
    for (const TcxGridItemPlace& item : Items)
        if (item.Header.SizingEdge.Contains(hit.Pos)) {
            hit.HitCode = ghtColumnHeaderHorzSizingEdge;
            hit.Container = TcxGridContainer::Header;
            hit.Item = item.Item;
            return true;
        }
    if (Header.Contains(hit.Pos)) {
        hit.HitCode = ghtHeader;
        hit.Container = TcxGridContainer::Header;
        for (const TcxGridItemPlace& item : Items)
            if (item.Header.Bounds.Contains(hit.Pos))
                onHeader(item.Header);
        return true;
    }
    if (HitFilterBox(hit))
        return true;
    return HitFooter(Footer, hit);
}

bool TcxGridLayout::HitFilterBox(TcxGridHitTest& hit) const {
    if (!FilterBox.Contains(hit.Pos))
        return false;
    hit.HitCode = FilterCloseButton.Contains(hit.Pos)       ? ghtFilterCloseButton
                  : FilterActivateButton.Contains(hit.Pos)  ? ghtFilterActivateButton
                  : FilterCustomizeButton.Contains(hit.Pos) ? ghtFilterCustomizeButton
                                                            : ghtFilter;
    return true;
}

bool TcxGridLayout::HitFooter(const TcxGridFooterPlace& footer, TcxGridHitTest& hit) const {
    if (!footer.Bounds.Contains(hit.Pos))
        return false;
    const bool ofGroup = footer.Level >= 0;
    hit.HitCode = ofGroup ? ghtGroupFooter : ghtFooter;
    hit.Container = TcxGridContainer::Footer;
    hit.Index = footer.Level;
    for (const TcxGridFooterCellPlace& cell : footer.Cells)
        if (cell.Bounds.Contains(hit.Pos)) {
            hit.HitCode = ofGroup ? ghtGroupFooterCell : ghtFooterCell;
            hit.Item = cell.Item;
        }
    return true;
}

bool TcxGridLayout::HitRow(const TcxGridRowPlace& row, TcxGridHitTest& hit) const {
    if (!row.Bounds.Contains(hit.Pos) || !row.Record)
        return false;
    hit.Record = row.Record;
    for (const TcxGridFooterPlace& footer : row.Footers)
        if (HitFooter(footer, hit))
            return true;
    if (row.ExpandButton.Contains(hit.Pos)) {
        hit.HitCode = ghtExpandButton;
    } else if (hit.Pos.X < row.Bounds.Left + row.Level * LevelIndent) {
        hit.HitCode = ghtRowLevelIndent;
    } else if (row.Preview.Contains(hit.Pos)) {
        hit.HitCode = ghtPreview;
    } else {
        hit.HitCode = ghtRecord;
        if (row.Kind != TcxGridRowKind::Group)
            for (const TcxGridItemPlace& item : Items)
                if (CellBounds(row, item).Contains(hit.Pos)) {
                    hit.HitCode = ghtCell;
                    hit.Item = item.Item;
                }
    }
    return true;
}

// Moves

std::optional<TcxGridLayout::TMove> TcxGridLayout::MoveSince(const TcxGridLayout& old) const {
    if (Bounds != old.Bounds || RowsArea != old.RowsArea || Scrollable != old.Scrollable ||
        DataWidth != old.DataWidth || Items.size() != old.Items.size())
        return {};
    TMove move{Scrollable, old.LeftPos - LeftPos, 0};
    if (TopRow != old.TopRow) {
        move.Area = {Indicator.Left, RowsArea.Top, RowsArea.Right, RowsArea.Bottom};
        const TcxGridRowPlace* row = TopRow > old.TopRow ? old.PlaceOfRow(TopRow) : PlaceOfRow(old.TopRow);
        if (!row)
            return {};
        move.DY = TopRow > old.TopRow ? RowsArea.Top - row->Bounds.Top : row->Bounds.Top - RowsArea.Top;
    }
    if ((move.DX != 0) == (move.DY != 0))
        return {};
    for (const TcxGridRowPlace& row : Rows) {
        const TcxGridRowPlace* before = old.PlaceOfRow(row.Record.RowIndex());
        const bool moves = row.Kind != TcxGridRowKind::NewItem || move.DX != 0;
        if (before && moves && before->Bounds.Moved(move.DX, move.DY) != row.Bounds)
            return {};
    }
    return move;
}
