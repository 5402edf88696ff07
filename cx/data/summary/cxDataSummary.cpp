#include "cxDataSummary.h"

void TcxDataSummary::Create(TcxCustomDataController* controller) {
    TPersistent::Create();
    Controller_ = controller;
}

void TcxDataSummary::SetOptions(TcxSummaryOptions options) {
    Options_ = options;
}

void TcxDataSummary::Recalculate() {}

void TcxDataSummary::OwnerLoaded() {}

void TcxDataSummary::RemoveFieldReferences(const TcxCustomDataField*) {}
