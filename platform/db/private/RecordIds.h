#pragma once

#include <QtGlobal>

#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

// The ids by which a table's records are known. Each is SQLite's id of the record's row, until the table is
// emptied and filled anew: the records keep their ids then, while their rows get others.
class TRecordIds {
public:
    qint64 OfRow(qint64 rowId) const;
    std::vector<qint64> OfRows(std::span<const qint64> rowIds) const;
    std::optional<qint64> RowWith(qint64 id) const;
    void Set(qint64 rowId, qint64 id); // another row that had the id gets a new one
    void SetNew(qint64 rowId);

private:
    void Assign(qint64 rowId, qint64 id);

    std::unordered_map<qint64, qint64> Ids_, Rows_; // only of rows whose record has got another id
};
