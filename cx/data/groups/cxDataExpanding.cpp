#include "cxDataExpanding.h"

#include "cxDataControllerInfo.h"

void TcxDataExpandingInfos::Save(int states) {
    States_ = states;
}

void TcxDataExpandingInfos::Restore() {
    Info_.RemapSelectionByRecord();
}

void TcxDataExpandingInfos::Clear() {
    States_ = 0;
}

void TcxDataExpandingInfos::FieldChanged(const TcxCustomDataField*) {}
