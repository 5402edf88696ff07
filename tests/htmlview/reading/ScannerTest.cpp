#include "Outline.h"
#include "Readhtml.h"

#include "HtmlScanner.h"

#include <gtest/gtest.h>

namespace {

QString TextOf(const QByteArray& source) {
    IDocumentHost host;
    TSectionList document(host);
    document.ApplyDefaults({.FontName = "Test", .PreFontName = "Test"});
    ReadHtmlDocument({source}, document);
    QString result;
    document.VisitTexts([&](TSection& text) { result += text.Text(); });
    return result;
}

} // namespace

TEST(Scanner, ReadsTextFromBytes) {
    const struct {
        QByteArray Source;
        QString Text;
    } cases[] = {
        {"a\r\n  \t b&amp;c&hellip;&#65;&Amp;&#xZ", "a b&c\u2026A&Amp;&#xZ"},
        {"&amp&#x41;&#X41&#;&nosuch;&hellip", "&AA&#;&nosuch;\u2026"},
        {"&#128512;&#1114112;&#99999999999999999999;&#10;", "\U0001F600???"},
        {"\xEF\xBB\xBF\xC3\xA9&#233;&#150;", "\u00E9\u00E9\u2013"}, // with the mark of UTF-8
        {"a < b</>c", "a < bc"},
        {"<!DOCTYPE html>a<!-- x -- >b<!-- - --!>c<!-- > --->d<!x>e", "abcde"},
        {"<?xml version=\"1.0\"?>a<?x?>b<?>c<?-- x -->d", "abcd"},
        {"a<!-- open", "a"},
        {"<TABLE><TR><TD>a<TD>b<!-- open", "ab"},              // nothing that was read is lost
        {"<TABLE><TR><TD>a\x01\x02\x08z<\x04/TABLE>c", "azc"}, // as some come along with what is pasted
        {QByteArray("a\0b", 3), "ab"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='text/html; charset=windows-1251'>\xC4\xE0&#150;",
         "\u0414\u0430\u2013"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=utf-8'>\xC3\xA9", "\u00E9"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=koi8-r'>\xE4\xC1&#160;", "\u0414\u0430\u00A0"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=koi8-u'>\xE4\xA7", "\u0414\u0457"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=ISO-8859-5'>\xB4\xD0&#146;", "\u0414\u0430\u2019"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=ISO-8859-15'>c\xBDur 5 \xA4", "c\u0153ur 5 \u20AC"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=ISO-8859-13'>\xE0\xF8", "\u0105\u0173"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=ISO-8859-7'>\xB6", "\u0386"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=tis-620'>\xA1", "\u0E01"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=ibm866'>\x84\xA0", "\u0414\u0430"},
        {"<META CHARSET=windows-1251>\xC4\xE0", "\u0414\u0430"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=gbk'>\xD6\xD0", "\u4E2D"},
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=euc-jp'>\xA4\xA2"
         "a<META HTTP-EQUIV=Content-Type CONTENT='charset=euc-jp'>\xA4\xA2",
         "\u3042a\u3042"},
        {"<META CHARSET=euc-jp>\x8E\xB1\xA4\xA2", "\uFF71\u3042"}, // a narrow letter and a wide one
        {"a\x1B$B$\"\x1B(Bb", "a\u3042b"},
        {"<FONT CHARSET=windows-1251>\xC4</FONT>", "\u0414"},
        {"caf\xE9 \x96 <B>gar\xE7on</B> \xC3\xA9", "caf\u00E9 \u2013 gar\u00E7on \u00E9"}, // without a set
        {"<META HTTP-EQUIV=Content-Type CONTENT='charset=utf-8'>caf\xE9", "caf\uFFFD"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.Text, TextOf(c.Source)) << c.Source.constData();
}

// Our own marks in a text are such characters.
TEST(Scanner, PlainTextHasNoControlCharacters) {
    IDocumentHost host;
    TSectionList document(host);
    document.ApplyDefaults({.FontName = "Test", .PreFontName = "Test"});
    ReadTextDocument({"a\x02\x04\x08z", true}, document);
    document.LayoutDocument(300, 300);
    EXPECT_EQ("az", document.TextAt(0)->Text());
}

TEST(Scanner, KnowsWhereTheTextStood) {
    TTestDocument test(QString("<B>\u00E9</B>&amp;x\r\n\r\n\U0001F600y"));
    const int sources[] = {3, 9, 14, 15, 19, 19, 23}; // in bytes; both halves of a pair have one place
    for (int i = 0; i < int(std::size(sources)); ++i)
        EXPECT_EQ(sources[i], test.Document.SourceIndexOf(i)) << i;
}

TEST(Scanner, ReadsAttributes) {
    IDocumentHost host;
    TSectionList document(host);
    const TPropStack styles(document.Styles);
    const struct {
        const char* Attributes;
        QStringList Values; // each with its number, if it is one
    } cases[] = {
        {"WIDTH=50% HEIGHT=100px", {"WIDTH=50%", "50", "HEIGHT=100px", ""}},
        {"width=50 % x", {"WIDTH=50%", "50", "X=", ""}},
        {"a='50%' a='50%%' a='2.5' a='3.5' a=-3 a='.5x'",
         {"A=50%", "50", "A=50%%", "", "A=2.5", "2", "A=3.5", "4", "A=-3", "-3", "A=.5x", ""}},
        {"WIDTH=1e30 HEIGHT='-1e999'", {"WIDTH=1e30", "2147483647", "HEIGHT=-1e999", ""}},
        {"BORDER a BORDER=0", {"BORDER=", "1", "A=", "", "BORDER=0", "0"}},
        {"HREF=1%20a.html", {"HREF=1%20a.html", ""}},
        {"a='\"b\"' b=\"<!--'\r\n-->\"", {"A=\"b\"", "", "B=<!--'-->", ""}},
        {"href=\"x?a=1&hellip=2&copy=3&hellip;\"", {"HREF=x?a=1&hellip=2\u00A9=3\u2026", ""}},
        {"a=1 _b=2 c=3", {"A=1", "1"}},
        {"ONMOUSEOVER = x", {"ONMOUSEOVER=x", ""}},
    };
    for (const auto& c : cases) {
        THtmlScanner scanner(document, styles, QByteArray("<P ") + c.Attributes + ">text", true);
        scanner.FetchChar();
        scanner.NextToken();
        EXPECT_EQ(SymP, scanner.Symbol());
        QStringList values;
        for (const TAttribute& attribute : scanner.Attributes())
            values << attribute.Name + '=' + attribute.Value
                   << (attribute.HasNumber ? QString::number(attribute.Number) : QString());
        EXPECT_EQ(c.Values, values) << c.Attributes;
        scanner.NextToken();
        EXPECT_EQ("text", scanner.Text().Text()) << c.Attributes;
    }
}

TEST(Scanner, KnowsTags) {
    IDocumentHost host;
    TSectionList document(host);
    const TPropStack styles(document.Styles);
    THtmlScanner scanner(document, styles, "<h3><H7></li></Div ><nonsense>", true);
    scanner.FetchChar();
    const std::pair<THtmlSymbol, int> tags[] = {{SymH, 3},      {SymOtherTag, 0}, {SymOtherTag, 0},
                                                {SymEndDiv, 0}, {SymOtherTag, 0}, {SymEof, 0}};
    for (const auto& [symbol, level] : tags) {
        scanner.NextToken();
        EXPECT_EQ(symbol, scanner.Symbol());
        EXPECT_EQ(level, scanner.HeadingLevel());
    }
}
