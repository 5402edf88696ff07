#pragma once

#include "Variant.h"

class TcxCustomDataController;

// The selected rows of a controller: several, or the focused one.
class TcxDataControllerSelection {
public:
    explicit TcxDataControllerSelection(TcxCustomDataController& controller) : Controller_(controller) {}
    virtual ~TcxDataControllerSelection() = default;
    TcxDataControllerSelection(const TcxDataControllerSelection&) = delete;
    TcxDataControllerSelection& operator=(const TcxDataControllerSelection&) = delete;

    bool MultiSelect() const { return MultiSelect_; }
    void SetMultiSelect(bool value);

    int SelectedRowCount() const;
    virtual int SelectedRowIndex(int index) const; // -1: not shown now
    int SelectedRecordAt(int index) const;         // of a group its first one; -1 when there is none
    virtual TVariant SelectionKey(int index) const;
    bool IsRowSelected(int rowIndex) const;

    void ChangeRowSelection(int rowIndex, bool selected);
    void SelectRows(int fromRow, int toRow);
    virtual void SelectAllRows();
    virtual void SelectToRow(int rowIndex, bool keepSelection); // from the anchor
    void SelectFocusedRowOnly();
    void SelectFocusedRowIfMulti();
    void ClearSelection();

    virtual int SelectionAnchorRow() const;
    virtual bool HasSelectionAnchor() const;
    virtual void ChangeSelectionAnchor(int rowIndex);

    void ChangeFocusedRowSelected(bool value); // of single selection
    void SyncSingleSelection();                // the focused row has another index now
    void TellChange();                         // to the view

private:
    TcxCustomDataController& Controller_;
    bool MultiSelect_ = false;
    bool FocusedRowSelected_ = true;
    int ToldCount_ = 0, ToldRow_ = -1; // of the selection that the view knows
};
