#pragma once

#include <algorithm>

// Limits a width, a height or a number of lines that a form gives, so that many of them can be added.
inline int UsableSize(int size, int least = 0) {
    constexpr int most = 1 << 20;
    return std::clamp(size, least, most);
}
