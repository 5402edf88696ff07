#include "Numbers.h"
#include "Regional.h"

#include <cmath>
#include <vector>

namespace {

struct TToken {
    enum TKind { Text, Digit, Point, Exponent };
    TKind Kind;
    QString Content; // the text, or the exponent's sign and zeros: "+00"
};

// The part of a format that serves positive numbers, negative ones or zero.
struct TSection {
    std::vector<TToken> Tokens;
    int Integers = 0, MinIntegers = 0; // places before the point, and those of them that are always written
    int Decimals = 0, MinDecimals = 0;
    bool HasPoint = false;
    bool HasExponent = false;
    bool Thousands = false;

    void AddDigit(bool always);
    void AddPoint();
    QString Write(const TDecimal& value) const;

private:
    QString WriteIntegers(const TDecimal& value, int from, int to) const;
};

void TSection::AddDigit(bool always) {
    Tokens.push_back({TToken::Digit, {}});
    if (HasPoint) {
        ++Decimals;
        if (always)
            MinDecimals = Decimals;
    } else {
        ++Integers;
        if (always || MinIntegers > 0)
            ++MinIntegers;
    }
}

void TSection::AddPoint() {
    if (!HasPoint)
        Tokens.push_back({TToken::Point, {}});
    HasPoint = true;
}

// The digits of some places in front of the point. Leading zeros are written only where the format wants
// them.
QString TSection::WriteIntegers(const TDecimal& value, int from, int to) const {
    QString text;
    for (int place = from; place >= to; --place) {
        if (place > value.HighestPlace() && place >= MinIntegers)
            continue;
        text += value.Digit(place);
        if (Thousands && Regional().IsBeforeSeparator(place))
            text += Regional().ThousandSeparator;
    }
    return text;
}

QString TSection::Write(const TDecimal& value) const {
    const int exponent = HasExponent && !value.IsZero() ? value.HighestPlace() + 1 - Integers : 0;
    const TDecimal number = value.Shifted(-exponent);
    const bool hasDecimals = MinDecimals > 0 || number.Decimals() > 0;
    // The first digit of the format also stands for all places to its left.
    int from = std::max(number.HighestPlace(), Integers - 1);
    int place = Integers - 1;
    QString text;
    for (const TToken& token : Tokens) {
        switch (token.Kind) {
        case TToken::Text:
            text += token.Content;
            break;
        case TToken::Digit:
            if (place >= 0)
                text += WriteIntegers(number, from, place);
            else if (-place <= std::max(MinDecimals, number.Decimals()))
                text += number.Digit(place);
            from = --place;
            break;
        case TToken::Point:
            if (Integers == 0)
                text += WriteIntegers(number, from, 0);
            if (hasDecimals)
                text += Regional().DecimalSeparator;
            break;
        case TToken::Exponent:
            text += token.Content[0];
            if (exponent < 0)
                text += '-';
            else if (token.Content[1] == '+')
                text += '+';
            text += QString::number(std::abs(exponent)).rightJustified(token.Content.size() - 2, '0');
            break;
        }
    }
    return text;
}

// An exponent begins with "E+" or "E-"; its zeros say how many digits it has at least.
QStringView TakeExponent(QStringView format) {
    if (!format.startsWith('e', Qt::CaseInsensitive) || format.size() < 2 ||
        !QStringView(u"+-").contains(format[1]))
        return {};
    qsizetype length = 2;
    while (length < format.size() && format[length] == '0')
        ++length;
    return format.left(length);
}

std::vector<TSection> ParseSections(const QString& format) {
    std::vector<TSection> sections(1);
    for (QStringView rest(format); !rest.isEmpty();) {
        TSection& section = sections.back();
        const QChar character = rest[0];
        qsizetype length = 1;
        if (character == '\'' || character == '"') {
            const auto end = rest.indexOf(character, 1);
            length = end < 0 ? rest.size() : end + 1;
            section.Tokens.push_back({TToken::Text, rest.mid(1, end < 0 ? -1 : end - 1).toString()});
        } else if (character == ';') {
            sections.emplace_back();
        } else if (character == '0' || character == '#') {
            section.AddDigit(character == '0');
        } else if (character == '.') {
            section.AddPoint();
        } else if (character == ',') {
            section.Thousands = true;
        } else if (const QStringView exponent = TakeExponent(rest); !exponent.isEmpty()) {
            length = exponent.size();
            section.HasExponent = true;
            section.Tokens.push_back({TToken::Exponent, exponent.toString()});
        } else {
            section.Tokens.push_back({TToken::Text, QString(character)});
        }
        rest = rest.mid(length);
    }
    return sections;
}

TDecimal RoundFor(const TSection& section, const TDecimal& number) {
    return section.HasExponent ? number.RoundedToDigits(section.Integers + section.Decimals)
                               : number.Rounded(-section.Decimals);
}

// What a double holds is written as one.
QString PlainText(const TDecimal& number) {
    const bool isDouble = number.RoundedToDigits(TDecimal::DoubleDigits) == number;
    return number.ToText(isDouble ? TDecimal::DoubleDigits : TDecimal::MaxDigits);
}

QString FormatDecimal(const QString& format, const TDecimal& number) {
    constexpr int maxPlainPlaces = 18;
    const std::vector<TSection> sections = ParseSections(format);
    const auto has = [&](size_t index) { return index < sections.size() && !sections[index].Tokens.empty(); };

    size_t index = number.Negative() && has(1) ? 1 : 0;
    if (RoundFor(sections[index], number).IsZero())
        index = has(2) ? 2 : 0;
    const TSection& section = sections[index];
    if (section.Tokens.empty() || (number.HighestPlace() >= maxPlainPlaces && !section.HasExponent))
        return PlainText(number);

    const TDecimal rounded = RoundFor(section, number);
    const QString text = section.Write(rounded.Absolute());
    return rounded.Negative() && index == 0 ? '-' + text : text;
}

} // namespace

QString FormatFloat(const QString& format, const TVariant& value) {
    const double number = value.ToDouble();
    return std::isfinite(number) ? FormatDecimal(format, value.ToDecimal()) : FloatToStr(number);
}
