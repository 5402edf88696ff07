#pragma once

#include "WholeCharacters.h"
#include "cxGridController.h"
#include "cxGridEditing.h"
#include "cxGridHotCell.h"
#include "cxGridLeaving.h"
#include "cxGridRecordDragging.h"
#include "cxGridRecordSelection.h"
#include "cxGridRecordWay.h"

class TcxGridDataCells;

// The user's way through the records of a view: focus, scrolling, keys and mouse. The data controller alone
// says which row has the focus; this one says which item.
//
//   cxGridCustomTableController.cpp   focus of rows, items and the view
//   cxGridLeaving.cpp                 what becomes of the editor and the edited record
//   cxGridTableCommands.cpp           what keys and navigator do with records
//   cxGridTableKeys.cpp               keys, also for finding records by typing
//   cxGridTableMouse.cpp              presses, clicks and pulls
//   cxGridTableScrolling.cpp          which records are seen
class TcxCustomGridTableController : public TcxCustomGridController {
public:
    explicit TcxCustomGridTableController(TcxCustomGridTableView& view);

    TcxCustomGridTableView& View() const { return View_; }
    TcxGridEditingController& Editing() { return Editing_; }
    TcxGridRecordSelection& Selection() { return Selection_; }

    // Focus. False: it couldn't be moved, or the view has gone.
    TcxCustomGridRecord FocusedRecord() const; // may be the row for a new record
    qint64 FocusedRecordId() const;            // cxNewRowId: no stored record, or a group
    TcxCustomGridTableItem* FocusedItem() const { return FocusedItem_; }
    bool FocusRecord(const TcxCustomGridRecord& record); // of any view of the grid
    bool MoveFocusToRow(int rowIndex);
    bool PutFocusedItem(TcxCustomGridTableItem* item);
    void FocusByDefault(TcxCustomGridTableItem* item); // though neither the user nor a program chose it
    bool StepFocusedItem(bool forward) { return FocusItemBehind(FocusedItem_, forward); } // in the record
    bool AdvanceFocusedCell(bool forward); // as Tab does: into other records, where the options allow it
    bool FocusEdgeItem(bool last) { return FocusItemBehind(nullptr, /*forward*/ !last); }
    TcxCustomGridTableItem* FocusableItemBeside(const TcxCustomGridTableItem* item) const; // null: none
    void RepaintFocusedCell(const TcxCustomGridTableItem* item);
    bool Leave(TcxGridLeave left); // false: the editor's text can't be taken, or the view has gone

    // What keys and navigator do
    void MoveToFirstRecord(bool select = true);
    void MoveToLastRecord(bool select = true);
    void StepToPriorRecord() { StepRecord(/*forward*/ false, /*select*/ true); }
    void StepToNextRecord() { StepRecord(/*forward*/ true, /*select*/ true); }
    bool StepRecord(bool forward, bool select); // false: there is none
    void PageForward(bool select = true) { MoveByPage(/*forward*/ true, select); }
    void PageBackward(bool select = true) { MoveByPage(/*forward*/ false, select); }
    void AddNewRecord(bool append); // else before the focused one
    void DeleteWithConfirmation();
    bool AppendAllowed() const;
    bool InsertAllowed() const;
    bool DeleteAllowed() const;
    bool CellEditingAllowed() const;
    bool HasFocusedCells() const; // false: on a group, or where only whole records get the focus
    bool IsInEmptyNew() const;    // a new record into which nothing was put

    // Scrolling
    int TopRecordIndex() const { return TopRecordIndex_; }
    void StoreTopRecordIndex(int index);
    void ScrollRecordIntoView(int rowIndex);
    virtual void ScrollItemIntoView(TcxCustomGridTableItem* item); // its cell in the focused record
    void ScrollRecords(TScrollCode code, int& position);           // as a scroll bar tells it
    void ScrollByRecords(bool forward);
    virtual void ScrollByLine(bool forward) { ScrollByRecords(forward); } // what an arrow of the bar does
    void ScrollByPage(bool forward);
    virtual TcxScrollDirection DragScrollDirectionAt(const TcxGridHitTest& hit) const;
    virtual void ScrollStep(TcxScrollDirection direction); // repeated while a drag rests at an edge
    int ScrollPosition() const;
    int ScrollRange() const;
    bool ScrollsBeyondRows() const; // to records that aren't loaded, or with the cursor
    void SetScrollPosition(int position);

    void HandleMouseDown(TMouseButton button, TShiftState shift, const TcxGridHitTest& hit) override;
    void HandleMouseUp(TMouseButton button, TShiftState shift, const TcxGridHitTest& hit) final;
    void HandleMouseMove(TShiftState shift, const TcxGridHitTest& hit) override;
    void MouseLeftSite() override;
    std::optional<TcxGridCellHint> HintAt(const TcxGridHitTest& hit) const override;
    void HandleKeyDown(int& key, TShiftState shift) final;
    void HandleKeyPress(QChar& key) override;
    bool TakesText() const override;
    void ComposingBegins() override;
    bool TakesDialogKey(int key, TShiftState shift) const override;
    bool IsGridKeyWhileEditing(int key) const;

    bool HoldsFocusInEditor() const override { return Editing_.HasFocus(); }
    bool GivesUpEditAt(const TcxGridHitTest& hit) const override;
    bool IsTyping() const override { return Editing_.IsTyping(); }
    void RefuseTyping() override { Editing_.RefuseTyping(); }
    bool KeepsStill() const { return KeepsStill_; }
    void SiteGotFocus() override;
    void SiteLostFocus() override;
    void ViewGotFocus() override;
    void ViewLostFocus() override;
    void CloseEditing() override; // of the cell and of the record
    void DetailViewFocused(TcxCustomGridView& detail) override;

    void GridDragStarting() override;
    void GridDragEnded(bool accepted) override;
    void DragStarting() override;
    bool AllowsDragAt(const TcxGridHitTest& hit) const override { return bool(hit.Record); }
    void ChooseDragCursor(TDragObject& object) override;
    void DragOver(QObject* source, const TcxGridHitTest& hit, TDragState state, bool& accept) override;
    void DragDropped(QObject* source, const TcxGridHitTest& hit) override;
    void DragEnded(QObject* target) override;
    TcxCustomGridRecord DragHighlightedRecord() const { return Dragging_.HighlightedRecord(); }

    const TcxGridHotCell& HotCell() const { return HotCell_; }

    void FocusedRowMoved(bool scrolls); // by the data
    virtual void LayoutReplaced();
    virtual void SeenFirst(); // after the first layout
    void DataChanged() { Editing_.ReloadValue(); }
    virtual void ViewGoes();
    void SiteSeen() override { Editing_.RecordSeen(); }
    void SiteGoes() override { Editing_.Discard(); }
    void ItemLeaves(TcxCustomGridTableItem* item);

protected:
    virtual void HandleKey(int& key, TShiftState shift);
    // True: it has opened a cell, or was refused that.
    virtual bool HandleRelease(TMouseButton button, TShiftState shift, const TcxGridHitTest& hit);
    virtual bool IsRecordMovingKey(int key, bool focusMoved) const; // the selection follows the focus
    TcxGridHitTest HitUnderMouse() const;                           // in the current picture
    virtual bool MakeHitCell(TcxGridDataCells& cells, const TcxGridHitTest& hit) const; // of a value
    virtual std::vector<TcxCustomGridTableItem*> ItemsInFocusOrder() const; // as Tab leads through a record
    bool ItemIsChosen() const { return ItemIsChosen_; }

private:
    bool IsInRow(int rowIndex) const;
    bool GoToRow(int rowIndex);
    bool FocusItemBehind(const TcxCustomGridTableItem* item, bool forward);
    bool PassEndOfNewItemRow();
    TcxGridRecordMark MarkBesideFocused(bool forward) const;
    bool ConfirmsDeletion(bool several);
    void MoveByPage(bool forward, bool select);

    void HandleRecordKey(int& key, TShiftState shift);
    void CancelRecord();
    TcxCustomGridTableItem* SearchedItem() const;
    void HandleSearchKey(int& key, TShiftState shift);
    bool SearchesByTyping() const; // else typing edits
    bool Search(const QString& text);
    bool TypeIntoSearch(QChar key);

    bool HoldsPressedRecord() const { return PressedId_ == FocusedRecordId(); }
    bool ClickCell(TMouseButton button, TShiftState shift, const TcxGridHitTest& press, TPoint point);
    bool CellClickHandled(TMouseButton button, TShiftState shift, TcxGridHitTest clicked);
    bool MakeCell(TcxGridDataCells& cells, const TcxCustomGridRecord& record,
                  TcxCustomGridTableItem* item) const;
    void EditPressedCell(const TcxGridHitTest& press, TShiftState shift, TPoint point);
    void ToggleRecord(TcxCustomGridRecord record);
    void PullFocus(const TcxGridHitTest& hit);
    void PullFocusTo(const std::function<void()>& focus);
    void StopPulling();

    int RowsSeen() const;                                           // only those that are seen whole
    void OpenRecord(TcxCustomGridRecord record, bool deep = false); // its details, or the rows of a group
    void ScrollRowIntoView(int rowIndex);
    void ScrollTo(int topRow);

    TcxCustomGridTableView& View_;
    TcxGridEditingController Editing_;
    TcxGridRecordSelection Selection_;
    TcxGridRecordDragging Dragging_;
    TcxGridHotCell HotCell_{View_};
    QPointer<TcxCustomGridTableItem> FocusedItem_;
    bool ItemIsChosen_ = false; // by the user or the program
    int TopRecordIndex_ = 0;

    bool FollowsFocus_ = true;  // scrolls to the focused record; not to one that is left, or for a detail
    bool KeepsStill_ = false;   // a press, or the loss of the keys: opens no editor, and scrolls no master
    bool SwallowsChar_ = false; // the key was handled: ignore its character
    TTypedCharacter SearchedCharacter_;
    TcxGridHitTest Press_;
    std::optional<qint64> PressedId_; // of the record that the press has focused
    bool OpensLater_ = false;         // the press was a single one on the focused cell
    std::optional<TPoint> PulledTo_;  // while the focus follows the mouse
    Owned<TTimer> PullTimer_;         // while the mouse is outside of the records
};
