#pragma once

#include "cxContainerStyle.h"
#include "cxControls.h"

enum TcxContainerStateFlag { csfFocused = 1, csfDisabled = 2, csfHot = 4, csfNormal = 8 };
Q_DECLARE_FLAGS(TcxContainerStateFlags, TcxContainerStateFlag)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxContainerStateFlags)

enum class TcxHotLevel { Off, Cold, Hot };
enum TcxContainerButton { ccmbNone, ccmbLeft, ccmbRight, ccmbMiddle };
TcxContainerButton ContainerButtonOf(TMouseButton button);

int BorderWidthOf(TcxContainerBorderStyle style);
TcxContainerBorderStyle PaintedBorder(TcxHotLevel level, TcxContainerBorderStyle style);

// How a container looks at the moment. Painting uses nothing else, so cells of a grid are painted the same
// way.
class TcxContainerViewInfo {
public:
    virtual ~TcxContainerViewInfo() = default;

    TRect AreaRect;  // all of it
    TRect EdgeRect;  // inside the border
    TRect InnerRect; // for the content
    TColor FillColor = clWindow;
    TColor LineColor = clBtnShadow;
    TcxContainerBorderStyle PaintedBorderStyle = cbsNone;
    int LineWidth = 0;
    TcxBorders Sides = AllBorders;
    TcxContainerStateFlags StateFlags = csfNormal;
    TcxHotLevel HotLevel = TcxHotLevel::Off;
    bool ShadowShown = false;
    bool ThemeUsed = false;
    TdxThemeObject ThemeObject = totEdit;
    int ThemePartId = 0;
    int ThemeStateId = 0;

    virtual void RenderTo(TcxCanvas& canvas) { RenderFrameAndBackground(canvas); }
    virtual void RenderFrameAndBackground(TcxCanvas& canvas);
    virtual void FrameBorder(TcxCanvas& canvas, const TRect& rect);
    virtual void ApplyBackgroundColor(TColor color) { FillColor = color; }
    virtual void CopyFrom(const TcxContainerViewInfo& other) { InnerRect = other.InnerRect; }
    virtual QRegion ChangedArea(const TcxContainerViewInfo& old) const { // what to repaint
        Q_UNUSED(old)
        return {};
    }
    virtual void ShiftBy(int dx, int dy);

protected:
    void RenderPlainFrame(TcxCanvas& canvas); // with its shadow, without a theme
};

// The base of all editors and lists: framed and coloured by its style, with the frame lit up under the mouse
// and with the focus. It may hold one inner control, which then has the focus for it.
//
//   cxContainer.cpp           creation, style, messages
//   cxContainerView.cpp       how it looks, its place and its window's shape
//   cxContainerFocus.cpp      focus, keys and mouse between the container and its inner control
class TcxContainer : public TcxControl, public IcxMouseTrackingCaller, public IcxStyleOwner {
    Q_OBJECT
    Q_PROPERTY(bool TabStop READ TabStop WRITE SetTabStop)

public:
    void Create(TComponent* owner) override;

    bool StoresProperty(const QByteArray& name) const override;

    TcxContainerStyle* Style() const { return Style_.get(); }
    void SetStyle(const TcxContainerStyle* style) { Style_->Assign(style); }
    TcxContainerViewInfo& ViewInfo() const { return *ViewInfo_; }
    TWinControl* InnerControl() const { return InnerControl_; }
    TWinControl* InnerOrSelf();
    bool IsContainerDestroying() const { return ContainerDestroying_ || IsDestroying(); }

    void RefreshState(bool mouseInside = false); // looks anew at focus, mouse and settings
    virtual TRect GetVisibleBounds() const;      // in which the mouse counts as over it
    void HoldInnerAlignment(bool lock);

    TcxContainerStyleValues UnstoredStyleValues() const override { return 0; }
    TWinControl& StyledControl() override { return *this; }
    bool UsesOwnScrollBars() const override { return false; }
    TRect GetInnerArea() const override { return ViewInfo_->InnerRect; }
    bool Focused() const override;
    void SetFocus() override;
    bool AcceptsFocus() const override;
    void FocusSwitched() override;
    void GetTabOrderList(std::vector<TWinControl*>& list) const override;
    void SetDragMode(TDragMode mode) override;
    void Loaded() override;
    void RefreshScrollBars() override; // they mirror those of the inner control, if there is one
    void WndProc(TMessage& message) override;
    void MouseLeft() override;

    // The inner control passes its events on to these. A focus that moves between the two is no change.
    void InnerFocusSwitched(HWND other);
    using TcxControl::Click;
    using TcxControl::DblClick;
    using TcxControl::DoMouseWheel;
    using TcxControl::DragOver;
    using TcxControl::KeyPress;
    using TcxControl::KeyUp;
    void KeyDown(int& key, TShiftState shift) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    bool ClickedThroughInner = false;                  // while the inner control passes on a press
    virtual bool TakeInnerMessage(TMessage& message) { // before the inner control handles it; true: taken
        Q_UNUSED(message)
        return false;
    }
    // Whether the inner control has to handle the message itself.
    bool LeavesInnerMessage(const TWinControl* inner, TMessage& message) {
        const DestroyGuard guard(inner);
        return !TakeInnerMessage(message) && !guard.Fired();
    }

protected:
    void BeforeDestruction() override;
    void Destroy() override;

    // Parts to make
    virtual Owned<TcxContainerStyle> CreateStyle();
    virtual std::unique_ptr<TcxContainerViewInfo> CreateViewInfo();
    virtual bool UsesDirectStyle() const { return false; }

    void SetInnerControl(TWinControl* control);

    // Look
    virtual void ComputeViewInfo(TPoint mouse, bool hotTracking);
    virtual bool RecalcAndRepaint(TPoint mouse, TcxContainerButton button, TShiftState shift,
                                  bool mouseInside);
    virtual TInsets BorderOutsets() const;
    virtual bool ShowsShadow() const;
    virtual TdxThemeObject ThemeObject() const { return totEdit; }
    virtual int ThemePart() const { return 1; }
    virtual int ThemeState() const;
    virtual void AfterStyleChange(TcxContainerStyle* style);
    virtual void AfterEnabledChange();
    virtual void PointerLeftBounds();
    void UpdateWindowRegion();

    // The inner control
    virtual void ApplyInnerControlLook();
    virtual void PlaceInnerControl();
    void HandFocusToInnerControl();
    virtual void FocusInnerControl();
    virtual void MirrorInnerScrollBars();
    virtual void ResetInnerRegion() { InnerRegion_.reset(); }
    virtual std::optional<TRect> ClipRectForInnerControl(const TRect& bounds, const TControl* control) const;
    virtual bool InnerRegionNeedsUpdate(const TControl* control, const std::optional<TRect>& rect) const;
    virtual void RememberInnerRegion(const TControl* control, const std::optional<TRect>& rect);

    virtual bool KeepsTabKey() const { return false; }
    virtual bool UsesDefaultTabOrder() const { return false; }

    // Bound data
    virtual void BoundDataChanged() {}
    virtual void BoundDataSetChanged() {}
    virtual void StoreBoundValue() {}

    int PopupMenuLock = 0; // no context menu while above 0
    bool IsCreating() const { return Creating_; }

    void Paint() override;
    void Resize() override;
    void CreateHandle() override;
    void AdjustClientRect(TRect& rect) override;
    void AlignControls(TControl* control, TRect& rect) override;
    bool TakesFocusOnClick() const override;
    void AfterColorChange() override;
    void AfterCursorChange() override;
    void AfterFontChange() override;
    void DoContextPopup(TPoint point, bool& handled) override;
    void Notification(TComponent* component, TOperation operation) override;
    void PointerEntered(TControl* control) override;
    void PointerLeft(TControl* control) override;
    void CMCtl3DChanged(TMessage& message) override;
    void CMEnabledChanged(TMessage& message) override;
    void CMParentColorChanged(TMessage& message) override;
    void WMNCPaint(TMessage& message) override;
    void WMSetCursor(TMessage& message) override;
    void WMSetFocus(TMessage& message) override;
    void WMSettingChange(TMessage& message) override;
    void WMSysColorChange(TMessage& message) override;
    void WMWindowPosChanging(TMessage& message) override;

private:
    TRect FrameRect() const; // with the sides that are painted
    bool InnerControlFocused() const;
    bool GoesToInnerControl(int msg) const;
    void TakeStyleFont();
    void WatchMouse();

    Owned<TcxContainerStyle> Style_;
    std::unique_ptr<TdxThemeChangedNotificator> ThemeNotifier_;
    std::unique_ptr<TcxContainerViewInfo> ViewInfo_;
    TWinControl* InnerControl_ = nullptr;
    std::optional<TRect> InnerRegion_; // the last shape of the inner control's window
    int InnerAlignLock_ = 0;
    bool Creating_ = false;
    bool ContainerDestroying_ = false;
    bool PositioningInner_ = false;
    bool MirroringScrollBars_ = false;
    bool ChangeFromStyle_ = false;
};

inline constexpr int ContainerShadowDepth = 3; // below it and at its right
void PaintContainerShadow(TcxCanvas& canvas, const TRect& rect);

// Cuts a window to a rectangle, with its shadow and without what is excluded. Themed ones stay whole.
void SetContainerWindowRegion(HWND window, bool shadow, bool themed, const TRect& rect,
                              const TRect* exclude = nullptr);
bool ThemeObjectUsable(bool nativeStyle, TdxThemeObject object);

TcxScreenCanvas& SharedScreenCanvas();

// Calls its event when a component that it watches is freed.
class TcxFreeNotificator : public TComponent {
    Q_OBJECT

public:
    TEvent<TComponent*> OnFreeNotification;

protected:
    void Notification(TComponent* component, TOperation operation) override;
};
void RequestFreeNotice(TComponent* receiver, TComponent* source); // either may be null
