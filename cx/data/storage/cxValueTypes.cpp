#include "cxValueTypes.h"

#include "cxVariantStreams.h"
#include "cxVariants.h"

#include "Exceptions.h"
#include "Text.h"

#include <QtEndian>

#include <bit>

namespace {

template <class T>
T Read(const void* data) {
    return qFromUnaligned<T>(data);
}

template <class T>
quint64 OrderKey(T value) {
    if constexpr (std::is_same_v<T, double>) {
        if (value == 0)
            value = 0; // -0.0 equals 0.0
        const auto bits = std::bit_cast<quint64>(value);
        return bits >> 63 ? ~bits : bits | (1ull << 63);
    } else {
        return quint64(qint64(value)) ^ (1ull << 63);
    }
}

int Compare(quint64 a, quint64 b) {
    return int(a > b) - int(a < b);
}

TcxValuePool<QString>& PoolOf(TcxValuePools& pools, const QString*) {
    return pools.Texts;
}
TcxValuePool<TVariant>& PoolOf(TcxValuePools& pools, const TVariant*) {
    return pools.Variants;
}
TcxValuePool<TDecimal>& PoolOf(TcxValuePools& pools, const TDecimal*) {
    return pools.Decimals;
}

} // namespace

// Any type

bool TcxValueType::ConvertValue(TVariant& value) const {
    if (VarIsNull(value) || VariantKind() == TVarKind::Variant ||
        (IsText() && value.Kind() == TVarKind::Bytes))
        return true;
    try {
        value = value.ConvertTo(VariantKind());
        return true;
    } catch (const EVariantError&) {
        return false;
    }
}

const void* TcxValueType::AreaToData(const TcxValuePools&, const quint8* area) const {
    return area;
}

void TcxValueType::StoreArea(TcxValuePools&, quint8*, const TVariant&) const {}

void TcxValueType::ReleaseArea(TcxValuePools&, quint8*) const {}

TVariant TcxValueType::DataValue(const void*) const {
    return TVariant::Null();
}

QString TcxValueType::DataDisplayText(const void* data) const {
    try {
        return data ? VarToStr(DataValue(data)) : QString();
    } catch (const EVariantError&) {
        return {};
    }
}

int TcxValueType::CompareData(const void* a, const void* b) const {
    if (!a || !b)
        return int(a != nullptr) - int(b != nullptr);
    const TVariant first = DataValue(a), second = DataValue(b);
    const int order = CompareVariants(first, second);
    // A text that is no number can't be compared with one: it comes behind them all.
    const bool isBehind =
        order < 0 && VarIsStr(first) && !VarIsStr(second) && CompareVariants(second, first) < 0;
    return isBehind ? 1 : order;
}

bool TcxValueType::SortKey(const void*, quint64& key) const {
    key = 0;
    return false;
}

qint64 TcxValueType::WholeData(const void* data) const {
    return DataValue(data).ToInt64();
}

double TcxValueType::FloatData(const void* data) const {
    return DataValue(data).ToDouble();
}

void TcxValueType::SaveData(TStream& stream, const void* data) const {
    WriteTaggedVariant(stream, DataValue(data));
}

void TcxValueType::LoadArea(TcxValuePools& pools, quint8* area, TStream& stream) const {
    StoreArea(pools, area, ReadTaggedVariant(stream));
}

// Plain values

template <class T, TVarKind VariantKind>
struct TWholeRules {
    using TStored = T;
    static constexpr TVarKind Kind = VariantKind;
    static T FromVariant(const TVariant& value) { return T(value.ConvertTo(Kind).ToInt64()); }
    static TVariant ToVariant(T value) { return value; }
};

struct TcxSmallintRules : TWholeRules<qint16, TVarKind::SmallInt> {};
struct TcxIntegerRules : TWholeRules<qint32, TVarKind::Integer> {};
struct TcxWordRules : TWholeRules<quint16, TVarKind::Word> {};
struct TcxLargeIntRules : TWholeRules<qint64, TVarKind::Int64> {};

struct TcxBooleanRules {
    using TStored = quint8;
    static constexpr TVarKind Kind = TVarKind::Boolean;
    static quint8 FromVariant(const TVariant& value) { return value.ToBoolean(); }
    static TVariant ToVariant(quint8 value) { return value != 0; }
};

struct TcxFloatRules {
    using TStored = double;
    static constexpr TVarKind Kind = TVarKind::Double;
    static double FromVariant(const TVariant& value) { return value.ToDouble(); }
    static TVariant ToVariant(double value) { return value; }
};

struct TcxCurrencyRules {
    using TStored = qint64;
    static constexpr TVarKind Kind = TVarKind::Currency;
    static qint64 FromVariant(const TVariant& value) { return value.ToCurrency(); }
    static TVariant ToVariant(qint64 value) { return TVariant::Currency(value); }
};

struct TcxDateTimeRules {
    using TStored = double;
    static constexpr TVarKind Kind = TVarKind::Date;
    static double FromVariant(const TVariant& value) { return value.ToDate(); }
    static TVariant ToVariant(double value) { return TVariant::Date(value); }
};

struct TcxSQLTimeStampRules {
    using TStored = TTimeStamp;
    static constexpr TVarKind Kind = TVarKind::TimeStamp;
    static TTimeStamp FromVariant(const TVariant& value) { return value.ToTimeStamp(); }
    static TVariant ToVariant(const TTimeStamp& value) {
        TDateTime date = 0;
        return value.ToDateTime(date) ? TVariant::Date(date) : TVariant(value);
    }
};

template <class TRules>
int TcxPlainValueType<TRules>::DataSize() const {
    return sizeof(typename TRules::TStored);
}

template <class TRules>
TVarKind TcxPlainValueType<TRules>::VariantKind() const {
    return TRules::Kind;
}

template <class TRules>
void TcxPlainValueType<TRules>::StoreArea(TcxValuePools&, quint8* area, const TVariant& value) const {
    const typename TRules::TStored stored = TRules::FromVariant(value);
    memcpy(area, &stored, sizeof stored);
}

template <class TRules>
TVariant TcxPlainValueType<TRules>::DataValue(const void* data) const {
    return TRules::ToVariant(Read<typename TRules::TStored>(data));
}

template <class TRules>
int TcxPlainValueType<TRules>::CompareData(const void* a, const void* b) const {
    if (!a || !b)
        return int(a != nullptr) - int(b != nullptr);
    using TStored = typename TRules::TStored;
    if constexpr (std::is_same_v<TStored, TTimeStamp>) {
        const auto order = Read<TStored>(a) <=> Read<TStored>(b);
        return int(order > 0) - int(order < 0);
    } else {
        return Compare(OrderKey(Read<TStored>(a)), OrderKey(Read<TStored>(b)));
    }
}

template <class TRules>
bool TcxPlainValueType<TRules>::SortKey(const void* data, quint64& key) const {
    using TStored = typename TRules::TStored;
    if constexpr (std::is_same_v<TStored, TTimeStamp>) {
        const TTimeStamp time = Read<TTimeStamp>(data);
        key = quint64(time.Year + 0x8000) << 32 | quint64(time.Month) << 16 | time.Day;
        return false;
    } else {
        key = OrderKey(Read<TStored>(data));
        return true;
    }
}

template <class TRules>
bool TcxPlainValueType<TRules>::IsWhole() const {
    return std::is_integral_v<typename TRules::TStored> && TRules::Kind != TVarKind::Boolean;
}

template <class TRules>
qint64 TcxPlainValueType<TRules>::WholeData(const void* data) const {
    if constexpr (std::is_integral_v<typename TRules::TStored>)
        return Read<typename TRules::TStored>(data);
    else
        return TcxValueType::WholeData(data);
}

template <class TRules>
double TcxPlainValueType<TRules>::FloatData(const void* data) const {
    if constexpr (std::is_floating_point_v<typename TRules::TStored>)
        return Read<typename TRules::TStored>(data);
    else
        return TcxValueType::FloatData(data);
}

template <class TRules>
void TcxPlainValueType<TRules>::SaveData(TStream& stream, const void* data) const {
    stream.WriteBuffer(data, DataSize());
}

template <class TRules>
void TcxPlainValueType<TRules>::LoadArea(TcxValuePools& pools, quint8* area, TStream& stream) const {
    typename TRules::TStored value;
    stream.ReadBuffer(&value, sizeof value);
    StoreArea(pools, area, TRules::ToVariant(value));
}

template class TcxPlainValueType<TcxSmallintRules>;
template class TcxPlainValueType<TcxIntegerRules>;
template class TcxPlainValueType<TcxWordRules>;
template class TcxPlainValueType<TcxBooleanRules>;
template class TcxPlainValueType<TcxFloatRules>;
template class TcxPlainValueType<TcxCurrencyRules>;
template class TcxPlainValueType<TcxDateTimeRules>;
template class TcxPlainValueType<TcxLargeIntRules>;
template class TcxPlainValueType<TcxSQLTimeStampRules>;

// Values in pools

template <class T>
const void* TcxPooledValueType<T>::AreaToData(const TcxValuePools& pools, const quint8* area) const {
    return &PoolOf(const_cast<TcxValuePools&>(pools), static_cast<T*>(nullptr))[Read<quint32>(area)];
}

template <class T>
void TcxPooledValueType<T>::StoreArea(TcxValuePools& pools, quint8* area, const TVariant& value) const {
    T item = FromVariant(value);
    auto& pool = PoolOf(pools, static_cast<T*>(nullptr));
    if (const quint32 handle = Read<quint32>(area))
        pool[handle] = std::move(item);
    else
        qToUnaligned(pool.Add(std::move(item)), area);
}

template <class T>
void TcxPooledValueType<T>::ReleaseArea(TcxValuePools& pools, quint8* area) const {
    PoolOf(pools, static_cast<T*>(nullptr)).Remove(Read<quint32>(area));
}

template class TcxPooledValueType<QString>;
template class TcxPooledValueType<TVariant>;
template class TcxPooledValueType<TDecimal>;

// A picture lies among the texts as the characters of its bytes, behind one that Unicode keeps for such uses.
static constexpr QChar PictureMark(0xfdd0);

QString TcxStringValueType::FromVariant(const TVariant& value) const {
    return value.Kind() == TVarKind::Bytes ? PictureMark + QString::fromLatin1(value.ToBytes())
                                           : value.ToText();
}

TVariant TcxStringValueType::DataValue(const void* data) const {
    const QString& text = *static_cast<const QString*>(data);
    return text.startsWith(PictureMark) ? TVariant(text.sliced(1).toLatin1()) : TVariant(text);
}

TVariant TcxWideStringValueType::DataValue(const void* data) const {
    const TVariant value = TcxStringValueType::DataValue(data);
    return VarIsStr(value) ? TVariant::OleStr(value.ToText()) : value;
}

int TcxStringValueType::CompareData(const void* a, const void* b) const {
    return a && b ? CompareStr(*static_cast<const QString*>(a), *static_cast<const QString*>(b))
                  : int(a != nullptr) - int(b != nullptr);
}

// The key holds the first bytes of the text, each UTF-16 unit encoded as in UTF-8, which keeps the order.
quint64 TextSortKey(QStringView text) {
    quint64 key = 0;
    int room = 64;
    const auto add = [&](quint32 byte) {
        room -= 8;
        if (room >= 0)
            key |= quint64(byte) << room;
    };
    for (int i = 0; i < text.size() && room > 0; ++i) {
        const quint32 c = text[i].unicode();
        if (c < 0x80) {
            add(c);
        } else if (c < 0x800) {
            add(0xc0 | c >> 6);
            add(0x80 | (c & 0x3f));
        } else {
            add(0xe0 | c >> 12);
            add(0x80 | (c >> 6 & 0x3f));
            add(0x80 | (c & 0x3f));
        }
    }
    return key;
}

bool TcxStringValueType::SortKey(const void* data, quint64& key) const {
    const QString& text = *static_cast<const QString*>(data);
    key = TextSortKey(text);
    return (key & 0xff) == 0 && !text.contains(QChar(0));
}

void TcxStringValueType::SaveData(TStream& stream, const void* data) const {
    WriteStreamString(stream, *static_cast<const QString*>(data));
}

void TcxStringValueType::LoadArea(TcxValuePools& pools, quint8* area, TStream& stream) const {
    StoreArea(pools, area, ReadStreamString(stream));
}

void TcxWideStringValueType::SaveData(TStream& stream, const void* data) const {
    WriteStreamWideString(stream, *static_cast<const QString*>(data));
}

void TcxWideStringValueType::LoadArea(TcxValuePools& pools, quint8* area, TStream& stream) const {
    StoreArea(pools, area, ReadStreamWideString(stream));
}

TVariant TcxVariantValueType::FromVariant(const TVariant& value) const {
    return value;
}

TVariant TcxVariantValueType::DataValue(const void* data) const {
    return *static_cast<const TVariant*>(data);
}

TDecimal TcxFMTBcdValueType::FromVariant(const TVariant& value) const {
    return value.ToDecimal();
}

TVariant TcxFMTBcdValueType::DataValue(const void* data) const {
    return static_cast<const TDecimal*>(data)->ToDouble();
}

QString TcxFMTBcdValueType::DataDisplayText(const void* data) const {
    return data ? static_cast<const TDecimal*>(data)->ToText() : QString();
}

int TcxFMTBcdValueType::CompareData(const void* a, const void* b) const {
    if (!a || !b)
        return int(a != nullptr) - int(b != nullptr);
    const auto order = *static_cast<const TDecimal*>(a) <=> *static_cast<const TDecimal*>(b);
    return int(order > 0) - int(order < 0);
}

// Objects

void TcxObjectValueType::ReleaseArea(TcxValuePools& pools, quint8* area) const {
    if (const quint32 handle = Read<quint32>(area)) // 0 if a variant was stored
        pools.Objects.Remove(handle);
}

TVariant TcxObjectValueType::DataValue(const void* data) const {
    return Read<qint32>(data);
}

int TcxObjectValueType::CompareData(const void* a, const void* b) const {
    return a && b ? Compare(Read<quint32>(a), Read<quint32>(b)) : int(a != nullptr) - int(b != nullptr);
}

std::vector<TcxNamedValueType>& ValueTypeClassList() {
    static std::vector<TcxNamedValueType> types = {
        {"String", ValueType<TcxStringValueType>()},
        {"WideString", ValueType<TcxWideStringValueType>()},
        {"Smallint", ValueType<TcxSmallintValueType>()},
        {"Integer", ValueType<TcxIntegerValueType>()},
        {"Word", ValueType<TcxWordValueType>()},
        {"Boolean", ValueType<TcxBooleanValueType>()},
        {"Float", ValueType<TcxFloatValueType>()},
        {"Currency", ValueType<TcxCurrencyValueType>()},
        {"DateTime", ValueType<TcxDateTimeValueType>()},
        {"LargeInt", ValueType<TcxLargeIntValueType>()},
        {"FMTBcd", ValueType<TcxFMTBcdValueType>()},
        {"SQLTimeStamp", ValueType<TcxSQLTimeStampValueType>()},
        {"Variant", ValueType<TcxVariantValueType>()},
        {"Object", ValueType<TcxObjectValueType>()},
    };
    return types;
}
