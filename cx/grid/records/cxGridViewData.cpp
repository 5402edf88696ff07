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

TcxCustomGridRecord TcxCustomGridTableViewData::LastRecord() const {
    const int total = RecordTotal();
    return total > 0 ? RecordAt(total - 1) : NewItemRecord();
}

// Masters go one by one, since each has handlers; all groups change at once.

void TcxCustomGridTableViewData::FoldUpAll(bool recurse) {
    const DestroyGuard guard(&View_);
    for (int row = RecordTotal() - 1; View_.RecordsShowDetails() && row >= 0; --row) {
        if (TcxCustomGridRecord record = RecordAt(row); record.IsMasterRow())
            record.FoldUp(recurse);
        if (guard.Fired())
            return;
    }
    View_.DataController()->Groups().ExpandAll(false, recurse);
}

int TcxCustomGridTableViewData::UnfoldAll(bool recurse) {
    const DestroyGuard guard(&View_);
    View_.DataController()->Groups().ExpandAll(true);
    for (int row = 0; !guard.Fired() && View_.RecordsShowDetails() && row < RecordTotal(); ++row)
        if (TcxCustomGridRecord record = RecordAt(row); record.IsMasterRow())
            record.Unfold(recurse);
    return guard.Fired() ? 0 : RecordTotal();
}
