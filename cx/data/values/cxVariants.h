#pragma once

#include "Variant.h"

// The order of all values in this library: Null first, then by value. Lists come after single values, a
// longer list after a shorter one, else the first element that differs decides. Only the sign counts. Values
// that cannot be compared answer -1 both ways.
int CompareVariants(const TVariant& a, const TVariant& b);
int CompareVariantArrays(const TVariant& a, const TVariant& b);
bool VariantsCompareEqual(const TVariant& a, const TVariant& b);

// Whether an editor's value is still the same: beside a Boolean the texts count, so True equals "True",
// not 1.
bool VariantsEqual(const TVariant& a, const TVariant& b);

bool IsDateVarType(TVarKind kind);
bool IsDateVariant(const TVariant& value);
bool IsNumericVariant(const TVariant& value); // decimals included
bool IsNullOrEmptyTextVariant(const TVariant& value);

TVariant MakeVariantPair(const TVariant& first, const TVariant& second);
TVariant MakeVariantSingle(const TVariant& value);
void AppendVariantToArray(TVariant& array, const TVariant& value);
