#include "FormValues.h"

#include "Colors.h"
#include "Cursors.h"
#include "Exceptions.h"

#include <QMetaEnum>

#include <cmath>
#include <limits>

namespace {

using TKind = TFormValue::TKind;

[[noreturn]] void RefuseValue() {
    throw EConvertError(QStringLiteral("Invalid property value"));
}

// Invalid for a type that is no published enumeration.
QMetaEnum EnumerationOf(QMetaType type) {
    const QMetaObject* scope = type.metaObject();
    if (!scope || type.flags().testFlag(QMetaType::PointerToQObject))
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

template <class T>
QVariant WholeNumber(double number) {
    if (number != std::trunc(number) || number < double(std::numeric_limits<T>::min()) ||
        number > double(std::numeric_limits<T>::max()))
        RefuseValue();
    return QVariant::fromValue(T(number));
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

} // namespace

QVariant FromFormValue(const TFormValue& value, QMetaType type) {
    if (const QMetaEnum enumeration = EnumerationOf(type); enumeration.isValid()) {
        const int number = EnumerationValue(enumeration, value, type);
        return QVariant(type, &number);
    }
    if (value.Kind == TKind::Number)
        return NumberOfType(value.Number, type.id());
    if (value.Kind == TKind::Text && type.id() == QMetaType::QString)
        return value.Text;
    if (value.Kind == TKind::Text && type.id() == QMetaType::QChar && value.Text.size() == 1)
        return value.Text[0];
    if (value.Kind == TKind::Name && type.id() == QMetaType::Bool &&
        (value.Text == "True" || value.Text == "False"))
        return value.Text == "True";
    RefuseValue();
}
