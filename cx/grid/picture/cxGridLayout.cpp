#include "cxGridLayout.h"

#include "cxGridCustomTableView.h"
#include "cxGridLevel.h"
#include "cxGridTableItem.h"

namespace {

constexpr int HeaderZoneMargin = 15; // a header may be dropped so far above and below the others

// `room`, from `left` to `right` instead of its own edges.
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
           Record == other.Record && Item == other.Item && Band == other.Band &&
           Container == other.Container && Index == other.Index;
}

bool TcxGridHitTest::IsOnRecord() const {
    return HitCode == ghtRecord || HitCode == ghtCell || HitCode == ghtPreview ||
           HitCode == ghtCardRowCaption || HitCode == ghtRowIndicator;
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

const TcxGridRowPlace* TcxGridLayout::FirstRow() const {
    const auto found = std::ranges::find_if(
        Rows, [](const TcxGridRowPlace& row) { return row.Kind != TcxGridRowKind::NewItem; });
    return found == Rows.end() ? nullptr : &*found;
}

int TcxGridLayout::CardsPerStrip() const {
    return std::max(int(std::ranges::count(Rows, 0, &TcxGridRowPlace::CardStrip)), 1);
}

const TcxGridBandPlace* TcxGridLayout::PlaceOfBand(const TCollectionItem* band) const {
    const auto found = std::ranges::find(Bands, band, &TcxGridBandPlace::Band);
    return band && found != Bands.end() ? &*found : nullptr;
}

// Cells

// In the row for a new record no indents stand before the first cell.
TRect TcxGridLayout::CellBounds(const TcxGridRowPlace& row, const TcxGridItemPlace& item) const {
    if (!row.Lines.empty()) {
        const auto line = std::ranges::find(row.Lines, item.Item, &TcxGridCardLinePlace::Item);
        return line == row.Lines.end() ? TRect() : line->Value;
    }
    const int left = row.Kind == TcxGridRowKind::NewItem ? item.Left : item.CellLeft;
    const int line = row.Cells.Height() / LineCount;
    const int top = row.Cells.Top + item.FirstLine * line;
    return {left, top, item.CellRight, top + item.LineCount * line};
}

TRect TcxGridLayout::FocusBounds(const TcxGridRowPlace& row, const TcxGridItemPlace& item) const {
    const auto line = std::ranges::find(row.Lines, item.Item, &TcxGridCardLinePlace::Item);
    return line == row.Lines.end() ? CellBounds(row, item) : line->Bounds();
}

TRect TcxGridLayout::RoomOf(const TcxGridItemPlace& item) const {
    return item.Band >= 0 ? Bands[item.Band].Room : Scrollable;
}

// Between the cells of a record, one below the other, there are lines only if there are some on all sides.
TcxBorders TcxGridLayout::CellBorders(const TcxGridItemPlace& item) const {
    const bool isLast = item.Band < 0 ? &item == &Items.back()
                                      : item.Band + 1 == int(Bands.size()) &&
                                            item.CellRight == Bands.back().Rows[item.BandRow].Right;
    const bool endsRecord = item.FirstLine + item.LineCount == LineCount;
    return CellBorders(isLast, endsRecord || GridLines == glBoth);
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

TRect TcxGridLayout::CellRoom(const TcxGridRowPlace& row, const TcxGridItemPlace& item) const {
    const TRect room = RoomOf(item);
    const TRect across = AcrossColumn(row.Cells, room.Left, room.Right);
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
    if (Header.Height() == 0 || !zones.Inflated(0, HeaderZoneMargin).Contains(point))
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
    else if (Bounds.Contains(point) && !HitCardEdge(hit) && !HitIndicator(hit) && !HitPart(hit))
        for (const TcxGridRowPlace& row : Rows)
            if (HitRow(row, hit))
                break;
    return hit;
}

bool TcxGridLayout::HitIndicator(TcxGridHitTest& hit) const {
    if (!Indicator.Contains(hit.Pos))
        return false;
    hit.HitCode = ghtIndicator;
    const bool overHeader = hit.Pos.Y < Header.Bottom;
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
    if (GroupByBox.Contains(hit.Pos)) {
        hit.HitCode = ghtGroupByBox;
        hit.Container = TcxGridContainer::GroupByBox;
        for (const TcxGridHeaderPlace& header : GroupHeaders)
            HitColumnHeader(header, hit);
        return true;
    }
    return HitHeader(hit, /*marginBelow*/ 0) || HitFilterBox(hit) || HitFooter(Footer, hit);
}

// Sizing edges reach into the next header, and are hit there instead of it.
bool TcxGridLayout::HitHeader(TcxGridHitTest& hit, int marginBelow) const {
    const auto hitEdge = [&](const TcxGridItemPlace& item) {
        const bool isSide = item.Header.SizingEdge.Contains(hit.Pos);
        if (!IsSeenAt(item, hit.Pos) || !(isSide || item.Header.VertSizingEdge.Contains(hit.Pos)))
            return false;
        hit.HitCode = isSide ? ghtColumnHeaderHorzSizingEdge : ghtColumnHeaderVertSizingEdge;
        hit.Item = item.Item;
        return true;
    };
    const auto hitHeader = [&](const TcxGridItemPlace& item) {
        return IsSeenAt(item, hit.Pos) && HitColumnHeader(item.Header, hit);
    };
    const auto hitBand = [&](const TcxGridBandPlace& band) {
        return band.Room.Contains(hit.Pos) && HitBand(band, hit, marginBelow);
    };
    const bool isPart = std::ranges::any_of(Items, hitEdge) || std::ranges::any_of(Items, hitHeader) ||
                        std::ranges::any_of(Bands, hitBand);
    if (!isPart && !Header.Contains(hit.Pos))
        return false;
    if (!isPart)
        hit.HitCode = ghtHeader;
    hit.Container = TcxGridContainer::Header;
    return true;
}

bool TcxGridLayout::HitColumnHeader(const TcxGridHeaderPlace& header, TcxGridHitTest& hit) const {
    if (!header.Bounds.Contains(hit.Pos))
        return false;
    const bool onButton = header.FilterButton.Contains(hit.Pos);
    hit.HitCode = onButton ? ghtColumnHeaderFilterButton : ghtColumnHeader;
    hit.Item = header.Item;
    return true;
}

bool TcxGridLayout::HitBand(const TcxGridBandPlace& band, TcxGridHitTest& hit, int marginBelow) const {
    TRect rows = band.Bounds;
    rows.Top += band.Header.Height();
    rows.Bottom += marginBelow;
    if (band.SizingEdge.Contains(hit.Pos)) {
        hit.HitCode = ghtBandHeaderSizingEdge;
    } else if (band.Header.Contains(hit.Pos)) {
        hit.HitCode = ghtBandHeader;
    } else if (rows.Contains(hit.Pos)) {
        hit.HitCode = ghtBand;
        const auto above = [&](const TRect& row) { return row.Bottom <= hit.Pos.Y; };
        hit.Index = int(std::ranges::count_if(band.Rows, above));
    } else {
        return false;
    }
    hit.Band = band.Band;
    return true;
}

bool TcxGridLayout::IsSeenAt(const TcxGridItemPlace& item, TPoint point) const {
    const TRect room = RoomOf(item);
    return point.X >= room.Left && point.X < room.Right;
}

TcxGridHitTest TcxGridLayout::HeaderHitTestAt(TPoint point, int marginBelow) const {
    TcxGridHitTest hit;
    hit.Pos = point;
    HitHeader(hit, marginBelow);
    return hit;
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
        if (cell.Bounds.Contains(hit.Pos) && IsSeenAt(Items[cell.Place], hit.Pos)) {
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
    if (!row.Lines.empty()) {
        HitCard(row, hit);
    } else if (row.ExpandButton.Contains(hit.Pos)) {
        hit.HitCode = ghtExpandButton;
    } else if (hit.Pos.X < row.Bounds.Left + row.Level * LevelIndent) {
        hit.HitCode = ghtRowLevelIndent;
    } else if (row.Preview.Contains(hit.Pos)) {
        hit.HitCode = ghtPreview;
    } else {
        hit.HitCode = ghtRecord;
        if (row.Kind != TcxGridRowKind::Group)
            for (const TcxGridItemPlace& item : Items)
                if (const TRect cell = CellBounds(row, item);
                    cell.Contains(hit.Pos) && IsSeenAt(item, hit.Pos)) {
                    hit.HitCode = ghtCell;
                    hit.Item = item.Item;
                    hit.Cell = cell;
                }
    }
    return true;
}

bool TcxGridLayout::HitCardEdge(TcxGridHitTest& hit) const {
    const auto edge =
        std::ranges::find_if(CardSizingEdges, [&](const TRect& e) { return e.Contains(hit.Pos); });
    if (edge == CardSizingEdges.end())
        return false;
    hit.HitCode = ghtCardSeparator;
    hit.Index = int(edge - CardSizingEdges.begin());
    return true;
}

void TcxGridLayout::HitCard(const TcxGridRowPlace& card, TcxGridHitTest& hit) {
    hit.HitCode = ghtRecord;
    for (const TcxGridCardLinePlace& line : card.Lines)
        if (line.Caption.Contains(hit.Pos) || line.Value.Contains(hit.Pos)) {
            const bool isCell = line.Value.Contains(hit.Pos);
            hit.HitCode = isCell ? ghtCell : ghtCardRowCaption;
            hit.Item = line.Item;
            hit.Cell = isCell ? line.Value : TRect();
        }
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
    const bool hasFixed = std::ranges::any_of(Bands, &TcxGridBandPlace::IsFixed);
    for (const TcxGridRowPlace& row : Rows) {
        // Groups, indents and previews span fixed and scrolling bands, so they don't move with the latter.
        if (move.DX != 0 && hasFixed &&
            (row.Kind == TcxGridRowKind::Group || row.Level > 0 || !row.Preview.Empty()))
            return {};
        const TcxGridRowPlace* before = old.PlaceOfRow(row.Record.RowIndex());
        const bool moves = row.Kind != TcxGridRowKind::NewItem || move.DX != 0;
        if (!before || !moves)
            continue;
        TRect expected = before->Bounds.Moved(move.DX, move.DY);
        if (move.DX != 0 && hasFixed) {
            expected.Left = row.Bounds.Left;
            expected.Right = row.Bounds.Right;
        }
        if (expected != row.Bounds)
            return {};
    }
    return move;
}
