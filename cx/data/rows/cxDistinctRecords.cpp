#include "cxDistinctRecords.h"

#include "KeySort.h"
#include "cxDataStorage.h"

std::vector<int> DistinctRecords(const TcxDataStorage& storage, const TcxValueDef& def) {
    std::vector<int> result;
    std::vector<TcxKeyedRecord> items;
    bool keysDecide = true;
    for (int record = 0; record < storage.RecordCount(); ++record)
        if (const void* data = storage.DataOf(record, &def)) {
            items.push_back({0, record});
            keysDecide &= def.ValueType()->SortKey(data, items.back().Key);
        } else if (result.empty()) {
            result.push_back(record);
        }
    SortByKeys(items);
    const auto add = [&](std::span<TcxKeyedRecord> sameKey) {
        if (!keysDecide)
            MergeSort(sameKey, [&](const TcxKeyedRecord& a, const TcxKeyedRecord& b) {
                return storage.CompareRecords(a.Record, b.Record, &def) < 0;
            });
        result.push_back(sameKey.front().Record);
        for (size_t i = 1; i < sameKey.size() && !keysDecide; ++i)
            if (storage.CompareRecords(sameKey[i].Record, result.back(), &def) != 0)
                result.push_back(sameKey[i].Record);
    };
    ForEachKey(std::span(items), add);
    return result;
}
