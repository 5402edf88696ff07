#include "cxGridRecordWay.h"

#include "cxGridCustomTableView.h"
#include "cxGridRecordDetails.h"

namespace {

// The master record, whose details the record's view shows
TcxCustomGridRecord MasterOf(const TcxCustomGridRecord& record) {
    const TcxCustomGridTableView& view = *record.GridView();
    auto* master = qobject_cast<TcxCustomGridTableView*>(view.OwningMasterView());
    const int row = master ? view.MasterRowIndex() : -1;
    return row < 0 ? TcxCustomGridRecord() : TcxCustomGridRecord(master, row);
}

TcxCustomGridRecord Beside(const TcxCustomGridRecord& record, int step) {
    const int row = record.RowIndex() + step;
    return row < TcxCustomGridRecord::NewItemRow ? TcxCustomGridRecord()
                                                 : TcxCustomGridRecord(record.GridView(), row);
}

} // namespace

TcxCustomGridRecord RecordAfter(const TcxCustomGridRecord& record) {
    if (const TcxCustomGridRecord detail = record.Details().FirstRecord())
        return detail;
    for (TcxCustomGridRecord last = record; last; last = MasterOf(last))
        if (const TcxCustomGridRecord next = Beside(last, 1))
            return next;
    return {};
}

TcxCustomGridRecord RecordBefore(const TcxCustomGridRecord& record) {
    if (!record)
        return {};
    const TcxCustomGridRecord prior = Beside(record, -1);
    return prior ? LastOf(prior) : MasterOf(record);
}

TcxCustomGridRecord LastOf(const TcxCustomGridRecord& record) {
    const TcxCustomGridRecord detail = record.Details().LastRecord();
    return detail ? detail : record;
}

TcxGridRecordMark::TcxGridRecordMark(const TcxCustomGridRecord& record)
    : View_(record ? record.GridView() : nullptr), IsNewItemRow_(record.BelongsToNewItemRow()) {
    if (record)
        Row_ = TcxRecordMark(*View_->DataController(), record.RowIndex());
}

TcxGridRecordMark::TcxGridRecordMark(TcxCustomGridTableView& view, qint64 unloadedId)
    : View_(&view), Unloaded_(unloadedId) {}

// Wherever the new record is pressed, the press is for the row in which it is entered.
TcxGridRecordMark TcxGridRecordMark::OfPressed(const TcxCustomGridRecord& record) {
    TcxCustomGridTableView* view = record ? record.GridView() : nullptr;
    const bool isNew = view && IsNewRowAmongOthers(*view->DataController(), record.DataRecordIndex());
    return TcxGridRecordMark(isNew ? TcxCustomGridRecord(view, TcxCustomGridRecord::NewItemRow) : record);
}

TcxCustomGridTableView* TcxGridRecordMark::View() const {
    return View_;
}

TcxCustomGridRecord TcxGridRecordMark::Find() const {
    if (!View_)
        return {};
    if (IsNewItemRow_)
        return {View_, TcxCustomGridRecord::NewItemRow};
    TcxCustomDataController& data = *View_->DataController();
    const int row = Unloaded_ ? data.Provider().RecordWithId(*Unloaded_, -1) : Row_.FindRow(data);
    return row == -1 ? TcxCustomGridRecord() : TcxCustomGridRecord(View_, row);
}
