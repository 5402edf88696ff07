#include "ImageObjects.h"
#include "LayoutFaults.h"
#include "TestDocument.h"

#include <gtest/gtest.h>

// Pages as others write them: whatever the width of the window, all of them can be read.
TEST(OtherPages, ShowAllOfThemselves) {
    const char* pages[] = {
        "<table><td nowrap><img width=16 height=16> filename.txt<td>a column of text that is long</table>",
        "<table><td nowrap><input type=checkbox> filename.txt<td>a column of text that is long</table>",
        "<table><td>-verbose --quiet ?all<td>says much, says little, says all</table>",
        "<img align=left width=150 height=100><ul><li>Downloads<li>Links</ul>after",
        "<img align=left width=150 height=100><ol><li>Downloads<ul><li>Links</ul></ol>after",
        "<img align=left width=150 height=100><table><caption>Results</caption><td>overlong<td>words</table>",
        "<img align=right width=150 "
        "height=100><table><caption>Results</caption><td>overlong<td>words</table>",
        "<style>ul {margin: 0; padding: 0}</style>"
        "<table><td><ul><li>Downloads</ul><td>a column of text that is long</table>",
        "<style>ul {margin: 0; padding: 0}</style>"
        "<table><td><ul><li>a<ul><li>Downloads</ul></ul><td>a column of text that is long</table>",
        "<div><img align=right width=50 height=100>many words beside the picture, which stands at the right "
        "edge "
        "of the block that the table widens beyond the window<table width=700><td>wide</table></div>",
        "<table><td><img width=80 height=20 hspace=20><td>a column of text that is long</table>",
        "<table><td><p style='text-indent: 30px'><img width=80 height=20><td>a column of text</table>",
        "<table><td><img align=middle width=80 height=60><td>a</table>",
        "<table><td><table align=left hspace=9><td>word</table><td>a column of text that is long</table>",
        "<table><td><pre style='margin: 0 10%'>a line of code</pre><td>a column of text that is long</table>",
        "<table><td><table style='margin-left: 15%'><td nowrap>some words</table><td>a column of "
        "text</table>",
        "<table><td>above<table height='100%'><td>inner</table>below<td height=300>high</table>",
        "<table height=300><td valign=top>above<table height='100%'><td>inner</table>below</table>",
        "<table><td height=300>above<table height='100%'><td>inner</table>below</table>",
        "<ul><li><span></table><img width=30 height=20>",
        "<body style='padding: 30px'><table width=700><td align=right>end</table>",
    };
    for (const char* html : pages)
        for (int width = 100; width <= 600; width += 25) {
            TTestDocument test(html, width);
            EXPECT_EQ(QStringList(), LayoutFaults(test.Document, test.Size)) << html << " at " << width;
        }
}

TEST(OtherPages, KeepTheirPicturesAtTheMargin) {
    for (const char* html :
         {"<style>td {vertical-align: top}</style><table><td><img align=left width=50 height=50>a</table>",
          "<p style='line-height: 20px'><img align=left width=50 height=50>a"}) {
        TTestDocument test(html);
        ASSERT_EQ(1u, test.Text(0).Lines().size()) << html;
        EXPECT_EQ(20, test.Text(0).Lines()[0].Advance()) << html;
    }
}

TEST(OtherPages, ALinkedPictureHasTheBorderThatItsStyleLeaves) {
    const struct {
        const char* Style;
        int Width;
    } cases[] = {{"", 22},
                 {"border: 0", 20},
                 {"border: none", 20},
                 {"border-width: 0", 20},
                 {"border-left: 1px solid red", 20}};
    for (const auto& c : cases) {
        TTestDocument test(QStringLiteral("<style>img {%1}</style><a href=x><img width=20 height=20></a>")
                               .arg(QLatin1String(c.Style)));
        EXPECT_EQ(c.Width, test.Text(0).Objects()[0]->ObjWidth) << c.Style;
    }
}

TEST(OtherPages, LookTheSameWhateverTheWidthWasBefore) {
    for (const char* html :
         {"<table><caption>x</caption><td><img style='width: 100%'></table>",
          "<table><td><input style='width: 100%'>some text</table>",
          "<table><td>word <img align=left style='width: 50%'> word<td>more text</table>"}) {
        TTestDocument test(html, 500);
        const auto picture = [&] {
            QStringList seen;
            for (const TSection* text : test.Texts())
                for (int i = 0; i <= text->CharCount; ++i) {
                    const TPoint place = text->CaretPoint(text->FirstPos + i);
                    seen << QStringLiteral("%1,%2").arg(place.X).arg(place.Y);
                }
            return seen;
        };
        const QStringList before = picture();
        for (const int width : {80, 500}) {
            test.Width = width;
            test.Layout();
        }
        EXPECT_EQ(before, picture()) << html;
    }
}

TEST(OtherPages, KeepCodeBesideFloatsWhereItHasRoom) {
    const QString page =
        QStringLiteral("<style>pre {margin: 0}</style><img align=right width=50 height=100><pre>%1</pre>");
    for (const auto& [code, top] : {std::pair("short", 5), {"this is much longer than that", 105}}) {
        TTestDocument test(page.arg(QLatin1String(code)), 300);
        EXPECT_EQ(top, test.TextTop(int(test.Texts().size()) - 1)) << code;
    }
}

TEST(OtherPages, AreNoWiderThanTheWindow) {
    for (const char* html : {"a<page>b", "<ul><li>a</ul>", "<body style='padding: 30px'>a"})
        EXPECT_EQ(300, TTestDocument(html, 300).Size.Width) << html;
}
