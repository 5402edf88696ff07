#include "cxGridBandedLayout.h"

#include "cxClasses.h"

#include <numeric>

namespace {

constexpr int EmptyBandWidth = 50;
constexpr int VertSizingEdgeHeight = 8; // half of it below the header

template <class T, class F>
int Sum(const std::vector<T>& items, F measure) {
    return std::transform_reduce(items.begin(), items.end(), 0, std::plus(), measure);
}

template <class T, class F>
int Greatest(const std::vector<T>& items, int least, F measure) {
    for (const T& item : items)
        least = std::max(least, measure(item));
    return least;
}

int LinesOfRow(const TcxGridTableSettings& settings, const std::vector<int>& row) {
    return Greatest(row, 1, [&](int column) { return settings.Columns[column].LineCount; });
}

} // namespace

TcxGridBandedColumnBuilder::TcxGridBandedColumnBuilder(const TcxGridBandedTableSettings& settings)
    : TcxGridTableColumnBuilder(settings), Settings_(settings), IsLeftmost_(settings.Columns.size()) {
    const std::vector<TcxGridBandSettings>& bands = settings.Bands;
    HasFixedLeft_ = !bands.empty() && bands.front().FixedKind == fkLeft;
    HasFixedRight_ = !bands.empty() && bands.back().FixedKind == fkRight;
    if (!bands.empty())
        for (const std::vector<int>& row : bands.front().Rows)
            if (!row.empty())
                IsLeftmost_[row.front()] = true;
}

// Widths. A band has the width that is set, or that of its widest row; each row then fills it.

int TcxGridBandedColumnBuilder::SeparatorOf(int band) const {
    const TcxGridBandFixedKind kind = BandAt(band).FixedKind;
    const int inner = kind == fkLeft ? band + 1 : band - 1; // its neighbour towards the middle
    const bool isInnermost =
        inner < 0 || inner == int(Settings_.Bands.size()) || BandAt(inner).FixedKind != kind;
    return kind != fkNone && isInnermost ? Settings_.SeparatorWidth : 0;
}

int TcxGridBandedColumnBuilder::MinBandWidth(int band) const {
    const int indents = band == 0 ? From_.Indents() : 0;
    return SeparatorOf(band) + Greatest(BandAt(band).Rows, indents, [&](const std::vector<int>& row) {
               return Sum(row, [&](int column) { return MinWidthOf(column); });
           });
}

int TcxGridBandedColumnBuilder::NeededBandWidth(int band) const {
    const TcxGridBandSettings& settings = BandAt(band);
    int width = settings.Width;
    if (width == 0 && settings.Rows.empty())
        width = EmptyBandWidth;
    if (width == 0)
        width = Greatest(settings.Rows, 0, [&](const std::vector<int>& row) {
            return Sum(row, [&](int column) { return From_.Columns[column].Width + IndentsBefore(column); });
        });
    return std::max(width + SeparatorOf(band), MinBandWidth(band));
}

int TcxGridBandedColumnBuilder::Fit(int width) {
    Room_ = width;
    BandWidths_.clear();
    for (int band = 0; band < int(Settings_.Bands.size()); ++band)
        BandWidths_.push_back(NeededBandWidth(band));
    if (From_.ColumnAutoWidth)
        FitBands();
    CellWidths_.assign(From_.Columns.size(), 0);
    for (int band = 0; band < int(Settings_.Bands.size()); ++band)
        for (const std::vector<int>& row : BandAt(band).Rows)
            FitRow(row, BandWidth(band));
    if (BandWidths_.empty() && From_.ColumnAutoWidth)
        return width;
    return std::accumulate(BandWidths_.begin(), BandWidths_.end(), 0);
}

void TcxGridBandedColumnBuilder::FitBands() {
    TcxAutoWidthObject fitting;
    fitting.TargetWidth = Room_;
    for (int band = 0; band < int(BandWidths_.size()); ++band)
        fitting.NewItem(MinBandWidth(band), BandWidths_[band], BandAt(band).KeepsWidth);
    fitting.DistributeWidths();
    for (int band = 0; band < int(BandWidths_.size()); ++band)
        BandWidths_[band] = fitting.ItemAt(band).FittedWidth;
}

void TcxGridBandedColumnBuilder::FitRow(const std::vector<int>& row, int width) {
    TcxAutoWidthObject fitting;
    fitting.TargetWidth = width;
    for (const int column : row)
        fitting.NewItem(MinWidthOf(column), From_.Columns[column].Width + IndentsBefore(column),
                        From_.Columns[column].KeepsWidth);
    fitting.DistributeWidths();
    for (int i = 0; i < fitting.Count(); ++i)
        CellWidths_[row[i]] = fitting.ItemAt(i).FittedWidth - IndentsBefore(row[i]);
}

// Heights

// If rows have several lines, all lines of the header are equally high.
int TcxGridBandedColumnBuilder::ColumnLineHeight() const {
    return From_.LineCount == 1 ? LineHeight() : From_.Painter->HeaderHeightFor(From_.HeaderLineHeight);
}

int TcxGridBandedColumnBuilder::HeaderHeight() const {
    const bool hasRows = std::ranges::any_of(
        Settings_.Bands, [](const TcxGridBandSettings& band) { return !band.Rows.empty(); });
    return Settings_.BandHeaderHeight +
           (From_.HasHeader && hasRows ? From_.LineCount * ColumnLineHeight() : 0);
}

// Places

void TcxGridBandedColumnBuilder::Place(TcxGridLayout& layout) const {
    const auto widthOf = [&](TcxGridBandFixedKind kind) {
        int width = 0;
        for (size_t band = 0; band < BandWidths_.size(); ++band)
            width += Settings_.Bands[band].FixedKind == kind ? BandWidths_[band] : 0;
        return width;
    };
    TRect& between = layout.Scrollable;
    between.Left = std::min(between.Left + widthOf(fkLeft), between.Right);
    if (HasFixedRight_)
        between.Right = std::max(layout.Header.Right - widthOf(fkRight), between.Left);

    layout.Items.resize(From_.Columns.size());
    int left = layout.RowsArea.Left;
    for (int band = 0; band < int(Settings_.Bands.size()); ++band) {
        const TcxGridBandFixedKind kind = BandAt(band).FixedKind;
        const bool isFirst = band == 0 || BandAt(band - 1).FixedKind != kind;
        if (isFirst && kind == fkNone)
            left -= layout.LeftPos;
        if (isFirst && kind == fkRight)
            left = layout.Header.Right - widthOf(fkRight);
        PlaceBand(layout, band, left);
        left = layout.Bands.back().Bounds.Right;
    }
    LimitBandSizing(layout);
}

TcxNeighbors TcxGridBandedColumnBuilder::NeighborsOf(int band) const {
    const auto isBeside = [&](int other) {
        return other >= 0 && other < int(Settings_.Bands.size()) &&
               BandAt(other).FixedKind == BandAt(band).FixedKind;
    };
    TcxNeighbors neighbors;
    neighbors.setFlag(nLeft, isBeside(band - 1));
    neighbors.setFlag(nRight, isBeside(band + 1));
    return neighbors;
}

void TcxGridBandedColumnBuilder::PlaceBand(TcxGridLayout& layout, int band, int left) const {
    const TcxGridBandSettings& settings = BandAt(band);
    TcxGridBandPlace& place = layout.Bands.emplace_back();
    place.Band = settings.Band;
    place.IsFixed = settings.FixedKind != fkNone;
    place.Neighbors = NeighborsOf(band);
    place.Room = layout.Scrollable;
    if (settings.FixedKind == fkLeft)
        place.Room.Left = layout.RowsArea.Left;
    if (place.IsFixed)
        place.Room.Right = layout.RowsArea.Right;
    place.Bounds = {left, layout.Header.Top, left + BandWidths_[band], layout.Header.Bottom};

    TRect inside = place.Bounds;
    place.Separator = place.Bounds;
    if (settings.FixedKind == fkRight)
        inside.Left = place.Separator.Right = place.Bounds.Left + SeparatorOf(band);
    else
        inside.Right = place.Separator.Left = place.Bounds.Right - SeparatorOf(band);
    TRect header = inside;
    header.Bottom = std::min(header.Top + Settings_.BandHeaderHeight, header.Bottom);
    if (Settings_.BandHeaderHeight > 0) {
        const TcxGridHeaderPlace parts =
            PlaceHeader(From_.Painter, {.HasSizingEdge = settings.HasSizingEdge}, header, place.Neighbors);
        place.Header = parts.Bounds;
        place.Text = parts.Text;
        place.SizingEdge = parts.SizingEdge;
    }
    int line = 0;
    for (int row = 0; row < int(settings.Rows.size()); ++row) {
        PlaceRow(layout, band, row, {inside.Left, header.Bottom}, line);
        line += LinesOfRow(From_, settings.Rows[row]);
        LimitColumnSizing(layout, band, settings.Rows[row]);
    }
}

void TcxGridBandedColumnBuilder::PlaceRow(TcxGridLayout& layout, int band, int row, TPoint corner,
                                          int firstLine) const {
    const int lineHeight = From_.HasHeader ? ColumnLineHeight() : 0;
    const auto down = [&](int line) { return std::min(corner.Y + line * lineHeight, layout.Header.Bottom); };
    const std::vector<int>& columns = BandAt(band).Rows[row];
    layout.Bands[band].Rows.push_back({corner.X, down(firstLine), corner.X + BandWidth(band),
                                       down(firstLine + LinesOfRow(From_, columns))});
    int left = corner.X;
    for (const int column : columns) {
        const TcxGridColumnSettings& settings = From_.Columns[column];
        TcxGridItemPlace& place = layout.Items[column];
        place.Item = settings.Item;
        place.Band = band;
        place.BandRow = row;
        place.FirstLine = firstLine;
        place.LineCount = settings.LineCount;
        place.Left = left;
        place.CellLeft = left + IndentsBefore(column);
        place.CellRight = place.CellLeft + CellWidths_[column];

        TcxNeighbors neighbors = layout.Bands[band].Neighbors;
        neighbors.setFlag(nLeft, (neighbors & nLeft) || column != columns.front());
        neighbors.setFlag(nRight, (neighbors & nRight) || column != columns.back());
        const TRect bounds{left, down(firstLine), place.CellRight, down(firstLine + settings.LineCount)};
        place.Header = PlaceHeader(From_.Painter, settings, bounds, neighbors);
        if (settings.HasVertSizingEdge && !bounds.Empty())
            place.Header.VertSizingEdge = TRect::Bounds(left, bounds.Bottom - VertSizingEdgeHeight / 2,
                                                        bounds.Width(), VertSizingEdgeHeight);
        left = place.CellRight;
    }
}

// The widths that the user can give to a band or a column. Those behind it keep at least their smallest
// widths; if it is the last one, those before it do.

namespace {

template <class F, class G>
int RoomBeside(int index, int count, F widthOf, G minWidthOf) {
    int taken = 0;
    for (int i = 0; i < count; ++i)
        if (i != index)
            taken += i < index && index + 1 < count ? widthOf(i) : minWidthOf(i);
    return taken;
}

} // namespace

// A fixed band isn't scrolled, so its sizing edge has to stay in the view.
int TcxGridBandedColumnBuilder::WidestBand(int band) const {
    if (BandAt(band).FixedKind == fkNone)
        return TRect::Farthest;
    int width = Room_ - SeparatorOf(band);
    for (int other = 0; other < int(BandWidths_.size()); ++other)
        width -= other != band && BandAt(other).FixedKind != fkNone ? BandWidths_[other] : 0;
    return width;
}

void TcxGridBandedColumnBuilder::LimitBandSizing(TcxGridLayout& layout) const {
    const int count = int(BandWidths_.size());
    for (int band = 0; band < count; ++band) {
        TcxGridBandPlace& place = layout.Bands[band];
        place.MinWidth = MinBandWidth(band) - SeparatorOf(band);
        place.MaxWidth = std::max(WidestBand(band), place.MinWidth);
        if (!From_.ColumnAutoWidth)
            continue;
        const int others = RoomBeside(
            band, count, [&](int other) { return BandWidths_[other]; },
            [&](int other) { return MinBandWidth(other); });
        place.MaxWidth = std::max(Room_ - others - SeparatorOf(band), place.MinWidth);
    }
}

void TcxGridBandedColumnBuilder::LimitColumnSizing(TcxGridLayout& layout, int band,
                                                   const std::vector<int>& row) const {
    if (row.empty())
        return;
    const bool scrolls = BandAt(band).FixedKind == fkNone;
    const int rowWidth = layout.Items[row.back()].CellRight - layout.Items[row.front()].Left;
    for (int i = 0; i < int(row.size()); ++i) {
        TcxGridItemPlace& place = layout.Items[row[i]];
        place.MinWidth = MinWidthOf(row[i]);
        place.MaxWidth = scrolls
                             ? TRect::Farthest
                             : std::max(WidestBand(band) - (rowWidth - place.HeaderWidth()), place.MinWidth);
        if (BandAt(band).Width == 0)
            continue;
        const int others = RoomBeside(
            i, int(row.size()), [&](int other) { return layout.Items[row[other]].HeaderWidth(); },
            [&](int other) { return MinWidthOf(row[other]); });
        place.MaxWidth = std::max(BandWidth(band) - others, place.MinWidth);
    }
}
