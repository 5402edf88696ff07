#pragma once

#include "cxGridCustomTableController.h"
#include "cxGridCustomizationForm.h"
#include "cxGridFilterPopup.h"

class TcxGridColumn;
class TcxGridTableView;

// What the user does with a table beyond its records: its headers, its filter box, and scrolling sideways.
//
//   cxGridTableController.cpp   keys, scrolling, drags, the customization form
//   cxGridTableParts.cpp        headers and buttons under the mouse
class TcxGridTableController : public TcxCustomGridTableController {
public:
    explicit TcxGridTableController(TcxGridTableView& view);

    TcxGridTableView& Table() const;

    int LeftPos() const { return LeftPos_; }
    void SetLeftPos(int leftPos);
    void ScrollItemIntoView(TcxCustomGridTableItem* item) override;
    TcxScrollDirection SideScrollDirectionAt(TPoint point) const; // of a drag there
    TcxScrollDirection DragScrollDirectionAt(const TcxGridHitTest& hit) const override;
    void ScrollStep(TcxScrollDirection direction) override;

    // The window with the hidden columns
    bool Customization() const { return CustomizationForm(); }
    void SetCustomization(bool open);
    TcxGridTableCustomizationForm* CustomizationForm() const; // null: it isn't open

    void DropDownFilter(const TcxGridHitTest& button); // of a header
    bool IsFilterDroppedDown() const { return FilterPopup_ && FilterPopup_->Visible(); }

    void HandleMouseDown(TMouseButton button, TShiftState shift, const TcxGridHitTest& hit) override;
    void HandleMouseMove(TShiftState shift, const TcxGridHitTest& hit) override;
    void MouseLeftSite() override;
    TCursor CursorAt(const TcxGridHitTest& hit) const override;
    TcxGridCellState StateOf(const TcxGridHitTest& part) const;

    bool HitTestStartsDrag(const TcxGridHitTest& hit) const override;
    std::unique_ptr<TcxDragAndDropObject> MakeDragObject(const TcxGridHitTest& press) override;
    void GridDragEnded(bool accepted) override;
    void LayoutReplaced() override;
    void SeenFirst() override;
    void ViewGoes() override;

protected:
    bool MakeHitCell(TcxGridDataCells& cells, const TcxGridHitTest& hit) const override;
    void HandleKey(int& key, TShiftState shift) override;
    bool HandleRelease(TMouseButton button, TShiftState shift, const TcxGridHitTest& hit) override;
    bool IsRecordMovingKey(int key, bool focusMoved) const override;
    bool StepRow(bool down); // as Up and Down do; false: there is none
    virtual Owned<TcxGridTableCustomizationForm> MakeCustomizationForm();
    virtual void PressHeader(const TcxGridHitTest& header);
    virtual void FitPart(const TcxGridHitTest& edge);

private:
    bool HandleKeyFirst(int key);
    void HandleKeyLast(int key, TShiftState shift);

    void ScrollHeaderIntoView(const TcxCustomGridTableItem* item);
    void SortByHeader(TcxGridColumn* column, TShiftState shift);
    void ClickFilterBox(TcxGridHitCode button);
    void MakeHot(const TcxGridHitTest& hit);
    void RepaintPart(const TcxGridHitTest& part);
    void OpenCustomizationForm();
    void CloseCustomizationForm();
    TRect CustomizationBounds() const;

    TcxGridHitTest Pressed_; // a header, or a button of the filter box
    TcxGridHitTest Hot_;
    int LeftPos_ = 0;
    Owned<TcxGridFilterPopup> FilterPopup_;                     // from the first time on
    QPointer<TcxGridTableCustomizationForm> CustomizationForm_; // a handler may free it
    TRect CustomizationBounds_;                                 // when it was open the last time
    bool CustomizesWhenSeen_ = false;
};
