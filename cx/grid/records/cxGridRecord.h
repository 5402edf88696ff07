#pragma once

#include "cxDataTypes.h"

#include "Variant.h"

#include <QPointer>

class TcxCustomGridTableItem;
class TcxCustomGridTableView;
class TcxGridRecordDetails;

// One row of a view: a record, the row of a group, or the row in which a new record is entered. It holds only
// the number of the row, and asks the view's data each time: one that is kept shows what its row has become.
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
    bool HasValidDataRecord() const;

    // What it is
    bool IsGroupingRow() const;
    bool HasDataCells() const { return *this && !IsGroupingRow(); }
    bool BelongsToNewItemRow() const { return RowIndex_ == NewItemRow; }
    bool IsMasterRow() const; // it may have details
    bool IsFocusedRecord() const;
    bool IsEditedRecord() const;

    // Among the others
    bool IsFirstRow() const { return RowIndex_ == 0; }
    bool IsLastRow() const;
    bool IsLastInGroup(int levelsUp = 0) const;
    TcxCustomGridRecord OwningRecord() const; // its group's, or the master that it is a detail of

    // Selection; how it is shown
    bool IsSelected() const;
    void PutSelection(bool selected);
    bool ShowsFocused() const;
    bool ShowsSelected() const;

    // A group shows its rows, a master its details. Afterwards the view may have gone.
    bool CanUnfold() const;
    bool IsUnfolded() const;
    void Unfold(bool recurse = false);
    void FoldUp(bool recurse = false);
    bool ExpandsOnDoubleClick() const;
    TcxGridRecordDetails Details() const;

    // Value and text of an item; in the row of a group, of the item that it is grouped by
    TVariant ValueFor(int itemIndex) const;
    QString DisplayTextFor(int itemIndex) const;
    QString GroupText() const; // with the caption and the sums

private:
    static constexpr int None = -2;

    int ItemIndexFor(int itemIndex) const;

    QPointer<TcxCustomGridTableView> View_;
    int RowIndex_ = None;
};
