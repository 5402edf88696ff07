#include "cxSortingFields.h"

#include <algorithm>

int TcxSortingFieldList::IndexOf(const TcxCustomDataField* field) const {
    const auto entry = std::find_if(Entries_.begin(), Entries_.end(),
                                    [field](const TEntry& entry) { return entry.Field == field; });
    return entry == Entries_.end() ? -1 : int(entry - Entries_.begin());
}

TcxDataSortOrder TcxSortingFieldList::SortOrderOf(const TcxCustomDataField* field) const {
    const int index = IndexOf(field);
    return index == -1 ? soNone : Entries_[index].Order;
}

void TcxSortingFieldList::SetSortOrder(TcxCustomDataField* field, TcxDataSortOrder order) {
    const int index = IndexOf(field);
    if (SortOrderOf(field) == order)
        return;
    if (order == soNone)
        Entries_.erase(Entries_.begin() + index);
    else if (index == -1)
        Entries_.push_back({field, order});
    else
        Entries_[index].Order = order;
    Changed();
}

void TcxSortingFieldList::Remove(const TcxCustomDataField* field) {
    if (const int index = IndexOf(field); index != -1) {
        Entries_.erase(Entries_.begin() + index);
        Changed();
    }
}

void TcxSortingFieldList::Move(int from, int to) {
    if (from == to)
        return;
    const auto first = Entries_.begin();
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
    Changed();
}

void TcxSortingFieldList::MoveFieldTo(TcxCustomDataField* field, int index) {
    const int current = IndexOf(field);
    if (index < 0) {
        Remove(field);
    } else if (current == -1) {
        Entries_.insert(Entries_.begin() + std::min(index, Count()), {field, soAscending});
        Changed();
    } else {
        Move(current, std::min(index, Count() - 1));
    }
}

void TcxSortingFieldList::Clear() {
    if (Entries_.empty())
        return;
    Entries_.clear();
    Changed();
}

void TcxSortingFieldList::KeepOnly(const TcxSortingFieldList& other) {
    if (std::erase_if(Entries_, [&other](const TEntry& entry) { return other.IndexOf(entry.Field) == -1; }) >
        0)
        Changed();
}

void TcxSortingFieldList::AppendMissing(const TcxSortingFieldList& other) {
    const int count = Count();
    for (const TEntry& entry : other.Entries_)
        if (IndexOf(entry.Field) == -1)
            Entries_.push_back(entry);
    if (Count() != count)
        Changed();
}

void TcxSortingFieldList::TouchField(const TcxCustomDataField* field) {
    if (IndexOf(field) != -1)
        Changed();
}

void TcxSortingFieldList::Changed() {
    if (OnChanged)
        OnChanged();
}

void TcxGroupingFieldList::SetSortOrder(TcxCustomDataField* field, TcxDataSortOrder order) {
    TcxSortingFieldList::SetSortOrder(field, order == soNone ? soAscending : order);
}

void TcxGroupingFieldList::SyncOrders(const TcxSortingFieldList& sorting) {
    for (int i = 0; i < Count(); ++i)
        SetSortOrder(Entries_[i].Field, sorting.SortOrderOf(Entries_[i].Field));
}
