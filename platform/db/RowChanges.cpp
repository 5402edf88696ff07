#include "RowChanges.h"

#include <algorithm>

TRowChanges TRowChanges::OfAll() {
    TRowChanges all;
    all.AddAll();
    return all;
}

bool TRowChanges::Has(qint64 id) const {
    return All_ || std::ranges::binary_search(Ids_, id);
}

void TRowChanges::Add(qint64 id) {
    constexpr size_t Most = 1000; // with more, reading all rows is quicker
    const auto place = std::ranges::lower_bound(Ids_, id);
    if (All_ || (place != Ids_.end() && *place == id))
        return;
    Ids_.insert(place, id);
    if (Ids_.size() > Most)
        AddAll();
}

void TRowChanges::Add(const TRowChanges& later) {
    if (later.All_)
        AddAll();
    for (const qint64 id : later.Ids_)
        Add(id);
}

void TRowChanges::AddAll() {
    All_ = true;
    Ids_.clear();
}

void TRowChanges::Renumber(qint64 old, qint64 now) {
    if (std::erase(Ids_, old) > 0)
        Add(now);
}
