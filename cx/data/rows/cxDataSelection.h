#pragma once

#include "cxPiecedList.h"

#include <functional>

class TcxCustomDataController;

// The selected rows, data rows and rows of groups, in the order of the rows.
class TcxDataSelection {
public:
    static constexpr int GroupLevel = -1;

    struct TEntry {
        int Level;    // GroupLevel, or that of the data row
        int Index;    // the record, or the group
        int RowIndex; // -1: not shown now

        bool operator==(const TEntry&) const = default;
    };

    explicit TcxDataSelection(TcxCustomDataController& controller) : Controller_(controller) {}
    virtual ~TcxDataSelection() = default;

    std::function<void()> OnChanged;
    void FireChanged();

    int EntryCount() const { return Entries_.Count(); }
    const TEntry& EntryAt(int index) const { return Entries_[index]; }
    virtual bool FindRow(int rowIndex, int& position) const; // where it is or belongs
    bool IsRowSelected(int rowIndex) const;
    int IndexOfGroup(int groupIndex) const;
    int IndexOfRecord(int record) const;
    bool IsRecordSelected(int record) const; // quick, for asking about every record

    virtual void AddEntry(int position, const TEntry& entry); // -1: at the end
    void RemoveAt(int position);
    void Clear(); // the anchor stays
    void ClearAll();

    int AnchorRowIndex() const { return AnchorRowIndex_; }
    void SetAnchorRowIndex(int rowIndex) { AnchorRowIndex_ = rowIndex; }
    virtual void ResetAnchor() { AnchorRowIndex_ = -1; }

    // `place` gives an entry its new row, or answers false to remove it. OnChanged is called only when one
    // goes: else the rows moved, not the selection.
    void Remap(const std::function<bool(TEntry& entry)>& place);

protected:
    virtual void InsertEntry(int position, const TEntry& entry);
    virtual void DeleteEntry(int position);
    virtual void ClearEntries();

    TcxCustomDataController& Controller_;
    TcxPiecedList<TEntry> Entries_;

private:
    template <class F>
    int IndexOf(const F& isWanted) const;

    int AnchorRowIndex_ = -1;
    mutable std::vector<int> SortedRecords_; // of the data rows, made when asked for
    mutable bool SortedRecordsValid_ = false;
};
