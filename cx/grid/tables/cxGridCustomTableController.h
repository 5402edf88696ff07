#pragma once

#include "cxGridController.h"
#include "cxGridEditing.h"
#include "cxGridHotCell.h"

// The user's way through the records of a view: focus, scrolling, keys and mouse. The data controller alone
// says which row has the focus; this one says which item.
class TcxCustomGridTableController : public TcxCustomGridController {
public:
    explicit TcxCustomGridTableController(TcxCustomGridTableView& view);

    TcxCustomGridTableView& View() const { return View_; }
    TcxGridEditingController& Editing() { return Editing_; }

    TcxCustomGridRecord FocusedRecord() const;
    TcxCustomGridTableItem* FocusedItem() const { return FocusedItem_; }
    bool MoveFocusToRow(int rowIndex); // false: it may not leave, or the view has gone
    bool PutFocusedItem(TcxCustomGridTableItem* item);
    bool StepFocusedItem(bool forward);

    // What keys and navigator do, see cxGridTableCommands.cpp
    void MoveToFirstRecord();
    void MoveToLastRecord();
    void StepToPriorRecord();
    void StepToNextRecord();
    void PageForward();
    void PageBackward();
    void AddNewRecord(bool append); // else before the focused one
    void DeleteWithConfirmation();
    bool AppendAllowed() const;
    bool InsertAllowed() const;
    bool DeleteAllowed() const;
    bool CellEditingAllowed() const;

    int TopRecordIndex() const { return TopRecordIndex_; }
    void StoreTopRecordIndex(int index);
    void ScrollRecordIntoView(int rowIndex);

    void HandleMouseDown(TMouseButton button, TShiftState shift, const TcxGridHitTest& hit) override;
    void HandleMouseUp(TMouseButton button, TShiftState shift, const TcxGridHitTest& hit) override;
    void HandleMouseMove(TShiftState shift, const TcxGridHitTest& hit) override;
    void MouseLeftSite() override;
    void HandleKeyDown(int& key, TShiftState shift) override;
    void HandleKeyPress(QChar& key) override;
    bool TakesDialogKey(int key, TShiftState shift) const override;
    bool HoldsFocusInEditor() const override { return Editing_.HasFocus(); }
    void CloseEditing() override { Editing_.Close(/*accept*/ true); }

    // How a header or a button is to look.
    const TcxGridHotCell& HotCell() const { return HotCell_; }
    virtual TcxGridCellState StateOf(const TcxGridHitTest&) const { return TcxGridCellState::Normal; }

    void FocusedRowMoved(); // by the data
    void ItemLeaves(TcxCustomGridTableItem* item);

private:
    int RowsSeen() const; // whole

    TcxCustomGridTableView& View_;
    TcxGridEditingController Editing_;
    TcxGridHotCell HotCell_{View_};
    QPointer<TcxCustomGridTableItem> FocusedItem_;
    int TopRecordIndex_ = 0;
};
