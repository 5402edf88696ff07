#include "RecordIds.h"

#include <algorithm>

// A row that came later gets a new id if its number is the id of another record.
qint64 TRecordIds::Find(qint64 rowId) {
    if (Rows_.contains(rowId) && !Ids_.contains(rowId))
        SetNew(rowId);
    const auto id = Ids_.find(rowId);
    return id == Ids_.end() ? rowId : id->second;
}

std::vector<qint64> TRecordIds::OfRows(std::span<const qint64> rowIds) {
    std::vector<qint64> ids(rowIds.begin(), rowIds.end());
    if (!Ids_.empty())
        std::ranges::transform(ids, ids.begin(), [this](qint64 rowId) { return Find(rowId); });
    return ids;
}

std::optional<qint64> TRecordIds::RowWith(qint64 id) const {
    if (const auto row = Rows_.find(id); row != Rows_.end())
        return row->second;
    return Ids_.contains(id) ? std::nullopt : std::optional(id);
}

void TRecordIds::Set(qint64 rowId, qint64 id) {
    if (rowId == id)
        return;
    Ids_[rowId] = id;
    Rows_[id] = rowId;
}

void TRecordIds::SetNew(qint64 rowId) {
    static qint64 last = std::numeric_limits<qint64>::min() / 2; // far from all that tables have
    Set(rowId, ++last);
}
