#pragma once

#include "cxDataTypes.h"

#include <functional>
#include <vector>

class TcxCustomDataField;

// By which fields the records are sorted, the most important one first.
class TcxSortingFieldList {
public:
    struct TEntry {
        TcxCustomDataField* Field;
        TcxDataSortOrder Order;

        bool operator==(const TEntry&) const = default;
    };

    virtual ~TcxSortingFieldList() = default;

    std::function<void()> OnChanged;

    int Count() const { return int(Entries_.size()); }
    const TEntry& EntryAt(int index) const { return Entries_[index]; }
    const std::vector<TEntry>& Entries() const { return Entries_; }
    int IndexOf(const TcxCustomDataField* field) const; // -1 when it is absent
    TcxDataSortOrder SortOrderOf(const TcxCustomDataField* field) const;

    virtual void SetSortOrder(TcxCustomDataField* field, TcxDataSortOrder order); // soNone removes it
    void Remove(const TcxCustomDataField* field);
    void Move(int from, int to);
    void MoveFieldTo(TcxCustomDataField* field, int index); // an absent one joins, below 0 it leaves
    void Clear();
    void KeepOnly(const TcxSortingFieldList& other); // the fields that `other` has, too
    void AppendMissing(const TcxSortingFieldList& other);
    void TouchField(const TcxCustomDataField* field); // its values compare in another way now

protected:
    void Changed();

    std::vector<TEntry> Entries_;
};

// The fields by which the records are grouped. Each always has a direction.
class TcxGroupingFieldList : public TcxSortingFieldList {
public:
    void SetSortOrder(TcxCustomDataField* field, TcxDataSortOrder order) override;
    void SyncOrders(const TcxSortingFieldList& sorting); // ascending where `sorting` has none
};
