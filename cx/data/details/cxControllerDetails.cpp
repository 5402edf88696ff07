#include "cxCustomDataController.h"

// The controller as a master whose records show details, and as such a detail.

TcxCustomDataRelationList& TcxCustomDataController::RelationList() {
    if (!Relations_)
        Relations_ = std::make_unique<TcxCustomDataRelationList>(*this);
    return *Relations_;
}

void TcxCustomDataController::ResetDetailHasChildren() {}

TcxCustomDataController::TDetailRole TcxCustomDataController::DetailRole() const {
    return TDetailRole::None;
}

TcxCustomDataController* TcxCustomDataController::OwningMaster() const {
    return nullptr;
}

TcxCustomDataController* TcxCustomDataController::DetailLevelController() {
    return this;
}

void TcxCustomDataController::LinkToRelation(TcxCustomDataRelation*, int) {}

void TcxCustomDataController::StructureChanged(TcxCustomDataRelation*) {}

void TcxCustomDataController::ShiftDetailsAfterInsert(int) {}

void TcxCustomDataController::ShiftDetailsAfterDelete(int) {}

bool TcxCustomDataController::AllowDetailExpanding(int, bool) {
    return false;
}

std::unique_ptr<TcxDetailLinkObject> TcxCustomDataController::MakeDetailObject(TcxCustomDataRelation&, int) {
    return nullptr;
}

TcxCustomDataController* TcxCustomDataController::ControllerOfDetailObject(TcxDetailLinkObject*) const {
    return nullptr;
}
