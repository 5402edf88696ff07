#pragma once

#include "cxFilterCriteria.h"

#include "ListItems.h"

class TcxCustomDataController;
class TcxDataFilterCriteria;

enum TcxFilterValueItemKind : quint8 {
    fviAll,
    fviCustom,
    fviBlanks,
    fviNonBlanks,
    fviUserFiltering, // for the column's own handler
    fviValue,
    fviTopValue, // kept in the order of insertion, above a divider
    fviTopDivider,
};

struct TcxFilterValueItem {
    TcxFilterValueItemKind Kind;
    TVariant Value;
    QString DisplayText;
};

// What a column's filter drop-down offers.
class TcxFilterValueList {
public:
    explicit TcxFilterValueList(TcxFilterCriteria& criteria) : Criteria_(criteria) {}
    virtual ~TcxFilterValueList() = default;

    int ValueCount() const { return int(Items_.size()); }
    const TcxFilterValueItem& ValueAt(int index) const { return ListItem(Items_, index); }
    int IndexOfKind(TcxFilterValueItemKind kind) const;
    int IndexOfCriterion(const TcxFilterCriteriaItem* criterion) const;

    void Add(TcxFilterValueItemKind kind, const TVariant& value, bool append, const QString& displayText);
    void Move(int index, int newIndex);
    void Delete(int index);
    void Clear() { Items_.clear(); }
    bool Find(const TVariant& value, const QString& displayText, int& index) const;

    bool SortByDisplayText = false;

protected:
    // The key by which the values are sorted.
    TVariant KeyOf(const TVariant& value, const QString& displayText) const;
    int CompareKeys(const TVariant& a, const TVariant& b) const;

    bool IsFull(int count) const;
    void Append(TcxFilterValueItem item) { Items_.push_back(std::move(item)); }

    TcxFilterCriteria& Criteria_;

private:
    int TopDividerIndex() const; // -1 when there is none
    int FirstValueIndex() const;

    std::vector<TcxFilterValueItem> Items_;
};

class TcxDataFilterValueList : public TcxFilterValueList {
public:
    explicit TcxDataFilterValueList(TcxDataFilterCriteria& criteria);

    void Load(int itemIndex); // with the values that the item has in all records

private:
    bool LoadValues(const TcxCustomDataController& controller, int itemIndex); // whether there are blanks

    TcxDataFilterCriteria& DataCriteria_;
};
