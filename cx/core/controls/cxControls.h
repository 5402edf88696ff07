#pragma once

#include "Memos.h"
#include "cxDragAndDrop.h"
#include "cxLookAndFeels.h"
#include "cxMouseTracking.h"
#include "cxScrollBar.h"

#include <set>

class TcxControlChildComponent;
class TcxControlScrollBar;
class TcxSizeGrip;

namespace cxControls {
Q_NAMESPACE

enum TcxControlBorderStyle { cxcbsNone, cxcbsDefault };
Q_ENUM_NS(TcxControlBorderStyle)
} // namespace cxControls
using namespace cxControls;

// The keys that a control takes from the form's navigation.
enum TcxWantedKey { wkAll = 1, wkArrows = 2, wkChars = 4, wkTab = 8 };
Q_DECLARE_FLAGS(TcxWantedKeys, TcxWantedKey)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxWantedKeys)

enum TcxDragDropPhase { ddpIdle, ddpPending, ddpRunning };
enum class TcxScrollDirection { None, Left, Right, Up, Down };

class IcxFontWatcher {
public:
    virtual void ControlFontChanged(TcxControl& sender, const TFont& font) = 0;

protected:
    ~IcxFontWatcher() = default;
};

// A part of a control that can hold its mouse capture, and is told when it loses it. It must release the
// mouse before it dies.
class IcxCaptureHolder {
public:
    virtual void CaptureLost() = 0;

protected:
    ~IcxCaptureHolder() = default;
};

// A component that shows itself as a context menu.
class IcxPopupCapableMenu {
public:
    virtual void Popup(int x, int y) = 0;

protected:
    ~IcxPopupCapableMenu() = default;
};

// The base of all controls of this library: it has a look-and-feel, a border and scroll bars drawn by it, and
// drag and drop inside the control.
//
//   cxControls.cpp            creation, looks, messages
//   cxControlsMouse.cpp       presses, capture, wheel, context menu
//   cxControlsDragging.cpp    drag and drop
//   cxControlsScrolling.cpp   the own scroll bars
class TcxControl : public TCustomControl {
    Q_OBJECT
    Q_PROPERTY(TComponent* PopupMenu READ ContextMenu WRITE SetContextMenu)

public:
    void Create(TComponent* owner) override;

    // Looks
    TcxLookAndFeel* LookAndFeel() const { return LookAndFeel_.get(); }
    void SetLookAndFeel(const TcxLookAndFeel* lookAndFeel) { LookAndFeel_->Assign(lookAndFeel); }
    virtual TcxPainter PainterClass() const { return LookAndFeel_->ActivePainterClass(); }
    TcxCanvas& DrawingCanvas() const { return *DrawCanvas_; } // measures also before there is a window
    TcxControlBorderStyle BorderStyle() const { return BorderStyle_; }
    void SetBorderStyle(TcxControlBorderStyle style);
    void InvalidateArea(const TRect& rect, bool erase = false);

    void AddFontListener(IcxFontWatcher* listener);
    void RemoveFontListener(IcxFontWatcher* listener);

    // State
    bool IsBeingDestroyed() const { return IsDestroying(); }
    virtual bool InDesignMode() const { return IsDesigning(); }
    virtual bool IsFocusedNow() const { return Focused(); }
    virtual bool AcceptsFocus() const { return true; }
    virtual bool FocusPossible() const;
    virtual void FocusSwitched(); // it gained or lost the focus
    void SetWantedKeys(TcxWantedKeys keys) { WantedKeys_ = keys; }
    TcxWantedKeys WantedKeys() const { return WantedKeys_; }

    // Places. The inner area is what border and scroll bars leave.
    virtual TRect GetAreaRect() const;
    virtual TRect GetInnerArea() const;
    virtual int FrameThickness() const;
    virtual void GeometryChanged() { RefreshScrollBars(); }

    // Scrolling
    virtual bool UsesOwnScrollBars() const { return true; }
    bool IsHScrollBarShown() const; // while both are being computed: as they will be
    bool IsVScrollBarShown() const;
    TcxControlScrollBar* HScrollBar() const { return HScrollBar_; }
    TcxControlScrollBar* VScrollBar() const { return VScrollBar_; }
    TScrollStyle ScrollBarMode() const { return ScrollBarMode_; }
    void SetScrollBarMode(TScrollStyle mode);
    void StepScroll(TcxScrollDirection direction);
    virtual void RefreshScrollBars(); // after the content has changed
    void CheckScrollBarMetrics();     // after the system's have

    // The mouse
    void SetCaptureOwner(IcxCaptureHolder* owner); // null: lets the mouse go
    IcxCaptureHolder* CaptureOwner() const { return CaptureOwner_; }
    bool WithinPressThreshold(int x, int y) const;
    TPoint PressPoint() const { return PressPoint_; }

    // Drag and drop inside of this control
    TcxDragDropPhase DragDropState() const { return DragDropState_; }
    TcxDragAndDropObject& EnsureDragDropObject();
    void CloseDragDrop(bool accepted);

    TPopupMenu* PopupMenu() const override;
    TComponent* ContextMenu() const { return ContextMenu_; }
    void SetContextMenu(TComponent* menu); // a TPopupMenu or an IcxPopupCapableMenu
    void SetPopupMenu(TComponent* menu) { SetContextMenu(menu); }

    virtual void AttachChildComponent(TcxControlChildComponent* component);
    virtual void DetachChildComponent(TcxControlChildComponent* component);

    TNotifyEvent OnFocusSwitched;

    void WndProc(TMessage& message) override;

protected:
    void BeforeDestruction() override;
    void Destroy() override;

    // What a descendant decides and is told
    virtual void LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) {
        Q_UNUSED(sender)
        Q_UNUSED(changed)
    }
    virtual bool ErasesBackground() const { return false; }
    virtual void HandleCreated() { CheckScrollBarMetrics(); } // its window, not yet those in it
    virtual bool OwnsInnerControl(const TControl* control) const;
    virtual void ParentBackgroundToggled() {}
    virtual void AfterColorChange() {}
    virtual void AfterCursorChange() { DefaultCursor_ = Cursor(); }
    virtual void AfterFontChange();
    virtual void AfterTextChange() {}
    virtual void AfterVisibilityChange() {}

    // Scrolling: a descendant describes both bars by LoadScrollBarRange, and scrolls.
    virtual void FillScrollBarData() {}
    virtual void ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) {
        Q_UNUSED(kind)
        Q_UNUSED(code)
        Q_UNUSED(position)
    }
    virtual bool ScrollsByPixels(TScrollBarKind kind) const {
        Q_UNUSED(kind)
        return false;
    }
    struct TBarRange {
        int Min = 0;
        int Max = 0;
        int Step = 1;
        int Page = 0;
        int Position = 0;
        bool AllowShow = true;
        bool AllowHide = true; // else it stays, disabled, when there is nothing to scroll
    };
    void LoadScrollBarRange(TScrollBarKind kind, const TBarRange& range);
    virtual TRect HScrollBarRect() const;
    virtual TRect VScrollBarRect() const;
    virtual TRect SizeGripRect() const;
    virtual void PlaceScrollBars();

    // The mouse
    virtual bool TakesFocusOnClick() const;
    virtual bool TakesFocusFromScrollBar() const { return TakesFocusOnClick(); }
    virtual bool WorksWithoutFocus() const { return false; }
    virtual void PrepareMouseDown(TMouseButton button, TShiftState shift, int x, int y) {
        Q_UNUSED(button)
        Q_UNUSED(shift)
        Q_UNUSED(x)
        Q_UNUSED(y)
    }
    virtual void AfterButtonPress(TMouseButton button, int x, int y);
    virtual void ReleaseMouseAction();
    virtual void AbortMouseAction() { SetCaptureOwner(nullptr); }
    virtual void PointerEntered(TControl* control);
    virtual void PointerLeft(TControl* control);
    // Whether a press there is for the control itself while its form is being designed.
    virtual bool DesignMouseHit(TPoint point, TShiftState shift) const {
        Q_UNUSED(point)
        Q_UNUSED(shift)
        return false;
    }
    virtual TCursor CursorAt(int x, int y) const {
        Q_UNUSED(x)
        Q_UNUSED(y)
        return DefaultCursor_;
    }
    virtual TcxScrollDirection WheelScrollDirection() const; // Right or Down names the axis
    virtual bool OpenPopupMenu(TComponent* menu, int x, int y);

    // Drag and drop inside of this control
    virtual bool DragDropStartsAt(TPoint point) const {
        Q_UNUSED(point)
        return false;
    }
    virtual std::unique_ptr<TcxDragAndDropObject> CreateDragDropObject();
    virtual void DragDropBegin();
    virtual void DragDropStep(TPoint point, bool& accepted);
    virtual void DragDropEnd(bool accepted);

    // Drag and drop between controls
    virtual bool DragAllowedAt(int x, int y) const {
        Q_UNUSED(x)
        Q_UNUSED(y)
        return DragDropState_ == ddpIdle;
    }
    virtual bool ConfirmDragStart(TDragObject* object) {
        Q_UNUSED(object)
        return true;
    }
    virtual TDragObject* CreateDragControlObject();
    virtual bool ProvidesDragImage() const { return false; }
    virtual TSize DragImageExtent() const { return {}; }
    virtual void PaintDragImage(TcxCanvas& canvas, const TRect& rect) {
        Q_UNUSED(canvas)
        Q_UNUSED(rect)
    }

    void Paint() override;
    void Resize() override;
    void CreateWnd() override;
    void KeyDown(int& key, TShiftState shift) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override;
    void DoContextPopup(TPoint point, bool& handled) override;
    void BeginAutoDrag() override {} // AfterButtonPress does it
    void DoStartDrag(TDragObject*& object) override;
    QImage GetDragImage(TPoint& hotSpot) override;
    void WMCancelMode(TMessage& message) override;
    void WMEraseBkgnd(TMessage& message) override;
    void WMGetDlgCode(TMessage& message) override;
    void WMSettingChange(TMessage& message) override;
    void CMColorChanged(TMessage& message) override;
    void CMCursorChanged(TMessage& message) override;
    void CMFontChanged(TMessage& message) override;
    void CMTextChanged(TMessage& message) override;
    void CMVisibleChanged(TMessage& message) override;
    void CMMouseEnter(TMessage& message) override;
    void CMMouseLeave(TMessage& message) override;

private:
    friend class TcxControlScrollBar;

    void AfterMessage(int msg, TPoint point);
    void CreateOwnScrollBars();
    TcxControlScrollBar* MakeScrollBar(TScrollBarKind kind);
    void ComputeScrollBars();
    void HideBarsThatNeedEachOther();
    void ShowComputedScrollBars();
    void PrepareDragDrop(TMouseButton button, TShiftState shift);

    Owned<TcxLookAndFeel> LookAndFeel_;
    std::unique_ptr<TcxCanvas> DrawCanvas_;
    TcxListenerList<IcxFontWatcher> FontListeners_;
    TcxControlBorderStyle BorderStyle_ = cxcbsNone;
    TcxWantedKeys WantedKeys_;
    TCursor DefaultCursor_ = crDefault;
    QPointer<TComponent> ContextMenu_;
    bool SeenParentBackground_ = true;

    TcxControlScrollBar* HScrollBar_ = nullptr; // all three are children
    TcxControlScrollBar* VScrollBar_ = nullptr;
    TcxSizeGrip* SizeGrip_ = nullptr;
    TScrollStyle ScrollBarMode_ = ssBoth;
    bool ComputingScrollBars_ = false;
    bool RefreshingScrollBars_ = false;
    bool ScrollBarsSettled_ = false;
    bool SavedHVisible_ = false; // before the outermost refresh
    bool SavedVVisible_ = false;

    TPoint PressPoint_;
    IcxCaptureHolder* CaptureOwner_ = nullptr;
    std::shared_ptr<TcxDragAndDropObject> DragDropObject_; // may be dropped while it works
    TcxDragDropPhase DragDropState_ = ddpIdle;
    TCursor SavedScreenCursor_ = crDefault;
    bool ClosingDragDrop_ = false;
};

// A component that lives inside a control, as views live in a grid.
class TcxControlChildComponent : public TcxComponent {
    Q_OBJECT

public:
    using TcxComponent::Create;
    void CreateForControl(TcxControl* control, bool assignOwner = true);

    TcxControl* Control() const { return Control_; }
    virtual void AttachToControl(TcxControl* control) { Control_ = control; }
    bool IsBeingDestroyed() const { return IsDestroying() || IsBeingFreed(); }
    bool IsBeingLoaded() const { return IsLoading(); }

    TComponent* GetParentComponent() const override { return Control_; }
    void SetParentComponent(TComponent* parent) override;

protected:
    void Destroy() override;

private:
    QPointer<TcxControl> Control_;
};
