#pragma once

#include "cxEditViewInfo.h"
#include "cxGridHitTest.h"

// One cell as it is about to be painted, for the handlers that draw: made for the call.
struct TcxCustomGridCellViewInfo {
    TcxCustomGridRecord Record;
    TcxCustomGridTableItem* Item = nullptr;
    TRect Bounds;
    QString Text;
    TcxViewParams Params;
    TcxCustomEditViewInfo* EditViewInfo = nullptr; // of data cells
};
