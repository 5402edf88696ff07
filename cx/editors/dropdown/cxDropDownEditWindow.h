#pragma once

#include "cxDropDownWindow.h"
#include "cxPopupPainting.h"

class TcxCustomDropDownEdit;

// The window that drops down from an edit. Its content fills it. The user can resize it by the edges that lie
// away from the edit, and close it on its panel.
class TcxCustomEditPopupWindow : public TcxCustomPopupWindow {
    Q_OBJECT

public:
    using TcxCustomPopupWindow::Create;
    void Create(TControl* ownerControl) override;

    TcxCustomDropDownEdit& Edit() const;
    TcxCustomEditPopupWindowViewInfo& ViewInfo() const {
        return static_cast<TcxCustomEditPopupWindowViewInfo&>(TcxCustomPopupWindow::ViewInfo());
    }

    bool FitsContent = true;
    TSize StoredSize; // without FitsContent; 0: the kind decides
    TSize MinSize;    // of one that the user can resize
    bool ResizedByUser = false;

    void ShowPopupWindow(TWinControl* focusedControl = nullptr) override;
    void Arrange();                      // anew while it is open
    void PostTypedChar(QChar character); // for the control that will have the focus here

protected:
    // The size that it should get, before it is raised to the least one.
    virtual TSize WantedSize(TSize content) const;
    virtual void ForwardTypedChar(QChar character);

    std::unique_ptr<TcxContainerViewInfo> CreateViewInfo() override;
    void ComputeViewInfo() override;
    void PreparePopup() override;
    void FitToContents() override;
    TPoint FindPlacement() const override;
    void AfterShow() override;
    void AfterClose() override;
    void AcceptAndClose();
    virtual void CancelAndClose();

    void CMDialogKey(TMessage& message) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void PointerLeft(TControl* control) override;
    void Resize() override;
    void WMCaptureChanged(TMessage& message) override;
    void WMSetCursor(TMessage& message) override;
    void WndProc(TMessage& message) override;

private:
    TSize AtLeast(TSize size) const;
    void TakeShape();
    void SizeWithMouse(TPoint mouse);
    void SetCloseButtonState(TcxButtonState state);
    void UseCloseButton();

    struct TSizing { // points and places on the screen
        TPoint Direction;
        TPoint From;
        TRect Bounds;
    };
    std::optional<TSizing> Sizing_;

    bool IsReady_ = false; // for typed characters
    QString TypedEarly_;   // what was typed before that
};
