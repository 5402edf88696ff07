#pragma once

#include "cxRegExpr.h"

struct TcxRegExprPart;
using TcxRegExprAlt = std::vector<TcxRegExprPart>; // one after another
using TcxRegExprAlts = std::vector<TcxRegExprAlt>;

// A character or a block, with how often it stands there. Copies share what lies inside.
struct TcxRegExprPart {
    static constexpr int Unlimited = -1;

    std::shared_ptr<const TcxRegExprItem> Item; // or the alternatives of a block
    std::shared_ptr<const TcxRegExprAlts> Alternatives;
    int Min = 1;
    int Max = 1;
    bool BlockCanBeEmpty = false;
    int Block = -1; // its number, when a reference can name it
    int Depth = 0;
    int Size = 1; // of all characters and blocks in it, repeated ones counted as often

    bool IsUnlimited() const { return Max == Unlimited; }
    bool HasQuantifier() const { return Min != 1 || Max != 1; }
    bool CanBeEmpty() const { return Min == 0 || BlockCanBeEmpty; }
};

TcxRegExprAlts ParseRegExpr(const QString& source); // raises EcxRegExprError
