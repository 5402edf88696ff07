#pragma once

#include <span>

// Each item becomes what the function makes of it. Compilers turn a loop into vector code where they know its
// length and the function only computes: millions of pixels or numbers are changed in a fraction of the time.
template <class T, class F>
void ChangeAll(std::span<T> items, F changed) {
    constexpr size_t Block = 64;
    for (; items.size() >= Block; items = items.subspan(Block))
        for (T& item : items.template first<Block>())
            item = changed(item);
    for (T& item : items)
        item = changed(item);
}
