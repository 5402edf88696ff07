#include "cxGridRecord.h"

#include "cxGridCustomTableView.h"
#include "cxGridData.h"

TcxCustomGridRecord::TcxCustomGridRecord(TcxCustomGridTableView* view, int rowIndex)
    : View_(view), RowIndex_(rowIndex) {}

TcxCustomGridRecord::operator bool() const {
    if (!View_ || RowIndex_ == None)
        return false;
    return BelongsToNewItemRow() ? View_->DataController()->NewRowEnabled()
                                 : RowIndex_ < View_->DataController()->RowTotal();
}

bool TcxCustomGridRecord::operator==(const TcxCustomGridRecord& other) const {
    return View_ == other.View_ && RowIndex_ == other.RowIndex_;
}

TcxCustomGridTableView* TcxCustomGridRecord::GridView() const {
    return View_;
}

TcxRowInfo TcxCustomGridRecord::RowInfo() const {
    if (BelongsToNewItemRow())
        return {.RecordIndex = View_->DataController()->NewRowRecordIndex()};
    return View_->DataController()->FillRowInfo(RowIndex_);
}

bool TcxCustomGridRecord::IsGroupingRow() const {
    return *this && !BelongsToNewItemRow() && RowLevel() < View_->DataController()->Groups().LevelCount();
}

bool TcxCustomGridRecord::IsFocusedRecord() const {
    return *this && View_->Controller().FocusedRecord() == *this;
}
