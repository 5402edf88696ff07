#pragma once

#include "Controls.h"
#include "WindowTree.h"

#include <memory>
#include <vector>

class TForm;

using TKeyEvent = TEvent<QObject*, int&, TShiftState>;
using TKeyPressEvent = TEvent<QObject*, QChar&>;

// A control with a window of its own: it can have the focus and hold other controls.
//
// Each heading names the file that defines what stands below it.
class TWinControl : public TControl, public IMessageHandler {
    Q_OBJECT
    Q_PROPERTY(bool ParentCtl3D READ ParentCtl3D WRITE SetParentCtl3D)
    Q_PROPERTY(bool Ctl3D READ Ctl3D WRITE SetCtl3D)
    Q_PROPERTY(int TabOrder READ TabOrder WRITE SetTabOrder)
    Q_PROPERTY(bool TabStop READ TabStop WRITE SetTabStop)
    Q_PROPERTY(TNotifyEvent OnEnter MEMBER OnEnter)
    Q_PROPERTY(TNotifyEvent OnExit MEMBER OnExit)
    Q_PROPERTY(TKeyEvent OnKeyDown MEMBER OnKeyDown)
    Q_PROPERTY(TKeyPressEvent OnKeyPress MEMBER OnKeyPress)
    Q_PROPERTY(TKeyEvent OnKeyUp MEMBER OnKeyUp)

public:
    // WinControls: the window. It is made with the parent's, or on demand, and can be made anew.
    HWND Handle(); // creates the window if there is none
    bool HandleAllocated() const { return Handle_ != NoWindow; }
    void HandleNeeded();
    void RecreateWnd();

    // WinControls: children, windowless ones first, each kind back to front. They are freed with this
    // control.
    int ControlCount() const { return int(Graphics_.size() + Windows_.size()); }
    TControl* Controls(int index) const;
    bool ContainsControl(const TControl* control) const; // itself or at any depth
    TControl* ControlAtPos(TPoint point, bool allowDisabled, bool allowWindowed = false) const;

    // WinControlLayout
    TRect ClientRect() const override;
    TPoint ClientOrigin() const override;
    void SetBounds(int left, int top, int width, int height) override;

    void Realign();
    void DisableAlign() { ++AlignDisabled_; }
    void EnableAlign();

    // WinControlFocus
    virtual bool CanFocus() const; // shown and enabled with all its parents
    virtual bool Focused() const;
    virtual void SetFocus();                  // raises "Cannot focus a disabled or invisible window"
    void TakeFocus(TFocusReason reason);      // the same; WM_SETFOCUS and CM_ENTER tell the reason
    void TakeFocusToAct(TFocusReason reason); // EAbort ends the press or key if the focus doesn't come
    int TabOrder() const;                     // without a parent as it was set, at first -1
    void SetTabOrder(int order);
    bool TabStop() const { return TabStop_; }
    void SetTabStop(bool tabStop) { TabStop_ = tabStop; }
    virtual bool TakesTab() const { return TabStop_; } // now: a radio button looks at its siblings, too
    virtual void GetTabOrderList(std::vector<TWinControl*>& list) const; // of all inside, in order
    TWinControl* FindNextControl(TWinControl* current, bool forward, bool checkTabStop,
                                 bool checkParent) const;
    void SelectNext(TWinControl* current, bool forward, bool checkTabStop);
    // Where the focus goes when left gets hidden, disabled or freed: the next tab stop outside of it.
    TWinControl* FindFocusPlace(const TWinControl* left) const;
    virtual bool TakesStrayFocus() const { return true; } // false: only the user gives it the focus
    void SelectFirst();
    bool Showing() const; // with all its parents

    // Called before Enter presses the default button: an edit takes over the text that the user has typed. A
    // control inside an edit asks its parent to do so. False: the text isn't valid.
    virtual bool PostInput() { return !Parent() || Parent()->PostInput(); }

    // ControlPainting
    void Invalidate() override;
    void Update() override;

    // Paints this control's background and windowless children as seen from a child, into the child's canvas.
    void PaintParentBackground(TWinControl& child, TCanvas& canvas);

    // Without a background of its own: the parent's is seen.
    bool ParentBackground() const { return ControlStyle().testFlag(csParentBackground); }
    void SetParentBackground(bool parentBackground);

    // WinControls
    // Borders with light and shadow, as the parent has them until set.
    bool Ctl3D() const { return Ctl3D_; }
    void SetCtl3D(bool ctl3D);
    bool ParentCtl3D() const { return ParentCtl3D_; }
    void SetParentCtl3D(bool parentCtl3D);

    TNotifyEvent OnEnter;
    TNotifyEvent OnExit;
    TKeyEvent OnKeyDown;
    TKeyPressEvent OnKeyPress;
    TKeyEvent OnKeyUp;

    void WndProc(TMessage& message) override; // WinControlMessages
    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;
    void SetChildOrder(TComponent* child, int order) override;
    void Loaded() override;
    bool StoresProperty(const QByteArray& name) const override;

protected:
    void BeforeDestruction() override;
    void Destroy() override;

    // WinControls
    virtual void CreateParams(TWindowParams& params);
    virtual bool ShowsOnDesktop() const { return false; } // as a window of its own, when it has no parent
    virtual void CreateWnd();                             // this window
    virtual void CreateHandle();                          // this window and those inside
    virtual void DestroyWnd();

    virtual void ShowControl(TControl* child); // a child shall be shown; a page control turns to its page

    // WinControlLayout
    virtual TInsets InsetsWithoutWindow() const;                  // around the client area, as with one
    virtual void AdjustClientRect(TRect& rect) { Q_UNUSED(rect) } // where aligned children may go
    virtual void AlignControls(TControl* control, TRect& rect);   // null: all
    bool CanAutoSize(int& width, int& height) override;           // wraps the children

    // ControlPainting
    virtual void PaintWindow(TDeviceContext& context) { Q_UNUSED(context) } // below all children
    // The context of the moment, inside or outside of painting.
    TDeviceContext& PaintContext();

    // WinControlMessages. Keys set to 0 are not handled further.
    virtual void KeyDown(int& key, TShiftState shift);
    virtual void KeyUp(int& key, TShiftState shift);
    virtual void KeyPress(QChar& key);
    virtual void DoEnter(); // these two: WinControlFocus
    virtual void DoExit();

    void Broadcast(TMessage& message); // to all children, until one answers
    void NotifyControls(int msg);

    void CMColorChanged(TMessage& message) override;
    void CMFontChanged(TMessage& message) override;
    void CMBiDiModeChanged(TMessage& message) override;
    void CMEnabledChanged(TMessage& message) override;
    void CMVisibleChanged(TMessage& message) override;
    void CMShowHintChanged(TMessage& message) override;
    void CMDialogChar(TMessage& message) override;
    void WMContextMenu(TMessage& message) override;

    virtual void WMPaint(TMessage& message);
    virtual void WMEraseBkgnd(TMessage& message);
    virtual void WMSetFocus(TMessage& message);
    virtual void WMKillFocus(TMessage& message) { Q_UNUSED(message) }
    virtual void WMKeyDown(TMessage& message);
    virtual void WMKeyUp(TMessage& message);
    virtual void WMChar(TMessage& message);
    virtual void WMGetDlgCode(TMessage& message) { Q_UNUSED(message) }
    virtual void WMImeComposition(TMessage& message) { Q_UNUSED(message) }
    virtual void WMImeRequest(TMessage& message) { Q_UNUSED(message) }
    virtual void WMImeSelect(TMessage& message) { Q_UNUSED(message) }
    virtual void WMSetCursor(TMessage& message);
    virtual void WMSize(TMessage& message);
    virtual void WMWindowPosChanging(TMessage& message);
    virtual void WMWindowPosChanged(TMessage& message);
    virtual void WMMouseWheel(TMessage& message);
    virtual void WMNCCalcSize(TMessage& message) { Q_UNUSED(message) }
    virtual void WMNCPaint(TMessage& message); // the system scroll bars
    virtual void WMHScroll(TMessage& message) { Q_UNUSED(message) }
    virtual void WMVScroll(TMessage& message) { Q_UNUSED(message) }
    virtual void WMSysColorChange(TMessage& message) { Q_UNUSED(message) } // all is painted anew
    virtual void WMSettingChange(TMessage& message) { Q_UNUSED(message) }
    virtual void CMCtl3DChanged(TMessage& message);
    virtual void CMParentCtl3DChanged(TMessage& message);
    virtual void CMDialogKey(TMessage& message);
    virtual void CMShowingChanged(TMessage& message) { Q_UNUSED(message) }
    virtual void CMFocusChanged(TMessage& message);
    virtual void CMEnter(TMessage& message);
    virtual void CMExit(TMessage& message);
    virtual void CNKeyDown(TMessage& message);
    virtual void CNChar(TMessage& message);

private:
    friend class TControl;
    friend class TForm;

    void TellShowing();
    bool WantsToShow() const { return Visible_ && (Parent_ || ShowsOnDesktop()); }
    void InsertControl(TControl* control);
    void RemoveControl(TControl* control);
    void Restack(TControl* control, bool toFront);
    void PlaceWindow(TWinControl* child); // among its siblings' windows

    void RestoreTabOrder();

    struct TSide;
    static const TSide Sides[];
    void AlignControl(TControl* control);
    void AlignSide(const TSide& side, TRect& rect);
    void AlignAnchored();
    void Place(TControl* control, const TRect& bounds);
    void SizeChanged() override;

    void InvalidateSeenThrough(const TRect& rect);
    void PaintHandler(TDeviceContext& context);
    void PaintControls(TDeviceContext& context);
    bool RouteMouse(TMessage& message);
    bool HandleShortCut(const TMessage& message);

    HWND Handle_ = NoWindow;
    std::optional<QRegion> Region_; // of the last window, for the next one
    std::vector<TControl*> Graphics_;
    std::vector<TWinControl*> Windows_;
    std::vector<TWinControl*> TabList_;
    TDeviceContext* PaintContext_ = nullptr; // while painting
    TControl* Placing_ = nullptr;            // the child that the layout is moving
    int AlignDisabled_ = 0;
    bool AlignWaiting_ = false;
    bool Ctl3D_ = true;
    bool ParentCtl3D_ = true;
    bool TabStop_ = false;
    bool ToldShowing_ = false; // what the last CM_SHOWINGCHANGED said
    bool Leaving_ = false;     // being freed or removed from its parent, so it can't have the focus
    int WantedTabOrder_ = -1;
};

// A window that paints itself.
class TCustomControl : public TWinControl {
    Q_OBJECT

public:
    TCustomControl();
    ~TCustomControl() override;

    TCanvas& Canvas(); // of the control at any time, also outside of painting; it begins with Font and Color

protected:
    void PaintWindow(TDeviceContext& context) override;
    virtual void Paint() {} // on Canvas()
    void CMFontChanged(TMessage& message) override;

private:
    friend class TWindowCanvas;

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
    void PaintOn(TDeviceContext& context) override;
    virtual void Paint() {} // on Canvas()
    void CMFontChanged(TMessage& message) override;

private:
    friend class TGraphicCanvas;

    std::unique_ptr<TCanvas> Canvas_;
    TDeviceContext* PaintContext_ = nullptr; // while painting
};

// The innermost control under a point of the screen; null when none of our windows is there.
TControl* FindDragTarget(TPoint screenPoint, bool allowDisabled);
TWinControl* FindControl(HWND window); // whose window it is
TForm* GetParentForm(const TControl* control);
