#include "cxGridBandedLayout.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// Texts are 20 high, so a line of headers is 26 and a row of one line 25.
struct TSettings : TcxGridBandedTableSettings {
    explicit TSettings(int width = 400) {
        Room = {0, 0, width, 300};
        Painter = &TcxUltraFlatLookAndFeelPainter::Instance();
        HeaderLineHeight = FooterLineHeight = 20;
        LevelIndent = Painter->ExpandBoxSize() + 6;
        SeparatorWidth = 2;
        BandHeaderHeight = 26;
        RowCount = 3;
        Row = [this](int, const TcxGridLayout&) { return TcxGridRowSettings{.Height = LineCount * 25}; };
        GroupSummary = [](const TcxCustomGridTableItem*, int) { return -1; };
    }

    // Rows of widths
    TcxGridBandSettings& AddBand(std::vector<std::vector<int>> rows, TcxGridBandFixedKind kind = fkNone) {
        TcxGridBandSettings& band = Bands.emplace_back();
        band.FixedKind = kind;
        for (const std::vector<int>& widths : rows) {
            band.Rows.emplace_back();
            for (const int width : widths) {
                band.Rows.back().push_back(int(Columns.size()));
                Columns.push_back({.Width = width, .MinWidth = 20, .FooterSummary = 0});
            }
        }
        return band;
    }

    std::shared_ptr<const TcxGridLayout> Build() {
        LineCount = 1;
        for (const TcxGridBandSettings& band : Bands) {
            int lines = 0;
            for (const std::vector<int>& row : band.Rows) {
                int high = 1;
                for (const int column : row)
                    high = std::max(high, Columns[column].LineCount);
                lines += high;
            }
            LineCount = std::max(LineCount, lines);
        }
        TcxGridBandedColumnBuilder columns(*this);
        return BuildTableLayout(*this, columns);
    }
};

std::vector<int> CellWidths(const TcxGridLayout& layout) {
    std::vector<int> widths;
    for (const TcxGridItemPlace& item : layout.Items)
        widths.push_back(item.CellWidth());
    return widths;
}

std::vector<std::pair<int, int>> BandEnds(const TcxGridLayout& layout) {
    std::vector<std::pair<int, int>> ends;
    for (const TcxGridBandPlace& band : layout.Bands)
        ends.push_back({band.Bounds.Left, band.Bounds.Right});
    return ends;
}

} // namespace

using TWidths = std::vector<int>;
using TEnds = std::vector<std::pair<int, int>>;

TEST(BandedLayout, SharesTheWidthOfABandAmongItsRows) {
    TSettings settings;
    settings.AddBand({{64, 64, 64}}).Width = 100;
    settings.AddBand({{50, 50}, {300}});
    settings.AddBand({});
    const auto layout = settings.Build();
    EXPECT_EQ(CellWidths(*layout), (TWidths{33, 34, 33, 150, 150, 300}));
    EXPECT_EQ(BandEnds(*layout), (TEnds{{0, 100}, {100, 400}, {400, 450}}));
    EXPECT_EQ(layout->Items[0].MaxWidth, 60);
    EXPECT_EQ(layout->Items[3].MaxWidth, TRect::Farthest);
}

TEST(BandedLayout, FillsTheViewWithBands) {
    TSettings settings(300);
    settings.ColumnAutoWidth = true;
    settings.AddBand({{100}}).Width = 150;
    settings.AddBand({{100}});
    settings.AddBand({{60, 40}});
    settings.Bands[0].KeepsWidth = true;
    const auto layout = settings.Build();
    EXPECT_EQ(CellWidths(*layout), (TWidths{150, 75, 45, 30}));
    EXPECT_EQ(layout->Bands[0].MaxWidth, 240);
    EXPECT_EQ(layout->Bands[1].MaxWidth, 110);
    EXPECT_EQ(layout->Bands[2].MaxWidth, 260);
}

TEST(BandedLayout, KeepsFixedBandsWhereTheyAre) {
    TSettings settings;
    settings.AddBand({{100}}, fkLeft);
    settings.AddBand({{200}});
    settings.AddBand({{200}});
    settings.AddBand({{80}}, fkRight);
    settings.LeftPos = 50;
    const auto layout = settings.Build();
    EXPECT_EQ(BandEnds(*layout), (TEnds{{0, 102}, {52, 252}, {252, 452}, {318, 400}}));
    EXPECT_EQ(layout->Bands[0].Separator, (TRect{100, 0, 102, 52}));
    EXPECT_EQ(layout->Bands[3].Separator, (TRect{318, 0, 320, 52}));
    EXPECT_EQ(layout->Scrollable, (TRect{102, 0, 318, 300}));
    EXPECT_EQ(layout->MaxLeftPos(), 184);
    EXPECT_EQ(layout->Rows[0].Bounds, (TRect{0, 52, 400, 77}));
    EXPECT_EQ(layout->HitTestAt({60, 40}).HitCode, ghtColumnHeader);
    EXPECT_EQ(layout->HitTestAt({101, 40}).HitCode, ghtBand); // on the line
}

TEST(BandedLayout, ScrollsSumsWithTheirColumns) {
    TSettings settings(300);
    settings.HasFooter = true;
    settings.AddBand({{50}}, fkLeft);
    settings.AddBand({{400}});
    settings.AddBand({{50}}, fkRight);
    const auto sum = [&](int leftPos) {
        settings.LeftPos = leftPos;
        return settings.Build()->Footer.Cells[1].Bounds;
    };
    EXPECT_EQ(sum(120), sum(0).Moved(-120, 0)); // at both ends it lies outside of the view
}

TEST(BandedLayout, StacksCellsOfSeveralLines) {
    TSettings settings;
    settings.HasFooter = true;
    settings.AddBand({{60, 60}, {120}});
    settings.AddBand({{80}});
    settings.Columns[1].LineCount = 2;
    settings.Columns[1].HasVertSizingEdge = true;
    settings.Columns[3].LineCount = 3;
    const auto layout = settings.Build();
    EXPECT_EQ(layout->Header, (TRect{0, 0, 200, 104}));
    const TcxGridRowPlace& row = layout->Rows[1];
    EXPECT_EQ(row.Bounds, (TRect{0, 179, 200, 254}));
    const TRect cells[] = {{0, 179, 60, 204}, {60, 179, 120, 229}, {0, 229, 120, 254}, {120, 179, 200, 254}};
    const TRect headers[] = {{0, 26, 60, 52}, {59, 26, 120, 78}, {0, 78, 120, 104}, {119, 26, 200, 104}};
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(layout->CellBounds(row, layout->Items[i]), cells[i]) << i;
        EXPECT_EQ(layout->Items[i].Header.Bounds, headers[i]) << i;
        const TRect& sum = layout->Footer.Cells[i].Bounds;
        EXPECT_EQ(sum.Height(), layout->Items[i].LineCount * 30 - 4) << i;
    }
    struct TCase {
        TPoint Point;
        TcxGridHitCode Code;
        int Row;
    };
    for (const auto& [point, code, bandRow] : {TCase{{50, 10}, ghtBandHeader, -1},
                                               {{30, 60}, ghtBand, 0}, // below a header that is less high
                                               {{90, 80}, ghtColumnHeaderVertSizingEdge, -1},
                                               {{90, 90}, ghtColumnHeader, -1},
                                               {{300, 10}, ghtNone, -1}}) {
        const TcxGridHitTest hit = layout->HitTestAt(point);
        EXPECT_EQ(hit.HitCode, code) << point.X << ", " << point.Y;
        EXPECT_EQ(hit.Index, bandRow) << point.X << ", " << point.Y;
    }
    EXPECT_EQ(layout->HeaderHitTestAt({30, 120}, 20).Index, 2);
    EXPECT_EQ(layout->HeaderHitTestAt({30, 130}, 20).HitCode, ghtNone);
}

// Whatever the arrangement: cells don't overlap, the rows of a band are as wide as it, each header stands
// above its cells, and is hit where it is seen.
TEST(BandedLayout, HoldsTogetherInAnyArrangement) {
    for (unsigned seed = 0; seed < 300; ++seed) {
        SCOPED_TRACE(seed);
        std::minstd_rand random(seed + 1);
        const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
        TSettings settings(200 + below(600));
        settings.ColumnAutoWidth = below(2) == 0;
        settings.GroupLevels = below(3);
        settings.LeftPos = below(500);
        settings.BandHeaderHeight = below(2) * 26;
        for (const TcxGridBandFixedKind kind : {fkLeft, fkNone, fkRight})
            for (int band = below(kind == fkNone ? 4 : 3); band > 0; --band) {
                std::vector<std::vector<int>> rows(below(4));
                for (std::vector<int>& row : rows)
                    for (int column = below(4); column >= 0; --column)
                        row.push_back(20 + below(120));
                settings.AddBand(rows, kind).Width = below(3) == 0 ? 150 : 0;
            }
        for (TcxGridColumnSettings& column : settings.Columns)
            column.LineCount = 1 + below(3) / 2;
        const auto layout = settings.Build();
        const TcxGridRowPlace& row = layout->Rows.front();

        for (size_t band = 0; band < layout->Bands.size(); ++band) {
            const TcxGridBandPlace& place = layout->Bands[band];
            for (size_t bandRow = 0; bandRow < place.Rows.size(); ++bandRow) {
                const std::vector<int>& columns = settings.Bands[band].Rows[bandRow];
                EXPECT_EQ(layout->Items[columns.back()].CellRight - layout->Items[columns.front()].Left,
                          place.Width());
            }
        }
        for (size_t i = 0; i < layout->Items.size(); ++i) {
            const TcxGridItemPlace& item = layout->Items[i];
            const TRect cell = layout->CellBounds(row, item);
            EXPECT_EQ(item.Header.Bounds.Right, cell.Right);
            EXPECT_GE(cell.Width(), 20);
            EXPECT_LE(cell.Bottom, row.Cells.Bottom);
            EXPECT_TRUE(layout->Bands[item.Band].Bounds.Left <= cell.Left &&
                        cell.Right <= layout->Bands[item.Band].Bounds.Right);
            for (size_t j = 0; j < i; ++j)
                if (layout->Items[j].Band == item.Band) {
                    EXPECT_TRUE(cell.Intersected(layout->CellBounds(row, layout->Items[j])).Empty());
                }
            const TRect seen = item.Header.Bounds.Intersected(layout->RoomOf(item));
            if (!seen.Empty()) {
                const TPoint middle{(seen.Left + seen.Right) / 2, (seen.Top + seen.Bottom) / 2};
                EXPECT_EQ(layout->HitTestAt(middle).HitCode, ghtColumnHeader);
            }
        }
    }
}
