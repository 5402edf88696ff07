#include "Guards.h"
#include "cxDB.h"
#include "cxDBData.h"
#include "cxDataUtils.h"
#include "cxVariants.h"

// How records are edited, added and deleted through the dataset, and how the controller's own copy of them
// follows.

static TField* FieldOf(const TcxCustomDataField& field) {
    return static_cast<const TcxDBDataField&>(field).Field();
}

// Beginning and ending

bool TcxDBDataProvider::EditRecord(int) {
    const DestroyGuard gone(&Controller());
    {
        const TcxHeldValue<bool> initiating(&Controller(), InitiatingEdit_, true);
        StartEditing();
    }
    if (gone.Fired() || !IsEditingFocused())
        return false;
    SetEditStarted();
    return true;
}

// In the row for new records, others may edit the one at the cursor, or a new one of other details.
bool TcxDBDataProvider::IsEditingFocused() const {
    const bool isFollowed = EditingRecord() != cxNoEditingRecord;
    return HasEditingRecord() && (!Controller().Editing().NewRowIsFocused() ||
                                  (InsertInProgress() && (isFollowed || !Controller().IsDetail())));
}

void TcxDBDataProvider::StartEditing() {
    if (IsEditingFocused() || !WhileAlive(&Controller(), [this] { Controller().EndDetailEditing(); }))
        return;
    if (Controller().Editing().NewRowIsFocused())
        InsertRecord();
    else
        Link_.Edit();
}

// A new record in which nothing was typed is taken back.
void TcxDBDataProvider::PostEditing() {
    if (HasEditingRecord())
        DataSet()->CheckBrowseMode();
}

void TcxDBDataProvider::CancelEditing() {
    if (HasEditingRecord())
        DataSet()->Cancel();
}

// What is being edited is saved first, so that its end isn't taken for that of the new record.
template <class TAdd>
void TcxDBDataProvider::Add(TAdd add) {
    if (!IsSourceOpen())
        return;
    WhileAlive(
        &Controller(), [this] { DataSet()->CheckBrowseMode(); },
        [&] {
            const TcxHeldValue<bool> adding(&Controller(), Adding_, true);
            if (IsSourceOpen())
                add(*DataSet());
        });
}

void TcxDBDataProvider::AppendRecord() {
    Add([](TDataSet& dataSet) { dataSet.Append(); });
}

void TcxDBDataProvider::InsertRecord() {
    Add([](TDataSet& dataSet) { dataSet.Insert(); });
}

// The dataset has a new record: the controller gets one, too.
void TcxDBDataProvider::FollowInsert() {
    const bool hasRecords = GridModeActive() || (Controller().DataModeController()->SyncInsert &&
                                                 !Controller().IsDetailLevelController());
    if (CursorInserting || !hasRecords)
        return;
    if (!GridModeActive() && Controller().IsDetail() && !DetailPositionedForThis())
        return Controller().RefreshFocus(); // the cursor has left these, though none of them was left
    const int edited = EditingRecord();
    if (Controller().Editing().IsNewRowRecord(edited) ||
        (edited >= 0 && RecordId(edited) == DataSet()->RowId())) // it has one
        return RememberEditedRecord();
    if (!Adding_ && !Controller().Editing().NewRowIsFocused())
        Cursor_.clear(); // he who is led there by others comes back
    const TcxHeldValue<bool> inserting(&Controller(), CursorInserting, true);
    AddRecord(AtSourceEnd());
}

void TcxDBDataProvider::InitNewRecord(int record, const TVariant& groupValues) {
    const bool isOwn = Adding_ || InitiatingEdit_; // else it is in none of the groups here
    const bool wasWanted = isOwn || IsOther(&TcxDBDataProvider::Adding_);
    const bool hasMaster = Controller().IsDetailClone() && !VarIsEmpty(Controller().MasterKeyValues()) &&
                           Controller().Options().testFlag(dcoAssignMasterDetailKeys);
    const auto isWanted = [&] { return wasWanted && InsertInProgress(); }; // a handler may end it
    const auto fill = [&] {
        WhileAlive(
            &Controller(), isWanted,
            [&] { TcxCustomDataProvider::InitNewRecord(record, isOwn ? groupValues : TVariant()); }, isWanted,
            [&] {
                if (hasMaster)
                    DataSet()->SetFieldValues(Controller().DetailKeyFieldNames(),
                                              Controller().MasterKeyValues());
            },
            isWanted, [&] { Controller().NewRecordInitialized(record); }, isWanted,
            [this] { DataSet()->ClearModified(); }); // whoever adds nothing has no new record
    };
    WhileAlive(&Controller(), fill, [this] { RememberEditedRecord(); });
}

// The controller's copy of the edited record

void TcxDBDataProvider::RememberEditedRecord() {
    if (HasEditingRecord() && EditingRecord() != cxNoEditingRecord)
        ReadRecordAgain(EditingRecord());
}

void TcxDBDataProvider::ReadRecordAgain(int record) {
    if (record >= 0)
        Controller().Storage().SetRecordId(record, DataSet()->RowId());
    Controller().Storage().ReadRecordFrom(record, TcxValueDefDBReader(), true);
    Controller().FlagChanges(vcEditing);
}

// The view hears of all at once: the row for new records would be empty before its record has a row.
void TcxDBDataProvider::EndEdit() {
    TcxDataUpdate update(Controller());
    WhileAlive(
        &Controller(), [this] { ResetEditing(); },
        [this] { Controller().FlagChanges(vcEditing); }, // also when the dataset's record stays as it was
        [this] {
            if (!Link_.Changes().IsEmpty())
                CatchUp();
        });
    update.Close();
}

// Deleting

void TcxDBDataProvider::DeleteFocused() {
    if (IsSourceOpen())
        DataSet()->Delete();
}

// Saving another one that is edited may move them, as does each deletion.
void TcxDBDataProvider::RemoveRecordList(const std::vector<int>& records) {
    QStringList bookmarks;
    for (auto record = records.rbegin(); record != records.rend(); ++record)
        bookmarks += QString::number(RecordId(*record));
    DeleteRecords(bookmarks);
}

void TcxDBDataProvider::RemoveSelectedRows() {
    if (!GridModeActive()) {
        TcxCustomDataProvider::RemoveSelectedRows();
        return;
    }
    QStringList bookmarks = Selection().Bookmarks();
    std::reverse(bookmarks.begin(), bookmarks.end());
    DeleteRecords(bookmarks);
}

void TcxDBDataProvider::DeleteRecords(const QStringList& bookmarks) {
    if (IsSourceOpen() && !bookmarks.isEmpty())
        WithControlsDisabled(*DataSet(), [&] { DataSet()->DeleteRecords(bookmarks); });
}

// Values

TVariant TcxDBDataProvider::ReadEditValue(int, const TcxCustomDataField& field, TcxEditedForm form) const {
    const TField* source = FieldOf(field);
    if (!source || !IsSourceOpen())
        return TVariant::Null();
    if (form == TcxEditedForm::Text)
        return source->Text();
    return form == TcxEditedForm::Key && source->IsLookup()
               ? DataSet()->FieldValues(source->Lookup().KeyFields)
               : source->Value();
}

bool TcxDBDataProvider::PutEditValue(int record, const TcxCustomDataField& field, TcxEditedForm form,
                                     const TVariant& value) {
    TField* source = FieldOf(field);
    if (!source)
        return false;
    const bool isText = form == TcxEditedForm::Text || (form == TcxEditedForm::Value && VarIsStr(value));
    const bool isTime = source->DataType() == ftTime && !isText && !VarIsNull(value); // midnight is a mere 0
    return WhileAlive(
        &Controller(),
        [&] {
            if (isText || source->OnSetText)
                source->SetText(isTime ? TimeToStr(value.ToDate()) : VarToStr(value));
            else if (form == TcxEditedForm::Key)
                PutFieldValue(record, field, value);
            else
                source->SetValue(value);
        },
        [this] { ClearEditStarted(); });
}

void TcxDBDataProvider::PutFieldValue(int, const TcxCustomDataField& field, const TVariant& value) {
    TField* source = FieldOf(field);
    if (!source)
        return;
    if (source->IsLookup())
        DataSet()->SetFieldValues(source->Lookup().KeyFields, value);
    else
        source->SetValue(value);
}

// Handlers may write other fields, too, and make other texts of a value.
std::function<void()> TcxDBDataProvider::PutForNow(const TcxCustomDataField&,
                                                   const std::function<void()>& put) {
    const QPointer<TDataSet> dataSet = DataSet();
    const TDataSet::TEdits before = dataSet->Edits();
    put();
    if (!dataSet)
        return {};
    return [=, after = dataSet->Edits()] {
        if (dataSet)
            dataSet->TakeBack(before, after);
    };
}

// Searching rows that aren't loaded

bool TcxDBDataProvider::GridModeSearch(const QString& text, bool forward, bool fromNext) {
    const int item = Controller().Search().TypedItemIndex();
    if (!IsSourceOpen() || HasEditingRecord() || DataSet()->IsEmpty() || item == -1)
        return false;
    const auto matches = [&] {
        return SameTextOrPrefix(Controller().FilterDisplayText(Link_.ActiveRecord(), item), text, true);
    };
    const DestroyGuard gone(&Controller());
    if (!fromNext && matches()) {
        if (!gone.Fired())
            Controller().RefreshFocus();
        return true;
    }
    bool found = false;
    DoSilently([&] {
        SavePosition();
        found = SearchFrom(matches, forward, !fromNext);
        if (!found)
            RestorePosition();
    });
    if (!found || gone.Fired())
        return false;
    Controller().Selection().SyncSingleSelection();
    Controller().FlagChanges(vcLayout);
    return true;
}

// Steps on to a record that matches; once around when it may, back to where it began.
bool TcxDBDataProvider::SearchFrom(const std::function<bool()>& matches, bool forward, bool wraps) {
    const int count = DataSet()->RecordCount(), start = DataSet()->RecNo();
    const int reach = wraps ? count - 1 : forward ? count - start : start - 1;
    for (int i = 0; i < reach; ++i) {
        if (DataSet()->MoveBy(forward ? 1 : -1) == 0)
            forward ? DataSet()->First() : DataSet()->Last();
        if (matches())
            return true;
    }
    return false;
}

// Details

void TcxDBDataProvider::SetDetailPositioned(bool value) {
    const DestroyGuard gone(&Controller());
    if (const TcxCustomDataRelation* relation = Controller().OwningRelation(); value && relation)
        TcxDataControllerDetails::VisitDetailPath(*relation, [this](TcxCustomDataController& clone) {
            if (auto* other = qobject_cast<TcxDBDataController*>(&clone); other && other != &Controller())
                other->LoseFocusToOtherDetail();
        });
    if (!gone.Fired() && std::exchange(DetailPositioned_, value) != value)
        Controller().DetailActiveChanged(value);
}

// Whether what happens to the dataset's record concerns this one of several details.
bool TcxDBDataProvider::DetailPositionedForThis() const {
    const TcxDataControllerEditing& editing = Controller().Editing();
    if (!Controller().IsDetail() || Controller().DataModeController()->DetailInSQLMode || !FollowsFocus())
        return DetailPositioned_;
    if (InitiatingEdit_ || Adding_)
        return true;
    if (IsOther(&TcxDBDataProvider::InitiatingEdit_))
        return false;
    const bool isHere =
        Controller().CurrentRowIndex() != -1 || (editing.NewRowIsFocused() && InsertInProgress());
    return isHere && !IsOther(&TcxDBDataProvider::Adding_);
}

// Asked of the dataset without moving it: whoever edits the details goes on with it.
bool TcxDBDataProvider::SourceHasChildren(int record, int relationIndex) const {
    TcxDBDataController& master = Controller();
    const auto* relation =
        static_cast<const TcxDBDataRelation*>(master.Details().RelationList().RelationAt(relationIndex));
    const TcxDBDataController* level = relation->DetailLevel();
    if (!level)
        return TcxCustomDataProvider::SourceHasChildren(record, relationIndex);
    const QString names = level->MasterDetailKeyNames();
    const TVariant keys = relation->MasterKeyValues(record);
    bool hasChildren = true;
    if (master.OnDetailHasChildren) {
        master.OnDetailHasChildren(&master, record, relationIndex, names, keys, hasChildren);
        return hasChildren;
    }
    const TcxDBDataModeController& mode = *level->DataModeController();
    if (mode.GridMode() || mode.DetailInSQLMode)
        return true;
    if (!level->Provider().IsSourceOpen() || names.isEmpty())
        return false;
    const QString twice = names + ";" + names; // answers a list, also of nothing but Null
    return VarIsArray(level->DataSet()->Lookup(names, keys, twice));
}
