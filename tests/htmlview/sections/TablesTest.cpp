#include "TestDocument.h"

#include <gtest/gtest.h>

#include <numeric>
#include <random>

// The widths have the cell spacing of 2 in them, and cells a padding of 1.
TEST(Tables, ColumnsAreAsWideAsAsked) {
    const struct {
        const char* Html;
        std::vector<int> Widths;
        int Room = 400;
    } cases[] = {
        {"<TABLE><TR><TD>a<TD>bbb</TABLE>", {14, 34}},
        {"<TABLE WIDTH=402><TR><TD WIDTH=\"30%\">a<TD WIDTH=\"70%\">b</TABLE>", {120, 280}},
        {"<TABLE><TR><TD WIDTH=100>a<TD>b</TABLE>", {104, 14}},
        {"<TABLE WIDTH=102><TR><TD WIDTH=\"10%\">aaaaa<TD>b</TABLE>", {54, 46}}, // not below its word
        {"<TABLE WIDTH=202><TR><TD WIDTH=\"10%\">aaaaaaaaaaaaaa</TABLE>", {200}},
        {"<TABLE><TR><TD COLSPAN=2>aaaaaa<TR><TD>b<TD>c</TABLE>", {32, 32}},
        {"<TABLE><TR><TD COLSPAN=2>a<TR><TD>bbb<TD>ccc</TABLE>", {34, 34}}, // a short one shrinks nothing
        {"<TABLE><TR><TD COLSPAN=2>aaaaaaaa<TD>b</TABLE>", {42, 42, 14}},
        {"<TABLE WIDTH=102><TR><TD COLSPAN=2 WIDTH=\"100%\">aaaaaaaaa<TR><TD>b<TD>ccc</TABLE>", {33, 67}},
        {"<TABLE><TR><TD ROWSPAN=2>a<TD>b<TR><TD>ccc</TABLE>", {14, 34}},
        {"<TABLE><TR><TD>a b c<TD>aaaaa bbbbb ccccc ddddd eeeee fffff ggggg</TABLE>", {47, 351}},
        {"<TABLE><COL WIDTH=50><COL><TR><TD>a<TD>b</TABLE>", {54, 14}},
        {"<TABLE><TD WIDTH=\"50%\">a<TD>bbb bbb</TABLE>", {74, 74}},
        {"<TABLE><TD WIDTH=\"30%\">aaa<TD WIDTH=\"20%\">b</TABLE>", {34, 14}},
        {"<TABLE><TR><TD COLSPAN=2>aaaaaaaa<TD WIDTH=\"50%\">b</TABLE>", {42, 42, 84}},
        // A percentage widens its own column, if there is room, but never the others.
        {"<TABLE><TD WIDTH=\"1%\">a b<TD>y</TABLE>", {34, 14}},
        {"<TABLE><TD WIDTH=\"100%\">a<TD>b b</TABLE>", {14, 34}},
        {"<TABLE><TD WIDTH=\"50%\">a<TD>bbb bbb</TABLE>", {44, 74}, 120},
        {"<TABLE><TD><TABLE><TD WIDTH=\"50%\">a<TD>bbb bbb</TABLE></TABLE>", {154}},
        // In less room than the texts need, it holds as long as no room stays empty beside it.
        {"<TABLE><TD WIDTH=\"30%\">a a a a a a a a a<TD>b b b b b b b b b b b b</TABLE>", {59, 139}, 200},
        {"<TABLE><TD WIDTH=\"30%\">a a a a a a a a a a a a<TD>b</TABLE>", {184, 14}, 200},
        {"<TABLE><TD WIDTH=\"60%\">a a a a a a a a a a a a<TD WIDTH=\"60%\">b b b</TABLE>", {157, 41}, 200},
        // A line stays thin in the widest window.
        {"<TABLE WIDTH=\"100%\" CELLSPACING=0 CELLPADDING=0><TD WIDTH=1><TD>a</TABLE>", {3, 2997}, 3000},
        // A heading that has room above the texts of its columns widens none of them.
        {"<TABLE><TR><TD COLSPAN=2>overlongheading<TR><TD>aa bb cc dd<TD>bbbbb</TABLE>", {114, 54}},
        {"<TABLE><TR><TD COLSPAN=2>overlongheading<TR><TD>aa bb cc dd<TD>bbbbb</TABLE>", {114, 54}, 180},
        {"<TABLE><TR><TD COLSPAN=2>overlongheading<TD WIDTH=50>x<TR><TD>aa bb cc dd<TD>bbbbb<TD>y</TABLE>",
         {114, 54, 54}},
        {"<TABLE><TR><TD COLSPAN=2 WIDTH=300>a<TR><TD>aa bb cc dd<TD>bbbbb</TABLE>", {203, 97}},
        // Columns below a wide picture get what they ask for.
        {"<TABLE WIDTH=302><TR><TD COLSPAN=2><IMG SRC=x WIDTH=290 HEIGHT=9><TR><TD WIDTH=\"50%\">menu<TD "
         "WIDTH=\"50%\">"
         "aaaaa bbbbb ccccc ddddd eeeee fffff ggggg</TABLE>",
         {150, 150}},
        {"<TABLE WIDTH=302><TR><TD COLSPAN=2><IMG SRC=x WIDTH=290 HEIGHT=9><TR><TD WIDTH=100>menu<TD>"
         "aaaaa bbbbb ccccc ddddd eeeee fffff ggggg</TABLE>",
         {100, 200}},
        {"<TABLE><TR><TD COLSPAN=2><IMG SRC=x WIDTH=290 HEIGHT=9><TR><TD WIDTH=\"50%\">menu<TD WIDTH=\"50%\">"
         "aaaaa bbbbb ccccc ddddd eeeee fffff ggggg</TABLE>",
         {149, 149},
         300},
        {"<TABLE><TR><TD COLSPAN=2><IMG SRC=x WIDTH=290 HEIGHT=9><TR><TD WIDTH=100>menu<TD>text</TABLE>",
         {104, 190}},
        // Empty room is shared equally, unless that breaks a text.
        {"<TABLE WIDTH=502><TD>a<TD>b<TD>c<TD>d<TD>aaa aaa aaa</TABLE>", {96, 96, 96, 96, 116}, 600},
        {"<TABLE WIDTH=502><TD>a<TD>b<TD>c<TD>d<TD>a a a a a a</TABLE>", {96, 97, 96, 97, 114}, 600},
        // Words that stand below a first line further to the left have their room.
        {"<TABLE STYLE=\"text-indent: -100px\"><TD>a incomprehensible</TABLE>", {164}},
        // A caption changes no column.
        {"<TABLE><CAPTION>c</CAPTION><TR><TD WIDTH=50>a<TD>b<TR><TD>aaa aaa<TD>b</TABLE>", {74, 14}},
    };
    for (const auto& c : cases) {
        TTestDocument test(c.Html, c.Room + 20);
        EXPECT_EQ(c.Widths, test.Tables().front()->ColumnWidths()) << c.Html;
    }
}

TEST(Tables, BreakNoTextWhileThereIsRoom) {
    std::mt19937 random(1);
    const auto upTo = [&](int most) { return 1 + int(random() % unsigned(most)); };
    for (int round = 0; round < 500; ++round) {
        QString html = "<TABLE>";
        for (int row = upTo(4); row > 0; --row) {
            html += "<TR>";
            for (int cell = upTo(4); cell > 0; --cell) {
                const QString width = upTo(2) == 1 ? QStringLiteral(" WIDTH='%1%'").arg(upTo(20)) : QString();
                html += QStringLiteral("<TD COLSPAN=%1%2>").arg(upTo(3)).arg(width) +
                        QStringLiteral("a bc ").repeated(upTo(6));
            }
        }
        if (round % 2 == 1)
            html = "<TABLE><TD>" + html + "</TABLE>";
        TTestDocument test(html, 900'000);
        for (const TSection* text : test.Texts())
            ASSERT_EQ(1u, text->Lines().size()) << html.toStdString();
    }
}

namespace {

struct TAsked { // by a cell of the columns that it stands in
    int Column;
    int End;
    int Width;
    int Percent = 0;
};

// The width of a table that gives each cell what it asks for: that of the widest cells side by side.
int LeastWidth(const std::vector<TAsked>& cells, int columns) {
    std::vector<int> upTo(size_t(columns) + 1);
    for (int end = 1; end <= columns; ++end)
        for (const TAsked& cell : cells)
            if (cell.End == end)
                upTo[size_t(end)] = std::max(upTo[size_t(end)], upTo[size_t(cell.Column)] + cell.Width);
    return upTo.back();
}

} // namespace

TEST(Tables, GiveEachCellWhatItAsksForAndAreNoWider) {
    enum { InPixels, InPercent, OfTheTable };
    std::mt19937 random(1);
    const auto upTo = [&](int most) { return 1 + int(random() % unsigned(most)); };
    for (int round = 0; round < 6000; ++round) {
        const int widthsAre = round % 3;
        const int columns = upTo(5);
        std::vector<int> ends(static_cast<size_t>(columns)); // of the cells in a row
        std::iota(ends.begin(), ends.end(), 1);
        std::vector<TAsked> cells;
        QString rows;
        for (int row = upTo(4); row > 0; --row) {
            rows += "<TR>";
            int column = 0;
            for (const int end : ends) {
                const int words = upTo(6);
                TAsked cell{column, end, 30 * words - 10 + 4};
                rows += QStringLiteral("<TD COLSPAN=%1").arg(end - column);
                if (widthsAre == InPixels && upTo(3) == 1) {
                    const int width = upTo(300);
                    cell.Width = std::max(20 + 4, end - column == 1 ? width + 4 : width);
                    rows += QStringLiteral(" WIDTH=%1").arg(width);
                } else if (widthsAre == InPercent && upTo(3) == 1) {
                    cell.Percent = upTo(18);
                    rows += QStringLiteral(" WIDTH='%1%'").arg(cell.Percent);
                }
                rows += ">" + QStringLiteral("ab ").repeated(words);
                cells.push_back(cell);
                column = end;
            }
            // The cells of the next row stand below one or more of these.
            std::erase_if(ends, [&](int end) { return end < columns && upTo(2) == 1; });
        }

        const int least = LeastWidth(cells, columns);
        const int width = widthsAre == OfTheTable ? least + upTo(1000) : least;
        const QString html =
            (widthsAre == OfTheTable ? QStringLiteral("<TABLE WIDTH=%1>").arg(width + 2) : "<TABLE>") + rows;
        TTestDocument test(html, widthsAre == InPercent ? 900'000 : width + 2 + 20);
        const std::vector<int>& widths = test.Tables().front()->ColumnWidths();
        const int total = std::accumulate(widths.begin(), widths.end(), 0);
        if (widthsAre != InPercent) {
            ASSERT_EQ(width, total) << html.toStdString();
        }
        for (const TAsked& cell : cells) {
            const int got = std::accumulate(widths.begin() + cell.Column, widths.begin() + cell.End, 0);
            ASSERT_GE(got, std::max(cell.Width, total * cell.Percent / 100)) << html.toStdString();
        }
    }
}

TEST(Tables, RowsAreAsHighAsTheirCells) {
    const struct {
        const char* Html;
        std::vector<int> Heights;
    } cases[] = {
        {"<TABLE><TR><TD>a<TR><TD>b<BR>c</TABLE>", {24, 44}},
        {"<TABLE><TR><TD ROWSPAN=2 HEIGHT=100>a<TD>b<TR><TD>c</TABLE>", {51, 51}},
        {"<TABLE><TR HEIGHT=40><TD>a<TR><TD HEIGHT=60>b</TABLE>", {42, 62}},
        {"<TABLE HEIGHT=100><TR><TD HEIGHT=30>a<TR><TD>b</TABLE>", {32, 66}},
        {"<TABLE HEIGHT=100><TR><TD>a<TR><TD>b<TR><TD>c</TABLE>", {32, 32, 34}},
        {"<TABLE CELLSPACING=0 CELLPADDING=0><TR><TD HEIGHT=\"50%\"><TR><TD></TABLE>", {0, 0}},
    };
    for (const auto& c : cases) {
        TTestDocument test(c.Html);
        EXPECT_EQ(c.Heights, test.Tables().front()->Heights()) << c.Html;
    }
    TTestDocument test("<TABLE><TR><TD ROWSPAN=2 HEIGHT=100>a<TD>b<TR><TD>c</TABLE>");
    EXPECT_EQ(104, test.Tables().front()->Height);
}

TEST(Tables, ContentIsAlignedWithinItsCell) {
    TTestDocument test(
        "<TABLE><TR><TD HEIGHT=100 WIDTH=100>a<TD VALIGN=top ALIGN=right WIDTH=100>b<TD VALIGN=bottom>c"
        "<TH WIDTH=100>d</TABLE>");
    // Rows begin at 5, contents 2 + 1 below.
    EXPECT_EQ(5 + 3 + 39, test.TextTop(0));
    EXPECT_EQ(8, test.TextTop(1));
    EXPECT_EQ(5 + 3 + 78, test.TextTop(2));
    EXPECT_EQ(0, test.Text(0).Lines()[0].X);
    EXPECT_EQ(90, test.Text(1).Lines()[0].X);
    EXPECT_EQ(45, test.Text(3).Lines()[0].X);
}

TEST(Tables, FillTheirCellUnlessSomethingBesideThemNeedsRoom) {
    const struct {
        const char* Cell;
        int Bottom; // of the text at the bottom of the inner table
    } cases[] = {{"<TD VALIGN=top>%1", 200},
                 {"<TD>%1", 200},
                 {"<TD VALIGN=bottom>%1", 200},
                 {"<TD VALIGN=top>%1<P>after", 20}};
    for (const auto& c : cases) {
        const QString inner = "<TABLE CELLSPACING=0 CELLPADDING=0 HEIGHT='100%'><TD VALIGN=bottom>a</TABLE>";
        TTestDocument test("<TABLE CELLSPACING=0 CELLPADDING=0 HEIGHT=200>" + QString(c.Cell).arg(inner));
        EXPECT_EQ(5 + c.Bottom, test.TextTop(0) + 20) << c.Cell;
    }
}

TEST(Tables, WrapAnewWhenTheWidthChanges) {
    TTestDocument test("<TABLE><TR><TD>aaaa bbbb cccc</TABLE>");
    EXPECT_EQ(std::vector<int>({24}), test.Tables().front()->Heights());
    test.Width = 80;
    test.Layout();
    EXPECT_EQ(std::vector<int>({64}), test.Tables().front()->Heights());
    test.Width = 600;
    test.Layout();
    EXPECT_EQ(std::vector<int>({24}), test.Tables().front()->Heights());
}

TEST(Tables, NestedOnesFindTheirPlace) {
    TTestDocument test("<TABLE><TR><TD>a<TD><TABLE><TR><TD><A HREF=x>inner</A></TABLE></TABLE>");
    // Two cells in: 10 + 14 + 2 + 1, then 2 + 1 more.
    EXPECT_EQ("x", test.Document.HitLink({31, 5 + 3 + 3 + 5}).Link.Url);
    EXPECT_FALSE(test.Document.HitLink({29, 16}).Link.IsLink());
    EXPECT_EQ(1, test.Document.CaretAt({31, 16}).Position);
}

TEST(Tables, TakeWhatNobodyWouldWrite) {
    for (const char* html :
         {"<table></table>x", "<table><tr></table>x", "<table><td>x",
          "<table><tr><td colspan=1000000000 rowspan=1000000000>x</table>",
          "<table width=1e30><td width=1e30 height=1e30>x</table>",
          "<table border=0 width=\"10%\"><td width=\"100%\"><td width=\"100%\">x</table>"}) {
        TTestDocument test(html);
        EXPECT_EQ("x", test.Texts().back()->Text()) << html;
        EXPECT_GE(test.Size.Height, 25) << html;
    }
    QString deep;
    for (int i = 0; i < 30; ++i)
        deep += "<table><tr><td>a<td>";
    TTestDocument test(deep);
    EXPECT_EQ(30, test.Document.CharacterCount());
}

TEST(Tables, ACaptionStandsAboveOrBelow) {
    TTestDocument above("<TABLE ID=t><CAPTION>c</CAPTION><TR><TD>aaaaa</TABLE>");
    EXPECT_EQ("c", above.Text(0).Text());
    EXPECT_EQ(5, above.TextTop(0));
    EXPECT_EQ(5 + 20 + 3, above.TextTop(1));
    EXPECT_EQ(5, above.Document.IDNames.Find("t")->TargetY());

    TTestDocument below("<TABLE ID=t><CAPTION ALIGN=bottom>c</CAPTION><TR><TD>aaaaa</TABLE>d");
    EXPECT_EQ("aaaaa", below.Text(0).Text());
    EXPECT_EQ(5 + 26, below.TextTop(1));
    EXPECT_EQ(5 + 46, below.TextTop(2));

    TTestDocument without("<TABLE ID=t><TR><TD>aaaaa</TABLE>");
    EXPECT_EQ(5, without.Document.IDNames.Find("t")->TargetY());
}

TEST(Tables, WrapWithinTheirMargin) {
    for (const char* caption : {"", "<CAPTION>c</CAPTION>"}) {
        TTestDocument test("<TABLE STYLE='margin-left: 100px'>" + QString(caption) + "<TD>" +
                               QStringLiteral("a bc ").repeated(15),
                           400);
        EXPECT_EQ(400, test.Size.Width) << caption;
    }
}

TEST(Tables, TakeNoRoomWhereTheyAreNotShown) {
    for (const char* style : {"display: none", "position: absolute"})
        for (const char* caption : {"", "<CAPTION>overlong</CAPTION>", "<B><CAPTION>overlong</CAPTION>"}) {
            TTestDocument test(
                QStringLiteral("<TABLE><TD><TABLE STYLE='%1'>%2<TD>overlong</TABLE>a<TD>b</TABLE>")
                    .arg(style, caption));
            EXPECT_EQ(std::vector<int>({14, 14}), test.Tables().front()->ColumnWidths()) << style << caption;
        }
}

TEST(Tables, GoBelowAFloatThatLeavesThemTooLittleRoom) {
    TTestDocument test("<DIV STYLE='float: right; width: 150px'>one</DIV><TABLE><TD>overlong</TABLE>after",
                       220);
    EXPECT_EQ(5 + 20 + 3, test.TextTop(1));
    EXPECT_EQ(5 + 20 + 26, test.TextTop(2));
}

TEST(Tables, StandWhereTheirAlignmentSays) {
    const struct {
        const char* Html;
        int X; // of the text in its first cell, in a content of 10 to 410
    } cases[] = {{"<TABLE><TD><A HREF=x>abcdef</A></TABLE>", 13},
                 {"<TABLE ALIGN=center><TD><A HREF=x>abcdef</A></TABLE>", 180},
                 {"<CENTER><TABLE><TD><A HREF=x>abcdef</A></TABLE></CENTER>", 180},
                 {"<TABLE ALIGN=right><TD><A HREF=x>abcdef</A></TABLE>", 347},
                 {"<TABLE STYLE='margin-left: 50px'><B><CAPTION ALIGN=bottom>c</CAPTION><TD>"
                  "<A HREF=x>abcdef</A></TABLE>",
                  63}};
    for (const auto& c : cases) {
        TTestDocument test(c.Html, 420);
        EXPECT_FALSE(test.Document.HitLink({c.X - 1, 15}).Link.IsLink()) << c.Html;
        EXPECT_TRUE(test.Document.HitLink({c.X, 15}).Link.IsLink()) << c.Html;
    }
}
