#include "cxGridViews.h"

#include "cxGridBandedTableView.h"

void InitGridViews() {
    RegisterClasses<TcxGridTableView, TcxGridColumn, TcxGridTableViewStyleSheet>();
    RegisterClasses<TcxGridBandedTableView, TcxGridBandedColumn, TcxGridBandedTableViewStyleSheet>();
}
