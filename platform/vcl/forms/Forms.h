#pragma once

#include "Pictures.h"
#include "WinControls.h"

#include <exception>

Q_MOC_INCLUDE("Menus.h")

class TMainMenu;

namespace Forms {
Q_NAMESPACE

enum TFormBorderStyle { bsNone, bsSingle, bsSizeable, bsDialog, bsToolWindow, bsSizeToolWin };
Q_ENUM_NS(TFormBorderStyle)

enum TBorderIcon { biSystemMenu = 1, biMinimize = 2, biMaximize = 4, biHelp = 8 };
Q_DECLARE_FLAGS(TBorderIcons, TBorderIcon)
Q_FLAG_NS(TBorderIcons)
Q_DECLARE_OPERATORS_FOR_FLAGS(TBorderIcons)

enum TPosition {
    poDesigned,
    poDefault,
    poDefaultPosOnly,
    poDefaultSizeOnly,
    poScreenCenter,
    poDesktopCenter,
    poMainFormCenter,
    poOwnerFormCenter
};
Q_ENUM_NS(TPosition)

enum TFormStyle { fsNormal, fsStayOnTop };
Q_ENUM_NS(TFormStyle)

enum TWindowState { wsNormal, wsMinimized, wsMaximized };
Q_ENUM_NS(TWindowState)

enum TCloseAction { caNone, caHide, caFree, caMinimize };
Q_ENUM_NS(TCloseAction)
} // namespace Forms
using namespace Forms;

using TCloseEvent = TEvent<QObject*, Forms::TCloseAction&>;
using TCloseQueryEvent = TEvent<QObject*, bool&>;

enum TModalResult { mrNone, mrOk, mrCancel, mrAbort, mrRetry, mrIgnore, mrYes, mrNo, mrAll };

// A top-level window. Its components come from the built-in text of its class.
class TForm : public TCustomControl {
    Q_OBJECT
    Q_PROPERTY(Forms::TBorderIcons BorderIcons READ BorderIcons WRITE SetBorderIcons)
    Q_PROPERTY(Forms::TFormBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)
    Q_PROPERTY(int BorderWidth READ BorderWidth WRITE SetBorderWidth)
    Q_PROPERTY(QString Caption READ Text WRITE SetText)
    Q_PROPERTY(TMainMenu* Menu READ Menu WRITE SetMenu)
    Q_PROPERTY(int ClientWidth READ ClientWidth WRITE SetClientWidth STORED false)
    Q_PROPERTY(int ClientHeight READ ClientHeight WRITE SetClientHeight STORED false)
    Q_PROPERTY(Forms::TFormStyle FormStyle READ FormStyle WRITE SetFormStyle)
    Q_PROPERTY(TPicture* Icon READ Icon WRITE SetIcon)
    Q_PROPERTY(bool KeyPreview MEMBER KeyPreview)
    Q_PROPERTY(Forms::TPosition Position READ Position WRITE SetPosition)
    Q_PROPERTY(Forms::TWindowState WindowState READ WindowState WRITE SetWindowState)
    Q_PROPERTY(TWinControl* ActiveControl READ ActiveControl WRITE SetActiveControl)
    Q_PROPERTY(TNotifyEvent OnActivate MEMBER OnActivate)
    Q_PROPERTY(TCloseEvent OnClose MEMBER OnClose)
    Q_PROPERTY(TCloseQueryEvent OnCloseQuery MEMBER OnCloseQuery)
    Q_PROPERTY(TNotifyEvent OnCreate MEMBER OnCreate)
    Q_PROPERTY(TNotifyEvent OnDeactivate MEMBER OnDeactivate)
    Q_PROPERTY(TNotifyEvent OnDestroy MEMBER OnDestroy)
    Q_PROPERTY(TNotifyEvent OnHide MEMBER OnHide)
    Q_PROPERTY(TNotifyEvent OnPaint MEMBER OnPaint)
    Q_PROPERTY(TNotifyEvent OnShow MEMBER OnShow)

public:
    Q_INVOKABLE TForm();

    // Reads the text of its class, if there is one, then fires OnCreate.
    void Create(TComponent* owner) override;
    void CreateNew(TComponent* owner); // without text

    TFormBorderStyle BorderStyle() const { return BorderStyle_; }
    void SetBorderStyle(TFormBorderStyle style);
    TBorderIcons BorderIcons() const { return BorderIcons_; }
    void SetBorderIcons(TBorderIcons icons);
    int BorderWidth() const { return BorderWidth_; }
    void SetBorderWidth(int width);
    TMainMenu* Menu() const { return Menu_; }
    void SetMenu(TMainMenu* menu);
    TFormStyle FormStyle() const { return FormStyle_; }
    void SetFormStyle(TFormStyle style);
    TPicture* Icon() const { return Icon_.get(); }
    void SetIcon(const TPicture* icon);
    TPosition Position() const { return Position_; }
    void SetPosition(TPosition position);
    TWindowState WindowState() const { return WindowState_; }
    void SetWindowState(TWindowState state);

    // The control that has the focus, or gets it when the form becomes active.
    TWinControl* ActiveControl() const { return ActiveControl_; }
    void SetActiveControl(TWinControl* control);
    bool Active() const { return Active_; }

    void Close(); // asks OnCloseQuery, then OnClose what to do
    bool CloseQuery();
    void Release(); // frees it when the message of the moment has been handled
    int ShowModal();
    int ModalResult = mrNone; // another value ends ShowModal
    bool Modal() const { return Modal_; }

    bool KeyPreview = false;
    bool OpensInactive = false;      // shown without becoming the active window
    bool SkipNextNCActivate = false; // set before a popup opens: LooksActive stays
    bool LooksActive() const { return LooksActive_; }
    void UpdateMenuBar(); // after a change of Menu's items

    TNotifyEvent OnActivate;
    TCloseEvent OnClose;
    TCloseQueryEvent OnCloseQuery;
    TNotifyEvent OnCreate;
    TNotifyEvent OnDeactivate;
    TNotifyEvent OnDestroy;
    TNotifyEvent OnHide;
    TNotifyEvent OnPaint;
    TNotifyEvent OnShow;

    void SetParent(TWinControl* parent) override; // docks it; null: it is a window of the desktop again
    void SetVisible(bool visible) override;
    void BringToFront() override;
    void SendToBack() override;
    bool CanFocus() const override;
    void SetFocus() override; // makes it the active form; ActiveControl gets the focus
    void WndProc(TMessage& message) override;

protected:
    void BeforeDestruction() override;
    void Destroy() override;
    void Detach() override;
    void Notification(TComponent* component, TOperation operation) override;
    void CreateParams(TWindowParams& params) override;
    void CreateWnd() override;
    TInsets InsetsWithoutWindow() const override;
    void Paint() override;

    virtual void Activate();
    virtual void Deactivate();
    virtual void DoShow();
    virtual void DoHide();
    virtual void DoClose(TCloseAction& action);

    void CMVisibleChanged(TMessage& message) override;
    void CMTextChanged(TMessage& message) override;
    void CMDialogKey(TMessage& message) override;
    void CMDialogChar(TMessage& message) override;
    void WMSetFocus(TMessage& message) override;
    void WMNCCalcSize(TMessage& message) override;
    void WMNCPaint(TMessage& message) override;
    virtual void WMActivate(TMessage& message);
    virtual void WMActivateApp(TMessage& message) { Q_UNUSED(message) }

private:
    friend class TWinControl;
    friend class TApplication;

    void PlaceOnScreen();
    void SetFrame(TWindowParams& params) const;
    void FrameChanged();
    QImage IconImage() const;
    void ClickMenuItem(const TMessage& message);
    void CloseModal();

    // FormFocus: which control has the focus
    // Controls that lose the focus get CM_EXIT before, the innermost first; each may refuse by raising.
    void SetFocusedControl(TWinControl* control, TFocusReason reason = TFocusReason::Program);
    void ControlUnavailable(TWinControl* control); // hidden, disabled or about to go
    void WindowFocused(TWinControl* control, TFocusReason reason);
    void FocusActiveControl();
    void ChangeActiveControl(TWinControl* control);
    bool CanHoldFocus(const TWinControl* control) const;
    bool TakesFocus() const;
    bool MovingFocus() const;
    std::exception_ptr MoveFocus(TFocusReason reason);
    bool TakeFocusStep(TFocusReason reason); // false: nothing is left to do
    bool FocusWindowOf(TWinControl* target, TFocusReason reason);
    TWinControl* Innermost() { return Entered_.empty() ? this : Entered_.back(); } // of Entered_
    void LeaveInnermost();
    void LeaveControls(const TWinControl* outer = nullptr); // it and all inside; null: all

    // The current move of the focus; the innermost one if its handlers have begun more.
    struct TFocusMove {
        bool Running = false;
        int Message = 0;         // MessagesInWork() when it began
        bool Passing = false;    // while ::SetFocus runs
        bool GivingBack = false; // takes the focus back from another window
    };

    TFormBorderStyle BorderStyle_ = bsSizeable;
    TBorderIcons BorderIcons_ = biSystemMenu | biMinimize | biMaximize;
    int BorderWidth_ = 0;
    TMainMenu* Menu_ = nullptr;
    TFormStyle FormStyle_ = fsNormal;
    Owned<TPicture> Icon_;
    TPosition Position_ = poDefaultPosOnly;
    TWindowState WindowState_ = wsNormal;
    TWinControl* ActiveControl_ = nullptr; // has the focus, or gets it when the move under way ends
    QPointer<TWinControl> FocusHolder_;    // had the focus last
    std::vector<TWinControl*> Entered_;    // have got CM_ENTER, outermost first
    TFocusMove FocusMove_;
    int FocusRequests_ = 0;
    bool FocusAnnounced_ = false; // CM_FOCUSCHANGED has been sent
    bool Active_ = false;
    bool LooksActive_ = false;
    bool Modal_ = false;
    bool ShowWhenRead_ = false; // the form's text makes it visible
    bool Placed_ = false;       // by Position, once
    bool Shown_ = false;        // its window is visible
};
