#include "TestDocument.h"

#include "Bitmap.h"

#include <gtest/gtest.h>

namespace {

// Letters of the test font are black blocks; what lies behind them is white here.
QImage Painted(TTestDocument& test, const TRect& clip = {0, 0, 200, 100}, TPoint scroll = {}) {
    auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(200, 100);
    test.Document.PaintDocument(bitmap->Canvas(), clip, scroll);
    return bitmap->Image().convertToFormat(QImage::Format_RGB32);
}

// Within the cell of a character, where no block of the font reaches
QRgb Behind(const QImage& image, int x, int y) {
    return image.pixel(x, y) & 0xFFFFFF;
}

} // namespace

TEST(Painting, SelectedTextHasItsColoursExchanged) {
    TTestDocument test("<FONT COLOR=#ff0000>abc</FONT>");
    EXPECT_EQ(0xFFFFFFu, Behind(Painted(test), 20, 5));
    test.Document.SelStart = 1;
    test.Document.SelEnd = 2;
    const QImage image = Painted(test);
    EXPECT_EQ(0xFFFFFFu, Behind(image, 10, 5));
    EXPECT_EQ(0xFF0000u, Behind(image, 20, 5));
    EXPECT_EQ(0xFFFFFFu, Behind(image, 30, 5));
}

TEST(Painting, SelectedTextCanBeReadInEveryColour) {
    for (const char* color : {"#808080", "#00ff00", "#8080ff", "#ff8000", "#ff0000", "#0000ff", "#ffffff"}) {
        TTestDocument test(QStringLiteral("<FONT COLOR=%1>a</FONT>").arg(color));
        test.Document.SelEnd = 1;
        const QImage image = Painted(test);
        EXPECT_GT(std::abs(qGray(Behind(image, 10, 5)) - qGray(image.pixel(15, 15))), 60) << color;
    }
}

TEST(Painting, TheCaretIsSeenAtEveryCharacter) {
    TTestDocument test("ab <B>cd</B> ef<BR><BR>g", 50);
    const QImage without = Painted(test);
    test.Document.ShowDummyCaret = true;
    for (int i = 0; i < test.Document.CharacterCount(); ++i) {
        test.Document.SelStart = test.Document.SelEnd = i;
        EXPECT_FALSE(Painted(test) == without) << i;
    }
}

TEST(Painting, AClickLeavesNoTraceInALink) {
    TTestDocument test("<A HREF=x STYLE='background: #eeeeee'>word</A>");
    test.Document.Links.Runs().front()->SetActive(true);
    const QImage before = Painted(test);
    test.Document.SelStart = test.Document.SelEnd = 2;
    EXPECT_TRUE(Painted(test) == before);
}

TEST(Painting, OneFrameGoesAroundALink) {
    TTestDocument test("<A HREF=x STYLE='background: #eeeeee'>w<B>or</B>d</A>");
    const auto inside = [&] { return Painted(test).copy(11, 7, 38, 17); };
    for (const int selected : {0, 3}) {
        test.Document.SelEnd = selected;
        const QImage without = inside();
        for (TFontObj* run : test.Document.Links.Runs())
            run->SetActive(true);
        EXPECT_TRUE(inside() == without) << selected;
        for (TFontObj* run : test.Document.Links.Runs())
            run->SetActive(false);
    }
}

TEST(Painting, BackgroundsAndBordersFillTheirBoxes) {
    TTestDocument test(
        "<DIV STYLE='width: 50px; height: 30px; background: #00ff00; border: 4px solid #0000ff'></DIV>");
    const QImage image = Painted(test);
    EXPECT_EQ(0x0000FFu, Behind(image, 10, 5));
    EXPECT_EQ(0x0000FFu, Behind(image, 13, 8));
    EXPECT_EQ(0x00FF00u, Behind(image, 14, 9));
    EXPECT_EQ(0x00FF00u, Behind(image, 63, 38));
    EXPECT_EQ(0x0000FFu, Behind(image, 64, 39));
    EXPECT_EQ(0xFFFFFFu, Behind(image, 68, 39));
}

TEST(Painting, ACellsColourIsItsOwnThenTheRowsThenTheTables) {
    TTestDocument test(
        "<TABLE BGCOLOR=#0000ff CELLSPACING=0 CELLPADDING=5><TR BGCOLOR=#00ff00><TD BGCOLOR=#ff0000>a<TD>b"
        "<TR><TD>c<TD>d</TABLE>");
    const QImage image = Painted(test);
    EXPECT_EQ(0xFF0000u, Behind(image, 11, 6));
    EXPECT_EQ(0x00FF00u, Behind(image, 31, 6));
    EXPECT_EQ(0x0000FFu, Behind(image, 11, 36));
}

TEST(Painting, AnEmptyCellHasItsColourWhereOthersHaveDarkSides) {
    TTestDocument test(
        "<TABLE BORDER=1 CELLSPACING=0><TD BGCOLOR=#ff0000 WIDTH=20 HEIGHT=20></TD><TD>a</TABLE>");
    const QImage image = Painted(test);
    EXPECT_EQ(0xFF0000u, Behind(image, 11, 15));
    EXPECT_EQ(0xFF0000u, Behind(image, 15, 6));
}

TEST(Painting, AnItemThatBeginsWithAListHasItsNumber) {
    TTestDocument test("<OL><LI><UL><LI>a</UL></OL>");
    const QImage image = Painted(test);
    bool found = false;
    for (int y = 0; y < 50; ++y)
        for (int x = 15; x < 35; ++x) // left of the room for the markers
            found |= Behind(image, x, y) == 0;
    EXPECT_TRUE(found);
}

TEST(Painting, ABorderGoesAroundAPictureAlone) {
    TTestDocument test("x<IMG WIDTH=20 HEIGHT=20 STYLE='border: 2px solid #ff0000'>");
    const QImage image = Painted(test);
    const auto hasRedAt = [&](int x) {
        for (int y = 0; y < 50; ++y)
            if (Behind(image, x, y) == 0xFF0000)
                return true;
        return false;
    };
    EXPECT_TRUE(hasRedAt(19));
    EXPECT_FALSE(hasRedAt(9)) << "the letter before it";
}

TEST(Painting, ABorderAroundSeveralLinesEndsWithTheirWords) {
    TTestDocument test("<SPAN STYLE='border: 1px solid #ff0000'>ab cd</SPAN>", 50);
    const QImage image = Painted(test);
    EXPECT_EQ(0xFF0000u, Behind(image, 29, 5));
    EXPECT_EQ(0xFFFFFFu, Behind(image, 30, 5));
}

// A part painted alone looks as it does in the whole.
TEST(Painting, PartsFitTogether) {
    TTestDocument test(
        "<P ALIGN=justify>aa <B>bb</B> <I>cc</I> <SUP>dd</SUP> ee ff gg hh ii<UL><LI>jj<LI>kk</UL>"
        "<TABLE BORDER=2><TR><TD>ll<TD>mm</TABLE><SPAN STYLE='border: 1px solid red'>nn oo</SPAN>",
        200);
    for (const TPoint scroll : {TPoint{0, 0}, {0, 70}, {15, 131}}) {
        const QImage whole = Painted(test, {0, 0, 200, 100}, scroll);
        for (const TRect part : {TRect{0, 0, 90, 100}, {30, 20, 170, 63}, {0, 50, 200, 51}})
            EXPECT_EQ(whole.copy(QRect(part)), Painted(test, part, scroll).copy(QRect(part)))
                << scroll.Y << ": " << part.Left << ", " << part.Top;
    }
}

TEST(Painting, EachPartHasWhatReachesOutOfLinesBesideIt) {
    for (const char* html : {
             "a<BR><SPAN STYLE='border: 5px solid red'>b</SPAN><BR>c",
             "a<P>b<IMG WIDTH=20 HEIGHT=20 STYLE='border: 5px solid red'><P>c",
             "<TABLE CELLPADDING=5><TD><INPUT STYLE='border: 5px solid red'></TABLE>",
             "a<P>b<IMG WIDTH=20 HEIGHT=20 STYLE='margin-top: -12px'>",
             "a<P><SPAN STYLE='vertical-align: super'>b</SPAN><SPAN STYLE='vertical-align: sub'>c</SPAN><P>d",
             "a<P STYLE='line-height: 8px'>b<BR>c<P>d",
         }) {
        TTestDocument test(html);
        const QImage whole = Painted(test);
        std::vector<int> wrong;
        for (int y = 0; y < 100; ++y)
            if (const TRect row{0, y, 200, y + 1};
                whole.copy(QRect(row)) != Painted(test, row).copy(QRect(row)))
                wrong.push_back(y);
        EXPECT_EQ(std::vector<int>(), wrong) << html;
    }
}

TEST(Painting, ASelectionMarksWordsWhereTheyAreRead) {
    const auto marked = [](TTestDocument& test, int y) {
        const QImage image = Painted(test);
        QString cells;
        for (int x = 10; x < 100; x += 10)
            cells += Behind(image, x, y) == 0 ? '#' : '-';
        return cells;
    };
    TTestDocument mixed("ab \u05d0\u05d1\u05d2 cd"); // the Hebrew letters stand from right to left
    mixed.Document.SelStart = mixed.Document.CaretAt({21, 10}).Position;
    mixed.Document.SelEnd = mixed.Document.CaretAt({52, 10}).Position;
    EXPECT_EQ("-##-##---", marked(mixed, 5));

    TTestDocument wrapped("\u05d0\u05d1\u05d2\u05d3 12 \u05d4", 60);
    wrapped.Document.SelStart = 5;
    wrapped.Document.SelEnd = 7;
    EXPECT_EQ("--##-----", marked(wrapped, 25))
        << "a line that begins with a number goes on with the last one";
}

TEST(Painting, LettersStayJoinedAcrossStylesAndSelections) {
    UseTestFont(false);
    TTestDocument whole("<FONT FACE='DejaVu Sans' SIZE=5>\u0633\u0644\u0627\u0645"); // two are one glyph
    TTestDocument parted("<FONT FACE='DejaVu Sans' SIZE=5>"
                         "\u0633<SPAN STYLE='letter-spacing: 4px'>\u0644\u0627</SPAN>\u0645");
    const QImage plain = Painted(whole);
    EXPECT_TRUE(plain == Painted(parted));

    for (int selected = 1; selected < 4; ++selected) { // the letters on the right
        whole.Document.SelEnd = selected;
        const int border = whole.Document.CursorPoint(selected).X;
        const auto part = [](const QImage& image, int from, int to) {
            return image.copy(from, 10, to - from, 15);
        };
        const QImage image = Painted(whole);
        EXPECT_TRUE(part(image, 0, border) == part(plain, 0, border)) << selected;
        const int end = whole.Document.CursorPoint(0).X;
        QImage inverted = part(image, border, end);
        inverted.invertPixels();
        EXPECT_TRUE(inverted == part(plain, border, end)) << selected;
    }
}
