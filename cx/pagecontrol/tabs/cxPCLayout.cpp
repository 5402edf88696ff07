#include "cxPCLayout.h"

#include <map>
#include <numeric>

namespace {

struct TRange {
    int First = 0;
    int Last = -1;

    int Count() const { return Last - First + 1; }
};

int ExtentOf(const TcxPCLayoutInput& input, const TcxPCTabPlace& tab) {
    return input.Arrangement.Rotate ? input.TabHeight : tab.Width;
}

int Extent(const TcxPCLayoutInput& input, const TcxPCLayout& layout, int tab) {
    return ExtentOf(input, layout.Tabs[size_t(tab)]);
}

// Places the tabs of one row one behind the other, from either end of the strip.
class TRowPlacer {
public:
    TRowPlacer(const TcxPCLayoutInput& input, const TcxPCTabsLayoutData& data, TcxPCLayout& layout)
        : Input_(input), Layout_(layout), Along_(TcxPCAxis::Along(input.Arrangement.TabPosition)) {
        const int start = Along_.Start(data.RowsRect);
        const int end = start + data.AvailableLength - 1;
        const bool reverse = input.Arrangement.IsReverseLayout();
        Direction_ = reverse ? -1 : 1;
        Start_ = reverse ? end : start;
        Limit_ = (reverse ? start : end) * Direction_;
    }

    // Whether all of them show, the last one as a whole.
    bool Place(TRange row) {
        const int least = Input_.Arrangement.Rotate ? Input_.MinVisibleExtent.Y : Input_.MinVisibleExtent.X;
        bool complete = true;
        int place = Start_;
        for (int i = row.First; i <= row.Last; ++i) {
            if (IsBeyond(place, least - 1))
                complete = false;
            const int extent = Extent(Input_, Layout_, i);
            const int farEnd = place + (extent - 1) * Direction_;
            Along_.Of(Layout_.Tabs[size_t(i)].Origin) = std::min(place, farEnd);
            Layout_.LastShownTab = i;
            Layout_.LastTabFullyShown = !IsBeyond(place, extent - 1);
            place = farEnd + (Input_.Gap() + 1) * Direction_;
            if (IsBeyond(place, 0))
                return complete && i == row.Last && Layout_.LastTabFullyShown;
        }
        return complete;
    }

private:
    bool IsBeyond(int place, int distance) const { return place * Direction_ + distance > Limit_; }

    const TcxPCLayoutInput& Input_;
    TcxPCLayout& Layout_;
    TcxPCAxis Along_;
    int Direction_ = 1;
    int Start_ = 0;
    int Limit_ = 0; // compared with places times the direction
};

// Distributes tabs over as many rows as they need.
class TRowBuilder {
public:
    TRowBuilder(const TcxPCLayoutInput& input, TcxPCLayout& layout)
        : Input_(input), Layout_(layout), Length_(input.WithoutNavigator.AvailableLength), Gap_(input.Gap()) {
    }

    void Build() {
        const int last = int(Layout_.Tabs.size()) - 1;
        Layout_.RowCount = 1;
        int runStart = 0;
        for (int i = 0; i <= last; ++i) {
            TcxPCTabPlace& tab = Layout_.Tabs[size_t(i)];
            if (Extent(Input_, Layout_, i) < Length_) {
                AddTab(i);
                continue;
            }
            // A tab as long as a row gets a row to itself.
            if (Used_ != 0)
                OpenRow();
            Balance({runStart, i - 1});
            if (!Input_.Arrangement.Rotate && Input_.MinTabWidth < Length_)
                tab.Width = Length_;
            tab.BaseRow = Layout_.RowCount - 1;
            if (i < last)
                OpenRow();
            runStart = i + 1;
        }
        Balance({runStart, last});
    }

private:
    struct TBreak {
        int LargestFree = 0;
        int Start = 0; // the first tab of the last row
    };

    void OpenRow() {
        ++Layout_.RowCount;
        Used_ = 0;
    }

    void AddTab(int tab) {
        const int extent = Extent(Input_, Layout_, tab);
        if (Used_ + extent > Length_)
            OpenRow();
        Used_ += extent + Gap_;
        Layout_.Tabs[size_t(tab)].BaseRow = Layout_.RowCount - 1;
    }

    // Moves tabs to the next rows so that the emptiest row is as full as can be.
    void Balance(TRange run) {
        if (run.Count() < 2 || (Input_.Arrangement.Rotate && Input_.Arrangement.RaggedRight))
            return;
        const int firstRow = Layout_.Tabs[size_t(run.First)].BaseRow;
        const int rowCount = Layout_.Tabs[size_t(run.Last)].BaseRow - firstRow + 1;
        if (rowCount < 2)
            return;
        RowStarts_.assign(size_t(rowCount), run.First);
        for (int i = run.Last; i >= run.First; --i)
            RowStarts_[size_t(Layout_.Tabs[size_t(i)].BaseRow - firstRow)] = i;
        Ends_.assign(1, 0); // where each tab would end in an endless row
        for (int i = run.First; i <= run.Last; ++i)
            Ends_.push_back(Ends_.back() + Extent(Input_, Layout_, i) + Gap_);
        Breaks_.clear();

        int end = run.Last;
        for (int row = rowCount - 1; row >= 0; --row) {
            const int start = BestBreak(row, end).Start;
            for (int i = start; i <= end; ++i)
                Layout_.Tabs[size_t(i)].BaseRow = firstRow + row;
            end = start - 1;
        }
    }

    int Free(int start, int end) const {
        const int first = RowStarts_[0];
        return Length_ - (Ends_[size_t(end - first + 1)] - Ends_[size_t(start - first)] - Gap_);
    }

    // The best start of this row, which ends with the tab `end`, together with the rows before it.
    TBreak BestBreak(int row, int end) {
        const int first = RowStarts_[0];
        if (row == 0)
            return {Free(first, end), first};
        const auto known = Breaks_.find({row, end});
        if (known != Breaks_.end())
            return known->second;
        int start = std::min(RowStarts_[size_t(row)], end);
        TBreak best{std::max(Free(start, end), BestBreak(row - 1, start - 1).LargestFree), start};
        while (--start >= first + row && Free(start, end) >= 0) {
            const int free = std::max(Free(start, end), BestBreak(row - 1, start - 1).LargestFree);
            if (free < best.LargestFree)
                best = {free, start};
        }
        return Breaks_[{row, end}] = best;
    }

    const TcxPCLayoutInput& Input_;
    TcxPCLayout& Layout_;
    int Length_;
    int Gap_;
    int Used_ = 0; // of the current row

    std::vector<int> RowStarts_; // as the rows were filled
    std::vector<int> Ends_;
    std::map<std::pair<int, int>, TBreak> Breaks_;
};

// Shares what is left of the row among its tabs.
void Justify(const TcxPCLayoutInput& input, TcxPCLayout& layout, TRange row) {
    int total = 0;
    for (int i = row.First; i <= row.Last; ++i)
        total += layout.Tabs[size_t(i)].Width;
    const int free = input.WithoutNavigator.AvailableLength - total - input.Gap() * (row.Count() - 1);
    if (free <= 0 || total <= 0)
        return;
    int rest = free;
    for (int i = row.First; i <= row.Last; ++i) {
        int& width = layout.Tabs[size_t(i)].Width;
        const int share = i == row.Last ? rest : int(qint64(width) * free / total);
        width += share;
        rest -= share;
    }
}

void PlaceRows(const TcxPCLayoutInput& input, const TcxPCTabsLayoutData& data, TcxPCLayout& layout) {
    const TcxPCAxis across = TcxPCAxis::Across(input.Arrangement.TabPosition);
    const int gap = input.RowGap();
    const int step = layout.RowDepth + gap;
    const int rowsStart = across.Start(data.RowsRect);
    const int rowsEnd = across.End(data.RowsRect);
    const int farRowCount = layout.RowCount - layout.NearSideRowCount;
    for (TcxPCTabPlace& tab : layout.Tabs)
        across.Of(tab.Origin) = tab.Row < layout.NearSideRowCount
                                    ? rowsStart + tab.Row * step
                                    : rowsEnd + gap - (layout.RowCount - tab.Row) * step;

    TRect nearArea = data.TabsRect;
    TRect farArea = data.TabsRect;
    int& nearEnd = across.End(nearArea);
    int& farStart = across.Start(farArea);
    nearEnd = std::min(nearEnd, rowsStart + layout.NearSideRowCount * step - gap + data.NearExtraDepth);
    farStart = std::max(farStart, rowsEnd + gap + data.FarExtraDepth - farRowCount * step);
    if (layout.NearSideRowCount > 0 && farRowCount > 0) {
        if (IsNearSide(input.Arrangement.TabPosition))
            farStart = std::max(farStart, std::min(nearEnd + data.SideSeparation, across.End(farArea)));
        else
            nearEnd = std::min(nearEnd, std::max(farStart - data.SideSeparation, across.Start(nearArea)));
    }
    layout.TopLeftTabsArea = layout.NearSideRowCount > 0 ? nearArea : TRect();
    layout.BottomRightTabsArea = farRowCount > 0 ? farArea : TRect();
}

void LayOutSingleLine(const TcxPCLayoutInput& input, TcxPCLayout& layout) {
    const int last = int(layout.Tabs.size()) - 1;
    const int scrolledTo = layout.FirstShownTab;
    layout.RowCount = 1;
    layout.NearSideRowCount = IsNearSide(input.Arrangement.TabPosition) ? 1 : 0;
    layout.FirstShownTab = 0;
    layout.LastShownTab = 0;
    const TcxPCTabsLayoutData* data = &input.WithoutNavigator;
    if (data->AvailableLength <= 0)
        return;
    if (!TRowPlacer(input, *data, layout).Place({0, last})) {
        layout.NavButtons = input.Navigator;
        layout.FirstShownTab = scrolledTo;
        layout.LastShownTab = scrolledTo;
        data = &input.WithNavigator;
        if (data->AvailableLength <= 0)
            return;
        TRowPlacer placer(input, *data, layout);
        int& first = layout.FirstShownTab;
        bool complete = placer.Place({first, last});
        while (complete && first > 0) { // no room stays empty behind the last tab
            complete = placer.Place({first - 1, last});
            if (complete)
                --first;
            else
                placer.Place({first, last});
        }
    }
    layout.RowDepth = CalculateRowDepth(input, layout);
    PlaceRows(input, *data, layout);
}

void LayOutRows(const TcxPCLayoutInput& input, TcxPCLayout& layout) {
    if (input.WithoutNavigator.AvailableLength <= 0)
        return;
    TRowBuilder(input, layout).Build();
    const int count = int(layout.Tabs.size());
    TRowPlacer placer(input, input.WithoutNavigator, layout);
    for (TRange row{0, 0}; row.First < count; row.First = row.Last + 1) {
        row.Last = row.First;
        while (row.Last + 1 < count &&
               layout.Tabs[size_t(row.Last + 1)].BaseRow == layout.Tabs[size_t(row.First)].BaseRow)
            ++row.Last;
        if (!input.Arrangement.Rotate && !input.Arrangement.RaggedRight)
            Justify(input, layout, row);
        placer.Place(row);
    }
    layout.FirstShownTab = 0;
    layout.LastShownTab = count - 1;
    layout.RowDepth = CalculateRowDepth(input, layout);
    ReorderRows(input, layout);
}

} // namespace

int CalculateRowDepth(const TcxPCLayoutInput& input, const TcxPCLayout& layout) {
    if (!input.Arrangement.Rotate)
        return input.TabHeight;
    int depth = 0;
    for (int i = layout.FirstShownTab; i <= layout.LastShownTab; ++i)
        depth = std::max(depth, input.Widths[size_t(i)]);
    const int limit = input.MaxRotatedTabWidth;
    return limit > 0 ? std::min(depth, limit) : depth;
}

TcxPCLayout LayOutTabs(const TcxPCLayoutInput& input) {
    TcxPCLayout layout;
    if (input.Widths.empty())
        return layout;
    for (const int width : input.Widths)
        layout.Tabs.push_back({{}, width});
    layout.FirstShownTab = std::clamp(input.FirstShownTab, 0, int(input.Widths.size()) - 1);
    layout.LastShownTab = layout.FirstShownTab;
    if (input.Arrangement.MultiLine)
        LayOutRows(input, layout);
    else
        LayOutSingleLine(input, layout);
    return layout;
}

void ReorderRows(const TcxPCLayoutInput& input, TcxPCLayout& layout) {
    const TcxPCArrangement& arrangement = input.Arrangement;
    const bool textRunsUp = arrangement.Rotate && !arrangement.TopToBottomText;
    const bool textRunsDown = !arrangement.Rotate && arrangement.TopToBottomText;
    const bool isVertical = TcxPCAxis::Along(arrangement.TabPosition).IsVertical();
    const bool isNear = IsNearSide(arrangement.TabPosition);
    const bool reversed = (isVertical ? textRunsDown : textRunsUp) != !isNear;
    const int count = layout.RowCount;
    for (TcxPCTabPlace& tab : layout.Tabs)
        tab.Row = reversed ? count - 1 - tab.BaseRow : tab.BaseRow;

    layout.NearSideRowCount = count;
    if (input.CurrentTab >= 0 && arrangement.ReordersRows) {
        const int current = layout.Tabs.at(size_t(input.CurrentTab)).Row;
        if (arrangement.ScrollOpposite)
            layout.NearSideRowCount = current + 1;
        else
            for (TcxPCTabPlace& tab : layout.Tabs)
                tab.Row = (tab.Row + count - current - 1) % count;
    }
    if (!isNear) {
        for (TcxPCTabPlace& tab : layout.Tabs)
            tab.Row = count - 1 - tab.Row;
        layout.NearSideRowCount = count - layout.NearSideRowCount;
    }
    PlaceRows(input, input.WithoutNavigator, layout);
}

int FirstShownTabFor(const TcxPCLayoutInput& input, const TcxPCLayout& layout, int tab) {
    if (tab < layout.FirstShownTab)
        return tab;
    if (tab < layout.LastShownTab || (tab == layout.LastShownTab && layout.LastTabFullyShown))
        return layout.FirstShownTab;
    const int available = (layout.NavButtons ? input.WithNavigator : input.WithoutNavigator).AvailableLength;
    int first = tab;
    int length = Extent(input, layout, tab);
    while (first > 0) {
        length += input.Gap() + Extent(input, layout, first - 1);
        if (length > available)
            break;
        --first;
    }
    return first;
}
