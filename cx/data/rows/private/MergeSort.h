#pragma once

#include <algorithm>
#include <span>
#include <vector>

constexpr size_t FewItemsToSort = 12; // which need no buffer

// Sorts with any comparison, also one that contradicts itself: values that cannot be compared are each less
// than the other, and an application's own comparison may say anything. The standard sorts may leave the
// array then.
template <class T, class F>
void MergeSort(std::span<T> items, std::span<T> buffer, const F& less) {
    const size_t count = items.size(), half = count / 2;
    if (count <= FewItemsToSort) {
        for (size_t i = 1; i < count; ++i) {
            T item = std::move(items[i]);
            size_t place = i;
            for (; place > 0 && less(item, items[place - 1]); --place)
                items[place] = std::move(items[place - 1]);
            items[place] = std::move(item);
        }
        return;
    }
    MergeSort(items.first(half), buffer, less);
    MergeSort(items.subspan(half), buffer, less);
    if (!less(items[half], items[half - 1]))
        return;
    std::move(items.begin(), items.begin() + half, buffer.begin());
    size_t left = 0, right = half, place = 0;
    while (left < half && right < count)
        items[place++] = std::move(less(items[right], buffer[left]) ? items[right++] : buffer[left++]);
    std::move(buffer.begin() + left, buffer.begin() + half, items.begin() + place);
}

template <class T, class F>
void MergeSort(std::span<T> items, const F& less) {
    std::vector<T> buffer(items.size() > FewItemsToSort ? items.size() / 2 + 1 : 0);
    MergeSort(items, std::span<T>(buffer), less);
}
