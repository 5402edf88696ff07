#pragma once

#include <algorithm>

// A width, a height or a number of lines as it is kept, whatever number a form says: not less than it may be,
// and so small that many of them can be added.
inline int UsableSize(int size, int least = 0) {
    constexpr int most = 1 << 20;
    return std::clamp(size, least, most);
}
