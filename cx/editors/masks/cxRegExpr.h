#pragma once

#include "Exceptions.h"

#include <memory>
#include <optional>
#include <vector>

class TcxRegExprItem;

struct TcxRegExprError {
    int Line = 0; // not positive: the error has no place
    int Column = 0;
    QString Message;

    QString Text() const; // "Line1, Char5: Illegal '}'"
};
using TcxRegExprErrors = std::vector<TcxRegExprError>;

// Carries all errors of an expression. The message is left to the code that shows it.
class EcxRegExprError : public Exception {
public:
    explicit EcxRegExprError(TcxRegExprErrors errors) : Exception(QString()), Errors_(std::move(errors)) {}
    const TcxRegExprErrors& Errors() const { return Errors_; }

private:
    TcxRegExprErrors Errors_;
};

// One place of a compiled expression: it takes a character, or is a junction that takes none.
struct TcxRegExprState {
    std::shared_ptr<const TcxRegExprItem> Item;
    std::vector<int> Next;
};

// Describes a whole text and follows it while it is typed, one character forward or back.
class TcxRegExpr {
public:
    bool CaseInsensitive = false;

    void Compile(const QString& source); // raises EcxRegExprError, and is empty then
    void Discard();
    bool IsCompiled() const { return !States_.empty(); }
    const QString& Source() const { return Source_; } // of the compiled expression

    // All of these raise an Exception before an expression is compiled.
    bool StepForward(QChar& character); // may change its case; when refused, nothing changes
    bool StepBack();                    // false at the start
    void Restart();
    bool AtStart() const;
    bool AtFinal() const;                    // whether the text is complete
    QString FilterText(const QString& text); // steps over all characters that fit, and answers them
    QString ForcedText() const;              // the only text that can follow, as a separator

private:
    struct TPosition {
        std::vector<int> States; // that may have taken the last character
        std::vector<int> Ahead;  // that may take the next one
        bool IsFinal = false;
    };

    void CheckCompiled() const;
    TPosition PositionAt(std::vector<int> states) const;
    std::optional<QChar> OnlyCharacter(const std::vector<int>& states) const;

    QString Source_;
    std::vector<TcxRegExprState> States_; // the start first, the end second
    std::vector<TPosition> History_;      // the last is the current one
};
