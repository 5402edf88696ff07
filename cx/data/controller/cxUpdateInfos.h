#pragma once

#include "cxDataTypes.h"

#include "ListItems.h"

#include <vector>

// What a data controller tells its view. Views tell these apart by their class.
struct TcxUpdateControlInfo {
    virtual ~TcxUpdateControlInfo() = default;
};

struct TcxDataChangedInfo : TcxUpdateControlInfo {
    TcxDataChangedInfo(TcxDataChangeKind kind, int itemIndex, int recordIndex)
        : Kind(kind), ItemIndex(itemIndex), RecordIndex(recordIndex) {}

    TcxDataChangeKind Kind;
    int ItemIndex;   // -1: more than one
    int RecordIndex; // -1: more than one
};

struct TcxLayoutChangedInfo : TcxUpdateControlInfo {};

struct TcxUpdateRecordInfo : TcxUpdateControlInfo {
    explicit TcxUpdateRecordInfo(int recordIndex) : RecordIndex(recordIndex) {}

    int RecordIndex;
};

struct TcxFocusedRowChangedInfo : TcxUpdateControlInfo {
    TcxFocusedRowChangedInfo(int prevFocusedRowIndex, int focusedRowIndex)
        : PrevFocusedRowIndex(prevFocusedRowIndex), FocusedRowIndex(focusedRowIndex) {}

    int PrevFocusedRowIndex, FocusedRowIndex;
};

struct TcxFocusedRecordChangedInfo : TcxUpdateControlInfo {
    TcxFocusedRecordChangedInfo(int prevFocusedRecordIndex, int focusedRecordIndex, int prevFocusedRowIndex,
                                int focusedRowIndex, bool touched)
        : PrevFocusedRecordIndex(prevFocusedRecordIndex), FocusedRecordIndex(focusedRecordIndex),
          PrevFocusedRowIndex(prevFocusedRowIndex), FocusedRowIndex(focusedRowIndex), Touched(touched) {}

    int PrevFocusedRecordIndex, FocusedRecordIndex, PrevFocusedRowIndex, FocusedRowIndex;
    bool Touched; // the record may be another one under the same number
};

// Exactly these rows changed, or the selection as a whole when there are none.
class TcxSelectionChangedInfo : public TcxUpdateControlInfo {
public:
    TcxSelectionChangedInfo() = default;
    TcxSelectionChangedInfo(int prevRowIndex, int rowIndex) {
        if (prevRowIndex != -1)
            RowIndexes_.push_back(prevRowIndex);
        if (rowIndex != -1 && rowIndex != prevRowIndex)
            RowIndexes_.push_back(rowIndex);
    }

    int RowIndexCount() const { return int(RowIndexes_.size()); }
    int RowIndexAt(int index) const { return ListItem(RowIndexes_, index); }

private:
    std::vector<int> RowIndexes_;
};

struct TcxSearchChangedInfo : TcxUpdateControlInfo {};

struct TcxBookmarkChangedInfo : TcxUpdateControlInfo {};
