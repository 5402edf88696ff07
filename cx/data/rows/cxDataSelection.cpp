#include "cxDataSelection.h"

#include <algorithm>

void TcxDataSelection::FireChanged() {
    SortedRecordsValid_ = false;
    if (OnChanged)
        OnChanged();
}

bool TcxDataSelection::FindRow(int rowIndex, int& position) const {
    const auto entry = std::lower_bound(Entries_.begin(), Entries_.end(), rowIndex,
                                        [](const TEntry& entry, int row) { return entry.RowIndex < row; });
    position = int(entry - Entries_.begin());
    return entry != Entries_.end() && entry->RowIndex == rowIndex;
}

bool TcxDataSelection::IsRowSelected(int rowIndex) const {
    int position;
    return FindRow(rowIndex, position);
}

int TcxDataSelection::IndexOfGroup(int groupIndex) const {
    const auto entry = std::find_if(Entries_.begin(), Entries_.end(), [groupIndex](const TEntry& entry) {
        return entry.Level == GroupLevel && entry.Index == groupIndex;
    });
    return entry == Entries_.end() ? -1 : int(entry - Entries_.begin());
}

int TcxDataSelection::IndexOfRecord(int record) const {
    const auto entry = std::find_if(Entries_.begin(), Entries_.end(), [record](const TEntry& entry) {
        return entry.Level != GroupLevel && entry.Index == record;
    });
    return entry == Entries_.end() ? -1 : int(entry - Entries_.begin());
}

bool TcxDataSelection::IsRecordSelected(int record) const {
    if (!SortedRecordsValid_) {
        SortedRecords_.clear();
        for (const TEntry& entry : Entries_)
            if (entry.Level != GroupLevel)
                SortedRecords_.push_back(entry.Index);
        std::sort(SortedRecords_.begin(), SortedRecords_.end());
        SortedRecordsValid_ = true;
    }
    return std::binary_search(SortedRecords_.begin(), SortedRecords_.end(), record);
}

void TcxDataSelection::AddEntry(int position, const TEntry& entry) {
    InsertEntry(position, entry);
    FireChanged();
}

void TcxDataSelection::RemoveAt(int position) {
    DeleteEntry(position);
    FireChanged();
}

void TcxDataSelection::Clear() {
    ClearEntries();
    FireChanged();
}

void TcxDataSelection::ClearAll() {
    ResetAnchor();
    Clear();
}

void TcxDataSelection::InsertEntry(int position, const TEntry& entry) {
    Entries_.insert(position == -1 ? Entries_.end() : Entries_.begin() + position, entry);
}

void TcxDataSelection::DeleteEntry(int position) {
    if (Entries_[position].RowIndex == AnchorRowIndex_)
        ResetAnchor();
    Entries_.erase(Entries_.begin() + position);
}

void TcxDataSelection::ClearEntries() {
    Entries_.clear();
}

void TcxDataSelection::Remap(const std::function<bool(TEntry& entry)>& place) {
    SortedRecordsValid_ = false;
    std::erase_if(Entries_, [&place](TEntry& entry) { return !place(entry); });
    const auto byRow = [](const TEntry& a, const TEntry& b) { return a.RowIndex < b.RowIndex; };
    if (!std::is_sorted(Entries_.begin(), Entries_.end(), byRow))
        std::stable_sort(Entries_.begin(), Entries_.end(), byRow);
    const auto sameRow = [](const TEntry& a, const TEntry& b) {
        return a.RowIndex == b.RowIndex && a.RowIndex != -1;
    };
    Entries_.erase(std::unique(Entries_.begin(), Entries_.end(), sameRow), Entries_.end());
}
