#include "cxGridViews.h"

#include "cxGridTableView.h"

void InitGridViews() {
    RegisterClasses<TcxGridTableView, TcxGridColumn, TcxGridTableViewStyleSheet>();
}
