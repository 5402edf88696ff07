#pragma once

#include "Variant.h"

inline const TVariant Null = TVariant::Null();

inline TVariant List(std::vector<TVariant> items) {
    return TVariant::Array(std::move(items));
}
