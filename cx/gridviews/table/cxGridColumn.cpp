#include "cxGridColumn.h"

#include "cxGridTableView.h"

Owned<TcxCustomGridTableItemStyles> TcxGridColumn::MakeStyles() {
    return NewOwned<TcxGridColumnStyles>(this);
}
