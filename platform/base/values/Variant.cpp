#include "Variant.h"

#include "Exceptions.h"
#include "Numbers.h"
#include "Text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

struct TKindInfo {
    TVarKind Kind;
    const char* Name;
    qint64 Min = 0, Max = 0; // of whole numbers
};

template <typename T>
constexpr TKindInfo WholeKind(TVarKind kind, const char* name) {
    return {kind, name, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()};
}

constexpr TKindInfo Kinds[] = {{TVarKind::Empty, "Empty"},
                               {TVarKind::Null, "Null"},
                               WholeKind<qint16>(TVarKind::SmallInt, "SmallInt"),
                               WholeKind<qint32>(TVarKind::Integer, "Integer"),
                               {TVarKind::Single, "Single"},
                               {TVarKind::Double, "Double"},
                               {TVarKind::Currency, "Currency"},
                               {TVarKind::Date, "Date"},
                               {TVarKind::OleStr, "OleStr"},
                               {TVarKind::Boolean, "Boolean"},
                               {TVarKind::Variant, "Variant"},
                               WholeKind<qint8>(TVarKind::ShortInt, "ShortInt"),
                               WholeKind<quint8>(TVarKind::Byte, "Byte"),
                               WholeKind<quint16>(TVarKind::Word, "Word"),
                               WholeKind<quint32>(TVarKind::LongWord, "LongWord"),
                               WholeKind<qint64>(TVarKind::Int64, "Int64"),
                               {TVarKind::String, "String"},
                               {TVarKind::Bytes, "Bytes"},
                               {TVarKind::Decimal, "Decimal"},
                               {TVarKind::TimeStamp, "TimeStamp"}};

const TKindInfo& InfoOf(TVarKind kind) {
    return *std::find_if(std::begin(Kinds), std::end(Kinds),
                         [kind](const TKindInfo& info) { return info.Kind == kind; });
}

[[noreturn]] void RaiseNoConversion(TVarKind from, TVarKind to) {
    throw EVariantError(QStringLiteral("Could not convert variant of type (%1) into type (%2)")
                            .arg(InfoOf(from).Name, InfoOf(to).Name));
}

[[noreturn]] void RaiseOutOfRange(TVarKind kind) {
    throw EVariantError(QStringLiteral("Value out of range for variant type (%1)").arg(InfoOf(kind).Name));
}

[[noreturn]] void RaiseInvalidOperation() {
    throw EVariantError("Invalid variant operation");
}

constexpr int CurrencyDecimals = 4;
constexpr double CurrencyUnit = 10000.0;

qint64 RoundFor(TVarKind target, double value) {
    constexpr double limit = 9223372036854775808.0; // the first number that 64 bits do not hold
    const double rounded = std::nearbyint(value);
    if (!(rounded >= -limit && rounded < limit))
        RaiseOutOfRange(target);
    return qint64(rounded);
}

qint64 WholeOf(const TDecimal& value, TVarKind target) {
    qint64 whole = 0;
    if (!value.ToWhole(whole))
        RaiseOutOfRange(target);
    return whole;
}

// The number that was meant: itself if so few digits hold it, as 1234567.25, else the shortest that is the
// same in single precision: 0.1, not 0.100000001490116.
double PlainNumber(float value) {
    const auto written = [value](auto... precision) {
        std::array<char, 32> text;
        const auto end =
            std::to_chars(text.begin(), text.end(), value, std::chars_format::scientific, precision...).ptr;
        double number = 0;
        std::from_chars(text.begin(), end, number);
        return number;
    };
    constexpr int digits = std::numeric_limits<float>::max_digits10;
    if (written(digits - 1) == value)
        return value;
    const double shortest = written();
    return std::abs(shortest) <= std::numeric_limits<float>::max() ? shortest : value;
}

QString BooleanText(bool value) {
    return value ? "True" : "False";
}

QString DateText(TDateTime value) {
    int year = 0, month = 0, day = 0;
    DecodeDate(value, year, month, day);
    if (year < 1 || year > 9999)
        RaiseOutOfRange(TVarKind::Date);
    const bool isTimeOfDay = value > 0 && value < 1; // rather than a time on 30 December 1899
    return isTimeOfDay ? TimeToStr(value) : DateTimeToStr(value);
}

} // namespace

TVariant TVariant::Array(int lowBound, int highBound) {
    if (highBound < lowBound - 1)
        throw EVariantError(
            QStringLiteral("Invalid variant array bounds (%1, %2)").arg(lowBound).arg(highBound));
    TVariant array = Array(TItems(size_t(qint64(highBound) - lowBound + 1)));
    array.LowBound_ = lowBound;
    return array;
}

TVariant TVariant::Array(std::vector<TVariant> items) {
    return {TVarKind::Variant, std::move(items)};
}

// One function for each target. Those that serve several targets are told which one, for the error.

double TVariant::NumberFor(TVarKind target) const {
    if (VarIsEmpty(*this))
        return 0;
    if (const auto* whole = std::get_if<qint64>(&Content_))
        return Kind_ == TVarKind::Currency ? double(*whole) / CurrencyUnit : double(*whole);
    if (const auto* number = std::get_if<double>(&Content_))
        return Kind_ == TVarKind::Single ? PlainNumber(float(*number)) : *number;
    if (const auto* decimal = std::get_if<TDecimal>(&Content_))
        return decimal->ToDouble();
    double value = 0;
    if (const auto* text = std::get_if<QString>(&Content_); text && TextToFloat(*text, value))
        return value;
    if (const auto* stamp = std::get_if<TTimeStamp>(&Content_); stamp && stamp->ToDateTime(value))
        return value;
    RaiseNoConversion(Kind_, target);
}

TDecimal TVariant::DecimalFor(TVarKind target) const {
    if (const auto* decimal = std::get_if<TDecimal>(&Content_))
        return *decimal;
    if (const auto* whole = std::get_if<qint64>(&Content_))
        return {*whole, Kind_ == TVarKind::Currency ? CurrencyDecimals : 0};
    if (const auto* text = std::get_if<QString>(&Content_)) {
        TDecimal value;
        if (!TDecimal::FromText(*text, value))
            RaiseNoConversion(Kind_, target);
        return value;
    }
    const double number = NumberFor(target);
    if (!std::isfinite(number))
        RaiseOutOfRange(target);
    return TDecimal::FromDouble(number);
}

qint64 TVariant::WholeFor(TVarKind target) const {
    const bool isFloat = std::holds_alternative<double>(Content_);
    const qint64 value = IsWhole() ? std::get<qint64>(Content_)
                         : isFloat ? RoundFor(target, std::get<double>(Content_))
                                   : WholeOf(DecimalFor(target), target);
    const TKindInfo& info = InfoOf(target);
    if (value < info.Min || value > info.Max)
        RaiseOutOfRange(target);
    return value;
}

int TVariant::ToInteger() const {
    return int(WholeFor(TVarKind::Integer));
}

qint64 TVariant::ToInt64() const {
    return WholeFor(TVarKind::Int64);
}

float TVariant::ToSingle() const {
    const double value = NumberFor(TVarKind::Single);
    if (std::isfinite(value) && std::abs(value) > std::numeric_limits<float>::max())
        RaiseOutOfRange(TVarKind::Single);
    return float(value);
}

double TVariant::ToDouble() const {
    return NumberFor(TVarKind::Double);
}

bool TVariant::ToBoolean() const {
    if (const auto* text = std::get_if<QString>(&Content_)) {
        for (const bool value : {false, true}) {
            if (text->trimmed().compare(BooleanText(value), Qt::CaseInsensitive) == 0)
                return value;
        }
    }
    return NumberFor(TVarKind::Boolean) != 0;
}

qint64 TVariant::ToCurrency() const {
    if (Kind_ == TVarKind::Currency)
        return std::get<qint64>(Content_);
    if (const auto* number = std::get_if<double>(&Content_))
        return RoundFor(TVarKind::Currency, *number * CurrencyUnit);
    return WholeOf(DecimalFor(TVarKind::Currency).Shifted(CurrencyDecimals), TVarKind::Currency);
}

TDateTime TVariant::ToDate() const {
    const auto* text = std::get_if<QString>(&Content_);
    if (!text)
        return NumberFor(TVarKind::Date);
    TDateTime value = 0;
    if (!TryStrToDateTime(*text, value))
        RaiseNoConversion(Kind_, TVarKind::Date);
    return value;
}

QString TVariant::ToText() const {
    switch (Kind_) {
    case TVarKind::Empty:
        return {};
    case TVarKind::String:
    case TVarKind::OleStr:
        return std::get<QString>(Content_);
    case TVarKind::Boolean:
        return BooleanText(ToBoolean());
    case TVarKind::Date:
    case TVarKind::TimeStamp:
        return DateText(NumberFor(TVarKind::String));
    case TVarKind::Single:
    case TVarKind::Double:
        return FloatToStr(NumberFor(TVarKind::String));
    default:
        return DecimalFor(TVarKind::String).ToText();
    }
}

QByteArray TVariant::ToBytes() const {
    if (VarIsEmpty(*this))
        return {};
    if (const auto* bytes = std::get_if<QByteArray>(&Content_))
        return *bytes;
    RaiseNoConversion(Kind_, TVarKind::Bytes);
}

TDecimal TVariant::ToDecimal() const {
    return DecimalFor(TVarKind::Decimal);
}

TTimeStamp TVariant::ToTimeStamp() const {
    if (const auto* stamp = std::get_if<TTimeStamp>(&Content_))
        return *stamp;
    return TTimeStamp::FromDateTime(ToDate());
}

TVariant TVariant::ConvertTo(TVarKind kind) const {
    if (kind == Kind_)
        return *this;
    switch (kind) {
    case TVarKind::Empty:
    case TVarKind::Null:
    case TVarKind::Variant:
        RaiseNoConversion(Kind_, kind);
    case TVarKind::Single:
        return ToSingle();
    case TVarKind::Double:
        return ToDouble();
    case TVarKind::Currency:
        return Currency(ToCurrency());
    case TVarKind::Date:
        return Date(ToDate());
    case TVarKind::Boolean:
        return ToBoolean();
    case TVarKind::String:
    case TVarKind::OleStr:
        return {kind, ToText()};
    case TVarKind::Bytes:
        return ToBytes();
    case TVarKind::Decimal:
        return ToDecimal();
    case TVarKind::TimeStamp:
        return ToTimeStamp();
    default:
        return {kind, WholeFor(kind)};
    }
}

const TVariant::TItems& TVariant::Items() const {
    if (!VarIsArray(*this))
        RaiseNoConversion(Kind_, TVarKind::Variant);
    return std::get<TItems>(Content_);
}

int TVariant::LowBound() const {
    Items();
    return LowBound_;
}

int TVariant::HighBound() const {
    return LowBound_ + int(Items().size()) - 1;
}

const TVariant& TVariant::operator[](int index) const {
    if (index < LowBound() || index > HighBound())
        throw EVariantError(QStringLiteral("Variant array index out of bounds (%1)").arg(index));
    return Items()[size_t(index - LowBound_)];
}

TVariant& TVariant::operator[](int index) {
    return const_cast<TVariant&>(std::as_const(*this)[index]);
}

// A whole number of any kind or a Boolean; not money, though that is held as a qint64 too.
bool TVariant::IsWhole() const {
    return std::holds_alternative<qint64>(Content_) && Kind_ != TVarKind::Currency;
}

// The value that a text is compared as when `other` is no text.
TVariant TVariant::TextBeside(const TVariant& other) const {
    if (!VarIsNumeric(other))
        return ConvertTo(other.Kind_);
    qint64 whole = 0;
    const TDecimal number = DecimalFor(other.Kind_);
    return number.Decimals() == 0 && number.ToWhole(whole) ? TVariant(whole) : TVariant(number.ToDouble());
}

std::partial_ordering operator<=>(const TVariant& a, const TVariant& b) {
    const auto rank = [](const TVariant& value) { return VarIsNull(value) ? 0 : VarIsEmpty(value) ? 1 : 2; };
    if (rank(a) < 2 || rank(b) < 2)
        return rank(a) <=> rank(b);
    if (VarIsArray(a) || VarIsArray(b))
        RaiseInvalidOperation();
    if (VarIsStr(a) != VarIsStr(b))
        return VarIsStr(a) ? a.TextBeside(b) <=> b : a <=> b.TextBeside(a);

    if (VarIsStr(a))
        return CompareStr(std::get<QString>(a.Content_), std::get<QString>(b.Content_)) <=> 0;
    if ((a.IsWhole() && b.IsWhole()) || (a.Kind_ == b.Kind_ && a.Kind_ == TVarKind::Currency))
        return std::get<qint64>(a.Content_) <=> std::get<qint64>(b.Content_);
    if (a.Kind_ == TVarKind::Decimal || b.Kind_ == TVarKind::Decimal)
        return a.ToDecimal() <=> b.ToDecimal();
    if (a.Kind_ == b.Kind_ && a.Kind_ == TVarKind::TimeStamp)
        return a.ToTimeStamp() <=> b.ToTimeStamp();
    if (a.Kind_ == b.Kind_ && a.Kind_ == TVarKind::Bytes)
        return a.ToBytes().compare(b.ToBytes()) <=> 0;
    if (a.Kind_ == b.Kind_ && a.Kind_ == TVarKind::Single)
        return std::get<double>(a.Content_) <=> std::get<double>(b.Content_);
    return a.ToDouble() <=> b.ToDouble();
}

TVariant operator+(const TVariant& a, const TVariant& b) {
    if (VarIsNull(a) || VarIsNull(b))
        return TVariant::Null();
    for (const TVariant* value : {&a, &b}) {
        if (VarIsStr(*value) || VarIsArray(*value))
            RaiseInvalidOperation();
    }
    const auto either = [&](TVarKind kind) { return a.Kind_ == kind || b.Kind_ == kind; };
    if (either(TVarKind::Date) || either(TVarKind::TimeStamp))
        return TVariant::Date(a.ToDate() + b.ToDate());
    qint64 sum = 0;
    if (either(TVarKind::Currency)) {
        if (qAddOverflow(a.ToCurrency(), b.ToCurrency(), &sum))
            RaiseOutOfRange(TVarKind::Currency);
        return TVariant::Currency(sum);
    }
    const auto isWhole = [](const TVariant& value) { return value.IsWhole() || VarIsEmpty(value); };
    if (!isWhole(a) || !isWhole(b) || qAddOverflow(a.ToInt64(), b.ToInt64(), &sum))
        return a.ToDouble() + b.ToDouble();
    const TKindInfo& integer = InfoOf(TVarKind::Integer);
    if (either(TVarKind::Int64) || either(TVarKind::LongWord) || sum < integer.Min || sum > integer.Max)
        return sum;
    return int(sum);
}

TVariant operator/(const TVariant& value, int divisor) {
    if (VarIsNull(value))
        return value;
    if (VarIsStr(value) || VarIsArray(value) || divisor == 0)
        RaiseInvalidOperation();
    if (value.Kind_ == TVarKind::Date || value.Kind_ == TVarKind::TimeStamp)
        return TVariant::Date(value.ToDate() / divisor);
    if (value.Kind_ == TVarKind::Currency)
        return TVariant::Currency(RoundFor(TVarKind::Currency, double(value.ToCurrency()) / divisor));
    return value.ToDouble() / divisor;
}

bool VarIsNull(const TVariant& value) {
    return value.Kind() == TVarKind::Null;
}

bool VarIsEmpty(const TVariant& value) {
    return value.Kind() == TVarKind::Empty;
}

bool VarIsStr(const TVariant& value) {
    return value.Kind() == TVarKind::String || value.Kind() == TVarKind::OleStr;
}

bool VarIsNumeric(const TVariant& value) {
    const TVarKind kind = value.Kind();
    return kind == TVarKind::Single || kind == TVarKind::Double || kind == TVarKind::Currency ||
           InfoOf(kind).Max > 0;
}

bool VarIsArray(const TVariant& value) {
    return value.Kind() == TVarKind::Variant;
}

QString VarToStr(const TVariant& value) {
    return VarIsNull(value) || value.Kind() == TVarKind::Bytes ? QString() : value.ToText();
}
