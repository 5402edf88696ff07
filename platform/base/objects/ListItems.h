#pragma once

#include "Exceptions.h"

// The item that a caller names by its number; EListError when there is none.
template <class TList>
const auto& ListItem(const TList& list, int index) {
    if (index < 0 || index >= int(list.size()))
        throw EListError(index);
    return list[size_t(index)];
}
