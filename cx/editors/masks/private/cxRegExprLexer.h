#pragma once

#include "cxRegExpr.h"
#include "cxRegExprItems.h"

struct TcxResourceString;

struct TcxLexem {
    enum TKind { Item, Operator, Integer, BlockReference };

    TKind Kind = Item;
    QString Text; // as it was written
    int Line = 0;
    int Column = 0;
    TcxRegExprItem Test; // of an item

    bool IsOperator(char16_t character) const { return Kind == Operator && Text[0] == character; }
};
using TcxLexems = std::vector<TcxLexem>;

// Blocks lie within each other no deeper than this.
inline constexpr int MaxRegExprDepth = 200;

TcxLexems ReadRegExprLexems(const QString& source, TcxRegExprErrors& errors);
TcxRegExprError MakeRegExprError(const TcxResourceString& text, const QString& found, int line, int column);
