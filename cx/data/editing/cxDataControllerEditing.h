#pragma once

#include "cxDataTypes.h"

#include "Variant.h"

#include <functional>

class TcxCustomDataController;
class TcxCustomDataProvider;

// Editing the records of a controller as its views do it: the focused record, or the row for new records,
// which is no record before it is posted.
class TcxDataControllerEditing {
public:
    explicit TcxDataControllerEditing(TcxCustomDataController& controller) : Controller_(controller) {}

    void AppendNew();
    void InsertNew();
    void StartEditing();
    void PostEditing();
    void CancelEditing();
    void FinishEditing(); // takes the value that the view's editor holds
    void DeleteFocusedRow();
    void DeleteSelectedRows();

    bool CanEditItem(int itemIndex); // begins the editing when it can
    bool PutEditValue(int itemIndex, const TVariant& value, TcxEditedForm form);
    // Calls `put`, which sets the item's value, and answers a function that takes this back; an empty one
    // when nothing is being edited.
    std::function<void()> PutForNow(int itemIndex, const std::function<void()>& put);
    TVariant EditedValue(int itemIndex, TcxEditedForm form) const;
    int EditingRecordIndex() const;
    int RecordIndexToEdit() const; // the record that an edit would begin with
    TcxEditCapabilities EditCapabilities() const;
    TcxEditStateFlags EditStateFlags() const;
    bool InEditState() const;

    void EnableNewRow(bool value);
    bool NewRowEnabled() const { return NewRowEnabled_; }
    void SetNewRowFocused(bool value);
    bool NewRowIsFocused() const;
    int NewRowRecordIndex() const; // a scratch record, below 0
    bool IsNewRowRecord(int record) const;

    // For the other parts of the controller.
    void DropNewRowRecord();
    void ForgetNewRowRecord() { NewRowRecord_ = 0; } // the storage dropped it
    void ForgetNewRowFocus();                        // a row has the focus now

private:
    TcxCustomDataProvider& Provider() const;
    void Delete(bool selected, const std::function<void()>& remove);
    int NextRowThatStays(bool selected) const;

    TcxCustomDataController& Controller_;
    mutable int NewRowRecord_ = 0; // 0: not made yet
    bool NewRowEnabled_ = false, NewRowFocused_ = false;
};
