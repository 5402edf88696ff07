#include "DesktopFonts.h"
#include "WholeCharacters.h"

#include <QFontDatabase>
#include <QGlyphRun>
#include <QPainter>
#include <QRawFont>
#include <QTextLayout>
#include <QVarLengthArray>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <memory>
#include <set>
#include <tuple>

namespace {

constexpr char DefaultFamily[] = "DejaVu Sans Condensed";
constexpr char FixedFamily[] = "Liberation Mono";
constexpr char FallbackFamily[] = "DejaVu Sans"; // has nearly all characters that others lack

struct TSubstitute {
    const char* Name;
    const char* Family;
    int Charset = 0;
    bool CardSuits = false; // has them at the codes 167 to 170
};
constexpr TSubstitute Substitutes[] = {
    {"Tahoma", DefaultFamily},
    {"MS Sans Serif", DefaultFamily},
    {"System", DefaultFamily},
    {"Arial Unicode MS", DefaultFamily},
    {"Arial", "Liberation Sans"},
    {"Times New Roman", "Liberation Serif"},
    {"Lucida Handwriting", "Liberation Serif"},
    {"Courier New", FixedFamily},
    {"Symbol", "DejaVu Sans", SymbolCharset, true},
    {"Wingdings", "DejaVu Sans", SymbolCharset},
};

bool allIsTestFont = false;
bool trueTypeAnswer = true;

// All that decides about the pixels of a character.
struct TLook {
    QString Family;
    int Charset = 0;
    bool CardSuits = false;
    int Height = 0; // as TFont::Height
    bool Bold = false;
    bool Italic = false;

    auto Fields() const { return std::tie(Family, Charset, CardSuits, Height, Bold, Italic); }
    bool operator<(const TLook& other) const { return Fields() < other.Fields(); }
};

TLook LookOf(const TFont& font) {
    const auto isFont = [&font](QAnyStringView name) {
        return QAnyStringView::compare(font.Name(), name, Qt::CaseInsensitive) == 0;
    };

    TLook look;
    look.Height = font.Height();
    look.Bold = font.Style().testFlag(fsBold);
    look.Italic = font.Style().testFlag(fsItalic);

    const auto* substitute = std::ranges::find_if(Substitutes, isFont, &TSubstitute::Name);
    if (substitute != std::end(Substitutes)) {
        look.Family = substitute->Family;
        look.Charset = substitute->Charset;
        look.CardSuits = substitute->CardSuits;
        return look;
    }
    const QStringList installed = InstalledFontNames();
    const auto family = std::ranges::find_if(installed, isFont);
    if (family != installed.end())
        look.Family = *family;
    else
        look.Family = font.Pitch() == fpFixed ? FixedFamily : DefaultFamily;
    return look;
}

// Sets hinting and smoothing itself, so that the desktop's settings for them change no pixel.
QFont QtFont(const QString& family, int emHeight, const TLook& look) {
    QFont font(family);
    font.setPixelSize(emHeight);
    font.setBold(look.Bold);
    font.setItalic(look.Italic);
    font.setHintingPreference(QFont::PreferFullHinting);
    font.setStyleStrategy(QFont::StyleStrategy(QFont::PreferAntialias | QFont::NoSubpixelAntialias));
    return font;
}

QRawFont LoadFont(const QString& family, int emHeight, const TLook& look) {
    QFont font = QtFont(family, emHeight, look);
    font.setStyleStrategy(QFont::StyleStrategy(font.styleStrategy() | QFont::NoFontMerging));
    return QRawFont::fromFont(font);
}

// Qt draws boxes for a script that no font has, in a font without a size, whose familyName() fails.
bool IsOfBoxes(const QGlyphRun& run) {
    return run.rawFont().pixelSize() <= 0;
}

// An installed family that has a character which the usual ones lack. Empty: there is none.
QString FamilyWith(const QString& character) {
    static std::map<QString, QString> families;
    const auto [found, isNew] = families.try_emplace(character);
    if (isNew) {
        QTextLayout layout(character, QFont(FallbackFamily));
        layout.beginLayout();
        layout.createLine();
        layout.endLayout();
        const QList<QGlyphRun> runs = layout.glyphRuns();
        if (!runs.isEmpty() && runs[0].glyphIndexes().value(0) != 0 && !IsOfBoxes(runs[0]))
            found->second = runs[0].rawFont().familyName();
    }
    return found->second;
}

int EmHeight(const TLook& look) {
    constexpr int DefaultHeight = 11;
    constexpr int MaxHeight = 4000; // documents ask for anything
    const int height = std::clamp(look.Height, -MaxHeight, MaxHeight);
    if (height == 0)
        return DefaultHeight;
    if (height < 0)
        return -height;
    const QRawFont font = LoadFont(look.Family, height, look);
    return std::max(1, int(std::lround(height * height / (font.ascent() + font.descent()))));
}

class TOutlineFace : public TFontFace {
public:
    explicit TOutlineFace(const TLook& look)
        : Look_(look), EmHeight_(EmHeight(look)), Families_{look.Family, QLatin1String(FallbackFamily)} {
        const QRawFont font = Font(0);
        Metrics_.Ascent = int(std::lround(font.ascent()));
        Metrics_.Descent = int(std::lround(font.descent()));
        Metrics_.Height = Metrics_.Ascent + Metrics_.Descent;
        Metrics_.InternalLeading = Metrics_.Height - int(font.pixelSize());
        Metrics_.ExternalLeading = int(std::lround(font.leading()));
        Metrics_.AverageCharWidth = int(std::lround(font.averageCharWidth()));
        Metrics_.MaxCharWidth = int(std::lround(font.maxCharWidth()));
        Metrics_.LineThickness = std::max(1, int(font.pixelSize()) / 14);
        Metrics_.Charset = look.Charset;
    }

    const TFontMetrics& Metrics() const override { return Metrics_; }

    int CharWidth(QChar character) const override { return GlyphOf(character).Width; }

    std::shared_ptr<const TJoinedText> Join(QStringView part) const override {
        if (part.isEmpty())
            return nullptr;
        constexpr size_t mostKept = 10'000;
        auto found = Joined_.find(part);
        if (found == Joined_.end()) {
            if (Joined_.size() == mostKept)
                Joined_.clear();
            found = Joined_.emplace(part.toString(), Shape(part)).first;
        }
        return found->second;
    }

    void Draw(QPainter& painter, QPoint origin, const TPlacedLine& line, TPlacedLine::TRange part,
              const QColor& color, int density) const override {
        painter.setPen(color);
        if (density > 1)
            painter.scale(1.0 / density, 1.0 / density); // glyphs are drawn in their final size
        TRun run;
        ForEachGlyph(line, part, [&](quint8 font, quint32 index, const QPointF& place) {
            if (font != run.Font) {
                Flush(painter, density, run);
                run.Font = font;
            }
            run.Indexes.append(index);
            run.Positions.append((place + origin) * density);
        });
        Flush(painter, density, run);
        if (density > 1)
            painter.scale(density, density);
    }

    QPainterPath Outline(QPoint origin, const TPlacedLine& line) const override {
        QPainterPath outline;
        ForEachGlyph(line, line.All(), [&](quint8 font, quint32 index, const QPointF& place) {
            outline.addPath(Font(font).pathForGlyph(index).translated(place + origin));
        });
        return outline;
    }

private:
    // In Families_. It also draws what no font has, as a box, for which others may have nothing.
    static constexpr quint8 Fallback = 1;

    struct TGlyph {
        quint32 Index = 0;
        qint16 Width = -1; // not looked up yet
        quint8 Font = 0;
    };
    using TPage = std::array<TGlyph, 256>;

    struct TRun {
        int Font = 0;
        QVarLengthArray<quint32, 128> Indexes;
        QVarLengthArray<QPointF, 128> Positions;
    };

    template <class F>
    void ForEachGlyph(const TPlacedLine& line, TPlacedLine::TRange part, F&& use) const {
        const QStringView text = line.Text();
        for (int i = part.Start; i < part.End; ++i) {
            const TJoinedPart together = JoinedPartAt(text, i);
            const auto joined = Join(text.mid(together.Start, together.End - together.Start));
            if (!joined) {
                const TGlyph& glyph = GlyphOf(text[i]);
                use(glyph.Font, glyph.Index, QPointF(line.LeftOf(i), Metrics_.Ascent));
                continue;
            }
            for (const TJoinedText::TGlyph& glyph : joined->Glyphs)
                if (const int character = int(together.Start + glyph.Character);
                    character >= i && character < part.End)
                    use(glyph.Font, glyph.Index,
                        QPointF(line.LeftOf(character) + glyph.X, Metrics_.Ascent + glyph.Y));
            i = int(together.End) - 1;
        }
    }

    quint8 FontOf(const QRawFont& font) const {
        const QString family = font.familyName();
        qsizetype index = Families_.indexOf(family);
        if (index < 0) {
            index = Families_.size();
            Families_ << family;
        }
        return quint8(index);
    }

    // Lays the characters out as Qt does, and notes for each of them how wide it is and what is drawn for it.
    std::shared_ptr<const TJoinedText> Shape(QStringView part) const {
        QFont font = QtFont(Look_.Family, EmHeight_, Look_);
        font.setFamilies(Families_.first(std::min<qsizetype>(Families_.size(), 2)));
        const bool fromRight = std::ranges::any_of(part.toUcs4(), IsReadFromRight);
        QTextOption option(Qt::AlignLeft | Qt::AlignAbsolute);
        option.setWrapMode(QTextOption::NoWrap);
        option.setTextDirection(fromRight ? Qt::RightToLeft : Qt::LeftToRight);
        QTextLayout layout(part.toString(), font);
        layout.setTextOption(option);
        layout.beginLayout();
        const QTextLine line = layout.createLine();
        layout.endLayout();

        if (std::ranges::any_of(layout.glyphRuns(), IsOfBoxes))
            return nullptr;

        TJoinedText joined;
        std::set<std::tuple<quint32, qreal, qreal>> drawn;
        joined.Widths.assign(size_t(part.size()), 0);
        TWholeCharacters characters(part);
        for (int start = 0, end; start < part.size(); start = end) {
            end = characters.Next(start);
            const auto [left, right] = std::minmax({line.cursorToX(start), line.cursorToX(end)});
            joined.Widths[size_t(start)] = int(std::lround(right) - std::lround(left));
            for (const QGlyphRun& run : layout.glyphRuns(start, end - start))
                for (qsizetype i = 0; i < run.glyphIndexes().size(); ++i) {
                    const quint32 index = run.glyphIndexes()[i];
                    const QPointF place = run.positions()[i];
                    if (!drawn.insert({index, place.x(), place.y()}).second)
                        continue; // one glyph for several characters
                    joined.Glyphs.push_back({.Index = index,
                                             .Font = index == 0 ? Fallback : FontOf(run.rawFont()),
                                             .Character = start,
                                             .X = float(place.x() - std::lround(left)),
                                             .Y = float(place.y() - line.ascent())});
                }
        }
        return std::make_shared<TJoinedText>(std::move(joined));
    }

    QRawFont Font(int family, int density = 1) const {
        QRawFont& font = Fonts_[{family, density}];
        if (!font.isValid())
            font = LoadFont(Families_[family], EmHeight_ * density, Look_);
        return font;
    }

    void Flush(QPainter& painter, int density, TRun& run) const {
        if (run.Indexes.isEmpty())
            return;
        QGlyphRun glyphs;
        glyphs.setRawFont(Font(run.Font, density));
        glyphs.setRawData(run.Indexes.constData(), run.Positions.constData(), int(run.Indexes.size()));
        painter.drawGlyphRun(QPointF(), glyphs);
        run.Indexes.clear();
        run.Positions.clear();
    }

    const TGlyph& GlyphOf(QChar character) const {
        std::unique_ptr<TPage>& page = Pages_[character.row()];
        if (!page)
            page = std::make_unique<TPage>();
        TGlyph& glyph = (*page)[character.cell()];
        if (glyph.Width < 0)
            glyph = FindGlyph(QStringView(&character, 1));
        return glyph;
    }

    TGlyph GlyphIn(quint8 family, const QString& character) const {
        return {.Index = Font(family).glyphIndexesForString(character).value(0), .Font = family};
    }

    TGlyph FindGlyph(QStringView character) const {
        constexpr char16_t Suits[] = u"\u2663\u2666\u2665\u2660";
        QString text = character.toString();
        if (Look_.CardSuits && text[0] >= QChar(167) && text[0] <= QChar(170))
            text[0] = Suits[text[0].unicode() - 167];
        else if (text[0].category() == QChar::Other_Control)
            text[0] = ' ';

        TGlyph glyph = GlyphIn(0, text);
        for (quint8 family = 1; glyph.Index == 0 && family < Families_.size(); ++family)
            glyph = GlyphIn(family, text);
        if (const QString family = glyph.Index == 0 ? FamilyWith(text) : QString();
            !family.isEmpty() && !Families_.contains(family)) {
            Families_ << family;
            glyph = GlyphIn(quint8(Families_.size() - 1), text);
        }
        glyph.Width = qint16(std::lround(Font(glyph.Font).advancesForGlyphIndexes({glyph.Index})[0].x()));
        return glyph;
    }

    TLook Look_;
    int EmHeight_;
    mutable QStringList Families_; // the font's own, then those for characters that it lacks
    mutable std::map<std::pair<int, int>, QRawFont> Fonts_; // by family and density
    TFontMetrics Metrics_;
    mutable std::array<std::unique_ptr<TPage>, 256> Pages_;
    mutable std::map<QString, std::shared_ptr<const TJoinedText>, std::less<>> Joined_;
};

class TTestFace : public TFontFace {
public:
    const TFontMetrics& Metrics() const override {
        static constexpr TFontMetrics metrics{.Height = 20,
                                              .Ascent = 16,
                                              .Descent = 4,
                                              .InternalLeading = 4,
                                              .AverageCharWidth = 10,
                                              .MaxCharWidth = 10};
        return metrics;
    }

    int CharWidth(QChar character) const override { return character.isLowSurrogate() ? 0 : 10; }
    std::shared_ptr<const TJoinedText> Join(QStringView) const override { return nullptr; }

    void Draw(QPainter& painter, QPoint origin, const TPlacedLine& line, TPlacedLine::TRange part,
              const QColor& color, int) const override {
        painter.fillPath(CellsOf(origin, line, part), color);
    }

    QPainterPath Outline(QPoint origin, const TPlacedLine& line) const override {
        return CellsOf(origin, line, line.All());
    }

private:
    static QPainterPath CellsOf(QPoint origin, const TPlacedLine& line, TPlacedLine::TRange part) {
        QPainterPath cells;
        for (int i = part.Start; i < part.End; ++i)
            if (!line.Text()[i].isSpace() && !line.Text()[i].isLowSurrogate())
                cells.addRect(origin.x() + line.LeftOf(i) + 1, origin.y() + 4, 8, 12);
        return cells;
    }
};

} // namespace

const TFontFace& FontFace(const TFont& font) {
    static const TTestFace testFace;
    if (allIsTestFont)
        return testFace;

    if (!font.Face_) {
        if (font.Name().compare("Test", Qt::CaseInsensitive) == 0) {
            font.Face_ = &testFace;
        } else {
            // Never freed: at the end of the program Qt's fonts are gone before our static objects.
            static auto& faces = *new std::map<TLook, TOutlineFace>;
            const TLook look = LookOf(font);
            font.Face_ = &faces.try_emplace(look, look).first->second;
        }
    }
    return *font.Face_;
}

QFont ToQFont(const TFont& font) {
    const TLook look = LookOf(font);
    return QtFont(look.Family, EmHeight(look), look);
}

QStringList InstalledFontNames() {
    static const QStringList names = [] {
        QStringList result = QFontDatabase::families();
        for (const TSubstitute& substitute : Substitutes)
            if (!result.contains(QLatin1String(substitute.Name), Qt::CaseInsensitive))
                result += substitute.Name;
        result.sort(Qt::CaseInsensitive);
        return result;
    }();
    return names;
}

bool IsTrueType(const TFont&) {
    return trueTypeAnswer;
}

void SetTrueTypeAnswer(bool trueType) {
    trueTypeAnswer = trueType;
}

void UseTestFont(bool use) {
    allIsTestFont = use;
}
