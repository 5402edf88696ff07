#pragma once

#include "cxContainer.h"
#include "cxPopupWindow.h"

// The base of all windows that drop down from a control. One that takes the focus is the active window while
// it is open, and ShowPopupWindow returns when it has closed; one that doesn't floats over its owner, which
// keeps the keyboard. A press elsewhere closes it, and so does whatever hides or leaves its owner.
class TcxCustomPopupWindow : public TcxPopupWindow {
    Q_OBJECT

public:
    using TcxPopupWindow::Create;
    virtual void Create(TControl* ownerControl);

    // When the window doesn't take the focus, focusedControl is the one that keeps it.
    virtual void ShowPopupWindow(TWinControl* focusedControl = nullptr);
    virtual void ClosePopupWindow(bool checkCloseQuery = false);
    void HidePopup() override { ClosePopupWindow(); }
    bool IsPoppedUp() const;
    void PostPopupCloseRequest(); // closes after the present message, and the owner gets the focus
    void PostPopupRequest(TWinControl* focusedControl);
    bool PopupRequested(); // and not yet shown
    void CancelPopupRequest();

    bool TakesFocus() const { return TakesFocus_; }
    void SetTakesFocus(bool takesFocus) { ChangeWindow(TakesFocus_, takesFocus); }
    bool FollowTopmost() const { return FollowTopmost_; } // stays on top when its owner's form does
    void SetFollowTopmost(bool followTopmost) { ChangeWindow(FollowTopmost_, followTopmost); }
    bool RunsModalLoop = true;

    // Set when the press that closed it was on its owner, so that the owner doesn't open it again by that
    // press. Cleared when it is shown.
    bool ClosedByClick = false;

    TControl* OwnerControl() const { return OwnerControl_; }
    TForm* OwnerForm() const { return GetParentForm(OwnerControl_); }
    TcxContainerStyle* Style() const { return Style_.get(); }
    TcxContainerViewInfo& ViewInfo() const { return *ViewInfo_; }

    TNotifyEvent OnClosed;
    TNotifyEvent OnClosing;
    TNotifyEvent OnShown;
    TNotifyEvent OnShowing;

    bool Focused() const override;
    bool CanFocus() const override { return Visible(); }
    void WndProc(TMessage& message) override;

protected:
    friend class TcxPopups;

    void Destroy() override;
    void Notification(TComponent* component, TOperation operation) override;

    virtual Owned<TcxContainerStyle> CreateStyle();
    virtual std::unique_ptr<TcxContainerViewInfo> CreateViewInfo();
    virtual void ComputeViewInfo(); // before its controls are aligned and before it is painted
    virtual void AfterStyleChange() {}
    virtual void BeforeClose() { OnClosing(this); }
    virtual void AfterClose() { OnClosed(this); }
    virtual void AfterShow() { OnShown(this); }
    virtual bool ErasesBackground() const { return false; }
    virtual bool AcceptsKey(int key) const; // with Alt, while it is open without the focus
    virtual void PointerEntered(TControl* control) { Q_UNUSED(control) }
    virtual void PointerLeft(TControl* control) { Q_UNUSED(control) }

    void PreparePopup() override {}
    void AfterVisibilityChange() override;
    void CreateParams(TWindowParams& params) override;
    void AdjustClientRect(TRect& rect) override;
    void Paint() override;
    void Deactivate() override;
    void KeyDown(int& key, TShiftState shift) override;
    void CMMouseEnter(TMessage& message) override;
    void CMMouseLeave(TMessage& message) override;
    void WMActivateApp(TMessage& message) override { Q_UNUSED(message) }
    void WMEraseBkgnd(TMessage& message) override;

private:
    void ChangeWindow(bool& setting, bool value);
    void ChooseFocusedControl(TWinControl* wanted);
    void ShowWithFocus();
    void ShowWithoutFocus();
    void RunUntilClosed();
    void CloseByRequest();
    void CloseFromFrame();
    void FocusOwner();
    bool OwnerOnTop() const;

    Owned<TcxContainerStyle> Style_;
    std::unique_ptr<TcxContainerViewInfo> ViewInfo_;
    QPointer<TControl> OwnerControl_;
    QPointer<TWinControl> FocusedControl_;
    bool TakesFocus_ = true;
    bool FollowTopmost_ = false;
    bool ClosingByRequest_ = false;
};
