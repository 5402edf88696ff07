#include "cxCustomDataController.h"

// The controller as the detail of another one, and what a view answers that shows details.

TcxCustomDataController::TDetailRole TcxCustomDataController::DetailRole() const {
    if (OwningRelation_)
        return MasterRecord_ == -1 ? TDetailRole::Level : TDetailRole::Clone;
    return IsDetailLevel_ ? TDetailRole::Level : TDetailRole::None;
}

TcxCustomDataController* TcxCustomDataController::OwningMaster() const {
    return OwningRelation_ ? &OwningRelation_->OwnerController() : nullptr;
}

TcxCustomDataController* TcxCustomDataController::RootController() {
    TcxCustomDataController* result = this;
    while (TcxCustomDataController* master = result->OwningMaster())
        result = master;
    return result;
}

// The pattern that this one was made from.
TcxCustomDataController* TcxCustomDataController::DetailLevelController() {
    TcxCustomDataController* level =
        OwningRelation_ ? RootController()->Details().FindDetailLevel(OwningRelation_->Item()) : nullptr;
    return level ? level : this;
}

void TcxCustomDataController::LinkToRelation(TcxCustomDataRelation* relation, int masterRecord) {
    if (!relation && !OwningRelation_)
        return;
    const DestroyGuard gone(this); // the details of the masters go, which may run handlers
    TcxDataUpdate update(*this);
    TcxCustomDataRelation* old = OwningRelation_;
    LoseMaster();
    OwningRelation_ = relation;
    MasterRecord_ = masterRecord;
    if (relation)
        relation->Linked_.insert(this);
    if (old && old->DetailController() == this) {
        old->SetDetailController(nullptr);
        old->NotifyChanged();
    } else if (old) {
        Provider_->SetExternalSource(nullptr);
    }
    if (gone.Fired())
        return;
    const bool isLinked = relation && OwningRelation_ == relation; // else a handler has freed it
    if (isLinked && masterRecord == -1) {
        relation->SetDetailController(this);
        relation->NotifyChanged();
    } else if (isLinked) {
        Provider_->SetExternalSource(DetailLevelController()->Provider().ExternalSource());
    }
    if (gone.Fired())
        return;
    ProviderLayoutChanged(0);
    update.Close();
}

void TcxCustomDataController::AssignRelation(TcxCustomDataRelation* relation, bool detailLevel) {
    const DestroyGuard gone(this);
    TcxDataUpdate update(*this);
    LinkToRelation(relation, -1);
    if (gone.Fired())
        return;
    SetIsDetailLevel(detailLevel);
    update.Close();
}

// A pattern has many masters where these are details themselves.
void TcxCustomDataController::ForgetWhoHasDetails() {
    const auto forget = [](TcxCustomDataController& master) { master.Details().ResetDetailHasChildren(); };
    TcxCustomDataController* master = OwningMaster();
    if (master && master->IsDetail() && IsDetailLevelController())
        TcxDataControllerDetails::VisitDetailPath(*master->OwningRelation(), forget);
    else if (master)
        forget(*master);
}

void TcxCustomDataController::LoseMaster() {
    if (TcxCustomDataRelation* old = std::exchange(OwningRelation_, nullptr))
        old->Linked_.erase(this);
    MasterRecord_ = -1;
}

void TcxCustomDataController::SetIsDetailLevel(bool value) {
    const bool wasLevel = IsDetailLevelController();
    IsDetailLevel_ = value;
    if (IsDetailLevelController() != wasLevel && !OwnerDestroying())
        RebuildStructure();
}

// What its view answers

bool TcxCustomDataController::AllowDetailExpanding(int record, bool expand) {
    bool allow = true;
    (expand ? OnDetailExpanding : OnDetailCollapsing)(this, record, allow);
    return allow;
}

std::unique_ptr<TcxDetailLinkObject> TcxCustomDataController::MakeDetailObject(TcxCustomDataRelation&, int) {
    return nullptr;
}

TcxCustomDataController* TcxCustomDataController::ControllerOfDetailObject(TcxDetailLinkObject*) const {
    return nullptr;
}

void TcxCustomDataController::StructureChanged(TcxCustomDataRelation*) {
    if (IsDestroying())
        return;
    if (!IsDetailLevelController())
        FlagChanges(vcData);
    else if (OwningRelation_)
        RootController()->Details().ClearDetailsOf(OwningRelation_->Item());
}
