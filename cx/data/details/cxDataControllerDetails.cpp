#include "cxCustomDataController.h"

#include "Guards.h"

TcxCustomDataRelationList& TcxDataControllerDetails::RelationList() {
    if (!Relations_)
        Relations_ = std::make_unique<TcxCustomDataRelationList>(Controller_);
    return *Relations_;
}

int TcxDataControllerDetails::ShownDetailRelation(int record) {
    const TcxDetailObject* details = RelationList().DetailObjectOfRecord(record);
    return details ? details->ActiveRelation : -1;
}

// Saves the edit, which may move the record or put another one in its place, and answers its new number.
int TcxDataControllerDetails::PlaceAfterSaving(int record) {
    const bool isNew = Controller_.Provider().InsertInProgress() && record == Controller_.RecordForEditing();
    const qint64 id = Controller_.Provider().RecordId(record);
    const DestroyGuard gone(&Controller_);
    Controller_.EnsureBrowseMode();
    if (gone.Fired())
        return -1;
    return isNew ? Controller_.CurrentRecordIndex() : Controller_.Provider().RecordWithId(id, record);
}

void TcxDataControllerDetails::SelectDetailRelation(int record, int relation) {
    if (record < 0 || record >= Controller_.StoredRecordCount() || ShownDetailRelation(record) == relation)
        return;
    record = PlaceAfterSaving(record);
    if (record == -1)
        return;
    if (TcxDetailObject* details = RelationList().DetailObjectOfRecord(record)) {
        details->ActiveRelation = relation;
        Controller_.FlagChanges(vcDetails);
    }
}

bool TcxDataControllerDetails::IsDetailExpanded(int record) {
    const TcxDetailObject* details = RelationList().KnownDetailObject(record);
    return details && details->Expanded && RelationList().DetailObjectOfRecord(record);
}

bool TcxDataControllerDetails::ExpandDetails(int record, bool expand) {
    if (record < 0 || record >= Controller_.StoredRecordCount() || expand == IsDetailExpanded(record))
        return false;
    const DestroyGuard gone(&Controller_);
    record = PlaceAfterSaving(record);
    // The record may go while handlers run.
    const auto detailsNow = [&] {
        return gone.Fired() || record < 0 || record >= Controller_.StoredRecordCount()
                   ? nullptr
                   : RelationList().DetailObjectOfRecord(record);
    };
    TcxDetailObject* details = detailsNow();
    if (!details || !Controller_.AllowDetailExpanding(record, expand) || details != detailsNow() ||
        details->Expanded == expand)
        return false;
    details->Expanded = expand;
    Controller_.FlagChanges(vcDetails);
    if (!gone.Fired())
        (expand ? Controller_.OnDetailExpanded : Controller_.OnDetailCollapsed)(&Controller_, record);
    return true;
}

void TcxDataControllerDetails::CollapseEveryDetail() {
    const DestroyGuard gone(&Controller_);
    Controller_.EnsureBrowseMode();
    if (gone.Fired())
        return;
    TcxDataUpdate update(Controller_);
    RelationList().ForEachDetailObject([this](TcxDetailObject& details) {
        details.Expanded = false;
        Controller_.FlagChanges(vcDetails);
        details.ClearInfo(-1);
    });
    update.Close();
}

void TcxDataControllerDetails::ClearDetailLinkObject(int record, int relation) {
    const DestroyGuard gone(&Controller_);
    if (RelationList().ClearDetailInfo(record, relation) && !gone.Fired())
        Controller_.FlagChanges(vcDetails);
}

void TcxDataControllerDetails::ClearAllDetailLinks() {
    TcxDataUpdate update(Controller_);
    RelationList().ForEachDetailObject([this](TcxDetailObject& details) {
        Controller_.FlagChanges(vcDetails);
        details.ClearInfo(-1);
    });
    update.Close();
}

bool TcxDataControllerDetails::HasDetailObjectOf(int record, int relation) {
    return RelationList().HasLinkObject(record, relation);
}

// Making one may read the master's records anew: the view is asked once more then.
TcxDetailLinkObject* TcxDataControllerDetails::DetailObjectOf(int record, int relation) {
    constexpr int Attempts = 2;
    const DestroyGuard gone(&Controller_);
    Controller_.ValidateRecordIndex(record);
    for (int i = 0; i < Attempts && !gone.Fired() && record < Controller_.StoredRecordCount(); ++i) {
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
TcxDetailLinkObject* TcxDataControllerDetails::AddDetailObject(int record, int relation) {
    const DestroyGuard gone(&Controller_);
    const TcxDetailObject* details = RelationList().DetailObjectOfRecord(record);
    std::unique_ptr<TcxDetailLinkObject> object;
    {
        TcxCustomDataController* level = Controller_.DetailLevelController();
        const TcxHeldValue<bool> making(&Controller_, MakingDetailObject_, true),
            makingLevel(level, level->Details().MakingDetailObject_, true);
        object = Controller_.MakeDetailObject(*RelationList().RelationAt(relation), record);
    }
    if (gone.Fired() || !object || record >= Controller_.StoredRecordCount())
        return nullptr;
    TcxDetailObject* detailsNow = RelationList().DetailObjectOfRecord(record);
    if (!detailsNow || detailsNow != details || relation >= int(detailsNow->Infos.size()) ||
        detailsNow->HasLinkObject(relation))
        return nullptr;
    detailsNow->Infos[relation].LinkObject = std::move(object);
    return detailsNow->Infos[relation].LinkObject.get();
}

TcxCustomDataController* TcxDataControllerDetails::DetailController(int record, int relation) {
    TcxDetailLinkObject* object = DetailObjectOf(record, relation); // null when this ended the controller
    return object ? Controller_.ControllerOfDetailObject(object) : nullptr;
}

std::unique_ptr<TcxDetailLinkObject> TcxDataControllerDetails::TakeLasting(int record, int relation) {
    if (!HasDetailObjectOf(record, relation))
        return nullptr;
    auto& object = RelationList().KnownDetailObject(record)->Infos[relation].LinkObject;
    const TcxCustomDataController* clone = Controller_.ControllerOfDetailObject(object.get());
    return clone && clone->HoldsDetailsOf(record) ? std::move(object) : nullptr;
}

void TcxDataControllerDetails::GiveBack(int record, int relation,
                                        std::unique_ptr<TcxDetailLinkObject> object) {
    TcxCustomDataController* clone = Controller_.ControllerOfDetailObject(object.get());
    if (!clone || !clone->HoldsDetailsOf(record) || HasDetailObjectOf(record, relation))
        return;
    clone->MasterRecord_ = record;
    RelationList().KnownDetailObject(record)->Infos[relation].LinkObject = std::move(object);
}

bool TcxDataControllerDetails::DetailRecordsExist(int record, int relation) {
    if (HasDetailObjectOf(record, relation)) {
        const TcxCustomDataController* clone = DetailController(record, relation);
        return clone && clone->StoredRecordCount() > 0;
    }
    if (!Controller_.HasExternalSource() && !Controller_.Provider().IsSourceOpen())
        return false;
    TcxDetailObject* details = RelationList().DetailObjectOfRecord(record);
    const auto isThere = [&] { return details && relation >= 0 && relation < int(details->Infos.size()); };
    if (!isThere())
        return true;
    if (details->Infos[relation].Round == Round_)
        return details->Infos[relation].HasChildren;
    const DestroyGuard gone(&Controller_);
    const bool answer = Controller_.Provider().SourceHasChildren(record, relation);
    if (gone.Fired()) // a handler has answered
        return answer;
    details = record < Controller_.StoredRecordCount() ? RelationList().KnownDetailObject(record) : nullptr;
    if (isThere()) {
        details->Infos[relation].HasChildren = answer;
        details->Infos[relation].Round = Round_;
        IsRoundAsked_ = true;
    }
    return answer;
}

void TcxDataControllerDetails::ResetDetailHasChildren() {
    if (!std::exchange(IsRoundAsked_, false))
        return;
    ++Round_;
    Controller_.FlagChanges(vcLayout);
}

// The clones

void TcxDataControllerDetails::ForEachClone(
    const std::function<void(TcxCustomDataController& clone, int relation)>& visit) {
    if (Relations_)
        Relations_->ForEachLinkObject([&](TcxDetailLinkObject& object, int relation) {
            if (TcxCustomDataController* clone = Controller_.ControllerOfDetailObject(&object))
                visit(*clone, relation);
        });
}

void TcxDataControllerDetails::RecordInserted(int record) {
    ForEachClone([record](TcxCustomDataController& clone, int) {
        clone.MasterRecord_ += clone.MasterRecord_ >= record;
    });
}

void TcxDataControllerDetails::RecordDeleted(int record) {
    ForEachClone([record](TcxCustomDataController& clone, int) {
        clone.MasterRecord_ -= clone.MasterRecord_ > record;
    });
}

void TcxDataControllerDetails::RecordMoved(int record, int to) {
    ForEachClone([=](TcxCustomDataController& clone, int) {
        clone.MasterRecord_ = NumberAfterMove(clone.MasterRecord_, record, to);
    });
}

void TcxDataControllerDetails::ForgetRelationClones(TcxCustomDataRelation& relation) {
    ForEachClone([index = relation.RelationIndex()](TcxCustomDataController& clone, int cloneRelation) {
        if (cloneRelation == index)
            clone.LinkToRelation(nullptr, -1);
    });
}

void TcxDataControllerDetails::ClearDetailsOf(const QObject* item) {
    if (RelationList().FindByItem(item))
        ClearAllDetailLinks();
    else
        ForEachClone([item](TcxCustomDataController& clone, int) { clone.Details().ClearDetailsOf(item); });
}

void TcxDataControllerDetails::VisitDetailPath(
    const TcxCustomDataRelation& relation, const std::function<void(TcxCustomDataController& clone)>& visit) {
    const TcxCustomDataRelation* outer = relation.OwnerController().OwningRelation();
    const auto step = [&](TcxCustomDataController& master) {
        master.Details().ForEachClone([&](TcxCustomDataController& clone, int index) {
            if (index == relation.RelationIndex())
                visit(clone);
        });
    };
    if (outer)
        VisitDetailPath(*outer, step);
    else
        step(relation.OwnerController());
}

TcxCustomDataController* TcxDataControllerDetails::FindDetailLevel(const QObject* item) {
    for (int i = 0; Relations_ && i < Relations_->RelationCount(); ++i) {
        const TcxCustomDataRelation* relation = Relations_->RelationAt(i);
        TcxCustomDataController* level = relation->DetailController();
        if (level && relation->Item() != item)
            level = level->Details().FindDetailLevel(item);
        if (level)
            return level;
    }
    return nullptr;
}

void TcxDataControllerDetails::FieldRemoved(const TcxCustomDataField* field) {
    if (Relations_)
        Relations_->FieldRemoved(field);
}
