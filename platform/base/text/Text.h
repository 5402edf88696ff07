#pragma once

#include <QString>
#include <QStringList>

// Upper and lower case change one unit into one unit: a text keeps its length.
QString UpperCase(const QString& text);
QString LowerCase(const QString& text);
QChar UpperCase(QChar character);
inline bool IsAsciiDigit(QChar character) {
    return character >= '0' && character <= '9';
}

// Negative, 0 or positive.
int CompareStr(const QString& a, const QString& b);      // by character code
int AnsiCompareStr(const QString& a, const QString& b);  // by locale
int AnsiCompareText(const QString& a, const QString& b); // by locale, ignoring case
bool SameText(const QString& a, const QString& b);       // equal but for case

// Takes CR LF, CR and LF. There is one line more than there are breaks.
QStringList SplitAtLineBreaks(const QString& text);
