#include "Database.h"
#include "Guards.h"
#include "MessageQueue.h"
#include "cxDB.h"
#include "cxDBData.h"
#include "cxSavingEdits.h"
#include "cxVariants.h"

#include <algorithm>

// How the focus and the dataset's cursor keep in step, also those of a master and its details.

// From the focus to the cursor

bool TcxDBDataController::BeforeRecordFocusChange(int record) {
    if (record == Provider().EditingRecord() || (Editing().NewRowEnabled() && record < 0)) {
        if (record < 0 && !Provider().InsertInProgress())
            Provider().PostEditing();
        return true;
    }
    const DestroyGuard gone(this);
    bool allowed = false;
    Provider().DoLocating([&] { allowed = MoveCursorTo(record); });
    if (!gone.Fired())
        AfterDataReloaded();
    const bool isMissing = !allowed && !gone.Fired() && record >= 0 && Provider().FollowsFocus();
    if (isMissing) { // else what is typed next would go to the record that keeps the focus
        DataSet()->Refresh();
        throw EDatabaseError("The record was changed or deleted elsewhere meanwhile.");
    }
    return allowed;
}

// What can't be read now, as another program writes, is seen when it is edited.
static bool HasRecordWith(TDataSet& dataSet, const QString& names, const TVariant& keys) {
    try {
        return !VarIsNull(dataSet.Lookup(names, keys, names, loImpatient));
    } catch (const EDatabaseError&) {
        return true;
    }
}

bool TcxDBDataController::MoveCursorTo(int record) {
    if (!WhileAlive(this, [this] { PositionDetailForMaster(); }) || record >= StoredRecordCount())
        return false;
    if (!Provider().FollowsFocus())
        return TcxCustomDataController::BeforeRecordFocusChange(record);
    if (record < 0)
        return false;
    const TVariant keys = HasRecordKeys() ? RecordKeyValues(record) : TVariant();
    if (!VarIsEmpty(keys) && !Provider().HasLastingIds()) // others may have the same keys
        return WhileAlive(this, [&] { Provider().StepToRecord(record); }) &&
               (VariantsCompareEqual(keys, CursorKeyValues()) || DataSet()->Locate(KeyFieldNames_, keys));
    const bool isKnown = VarIsEmpty(keys) || VarIsNull(keys) ||
                         VariantsCompareEqual(keys, CursorKeyValues()) ||
                         HasRecordWith(*DataSet(), KeyFieldNames_, keys);
    return isKnown && Provider().StepToRecord(record);
}

// The master saves what is edited there before its details do.
bool TcxDBDataController::CanChangeFocusedRow() {
    const TcxDBDataRelation* relation = MasterRelation();
    TcxCustomDataController* master = relation ? &relation->OwnerController() : nullptr;
    const auto saveMaster = [=] {
        return WhileAlive(
            master, [=] { return master->CanChangeFocusedRow(); }, [=] { master->EnsureBrowseMode(); });
    };
    return !master || WhileAlive(this, saveMaster, [this] { EnsureBrowseMode(); });
}

bool TcxDBDataController::AllowDetailExpanding(int record, bool expand) {
    const auto focus = [=, this] {
        if (CurrentRecordIndex() != record)
            MoveToRecord(record);
    };
    const auto isFocused = [=, this] { return CurrentRecordIndex() == record; };
    if (InGridMode() && expand && !WhileAlive(this, focus, focus, isFocused)) // it may read all records anew
        return false;
    return TcxCustomDataController::AllowDetailExpanding(record, expand);
}

// From the cursor to the focus

namespace {

// A dataset that others follow, until they have: none of them may move it on.
class TFollowedDataSet {
public:
    explicit TFollowedDataSet(const TDataSet* dataSet) { All().push_back(dataSet); }
    ~TFollowedDataSet() { All().pop_back(); }
    TFollowedDataSet(const TFollowedDataSet&) = delete;
    TFollowedDataSet& operator=(const TFollowedDataSet&) = delete;

    static bool Is(const TDataSet* dataSet) { return std::ranges::find(All(), dataSet) != All().end(); }

private:
    static std::vector<const TDataSet*>& All() {
        static std::vector<const TDataSet*> all;
        return all;
    }
};

} // namespace

// Who is in the row for new records stays there until that has a record of its own, or somebody goes on.
void TcxDBDataController::RefreshFocus() {
    if (DataSet() && DataSet()->ControlsDisabled())
        return; // it won't stay where it is
    if (Editing().NewRowIsFocused() && Provider().HasNews())
        return; // among them may be that record
    const bool hasMoved = Provider().NoteCursor();
    if (!hasMoved && Editing().NewRowIsFocused())
        return;
    const TFollowedDataSet followed(DataSet()); // what its details save or take back leads it nowhere
    TcxDataUpdate update(*this);
    WhileAlive(
        this, [this] { TcxCustomDataController::RefreshFocus(); },
        [&] {
            if (Provider().FollowsFocus())
                FollowCursor(hasMoved);
        });
    update.Close();
}

// Masters go along when somebody has moved this dataset, or given its record to another one.
void TcxDBDataController::FollowCursor(bool hasMoved) {
    if (!IsDetailLevelController())
        return;
    const QString record = DataSet()->Bookmark();
    const TVariant keys = DataSet()->FieldValues(DetailKeyFieldNames_);
    const bool isSame = std::exchange(FollowedRecord_, record) == record;
    const bool hasOtherMaster = !VariantsCompareEqual(std::exchange(MasterKeyValues_, keys), keys);
    if (!Provider().IsActivating() && (hasMoved || (isSame && hasOtherMaster)))
        SyncMasterChain();
}

void TcxDBDataController::VisitRows(bool selectedOnly, const TRowVisitor& visit) {
    if (!InGridMode() || !Provider().IsSourceOpen()) {
        TcxCustomDataController::VisitRows(selectedOnly, visit);
        return;
    }
    const auto visitFocused = [&] {
        if (CurrentRowIndex() != -1)
            visit(CurrentRowIndex(), FillRowInfo(CurrentRowIndex()));
    };
    if (selectedOnly && !Selection().MultiSelect()) {
        visitFocused();
        return;
    }
    const DestroyGuard gone(this);
    const QString place = DataSet()->Bookmark();
    if (selectedOnly) {
        for (const QString& bookmark : QStringList(SelectedRecords().Bookmarks())) {
            if (gone.Fired() || !Provider().BookmarkValid(bookmark))
                continue;
            DataSet()->SetBookmark(bookmark);
            visitFocused();
        }
    } else {
        for (DataSet()->First(); !gone.Fired() && !Provider().AtSourceEnd(); Provider().StepNext())
            visitFocused();
    }
    if (!gone.Fired() && Provider().BookmarkValid(place))
        DataSet()->SetBookmark(place);
}

// Selection in grid mode

void TcxDBDataController::CheckGridMode() const {
    if (!InGridMode())
        RaiseDataControllerError("DataController not in GridMode");
}

QString TcxDBDataController::SelectedBookmark(int index) const {
    CheckGridMode();
    if (!Selection().MultiSelect())
        return CurrentRowIndex() == -1 ? QString() : Provider().BookmarkOfRow(CurrentRowIndex());
    return SelectedRecords().Bookmarks().value(index);
}

QString TcxDBDataController::AnchorBookmark() const {
    CheckGridMode();
    return SelectedRecords().AnchorBookmark();
}

// As the detail of a master

TcxDBDataRelation* TcxDBDataController::MasterRelation() const {
    return dynamic_cast<TcxDBDataRelation*>(OwningRelation());
}

void TcxDBDataController::ChangeKeyNames(QString& current, const QString& names) {
    if (names == current || !SaveEdited(*this))
        return;
    current = names;
    FollowedRecord_.clear(); // by other fields it belongs to another master, though nobody gave it to that
    if (MasterRelation())
        MasterRelation()->KeyNamesChanged();
}

QString TcxDBDataController::MasterDetailKeyNames() const {
    return MasterKeyFieldNames_.isEmpty() ? QString() : DetailKeyFieldNames_;
}

void TcxDBDataController::StructureChanged(TcxCustomDataRelation* relation) {
    const DestroyGuard gone(this);
    TcxCustomDataController::StructureChanged(relation);
    TcxCustomDataRelationList& relations = Details().RelationList();
    for (int i = 0; !gone.Fired() && i < relations.RelationCount(); ++i)
        static_cast<TcxDBDataRelation*>(relations.RelationAt(i))->RebuildMasterKeyField();
}

void TcxDBDataController::LinkToRelation(TcxCustomDataRelation* relation, int masterRecord) {
    TcxDataUpdate update(*this);
    const bool alive =
        WhileAlive(this, [&] { TcxCustomDataController::LinkToRelation(relation, masterRecord); });
    const auto* masterRelation = alive && masterRecord >= 0 ? MasterRelation() : nullptr;
    if (masterRelation) {
        MasterKeyValues_ = masterRelation->MasterKeyValues(masterRecord);
        ProviderLayoutChanged(0);
    }
    update.Close();
}

// They follow a dataset of their own.
bool TcxDBDataController::HoldsDetailsOf(int masterRecord) const {
    const TcxDBDataRelation* relation = IsDetailClone() ? MasterRelation() : nullptr;
    return relation && VariantsCompareEqual(relation->MasterKeyValues(masterRecord), MasterKeyValues_);
}

TcxDBProviderDetailFilterAdapter& TcxDBDataController::DetailFilterAdapter() const {
    auto* adapter = DataSet() ? DetailFilterAdapters().Find(*DataSet()) : nullptr;
    if (!adapter)
        RaiseDataControllerError("DetailFilterController not found");
    return static_cast<TcxDBProviderDetailFilterAdapter&>(*adapter);
}

bool TcxDBDataController::CursorIsInOtherMaster() const {
    return Provider().IsSourceOpen() && !VarIsEmpty(MasterKeyValues_) &&
           !VariantsCompareEqual(DataSet()->FieldValues(DetailKeyFieldNames_), MasterKeyValues_);
}

// A query has been opened for another master since.
bool TcxDBDataController::DetailHoldsOtherMaster() const {
    return DataModeController_->DetailInSQLMode && !Provider().IsDetailPositioned() &&
           CursorIsInOtherMaster();
}

void TcxDBDataController::PositionDetailForMaster() {
    if (!DataModeController_->DetailInSQLMode || !Provider().IsSourceOpen() || VarIsEmpty(MasterKeyValues_))
        return;
    const DestroyGuard gone(this);
    const bool isCurrent = Provider().IsDetailPositioned() &&
                           DataModeController_->DetailIsCurrentQuery(DetailKeyFieldNames_, MasterKeyValues_);
    if (isCurrent || gone.Fired() || !Provider().IsSourceOpen())
        return;
    Provider().DoSilently([this] { Provider().StepFirst(); });
}

void TcxDBDataController::ForEachOpenDetail(
    const std::function<void(TcxDBDataController& detail, int relation)>& visit) {
    const TFollowedDataSet staying(DataSet());
    Details().RelationList().ForEachLinkObject([&](TcxDetailLinkObject& object, int relation) {
        if (auto* detail = qobject_cast<TcxDBDataController*>(ControllerOfDetailObject(&object)))
            visit(*detail, relation);
    });
}

// Before it goes. What can't be saved is lost, and told.
void TcxDBDataController::SaveDetailsOf(int masterRecord) {
    ForEachOpenDetail([=](TcxDBDataController& detail, int) {
        if (detail.OwningMasterRecord() == masterRecord)
            DespiteErrors([&] { detail.EnsureBrowseMode(); });
    });
}

void TcxDBDataController::DropDetailsOfOtherKeys() {
    ForEachOpenDetail([this](TcxDBDataController& detail, int relation) {
        if (!detail.HoldsDetailsOf(detail.OwningMasterRecord()))
            WhileAlive(
                &detail, [&] { DespiteErrors([&] { detail.EnsureBrowseMode(); }); },
                [&] { Details().ClearDetailLinkObject(detail.OwningMasterRecord(), relation); });
    });
}

void TcxDBDataController::LoseFocusToOtherDetail() {
    WhileAlive(
        this, [this] { Provider().SetDetailPositioned(false); }, [this] { Info().FocusRow(-1, true); });
}

// Whether this master and all above it can show another record now. Who is typing into one, here or in
// another grid, goes on with it, though what he typed so far was saved.
bool TcxDBDataController::CanSyncUpward() const {
    const auto* master = qobject_cast<const TcxDBDataController*>(OwningMaster());
    return Provider().FollowsFocus() && HasRecordKeys() && !Provider().HasEditingRecord() &&
           !IsBeingTyped() && !Provider().RecordModified() && (!master || master->CanSyncUpward());
}

// Before their controllers go or read anew, which would take back what is being edited there. A detail that
// gets another master by that leads nobody to it, in whatever grid: he is about to work with this one.
void TcxDBDataController::EndDetailEditing() {
    const DestroyGuard gone(this);
    const TFollowedDataSet staying(DataSet());
    const TcxCustomDataRelationList& relations = Details().RelationList();
    for (int i = 0; !gone.Fired() && i < relations.RelationCount(); ++i)
        if (auto* level = static_cast<TcxDBDataRelation*>(relations.RelationAt(i))->DetailLevel())
            level->EnsureBrowseMode();
}

// The dataset of this level has moved: its masters go to the record that the details belong to, and open it.
// Answers the controller that shows them there, or null.
TcxDBDataController* TcxDBDataController::SyncMasterChain() {
    if (!MasterRelation() || MasterDetailKeyNames().isEmpty())
        return this;
    auto* master = static_cast<TcxDBDataController*>(OwningMaster());
    if (!master->CanSyncUpward())
        return nullptr;
    const int relation = MasterRelation()->RelationIndex();
    const DestroyGuard gone(master);
    const TFollowedDataSet followed(DataSet());
    const TVariant keys = DataSet()->FieldValues(DetailKeyFieldNames_);
    const bool isThere =
        VariantsCompareEqual(keys, master->DataSet()->FieldValues(MasterKeyFieldNames_)) ||
        (!TFollowedDataSet::Is(master->DataSet()) && master->DataSet()->Locate(MasterKeyFieldNames_, keys));
    if (!isThere || gone.Fired())
        return nullptr;
    TcxDBDataController* shown = master->SyncMasterChain();
    return shown ? shown->FocusedDetailController(relation) : nullptr;
}

TcxDBDataController* TcxDBDataController::FocusedDetailController(int relation) {
    const int record = CurrentRecordIndex();
    const bool isShown = WhileAlive(
        this, [&] { Details().ExpandDetails(record, true); },
        [&] { Details().SelectDetailRelation(record, relation); },
        [&] { return record >= 0 && record < StoredRecordCount(); }); // a handler may take it away
    return isShown ? qobject_cast<TcxDBDataController*>(Details().DetailController(record, relation))
                   : nullptr;
}
