#include "RowOrder.h"

#include <algorithm>
#include <numeric>

// The places are ascending.
template <class T>
static void EraseAt(std::vector<T>& items, const std::vector<int>& places) {
    auto to = items.begin() + places.front();
    for (size_t i = 0; i < places.size(); ++i)
        to = std::move(items.begin() + places[i] + 1,
                       i + 1 < places.size() ? items.begin() + places[i + 1] : items.end(), to);
    items.erase(to, items.end());
}

void TRowOrder::Assign(std::vector<qint64> ids, bool isById) {
    Ids_ = std::move(ids);
    Seen_.assign(Ids_.size(), {});
    IsById_ = isById;
    Places_.clear();
}

int TRowOrder::PlaceById(qint64 id) const {
    return int(std::ranges::lower_bound(Ids_, id) - Ids_.begin());
}

std::vector<int>::iterator TRowOrder::FindPlace(qint64 id) const {
    return std::ranges::lower_bound(Places_, id, {}, [this](int place) { return Ids_[place]; });
}

void TRowOrder::SortPlaces() const {
    if (Places_.size() == Ids_.size())
        return;
    Places_.resize(Ids_.size());
    std::iota(Places_.begin(), Places_.end(), 0);
    std::ranges::sort(Places_, {}, [this](int each) { return Ids_[each]; });
}

int TRowOrder::NextById(int place) const {
    if (IsById_)
        return place + 1 < Count() ? place + 1 : -1;
    SortPlaces();
    const auto next = FindPlace(Ids_[place]) + 1;
    return next == Places_.end() ? -1 : *next;
}

int TRowOrder::PlaceOf(qint64 id) const {
    int place = 0;
    if (IsById_) {
        place = PlaceById(id);
    } else {
        SortPlaces();
        const auto found = FindPlace(id);
        place = found == Places_.end() ? Count() : *found;
    }
    return place < Count() && Ids_[place] == id ? place : -1;
}

void TRowOrder::Insert(int place, qint64 id) {
    Ids_.insert(Ids_.begin() + place, id);
    Seen_.insert(Seen_.begin() + place, TRowDigest());
    if (Places_.empty()) // not made yet
        return;
    for (int& each : Places_)
        each += each >= place;
    Places_.insert(FindPlace(id), place);
}

void TRowOrder::Erase(std::vector<int> places) {
    if (places.empty())
        return;
    std::ranges::sort(places);
    EraseAt(Ids_, places);
    EraseAt(Seen_, places);
    std::erase_if(Places_, [&](int each) { return std::ranges::binary_search(places, each); });
    for (int& each : Places_)
        each -= int(std::ranges::lower_bound(places, each) - places.begin());
}
