#pragma once

#include "Controls.h"
#include "WindowTree.h"

#include <memory>
#include <vector>

class TForm;

using TKeyEvent = TEvent<QObject*, int&, TShiftState>;
using TKeyPressEvent = TEvent<QObject*, QChar&>;

// A control with a window of its own: it can have the focus and hold other controls.
class TWinControl : public TControl, public IMessageHandler {
    Q_OBJECT
    Q_PROPERTY(int TabOrder READ TabOrder WRITE SetTabOrder)
    Q_PROPERTY(bool TabStop READ TabStop WRITE SetTabStop)
    Q_PROPERTY(TNotifyEvent OnEnter MEMBER OnEnter)
    Q_PROPERTY(TNotifyEvent OnExit MEMBER OnExit)
    Q_PROPERTY(TKeyEvent OnKeyDown MEMBER OnKeyDown)
    Q_PROPERTY(TKeyPressEvent OnKeyPress MEMBER OnKeyPress)
    Q_PROPERTY(TKeyEvent OnKeyUp MEMBER OnKeyUp)

public:
    // The window. It is made with the parent's, or on demand, and can be made anew.
    HWND Handle(); // makes it
    bool HandleAllocated() const { return Handle_ != NoWindow; }
    void HandleNeeded();
    void RecreateWnd();

    // Children: windowless ones first, each kind back to front.
    int ControlCount() const { return int(Graphics_.size() + Windows_.size()); }
    TControl* Controls(int index) const;
    bool ContainsControl(const TControl* control) const;
    TControl* ControlAtPos(TPoint point, bool allowDisabled, bool allowWindowed = false) const;

    TRect ClientRect() const override;
    void SetBounds(int left, int top, int width, int height) override;

    // Layout
    void Realign();
    void DisableAlign() { ++AlignDisabled_; }
    void EnableAlign();

    // Focus
    virtual bool CanFocus() const; // shown and enabled with all its parents
    virtual bool Focused() const;
    virtual void SetFocus(); // raises "Cannot focus a disabled or invisible window"
    int TabOrder() const;
    void SetTabOrder(int order);
    bool TabStop() const { return TabStop_; }
    void SetTabStop(bool tabStop);
    virtual void GetTabOrderList(std::vector<TWinControl*>& list) const;
    TWinControl* FindNextControl(TWinControl* current, bool forward, bool checkTabStop,
                                 bool checkParent) const;
    void SelectNext(TWinControl* current, bool forward, bool checkTabStop);
    void SelectFirst();
    bool Showing() const { return Showing_; }

    void Invalidate() override;
    void Repaint() override;
    void Update() override;
    void WndProc(TMessage& message) override;

    // Paints this control's background and windowless children as seen from a child, into the child's canvas.
    void PaintParentBackground(TWinControl& child, TCanvas& canvas);

    bool ParentBackground() const { return ControlStyle().testFlag(csParentBackground); }
    void SetParentBackground(bool parentBackground);

    TNotifyEvent OnEnter;
    TNotifyEvent OnExit;
    TKeyEvent OnKeyDown;
    TKeyPressEvent OnKeyPress;
    TKeyEvent OnKeyUp;

protected:
    void Destroy() override;

    virtual void CreateParams(TWindowParams& params);
    virtual void CreateWnd();
    virtual void DestroyWnd();

    virtual void AdjustClientRect(TRect& rect); // where aligned children may go
    virtual void AlignControls(TControl* control, TRect& rect);
    virtual void PaintWindow(TCanvas& canvas) { Q_UNUSED(canvas) } // below all children

    // Keys set to 0 are not handled further.
    virtual void KeyDown(int& key, TShiftState shift);
    virtual void KeyUp(int& key, TShiftState shift);
    virtual void KeyPress(QChar& key);
    virtual void DoEnter();
    virtual void DoExit();

    virtual void WMPaint(TMessage& message);
    virtual void WMEraseBkgnd(TMessage& message);
    virtual void WMSetFocus(TMessage& message);
    virtual void WMKillFocus(TMessage& message);
    virtual void WMKeyDown(TMessage& message);
    virtual void WMKeyUp(TMessage& message);
    virtual void WMChar(TMessage& message);
    virtual void WMGetDlgCode(TMessage& message);
    virtual void WMSetCursor(TMessage& message);
    virtual void WMSize(TMessage& message);
    virtual void WMNCCalcSize(TMessage& message);
    virtual void WMNCPaint(TMessage& message);
    virtual void WMHScroll(TMessage& message);
    virtual void WMVScroll(TMessage& message);
    virtual void CMDialogKey(TMessage& message);
    virtual void CMShowingChanged(TMessage& message);
    virtual void CMFocusChanged(TMessage& message);
    virtual void CNKeyDown(TMessage& message);

private:
    friend class TControl;
    friend class TForm;

    HWND Handle_ = NoWindow;
    std::vector<TControl*> Graphics_;
    std::vector<TWinControl*> Windows_;
    std::vector<TWinControl*> TabList_;
    bool Showing_ = false;
    bool TabStop_ = false;
    int AlignDisabled_ = 0;
};

// A window that paints itself.
class TCustomControl : public TWinControl {
    Q_OBJECT

public:
    TCustomControl();
    ~TCustomControl() override;

    TCanvas& Canvas(); // of the control at any time, also outside of painting

protected:
    void PaintWindow(TCanvas& canvas) override;
    virtual void Paint() {} // on Canvas()

private:
    std::unique_ptr<TCanvas> Canvas_;
};

// A control without a window that paints itself.
class TGraphicControl : public TControl {
    Q_OBJECT

public:
    TGraphicControl();
    ~TGraphicControl() override;

    TCanvas& Canvas();

protected:
    void Paint(TCanvas& canvas) override;
    virtual void Paint() {} // on Canvas()

private:
    std::unique_ptr<TCanvas> Canvas_;
};

// The innermost control under a point of the screen; null when none of our windows is there.
TControl* FindDragTarget(TPoint screenPoint, bool allowDisabled);
TWinControl* FindControl(HWND window); // whose window it is
TForm* GetParentForm(TControl* control);
