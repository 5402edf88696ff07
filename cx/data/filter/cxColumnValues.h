#pragma once

#include "cxValueTypes.h"

#include <array>

// A criterion's values in the storage format of a column, so that a million records are compared without
// making a variant for each.
class TcxColumnValues {
public:
    // Takes a single value, or each of a list. False when a value would compare differently once it is
    // converted.
    bool Convert(const TcxValueType* type, const TVariant& value);

    const TcxValueType* Type() const { return Type_; }
    int Count() const { return int(Data_.size()); }
    const void* Data(int index) const { return Data_[size_t(index)]; }
    int Compare(const void* data, int index) const { return Type_->CompareData(data, Data(index)); }

private:
    const TcxValueType* Type_ = nullptr;
    TcxValuePools Pools_;
    std::vector<std::array<quint8, sizeof(TTimeStamp)>> Areas_;
    std::vector<const void*> Data_;
};
