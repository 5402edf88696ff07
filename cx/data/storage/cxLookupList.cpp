#include "cxLookupList.h"

#include "cxVariants.h"

#include <algorithm>

bool TcxLookupList::FindValue(const TVariant& value, int& index) const {
    const auto place = std::partition_point(Items_.begin(), Items_.end(), [&](const TcxLookupListItem& item) {
        return CompareVariants(item.Value, value) < 0;
    });
    index = int(place - Items_.begin());
    return place != Items_.end() && VariantsCompareEqual(place->Value, value);
}

void TcxLookupList::InsertItem(int index, const TVariant& value, const QString& displayText) {
    Items_.insert(Items_.begin() + index, {value, displayText});
}
