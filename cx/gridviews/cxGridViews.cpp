#include "cxGridViews.h"

#include "cxGridBandedTableView.h"
#include "cxGridCardView.h"

void InitGridViews() {
    RegisterClasses<TcxGridTableView, TcxGridColumn, TcxGridTableViewStyleSheet>();
    RegisterClasses<TcxGridBandedTableView, TcxGridBandedColumn, TcxGridBandedTableViewStyleSheet>();
    RegisterClasses<TcxGridCardView, TcxGridCardViewRow, TcxGridCardViewStyleSheet>();
}
