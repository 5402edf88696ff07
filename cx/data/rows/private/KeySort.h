#pragma once

#include "MergeSort.h"

#include <QtGlobal>

#include <array>

struct TcxKeyedRecord {
    quint64 Key;
    int Record;
};

// A radix sort by the keys, from the lowest byte to the highest. Records with equal keys keep their order.
inline void SortByKeys(std::span<TcxKeyedRecord> items) {
    constexpr size_t FewItems = 512;
    constexpr int ByteCount = sizeof(quint64);
    if (items.size() < FewItems) {
        MergeSort(items, [](const TcxKeyedRecord& a, const TcxKeyedRecord& b) { return a.Key < b.Key; });
        return;
    }
    const auto byteOf = [](const TcxKeyedRecord& item, int i) { return size_t(item.Key >> (8 * i) & 0xff); };
    std::array<std::array<size_t, 256>, ByteCount> counts{};
    for (const TcxKeyedRecord& item : items)
        for (int i = 0; i < ByteCount; ++i)
            ++counts[size_t(i)][byteOf(item, i)];
    std::vector<TcxKeyedRecord> buffer(items.size());
    std::span<TcxKeyedRecord> from = items, to = buffer;
    for (int i = 0; i < ByteCount; ++i) {
        auto& places = counts[size_t(i)];
        if (places[byteOf(items[0], i)] == items.size())
            continue; // all have the same
        size_t place = 0;
        for (size_t& count : places)
            place += std::exchange(count, place);
        for (const TcxKeyedRecord& item : from)
            to[places[byteOf(item, i)]++] = item;
        std::swap(from, to);
    }
    if (from.data() != items.data())
        std::ranges::copy(from, items.begin());
}

// Calls `visit` for each run of equal keys. The items must be sorted.
template <class F>
void ForEachKey(std::span<TcxKeyedRecord> items, const F& visit) {
    for (auto first = items.begin(); first != items.end();) {
        const auto last = std::find_if(
            first, items.end(), [key = first->Key](const TcxKeyedRecord& item) { return item.Key != key; });
        visit(std::span(first, last));
        first = last;
    }
}
