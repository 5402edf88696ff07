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

QChar AsciiLower(QChar c) {
    return c >= 'A' && c <= 'Z' ? QChar(c.unicode() + 'a' - 'A') : c;
}

char32_t WithoutCaseOf(char32_t character) {
    switch (character) {
    case U'İ': // the small letter of these has another capital, or none
        return U'I';
    case U'ẞ':
        return U'ß';
    default:
        return QChar::toUpper(character);
    }
}

// The code unit at this place without its case. Of a surrogate pair, only the second unit depends on it.
QChar WithoutCaseAt(const QChar* text, qsizetype i) {
    const char16_t c = text[i].unicode();
    if (c < 128)
        return c >= 'a' && c <= 'z' ? QChar(c - 'a' + 'A') : QChar(c);
    if (QChar::isLowSurrogate(c) && i > 0 && text[i - 1].isHighSurrogate())
        return QChar(QChar::lowSurrogate(WithoutCaseOf(QChar::surrogateToUcs4(text[i - 1], c))));
    return QChar(char16_t(WithoutCaseOf(c)));
}

} // namespace

QString UpperCase(const QString& text) {
    return ChangeEach(text, [](QChar c) { return c.toUpper(); });
}

QString LowerCase(const QString& text) {
    return ChangeEach(text, [](QChar c) { return c == u'İ' ? QChar('i') : c.toLower(); });
}

QChar UpperCase(QChar character) {
    return character.toUpper();
}

// No other letters depend on the language, as long as one becomes one.
QString AnsiUpperCase(const QString& text) {
    return UpperCase(QString(text).replace('i', QLocale().toUpper("i")));
}

QString AnsiLowerCase(const QString& text) {
    return LowerCase(QString(text).replace('I', QLocale().toLower("I")));
}

bool SameText(QStringView a, QStringView b) {
    return a.size() == b.size() && BeginsWithText(a, b);
}

bool BeginsWithText(QStringView text, QStringView start) {
    if (text.size() < start.size())
        return false;
    for (qsizetype i = 0; i < start.size(); ++i)
        if (text[i] != start[i] && WithoutCaseAt(text.data(), i) != WithoutCaseAt(start.data(), i))
            return false;
    return true;
}

QString WithoutCase(QString text) {
    QChar* units = text.data();
    for (qsizetype i = 0; i < text.size(); ++i)
        units[i] = WithoutCaseAt(units, i);
    return text;
}

bool SameName(QStringView a, QStringView b) {
    return std::ranges::equal(a, b, {}, AsciiLower, AsciiLower);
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

QStringList SplitAtLineBreaks(const QString& text) {
    static const QRegularExpression lineBreak(QStringLiteral("\r\n|\n\r|\r|\n"));
    return text.split(lineBreak);
}
