#include "cxCustomDataController.h"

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

ClassOf<TCollectionItem> TcxCustomDataController::SummaryItemClass() const {
    return {};
}

ClassOf<TCollectionItem> TcxCustomDataController::SummaryGroupItemLinkClass() const {
    return {};
}
