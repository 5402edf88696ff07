#include "Lengths.h"

#include <cmath>

namespace {

struct TMeasure {
    bool IsNumber = false;
    double Number = 0;
    QString Unit;
};

// "2em" is 2 and "em", not the beginning of an exponent.
TMeasure SplitMeasure(const QString& text) {
    qsizetype end = 0;
    const auto isPart = [&](QChar c) {
        return (c >= '0' && c <= '9') || c == '.' || (end == 0 && (c == '-' || c == '+'));
    };
    const QString trimmed = text.trimmed();
    while (end < trimmed.size() && isPart(trimmed[end]))
        ++end;
    TMeasure measure{.Unit = trimmed.mid(end).trimmed().toLower()};
    measure.Number = trimmed.left(end).toDouble(&measure.IsNumber);
    return measure;
}

std::optional<double> PixelsOf(const QString& unit, int base, TFontUnits units) {
    const struct {
        const char* Unit;
        double Pixels;
    } sizes[] = {{"px", 1},
                 {"pt", ScreenPixelsPerInch / 72.0},
                 {"em", double(units.Em)},
                 {"%", base / 100.0},
                 {"ex", double(units.Ex)},
                 {"in", ScreenPixelsPerInch},
                 {"cm", ScreenPixelsPerInch / 2.54},
                 {"mm", ScreenPixelsPerInch / 25.4},
                 {"pc", ScreenPixelsPerInch / 6.0}};
    for (const auto& size : sizes)
        if (unit == QLatin1String(size.Unit))
            return size.Pixels;
    return std::nullopt;
}

int Pixels(double value) {
    return std::isfinite(value)
               ? int(std::nearbyint(std::clamp(value, -double(MaxLength), double(MaxLength))))
               : 0;
}

// Converts a text to pixels; a number stays as it is. NotSet and values of other kinds give `otherwise`.
int ValueInPixels(const TStyleValue& value, int base, int unknown, TFontUnits units, int otherwise) {
    if (const QString* text = std::get_if<QString>(&value))
        return ConvertLength(*text, false, base, unknown, units);
    const int* number = std::get_if<int>(&value);
    return number && *number != NotSet ? *number : otherwise;
}

constexpr TSide Sides[] = {sdTop, sdRight, sdBottom, sdLeft};

} // namespace

bool IsPercentText(const TStyleValue& value) {
    const QString* text = std::get_if<QString>(&value);
    return text && text->contains(QLatin1Char('%'));
}

bool IsLength(const QString& text) {
    const TMeasure measure = SplitMeasure(text);
    return measure.IsNumber && (measure.Unit.isEmpty() || PixelsOf(measure.Unit, 0, {}));
}

int ConvertLength(const QString& text, bool multiplier, int base, int defaultValue, TFontUnits units) {
    const TMeasure measure = SplitMeasure(text);
    if (measure.Unit.isEmpty())
        return Pixels(multiplier ? base * measure.Number : measure.Number);
    const std::optional<double> pixels = PixelsOf(measure.Unit, base, units);
    return pixels ? Pixels(measure.Number * *pixels) : defaultValue;
}

int WholeWidth(int rest, int taken) {
    constexpr int most = 900; // with more taken, the width would become huge
    const int left = 1000 - std::min(taken, most);
    return int((qint64(rest) * 1000 + left - 1) / left);
}

double ConvertFontSize(const QString& text, double parentSize, double defaultSize) {
    const auto [isNumber, number, unit] = SplitMeasure(text);
    const struct {
        const char* Unit;
        double Points;
    } sizes[] = {{"px", number * 72 / ScreenPixelsPerInch},
                 {"", number * 72 / ScreenPixelsPerInch},
                 {"pt", number},
                 {"em", parentSize * number},
                 {"%", parentSize * number / 100},
                 {"ex", parentSize * number / 2},
                 {"in", number * 72},
                 {"cm", number * 72 / 2.54},
                 {"mm", number * 72 / 25.4},
                 {"pc", number * 12},
                 {"smaller", parentSize * 0.75},
                 {"larger", parentSize * 1.25},
                 {"xx-small", defaultSize / 1.5},
                 {"x-small", defaultSize / 1.2},
                 {"small", defaultSize},
                 {"medium", defaultSize * 1.2},
                 {"large", defaultSize * 1.5},
                 {"x-large", defaultSize * 2},
                 {"xx-large", defaultSize * 3}};
    for (const auto& size : sizes)
        if (unit == QLatin1String(size.Unit))
            return std::clamp(size.Points, 0.0, 1000.0);
    return defaultSize;
}

int ConvertMarginValue(const TStyleValue& value, int base, TFontUnits units, bool& isAutomatic) {
    const int* number = std::get_if<int>(&value);
    isAutomatic = number && *number == AutoSpacing;
    return isAutomatic ? 14 : ValueInPixels(value, base, 0, units, 0);
}

TVerticalMargins ConvertVerticalMargins(const TBoxValues& values, int base, TFontUnits units,
                                        TBoxPixels& box) {
    TVerticalMargins margins;
    box.Margin(sdTop) = ConvertMarginValue(values.Margin(sdTop), base, units, margins.TopIsAutomatic);
    box.Margin(sdBottom) =
        ConvertMarginValue(values.Margin(sdBottom), base, units, margins.BottomIsAutomatic);
    return margins;
}

int ConvertBox(const TBoxValues& values, int baseWidth, int baseHeight, TFontUnits units, TBoxPixels& box) {
    int automatic = 0;
    for (const TStyleProperty color : {spBackgroundColor, spBorderColor}) {
        const int* number = std::get_if<int>(&values[color]);
        box[color] = number ? *number : int(TransparentColor);
    }
    for (const TSide side : {sdRight, sdLeft}) {
        const QString* text = std::get_if<QString>(&values.Margin(side));
        const bool isAuto = text && text->trimmed() == QLatin1String("auto");
        automatic += isAuto;
        box.Margin(side) = isAuto ? AutoLength : ValueInPixels(values.Margin(side), baseWidth, 0, units, 0);
    }
    for (const TSide side : Sides) {
        box.Padding(side) = ValueInPixels(values.Padding(side), baseWidth, 0, units, 0);
        box.BorderColor(side) = ValueInPixels(values.BorderColor(side), baseWidth, 0, units, 0);
        box.BorderStyle(side) = ValueInPixels(values.BorderStyle(side), baseWidth, 0, units, 0);

        const QString* text = std::get_if<QString>(&values.BorderWidth(side));
        if (box.BorderStyle(side) == blNone)
            box.BorderWidth(side) = 0;
        else if (text && *text == QLatin1String("thin"))
            box.BorderWidth(side) = 2;
        else if (text && *text == QLatin1String("thick"))
            box.BorderWidth(side) = 6;
        else
            box.BorderWidth(side) = ValueInPixels(values.BorderWidth(side), baseWidth, 4, units, 4);
    }

    box[spWidth] = ValueInPixels(values[spWidth], baseWidth, AutoLength, units, AutoLength);
    automatic += box[spWidth] == AutoLength;
    box[spHeight] = ValueInPixels(values[spHeight], baseHeight, 0, units, 0);
    if (IsPercentText(values[spHeight]))
        box[spHeight] -=
            box.Padding(sdTop) + box.Padding(sdBottom) + box.BorderWidth(sdTop) + box.BorderWidth(sdBottom);
    for (const TStyleProperty place : {spTop, spLeft})
        box[place] = ValueInPixels(values[place], baseWidth, AutoLength, units, AutoLength);
    return automatic;
}

void ConvertPaddings(const TBoxValues& values, TFontUnits units, TBoxPixels& box) {
    for (const TSide side : Sides)
        box.Padding(side) = ValueInPixels(values.Padding(side), -100, 0, units, -1);
}

void ConvertMarginsAndSize(const TBoxValues& values, int base, TFontUnits units, TBoxPixels& box) {
    for (const TSide side : Sides) {
        const TStyleValue& margin = values.Margin(side);
        const bool isForParagraphs = margin == TStyleValue(AutoSpacing); // not for pictures and controls
        box.Margin(side) = isForParagraphs ? NotSet : ValueInPixels(margin, base, 0, units, NotSet);
    }
    for (const TStyleProperty size : {spWidth, spHeight})
        box[size] = ValueInPixels(values[size], base, AutoLength, units, NotSet);
}
