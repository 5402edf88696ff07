#include "BlockKinds.h"
#include "TestDocument.h"

#include <gtest/gtest.h>

namespace {

// All blocks within the body, from the outermost in, as they are read.
std::vector<TBlock*> BlocksIn(TCellBasic& cell) {
    std::vector<TBlock*> blocks;
    for (const auto& section : cell.Sections())
        if (TBlock* block = section->AsBlock()) {
            blocks.push_back(block);
            const std::vector<TBlock*> inner = BlocksIn(block->Content());
            blocks.insert(blocks.end(), inner.begin(), inner.end());
        }
    return blocks;
}

TBlock& BlockOf(TTestDocument& test, int index) {
    return *BlocksIn(test.Document).at(size_t(index) + 1); // without the body
}

} // namespace

TEST(Blocks, MarginsThatMeetCollapse) {
    const struct {
        const char* Html;
        std::vector<int> Tops;
        int Height;
    } cases[] = {
        {"<BODY><P>a<P>b</BODY>", {5, 39}, 78}, // 14 between them, not 28
        {"<P STYLE='margin-bottom: -10px'>a<P STYLE='margin-top: 20px'>b", {5, 35}, 74},
        {"<DIV STYLE='margin-top: 30px'>a</DIV>", {30}, 55}, // with that of the body
        {"<DIV><P>a</DIV><P>b", {5, 39}, 78},                // the DIV takes the margin of its last block
        {"a<UL><LI>b<LI>c</UL>d", {5, 39, 59, 93}, 118},
        {"<PRE>a<P>b</PRE>", {5, 25}, 64},                   // no space above a paragraph of code
        {"<TABLE ALIGN=left><TD>a</TABLE><P>b", {8, 5}, 44}, // nor beside a table
        {"<TABLE ALIGN=left><CAPTION>a</CAPTION><TD>b</TABLE><P>c", {5, 28, 5}, 56},
    };
    for (const auto& c : cases) {
        TTestDocument test(c.Html);
        std::vector<int> tops;
        for (size_t i = 0; i < test.Texts().size(); ++i)
            tops.push_back(test.TextTop(int(i)));
        EXPECT_EQ(c.Tops, tops) << c.Html;
        EXPECT_EQ(c.Height, test.Size.Height) << c.Html;
    }
}

TEST(Blocks, TakeTheirPlaceByWidthAndMargins) {
    const struct {
        const char* Style;
        TRect Box; // in a content of 10 to 410
    } cases[] = {
        {"", {10, 5, 410, 25}},
        {"width: 200px", {10, 5, 210, 25}},
        {"width: 50%", {10, 5, 210, 25}},
        {"width: 200px; margin-left: auto; margin-right: auto", {110, 5, 310, 25}},
        {"width: 200px; margin-left: auto", {210, 5, 410, 25}},
        {"margin: 0 20px 0 30px", {40, 5, 390, 25}},
        {"padding: 3px; border: 2px solid red", {10, 5, 410, 35}},
        {"height: 50px", {10, 5, 410, 55}},
        {"height: 5px", {10, 5, 410, 25}},
        {"position: relative; left: 7px; top: 4px", {17, 9, 417, 29}},
        {"position: relative; float: left; width: 100px; left: 7px; top: 4px", {17, 9, 117, 29}},
        {"position: absolute; left: 50px; top: 60px; width: 100px", {50, 60, 150, 80}},
    };
    for (const auto& c : cases) {
        TTestDocument test(QStringLiteral("<DIV STYLE='%1'>a</DIV>").arg(c.Style), 420);
        EXPECT_EQ(QRect(c.Box), QRect(BlockOf(test, 0).BorderBox())) << c.Style;
    }
}

TEST(Blocks, RulesStandAtTheSideThatIsNamed) {
    const std::pair<const char*, int> cases[] = {
        {"", 160},
        {"ALIGN=left", 10},
        {"ALIGN=left STYLE='text-align: center'", 160},
        {"ALIGN=left STYLE='text-align: justify'", 10},
    };
    for (const auto& [attributes, left] : cases) {
        TTestDocument test(QStringLiteral("<HR WIDTH=100 %1>").arg(QLatin1String(attributes)), 420);
        EXPECT_EQ(left, BlockOf(test, 0).BorderBox().Left) << attributes;
    }
}

// Of a SPAN that the page forgets to end, the next paragraphs have the letters only.
TEST(Blocks, TakeNoPlaceFromElementsThatStayOpen) {
    TTestDocument test("<DIV STYLE='float: left; width: 200px; padding: 20px'><P><SPAN>a<P>b<P>c</DIV>");
    for (const int index : {0, 1, 2})
        EXPECT_EQ(30, test.Text(index).Lines().at(0).X) << index;
}

TEST(Blocks, ALongLineOfCodeDoesNotCarryTheTextOutOfTheWindow) {
    for (const char* style : {"", "width: 100px", "float: left; width: 100px", "float: right",
                              "position: absolute; top: 0", "padding-left: 0", "position: relative"}) {
        const QString page = "<DIV STYLE='%1'>aaaa bbbb cccc<PRE>" + QString(60, 'w') + "</PRE></DIV>";
        TTestDocument test(page.arg(style), 120);
        EXPECT_EQ(QStringList({"aaaa bbbb ", "cccc"}), test.Lines(0)) << style;
        EXPECT_GE(BlockOf(test, 0).BorderBox().Right, 600) << style; // its colour lies behind the code, too
    }
}

TEST(Blocks, TextFlowsBesideAFloatAndBelowIt) {
    TTestDocument test("<DIV STYLE='float: left; width: 100px'>one<BR>two</DIV>aaaa bbbb cccc dddd eeee",
                       220);
    const std::vector<LineRec>& lines = test.Text(2).Lines();
    ASSERT_EQ(3u, lines.size());
    EXPECT_EQ(110, lines[0].X);
    EXPECT_EQ(110, lines[1].X);
    EXPECT_EQ(10, lines[2].X);
    EXPECT_EQ(45, lines[2].Top);

    TTestDocument right("<DIV STYLE='float: right; width: 100px'>one</DIV>aaaa bbbb", 220);
    EXPECT_EQ(110, right.Text(0).Lines()[0].X);
    EXPECT_EQ(QStringList({"aaaa bbbb"}), right.Lines(1)) << "100 pixels are left";

    TTestDocument cleared("<DIV STYLE='float: left; width: 50px'>a<BR>b</DIV>c<BR CLEAR=left>d", 220);
    EXPECT_EQ(60, cleared.Text(2).Lines()[0].X);
    EXPECT_EQ(10, cleared.Text(3).Lines()[0].X);
    EXPECT_EQ(45, cleared.TextTop(3));

    for (const char* next : {"<BR>b", "<DIV>a</DIV>b"}) { // a block keeps clear of earlier floats only
        const QString page = "<DIV STYLE='clear: left'><IMG ALIGN=left WIDTH=50 HEIGHT=90>a" + QString(next);
        EXPECT_LT(TTestDocument(page).TextTop(1), 50) << next;
    }
}

TEST(Blocks, AFloatWithoutRoomGoesBelowTheOthers) {
    TTestDocument test(
        "<DIV STYLE='float: left; width: 120px'>a</DIV><DIV STYLE='float: left; width: 50px'>b</DIV>"
        "<DIV STYLE='float: left; width: 60px'>c</DIV>d",
        220);
    EXPECT_EQ(130, test.Text(1).Lines()[0].X);
    EXPECT_EQ(5, test.TextTop(1));
    EXPECT_EQ(10, test.Text(2).Lines()[0].X);
    EXPECT_EQ(25, test.TextTop(2));
    EXPECT_EQ(180, test.Text(3).Lines()[0].X) << "text still fits beside the first ones";
}

// In a content of 200 pixels, a float of 50 by 30 and one of 160 by 40, which has room only below it.
static const QString TwoFloats = "<DIV STYLE='float: left; width: 50px; height: 30px'>a</DIV>"
                                 "<DIV STYLE='float: left; width: 160px; height: 40px'>b</DIV>";

TEST(Blocks, LinesKeepClearOfFloatsBesideTheirLowerPart) {
    TTestDocument test(TwoFloats + "aaaa bbbb cccc dddd eeee ffff gggg", 220);
    std::vector<TPoint> lines;
    for (const LineRec& line : test.Text(2).Lines())
        lines.push_back({line.X - 10, line.Top - 5});
    EXPECT_EQ((std::vector<TPoint>{{50, 0}, {160, 20}, {160, 40}, {160, 60}, {0, 80}}), lines);
}

TEST(Blocks, TablesKeepClearOfFloatsBesideTheirLowerPart) {
    const struct {
        const char* Cell;
        TRect Box; // in the content
    } cases[] = {
        {"aaaa", {50, 0, 90, 20}},
        {"aaaa<BR>bbbb", {160, 0, 200, 40}},
        {"aaaa bbbb<BR>c", {160, 0, 200, 60}},
        {"aaaaa<BR>bbbb", {0, 70, 50, 110}},
    };
    for (const auto& c : cases) {
        TTestDocument test(TwoFloats + "<TABLE CELLSPACING=0 CELLPADDING=0><TD>" + c.Cell + "</TABLE>", 220);
        EXPECT_EQ(QRect(c.Box.Moved(10, 5)), QRect(BlockOf(test, 2).BorderBox())) << c.Cell;
    }
}

TEST(Blocks, AFloatStandsNoHigherThanThoseBefore) {
    TTestDocument test(TwoFloats + "<DIV STYLE='float: left; width: 20px'>c</DIV>", 220);
    EXPECT_EQ(QRect(170, 35, 20, 20), QRect(BlockOf(test, 2).BorderBox()));
}

TEST(Blocks, ManyFloatsFindTheirPlaceSoon) {
    TTestDocument test(QStringLiteral("<DIV STYLE='float: left; width: 100%'>a</DIV>").repeated(20000));
    EXPECT_EQ(5 + 20 * 19999, test.TextTop(19999));
}

TEST(Blocks, AWordTooWideForTheGapGoesBelowTheFloat) {
    TTestDocument test("<DIV STYLE='float: left; width: 150px'>one</DIV>overlong", 220);
    EXPECT_EQ(10, test.Text(1).Lines().back().X);
    EXPECT_EQ(25, test.Text(1).Lines().back().Top);
}

TEST(Blocks, ListItemsHaveTheirMarkers) {
    const struct {
        const char* Html;
        QStringList Markers;
    } cases[] = {
        {"<OL START=5 TYPE=i><LI>a<LI VALUE=10>b<LI>c</OL>", {"v.", "x.", "xi."}},
        {"<OL START=20 TYPE=i><LI>a<LI>b<LI VALUE=1949>c</OL>", {"xx.", "xxi.", "mcmxlix."}},
        {"<OL TYPE=a START=26><LI>a<LI>b<LI VALUE=703>c</OL>", {"z.", "aa.", "aaa."}},
        {"<OL TYPE=A START=0><LI>a<LI>b</OL>", {"0.", "A."}},
        {"<OL><LI>a<LI>b</OL>", {"1.", "2."}},
        {"<UL><LI>a</UL>", {""}},
        {"<UL STYLE='list-style: upper-roman'><LI>a</UL>", {"I."}},
    };
    for (const auto& c : cases) {
        TTestDocument test(c.Html);
        QStringList markers;
        for (TBlock* block : BlocksIn(test.Document))
            if (const auto* item = dynamic_cast<TBlockLI*>(block))
                markers << item->MarkerText();
        EXPECT_EQ(c.Markers, markers) << c.Html;
    }
}

TEST(Blocks, NestedListsHaveOtherBullets) {
    TTestDocument test(QStringLiteral("<UL><LI>a").repeated(4));
    std::vector<TListStyle> markers;
    for (TBlock* block : BlocksIn(test.Document))
        if (const auto* item = dynamic_cast<TBlockLI*>(block))
            markers.push_back(item->Marker());
    EXPECT_EQ(std::vector({lsDisc, lsCircle, lsSquare, lsDisc}), markers);
}

TEST(Blocks, PositionedOnesCoverTheTextUnderTheMouse) {
    TTestDocument test(
        "<A HREF=under>under</A><DIV STYLE='position: absolute; left: 10px; top: 5px; width: 30px'>"
        "<A HREF=over>ov</A></DIV>");
    EXPECT_EQ("over", test.Document.HitLink({15, 10}).Link.Url);
    EXPECT_EQ("under", test.Document.HitLink({45, 10}).Link.Url);
}

TEST(Blocks, WhatIsMovedLeavesTheTextBelowInPlace) {
    for (const char* content : {"", "a<BR>"})
        for (const char* top : {"-60px", "60px"}) {
            const QString page = "<DIV STYLE='position: relative; top: %1'>" + QString(content) + "</DIV>b";
            EXPECT_EQ(TTestDocument(page.arg("0")).Texts().back()->Lines()[0].Top,
                      TTestDocument(page.arg(top)).Texts().back()->Lines()[0].Top)
                << content << top;
        }
}

TEST(Blocks, DisplayNoneTakesNoRoom) {
    TTestDocument test("a<DIV STYLE='display: none'>b</DIV><DIV>c</DIV>");
    ASSERT_EQ(2u, test.Texts().size());
    EXPECT_EQ(25, test.TextTop(1));
    EXPECT_EQ(2, test.Document.CharacterCount());
}

TEST(Blocks, NestingWithoutEndIsNoTrouble) {
    TTestDocument test(QStringLiteral("<div>").repeated(100000) + "a");
    EXPECT_EQ("a", test.Text(0).Text());
}
