#include "cxGridDataAnswers.h"

template class TcxGridDataOf<TcxDataController>;

Owned<TcxGridItemDataBinding> TcxGridDataController::MakeItemDataBinding(TcxCustomGridTableItem* item) {
    return NewOwned<TcxGridItemDataBinding>(item);
}
