#include "TestDocument.h"

#include "Bitmap.h"
#include "WholeCharacters.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// Words of many scripts in one paragraph, with all that can stand among them.
class TRandomText {
public:
    explicit TRandomText(unsigned seed) : Random_(seed) {}

    int Below(int limit) { return int(Random_() % unsigned(limit)); }

    QString Html() {
        static constexpr const char* sides[] = {"left", "right", "center", "justify"};
        return QStringLiteral("<P ALIGN=%1>%2").arg(sides[Below(4)], Pieces(3 + Below(8), 2));
    }

private:
    QString Word() {
        static const QStringList parts{"a", "bc", "א",    "בגד", "س",   "لام",     "12",
                                       "(", ").", "日本", "，",  "ไทย", "👍🏽"};
        QString word;
        for (int i = 1 + Below(4); i > 0; --i)
            word += parts[Below(int(parts.size()))];
        return word;
    }

    QString Pieces(int count, int depth) {
        QString html;
        for (; count > 0; --count)
            html += Piece(depth);
        return html;
    }

    // ~: a word, *: other pieces
    QString Piece(int depth) {
        static constexpr const char* pieces[] = {
            "~",
            " ~ ~ ",
            "~&nbsp;~",
            "&rlm;",
            "<BR>",
            "<INPUT TYPE=checkbox>",
            "<IMG WIDTH=23 HEIGHT=14>",
            "<IMG ALIGN=left WIDTH=30 HEIGHT=30>",
            "<A HREF=x>*</A>",
            "<B>*</B>",
            "<SPAN STYLE='letter-spacing: 3px'>*</SPAN>",
            "<SPAN STYLE='font-variant: small-caps'>*</SPAN>",
            "<SPAN STYLE='background: #ffff00; border: 1px solid #ff0000'>*</SPAN>",
        };
        constexpr int plain = 8;
        QString html;
        for (const char c : std::string_view(pieces[Below(depth > 0 ? int(std::size(pieces)) : plain)]))
            html += c == '~' ? Word() : c == '*' ? Pieces(1 + Below(3), depth - 1) : QString(QChar(c));
        return html;
    }

    std::mt19937 Random_;
};

QImage WithSelection(TTestDocument& test, int start, int end) {
    test.Document.SelStart = start;
    test.Document.SelEnd = end;
    const TRect page{0, 0, test.Size.Width, test.Size.Height};
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(page.Width(), page.Height());
    test.Document.PaintDocument(bitmap->Canvas(), page, {});
    return bitmap->Image().convertToFormat(QImage::Format_RGB32);
}

QRect Difference(const QImage& a, const QImage& b) {
    QRect area;
    for (int y = 0; y < a.height(); ++y)
        for (int x = 0; x < a.width(); ++x)
            if (a.pixel(x, y) != b.pixel(x, y))
                area |= QRect(x, y, 1, 1);
    return area;
}

} // namespace

TEST(RandomTexts, AreHitAndSelectedWhereTheyAreSeen) {
    for (unsigned seed = 0; seed < 60; ++seed) {
        TRandomText random(seed);
        const QString html = random.Html();
        TTestDocument test(html, 100 + random.Below(250));
        SCOPED_TRACE(QStringLiteral("%1 at %2, text %3").arg(html).arg(test.Width).arg(seed).toStdString());
        const TSectionList& document = test.Document;
        const QImage plain = WithSelection(test, 0, 0);
        std::vector<QRect> cells;
        for (int i = 0; i < document.CharacterCount(); ++i) {
            const QImage selected = WithSelection(test, i, i + 1);
            const QRect cell = Difference(plain, selected);
            cells.push_back(cell);
            for (const int x : {cell.left(), cell.right()})
                if (const TPoint point{x, cell.center().y()}; !cell.isNull()) {
                    EXPECT_EQ(i, document.CaretAt(point).Character);
                    const bool isBlue = (selected.pixel(cell.topLeft()) & 0xFFFFFF) == 0x0000FF;
                    EXPECT_EQ(isBlue, document.HitLink(point).Link.IsLink()) << i;
                }
        }

        const int start = random.Below(document.CharacterCount() + 1);
        const int end = start + random.Below(document.CharacterCount() - start + 1);
        const QImage some = WithSelection(test, start, end);
        for (int i = 0; i < document.CharacterCount(); ++i)
            if (const QRect cell = cells[size_t(i)]; !cell.isNull()) {
                EXPECT_EQ(i >= start && i < end, some.copy(cell) != plain.copy(cell))
                    << i << " in " << start << ".." << end;
            }

        for (const TSection* text : test.Texts())
            for (const LineRec& line : text->Lines())
                EXPECT_EQ(line.Start, TWholeCharacters(text->Text()).StartAt(line.Start));
    }
}
