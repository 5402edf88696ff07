#pragma once

#include "cxDropDownEditProperties.h"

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
