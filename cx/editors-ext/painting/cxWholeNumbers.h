#pragma once

#include "Colors.h"
#include "Variant.h"

// Whole numbers in what users and data hand to editors.

bool IsVarInteger(const TVariant& value);
bool IsIntegerText(const QString& text);               // all of it, decimal or hexadecimal
std::optional<int> IntegerOfText(const QString& text); // only when all of it is one

// The number that the digits and minus signs of a text make: "1a2" gives 12 or, with `stopAtOther`, 1. 0 when
// they make none.
int ExtractInteger(const QString& text, bool stopAtOther = false);

// A colour by its name or number.
std::optional<TColor> ParseColorIdent(const QString& ident);
