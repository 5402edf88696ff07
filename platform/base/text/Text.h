#pragma once

#include <QString>
#include <QStringList>

// Upper and lower case change one unit into one unit: a text keeps its length.
QString UpperCase(const QString& text);
QString LowerCase(const QString& text);
QChar UpperCase(QChar character);

// The same by locale, for what people write: in Turkish and Azerbaijani, i belongs to İ, and ı to I.
QString AnsiUpperCase(const QString& text);
QString AnsiLowerCase(const QString& text);

inline bool IsAsciiDigit(QChar character) {
    return character >= '0' && character <= '9';
}

// Which texts are the same to people, whatever their case. i, ı, I and İ are one letter: which of them are a
// pair depends on the language that a text is written in, and nobody knows that.
bool SameText(QStringView a, QStringView b);
bool BeginsWithText(QStringView text, QStringView start);
QString WithoutCase(QString text); // equal when SameText() is true; keeps the length

// Which names are the same to a database: only A to Z have a case.
bool SameName(QStringView a, QStringView b);

// Orders: negative, 0 or positive.
int CompareStr(const QString& a, const QString& b);      // by character code
int AnsiCompareStr(const QString& a, const QString& b);  // by locale
int AnsiCompareText(const QString& a, const QString& b); // by locale, ignoring case

// Takes CR LF, CR and LF. There is one line more than there are breaks.
QStringList SplitAtLineBreaks(const QString& text);
