#pragma once

#include "ListItems.h"
#include "Variant.h"

struct TcxLookupListItem {
    TVariant Value;
    QString DisplayText;
};

// Values with their texts, in the order of the values.
class TcxLookupList {
public:
    void ClearItems() { Items_.clear(); }
    int Count() const { return int(Items_.size()); }
    const TcxLookupListItem& ItemAt(int index) const { return ListItem(Items_, index); }

    // False when it is missing; the index is then where it belongs.
    bool FindValue(const TVariant& value, int& index) const;
    void InsertItem(int index, const TVariant& value, const QString& displayText);

private:
    std::vector<TcxLookupListItem> Items_;
};
