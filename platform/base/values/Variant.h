#pragma once

#include "Dates.h"
#include "Decimal.h"

#include <concepts>
#include <variant>
#include <vector>

// Stored files hold these numbers.
enum class TVarKind {
    Empty = 0,
    Null = 1,
    SmallInt = 2,
    Integer = 3,
    Single = 4,
    Double = 5,
    Currency = 6, // the amount times 10,000
    Date = 7,
    OleStr = 8,
    Boolean = 11,
    Variant = 12, // an array of variants
    ShortInt = 16,
    Byte = 17,
    Word = 18,
    LongWord = 19,
    Int64 = 20,
    String = 256,
    Bytes = 257,
    Decimal = 272,
    TimeStamp = 273
};

// A value of one of many kinds, or a list of such values. Whatever cannot be done with a value raises
// EVariantError.
class TVariant {
public:
    TVariant() = default;           // Empty
    template <std::same_as<bool> T> // else any pointer would convert to bool
    TVariant(T value) : TVariant(TVarKind::Boolean, qint64(value)) {}
    TVariant(qint8 value) : TVariant(TVarKind::ShortInt, qint64(value)) {}
    TVariant(quint8 value) : TVariant(TVarKind::Byte, qint64(value)) {}
    TVariant(qint16 value) : TVariant(TVarKind::SmallInt, qint64(value)) {}
    TVariant(quint16 value) : TVariant(TVarKind::Word, qint64(value)) {}
    TVariant(qint32 value) : TVariant(TVarKind::Integer, qint64(value)) {}
    TVariant(quint32 value) : TVariant(TVarKind::LongWord, qint64(value)) {}
    TVariant(qint64 value) : TVariant(TVarKind::Int64, value) {}
    TVariant(float value) : TVariant(TVarKind::Single, double(value)) {}
    TVariant(double value) : TVariant(TVarKind::Double, value) {}
    TVariant(const char* value) : TVariant(QString(value)) {}
    TVariant(const QString& value) : TVariant(TVarKind::String, value) {}
    TVariant(const QByteArray& value) : TVariant(TVarKind::Bytes, value) {}
    TVariant(const TDecimal& value) : TVariant(TVarKind::Decimal, value) {}
    TVariant(const TTimeStamp& value) : TVariant(TVarKind::TimeStamp, value) {}

    static TVariant Null() { return {TVarKind::Null, {}}; }
    static TVariant Currency(qint64 tenThousandths) { return {TVarKind::Currency, tenThousandths}; }
    static TVariant Date(TDateTime value) { return {TVarKind::Date, value}; }
    static TVariant OleStr(const QString& value) { return {TVarKind::OleStr, value}; }
    static TVariant Array(int lowBound, int highBound); // of Empty values
    static TVariant Array(std::vector<TVariant> items); // from 0

    TVarKind Kind() const { return Kind_; }

    int ToInteger() const;
    qint64 ToInt64() const;
    float ToSingle() const;
    double ToDouble() const;
    bool ToBoolean() const;
    qint64 ToCurrency() const; // the amount times 10,000
    TDateTime ToDate() const;
    QString ToText() const;
    QByteArray ToBytes() const;
    TDecimal ToDecimal() const;
    TTimeStamp ToTimeStamp() const;
    TVariant ConvertTo(TVarKind kind) const;

    int LowBound() const;
    int HighBound() const;
    const TVariant& operator[](int index) const;
    TVariant& operator[](int index);

    // Null, then Empty, then all other values: numbers and dates by value, texts by character code. A text is
    // first converted to what it is compared with.
    friend std::partial_ordering operator<=>(const TVariant& a, const TVariant& b);
    friend bool operator==(const TVariant& a, const TVariant& b) { return (a <=> b) == 0; }

    // Whole numbers widen when the sum needs it; dates and money stay what they are. Null gives Null.
    friend TVariant operator+(const TVariant& a, const TVariant& b);
    friend TVariant operator/(const TVariant& value, int divisor);

private:
    using TItems = std::vector<TVariant>;
    using TContent =
        std::variant<std::monostate, qint64, double, QString, QByteArray, TDecimal, TTimeStamp, TItems>;

    TVariant(TVarKind kind, TContent content) : Kind_(kind), Content_(std::move(content)) {}

    bool IsWhole() const;
    qint64 WholeFor(TVarKind target) const; // within the range of the target
    double NumberFor(TVarKind target) const;
    TDecimal DecimalFor(TVarKind target) const;
    TVariant TextBeside(const TVariant& other) const;
    const TItems& Items() const;

    TVarKind Kind_ = TVarKind::Empty;
    int LowBound_ = 0;
    TContent Content_;
};

bool VarIsNull(const TVariant& value);
bool VarIsEmpty(const TVariant& value);
bool VarIsStr(const TVariant& value);
bool VarIsNumeric(const TVariant& value); // whole and floating-point numbers and money
bool VarIsArray(const TVariant& value);
QString VarToStr(const TVariant& value); // "" for Null and for binary data
