#include "cxColorTables.h"

#include <QColor>
#include <QStringList>

#include <algorithm>

namespace {

constexpr QStringView IdentNames =
    u"clBlack clMaroon clGreen clOlive clNavy clPurple clTeal clGray clSilver clRed clLime clYellow "
    u"clBlue clFuchsia clAqua clWhite clMoneyGreen clSkyBlue clCream clMedGray clActiveBorder "
    u"clActiveCaption clAppWorkSpace clBackground clBtnFace clBtnHighlight clBtnShadow clBtnText "
    u"clCaptionText clDefault clGradientActiveCaption clGradientInactiveCaption clGrayText clHighlight "
    u"clHighlightText clHotLight clInactiveBorder clInactiveCaption clInactiveCaptionText clInfoBk "
    u"clInfoText clMenu clMenuBar clMenuHighlight clMenuText clNone clScrollBar cl3DDkShadow cl3DLight "
    u"clWindow clWindowFrame clWindowText";

constexpr QStringView HTMLNames =
    u"Black Silver Gray White Maroon Red Purple Fuchsia Green Lime Olive Yellow Navy Blue Teal Aqua";

constexpr QStringView X11Names =
    u"AliceBlue AntiqueWhite Aqua Aquamarine Azure Beige Bisque Black BlanchedAlmond Blue BlueViolet "
    u"Brown BurlyWood CadetBlue Chartreuse Chocolate Coral CornflowerBlue Cornsilk Crimson Cyan DarkBlue "
    u"DarkCyan DarkGoldenrod DarkGray DarkGreen DarkKhaki DarkMagenta DarkOliveGreen DarkOrange "
    u"DarkOrchid DarkRed DarkSalmon DarkSeaGreen DarkSlateBlue DarkSlateGray DarkTurquoise DarkViolet "
    u"DeepPink DeepSkyBlue DimGray DodgerBlue FireBrick FloralWhite ForestGreen Fuchsia Gainsboro "
    u"GhostWhite Gold Goldenrod Gray Green GreenYellow Honeydew HotPink IndianRed Indigo Ivory Khaki "
    u"Lavender LavenderBlush LawnGreen LemonChiffon LightBlue LightCoral LightCyan LightGoldenrodYellow "
    u"LightGreen LightGrey LightPink LightSalmon LightSeaGreen LightSkyBlue LightSlateGray "
    u"LightSteelBlue LightYellow Lime LimeGreen Linen Magenta Maroon MediumAquamarine MediumBlue "
    u"MediumOrchid MediumPurple MediumSeaGreen MediumSlateBlue MediumSpringGreen MediumTurquoise "
    u"MediumVioletRed MidnightBlue MintCream MistyRose Moccasin NavajoWhite Navy OldLace Olive OliveDrab "
    u"Orange OrangeRed Orchid PaleGoldenrod PaleGreen PaleTurquoise PaleVioletRed PapayaWhip PeachPuff "
    u"Peru Pink Plum PowderBlue Purple Red RosyBrown RoyalBlue SaddleBrown Salmon SandyBrown SeaGreen "
    u"Seashell Sienna Silver SkyBlue SlateBlue SlateGray Snow SpringGreen SteelBlue Tan Teal Thistle "
    u"Tomato Turquoise Violet Wheat White WhiteSmoke Yellow YellowGreen";

constexpr QStringView X11NamesByHue = // from pink by way of blue and green to red, and the greys
    u"LightPink Pink Crimson LavenderBlush PaleVioletRed HotPink DeepPink MediumVioletRed Orchid Thistle "
    u"Plum Violet Magenta Fuchsia DarkMagenta Purple MediumOrchid DarkViolet DarkOrchid Indigo "
    u"BlueViolet MediumPurple MediumSlateBlue SlateBlue DarkSlateBlue Lavender GhostWhite Blue "
    u"MediumBlue MidnightBlue DarkBlue Navy RoyalBlue CornflowerBlue LightSteelBlue LightSlateGray "
    u"SlateGray DodgerBlue AliceBlue SteelBlue LightSkyBlue SkyBlue DeepSkyBlue LightBlue PowderBlue "
    u"CadetBlue Azure LightCyan PaleTurquoise Cyan Aqua DarkTurquoise DarkSlateGray DarkCyan Teal "
    u"MediumTurquoise LightSeaGreen Turquoise Aquamarine MediumAquamarine MediumSpringGreen MintCream "
    u"SpringGreen MediumSeaGreen SeaGreen Honeydew LightGreen PaleGreen DarkSeaGreen LimeGreen Lime "
    u"ForestGreen Green DarkGreen Chartreuse LawnGreen GreenYellow DarkOliveGreen YellowGreen OliveDrab "
    u"Beige LightGoldenrodYellow Ivory LightYellow Yellow Olive DarkKhaki LemonChiffon PaleGoldenrod "
    u"Khaki Gold Cornsilk Goldenrod DarkGoldenrod FloralWhite OldLace Wheat Moccasin Orange PapayaWhip "
    u"BlanchedAlmond NavajoWhite AntiqueWhite Tan BurlyWood Bisque DarkOrange Linen Peru PeachPuff "
    u"SandyBrown Chocolate SaddleBrown Seashell Sienna LightSalmon Coral OrangeRed DarkSalmon Tomato "
    u"MistyRose Salmon Snow LightCoral RosyBrown IndianRed Red Brown FireBrick DarkRed Maroon White "
    u"WhiteSmoke Gainsboro LightGrey Silver DarkGray Gray DimGray Black";

std::vector<TcxNamedColor> TableOf(QStringView names, TColor (*colorNamed)(QStringView name)) {
    std::vector<TcxNamedColor> table;
    for (const QStringView name : names.split(' '))
        table.push_back({colorNamed(name), name.toString()});
    return table;
}

TColor WebColor(QStringView name) {
    return FromQColor(QColor(name));
}

TColor IdentColor(QStringView name) {
    TColor color = clNone;
    TryStringToColor(name.toString(), color);
    return color;
}

} // namespace

const std::vector<TcxNamedColor>& ColorTable(TcxColorPrepareList list) {
    static const std::vector<TcxNamedColor> tables[] = {
        {},
        TableOf(IdentNames, IdentColor),
        TableOf(HTMLNames, WebColor),
        TableOf(X11Names, WebColor),
        TableOf(X11NamesByHue, WebColor),
    };
    return tables[list];
}

std::optional<QString> ColorName(TcxColorNamingConvention convention, TColor color) {
    static constexpr TcxColorPrepareList tables[] = {cxplNone, cxplIdent, cxplHTML4, cxplX11};
    const std::vector<TcxNamedColor>& table = ColorTable(tables[convention]);
    const auto found = std::ranges::find(table, color, &TcxNamedColor::Color);
    return found == table.end() ? std::nullopt : std::optional(found->Name);
}

QString ColorValueText(TColor color, TcxColorValueFormat format) {
    if (format == cxcvInteger)
        return QString::number(int(color));
    const QColor parts = ToQColor(color);
    return format == cxcvRGB
               ? QStringLiteral("%1.%2.%3").arg(parts.red()).arg(parts.green()).arg(parts.blue())
               : parts.name().mid(1).toUpper();
}

QString ColorText(TColor color, const QString& description, TcxColorNamingConvention convention,
                  TcxColorValueFormat format) {
    if (convention == cxncNone)
        return description;
    const std::optional<QString> name = ColorName(convention, color);
    return name ? *name : ColorValueText(color, format);
}
