#include "HtmlColors.h"

#include "StyleValues.h"

#include <QHash>

#include <cmath>

namespace {

const QHash<QString, TColor>& SystemColors() {
    static const QHash<QString, TColor> colors{{"transparent", TransparentColor},
                                               {"background", clBackground},
                                               {"activecaption", clActiveCaption},
                                               {"inactivecaption", clInactiveCaption},
                                               {"menu", clMenu},
                                               {"window", clWindow},
                                               {"windowframe", clWindowFrame},
                                               {"menutext", clMenuText},
                                               {"windowtext", clWindowText},
                                               {"captiontext", clCaptionText},
                                               {"activeborder", clActiveBorder},
                                               {"inactiveborder", clInactiveBorder},
                                               {"appworkspace", clAppWorkSpace},
                                               {"highlight", clHighlight},
                                               {"hightlighttext", clHighlightText},
                                               {"buttonface", clBtnFace},
                                               {"buttonshadow", clBtnShadow},
                                               {"graytext", clGrayText},
                                               {"buttontext", clBtnText},
                                               {"inactivecaptiontext", clInactiveCaptionText},
                                               {"buttonhighlight", clBtnHighlight},
                                               {"threeddarkshadow", cl3DDkShadow},
                                               {"threedlightshadow", clBtnHighlight},
                                               {"infotext", clInfoText},
                                               {"infobackground", clInfoBk},
                                               {"scrollbar", clScrollBar},
                                               {"threedface", clBtnFace},
                                               {"threedhighlight", cl3DLight},
                                               {"threedshadow", clBtnShadow}};
    return colors;
}

const QHash<QString, TColor>& NamedColors() {
    static const QHash<QString, TColor> colors = [] {
        QHash<QString, TColor> result;
        for (const QString& name : QColor::colorNames())
            result.insert(name, FromQColor(QColor(name)));
        result.insert(SystemColors()); // "transparent" is among them
        return result;
    }();
    return colors;
}

// "255", "100%"
int ComponentFrom(const QString& text) {
    const QString trimmed = text.trimmed();
    if (const qsizetype percent = trimmed.indexOf(QLatin1Char('%')); percent >= 0)
        return int(std::nearbyint(std::clamp(trimmed.left(percent).toDouble() * 2.55, 0.0, 255.0)));
    return std::clamp(trimmed.toInt(), 0, 255);
}

// A fourth component would be an opacity, which we can't draw: such a text is no colour.
std::optional<TColor> ColorFromRgb(const QString& text) {
    if (!text.startsWith(QLatin1String("rgb(")) || !text.endsWith(QLatin1Char(')')))
        return std::nullopt;
    const QStringList parts = text.mid(4).chopped(1).split(QLatin1Char(','));
    if (parts.size() != 3)
        return std::nullopt;
    return RGB(ComponentFrom(parts[0]), ComponentFrom(parts[1]), ComponentFrom(parts[2]));
}

std::optional<TColor> ColorFromHex(QString digits) {
    if (digits.size() <= 3) {
        QString doubled;
        for (const QChar c : digits)
            doubled += QString(2, c);
        digits = doubled;
    }
    bool ok = false;
    const uint number = digits.toUInt(&ok, 16);
    if (!ok)
        return std::nullopt;
    return RGB(int(number >> 16 & 0xFF), int(number >> 8 & 0xFF), int(number & 0xFF));
}

} // namespace

std::optional<TColor> ColorFromString(const QString& text, bool hashRequired) {
    const QString name = text.trimmed().toLower();
    if (name.isEmpty())
        return std::nullopt;
    const qsizetype hash = name.lastIndexOf(QLatin1Char('#'));
    std::optional<TColor> color;
    if (name.startsWith(QLatin1String("rgb"))) {
        color = ColorFromRgb(name);
    } else {
        if (!name.startsWith(QLatin1Char('#'))) {
            if (const auto known = NamedColors().find(name); known != NamedColors().end())
                return *known;
        }
        const QString digits = name.mid(hash + 1).trimmed();
        const bool hasOpacity = digits.size() == 4 || digits.size() == 8; // in styles
        if (!hashRequired || (hash >= 0 && !hasOpacity))
            color = ColorFromHex(digits);
    }
    return color ? std::optional(WithPaletteFlag(*color)) : std::nullopt;
}
