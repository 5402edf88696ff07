#include "cxDataKeys.h"

#include "cxCustomDataController.h"
#include "cxVariants.h"

namespace {

// What identifies the records of one controller: their ids, which are unique, or else their keys.
class TRecordKeys {
public:
    explicit TRecordKeys(const TcxCustomDataController& controller)
        : Controller_(controller), HasIds_(controller.Provider().HasLastingIds()) {
        Controller_.CollectKeyFields(Fields_);
    }

    TVariant operator[](int record) const {
        return HasIds_ ? TVariant(Controller_.Provider().RecordId(record))
                       : Controller_.FieldsValue(record, Fields_);
    }

private:
    const TcxCustomDataController& Controller_;
    const bool HasIds_;
    std::vector<const TcxCustomDataField*> Fields_;
};

template <class TKey>
void SortByKey(std::vector<TKey>& keys) {
    std::stable_sort(keys.begin(), keys.end(),
                     [](const TKey& a, const TKey& b) { return CompareVariants(a.Key, b.Key) < 0; });
}

// The first one with this key that is free, or null.
template <class TKey, class TIsFree>
TKey* FindKey(std::vector<TKey>& keys, const TVariant& key, const TIsFree& isFree) {
    auto place = std::lower_bound(keys.begin(), keys.end(), key, [](const TKey& a, const TVariant& b) {
        return CompareVariants(a.Key, b) < 0;
    });
    for (; place != keys.end() && VariantsCompareEqual(place->Key, key); ++place)
        if (isFree(*place))
            return &*place;
    return nullptr;
}

// The clone, if its state can be saved: its class must be the master's or a descendant of that.
TcxCustomDataController* SameKind(const TcxCustomDataController& master, TcxCustomDataController* clone) {
    return clone && clone->metaObject()->inherits(master.metaObject()) ? clone : nullptr;
}

} // namespace

TcxSaveObject::TcxSaveObject() = default;
TcxSaveObject::~TcxSaveObject() = default;

void TcxSaveObject::Save(TcxCustomDataController& controller) {
    if (controller.Details().IsMakingDetailObject() || controller.OwnerDestroying() ||
        !controller.RecognizesRecords())
        return;
    SaveDetails(controller);
    SaveSelection(controller);
}

void TcxSaveObject::Restore(TcxCustomDataController& controller) {
    if (controller.Details().IsMakingDetailObject())
        return;
    const DestroyGuard gone(&controller);
    if (controller.RecognizesRecords()) {
        RestoreDetails(controller);
        if (!gone.Fired())
            RestoreSelection(controller);
    } else {
        controller.Info().DropRemovedRecordsFromSelection();
        controller.CheckRecordFocusChange();
    }
}

void TcxSaveObject::SaveDetails(TcxCustomDataController& controller) {
    DetailKeys_.clear();
    TcxCustomDataRelationList& relations = controller.Details().RelationList();
    if (relations.RelationCount() == 0)
        return;
    const TRecordKeys keyOf(controller);
    for (int record = 0; record < controller.StoredRecordCount(); ++record) {
        const TcxDetailObject* details = relations.KnownDetailObject(record);
        if (!details || !details->Expanded)
            continue;
        const int relation = details->ActiveRelation;
        auto link = controller.Details().TakeLasting(record, relation);
        auto saved = std::make_unique<TcxSaveObject>();
        if (details->HasLinkObject(relation))
            if (auto* clone = SameKind(controller, controller.Details().DetailController(record, relation)))
                saved->Save(*clone);
        if (saved->IsEmpty())
            saved.reset();
        DetailKeys_.push_back({keyOf[record], relation, std::move(link), std::move(saved)});
    }
    SortByKey(DetailKeys_);
}

void TcxSaveObject::RestoreDetails(TcxCustomDataController& controller) {
    if (DetailKeys_.empty())
        return;
    const DestroyGuard gone(&controller);
    const TRecordKeys keyOf(controller);
    for (int record = 0; !gone.Fired() && record < controller.StoredRecordCount(); ++record) {
        TDetailKey* key = FindKey(DetailKeys_, keyOf[record], [](const TDetailKey&) { return true; });
        if (!key)
            continue;
        controller.Details().ExpandDetails(record, true);
        if (gone.Fired() || record >= controller.StoredRecordCount())
            return;
        controller.Details().SelectDetailRelation(record, key->Relation);
        if (gone.Fired() || record >= controller.StoredRecordCount())
            return;
        if (!controller.Details().IsDetailExpanded(record) ||
            controller.Details().ShownDetailRelation(record) != key->Relation)
            continue;
        if (key->Link)
            controller.Details().GiveBack(record, key->Relation, std::move(key->Link));
        else if (key->Clone)
            if (auto* clone =
                    SameKind(controller, controller.Details().DetailController(record, key->Relation)))
                key->Clone->Restore(*clone);
    }
}

void TcxSaveObject::SaveSelection(TcxCustomDataController& controller) {
    SelectedKeys_.clear();
    const TRecordKeys keyOf(controller);
    const TcxDataSelection& selection = controller.Info().Selection();
    for (int i = 0; i < selection.EntryCount(); ++i)
        if (const TcxDataSelection::TEntry& entry = selection.EntryAt(i);
            entry.Level != TcxDataSelection::GroupLevel && entry.Index < controller.StoredRecordCount())
            SelectedKeys_.push_back({keyOf[entry.Index], entry.Index});
    SortByKey(SelectedKeys_);
    controller.Info().Expanding().SaveForReload();
}

void TcxSaveObject::RestoreSelection(TcxCustomDataController& controller) {
    TcxDataSelection& selection = controller.Info().Selection();
    if (SelectedKeys_.empty() || selection.EntryCount() == 0)
        return;
    const TRecordKeys keyOf(controller);
    for (int record = 0; record < controller.StoredRecordCount(); ++record)
        if (TSelectedKey* key = FindKey(SelectedKeys_, keyOf[record],
                                        [](const TSelectedKey& key) { return key.NewRecord == -1; }))
            key->NewRecord = record;
    std::sort(SelectedKeys_.begin(), SelectedKeys_.end(),
              [](const TSelectedKey& a, const TSelectedKey& b) { return a.Record < b.Record; });
    selection.Remap([this](TcxDataSelection::TEntry& entry) {
        const auto key =
            std::lower_bound(SelectedKeys_.begin(), SelectedKeys_.end(), entry.Index,
                             [](const TSelectedKey& key, int record) { return key.Record < record; });
        if (entry.Level == TcxDataSelection::GroupLevel || key == SelectedKeys_.end() ||
            key->Record != entry.Index)
            return true;
        entry.Index = key->NewRecord;
        return entry.Index != -1;
    });
    controller.Info().NoteExpandingChange();
}
