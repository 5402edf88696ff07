#include "cxGridCellViewInfo.h"
#include "cxGridTableLayout.h"

#include <gtest/gtest.h>

namespace {

// A table of 400 x 300 with texts 20 high and rows of 25.
struct TSettings : TcxGridTableSettings {
    explicit TSettings(int rowCount, std::initializer_list<int> widths = {100, 100}) {
        Room = {0, 0, 400, 300};
        ScrollBars = {17, 17};
        Painter = &TcxUltraFlatLookAndFeelPainter::Instance();
        HeaderLineHeight = GroupByLineHeight = FooterLineHeight = FilterLineHeight = 20;
        LevelIndent = Painter->ExpandBoxSize() + 6;
        RowCount = rowCount;
        LowestRow = 25;
        Row = [](int, const TcxGridLayout&) { return TcxGridRowSettings{.Height = 25}; };
        GroupSummary = [](const TcxCustomGridTableItem*, int) { return 0; };
        for (const int width : widths)
            Columns.push_back({.Width = width, .MinWidth = 20});
    }
};

std::vector<int> CellWidths(const TcxGridLayout& layout) {
    std::vector<int> widths;
    for (const TcxGridItemPlace& item : layout.Items)
        widths.push_back(item.CellWidth());
    return widths;
}

} // namespace

void PrintTo(const TRect& rect, std::ostream* out) {
    *out << rect.Left << ", " << rect.Top << ", " << rect.Right << ", " << rect.Bottom;
}

TEST(CellViewInfo, KeepsItsTextOffItsBorders) {
    TcxCustomGridCellViewInfo cell;
    cell.Place({10, 10, 110, 30}, bLeft | bTop);
    EXPECT_EQ(cell.InnerBounds, (TRect{11, 11, 110, 30}));
    EXPECT_EQ(cell.TextBounds, (TRect{13, 13, 108, 28}));
    EXPECT_EQ(cell.BorderStrip(bLeft), (TRect{10, 10, 11, 30}));
}

TEST(TableLayout, StacksItsParts) {
    TSettings settings(3);
    settings.HasGroupByBox = settings.HasFooter = settings.HasFilterBox = true;
    settings.IndicatorWidth = 12;
    settings.NewItemRowHeight = 25;
    settings.NewItemRowSeparator = 6;
    const auto layout = BuildTableLayout(settings);
    EXPECT_EQ(layout->GroupByBox, (TRect{0, 0, 400, 42}));
    EXPECT_EQ(layout->Header, (TRect{12, 42, 212, 68}));
    EXPECT_EQ(layout->RowsArea, (TRect{12, 99, 400, 238}));
    EXPECT_EQ(layout->Footer.Bounds, (TRect{12, 238, 212, 270}));
    EXPECT_EQ(layout->FilterBox, (TRect{0, 270, 400, 300}));
    EXPECT_EQ(layout->Indicator, (TRect{0, 42, 12, 270}));
    ASSERT_EQ(layout->Rows.size(), 4u);
    EXPECT_EQ(layout->Rows[0].Bounds, (TRect{12, 68, 212, 99}));
    EXPECT_EQ(layout->Rows[0].Separator, (TRect{12, 93, 212, 99}));
    EXPECT_EQ(layout->Rows[3].Bounds, (TRect{12, 149, 212, 174}));
}

TEST(TableLayout, StepsThroughGroupedColumns) {
    TSettings settings(0);
    settings.HasGroupByBox = true;
    settings.GroupColumns.assign(3, {.CaptionWidth = 40});
    for (const auto& [lineHeight, boxHeight, tops] :
         {std::tuple(13, 53, std::array{8, 17, 26}), {20, 68, {8, 21, 34}}}) {
        settings.GroupByLineHeight = lineHeight;
        const auto layout = BuildTableLayout(settings);
        EXPECT_EQ(layout->GroupByBox.Height(), boxHeight);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(layout->GroupHeaders[i].Bounds.TopLeft(), (TPoint{6 + i * 50, tops[i]}));
    }
}

TEST(TableLayout, KnowsHowFarItScrolls) {
    TSettings settings(30);
    const int header = 26;
    struct TCase {
        int RoomForRows, Top, ExpectedTop, Max, Visible;
        size_t Rows;
    };
    for (const auto& [room, top, expectedTop, max, visible, rows] : {TCase{250, 0, 0, 20, 10, 10},
                                                                     {262, 0, 0, 20, 10, 11},
                                                                     {262, -5, 0, 20, 10, 11},
                                                                     {250, 99, 20, 20, 10, 10},
                                                                     {10, 29, 29, 29, 1, 1},
                                                                     {750, 5, 0, 0, 30, 30}}) {
        settings.Room.Bottom = header + room;
        settings.TopRow = top;
        const auto layout = BuildTableLayout(settings);
        EXPECT_EQ(layout->TopRow, expectedTop);
        EXPECT_EQ(layout->MaxTopRow, max);
        EXPECT_EQ(layout->VisibleRowCount, visible);
        EXPECT_EQ(layout->Rows.size(), rows);
        EXPECT_EQ(layout->HasVerticalBar, max > 0);
    }
    EXPECT_EQ(TableRowsFittingUpTo(settings, 4), 5);
}

TEST(TableLayout, ShowsAScrollBarWhereTheOtherTakesItsRoom) {
    struct TCase {
        int Width, Rows;
        bool Across, Down;
    };
    for (const auto& [width, rows, across, down] : {TCase{400, 10, false, false},
                                                    {401, 10, true, false},
                                                    {390, 11, true, true},
                                                    {383, 11, false, true},
                                                    {401, 11, true, true}}) {
        const auto layout = BuildTableLayout(TSettings(rows, {width}));
        EXPECT_EQ(layout->HasHorizontalBar, across) << width << " x " << rows;
        EXPECT_EQ(layout->HasVerticalBar, down) << width << " x " << rows;
    }
}

TEST(TableLayout, FillsItsWidthWithColumns) {
    TSettings settings(0, {100, 100, 100});
    settings.ColumnAutoWidth = true;
    settings.Room.Right = 300;
    settings.Columns[0].Width = 150;
    settings.Columns[0].KeepsWidth = true;
    const auto layout = BuildTableLayout(settings);
    EXPECT_EQ(CellWidths(*layout), (std::vector{150, 75, 75}));
    EXPECT_EQ(layout->Items[0].MaxWidth, 260);
    EXPECT_EQ(layout->Items[1].MaxWidth, 130);
    EXPECT_EQ(layout->Items[2].MaxWidth, 260);
}

TEST(TableLayout, BeginsTheNavigatorBeforeTheScrollBar) {
    TSettings settings(1);
    settings.NavigatorWidth = 277;
    const auto layout = BuildTableLayout(settings);
    EXPECT_TRUE(layout->HasHorizontalBar);
    EXPECT_EQ(layout->Navigator, (TRect{0, 283, 277, 300}));
    EXPECT_EQ(layout->HitTestAt({276, 299}).HitCode, ghtNavigator);
}

TEST(TableLayout, GivesEachHeaderPartItsPlace) {
    TSettings settings(0);
    TcxGridColumnSettings& column = settings.Columns[0];
    column.HasSizingEdge = column.HasFilterButton = column.HasSortMark = true;
    column.Glyph = {10, 10};
    const TcxGridHeaderPlace header = BuildTableLayout(settings)->Items[0].Header;
    EXPECT_EQ(header.Bounds, (TRect{0, 0, 100, 26}));
    EXPECT_EQ(header.FilterButton, (TRect{82, 3, 97, 23}));
    EXPECT_EQ(header.SortMark, (TRect{66, 9, 82, 17}));
    EXPECT_EQ(header.Glyph, (TRect{3, 8, 13, 18}));
    EXPECT_EQ(header.Text, (TRect{15, 3, 64, 23}));
    EXPECT_EQ(header.SizingEdge, (TRect{96, 0, 104, 26}));
    // So wide that nothing is cut.
    column.CaptionWidth = header.Text.Width();
    EXPECT_EQ(HeaderBestFit(settings.Painter, column), 100);
}

namespace {

// Rows of two groups, one in the other:
//   0 group, 1 group in it, 2 and 3 records, 4 a collapsed group beside it, 5 a collapsed outer group.
TSettings GroupedSettings() {
    TSettings settings(6);
    settings.GroupLevels = 2;
    settings.Row = [](int row, const TcxGridLayout&) {
        static constexpr int levels[] = {0, 1, 2, 2, 1, 0};
        static constexpr int ended[] = {0, 0, 0, 1, 1, 0};
        TcxGridRowSettings settings{.Height = 25};
        settings.Level = levels[row];
        settings.EndedGroups = ended[row];
        settings.Kind = settings.Level < 2 ? TcxGridRowKind::Group : TcxGridRowKind::Data;
        settings.CanExpand = settings.Level < 2;
        settings.IsExpanded = row < 2;
        return settings;
    };
    return settings;
}

} // namespace

TEST(TableLayout, IndentsTheRowsOfGroups) {
    const auto layout = BuildTableLayout(GroupedSettings());
    const int indent = 17;
    EXPECT_EQ(layout->Items[0].Header.Bounds, (TRect{0, 0, 100 + 2 * indent, 26}));
    EXPECT_EQ(layout->Rows[1].Content, (TRect{indent, 51, 234, 76}));
    EXPECT_EQ(layout->Rows[1].ExpandButton, TRect::Bounds(indent + 3, 57, 11, 11));
    EXPECT_EQ(layout->CellBounds(layout->Rows[2], layout->Items[0]), (TRect{2 * indent, 76, 134, 101}));
}

TEST(TableLayout, PlacesSumsBelowTheRowsOfTheirGroups) {
    TSettings settings = GroupedSettings();
    settings.HasGroupFooters = true;
    const auto levels = [&] {
        std::vector<std::vector<int>> levels;
        const auto layout = BuildTableLayout(settings);
        for (const TcxGridRowPlace& row : layout->Rows)
            for (levels.emplace_back(); const TcxGridFooterPlace& footer : row.Footers)
                levels.back().push_back(footer.Level);
        return levels;
    };
    EXPECT_EQ(levels(), (std::vector<std::vector<int>>{{}, {}, {}, {1}, {0}, {}}));
    const TcxGridFooterPlace footer = BuildTableLayout(settings)->Rows[3].Footers[0];
    EXPECT_EQ(footer.Bounds, (TRect{34, 126, 234, 157})); // as far in as the records
    EXPECT_EQ(footer.Cells[1].Bounds, (TRect{136, 128, 231, 154}));
    settings.ShowsCollapsedFooters = true;
    EXPECT_EQ(levels(), (std::vector<std::vector<int>>{{}, {}, {}, {1}, {1, 0}, {0}}));
}

TEST(TableLayout, PutsPreviewsBelowOrAboveTheCells) {
    TSettings settings(2);
    settings.Row = [](int, const TcxGridLayout&) {
        return TcxGridRowSettings{.Height = 25, .PreviewHeight = 40};
    };
    for (const bool onTop : {false, true}) {
        settings.PreviewOnTop = onTop;
        const TcxGridRowPlace row = BuildTableLayout(settings)->Rows[1];
        EXPECT_EQ(row.Bounds, (TRect{0, 91, 200, 156}));
        EXPECT_EQ(row.Cells, onTop ? (TRect{0, 131, 200, 156}) : (TRect{0, 91, 200, 116}));
        EXPECT_EQ(row.Preview, onTop ? (TRect{0, 91, 200, 131}) : (TRect{0, 116, 200, 156}));
    }
}

TEST(TableLayout, LetsDetailsHaveTheRoomThatIsLeft) {
    TSettings settings(4);
    settings.HasDetails = true;
    int detailHeight = 100;
    settings.Row = [](int row, const TcxGridLayout&) {
        return TcxGridRowSettings{.CanExpand = true, .IsExpanded = row == 1, .Height = 25};
    };
    settings.Details = [&](const TcxCustomGridRecord&, TSize room) {
        return TcxGridDetailsSize{{room.Width, std::min(detailHeight, room.Height)},
                                  detailHeight > room.Height};
    };
    const auto whole = BuildTableLayout(settings);
    EXPECT_EQ(whole->Rows[1].Details, (TRect{17, 76, 400, 176}));
    EXPECT_EQ(whole->Rows.size(), 4u);
    EXPECT_EQ(whole->VisibleRowCount, 4);

    detailHeight = 1000;
    const auto cut = BuildTableLayout(settings);
    EXPECT_EQ(cut->Rows[1].Details.Bottom, cut->RowsArea.Bottom);
    EXPECT_EQ(cut->VisibleRowCount, 1);
    EXPECT_EQ(cut->MaxTopRow, 2);
    settings.TopRow = 1; // they can be scrolled to the top, and past them
    EXPECT_EQ(BuildTableLayout(settings)->Rows[0].Details.Top, 51);
}

TEST(TableLayout, TellsWhatLiesUnderAPoint) {
    TSettings settings(0);
    settings.HasGroupByBox = settings.HasFooter = settings.HasFilterBox = settings.HasFilter = true;
    settings.CustomizeText = {90, 20};
    settings.IndicatorWidth = 12;
    settings.GroupColumns.assign(1, {.CaptionWidth = 40, .HasFilterButton = true});
    settings.Columns[0].HasSizingEdge = settings.Columns[0].HasFilterButton = true;
    settings.Columns[0].FooterSummary = 0;
    const auto layout = BuildTableLayout(settings);
    struct TCase {
        TPoint Point;
        TcxGridHitCode Code;
        TcxGridContainer Container;
    };
    using enum TcxGridContainer;
    for (const auto& [point, code, container] : {TCase{{2, 2}, ghtGroupByBox, GroupByBox},
                                                 {{10, 12}, ghtColumnHeader, GroupByBox},
                                                 {{60, 20}, ghtColumnHeaderFilterButton, GroupByBox},
                                                 {{5, 50}, ghtIndicator, None},
                                                 {{20, 50}, ghtColumnHeader, Header},
                                                 {{100, 50}, ghtColumnHeaderFilterButton, Header},
                                                 {{109, 50}, ghtColumnHeaderHorzSizingEdge, Header},
                                                 {{115, 50}, ghtColumnHeaderHorzSizingEdge, Header},
                                                 {{116, 50}, ghtColumnHeader, Header},
                                                 {{300, 50}, ghtNone, None},
                                                 {{50, 150}, ghtNone, None},
                                                 {{50, 245}, ghtFooterCell, Footer},
                                                 {{150, 245}, ghtFooter, Footer},
                                                 {{10, 280}, ghtFilterCloseButton, None},
                                                 {{30, 280}, ghtFilterActivateButton, None},
                                                 {{390, 280}, ghtFilterCustomizeButton, None},
                                                 {{200, 280}, ghtFilter, None},
                                                 {{200, 300}, ghtNone, None}}) {
        const TcxGridHitTest hit = layout->HitTestAt(point);
        EXPECT_EQ(hit.HitCode, code) << point.X << ", " << point.Y;
        EXPECT_EQ(hit.Container, container) << point.X << ", " << point.Y;
    }
}
