#include "StoredValues.h"

#include "Exceptions.h"
#include "MomentForm.h"

#include <QDateTime>
#include <QRegularExpression>

#include <limits>

namespace {

struct TTypeName {
    const char* Name;
    TFieldType Type;
};

// What a declaration begins with. The first name that fits counts.
constexpr TTypeName TypeNames[] = {
    {"BIGINT", ftLargeint}, {"INT", ftLargeint},      {"SMALLINT", ftInteger},   {"TINYINT", ftInteger},
    {"BOOL", ftBoolean},    {"DATETIME", ftDateTime}, {"TIMESTAMP", ftDateTime}, {"DATE", ftDate},
    {"TIME", ftTime},       {"CURRENCY", ftCurrency}, {"MONEY", ftCurrency},     {"FLOAT", ftFloat},
    {"REAL", ftFloat},      {"DOUBLE", ftFloat},      {"NUMERIC", ftBCD},        {"DEC", ftBCD},
    {"MEMO TEXT", ftMemo},  {"MEMO", ftMemo},         {"BLOB", ftBlob},          {"GRAPHIC", ftGraphic},
};

// What other declarations contain, by SQLite's rules and in their order.
constexpr TTypeName Affinities[] = {
    {"INT", ftLargeint}, {"CHAR", ftString}, {"CLOB", ftString}, {"TEXT", ftString},
    {"BLOB", ftBlob},    {"REAL", ftFloat},  {"FLOA", ftFloat},  {"DOUB", ftFloat},
};

constexpr int DateLength = 10; // of an ISO text

TVarKind KindOf(TFieldType type) {
    switch (type) {
    case ftString:
    case ftMemo:
        return TVarKind::String;
    case ftInteger:
        return TVarKind::Integer;
    case ftLargeint:
    case ftAutoInc:
        return TVarKind::Int64;
    case ftBoolean:
        return TVarKind::Boolean;
    case ftFloat:
    case ftCurrency:
        return TVarKind::Double;
    case ftBCD:
        return TVarKind::Currency;
    case ftDate:
    case ftTime:
    case ftDateTime:
        return TVarKind::Date;
    case ftBlob:
    case ftGraphic:
        return TVarKind::Bytes;
    case ftUnknown:
        break;
    }
    return TVarKind::Empty;
}

// A time column's value may have a day as well, and a date column's a time.
bool HasDay(TDateTime moment, TFieldType type) {
    return type != ftTime || std::trunc(moment) != 0;
}
bool HasTime(TDateTime moment, TFieldType type) {
    return type != ftDate || std::trunc(moment) != moment;
}

bool IsMoment(const TVariant& value) {
    return value.Kind() == TVarKind::Date || value.Kind() == TVarKind::TimeStamp;
}

bool IsInCalendar(TDateTime moment) {
    const TDateTime day = std::trunc(moment);
    return day >= EncodeDate(1, 1, 1) && day <= EncodeDate(9999, 12, 31);
}

// Removes "Z" or "+02:00" from the end of a time. Returns by how many seconds that is ahead of UTC.
int TakeZone(QString& time) {
    if (time.endsWith('Z', Qt::CaseInsensitive)) {
        time.chop(1);
        return 0;
    }
    const qsizetype sign = std::max(time.lastIndexOf('+'), time.lastIndexOf('-'));
    const QTime offset = sign < 0 ? QTime() : QTime::fromString(time.mid(sign + 1), "HH:mm");
    if (!offset.isValid())
        return 0;
    const int seconds = offset.msecsSinceStartOfDay() / 1000;
    const bool isAhead = time[sign] == '+';
    time.truncate(sign);
    return isAhead ? seconds : -seconds;
}

bool BeginsWithDay(const QString& text) {
    return text.size() >= DateLength && text[4] == '-';
}

// Whether the text is a mere time for a date column, or a mere date for a time column. Converted, they would
// become the first day of the calendar and midnight.
bool IsOtherPart(const QString& text, TFieldType type) {
    TDateTime moment = 0;
    const bool isDate = TryStrToDate(text, moment), isTime = TryStrToTime(text, moment);
    return type == ftTime ? isDate && !isTime : isTime && !isDate;
}

// Whether the type can hold the number exactly: an integer has no decimals, and a float loses the last digits
// of a large number.
bool HoldsAllDigits(TFieldType type, const TVariant& value) {
    constexpr int exactDigits = 17; // enough to tell each double from the next one
    const TVarKind kind = KindOf(type);
    if (kind == TVarKind::Integer || kind == TVarKind::Int64)
        return value.ToDecimal().Decimals() == 0;
    if (kind != TVarKind::Double)
        return true;
    const TDecimal number = value.ToDecimal();
    return number.Decimals() > 0 || number == number.RoundedToDigits(TDecimal::DoubleDigits) ||
           number == TDecimal::FromDouble(number.ToDouble(), exactDigits);
}

} // namespace

void SetDeclaredType(TDbColumn& column, const QString& declaration) {
    static const QRegularExpression sizes("\\(\\s*(\\d+)\\s*(?:,\\s*(\\d+))?");
    const auto found = sizes.match(declaration);
    for (const TTypeName& name : TypeNames)
        if (declaration.startsWith(QLatin1String(name.Name), Qt::CaseInsensitive)) {
            column.Type = name.Type;
            const bool isExact = found.hasCaptured(2) && found.captured(2).toInt() <= 4;
            if (column.Type == ftBCD && !isExact) // ftBCD has only four decimals
                column.Type = ftFloat;
            return;
        }
    const auto affinity = std::ranges::find_if(Affinities, [&](const TTypeName& each) {
        return declaration.contains(QLatin1String(each.Name), Qt::CaseInsensitive);
    });
    const bool isNumber = declaration.startsWith("NUM", Qt::CaseInsensitive); // "NUMBER" and the like
    column.Type = affinity != std::end(Affinities) ? affinity->Type : isNumber ? ftFloat : ftUnknown;
    column.IsGuess = column.Type != ftString;
    if (column.Type == ftString || column.Type == ftUnknown)
        column.Size = found.captured(1).toInt();
}

bool IsDateType(TFieldType type) {
    return type == ftDate || type == ftTime || type == ftDateTime;
}

bool IsTextType(TFieldType type) {
    return type == ftString || type == ftMemo;
}

bool ReadIsoDate(const QString& text, TDateTime& value) {
    const bool hasDate = BeginsWithDay(text);
    QDate date = QDate::fromString(text.left(DateLength), Qt::ISODate);
    QString timeText = hasDate ? text.mid(DateLength + 1) : text;
    const int zone = TakeZone(timeText);
    QTime time = QTime::fromString(timeText, Qt::ISODate);
    if ((hasDate && !date.isValid()) || (!time.isValid() && (!hasDate || text.size() > DateLength)))
        return false;
    if (hasDate) {
        const int seconds = time.isValid() ? QTime(0, 0).secsTo(time) - zone : 0;
        date = date.addDays(seconds < 0 ? -1 : seconds >= 86'400 ? 1 : 0);
        if (date.year() < 1 || date.year() > 9999) // the zone can lead out of the calendar
            return false;
    }
    time = time.addSecs(-zone);
    const TDateTime day = hasDate ? EncodeDate(date.year(), date.month(), date.day()) : 0;
    const TDateTime part = time.isValid() ? time.msecsSinceStartOfDay() / 86'400'000.0 : 0;
    value = day < 0 ? day - part : day + part;
    return true;
}

bool IsIsoDate(const TVariant& value) {
    TDateTime date;
    return VarIsStr(value) && ReadIsoDate(value.ToText(), date);
}

TVariant FromStored(TVariant stored, TFieldType type) {
    constexpr double mostOfAmounts = double(std::numeric_limits<qint64>::max()) / 10'000;
    const TVarKind kind = KindOf(type);
    const bool isText = VarIsStr(stored), isBytes = stored.Kind() == TVarKind::Bytes;
    const bool isWhole = stored.Kind() == TVarKind::Int64;
    const bool isNumber = isWhole || stored.Kind() == TVarKind::Double;
    TDateTime moment = 0;
    if (VarIsNull(stored) || type == ftUnknown || (isText && kind == TVarKind::String) ||
        (isWhole && kind == TVarKind::Int64) || (isBytes && kind == TVarKind::Bytes))
        return stored;
    if (isWhole && kind == TVarKind::Integer && stored.ToInt64() == qint32(stored.ToInt64()))
        return qint32(stored.ToInt64());
    if (isWhole && kind == TVarKind::Boolean)
        return stored.ToInt64() != 0;
    if (isNumber && type == ftFloat)
        return stored.ToDouble();
    if (isNumber && (type == ftCurrency || type == ftBCD) && std::abs(stored.ToDouble()) < mostOfAmounts)
        return stored.ConvertTo(kind);
    if (isText && kind == TVarKind::Date && ReadIsoDate(stored.ToText(), moment))
        return TVariant::Date(moment);
    if (isText && kind == TVarKind::Bytes)
        return stored.ToText().toUtf8();
    return isBytes ? QString::fromUtf8(stored.ToBytes()) : VarToStr(stored);
}

bool IsOfType(const TVariant& value, TFieldType type) {
    return !VarIsStr(value) || IsTextType(type) || type == ftUnknown;
}

TVariant IfOfType(TVariant value, TFieldType type) {
    if (!IsOfType(value, type))
        return TVariant::Null();
    return value; // moved
}

TVariant ToStored(const TVariant& value, TFieldType type, const TVariant& like) {
    if (type == ftUnknown && IsMoment(value))
        return ToStored(value, value.ToDate() != 0 && !HasDay(value.ToDate(), ftTime) ? ftTime : ftDate);
    if (!IsDateType(type) || VarIsNull(value))
        return value;
    auto form = (VarIsStr(like) ? TMomentForm::Of(like.ToText()) : std::nullopt).value_or(TMomentForm());
    form.HasDay = type != ftTime;
    form.HasTime = type == ftTime || (type == ftDateTime && form.HasTime);
    if (!form.Zone.isEmpty() && form.Zone != "Z") // fields read all moments as those of UTC
        form.Zone = "+00:00";
    return form.Write(value.ToDate());
}

TVariant ToFieldType(const TVariant& value, TFieldType type) {
    if (VarIsNull(value) || VarIsEmpty(value))
        return TVariant::Null();
    if (VarIsArray(value))
        throw EVariantError("A list is no value of a field");
    if (KindOf(type) == TVarKind::Bytes && VarIsStr(value))
        return value.ToText().toUtf8();
    TDateTime time = 0;
    if (type == ftTime && VarIsStr(value) && TryStrToTime(value.ToText(), time))
        return TVariant::Date(time);
    if (type == ftCurrency)
        value.ToCurrency(); // raises if the amount is too large to be read again
    const bool becomesMoment = IsDateType(type) || (type == ftUnknown && IsMoment(value));
    if (becomesMoment && !IsInCalendar(value.ToDate()))
        throw EVariantError("The calendar has no such day");
    if (!HoldsAllDigits(type, value))
        throw EVariantError("The number would become another one");
    return type == ftUnknown ? value : value.ConvertTo(KindOf(type));
}

TVariant ValueInPlaceOf(const TVariant& old, const TVariant& value, TFieldType type) {
    const TVariant converted = ToFieldType(value, type);
    if (!IsDateType(type) || VarIsNull(converted))
        return converted;
    const TDateTime before = VarIsNull(old) ? 0 : old.ToDate();
    const bool wasTime = !VarIsNull(old) && type == ftDateTime && !HasDay(before, ftTime);
    if (VarIsStr(value) && !wasTime && IsOtherPart(value.ToText(), type))
        throw EVariantError("A date is no time, nor a time a date");
    if (HasDay(before, type) && HasTime(before, type))
        return converted;
    const TDateTime moment = converted.ToDate(), day = std::trunc(moment);
    return TVariant::Date(type == ftDate ? day : std::abs(moment - day));
}

TVariant FromTyped(const QString& text, const TVariant& old) {
    TDecimal number;
    if (VarIsStr(old) || !TDecimal::FromText(text, number))
        return text;
    qint64 whole = 0;
    const bool isWhole = number.Decimals() == 0 && number.ToWhole(whole);
    const TVariant value = isWhole ? TVariant(whole) : TVariant(number.ToDouble());
    const bool hasDigits = std::ranges::any_of(text, [](QChar c) { return c.isDigit(); });
    return (VarIsNumeric(old) && hasDigits) || VarToStr(value) == text ? value : TVariant(text);
}
