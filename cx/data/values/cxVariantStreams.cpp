#include "cxVariantStreams.h"

#include "Exceptions.h"

#include <cmath>
#include <limits>

namespace {

enum TTag : quint8 {
    tagNull = 0,
    tagArray = 1,
    tagInt8 = 2,
    tagInt16 = 3,
    tagInt32 = 4,
    tagExtended = 5,
    tagShortText = 6,
    tagFalse = 8,
    tagTrue = 9,
    tagText = 12,
    tagEmpty = 13,
    tagSingle = 15,
    tagCurrency = 16,
    tagDate = 17,
    tagWideText = 18
};

// A floating-point number of 80 bits: the mantissa with its first 1, then sign and exponent.
constexpr int ExponentBias = 16383;
constexpr quint16 NoNumberExponent = 0x7FFF; // infinite, or not a number when the mantissa has more bits
constexpr quint16 SignBit = 0x8000;
constexpr quint64 FirstBit = 1ull << 63;

double ReadExtended(TStream& stream) {
    const quint64 mantissa = stream.ReadValue<quint64>();
    const quint16 head = stream.ReadValue<quint16>();
    const int exponent = head & ~SignBit;
    double value = std::ldexp(double(mantissa), exponent - ExponentBias - 63);
    if (exponent == NoNumberExponent)
        value = mantissa & ~FirstBit ? std::numeric_limits<double>::quiet_NaN()
                                     : std::numeric_limits<double>::infinity();
    return head & SignBit ? -value : value;
}

void WriteExtended(TStream& stream, double value) {
    quint64 mantissa = 0;
    quint16 exponent = 0;
    if (!std::isfinite(value)) {
        mantissa = std::isnan(value) ? FirstBit | FirstBit >> 1 : FirstBit;
        exponent = NoNumberExponent;
    } else if (value != 0) {
        int power = 0;
        mantissa = quint64(std::ldexp(std::frexp(std::abs(value), &power), 64));
        exponent = quint16(power - 1 + ExponentBias);
    }
    stream.WriteValue(mantissa);
    stream.WriteValue(quint16(std::signbit(value) ? exponent | SignBit : exponent));
}

qint32 ReadWhole(TStream& stream, quint8 tag) {
    return tag == tagInt8    ? stream.ReadValue<qint8>()
           : tag == tagInt16 ? stream.ReadValue<qint16>()
                             : stream.ReadValue<qint32>();
}

template <class T>
bool WriteWholeAs(TStream& stream, TTag tag, qint32 value) {
    if (value < std::numeric_limits<T>::min() || value > std::numeric_limits<T>::max())
        return false;
    stream.WriteValue(tag);
    stream.WriteValue(T(value));
    return true;
}

void WriteWhole(TStream& stream, qint32 value) {
    WriteWholeAs<qint8>(stream, tagInt8, value) || WriteWholeAs<qint16>(stream, tagInt16, value) ||
        WriteWholeAs<qint32>(stream, tagInt32, value);
}

void WriteText(TStream& stream, const QString& text) {
    const QByteArray bytes = text.toUtf8();
    if (bytes.size() <= std::numeric_limits<quint8>::max()) {
        stream.WriteValue(tagShortText);
        stream.WriteValue(quint8(bytes.size()));
    } else {
        stream.WriteValue(tagText);
        stream.WriteValue(qint32(bytes.size()));
    }
    stream.WriteBytes(bytes);
}

QString TextOf(const TVariant& value) {
    try {
        return value.ToText();
    } catch (const Exception&) {
        throw EWriteError();
    }
}

TVariant ReadVariant(TStream& stream, int depth);

TVariant ReadArray(TStream& stream, int depth) {
    const qint32 count = ReadWhole(stream, stream.ReadValue<quint8>());
    if (depth > MaxStreamDepth || count < 0 || count > stream.Size() - stream.Position())
        throw EReadError(); // each element takes a byte at least
    std::vector<TVariant> items;
    for (qint32 i = 0; i < count; ++i)
        items.push_back(ReadVariant(stream, depth));
    return TVariant::Array(std::move(items));
}

TVariant ReadVariant(TStream& stream, int depth) {
    const quint8 tag = stream.ReadValue<quint8>();
    switch (tag) {
    case tagNull:
        return TVariant::Null();
    case tagArray:
        return ReadArray(stream, depth + 1);
    case tagInt8:
        return qint8(ReadWhole(stream, tag));
    case tagInt16:
        return qint16(ReadWhole(stream, tag));
    case tagInt32:
        return ReadWhole(stream, tag);
    case tagExtended:
        return ReadExtended(stream);
    case tagShortText:
        return QString::fromUtf8(stream.ReadBytes(stream.ReadValue<quint8>()));
    case tagFalse:
        return false;
    case tagTrue:
        return true;
    case tagText:
        return ReadStreamString(stream);
    case tagEmpty:
        return {};
    case tagSingle:
        return stream.ReadValue<float>();
    case tagCurrency:
        return TVariant::Currency(stream.ReadValue<qint64>());
    case tagDate:
        return TVariant::Date(stream.ReadValue<double>());
    case tagWideText:
        return TVariant::OleStr(ReadStreamWideString(stream));
    default:
        throw EReadError();
    }
}

} // namespace

TVariant ReadTaggedVariant(TStream& stream) {
    return ReadVariant(stream, 0);
}

void WriteTaggedVariant(TStream& stream, const TVariant& value) {
    switch (value.Kind()) {
    case TVarKind::Null:
        return stream.WriteValue(tagNull);
    case TVarKind::Empty:
        return stream.WriteValue(tagEmpty);
    case TVarKind::Variant:
        stream.WriteValue(tagArray);
        WriteWhole(stream, value.HighBound() - value.LowBound() + 1);
        for (int i = value.LowBound(); i <= value.HighBound(); ++i)
            WriteTaggedVariant(stream, value[i]);
        return;
    case TVarKind::ShortInt:
    case TVarKind::Byte:
    case TVarKind::SmallInt:
    case TVarKind::Integer:
        return WriteWhole(stream, value.ToInteger());
    case TVarKind::Single:
        stream.WriteValue(tagSingle);
        return stream.WriteValue(value.ToSingle());
    case TVarKind::Double:
        stream.WriteValue(tagExtended);
        return WriteExtended(stream, value.ToDouble());
    case TVarKind::Currency:
        stream.WriteValue(tagCurrency);
        return stream.WriteValue(value.ToCurrency());
    case TVarKind::Date:
        stream.WriteValue(tagDate);
        return stream.WriteValue(value.ToDate());
    case TVarKind::Boolean:
        return stream.WriteValue(value.ToBoolean() ? tagTrue : tagFalse);
    case TVarKind::OleStr:
        stream.WriteValue(tagWideText);
        return WriteStreamWideString(stream, value.ToText());
    default:
        return WriteText(stream, TextOf(value));
    }
}

QString ReadStreamString(TStream& stream) {
    return QString::fromUtf8(stream.ReadBytes(stream.ReadValue<qint32>()));
}

void WriteStreamString(TStream& stream, const QString& text) {
    const QByteArray bytes = text.toUtf8();
    stream.WriteValue(qint32(bytes.size()));
    stream.WriteBytes(bytes);
}

QString ReadStreamWideString(TStream& stream) {
    const QByteArray bytes = stream.ReadBytes(2 * qint64(stream.ReadValue<qint32>()));
    QString text(bytes.size() / 2, Qt::Uninitialized);
    std::copy(bytes.begin(), bytes.end(), reinterpret_cast<char*>(text.data()));
    return text;
}

void WriteStreamWideString(TStream& stream, const QString& text) {
    stream.WriteValue(qint32(text.size()));
    stream.WriteBuffer(text.constData(), 2 * text.size());
}
