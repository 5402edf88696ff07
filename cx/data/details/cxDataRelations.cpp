#include "cxDataRelations.h"

#include "Guards.h"
#include "cxCustomDataController.h"

TcxCustomDataRelation::~TcxCustomDataRelation() {
    while (!Linked_.empty())
        (*Linked_.begin())->LoseMaster();
}

TcxCustomDataController& TcxCustomDataRelation::OwnerController() const {
    return List_.Controller();
}

int TcxCustomDataRelation::RelationIndex() const {
    return List_.IndexOf(this);
}

void TcxCustomDataRelation::NotifyChanged() {
    List_.Changed(this);
}

// The details of one record

TcxDetailObject::TcxDetailObject(TcxCustomDataRelationList& list) : List_(list) {
    List_.DetailObjects_.insert(this);
}

TcxDetailObject::~TcxDetailObject() {
    List_.DetailObjects_.erase(this); // before its views die, which may look at the others
}

bool TcxDetailObject::HasLinkObject(int relation) const {
    if (relation == -1)
        return std::any_of(Infos.begin(), Infos.end(),
                           [](const auto& info) { return bool(info.LinkObject); });
    return relation >= 0 && relation < int(Infos.size()) && Infos[relation].LinkObject;
}

// Takes the infos out before they die: a dying view may look into them.
void TcxDetailObject::ClearInfo(int relation) {
    std::vector<TcxDetailInfoObject> gone(Infos.size());
    if (relation == -1)
        gone.swap(Infos);
    else if (relation >= 0 && relation < int(Infos.size()))
        std::swap(gone[relation], Infos[relation]);
}

// The relations

TcxCustomDataRelationList::~TcxCustomDataRelationList() {
    BeginUpdate();
    while (!Relations_.empty())
        FreeRelation(Relations_.back().get());
}

TcxCustomDataRelation* TcxCustomDataRelationList::FindByItem(const QObject* item) const {
    for (const auto& relation : Relations_)
        if (relation->Item() == item)
            return relation.get();
    return nullptr;
}

int TcxCustomDataRelationList::IndexOf(const TcxCustomDataRelation* relation) const {
    for (size_t i = 0; i < Relations_.size(); ++i)
        if (Relations_[i].get() == relation)
            return int(i);
    return -1;
}

TcxCustomDataRelation* TcxCustomDataRelationList::AddRelation(QObject* item) {
    TcxCustomDataRelation* result = Relations_.emplace_back(Controller_.MakeRelation(*this, item)).get();
    Changed(result);
    return result;
}

void TcxCustomDataRelationList::FreeRelation(TcxCustomDataRelation* relation) {
    BeginUpdate();
    InAnyCase(
        [&] {
            if (TcxCustomDataController* detail = relation->DetailController())
                detail->AssignRelation(nullptr, detail->IsDetailLevelController());
            Controller_.Details().ForgetRelationClones(*relation);
        },
        [&] {
            const std::unique_ptr<TcxCustomDataRelation> gone = std::move(Relations_[IndexOf(relation)]);
            std::erase(Relations_, nullptr);
            EndUpdate();
        });
}

void TcxCustomDataRelationList::Clear() {
    BeginUpdate();
    while (!Relations_.empty())
        FreeRelation(Relations_.back().get());
    EndUpdate();
}

void TcxCustomDataRelationList::CopyFrom(const TcxCustomDataRelationList& source) {
    BeginUpdate();
    Clear();
    for (const auto& relation : source.Relations_)
        AddRelation(relation->Item())->AssignRelation(*relation);
    EndUpdate();
}

void TcxCustomDataRelationList::EndUpdate() {
    --LockCount_;
    Changed(nullptr);
}

void TcxCustomDataRelationList::Changed(TcxCustomDataRelation* relation) {
    if (LockCount_ > 0 || Controller_.IsDestroying())
        return;
    TcxDataUpdate update(Controller_);
    if (Relations_.empty()) {
        if (DetailField_)
            Controller_.Fields().FreeField(DetailField_);
    } else if (DetailField_) {
        Controller_.Details().ClearAllDetailLinks();
    } else {
        DetailField_ = Controller_.AddInternalField();
        DetailField_->AssignValueType(ValueType<TcxObjectValueType>());
    }
    Controller_.StructureChanged(relation);
    update.Close();
}

void TcxCustomDataRelationList::FieldRemoved(const TcxCustomDataField* field) {
    if (DetailField_ == field)
        DetailField_ = nullptr;
    for (const auto& relation : Relations_)
        relation->FieldRemoved(field);
}

// Only the pattern's relations know their DetailController: those of a clone are copies without it.
bool TcxCustomDataRelationList::NoDetailsLinked() const {
    const auto& relations = Controller_.DetailLevelController()->Details().RelationList().Relations_;
    return std::none_of(relations.begin(), relations.end(),
                        [](const auto& relation) { return relation->DetailController(); });
}

// The details of the records

const TcxValueDef* TcxCustomDataRelationList::DetailDef() const {
    return DetailField_ ? DetailField_->ActualValueDef() : nullptr;
}

TcxDetailObject* TcxCustomDataRelationList::KnownDetailObject(int record) const {
    Controller_.ValidateRecordIndex(record);
    const TcxValueDef* def = DetailObjects_.empty() ? nullptr : DetailDef();
    return def ? static_cast<TcxDetailObject*>(Controller_.Storage().RecordObject(record, def)) : nullptr;
}

// The row for new records has none: it is no record yet.
TcxDetailObject* TcxCustomDataRelationList::DetailObjectOfRecord(int record) {
    TcxDetailObject* details = KnownDetailObject(record);
    const TcxValueDef* def = DetailDef();
    if (!def || record < 0 || Controller_.IsDestroying())
        return nullptr;
    if (NoDetailsLinked()) {
        if (details) {
            for (const TcxDetailInfoObject& info : details->Infos)
                if (TcxCustomDataController* clone =
                        Controller_.ControllerOfDetailObject(info.LinkObject.get()))
                    clone->LinkToRelation(nullptr, -1);
            Controller_.Storage().SetRecordObject(record, def, nullptr);
        }
        return nullptr;
    }
    if (!details) {
        auto made = std::make_unique<TcxDetailObject>(*this);
        details = made.get();
        details->ActiveRelation = Controller_.DefaultDetailRelationIndex();
        Controller_.Storage().SetRecordObject(record, def, std::move(made));
    }
    if (RelationCount() != int(details->Infos.size()))
        details->Infos.resize(RelationCount());
    details->ActiveRelation =
        std::clamp(details->ActiveRelation, std::min(0, RelationCount() - 1), RelationCount() - 1);
    return details;
}

bool TcxCustomDataRelationList::HasLinkObject(int record, int relation) const {
    const TcxDetailObject* details = KnownDetailObject(record);
    return details && details->HasLinkObject(relation);
}

bool TcxCustomDataRelationList::ClearDetailInfo(int record, int relation) {
    TcxDetailObject* details = KnownDetailObject(record);
    if (details)
        details->ClearInfo(relation);
    return details;
}

void TcxCustomDataRelationList::ForEachDetailObject(
    const std::function<void(TcxDetailObject& details)>& visit) {
    const DestroyGuard gone(&Controller_);
    for (auto place = DetailObjects_.begin(); place != DetailObjects_.end();) {
        TcxDetailObject* details = *place;
        visit(*details);
        if (gone.Fired())
            return;
        place = DetailObjects_.upper_bound(details);
    }
}

void TcxCustomDataRelationList::ForEachLinkObject(
    const std::function<void(TcxDetailLinkObject& object, int relation)>& visit) {
    const DestroyGuard gone(&Controller_);
    ForEachDetailObject([&](TcxDetailObject& details) {
        for (size_t i = 0; !gone.Fired() && DetailObjects_.contains(&details) && i < details.Infos.size();
             ++i)
            if (TcxDetailLinkObject* object = details.Infos[i].LinkObject.get())
                visit(*object, int(i));
    });
}
