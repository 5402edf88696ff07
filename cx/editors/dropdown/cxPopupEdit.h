#pragma once

#include "cxDropDownEdit.h"
#include "cxEditOf.h"
#include "cxPopupEditProperties.h"

class TcxPopupEditPopupWindow : public TcxCustomEditPopupWindow {
    Q_OBJECT

public:
    void KeyDown(int& key, TShiftState shift) override;

protected:
    std::unique_ptr<TcxContainerViewInfo> CreateViewInfo() override {
        return std::make_unique<TcxPopupEditPopupWindowViewInfo>();
    }
};

// A text whose window shows any control of the form. The control lives there while the window is open.
class TcxCustomPopupEdit : public TcxCustomDropDownEdit {
    Q_OBJECT

public:
    TcxCustomPopupEditProperties* CurrentPopupProperties() const {
        return static_cast<TcxCustomPopupEditProperties*>(CurrentProperties());
    }
    void GoOnByKey(int key, TShiftState shift); // that has closed its window

protected:
    void Destroy() override;

    // What its window shows. Kinds with a control of their own give that.
    virtual TControl* PopupControl() { return CurrentPopupProperties()->PopupControl(); }

    Owned<TcxCustomEditPopupWindow> CreatePopupWindow() override;
    bool CanDropDown() override { return PopupControl(); }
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

class TcxPopupEdit : public TcxEditOf<TcxCustomPopupEdit, TcxPopupEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxPopupEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TcxPopupEdit() = default;
};
