#pragma once

#include "cxControls.h"
#include "cxGridHints.h"
#include "cxGridRecordWay.h"

class TcxCustomGridController;
class TcxCustomGridView;

// The window in which a view is shown. Its parent is the grid, or for details the site of their master's
// view. It passes its messages on to the view, and is the sender of the view's events.
class TcxGridSite : public TcxControl {
    Q_OBJECT

public:
    using TcxControl::Create;
    void Create(TcxCustomGridView* view);

    TcxCustomGridView* GridView() const { return View_; }
    bool IsGoing() const override;
    const TPersistent* Whole() const override;
    void LoadRange(TScrollBarKind kind, const TBarRange& range) { LoadScrollBarRange(kind, range); }
    using TBarRange = TcxControl::TBarRange;

    // Moved out of sight, but still with the focus: its row was scrolled away while the user worked in it.
    void Park();
    bool IsParked() const;
    bool IsPainting() const { return Painting_; }

    // Whether this press, on any control, is the second one of a double click that began in this site. The
    // first may have scrolled another control beneath the mouse.
    bool WaitsForSecondPress() const;

    // Begins a drag inside the grid whose press came to another window.
    void StartDrag(const TcxGridHitTest& press);

    bool InDesignMode() const override;
    bool IsFocusedNow() const override;
    void FocusSwitched() override;
    void GeometryChanged() override;
    bool ExecuteAction(TCustomAction& action) override;
    bool UpdateAction(TCustomAction& action) override;

protected:
    void Destroy() override;

    void FillScrollBarData() override;
    void ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) override;
    bool ScrollsByPixels(TScrollBarKind kind) const override;
    TRect HScrollBarRect() const override;
    TcxScrollDirection WheelScrollDirection() const override; // none: the site around it scrolls
    void RequestAlign() override {}                           // its view places it
    void Paint() override;

    void WndProc(TMessage& message) override;
    void WMLButtonDown(TMessage& message) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void PrepareMouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void AbortMouseAction() override;
    void PointerLeft(TControl* control) override;
    bool TakesFocusOnClick() const override;
    bool TakesFocusFromScrollBar() const override;
    TCursor CursorAt(int x, int y) const override;
    bool DesignMouseHit(TPoint point, TShiftState shift) const override;
    void KeyDown(int& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void WMGetDlgCode(TMessage& message) override;
    void WMImeComposition(TMessage& message) override;
    void WMImeRequest(TMessage& message) override { message.Result = Controller().TakesText(); }
    void DoEnter() override;
    void DoExit() override;

    bool DragDropStartsAt(TPoint point) const override;
    std::unique_ptr<TcxDragAndDropObject> CreateDragDropObject() override;
    void DragDropBegin() override;
    void DragDropEnd(bool accepted) override;

    bool DragAllowedAt(int x, int y) const override;
    void DoStartDrag(TDragObject*& object) override;
    void DragOver(QObject* source, int x, int y, TDragState state, bool& accept) override;
    void DragDrop(QObject* source, int x, int y) override;
    void DoEndDrag(QObject* target, int x, int y) override;

private:
    TcxCustomGridController& Controller() const;
    TcxGridHitTest OwnHitAt(TPoint point) const;
    TcxGridHitTest OwnHit(const TcxGridHitTest& hit, TPoint point) const; // nothing where details lie

    TcxCustomGridView* View_ = nullptr;
    TcxGridHints Hints_{*this};
    TSize LaidOutSize_;
    bool Painting_ = false;
    std::optional<TcxGridHitTest> ForeignPress_;
    TcxGridHitTest Pressed_; // what was seen under the mouse when the button went down
    TcxGridRecordMark PressedRecord_;
    quint32 PressedAt_ = 0;
};
