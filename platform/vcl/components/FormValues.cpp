#include "FormValues.h"

#include "Colors.h"
#include "Cursors.h"
#include "Exceptions.h"
#include "Menus.h"
#include "Program.h"
#include "Surface.h"
#include "Variant.h"

#include <QDir>
#include <QMetaEnum>

#include <cmath>
#include <limits>

namespace {

using TKind = TFormValue::TKind;

const QLatin1String PictureEnding(".png"); // the usual one, which names may leave out

[[noreturn]] void RefuseValue() {
    throw EConvertError(QStringLiteral("Invalid property value"));
}

// Invalid for a type that is no published enumeration.
QMetaEnum EnumerationOf(QMetaType type) {
    const QMetaObject* scope = type.metaObject();
    if (!scope)
        return {};
    QByteArray name = type.name();
    if (name.startsWith("QFlags<"))
        name = name.mid(7).chopped(1);
    name = name.mid(name.lastIndexOf(':') + 1);
    for (int i = 0; i < scope->enumeratorCount(); ++i)
        if (name == scope->enumerator(i).enumName())
            return scope->enumerator(i);
    return {};
}

// Colours and the program's own cursors also go by number.
bool HasUnnamedValues(QMetaType type) {
    return type == QMetaType::fromType<TColor>() || type == QMetaType::fromType<TCursor>();
}

int EnumerationValue(const QMetaEnum& enumeration, const QString& name) {
    bool known = false;
    const int value = enumeration.keyToValue(name.toLatin1(), &known);
    if (!known)
        throw EConvertError(QStringLiteral("%1 is no %2").arg(name, QLatin1String(enumeration.enumName())));
    return value;
}

int EnumerationValue(const QMetaEnum& enumeration, const TFormValue& value, QMetaType type) {
    if (enumeration.isFlag() && value.Kind == TKind::Set) {
        int flags = 0;
        for (const QString& name : value.Items)
            flags |= EnumerationValue(enumeration, name);
        return flags;
    }
    if (!enumeration.isFlag() && value.Kind == TKind::Name)
        return EnumerationValue(enumeration, value.Text);
    if (value.Kind == TKind::Number && HasUnnamedValues(type))
        return int(qint64(value.Number));
    RefuseValue();
}

// Forms name the character sets of fonts, whose properties are plain numbers.
constexpr std::pair<const char*, int> Charsets[] = {
    {"ANSI_CHARSET", 0},      {"DEFAULT_CHARSET", 1},    {"SYMBOL_CHARSET", 2},
    {"MAC_CHARSET", 77},      {"SHIFTJIS_CHARSET", 128}, {"HANGEUL_CHARSET", 129},
    {"JOHAB_CHARSET", 130},   {"GB2312_CHARSET", 134},   {"CHINESEBIG5_CHARSET", 136},
    {"GREEK_CHARSET", 161},   {"TURKISH_CHARSET", 162},  {"VIETNAMESE_CHARSET", 163},
    {"HEBREW_CHARSET", 177},  {"ARABIC_CHARSET", 178},   {"BALTIC_CHARSET", 186},
    {"RUSSIAN_CHARSET", 204}, {"THAI_CHARSET", 222},     {"EASTEUROPE_CHARSET", 238},
    {"OEM_CHARSET", 255}};

int CharsetNumber(const QString& name) {
    for (const auto& [known, number] : Charsets)
        if (name == QLatin1String(known))
            return number;
    RefuseValue();
}

bool IsTrue(const QString& name) {
    if (name != "True" && name != "False")
        RefuseValue();
    return name == "True";
}

template <class T>
QVariant WholeNumber(double number) {
    if (number != std::trunc(number) || number < double(std::numeric_limits<T>::min()) ||
        number >= double(std::numeric_limits<T>::max()) + 1)
        RefuseValue();
    return QVariant::fromValue(T(number));
}

// What a variant property gets: whole numbers stay whole.
TVariant ToVariant(const TFormValue& value) {
    switch (value.Kind) {
    case TKind::Number:
        if (value.Number == std::trunc(value.Number) &&
            std::abs(value.Number) <= std::numeric_limits<int>::max())
            return int(value.Number);
        return value.Number;
    case TKind::Text:
        return value.Text;
    case TKind::Name:
        if (value.Text == "Null")
            return TVariant::Null();
        return IsTrue(value.Text);
    case TKind::Bytes:
        return value.Bytes;
    default:
        RefuseValue();
    }
}

// A shortcut can be a number, too: the key's, with these bits for Shift, Ctrl and Alt.
constexpr std::pair<TShiftFlag, int> ShortCutBits[] = {{ssShift, 0x2000}, {ssCtrl, 0x4000}, {ssAlt, 0x8000}};

TShortCut ToShortCut(const TFormValue& value) {
    if (value.Kind == TKind::Text)
        return TextToShortCut(value.Text);
    if (value.Kind != TKind::Number || value.Number < 0 || value.Number > 0xFFFF ||
        value.Number != std::trunc(value.Number))
        RefuseValue();
    TShortCut shortCut{int(value.Number) & 0xFF, {}};
    for (const auto& [modifier, bit] : ShortCutBits)
        shortCut.Shift.setFlag(modifier, int(value.Number) & bit);
    return shortCut;
}

QVariant NumberOfType(double number, int type) {
    switch (type) {
    case QMetaType::Int:
        return WholeNumber<int>(number);
    case QMetaType::UInt:
        return WholeNumber<uint>(number);
    case QMetaType::LongLong:
        return WholeNumber<qint64>(number);
    case QMetaType::Double:
        return number;
    default:
        RefuseValue();
    }
}

TFormValue NumberValue(double number) {
    return {.Kind = TKind::Number, .Number = number};
}

TFormValue TextValue(const QString& text) {
    return {.Kind = TKind::Text, .Text = text};
}

TFormValue NameValue(const QString& name) {
    return {.Kind = TKind::Name, .Text = name};
}

TFormValue BoolValue(bool value) {
    return NameValue(value ? "True" : "False");
}

// As "Ctrl+S", or as a number if the key has no name.
TFormValue ShortCutValue(TShortCut shortCut) {
    const QString name = ShortCutToText({shortCut.Key, {}});
    const int key = shortCut.Key;
    const bool isLetterOrDigit = (key >= 'A' && key <= 'Z') || (key >= '0' && key <= '9');
    if (name.size() != 1 || isLetterOrDigit)
        return TextValue(ShortCutToText(shortCut));
    int number = shortCut.Key;
    for (const auto& [modifier, bit] : ShortCutBits)
        number |= shortCut.Shift.testFlag(modifier) ? bit : 0;
    return NumberValue(number);
}

TFormValue EnumerationValue(const QMetaEnum& enumeration, const QVariant& value) {
    const int bits = *static_cast<const int*>(value.constData());
    const bool isUnsigned = value.metaType().flags().testFlag(QMetaType::IsUnsignedEnumeration);
    const qint64 number = isUnsigned ? qint64(quint32(bits)) : bits;
    if (enumeration.isFlag()) {
        const QString names = enumeration.valueToKeys(number);
        return {.Kind = TKind::Set, .Items = names.split('|', Qt::SkipEmptyParts)};
    }
    if (const char* name = enumeration.valueToKey(number))
        return NameValue(name);
    return NumberValue(number);
}

TFormValue VariantValue(const TVariant& value) {
    if (VarIsNull(value))
        return NameValue("Null");
    if (value.Kind() == TVarKind::Boolean)
        return BoolValue(value.ToBoolean());
    if (value.Kind() == TVarKind::Bytes)
        return {.Kind = TKind::Bytes, .Bytes = value.ToBytes()};
    const bool isNumber = VarIsNumeric(value) || value.Kind() == TVarKind::Date;
    return isNumber ? NumberValue(value.ToDouble()) : TextValue(value.ToText());
}

} // namespace

bool IsEvent(QMetaType type) {
    return QByteArray(type.name()).startsWith("TEvent<");
}

const QMetaObject* ObjectClass(QMetaType type) {
    return type.flags().testFlag(QMetaType::PointerToQObject) ? type.metaObject() : nullptr;
}

QVariant FromFormValue(const TFormValue& value, QMetaType type) {
    if (const QMetaEnum enumeration = EnumerationOf(type); enumeration.isValid()) {
        const int number = EnumerationValue(enumeration, value, type);
        return QVariant(type, &number);
    }
    if (type == QMetaType::fromType<TVariant>())
        return QVariant::fromValue(ToVariant(value));
    if (type == QMetaType::fromType<TShortCut>())
        return QVariant::fromValue(ToShortCut(value));
    if (value.Kind == TKind::Number)
        return NumberOfType(value.Number, type.id());
    if (value.Kind == TKind::Text && type.id() == QMetaType::QString)
        return value.Text;
    if (value.Kind == TKind::Text && type.id() == QMetaType::QChar && value.Text.size() == 1)
        return value.Text[0];
    if (value.Kind == TKind::Name && type.id() == QMetaType::Bool)
        return IsTrue(value.Text);
    if (value.Kind == TKind::Name && type.id() == QMetaType::Int)
        return CharsetNumber(value.Text);
    RefuseValue();
}

TFormValue ToFormValue(const QVariant& value) {
    if (const QMetaEnum enumeration = EnumerationOf(value.metaType()); enumeration.isValid())
        return EnumerationValue(enumeration, value);
    if (value.metaType() == QMetaType::fromType<TVariant>())
        return VariantValue(value.value<TVariant>());
    if (value.metaType() == QMetaType::fromType<TShortCut>())
        return ShortCutValue(value.value<TShortCut>());
    switch (value.typeId()) {
    case QMetaType::Bool:
        return BoolValue(value.toBool());
    case QMetaType::QString:
    case QMetaType::QChar:
        return TextValue(value.toString());
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::LongLong:
    case QMetaType::Double:
        return NumberValue(value.toDouble());
    default:
        RefuseValue();
    }
}

QByteArray PictureBytes(const TFormValue& value) {
    if (value.Kind == TKind::Bytes)
        return value.Bytes;
    if (value.Kind != TKind::Text)
        RefuseValue();
    auto bytes = FindResource("pictures", value.Text);
    if (!bytes)
        bytes = FindResource("pictures", value.Text + PictureEnding);
    if (!bytes)
        throw EConvertError(QStringLiteral("There is no picture '%1'").arg(value.Text));
    return *bytes;
}

std::optional<QByteArray> FinePictureBytes(const TFormValue& value) {
    if (ScreenDensity() == 1 || value.Kind != TKind::Text)
        return {};
    return FindResource("pictures", value.Text + "@2x" + PictureEnding);
}

TFormValue PictureValue(const QByteArray& bytes) {
    for (const QString& file : QDir(":/pictures").entryList(QDir::Files))
        if (FindResource("pictures", file) == bytes)
            return TextValue(file.endsWith(PictureEnding) ? file.chopped(PictureEnding.size()) : file);
    return {.Kind = TKind::Bytes, .Bytes = bytes};
}
