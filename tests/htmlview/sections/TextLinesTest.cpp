#include "TestDocument.h"

#include <gtest/gtest.h>

TEST(TextLines, BreakAtBlanksWithinTheWidth) {
    const struct {
        const char* Html;
        int Width; // of the content
        QStringList Lines;
    } cases[] = {
        {"The quick brown fox", 80, {"The ", "quick ", "brown ", "fox"}},
        {"The quick brown fox", 100, {"The quick ", "brown fox"}},
        {"The quick brown fox", 90, {"The quick ", "brown fox"}}, // the blank hangs
        {"well-known facts", 60, {"well-", "known ", "facts"}},
        {"overlong word", 40, {"overlong ", "word"}},
        {"over&shy;long &shy;word", 40, {"overlong ", "word"}}, // where it could be divided
        {"<NOBR>a b c d</NOBR> e", 30, {"a b c d ", "e"}},
        {"&#26085;&#26412;&#35486;", 20, {"日本", "語"}},
        {"a &#128512;&#128512;", 30, {"a 😀", "😀"}},
        {"👍🏽👍🏽", 30, {"👍🏽", "👍🏽"}},
        {"日本語，日", 30, {"日本", "語，日"}},
        {"日𠮷，日", 20, {"日", "𠮷，", "日"}},
        {"ab，cd", 30, {"ab，", "cd"}},
        {"ภาษาไทย", 50, {"ภาษา", "ไทย"}},
    };
    for (const auto& c : cases) {
        TTestDocument test(c.Html, c.Width + 20);
        EXPECT_EQ(c.Lines, test.Lines()) << c.Html << " at " << c.Width;
    }
}

TEST(TextLines, AnOverlongWordWidensTheDocument) {
    EXPECT_EQ(160 + 20, TTestDocument("incomprehensible", 100).Size.Width);
    EXPECT_EQ(50 + 160 + 20, TTestDocument("<P STYLE='text-indent: 50px'>incomprehensible", 100).Size.Width);
}

TEST(TextLines, AreAlignedAsTheStyleSays) {
    const struct {
        const char* Align;
        int X;
    } cases[] = {{"left", 10}, {"center", 35}, {"right", 60}, {"justify", 10}};
    for (const auto& c : cases)
        for (const char* html : {"<P ALIGN=%1>12345", "<DIV ALIGN=%1><PRE>12345"}) {
            TTestDocument test(QString::fromLatin1(html).arg(c.Align), 120);
            EXPECT_EQ(c.X, test.Text(0).Lines()[0].X) << html << c.Align;
        }
    TTestDocument tooLong("<P ALIGN=right>incomprehensible", 120);
    EXPECT_EQ(10, tooLong.Text(0).Lines()[0].X) << "what doesn't fit must not vanish at the left";
}

TEST(TextLines, JustifiedOnesSpreadTheRestOverTheirBlanks) {
    TTestDocument test("<P STYLE='text-align: justify'>aa bb ccccccc", 120);
    const LineRec& first = test.Text(0).Lines()[0];
    EXPECT_EQ(6, first.Count);
    EXPECT_EQ(1, first.BlankCount);
    EXPECT_EQ(50, first.ExtraWidth);
    EXPECT_EQ(0, test.Text(0).Lines()[1].BlankCount) << "the last line stays as it is";

    // 11 pixels for two blanks: the first one takes the odd pixel, in the text as under the mouse.
    TTestDocument odd("<P STYLE='text-align: justify'>a b c dddddd", 81);
    EXPECT_EQ(10 + 10 + 10 + 6, odd.Document.CursorPoint(2).X);
    EXPECT_EQ(10 + 30 + 10 + 11, odd.Document.CursorPoint(4).X);
    EXPECT_EQ(2, odd.Document.CaretAt({36, 10}).Position);
    EXPECT_EQ(1, odd.Document.CaretAt({27, 10}).Position);
}

TEST(TextLines, LineHeightLeavesTheLargerHalfBelow) {
    TTestDocument test("<P STYLE='line-height: 25px'>a<BR>b");
    const LineRec& line = test.Text(0).Lines()[0];
    EXPECT_EQ(2, line.SpaceAbove);
    EXPECT_EQ(3, line.SpaceBelow);
    EXPECT_EQ(5 + 25 + 2, test.TextTop(1));

    TTestDocument picture("<P STYLE='line-height: 25px'><IMG WIDTH=20 HEIGHT=40><BR>b");
    EXPECT_EQ(5 + 40 + 13 + 2, picture.TextTop(1));

    UseTestFont(false); // whose letters fill the line
    const auto heightWith = [](const char* lineHeight) {
        return TTestDocument(QStringLiteral("<P STYLE='line-height: %1'>a").arg(lineHeight)).Size.Height;
    };
    EXPECT_EQ(heightWith("150%"), heightWith("1.5"));
    UseTestFont(true);
}

TEST(TextLines, HaveTheLettersOfTheirStyle) {
    const struct {
        const char* Style;
        const char* Text;
    } cases[] = {{"text-transform: uppercase", "AB 1"},
                 {"text-transform: lowercase", "ab 1"},
                 {"font-variant: small-caps", "AB 1"},
                 {"text-transform: lowercase; font-variant: small-caps", "AB 1"}};
    for (const auto& c : cases) {
        TTestDocument test(QStringLiteral("<P STYLE='%1'>Ab 1").arg(c.Style));
        EXPECT_EQ(c.Text, test.Text(0).Text()) << c.Style;
    }
}

TEST(TextLines, TheFirstOneIsIndented) {
    TTestDocument test("<P STYLE='text-indent: 30px'>ab cd", 70);
    EXPECT_EQ(40, test.Text(0).Lines()[0].X);
    EXPECT_EQ(10, test.Text(0).Lines()[1].X);
}

TEST(TextLines, PreformattedOnesNeverWrap) {
    TTestDocument test("<PRE>\r\n<A HREF=\"back\">Back</A><BR>\r\nx  y<BR>\r\n</PRE>", 30);
    QStringList texts;
    for (const TSection* text : test.Texts())
        texts << text->Text();
    EXPECT_EQ(QStringList({"", "Back", "x  y", ""}), texts);
    EXPECT_EQ(1u, test.Text(2).Lines().size());
    EXPECT_TRUE(test.Document.HitLink({15, 5 + 20 + 5}).Link.IsLink());
}

TEST(TextLines, ResultsOfHandsAreOneTextEach) {
    TTestDocument test(
        "Ring Game\r\n<BR>\r\n<A HREF=\"1\">1</A> - Bob wins 30\r\n<A NAME=\"end\"></A><BR>\r\n");
    ASSERT_EQ(2u, test.Texts().size());
    EXPECT_EQ("Ring Game", test.Text(0).Text());
    EXPECT_EQ("1 - Bob wins 30", test.Text(1).Text());
    EXPECT_EQ(5, test.TextTop(0));
    EXPECT_EQ(25, test.TextTop(1));
    ASSERT_EQ(1u, test.Document.Links.Runs().size());
    EXPECT_EQ("1", test.Document.HitLink({15, 30}).Link.Url);
    EXPECT_FALSE(test.Document.HitLink({25, 30}).Link.IsLink());
    ASSERT_TRUE(test.Document.IDNames.Find("END"));
    EXPECT_EQ(25, test.Document.IDNames.Find("end")->TargetY());
}

TEST(TextLines, WrapByTheFontOfEachWord) {
    UseTestFont(false); // that one has one size only
    TTestDocument test("<font size=1>a</font><font size=7>" + QStringLiteral(" words").repeated(20), 300);
    UseTestFont(true);
    EXPECT_LE(test.Size.Width, 300);
    EXPECT_GT(test.Text(0).Lines().size(), 5u);
}
