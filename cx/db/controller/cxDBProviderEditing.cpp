#include "Guards.h"
#include "cxDB.h"
#include "cxDBData.h"
#include "cxVariants.h"

// How records are edited, added and deleted through the dataset, and how the controller's own copy of them
// follows.

// Beginning and ending

bool TcxDBDataProvider::EditRecord(int) {
    if (!WhileAlive(&Controller(), [this] { StartEditing(); }) || !IsEditingFocused())
        return false;
    SetEditStarted();
    return true;
}

// While the row for new records has the focus, the dataset may be editing another record: the one at the
// cursor, or a new one of other details.
bool TcxDBDataProvider::IsEditingFocused() const {
    const bool isFollowed = EditingRecord() != cxNoEditingRecord;
    return HasEditingRecord() && (!Controller().Editing().NewRowIsFocused() ||
                                  (InsertInProgress() && (isFollowed || !Controller().IsDetail())));
}

void TcxDBDataProvider::StartEditing() {
    if (IsEditingFocused() || !WhileAlive(&Controller(), [this] { Controller().EndDetailEditing(); }))
        return;
    if (Controller().Editing().NewRowIsFocused())
        return InsertRecord();
    const TcxHeldValue<bool> begins(&Controller(), Begins_, true);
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

// Takes what the view's editor holds. With SmartRefresh the edited record is read again then.
void TcxDBDataProvider::FinishEditState() {
    if (Controller().IsDestroying())
        return;
    WhileAlive(
        &Controller(), [this] { Controller().UpdateEditData(); },
        [this] {
            if (SmartRefreshActive())
                Link_.RecordChanged(nullptr);
        },
        [this] { ClearEditStarted(); });
}

// What is being edited is saved first: its end would else be taken for that of the new record.
template <class TAdd>
void TcxDBDataProvider::Add(TAdd add) {
    if (!IsSourceOpen())
        return;
    WhileAlive(
        &Controller(), [this] { DataSet()->CheckBrowseMode(); },
        [&] {
            const TcxHeldValue<bool> begins(&Controller(), Begins_, true);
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
    if (FollowingInsert || !hasRecords)
        return;
    if (!GridModeActive() && Controller().IsDetail() && !DetailPositionedForThis())
        return Controller().RefreshFocus(); // the new record is among other details
    const int edited = EditingRecord();
    if (Controller().Editing().IsNewRowRecord(edited) ||
        (edited >= 0 && RecordId(edited) == DataSet()->RowId())) // the controller has it already
        return RememberEditedRecord();
    if (!Begins_ && !Controller().Editing().NewRowIsFocused())
        Cursor_.clear(); // another control has begun it: once it ends, the focus returns to the cursor
    const TcxHeldValue<bool> inserting(&Controller(), FollowingInsert, true);
    AddRecord(AtSourceEnd());
}

void TcxDBDataProvider::InitNewRecord(int record, const TVariant& groupValues) {
    const bool isOwn = Begins_; // else it is in none of the groups here
    const bool wasWanted = isOwn || AnotherBegins();
    const bool hasMaster = (isOwn || IsOfOnlyMaster()) && Controller().IsDetailClone() &&
                           !VarIsEmpty(Controller().MasterKeyValues()) &&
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
            [this] { DataSet()->ClearModified(); }); // if the user adds nothing, the new record is cancelled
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

// The view hears of all this at once: between the steps the new record would be in no row.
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

// Bookmarks, as saving an edited record and each deletion may change the numbers of the others.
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
    // VarToStr would write midnight, which is 0, as a date.
    const bool isTime = source->DataType() == ftTime && !isText && !VarIsNull(value);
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

// The function that it answers restores all fields that haven't been written since, as handlers of `put` may
// write others, too.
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
