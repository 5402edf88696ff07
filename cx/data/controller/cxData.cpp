#include "cxData.h"

void TcxDataController::Create(TComponent* owner) {
    TcxCustomDataController::Create(owner);
    ActiveStateChanged(true);
}
