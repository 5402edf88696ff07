#include "cxPCLayout.h"

#include <gtest/gtest.h>

#include <random>

// Where tabs go, from numbers alone.

namespace {

// Tabs 20 high with gaps of 2; the navigator takes 30 of the length.
TcxPCLayoutInput Input(int length, std::vector<int> widths, TcxPCArrangement arrangement = {}) {
    TcxPCLayoutInput input;
    input.Arrangement = arrangement;
    input.Navigator = nbBack | nbForward | nbGoDialog;
    const auto data = [&](int available) {
        const TRect rect = TcxPCAxis::Along(arrangement.TabPosition).Rect(0, available, 0, 200);
        return TcxPCTabsLayoutData{.TabsRect = rect, .RowsRect = rect, .AvailableLength = available};
    };
    input.WithoutNavigator = data(length);
    input.WithNavigator = data(length - 30);
    input.Spacing = {2, 2};
    input.MinVisibleExtent = {4, 4};
    input.TabHeight = 20;
    input.Widths = std::move(widths);
    input.MinTabWidth = 10;
    return input;
}

std::vector<int> Along(const TcxPCLayoutInput& input, const TcxPCLayout& layout) {
    std::vector<int> places;
    for (const TcxPCTabPlace& tab : layout.Tabs)
        places.push_back(TcxPCAxis::Along(input.Arrangement.TabPosition).Of(tab.Origin));
    return places;
}

std::vector<int> Rows(const TcxPCLayout& layout) {
    std::vector<int> rows;
    for (const TcxPCTabPlace& tab : layout.Tabs)
        rows.push_back(tab.Row);
    return rows;
}

std::vector<int> Widths(const TcxPCLayout& layout) {
    std::vector<int> widths;
    for (const TcxPCTabPlace& tab : layout.Tabs)
        widths.push_back(tab.Width);
    return widths;
}

using TInts = std::vector<int>;

TEST(TabLayoutTest, OneLineHasButtonsOnlyWhenItDoesNotFit) {
    const TcxPCLayoutInput fits = Input(184, {60, 60, 60});
    const TcxPCLayout whole = LayOutTabs(fits);
    EXPECT_EQ(Along(fits, whole), (TInts{0, 62, 124}));
    EXPECT_EQ(whole.NavButtons, TcxPCNavigatorButtons());
    EXPECT_EQ(whole.TopLeftTabsArea, (TRect{0, 0, 184, 20}));
    EXPECT_TRUE(whole.BottomRightTabsArea.Empty());

    TcxPCLayoutInput narrow = Input(183, {60, 60, 60});
    const TcxPCLayout cut = LayOutTabs(narrow);
    EXPECT_EQ(cut.NavButtons, narrow.Navigator);
    EXPECT_EQ(cut.LastShownTab, 2);
    EXPECT_FALSE(cut.LastTabFullyShown);
    EXPECT_EQ(cut.TopLeftTabsArea, (TRect{0, 0, 153, 20}));

    narrow.FirstShownTab = FirstShownTabFor(narrow, cut, 2);
    const TcxPCLayout scrolled = LayOutTabs(narrow);
    EXPECT_EQ(scrolled.FirstShownTab, 1);
    EXPECT_TRUE(scrolled.LastTabFullyShown);
}

TEST(TabLayoutTest, NoRoomStaysBehindTheLastTab) {
    TcxPCLayoutInput input = Input(160, {60, 60, 60, 60});
    input.FirstShownTab = 3;
    EXPECT_EQ(LayOutTabs(input).FirstShownTab, 2);
    input.WithNavigator = input.WithoutNavigator = Input(500, {}).WithoutNavigator;
    EXPECT_EQ(LayOutTabs(input).FirstShownTab, 0);
}

TEST(TabLayoutTest, NothingShowsWithoutRoom) {
    for (const bool multiLine : {false, true}) {
        const TcxPCLayout layout = LayOutTabs(Input(0, {60, 60}, {.MultiLine = multiLine}));
        EXPECT_TRUE(layout.TopLeftTabsArea.Empty());
        EXPECT_TRUE(layout.BottomRightTabsArea.Empty());
    }
}

TEST(TabLayoutTest, RowsAreAsLongAsTheStrip) {
    const struct {
        TcxPCArrangement Arrangement;
        TInts Widths;
        TInts ExpectedRows;
        TInts ExpectedWidths;
    } cases[] = {
        {{.MultiLine = true}, {60, 60, 60, 60}, {0, 0, 1, 1}, {64, 64, 64, 64}},
        {{.MultiLine = true, .RaggedRight = true}, {60, 60, 60, 60}, {0, 0, 1, 1}, {60, 60, 60, 60}},
        // What a row leaves is shared by width; the last tab takes the rest.
        {{.MultiLine = true}, {20, 40, 40}, {0, 0, 0}, {25, 50, 51}},
        // The last row would hold one tab alone.
        {{.MultiLine = true, .RaggedRight = true}, {40, 40, 40, 40}, {0, 0, 1, 1}, {40, 40, 40, 40}},
        // A long tab has a row of its own, and those before and behind it have theirs.
        {{.MultiLine = true}, {60, 200, 60}, {0, 1, 2}, {130, 130, 130}},
    };
    for (const auto& test : cases) {
        const TcxPCLayout layout = LayOutTabs(Input(130, test.Widths, test.Arrangement));
        EXPECT_EQ(Rows(layout), test.ExpectedRows);
        EXPECT_EQ(Widths(layout), test.ExpectedWidths);
    }
}

TEST(TabLayoutTest, TheCurrentRowLiesAtThePage) {
    const struct {
        TcxTabPosition Position;
        bool ScrollOpposite;
        int CurrentTab;
        TInts ExpectedRows;
        int ExpectedNearRows;
    } cases[] = {
        {tpTop, false, 0, {2, 0, 1}, 3},    {tpTop, true, 0, {0, 1, 2}, 1},
        {tpTop, false, -1, {0, 1, 2}, 3},   {tpBottom, false, 0, {0, 1, 2}, 0},
        {tpBottom, false, 2, {1, 2, 0}, 0}, {tpRight, false, 1, {2, 0, 1}, 0},
        {tpBottom, true, 2, {0, 1, 2}, 2},
    };
    for (const auto& test : cases) {
        TcxPCLayoutInput input =
            Input(50, {50, 50, 50},
                  {.TabPosition = test.Position, .MultiLine = true, .ScrollOpposite = test.ScrollOpposite});
        input.CurrentTab = test.CurrentTab;
        const TcxPCLayout layout = LayOutTabs(input);
        EXPECT_EQ(Rows(layout), test.ExpectedRows) << test.Position << test.CurrentTab;
        EXPECT_EQ(layout.NearSideRowCount, test.ExpectedNearRows) << test.Position << test.CurrentTab;
    }
}

TEST(TabLayoutTest, TurnedTabsAreAsDeepAsTheLongest) {
    TcxPCLayoutInput input = Input(130, {60, 90, 30}, {.Rotate = true});
    EXPECT_EQ(LayOutTabs(input).RowDepth, 90);
    EXPECT_EQ(Along(input, LayOutTabs(input)), (TInts{0, 22, 44}));
    input.MaxRotatedTabWidth = 70;
    EXPECT_EQ(LayOutTabs(input).RowDepth, 70);
    input.Arrangement.TopToBottomText = true; // the first tab is the one at the right
    EXPECT_EQ(Along(input, LayOutTabs(input)), (TInts{110, 88, 66}));
}

// Whatever the sizes: tabs of a row don't overlap, they stay inside, and rows lie side by side. The emptiest
// row is as full as the best of all ways to break the tabs into so many rows.
TEST(TabLayoutTest, RandomRows) {
    std::mt19937 random(1);
    const auto number = [&](int from, int to) { return std::uniform_int_distribution(from, to)(random); };
    for (int round = 0; round < 2000; ++round) {
        const int length = number(20, 300);
        TInts widths(size_t(number(1, 10)));
        for (int& width : widths)
            width = number(10, 150);
        TcxPCArrangement arrangement{.TabPosition = TcxTabPosition(number(0, 3)),
                                     .MultiLine = true,
                                     .RaggedRight = true,
                                     .ScrollOpposite = number(0, 1) == 1};
        arrangement.TopToBottomText = number(0, 1) == 1;
        TcxPCLayoutInput input = Input(length, widths, arrangement);
        input.CurrentTab = number(-1, int(widths.size()) - 1);
        const TcxPCLayout layout = LayOutTabs(input);
        SCOPED_TRACE(round);

        const TcxPCAxis along = TcxPCAxis::Along(arrangement.TabPosition);
        std::vector<TRect> tabs;
        for (const TcxPCTabPlace& tab : layout.Tabs) {
            const int start = along.Of(tab.Origin);
            const int depth = along.Other().Of(tab.Origin);
            const TRect rect = along.Rect(start, start + tab.Width, depth, depth + 20);
            for (const TRect& other : tabs)
                ASSERT_TRUE(rect.Intersected(other).Empty() || layout.RowCount * 22 > 200);
            ASSERT_GE(start, 0);
            ASSERT_LE(start + tab.Width, length);
            tabs.push_back(rect);
        }

        if (*std::ranges::max_element(widths) >= length)
            continue;
        const int count = int(widths.size());
        const auto largestFree = [&](const std::function<bool(int)>& startsRow) {
            int rows = 1, used = 0, largest = 0;
            for (int i = 0; i < count; ++i) {
                if (i > 0 && startsRow(i)) {
                    largest = std::max(largest, length - used);
                    used = 0;
                    ++rows;
                }
                used += widths[size_t(i)] + (used > 0 ? 2 : 0);
                if (used > length)
                    return std::pair(0, -1);
            }
            return std::pair(rows, std::max(largest, length - used));
        };
        int best = INT_MAX;
        for (int breaks = 0; breaks < 1 << (count - 1); ++breaks) {
            const auto [rows, free] = largestFree([&](int i) { return breaks >> (i - 1) & 1; });
            if (rows == layout.RowCount)
                best = std::min(best, free);
        }
        const auto [rows, free] = largestFree(
            [&](int i) { return layout.Tabs[size_t(i)].BaseRow != layout.Tabs[size_t(i - 1)].BaseRow; });
        EXPECT_EQ(rows, layout.RowCount);
        EXPECT_EQ(free, best);
    }
}

} // namespace
