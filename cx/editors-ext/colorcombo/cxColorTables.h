#pragma once

#include "Colors.h"

#include <optional>
#include <vector>

namespace cxColorTables {
Q_NAMESPACE

enum TcxColorNamingConvention { cxncNone, cxncIdent, cxncHTML4, cxncX11 };
Q_ENUM_NS(TcxColorNamingConvention)

enum TcxColorValueFormat { cxcvRGB, cxcvHexadecimal, cxcvInteger };
Q_ENUM_NS(TcxColorValueFormat)

enum TcxColorPrepareList { cxplNone, cxplIdent, cxplHTML4, cxplX11, cxplX11Ordered };
Q_ENUM_NS(TcxColorPrepareList)
} // namespace cxColorTables
using namespace cxColorTables;

struct TcxNamedColor {
    TColor Color;
    QString Name;
};
const std::vector<TcxNamedColor>& ColorTable(TcxColorPrepareList list);

// Compares the values of colours: clWindow isn't White, even if it looks the same.
std::optional<QString> ColorName(TcxColorNamingConvention convention, TColor color);
QString ColorValueText(TColor color, TcxColorValueFormat format);

// The name or, without one, the value. Without a convention: the description.
QString ColorText(TColor color, const QString& description, TcxColorNamingConvention convention,
                  TcxColorValueFormat format);
