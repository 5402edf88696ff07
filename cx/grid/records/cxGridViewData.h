#pragma once

#include "cxGridRecord.h"

// The records of a view, by row.
class TcxCustomGridTableViewData {
public:
    explicit TcxCustomGridTableViewData(TcxCustomGridTableView& view) : View_(view) {}

    int RecordTotal() const;
    TcxCustomGridRecord RecordAt(int rowIndex) const { return {&View_, rowIndex}; }
    TcxCustomGridRecord NewItemRecord() const { return {&View_, TcxCustomGridRecord::NewItemRow}; } // if any
    TcxCustomGridRecord LastRecord() const; // the row for a new one if there is no other
    TcxCustomGridRecord EditedRecord() const;
    TcxCustomGridRecord RecordForDataRecord(int recordIndex) const; // none: it is hidden

    // Groups and details. Afterwards the view may have gone.
    void FoldUpAll(bool recurse = false);
    int UnfoldAll(bool recurse = false); // answers how many rows there are now

private:
    TcxCustomGridTableView& View_;
};
