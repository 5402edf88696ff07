#pragma once

#include "cxDataTypes.h"

#include "Variant.h"

#include <QPointer>

class TcxCustomGridTableItem;
class TcxCustomGridTableView;

// One row of a view: a record, the row of a group, or the row in which a new record is entered. It is a small
// value that asks the view's data when it is asked, so one that is kept shows what its row has become.
class TcxCustomGridRecord {
public:
    static constexpr int NewItemRow = -1;

    TcxCustomGridRecord() = default; // none
    TcxCustomGridRecord(TcxCustomGridTableView* view, int rowIndex);

    explicit operator bool() const; // whether there is such a row
    bool operator==(const TcxCustomGridRecord& other) const;

    TcxCustomGridTableView* GridView() const;
    int RowIndex() const { return RowIndex_; }
    TcxRowInfo RowInfo() const;
    int RowLevel() const { return RowInfo().Level; }
    int DataRecordIndex() const { return RowInfo().RecordIndex; } // of a group its first record

    // What it is
    bool IsGroupingRow() const;
    bool HasDataCells() const { return *this && !IsGroupingRow(); }
    bool BelongsToNewItemRow() const { return RowIndex_ == NewItemRow; }
    bool IsFocusedRecord() const;

private:
    static constexpr int None = -2;

    QPointer<TcxCustomGridTableView> View_;
    int RowIndex_ = None;
};
