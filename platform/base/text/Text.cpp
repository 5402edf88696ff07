#include "Text.h"

#include <QCollator>
#include <QRegularExpression>

#include <algorithm>

namespace {

// Special mappings such as that of "ß" to "SS" are the reason not to use QString's own functions.
template <class F>
QString ChangeEach(QString text, F change) {
    std::transform(text.cbegin(), text.cend(), text.begin(), change);
    return text;
}

// Without a language of the user, the order is that of English.
QCollator MakeCollator(const QLocale& locale, Qt::CaseSensitivity caseSensitivity) {
    QCollator collator(locale.language() == QLocale::C ? QLocale(QLocale::English, QLocale::UnitedStates)
                                                       : locale);
    collator.setCaseSensitivity(caseSensitivity);
    return collator;
}

// The locale's order passes over some characters altogether, yet only texts with the same characters are
// equal: else a sorted list would take two keys for one.
int CompareByLocale(const QString& a, const QString& b, Qt::CaseSensitivity caseSensitivity) {
    const int byCode = a.compare(b, caseSensitivity);
    if (byCode == 0)
        return 0;
    static QLocale locale;
    static QCollator sensitive = MakeCollator(locale, Qt::CaseSensitive);
    static QCollator insensitive = MakeCollator(locale, Qt::CaseInsensitive);
    if (const QLocale current; current != locale) {
        locale = current;
        sensitive = MakeCollator(locale, Qt::CaseSensitive);
        insensitive = MakeCollator(locale, Qt::CaseInsensitive);
    }
    const int byLocale = (caseSensitivity == Qt::CaseSensitive ? sensitive : insensitive).compare(a, b);
    return byLocale != 0 ? byLocale : byCode;
}

} // namespace

QString UpperCase(const QString& text) {
    return ChangeEach(text, [](QChar c) { return c.toUpper(); });
}

QString LowerCase(const QString& text) {
    return ChangeEach(text, [](QChar c) { return c.toLower(); });
}

QChar UpperCase(QChar character) {
    return character.toUpper();
}

int CompareStr(const QString& a, const QString& b) {
    return a.compare(b);
}

int AnsiCompareStr(const QString& a, const QString& b) {
    return CompareByLocale(a, b, Qt::CaseSensitive);
}

int AnsiCompareText(const QString& a, const QString& b) {
    return CompareByLocale(a, b, Qt::CaseInsensitive);
}

bool SameText(const QString& a, const QString& b) {
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

QStringList SplitAtLineBreaks(const QString& text) {
    static const QRegularExpression lineBreak(QStringLiteral("\r\n|\n\r|\r|\n"));
    return text.split(lineBreak);
}
