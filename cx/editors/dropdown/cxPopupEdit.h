#pragma once

#include "cxDropDownEdit.h"

class TcxCustomPopupEditProperties : public TcxCustomDropDownEditProperties {
    Q_OBJECT
    Q_PROPERTY(bool ImmediatePopup MEMBER ImmediatePopup)
    Q_PROPERTY(bool PopupAutoSize MEMBER PopupAutoSize)
    Q_PROPERTY(bool PopupClientEdge READ PopupClientEdge WRITE SetPopupClientEdge)
    Q_PROPERTY(TControl* PopupControl READ PopupControl WRITE SetPopupControl)
    Q_PROPERTY(int PopupHeight READ PopupHeight WRITE SetPopupHeight)
    Q_PROPERTY(int PopupMinHeight READ PopupMinHeight WRITE SetPopupMinHeight)
    Q_PROPERTY(int PopupMinWidth READ PopupMinWidth WRITE SetPopupMinWidth)
    Q_PROPERTY(bool PopupSizeable READ PopupSizeable WRITE SetPopupSizeable)
    Q_PROPERTY(bool PopupSysPanelStyle READ PopupSysPanelStyle WRITE SetPopupSysPanelStyle)
    Q_PROPERTY(int PopupWidth READ PopupWidth WRITE SetPopupWidth)
    Q_PROPERTY(TCloseQueryEvent OnCloseQuery MEMBER OnCloseQuery)

public:
    using TcxCustomDropDownEditProperties::Create;
    void Create(TPersistent* owner) override;

    TControl* PopupControl() const { return PopupControl_; } // that the window shows
    void SetPopupControl(TControl* control) { PopupControl_ = control; }

    bool HasDropDownList() const override { return false; }
    bool PopupCapturesFocus() const override { return true; }
    ClassOf<TcxCustomEdit> EditControlClass() const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;

private:
    QPointer<TControl> PopupControl_;
};

class TcxPopupEditProperties : public TcxCustomPopupEditProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxPopupEditProperties() = default;
    using TcxCustomPopupEditProperties::Create;
    void Create(TPersistent* owner) override;
};

// A text whose window shows any control of the form. The control lives there while the window is open.
class TcxCustomPopupEdit : public TcxCustomDropDownEdit {
    Q_OBJECT

public:
    ClassOf<TcxCustomEditProperties> EditPropertiesClass() const override;
    TcxCustomPopupEditProperties* CurrentPopupProperties() const {
        return static_cast<TcxCustomPopupEditProperties*>(CurrentProperties());
    }

protected:
    Owned<TcxCustomEditPopupWindow> CreatePopupWindow() override;
    bool CanDropDown() override { return CurrentPopupProperties()->PopupControl(); }
    void PreparePopup() override;
    void DisplayPopup() override;
    TSize PopupContentSize() override;
    TWinControl* PopupFocusControl() override;
    void ReleasePopupContent() override;
    void HandlePopupClosed() override;
    void Notification(TComponent* component, TOperation operation) override;

private:
    void AdoptPopupControl();

    // The control in the window, and how it was before.
    struct TAdopted {
        QPointer<TControl> Control;
        QPointer<TWinControl> Parent;
        TAlign Align = alNone;
        TRect Bounds;
        bool Visible = false;
        TFormBorderStyle BorderStyle = Forms::bsNone;
    };
    TAdopted Adopted_;
};

class TcxPopupEdit : public TcxCustomPopupEdit {
    Q_OBJECT
    Q_PROPERTY(TcxPopupEditProperties* Properties READ Properties WRITE SetProperties)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TcxPopupEdit() = default;

    TcxPopupEditProperties* Properties() const {
        return static_cast<TcxPopupEditProperties*>(OwnProperties());
    }
    void SetProperties(const TcxPopupEditProperties* properties) { OwnProperties()->Assign(properties); }
};
