#pragma once

#include "Exceptions.h"

#include <QStringList>

// The forms in which stored layouts keep flags, sets and bytes.

class EPropertyConvertError : public Exception {
public:
    EPropertyConvertError() : Exception(QString()) {}
};

class EcxHexStringConvertError : public Exception {
public:
    EcxHexStringConvertError() : Exception(QString()) {}
};

QString BytesToHexText(const QByteArray& data);
QByteArray HexTextToBytes(const QString& text); // a last single digit is ignored

QString BooleanToStoredText(bool value);
bool BooleanFromStoredText(const QString& text);

// The members by their names: the bit n has the name n.
QString SetToStoredText(quint32 set, const QStringList& names);
quint32 SetFromStoredText(const QString& text, const QStringList& names); // unknown names are skipped
