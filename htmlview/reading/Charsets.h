#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

// A character set as documents name it.
struct TCharsetFound {
    int Number;
    bool IsEucJp = false; // read as Shift-JIS after a conversion
};

// The set whose name the text contains, in any letter case.
std::optional<TCharsetFound> FindCharset(const QString& text);

inline constexpr char Utf8Mark[] = "\xEF\xBB\xBF"; // begins a text that is UTF-8 whatever it says

// For a text whose character set isn't named: 0, which is UTF-8, when its bytes are valid UTF-8, else 1252.
int UnnamedCodePage(const QByteArray& text);

// Japanese text in its three forms
QByteArray ShiftJisFromEucJp(const QByteArray& text);
bool IsIso2022(const QByteArray& text);
QByteArray ShiftJisFromIso2022(const QByteArray& text);

// The text of a page as the reader takes it. `charset` counts when the page names none.
QString TextOfPage(const QByteArray& bytes, int charset);
