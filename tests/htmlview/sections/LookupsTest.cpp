#include "TestDocument.h"

#include <gtest/gtest.h>

TEST(Lookups, SelectedTextIsCopied) {
    const struct {
        const char* Html;
        int Start, End;
        const char* Text;
    } cases[] = {
        {"one two three", 4, 7, "two"},
        {"one two three", 0, 13, "one two three"}, // over several lines
        {"one<BR>two", 1, 5, "ne\r\ntw"},
        {"<P>one<P>two", 0, 6, "one\r\n\r\ntwo"},
        {"<TABLE><TR><TD>a<TD>b</TABLE>c", 0, 3, "a\r\nb\r\nc"},
        {"one", 2, 2, ""},
        {"a<IMG SRC=x>b", 0, 3, "ab"},
        {"<P>a<P STYLE='display: none'>hidden<P>b", 0, 2, "a\r\n\r\nb"},
    };
    for (const auto& c : cases) {
        TTestDocument test(c.Html, 90);
        test.Document.SelStart = c.Start;
        test.Document.SelEnd = c.End;
        EXPECT_EQ(c.Text, test.Document.SelectedText()) << c.Html;
    }
}

TEST(Lookups, TextIsFoundInReadingOrder) {
    TTestDocument test("one <B>Two</B><TABLE><TR><TD>two<TD>three<TR><TD>two</TABLE>two");
    const TSectionList& document = test.Document;
    EXPECT_EQ(7, document.SearchForward(0, "two", true));
    EXPECT_EQ(4, document.SearchForward(0, "two", false));
    EXPECT_EQ(7, document.SearchForward(5, "two", false));
    EXPECT_EQ(15, document.SearchForward(8, "two", true));
    EXPECT_EQ(18, document.SearchForward(16, "two", true));
    EXPECT_EQ(-1, document.SearchForward(19, "two", true));

    EXPECT_EQ(18, document.SearchBackward(21, "two", true));
    EXPECT_EQ(15, document.SearchBackward(20, "two", true)) << "not the one that goes on past the start";
    EXPECT_EQ(4, document.SearchBackward(9, "two", false));
    EXPECT_EQ(-1, document.SearchBackward(6, "two", false));

    TTestDocument towns("Isparta, İzmir, IZMIR");
    EXPECT_EQ(9, towns.Document.SearchForward(0, "izmir", false));
    EXPECT_EQ(16, towns.Document.SearchBackward(21, "izmir", false));
}

TEST(Lookups, AClickPutsTheCaretAtTheNearerSide) {
    TTestDocument test("abc<P>de");
    const struct {
        TPoint Point;
        int Position;
        bool InText;
    } cases[] = {
        {{14, 10}, 0, true},  {{16, 10}, 1, true},   {{39, 10}, 3, true}, {{41, 10}, 3, false},
        {{9, 10}, -1, false}, {{12, 30}, -1, false}, {{12, 45}, 3, true}, {{300, 45}, 5, false},
    };
    for (const auto& c : cases) {
        const TCaretHit hit = test.Document.CaretAt(c.Point);
        EXPECT_EQ(c.Position, hit.Position) << c.Point.X << ", " << c.Point.Y;
        EXPECT_EQ(c.InText, hit.Character >= 0) << c.Point.X << ", " << c.Point.Y;
    }
}

TEST(Lookups, HebrewLinesBeginAtTheRight) {
    TTestDocument test("\u05d0\u05d1\u05d2 \u05d3\u05d4\u05d5", 80);
    ASSERT_EQ(2, test.Lines().size());
    for (const int x : {38, 41, 48, 60}) {
        EXPECT_EQ(0, test.Document.CaretAt({x, 10}).Position) << x;
        EXPECT_EQ(4, test.Document.CaretAt({x, 30}).Position) << x;
    }
    TTestDocument latin("abc def", 80);
    EXPECT_EQ(4, latin.Document.CaretAt({60, 10}).Position) << "behind the blank";
}

TEST(Lookups, ALineIsHitAsFarAsItReaches) {
    for (const char* tag : {"PRE", "NOBR"}) {
        TTestDocument test(QStringLiteral("<%1>%2</%1>").arg(tag, QString(100, 'w')), 300);
        EXPECT_EQ(80, test.Document.CaretAt({812, 10}).Position) << tag;
    }
}

TEST(Lookups, PlacesInTheSourceAreFoundAgain) {
    const QString html = "ab &amp;  c<!-- no --><P>d\303\251";
    TTestDocument test(html);
    const TSectionList& document = test.Document;
    for (const auto& [position, source] :
         std::map<int, int>{{0, 0}, {2, 2}, {3, 3}, {4, 8}, {5, 10}, {6, 25}}) {
        EXPECT_EQ(source, document.SourceIndexOf(position)) << position;
        EXPECT_EQ(position, document.SourceToDocPos(source)) << source;
    }
    EXPECT_EQ(6, document.SourceToDocPos(15)) << "within the comment: what comes next";
    EXPECT_EQ(document.CharacterCount(), document.SourceToDocPos(1000));
}

TEST(Lookups, NamesLeadToTheirPlaces) {
    TTestDocument test("x<P ID=a><IMG ID=b SRC=x HEIGHT=50><A NAME='#c'>y</A><P ID=a>z<INPUT ID=d>");
    const auto target = [&](const char* name) { return test.Document.IDNames.Find(name)->TargetY(); };
    EXPECT_EQ(test.Text(2).OuterTop, target("A")) << "the last one of the name";
    EXPECT_EQ(39, target("b"));
    EXPECT_EQ(39, target("c"));
    EXPECT_EQ(test.Text(2).OuterTop, target("d"));
    test.Document.ClearDocument();
    EXPECT_FALSE(test.Document.IDNames.Find("a"));

    TTestDocument spelled("<P ID=sum>x<P ID=Sum>y");
    for (const auto& [name, text] : {std::pair("sum", 0), std::pair("Sum", 1), std::pair("SUM", 1)})
        EXPECT_EQ(spelled.Text(text).OuterTop, spelled.Document.IDNames.Find(name)->TargetY()) << name;
}

TEST(Lookups, ThePlaceInAPictureIsCountedWithinItsBorder) {
    for (const auto& [border, url] : {std::pair("BORDER=0", "go?5,7"), std::pair("", "go?4,6")}) {
        const TTestDocument test(
            QStringLiteral("<A HREF=go><IMG WIDTH=40 HEIGHT=40 ISMAP %1></A>").arg(QLatin1String(border)));
        EXPECT_EQ(url, test.Document.HitLink({10 + 5, 5 + 7}).Link.Url);
    }
}

TEST(Lookups, WhatFollowsALinkMovesWhenItsLettersGetWider) {
    TTestDocument test(
        "<STYLE>a:hover {letter-spacing: 5px}</STYLE><A HREF=x>ab</A>c<IMG WIDTH=20 HEIGHT=20>");
    const auto places = [&] {
        const int picture = test.Text(0).Objects().front()->DrawnX;
        return std::vector{test.Document.CursorPoint(1).X, test.Document.CursorPoint(2).X, picture};
    };
    test.Document.ShowHover(test.Document.HitLink({25, 20}), false);
    EXPECT_EQ(std::vector({25, 40, 50}), places());
    test.Document.CancelHover();
    EXPECT_EQ(std::vector({20, 30, 40}), places());
}

TEST(Lookups, AllPartsOfALinkChangeUnderTheMouse) {
    TTestDocument test("<STYLE>a:hover {color: #ff0000}</STYLE><A HREF=x>a<B>b</B>c</A> <A HREF=x>d</A>");
    const auto colors = [&] {
        std::vector<quint32> result;
        for (const auto& run : test.Text(0).Fonts())
            if (run->IsLink())
                result.push_back(ColorToRGB(run->RunFont().Color()));
        return result;
    };
    test.Document.ShowHover(test.Document.HitLink({25, 10}), false);
    EXPECT_EQ(std::vector<quint32>({clRed, clRed, clRed, clBlue}), colors());
    test.Document.CancelHover();
    EXPECT_EQ(std::vector<quint32>(4, clBlue), colors());
}
