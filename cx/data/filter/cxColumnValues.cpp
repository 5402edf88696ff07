#include "cxColumnValues.h"

static bool KeepsItsOrder(const TcxValueType& type, const TVariant& value) {
    if (VarIsNull(value))
        return true;
    if (VarIsArray(value) || VarIsEmpty(value) || VarIsStr(value) != type.IsText())
        return false;
    TVariant converted = value;
    return type.ConvertValue(converted) && converted == value;
}

bool TcxColumnValues::Convert(const TcxValueType* type, const TVariant& value) {
    *this = {};
    Type_ = type;
    const TVarKind kind = type->VariantKind();
    if (kind == TVarKind::Variant || kind == TVarKind::Decimal || kind == TVarKind::TimeStamp)
        return false;
    const int first = VarIsArray(value) ? value.LowBound() : 0;
    const int count = VarIsArray(value) ? value.HighBound() - first + 1 : 1;
    const auto item = [&](int i) -> const TVariant& { return VarIsArray(value) ? value[first + i] : value; };
    Areas_.resize(size_t(count));
    for (int i = 0; i < count; ++i) {
        if (!KeepsItsOrder(*type, item(i)))
            return false;
        if (!VarIsNull(item(i)))
            type->StoreArea(Pools_, Areas_[size_t(i)].data(), item(i));
    }
    for (int i = 0; i < count; ++i)
        Data_.push_back(VarIsNull(item(i)) ? nullptr : type->AreaToData(Pools_, Areas_[size_t(i)].data()));
    return true;
}
