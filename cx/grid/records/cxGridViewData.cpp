#include "cxGridViewData.h"

#include "Guards.h"
#include "cxGridCustomTableView.h"

int TcxCustomGridTableViewData::RecordTotal() const {
    return View_.DataController()->RowTotal();
}

TcxCustomGridRecord TcxCustomGridTableViewData::EditedRecord() const {
    const TcxCustomDataController* data = View_.DataController();
    return data->Editing().InEditState() ? RecordForDataRecord(data->Editing().EditingRecordIndex())
                                         : TcxCustomGridRecord();
}

TcxCustomGridRecord TcxCustomGridTableViewData::RecordForDataRecord(int recordIndex) const {
    const TcxCustomDataController* data = View_.DataController();
    if (data->Editing().NewRowEnabled() && recordIndex == data->Editing().NewRowRecordIndex())
        return NewItemRecord();
    const int row = data->RowOfRecord(recordIndex, /*makeVisible*/ false);
    return row < 0 ? TcxCustomGridRecord() : RecordAt(row);
}

void TcxCustomGridTableViewData::FoldUpAll(bool recurse) {
    const DestroyGuard guard(&View_);
    for (int row = RecordTotal() - 1; row >= 0; --row) {
        RecordAt(row).FoldUp(recurse);
        if (guard.Fired())
            return;
    }
}

int TcxCustomGridTableViewData::UnfoldAll(bool recurse) {
    const DestroyGuard guard(&View_);
    for (int row = 0; row < RecordTotal(); ++row) { // among them those that appear
        RecordAt(row).Unfold(recurse);
        if (guard.Fired())
            return 0;
    }
    return RecordTotal();
}
