#pragma once

#include "cxDataExpanding.h"
#include "cxDataGroups.h"
#include "cxDataSelection.h"
#include "cxRecordList.h"
#include "cxRecordOrder.h"

#include <limits>
#include <memory>

// What is focused, by its row and by its record, so that it can be found again when rows move.
struct TcxDataFocusingInfo {
    static constexpr int DataRow = std::numeric_limits<int>::max();

    int RowIndex = -1;
    int RecordIndex = -1; // of a group row its first record
    int Level = -1; // of a group row its level, else DataRow, however many levels there are; -1: not known
    bool Touched = false; // the record must be reported even when its number is the same

    bool IsDataRow() const { return Level == DataRow; }
    bool IsGroupRow() const { return Level != -1 && Level != DataRow; }
    bool SameRecord(const TcxDataFocusingInfo& other) const {
        return Level == other.Level && RecordIndex == other.RecordIndex;
    }
};

// What is shown of the records: filtered, sorted and grouped, with focus and selection. Changes are only
// noted; one pass then rebuilds what they call for and tells the controller once.
class TcxCustomDataControllerInfo {
public:
    explicit TcxCustomDataControllerInfo(TcxCustomDataController& controller);
    ~TcxCustomDataControllerInfo();
    TcxCustomDataControllerInfo(const TcxCustomDataControllerInfo&) = delete;
    TcxCustomDataControllerInfo& operator=(const TcxCustomDataControllerInfo&) = delete;

    TcxCustomDataController& Controller() const { return Controller_; }

    void BeginUpdate() { ++LockCount_; }
    void EndUpdate();
    void ApplyChanges(); // unless locked
    bool IsLocked() const { return LockCount_ > 0 || Updating_; }

    // Requests. Those called notes wait for the next pass, the others start it unless locked.
    void RequestDataRefresh();    // all records may have changed
    void RequestRecordsRefresh(); // only those touched
    void TouchRecord(int record); // a note
    void TouchAllRecords() { AllTouched_ = true; }
    bool MayHaveChanged(int record) const; // since the last pass; to be asked at the start of one
    void RequestFocusRefresh();
    void RequestSummaryRefresh(bool onlyTexts);
    void NoteExpandingChange();                         // a note
    void NoteRecordsChanged(bool focusedRecordTouched); // a note

    // Records came or went; notes.
    void RecordInserted(int record);
    void RecordDeleted(int record);
    void RecordMoved(int record, int to);
    void RecordsAppended(int oldCount, int newCount);
    void RecordsCut(int newCount);

    // Sorting and grouping.
    const TcxSortingFieldList& SortingFields() const { return SortingFields_; }
    const TcxGroupingFieldList& GroupingFields() const { return GroupingFields_; }
    bool IsGrouped() const { return GroupingFields_.Count() > 0; }
    void ChangeSortOrder(TcxCustomDataField* field, TcxDataSortOrder order);
    void MoveSortingField(TcxCustomDataField* field, int index);
    void ClearSorting(bool keepGrouped);
    void ChangeGroupIndex(TcxCustomDataField* field, int index);
    void DropField(TcxCustomDataField* field);
    void FieldChanged(TcxCustomDataField* field); // its values changed, or the way they compare
    // The order of the last pass: first by the fields of the groups, in the order of their levels.
    const TcxRecordOrder& Order() const { return Order_; }

    // The records that are shown, in their order. A position is an index into it.
    int RecordListCount() const { return Records().Count(); }
    int RecordListItem(int position) const; // -1 when there is none, or it has gone since the last pass
    int RecordListIndexOf(int record) const;
    // For many questions at once: the position of every stored record, -1 for those not shown.
    std::vector<int> RecordPositions() const;

    // Rows.
    int RowCount() const;
    TcxRowInfo GetRowInfo(int rowIndex) const;
    int RowIndexOfRecord(int record, bool makeVisible);
    void ValidateRowIndex(int rowIndex) const; // EcxInvalidDataControllerOperation "RowIndex out of range"

    // Focus. A row below 0 removes it. The controller is asked first, and may post what is being edited; the
    // focus then goes to the record that stood in that row.
    void FocusRow(int rowIndex, bool force = false); // force: without asking the controller
    void FocusRecordLater(int record);               // when it has its row, after the next pass
    // The record that has the focus or will get it; its number is another one once all were read again.
    qint64 RecordIdToFocus() const;
    void FocusRecordWithId(qint64 id);
    void FocusGroupAgain(int group); // that had the focus before the groups were built anew; -1: it has gone
    int FocusedRowIndex() const { return Focusing_.RowIndex; }
    int FocusedRecordIndex() const;
    bool IsFocusing() const { return FocusChanges_ > 0; }
    const TcxDataFocusingInfo& Focusing() const { return Focusing_; }
    const TcxDataFocusingInfo& PrevFocusing() const { return PrevFocusing_; }
    void FocusReported(); // to be called when the view has been told of the focus
    void MarkFocusTouched() { PrevFocusing_.Touched = true; }

    // Selection of several rows.
    TcxDataSelection& Selection() const;
    void ChangeRowSelected(int rowIndex, bool select);
    void ClearSelection();
    bool IsRowSelected(int rowIndex) const;
    void RemapSelectionByRecord(); // updates the row indexes in the selection
    void DropRemovedRecordsFromSelection();

    // Groups.
    TcxDataGroups& Groups() { return Groups_; }
    const TcxDataGroups& Groups() const { return Groups_; }
    TcxDataExpandingInfos& Expanding() { return Expanding_; }
    bool CanChangeExpanding() const;
    void ChangeExpanding(int rowIndex, bool expanded, bool recursive);
    void ChangeAllExpanding(bool expanded, bool recursive);

private:
    enum TChange : unsigned {
        ciRebuild = 0x001, // filter the records that were touched, or all
        ciRegroup = 0x002,
        ciResort = 0x004,
        ciFocus = 0x008,     // another row or record is focused
        ciLayout = 0x010,    // the view shows the same rows in another way
        ciExpanding = 0x020, // groups were expanded or collapsed
        ciRefocus = 0x040,   // find the row of the record that is to be focused
        ciSelection = 0x080,
        ciData = 0x100,    // work out the summaries
        ciRecords = 0x200, // records came or went, perhaps the focused one
        ciRows = ciRebuild | ciRegroup | ciResort | ciExpanding, // rows may move
    };

    // The update pass.
    void Update();
    void BuildRows(unsigned changes);
    bool RecordsMayChangeGroup() const;
    bool BuildRecordList(unsigned changes);
    void FillRecordList();
    void FilterRecordList();
    bool PassesFilters(int record) const;
    void SortRecordList();
    bool PlaceTouchedRecords();
    void PutRecord(int record);
    bool KeepsPlace(int record) const;
    void FocusTopRowIfResorted();
    void RecalculateSummaries();
    void ReportChanges();
    void ShowUngrouped();
    void ClearWholeSelection();
    int HeldRecord() const;
    int CompareRows(int record1, int record2) const;
    std::vector<int> TouchedRecords() const;

    const TcxRecordList& Records() const;
    void SyncRecordNumbers() const;
    void SyncFocus(const TcxNewRecordNumbers& numbers) const;
    void SyncSelection(const TcxNewRecordNumbers& numbers) const;

    template <class F>
    void ChangeGroups(const F& change);
    void FollowExpanding(bool expanded);
    void ForgetLaterFocus();
    void ChangeFocusedRow(int rowIndex, bool force);
    bool AskForRow(int& rowIndex);
    bool ShowsFocusedRecord() const;
    int FocusingLevelOf(int rowIndex) const;
    int LocateFocusedRow(bool afterCollapse);
    int LocateRow(int record, int level, bool afterCollapse);
    void SyncFocusedRow();
    void RefreshSelectionRows();
    bool HasRecords(int rowIndex) const;

    TcxCustomDataController& Controller_;
    int LockCount_ = 0;
    unsigned Changes_ = 0;  // to be worked off
    unsigned Reported_ = 0; // worked off and to be reported
    bool Updating_ = false;
    bool SelectionRowsMoved_ = false; // as groups were expanded or collapsed
    int FocusChanges_ = 0;

    // Record numbers are kept as they were when noted, and Shifts_ has the changes since; SyncRecordNumbers
    // applies them when a number is asked for.
    mutable TcxRecordList RecordList_;
    mutable TcxRecordShifts Shifts_;
    mutable std::vector<TcxRecordShifts::TNote> Touched_;
    mutable TcxDataFocusingInfo Focusing_;
    bool AllTouched_ = true;
    bool OrderChanged_ = true;

    TcxDataFocusingInfo PrevFocusing_;
    TcxSortingFieldList SortingFields_;
    TcxGroupingFieldList GroupingFields_;
    TcxRecordOrder Order_;
    TcxDataGroups Groups_;
    TcxDataExpandingInfos Expanding_;
    std::unique_ptr<TcxDataSelection> Selection_;
};
