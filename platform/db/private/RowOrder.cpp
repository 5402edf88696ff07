#include "RowOrder.h"

#include <algorithm>
#include <numeric>

// The rows are ascending.
template <class T>
static void EraseAt(std::vector<T>& items, const std::vector<int>& rows) {
    auto to = items.begin() + rows.front();
    for (size_t i = 0; i < rows.size(); ++i)
        to = std::move(items.begin() + rows[i] + 1,
                       i + 1 < rows.size() ? items.begin() + rows[i + 1] : items.end(), to);
    items.erase(to, items.end());
}

void TRowOrder::Assign(std::vector<qint64> ids, std::vector<quint64> keys, bool isById) {
    Ids_ = std::move(ids);
    Seen_.assign(Ids_.size(), {});
    Keys_ = std::move(keys);
    IsById_ = isById;
    RowsById_.clear();
}

int TRowOrder::RowFor(qint64 id) const {
    return int(std::ranges::lower_bound(Ids_, id) - Ids_.begin());
}

std::vector<int>::iterator TRowOrder::FindById(qint64 id) const {
    return std::ranges::lower_bound(RowsById_, id, {}, [this](int row) { return Ids_[row]; });
}

void TRowOrder::SortById() const {
    if (RowsById_.size() == Ids_.size())
        return;
    RowsById_.resize(Ids_.size());
    std::iota(RowsById_.begin(), RowsById_.end(), 0);
    std::ranges::sort(RowsById_, {}, [this](int each) { return Ids_[each]; });
}

int TRowOrder::NextById(int row) const {
    if (IsById_)
        return row + 1 < Count() ? row + 1 : -1;
    SortById();
    const auto next = FindById(Ids_[row]) + 1;
    return next == RowsById_.end() ? -1 : *next;
}

int TRowOrder::RowOf(qint64 id) const {
    int row = 0;
    if (IsById_) {
        row = RowFor(id);
    } else {
        SortById();
        const auto found = FindById(id);
        row = found == RowsById_.end() ? Count() : *found;
    }
    return row < Count() && Ids_[row] == id ? row : -1;
}

void TRowOrder::Insert(int row, qint64 id, quint64 key) {
    if (Keys_.size() == Ids_.size())
        Keys_.insert(Keys_.begin() + row, key);
    Ids_.insert(Ids_.begin() + row, id);
    Seen_.insert(Seen_.begin() + row, TRowDigest());
    if (RowsById_.empty()) // not made yet
        return;
    for (int& each : RowsById_)
        each += each >= row;
    RowsById_.insert(FindById(id), row);
}

void TRowOrder::Erase(std::vector<int> rows) {
    if (rows.empty())
        return;
    std::ranges::sort(rows);
    if (Keys_.size() == Ids_.size())
        EraseAt(Keys_, rows);
    EraseAt(Ids_, rows);
    EraseAt(Seen_, rows);
    std::erase_if(RowsById_, [&](int each) { return std::ranges::binary_search(rows, each); });
    for (int& each : RowsById_)
        each -= int(std::ranges::lower_bound(rows, each) - rows.begin());
}
