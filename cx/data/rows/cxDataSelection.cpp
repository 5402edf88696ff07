#include "cxDataSelection.h"

#include <algorithm>

void TcxDataSelection::FireChanged() {
    SortedRecordsValid_ = false;
    OnChanged();
}

bool TcxDataSelection::FindRow(int rowIndex, int& position) const {
    position = Entries_.PartitionPoint([rowIndex](const TEntry& entry) { return entry.RowIndex < rowIndex; });
    return position < EntryCount() && Entries_[position].RowIndex == rowIndex;
}

bool TcxDataSelection::IsRowSelected(int rowIndex) const {
    int position;
    return FindRow(rowIndex, position);
}

template <class F>
int TcxDataSelection::IndexOf(const F& isWanted) const {
    for (int i = 0; i < EntryCount(); ++i)
        if (isWanted(Entries_[i]))
            return i;
    return -1;
}

int TcxDataSelection::IndexOfGroup(int groupIndex) const {
    return IndexOf(
        [groupIndex](const TEntry& entry) { return entry.Level == GroupLevel && entry.Index == groupIndex; });
}

int TcxDataSelection::IndexOfRecord(int record) const {
    return IndexOf(
        [record](const TEntry& entry) { return entry.Level != GroupLevel && entry.Index == record; });
}

bool TcxDataSelection::IsRecordSelected(int record) const {
    if (!SortedRecordsValid_) {
        SortedRecords_.clear();
        for (int i = 0; i < EntryCount(); ++i)
            if (Entries_[i].Level != GroupLevel)
                SortedRecords_.push_back(Entries_[i].Index);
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
    Entries_.Insert(position == -1 ? EntryCount() : position, entry);
}

void TcxDataSelection::DeleteEntry(int position) {
    if (Entries_[position].RowIndex == AnchorRowIndex_)
        ResetAnchor();
    Entries_.Delete(position);
}

void TcxDataSelection::ClearEntries() {
    Entries_ = {};
}

void TcxDataSelection::Remap(const std::function<bool(TEntry& entry)>& place) {
    SortedRecordsValid_ = false;
    std::vector<TEntry> entries = Entries_.ToVector();
    int anchor = -1;
    const auto gone = std::erase_if(entries, [&](TEntry& entry) {
        const bool isAnchor = AnchorRowIndex_ != -1 && entry.RowIndex == AnchorRowIndex_;
        const bool stays = place(entry);
        if (isAnchor && stays)
            anchor = entry.RowIndex;
        return !stays;
    });
    AnchorRowIndex_ = anchor;
    if (!std::ranges::is_sorted(entries, {}, &TEntry::RowIndex))
        std::ranges::stable_sort(entries, {}, &TEntry::RowIndex);
    const auto sameRow = [](const TEntry& a, const TEntry& b) {
        return a.RowIndex == b.RowIndex && a.RowIndex != -1;
    };
    entries.erase(std::unique(entries.begin(), entries.end(), sameRow), entries.end());
    Entries_ = TcxPiecedList(entries);
    if (gone > 0)
        FireChanged();
}
