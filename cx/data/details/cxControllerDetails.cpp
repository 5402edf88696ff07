#include "cxCustomDataController.h"

// The controller as a master whose records show details, and as such a detail.

// ---- The master

TcxCustomDataRelationList& TcxCustomDataController::RelationList() {
    if (!Relations_)
        Relations_ = std::make_unique<TcxCustomDataRelationList>(*this);
    return *Relations_;
}

int TcxCustomDataController::ShownDetailRelation(int record) {
    const TcxDetailObject* details = RelationList().DetailObjectOfRecord(record);
    return details ? details->ActiveRelation : -1;
}

void TcxCustomDataController::SelectDetailRelation(int record, int relation) {
    if (ShownDetailRelation(record) == relation)
        return;
    const DestroyGuard gone(this);
    EnsureBrowseMode();
    if (gone.Fired() || record >= StoredRecordCount())
        return;
    if (TcxDetailObject* details = RelationList().DetailObjectOfRecord(record)) {
        details->ActiveRelation = relation;
        FlagChanges(vcDetails);
    }
}

bool TcxCustomDataController::IsDetailExpanded(int record) {
    const TcxDetailObject* details = RelationList().KnownDetailObject(record);
    return details && details->Expanded && RelationList().DetailObjectOfRecord(record);
}

bool TcxCustomDataController::ExpandDetails(int record, bool expand) {
    if (record < 0 || record >= StoredRecordCount() || expand == IsDetailExpanded(record))
        return false;
    const DestroyGuard gone(this);
    EnsureBrowseMode();
    // The record may go while others are asked.
    const auto detailsNow = [&] {
        return gone.Fired() || record >= StoredRecordCount() ? nullptr
                                                             : RelationList().DetailObjectOfRecord(record);
    };
    TcxDetailObject* details = detailsNow();
    if (!details || !AllowDetailExpanding(record, expand) || details != detailsNow() ||
        details->Expanded == expand)
        return false;
    details->Expanded = expand;
    FlagChanges(vcDetails);
    if (!gone.Fired())
        (expand ? OnDetailExpanded : OnDetailCollapsed)(this, record);
    return true;
}

bool TcxCustomDataController::AllowDetailExpanding(int record, bool expand) {
    bool allow = true;
    (expand ? OnDetailExpanding : OnDetailCollapsing)(this, record, allow);
    return allow;
}

void TcxCustomDataController::CollapseEveryDetail() {
    const DestroyGuard gone(this);
    EnsureBrowseMode();
    if (gone.Fired())
        return;
    TcxDataUpdate update(*this);
    RelationList().ForEachDetailObject([this](TcxDetailObject& details) {
        details.Expanded = false;
        FlagChanges(vcDetails);
        details.ClearInfo(-1);
    });
    update.Close();
}

void TcxCustomDataController::ClearDetailLinkObject(int record, int relation) {
    const DestroyGuard gone(this);
    if (RelationList().ClearDetailInfo(record, relation) && !gone.Fired())
        FlagChanges(vcDetails);
}

void TcxCustomDataController::ClearAllDetailLinks() {
    TcxDataUpdate update(*this);
    RelationList().ForEachDetailObject([this](TcxDetailObject& details) {
        FlagChanges(vcDetails);
        details.ClearInfo(-1);
    });
    update.Close();
}

std::unique_ptr<TcxDetailLinkObject> TcxCustomDataController::MakeDetailObject(TcxCustomDataRelation&, int) {
    return nullptr;
}

TcxCustomDataController* TcxCustomDataController::ControllerOfDetailObject(TcxDetailLinkObject*) const {
    return nullptr;
}

bool TcxCustomDataController::HasDetailObjectOf(int record, int relation) {
    return RelationList().HasLinkObject(record, relation);
}

// Making one may read the master's records anew: the view is asked once more then.
TcxDetailLinkObject* TcxCustomDataController::DetailObjectOf(int record, int relation) {
    constexpr int Attempts = 2;
    const DestroyGuard gone(this);
    ValidateRecordIndex(record);
    for (int i = 0; i < Attempts && !gone.Fired() && record < StoredRecordCount(); ++i) {
        const TcxDetailObject* details = RelationList().DetailObjectOfRecord(record);
        if (!details || relation < 0 || relation >= int(details->Infos.size()))
            return nullptr;
        if (details->HasLinkObject(relation))
            return details->Infos[relation].LinkObject.get();
        if (MakingDetailObject_)
            return nullptr;
        if (TcxDetailLinkObject* object = AddDetailObject(record, relation))
            return object;
    }
    return nullptr;
}

// Null when the record it was made for has gone meanwhile.
TcxDetailLinkObject* TcxCustomDataController::AddDetailObject(int record, int relation) {
    struct TMaking {
        explicit TMaking(TcxCustomDataController& controller)
            : Controller(controller), Gone(&controller),
              Before(std::exchange(controller.MakingDetailObject_, true)) {}
        ~TMaking() {
            if (!Gone.Fired())
                Controller.MakingDetailObject_ = Before;
        }

        TcxCustomDataController& Controller;
        DestroyGuard Gone;
        bool Before;
    };
    const DestroyGuard gone(this);
    const TcxDetailObject* details = RelationList().DetailObjectOfRecord(record);
    std::unique_ptr<TcxDetailLinkObject> object;
    {
        const TMaking making(*this), makingLevel(*DetailLevelController());
        object = MakeDetailObject(*RelationList().RelationAt(relation), record);
    }
    if (gone.Fired() || !object || record >= StoredRecordCount())
        return nullptr;
    TcxDetailObject* detailsNow = RelationList().DetailObjectOfRecord(record);
    if (!detailsNow || detailsNow != details || relation >= int(detailsNow->Infos.size()) ||
        detailsNow->HasLinkObject(relation))
        return nullptr;
    detailsNow->Infos[relation].LinkObject = std::move(object);
    return detailsNow->Infos[relation].LinkObject.get();
}

TcxCustomDataController* TcxCustomDataController::DetailController(int record, int relation) {
    return ControllerOfDetailObject(DetailObjectOf(record, relation));
}

bool TcxCustomDataController::DetailRecordsExist(int record, int relation) {
    if (HasDetailObjectOf(record, relation)) {
        const TcxCustomDataController* clone = DetailController(record, relation);
        return clone && clone->StoredRecordCount() > 0;
    }
    if (!HasExternalSource() && !Provider_->IsSourceOpen())
        return false;
    TcxDetailObject* details = RelationList().DetailObjectOfRecord(record);
    if (!details || relation < 0 || relation >= int(details->Infos.size()))
        return true;
    TcxDetailInfoObject& info = details->Infos[relation];
    if (info.HasChildren == TcxDetailInfoObject::Unknown)
        info.HasChildren = Provider_->SourceHasChildren(record, relation) ? TcxDetailInfoObject::Yes
                                                                          : TcxDetailInfoObject::No;
    return info.HasChildren == TcxDetailInfoObject::Yes;
}

void TcxCustomDataController::ResetDetailHasChildren() {
    bool known = false;
    RelationList().ForEachDetailObject([&known](TcxDetailObject& details) {
        for (TcxDetailInfoObject& info : details.Infos)
            known |=
                std::exchange(info.HasChildren, TcxDetailInfoObject::Unknown) != TcxDetailInfoObject::Unknown;
    });
    if (known)
        FlagChanges(vcLayout);
}

// ---- The clones

void TcxCustomDataController::ForEachClone(
    const std::function<void(TcxCustomDataController& clone, int relation)>& visit) {
    if (Relations_)
        Relations_->ForEachLinkObject([&](TcxDetailLinkObject& object, int relation) {
            if (TcxCustomDataController* clone = ControllerOfDetailObject(&object))
                visit(*clone, relation);
        });
}

void TcxCustomDataController::ShiftDetailsAfterInsert(int record) {
    ForEachClone([record](TcxCustomDataController& clone, int) {
        clone.MasterRecord_ += clone.MasterRecord_ >= record;
    });
}

void TcxCustomDataController::ShiftDetailsAfterDelete(int record) {
    ForEachClone([record](TcxCustomDataController& clone, int) {
        clone.MasterRecord_ -= clone.MasterRecord_ > record;
    });
}

void TcxCustomDataController::ForgetRelationClones(TcxCustomDataRelation& relation) {
    ForEachClone([index = relation.RelationIndex()](TcxCustomDataController& clone, int cloneRelation) {
        if (cloneRelation == index)
            clone.LinkToRelation(nullptr, -1);
    });
}

void TcxCustomDataController::PropagateToClones(const QObject* item) {
    if (RelationList().FindByItem(item))
        ClearAllDetailLinks();
    else
        ForEachClone([item](TcxCustomDataController& clone, int) { clone.PropagateToClones(item); });
}

void TcxCustomDataController::StructureChanged(TcxCustomDataRelation*) {
    if (IsDestroying())
        return;
    if (!IsDetailLevelController())
        FlagChanges(vcData);
    else if (OwningRelation_)
        RootController()->PropagateToClones(OwningRelation_->Item());
}

void TcxCustomDataController::VisitDetailPath(
    const TcxCustomDataRelation& relation, const std::function<void(TcxCustomDataController& clone)>& visit) {
    const TcxCustomDataRelation* outer = relation.OwnerController().OwningRelation();
    const auto step = [&](TcxCustomDataController& master) {
        master.ForEachClone([&](TcxCustomDataController& clone, int index) {
            if (index == relation.RelationIndex())
                visit(clone);
        });
    };
    if (outer)
        VisitDetailPath(*outer, step);
    else
        step(relation.OwnerController());
}

// ---- The detail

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
        OwningRelation_ ? RootController()->FindDetailLevel(OwningRelation_->Item()) : nullptr;
    return level ? level : this;
}

TcxCustomDataController* TcxCustomDataController::FindDetailLevel(const QObject* item) {
    for (int i = 0; Relations_ && i < Relations_->RelationCount(); ++i) {
        const TcxCustomDataRelation* relation = Relations_->RelationAt(i);
        TcxCustomDataController* level = relation->DetailController();
        if (level && relation->Item() != item)
            level = level->FindDetailLevel(item);
        if (level)
            return level;
    }
    return nullptr;
}

void TcxCustomDataController::LinkToRelation(TcxCustomDataRelation* relation, int masterRecord) {
    if (!relation && !OwningRelation_ && masterRecord == -1 && MasterRecord_ == -1)
        return;
    TcxDataUpdate update(*this);
    if (TcxCustomDataRelation* old = std::exchange(OwningRelation_, nullptr)) {
        if (old->DetailController() == this) {
            old->SetDetailController(nullptr);
            old->NotifyChanged();
        } else {
            Provider_->SetExternalSource(nullptr);
        }
    }
    OwningRelation_ = relation;
    MasterRecord_ = masterRecord;
    if (relation && masterRecord == -1) {
        relation->SetDetailController(this);
        relation->NotifyChanged();
    } else if (relation) {
        Provider_->SetExternalSource(DetailLevelController()->Provider().ExternalSource());
    }
    ProviderLayoutChanged(0);
    update.Close();
}

void TcxCustomDataController::AssignRelation(TcxCustomDataRelation* relation, bool detailLevel) {
    TcxDataUpdate update(*this);
    LinkToRelation(relation, -1);
    SetIsDetailLevel(detailLevel);
    update.Close();
}

void TcxCustomDataController::SetIsDetailLevel(bool value) {
    const bool wasLevel = IsDetailLevelController();
    IsDetailLevel_ = value;
    if (IsDetailLevelController() != wasLevel && !OwnerDestroying())
        RebuildStructure();
}
