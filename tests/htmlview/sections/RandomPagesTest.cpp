#include "LayoutFaults.h"
#include "TestDocument.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// Floats, tables and texts that meet in every way.
class TRandomPage {
public:
    explicit TRandomPage(unsigned seed) : Random_(seed) {}

    QString Html() {
        QString html;
        for (int i = 2 + Below(6); i > 0; --i)
            html += Piece(2);
        return html;
    }

private:
    int Below(int limit) { return int(Random_() % unsigned(limit)); }

    QString Words() {
        static const QString letters = QStringLiteral("abcאבגاب日本語，กขค");
        QString words;
        for (int i = 1 + Below(15); i > 0; --i)
            words += QString(1 + Below(7), letters[Below(int(letters.size()))]) + QChar(' ');
        return words;
    }

    // $: a side, ~: words, #: a size, &: a small number, *: another piece
    QString Piece(int depth) {
        static constexpr const char* pieces[] = {
            " ~",
            "<P>~",
            "<HR>",
            "<PRE STYLE='margin: 0 &% 0 &%'>code</PRE>",
            "<IMG ALIGN=$ WIDTH=# HEIGHT=#>",
            "<DIV STYLE='float: $; width: #px'>~</DIV>",
            "<DIV STYLE='float: $; width: 1&%'>~</DIV>",
            "<TABLE><TD>~<TD>~</TABLE>",
            "<TABLE ALIGN=$><TD>~<TD>~</TABLE>",
            "<TABLE HEIGHT='1&%'><TD>~</TABLE>",
            // These hold others.
            "<DIV STYLE='margin: 0 &px 0 &px'>**</DIV>",
            "<DIV STYLE='height: #%; padding: &px &%'>**</DIV>",
            "<TABLE><CAPTION>~</CAPTION><TD>~<TD>*</TABLE>",
            "<TABLE HEIGHT=#><TD VALIGN=top>**<TD>~</TABLE>",
            "<TABLE HEIGHT='#%'><TR HEIGHT='#%'><TD>*<TABLE HEIGHT='100%'><TD>~</TABLE><TR><TD "
            "HEIGHT=#>**</TABLE>",
        };
        constexpr int plain = 10;
        QString html;
        for (const char c : std::string_view(pieces[Below(depth > 0 ? int(std::size(pieces)) : plain)]))
            html += c == '$'   ? QString(Below(2) ? "left" : "right")
                    : c == '~' ? Words()
                    : c == '#' ? QString::number(10 + Below(130))
                    : c == '&' ? QString::number(Below(25))
                    : c == '*' ? Piece(depth - 1)
                               : QString(QChar(c));
        return html;
    }

    std::mt19937 Random_;
};

} // namespace

TEST(RandomPages, ShowAllOfThemselves) {
    for (unsigned seed = 0; seed < 1000; ++seed) {
        const QString html = TRandomPage(seed).Html();
        for (const int width : {220, 300, 450}) {
            TTestDocument test(html, width);
            EXPECT_EQ(QStringList(), LayoutFaults(test.Document, test.Size))
                << html.toStdString() << " at " << width << ", page " << seed;
        }
    }
}
