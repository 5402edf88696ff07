#pragma once

#include "cxGridRecord.h"
#include "cxRecordMark.h"

// The way on which keys lead through all records that are seen: details lie between their master and the
// record after it, the row for a new record before all others of its view. None: the way ends.
TcxCustomGridRecord RecordAfter(const TcxCustomGridRecord& record);
TcxCustomGridRecord RecordBefore(const TcxCustomGridRecord& record);
TcxCustomGridRecord LastOf(const TcxCustomGridRecord& record); // of its details, else itself

// Finds a record of any view of the grid again, wherever saving has moved it; also the row for a new record.
class TcxGridRecordMark {
public:
    TcxGridRecordMark() = default;
    explicit TcxGridRecordMark(const TcxCustomGridRecord& record);
    TcxGridRecordMark(TcxCustomGridTableView& view, qint64 unloadedId);
    static TcxGridRecordMark OfPressed(const TcxCustomGridRecord& record);

    TcxCustomGridTableView* View() const;
    TcxCustomGridRecord Find() const; // none: it has gone

private:
    QPointer<TcxCustomGridTableView> View_;
    bool IsNewItemRow_ = false;
    TcxRecordMark Row_;
    std::optional<qint64> Unloaded_; // its id
};
