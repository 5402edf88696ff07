#pragma once

#include <QChar>

#include <optional>
#include <vector>

// What one place of an expression takes.
class TcxRegExprItem {
public:
    enum TKind {
        Symbol,
        Subrange,
        DateSeparator, // the current regional ones
        TimeSeparator,
        All,
        Digit,
        IdLetter,
        Space,
        UserEnumeration
    };

    TKind Kind = Symbol;
    QChar Start; // the symbol
    QChar Finish;
    bool Inverse = false;
    std::vector<TcxRegExprItem> Members;

    // Ignoring case, a symbol also puts the character into its own case.
    bool Accepts(QChar& character, bool caseInsensitive) const;
    std::optional<QChar> OnlyCharacter() const; // of a symbol or separator

private:
    bool Matches(QChar& character, bool caseInsensitive) const;
};
