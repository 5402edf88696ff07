#include "ViewerFonts.h"

#include <QHash>

#include <cmath>
#include <unordered_map>

namespace {

struct THashFontInfo {
    size_t operator()(const ThtFontInfo& info) const {
        return qHashMulti(0, info.Name, info.Size, int(info.Style), quint32(info.Color),
                          quint32(info.BackgroundColor), info.Charset);
    }
};

TFontRef MakeFont(const ThtFontInfo& info) {
    Owned<TMyFont> font = NewOwned<TMyFont>();
    font->SetName(info.Name);
    font->SetHeight(-int(std::nearbyint(ScreenPixelsPerInch * info.Size / 72)));
    font->SetStyle(info.Style);
    font->SetColor(info.Color);
    font->BackgroundColor = info.BackgroundColor;

    const TFontMetrics& metrics = font->Face().Metrics();
    font->SetCharset(metrics.Charset == SymbolCharset ? SymbolCharset : info.Charset);
    font->TextHeight = metrics.Height;
    font->Descent = metrics.Descent;
    font->ExternalLeading = metrics.ExternalLeading;
    font->MaxCharWidth = metrics.MaxCharWidth;
    font->Units.Em = metrics.Height - metrics.InternalLeading;
    font->Units.Ex = font->Units.Em / 2;
    if (const int* pixels = std::get_if<int>(&info.LetterSpacing))
        font->LetterSpacing = *pixels;
    else if (const QString* text = std::get_if<QString>(&info.LetterSpacing))
        font->LetterSpacing = ConvertLength(*text, false, font->Units.Em, 0, font->Units);
    return TFontRef(font.release(), TFreeObject());
}

} // namespace

void TMyFont::ApplyTo(TCanvas& canvas) const {
    canvas.Font().Assign(this);
    canvas.CharacterExtra = LetterSpacing;
}

TFontRef FontFor(const ThtFontInfo& info) {
    // The fonts in use. Entries of fonts that have gone are removed whenever the table has doubled.
    static std::unordered_map<ThtFontInfo, std::weak_ptr<const TMyFont>, THashFontInfo> fonts;
    static size_t sweepAt = 64;
    if (const auto known = fonts.find(info); known != fonts.end())
        if (TFontRef font = known->second.lock())
            return font;
    if (fonts.size() >= sweepAt) {
        std::erase_if(fonts, [](const auto& item) { return item.second.expired(); });
        sweepAt = std::max<size_t>(64, fonts.size() * 2);
    }
    TFontRef font = MakeFont(info);
    fonts[info] = font;
    return font;
}

QString FirstInstalledFont(const QString& families) {
    static const QHash<QString, QString> generic{{"serif", "Times New Roman"},
                                                 {"monospace", "Courier New"},
                                                 {"sans-serif", "Arial"},
                                                 {"cursive", "Lucida Handwriting"}};
    static const QHash<QString, QString> installed = [] {
        QHash<QString, QString> names;
        for (const QString& name : InstalledFontNames())
            names.insert(name.toLower(), name);
        return names;
    }();
    for (const QString& item : families.split(QLatin1Char(','))) {
        QString name = item.trimmed();
        name = generic.value(name.toLower(), name);
        for (const char quote : {'"', '\''}) {
            if (name.endsWith(QLatin1Char(quote)))
                name.chop(1);
            if (name.startsWith(QLatin1Char(quote)))
                name.remove(0, 1);
        }
        if (const auto found = installed.find(name.toLower()); found != installed.end())
            return *found;
    }
    return {};
}
