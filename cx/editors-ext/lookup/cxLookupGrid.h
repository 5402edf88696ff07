#pragma once

#include "Timers.h"
#include "cxControls.h"
#include "cxCustomDataController.h"
#include "cxLookupGridColumns.h"
#include "cxLookupGridLayout.h"
#include "cxLookupGridOptions.h"
#include "cxRecordMark.h"

// A list with several columns and headers, whose cells are painted by editors. It stands alone, or is what an
// editor drops down: then it follows the mouse and leaves the focus to the editor.
//
//   cxLookupGrid.cpp             columns, data, changes
//   cxLookupGridNavigation.cpp   keys, mouse, scrolling
//   cxLookupGridPainting.cpp     headers and cells
class TcxCustomLookupGrid : public TcxControl {
    Q_OBJECT

public:
    using TCloseUpEvent = TEvent<TcxCustomLookupGrid*, bool>;

    Q_INVOKABLE TcxCustomLookupGrid() = default;
    void Create(TComponent* owner) override;
    void Loaded() override;

    TcxLookupGridColumns* Columns() const { return Columns_.get(); }
    void SetColumns(const TcxLookupGridColumns* columns) { Columns_->Assign(columns); }
    TcxLookupGridOptions* Options() const { return Options_.get(); }
    void SetOptions(const TcxLookupGridOptions* options) { Options_->Assign(options); }
    TcxCustomDataController* DataController() const { return DataController_.get(); }
    bool IsPopup() const { return IsPopup_; }
    void SetIsPopup(bool isPopup);

    // Changes between the two are shown once, at the end.
    void BeginUpdate();
    void EndUpdate();
    template <class F>
    void ChangeAtOnce(F change) {
        const DestroyGuard guard(this);
        BeginUpdate();
        InAnyCase(change, [&] {
            if (!guard.Fired())
                EndUpdate();
        });
    }
    void Changed();

    // Rows and focus. -1: none
    int RowCount() const { return DataController_->RowTotal(); }
    int FocusedRowIndex() const { return DataController_->CurrentRowIndex(); }
    void SetFocusedRowIndex(int row) { DataController_->MoveToRow(row); }
    TcxLookupGridColumn* FocusedColumn() const { return FocusedColumn_; }
    void SetFocusedColumn(TcxLookupGridColumn* column); // none while whole rows are selected
    int FocusedColumnIndex() const { return FocusedColumn_ ? FocusedColumn_->Index() : -1; }
    void SetFocusedColumnIndex(int index); // the nearest that there is
    int TopRowIndex() const { return Layout_.TopRow(); }
    void SetTopRowIndex(int row); // as far as the rows below fill the grid
    void MakeFocusedRowVisible();
    void ChooseFocusedRow(bool chosen = true); // or none
    int ChosenRow() const;                     // where its record is now, even if the focus has moved
    void FocusNextRow(bool forward);
    void PageUp();
    void PageDown();
    void ForgetMouse(); // until it moves: a row that comes under it isn't chosen

    // For the editor that drops it down
    const TcxLookupGridLayout& Layout() const { return Layout_; }
    bool IsPointOverRow(TPoint point) const { return Layout_.HitTest(point).Row >= 0; }
    int HeightForRows(int count) const { return Layout_.HeightForRows(count); }
    int AdjustHeight(int height) const { return Layout_.HeightOfWholeRows(height); }

    TCloseUpEvent OnCloseUp; // a row was chosen, or the mouse was released elsewhere
    TNotifyEvent OnDataChanged;

    int FrameThickness() const override;
    bool AcceptsFocus() const override { return !IsPopup_; }
    void GeometryChanged() override;
    void FocusSwitched() override;

protected:
    friend class TcxLookupGridColumn;

    void BeforeDestruction() override;
    void Destroy() override;

    virtual ClassOf<TcxLookupGridColumn> ColumnClass() const;
    virtual Owned<TcxLookupGridColumns> CreateColumns();
    virtual Owned<TcxCustomDataController> CreateDataController();
    virtual void DataChanged();

    void AddColumn(TcxLookupGridColumn* column);
    void RemoveColumn(TcxLookupGridColumn* column);

    void LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) override;
    void AfterFontChange() override;
    void AfterColorChange() override;
    void Paint() override;

    void FillScrollBarData() override;
    void ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) override;

    bool WorksWithoutFocus() const override { return true; }
    void KeyDown(int& key, TShiftState shift) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void AbortMouseAction() override;

private:
    void FullRefresh();
    TcxLookupGridLayout ComputeLayout(int topRow);
    int MeasureRowHeight();

    // What the data tell
    void HandleDataNotice(const TcxUpdateControlInfo& info);
    void FocusedRowChanged(int oldRow, int row);
    void SelectionChanged(const TcxSelectionChangedInfo& info);
    void InvalidateRow(int row) { InvalidateArea(Layout_.RowRect(row)); }

    // Moves
    void FocusColumn(int index);
    void FocusAndSelectRow(int row, bool selected);
    void ChooseSeenRow(int row); // by the mouse
    void FocusEnd(bool last, TShiftState shift);
    int TopRowFromBuffer(int row);
    void ScrollPage(bool down);
    void SortByClick(int column, TShiftState shift);
    void FollowMouse(TPoint point);
    void SetScrolling(TcxScrollDirection direction);
    void AutoScrollStep();

    void PaintHeaders();
    void PaintHeader(int column);
    void PaintRow(int row);
    void PaintCell(int row, int column);
    void PaintLines(int row);

    Owned<TcxLookupGridColumns> Columns_;
    Owned<TcxLookupGridOptions> Options_;
    Owned<TcxCustomDataController> DataController_;
    TcxLookupGridColumn* FocusedColumn_ = nullptr;
    TcxRecordMark Chosen_;
    TcxLookupGridLayout Layout_;
    bool IsPopup_ = false;
    int UpdateCount_ = 0;
    bool ChangePending_ = false;

    bool RowPressed_ = false; // and the button is still held
    bool KeepsView_ = false;
    std::optional<TPoint> IgnoredMouse_;
    TcxScrollDirection Scrolling_ = TcxScrollDirection::None; // while the mouse is held outside of the rows
    Owned<TTimer> ScrollTimer_;
};
