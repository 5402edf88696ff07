#include "Database.h"
#include "Guards.h"
#include "cxDBData.h"
#include "cxVariants.h"

// How the focus and the dataset's cursor keep in step, also those of a master and its details.

// From the focus to the cursor

bool TcxDBDataController::BeforeRecordFocusChange(int record) {
    if (record == Provider().EditingRecord() || (Editing().NewRowEnabled() && record < 0)) {
        if (record < 0 && !Provider().InsertInProgress())
            Provider().PostEditing();
        return true;
    }
    const bool hasKeys = HasRecordKeys() && record >= 0;
    const TVariant keys = hasKeys ? RecordKeyValues(record) : TVariant();
    const DestroyGuard gone(this);
    bool allowed = false;
    Provider().DoLocating([&] { allowed = MoveCursorTo(record); });
    if (!gone.Fired())
        AfterDataReloaded();
    const bool isMissing = !allowed && !gone.Fired() && record >= 0 && Provider().FollowsFocus();
    if (isMissing) { // else what is typed next would go to the record that keeps the focus
        DataSet()->Refresh();
        if (hasKeys && !gone.Fired() && Provider().IsSourceOpen())
            DataSet()->Locate(KeyFieldNames_, keys); // it may have another row
        throw EDatabaseError("The record was changed or deleted elsewhere meanwhile.");
    }
    return allowed;
}

// Also true when the database is locked by another program: an attempt to edit the record will tell.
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
    if (!VarIsEmpty(keys) && !Provider().HasLastingIds()) // rows of a query may have the same keys
        return WhileAlive(
                   this, [&] { Provider().StepToRecord(record); },
                   [this] { return Provider().IsSourceOpen(); }) &&
               (VariantsCompareEqual(keys, CursorKeyValues()) || DataSet()->Locate(KeyFieldNames_, keys));
    const bool isKnown = VarIsEmpty(keys) || VarIsNull(keys) ||
                         VariantsCompareEqual(keys, CursorKeyValues()) ||
                         HasRecordWith(*DataSet(), KeyFieldNames_, keys);
    return isKnown && Provider().StepToRecord(record);
}

// The master's edited record is saved before that of the detail.
bool TcxDBDataController::CanChangeFocusedRow() {
    const TcxDBDataRelation* relation = MasterRelation();
    TcxCustomDataController* master = relation ? &relation->OwnerController() : nullptr;
    const auto saveMaster = [=] {
        return WhileAlive(
            master, [=] { return master->CanChangeFocusedRow(); }, [=] { master->EnsureBrowseMode(); });
    };
    return !master || WhileAlive(this, saveMaster, [this] { EnsureBrowseMode(); });
}

// From the cursor to the focus

// The row for new records keeps the focus until its record is saved, or the cursor moves.
void TcxDBDataController::RefreshFocus() {
    if (DataSet() && DataSet()->ControlsDisabled())
        return; // a silenced dataset leads neither the focus nor masters
    const bool hasMoved = Provider().NoteCursor();
    if (!hasMoved && Editing().NewRowIsFocused())
        return;
    const TcxHeldCursor held(DataSet()); // even if details save or cancel their edits now
    TcxDataUpdate update(*this);
    WhileAlive(
        this, [this] { TcxCustomDataController::RefreshFocus(); },
        [&] {
            if (Provider().FollowsFocus())
                FollowCursor(hasMoved);
        });
    update.Close();
}

// Masters follow when this dataset's cursor has moved, or when its record has got another master.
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

// Whether this master and all above it may move to another record now. They may not while the user types into
// one, here or in another grid, even if what was typed so far is saved.
bool TcxDBDataController::CanSyncUpward() const {
    const auto* master = qobject_cast<const TcxDBDataController*>(OwningMaster());
    return Provider().FollowsFocus() && HasRecordKeys() && !Provider().HasEditingRecord() &&
           !IsBeingTyped() && !Provider().RecordModified() && (!master || master->CanSyncUpward());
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
    const TcxHeldCursor held(DataSet());
    const TVariant keys = DataSet()->FieldValues(DetailKeyFieldNames_);
    const bool isThere =
        VariantsCompareEqual(keys, master->DataSet()->FieldValues(MasterKeyFieldNames_)) ||
        (!TcxHeldCursor::Holds(master->DataSet()) && master->DataSet()->Locate(MasterKeyFieldNames_, keys));
    if (!isThere || gone.Fired() || !master->Provider().IsSourceOpen())
        return nullptr;
    TcxDBDataController* shown = master->SyncMasterChain();
    return shown ? shown->FocusedDetailController(relation) : nullptr;
}

TcxDBDataController* TcxDBDataController::FocusedDetailController(int relation) {
    const int record = CurrentRecordIndex();
    const bool isShown = WhileAlive(
        this, [&] { Details().ExpandDetails(record, true); },
        [&] { Details().SelectDetailRelation(record, relation); },
        [&] { return record >= 0 && record < StoredRecordCount(); }); // a handler may remove it
    return isShown ? qobject_cast<TcxDBDataController*>(Details().DetailController(record, relation))
                   : nullptr;
}
