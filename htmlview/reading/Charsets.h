#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

// A character set as documents name it.
struct TCharsetFound {
    int Number;
    bool IsEucJp = false; // read as Shift-JIS after a conversion
};

// The first known name in the text, in any letter case.
std::optional<TCharsetFound> FindCharset(const QString& text);

// Where nobody names a set, bytes are UTF-8 (0) or, in old pages, those of the west.
int UnnamedCodePage(const QByteArray& text);

// Japanese text in its three forms
QByteArray ShiftJisFromEucJp(const QByteArray& text);
QByteArray ShiftJisFromIso2022(const QByteArray& text);
