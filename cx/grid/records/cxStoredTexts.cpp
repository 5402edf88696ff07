#include "cxStoredTexts.h"

#include <algorithm>

QString BytesToHexText(const QByteArray& data) {
    return QString::fromLatin1(data.toHex().toUpper());
}

static int HexDigitValue(QChar digit) {
    bool ok = false;
    const int value = QString(digit).toInt(&ok, 16);
    if (!ok)
        throw EcxHexStringConvertError();
    return value;
}

QByteArray HexTextToBytes(const QString& text) {
    QByteArray data;
    for (qsizetype i = 0; i + 1 < text.size(); i += 2)
        data += char(16 * HexDigitValue(text[i]) + HexDigitValue(text[i + 1]));
    return data;
}

QString BooleanToStoredText(bool value) {
    return value ? QStringLiteral("TRUE") : QStringLiteral("FALSE");
}

bool BooleanFromStoredText(const QString& text) {
    for (const bool value : {true, false})
        if (text.compare(BooleanToStoredText(value), Qt::CaseInsensitive) == 0)
            return value;
    throw EPropertyConvertError();
}

QString SetToStoredText(quint32 set, const QStringList& names) {
    QStringList members;
    for (int bit = 0; bit < 32; ++bit) {
        if (!(set >> bit & 1))
            continue;
        if (bit >= names.size())
            throw EPropertyConvertError();
        members.push_back(names[bit]);
    }
    return '[' + members.join(',') + ']';
}

quint32 SetFromStoredText(const QString& text, const QStringList& names) {
    if (text.size() < 2 || !text.startsWith('[') || !text.endsWith(']'))
        throw EPropertyConvertError();
    quint32 set = 0;
    for (const QString& member : text.mid(1, text.size() - 2).split(',')) {
        const auto found = std::ranges::find_if(
            names, [&](const QString& name) { return name.compare(member, Qt::CaseInsensitive) == 0; });
        if (found != names.end())
            set |= 1u << (found - names.begin());
    }
    return set;
}
