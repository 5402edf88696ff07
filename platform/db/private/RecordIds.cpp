#include "RecordIds.h"

#include <algorithm>

qint64 TRecordIds::OfRow(qint64 rowId) const {
    const auto id = Ids_.find(rowId);
    return id == Ids_.end() ? rowId : id->second;
}

std::vector<qint64> TRecordIds::OfRows(std::span<const qint64> rowIds) const {
    std::vector<qint64> ids(rowIds.begin(), rowIds.end());
    if (!Ids_.empty())
        std::ranges::transform(ids, ids.begin(), [this](qint64 rowId) { return OfRow(rowId); });
    return ids;
}

std::optional<qint64> TRecordIds::RowWith(qint64 id) const {
    if (const auto row = Rows_.find(id); row != Rows_.end())
        return row->second;
    return Ids_.contains(id) ? std::nullopt : std::optional(id);
}

void TRecordIds::Assign(qint64 rowId, qint64 id) {
    Rows_.erase(OfRow(rowId));
    Ids_[rowId] = id;
    Rows_[id] = rowId;
}

void TRecordIds::Set(qint64 rowId, qint64 id) {
    const std::optional<qint64> other = RowWith(id);
    if (other == rowId)
        return;
    if (other)
        SetNew(*other);
    Assign(rowId, id);
}

void TRecordIds::SetNew(qint64 rowId) {
    static qint64 last = std::numeric_limits<qint64>::min() / 2; // far from all that tables have
    Assign(rowId, ++last);
}
