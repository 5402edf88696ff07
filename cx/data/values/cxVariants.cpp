#include "cxVariants.h"

#include "Exceptions.h"

int CompareVariants(const TVariant& a, const TVariant& b) {
    if (VarIsArray(a) || VarIsArray(b))
        return CompareVariantArrays(a, b);
    try {
        const std::partial_ordering order = a <=> b;
        return order == 0 ? 0 : order < 0 || VarIsNull(a) ? -1 : 1;
    } catch (const EVariantError&) {
        return -1;
    }
}

int CompareVariantArrays(const TVariant& a, const TVariant& b) {
    if (!VarIsArray(a) || !VarIsArray(b))
        return VarIsArray(a) ? 1 : VarIsArray(b) ? -1 : CompareVariants(a, b);
    if (const int difference = a.HighBound() - b.HighBound())
        return difference;
    for (int i = 0; i <= a.HighBound(); ++i)
        if (const int result = CompareVariants(a[i], b[i]))
            return result;
    return 0;
}

bool VariantsCompareEqual(const TVariant& a, const TVariant& b) {
    return CompareVariants(a, b) == 0;
}

bool VariantsEqual(const TVariant& a, const TVariant& b) {
    const auto isBoolean = [](const TVariant& value) { return value.Kind() == TVarKind::Boolean; };
    if (VarIsNull(a) || VarIsNull(b) || !(isBoolean(a) || isBoolean(b)))
        return VariantsCompareEqual(a, b);
    try {
        return a.ToText() == b.ToText();
    } catch (const EVariantError&) {
        return false;
    }
}

bool IsDateVarType(TVarKind kind) {
    return kind == TVarKind::Date || kind == TVarKind::TimeStamp;
}

bool IsDateVariant(const TVariant& value) {
    return IsDateVarType(value.Kind());
}

bool IsNumericVariant(const TVariant& value) {
    return VarIsNumeric(value) || value.Kind() == TVarKind::Decimal;
}

bool IsNullOrEmptyTextVariant(const TVariant& value) {
    return VarIsNull(value) || (VarIsStr(value) && value.ToText().isEmpty());
}

TVariant MakeVariantPair(const TVariant& first, const TVariant& second) {
    return TVariant::Array({first, second});
}

TVariant MakeVariantSingle(const TVariant& value) {
    return TVariant::Array({value});
}

void AppendVariantToArray(TVariant& array, const TVariant& value) {
    std::vector<TVariant> items;
    for (int i = array.LowBound(); i <= array.HighBound(); ++i)
        items.push_back(array[i]);
    items.push_back(value);
    array = TVariant::Array(std::move(items));
}
