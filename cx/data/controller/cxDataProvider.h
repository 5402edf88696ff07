#pragma once

#include "cxDataTypes.h"
#include "cxExternalDataSource.h"

class TcxCustomDataController;
class TcxCustomDataField;

// Connects the controller to the source of its records, and keeps the state of the edited record. This class
// works on the controller's own storage or on an external source; descendants override what concerns the
// source.
class TcxCustomDataProvider {
public:
    explicit TcxCustomDataProvider(TcxCustomDataController& controller) : Controller_(controller) {}
    virtual ~TcxCustomDataProvider();
    TcxCustomDataProvider(const TcxCustomDataProvider&) = delete;
    TcxCustomDataProvider& operator=(const TcxCustomDataProvider&) = delete;

    TcxCustomDataController& Controller() const { return Controller_; }

    // The source and its cursor.
    virtual bool GridModeActive() const { return false; } // only some records around the cursor are loaded
    virtual bool IsSourceOpen() const { return false; }
    virtual bool FollowsFocus() const { return false; }
    virtual bool CanProvideData() const { return Source_ != nullptr; }
    virtual bool IsStructureAvailable() const { return false; }
    virtual bool AtSourceStart() const { return true; }
    virtual bool AtSourceEnd() const { return true; }
    virtual void StepFirst() { FieldsRecreated = false; }
    virtual void StepPrior() {}
    virtual void StepNext() {}
    virtual void StepLast() {}
    virtual void StepBy(int distance) { Q_UNUSED(distance) }
    virtual void ScrollBuffer(int distance) { Q_UNUSED(distance) }
    virtual bool HasRecordsBeyond(bool forward) const { // those that are loaded
        Q_UNUSED(forward)
        return false;
    }
    virtual void SavePosition() {}
    virtual void RestorePosition() {}
    void LocateStarted() { ++LocateCount_; }
    void LocateFinished() { --LocateCount_; }
    void DoLocating(const std::function<void()>& act);
    bool IsLocating() const { return LocateCount_ > 0; }
    virtual void DoSilently(const std::function<void()>& act); // nobody hears what it does to the source
    bool IsLocked() const { return Silent_; }
    virtual int SourceFocusedRecord() const { return -1; }
    // Identifies a record while it moves. Only with HasLastingIds() is the id still the same after all
    // records were read again.
    virtual qint64 RecordId(int record) const;
    virtual int RecordWithId(qint64 id, int expected); // -1: it has gone; loads the record if need be
    virtual bool HasRecordWithId(qint64 id) const;
    virtual bool HasLastingIds() const { return false; }
    virtual void ReadGridModeRecords() {}
    // Calls `read` for each record, while the source's cursor stays at the edited one.
    virtual void ReadBesideEdit(const std::function<void()>& read) { Q_UNUSED(read) }
    virtual std::unique_ptr<TcxValueDefReader> MakeValueReader();
    virtual void AfterRecordStored(int record) { Q_UNUSED(record) }

    // Values that are not in the storage.
    virtual TVariant SourceValue(int record, const TcxCustomDataField& field) const;
    virtual QString SourceDisplayText(int record, const TcxCustomDataField& field) const;
    virtual void PutSourceValue(int record, const TcxCustomDataField& field, const TVariant& value);
    virtual void PutSourceDisplayText(int record, const TcxCustomDataField& field, const QString& text);
    virtual TVariant LinkedValue(int record, const TcxCustomDataField& field) const;
    virtual QString LinkedDisplayText(int record, const TcxCustomDataField& field) const;
    int CompareRecordValues(int record1, int record2, const TcxCustomDataField& field) const;
    int SourceCompareValues(int record1, int record2, const TcxCustomDataField& field) const;

    // An external source.
    virtual bool AcceptsExternalSource() const { return true; }
    TcxExternalDataSource* ExternalSource() const { return Source_; }
    void SetExternalSource(TcxExternalDataSource* source); // not owned
    void SourceGone();
    bool SourceSupportsKeys() const;
    virtual bool SourceHasChildren(int record, int relation) const;
    TVariant SourceRecordKey(int record) const;
    int SourceAppendRecord();
    int SourceInsertRecord(int record);
    void SourceDeleteRecord(int record);
    void SourceChangeRecordCount(int count);
    void SourceLoadRecords();
    int RecordHandleOf(int record) const;
    int RecordOfHandle(int handle) const; // -1 when no record has it
    int StoreHandle(int handle);          // the number of the new record

    // The source reports.
    virtual void SourceActiveChanged(bool active);
    virtual void SourceDataChanged(TcxDataChangeKind kind, int itemIndex, int record);
    virtual void SourceScrolled(int distance);
    virtual void SourceLayoutChanged(int kind);

    // What may be done.
    virtual bool ModifyAllowed() const { return true; } // editing and adding records
    virtual bool DeleteAllowed() const;

    // The record being edited.
    virtual bool HasEditingRecord() const { return EditingRecord_ != cxNoEditingRecord; }
    virtual bool InsertInProgress() const { return HasEditingRecord() && New_ != TNewRecord::None; }
    bool IsInsertOfUser() const { return InsertInProgress() && New_ == TNewRecord::OfUser; }
    virtual bool IsEditStarted() const { return EditStarted_; } // the view's editor has yet to give its value
    virtual bool RecordModified() const { return Modified_; }
    int EditingRecord() const { return EditingRecord_; }
    // While a record is edited it keeps its row: before the next neighbour, or behind all others.
    int PreviousNeighbour() const { return PreviousNeighbour_; }
    int NextNeighbour() const { return NextNeighbour_; }
    // It keeps its group, too: for grouping, a copy from before the edit stands in for it.
    int GroupedAs(int record) const {
        return record >= 0 && record == EditingRecord_ && SavedRecord_ != 0 ? SavedRecord_ : record;
    }
    int SavedRecord() const { return SavedRecord_; }
    // The record that the row for new records has just become, until its post has ended; else -1.
    int InsertedRecord() const { return InsertedRecord_; }

    virtual bool EditRecord(int record);
    virtual void StartEditing();
    void EditingStarted(); // the focused record is being edited from now on; a source may report it, too
    virtual void AppendRecord() { AddRecord(true); }
    virtual void InsertRecord() { AddRecord(false); }
    virtual void AddRecord(bool append);
    virtual void InitNewRecord(int record, const TVariant& groupValues);
    virtual void PostEditing();
    virtual void CancelEditing();
    virtual void FinishEditState();
    virtual void ResetEditing();
    virtual void DeleteFocused();
    virtual void RemoveRecordList(const std::vector<int>& records); // in ascending order
    virtual void RemoveSelectedRows();

    virtual TVariant ReadEditValue(int record, const TcxCustomDataField& field, TcxEditedForm form) const;
    virtual bool PutEditValue(int record, const TcxCustomDataField& field, TcxEditedForm form,
                              const TVariant& value);
    virtual void PutFieldValue(int record, const TcxCustomDataField& field, const TVariant& value);
    virtual std::function<void()> PutForNow(const TcxCustomDataField& field,
                                            const std::function<void()>& put);

    void SetEditStarted() { EditStarted_ = true; }
    void ClearEditStarted() { EditStarted_ = false; }
    void SetModifiedFlag() { Modified_ = true; }

    // The numbers of records changed.
    void RecordInserted(int record);
    void RecordDeleted(int record);
    void RecordMoved(int record, int to);
    void RecordsCut(int count); // all records from this number on have gone
    void InternalRecordsCleared() { SavedRecord_ = 0; }
    void ForgetInsertedRecord() { InsertedRecord_ = -1; }

    bool Grouped = false;          // the controller groups its records
    bool FieldsRecreated = false;  // the source made its fields anew
    bool DataChangeLocked = false; // a change is the provider's own
    bool FollowingInsert = false;  // the controller gets the new record that its source has
    bool UserInserting = false;    // a record that is begun now is the user's

protected:
    void SaveEditingCopy(int record);
    void FreeSavedRecord();

    int EditingRecord_ = cxNoEditingRecord;
    int PreviousNeighbour_ = cxNoEditingRecord;
    int NextNeighbour_ = cxNoEditingRecord;
    int InsertedRecord_ = -1;

private:
    TcxExternalDataSource& AskSource() const;
    void LeaveSource();
    int FirstRecordFrom(int row, int step) const;
    int NeighbourOfNewRecord(bool append) const;
    void PlaceNewRecord(bool append, int neighbour);
    void MakeNewRecord(bool append);
    bool PostNewRow();
    void ForgetNeighbour(int& neighbour);
    void RemovePreserving(const std::function<void()>& remove);
    int AnnounceDeletion(int record);

    enum class TNewRecord { None, OfProgram, OfUser };

    TcxCustomDataController& Controller_;
    TcxExternalDataSource* Source_ = nullptr;
    int SavedRecord_ = 0; // a copy of the edited record before the edit, or of a new one's neighbour
    int LocateCount_ = 0;
    bool Silent_ = false;
    TNewRecord New_ = TNewRecord::None; // who began the record that is being inserted
    bool EditStarted_ = false;
    bool Modified_ = false;
};
