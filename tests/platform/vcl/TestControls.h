#pragma once

#include "Forms.h"
#include "ScriptDesktop.h"

// A form without a text, 400 x 300 inside, and controls that write down what happens to them.

using TLog = QStringList;

inline std::string Joined(const TLog& log) {
    return log.join(", ").toStdString();
}

class TTestForm : public TForm {
    Q_OBJECT

public:
    void Create(TComponent* owner) override {
        CreateNew(owner);
        SetPosition(poDesigned);
        SetBorderStyle(bsNone);
        SetBounds(100, 100, 400, 300);
        SetColor(clBtnFace);
    }
};

class TTestControl : public TCustomControl {
    Q_OBJECT

public:
    TTestControl() { SetTabStop(true); }

    using TControl::SetControlStyle;

    TLog* Log = nullptr;
    int DialogCodes = 0;

protected:
    void DoEnter() override {
        Say("enter");
        TCustomControl::DoEnter();
    }
    void DoExit() override {
        Say("exit");
        TCustomControl::DoExit();
    }
    void WMSetFocus(TMessage& message) override {
        Say("gets from " + NameOf(message.Other));
        TCustomControl::WMSetFocus(message);
    }
    void WMKillFocus(TMessage& message) override {
        Say("loses to " + NameOf(message.Other));
        TCustomControl::WMKillFocus(message);
    }
    void WMGetDlgCode(TMessage& message) override { message.Result = DialogCodes; }
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override {
        const DestroyGuard guard(this);
        if (TabStop() && !Focused())
            SetFocus();
        if (guard.Fired())
            return;
        Say(shift.testFlag(ssDouble) ? "double down" : "down");
        TCustomControl::MouseDown(button, shift, x, y);
    }
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override {
        Say("up");
        TCustomControl::MouseUp(button, shift, x, y);
    }
    void Click() override {
        Say("click");
        TCustomControl::Click();
    }
    void DblClick() override {
        Say("double click");
        TCustomControl::DblClick();
    }

private:
    static QString NameOf(HWND window) {
        const TWinControl* control = FindControl(window);
        return control ? control->Name() : "none";
    }
    void Say(const QString& what) {
        if (Log)
            *Log << Name() + ' ' + what;
    }
};

class TTestGraphic : public TGraphicControl {
    Q_OBJECT

protected:
    void Paint() override { Canvas().FillRect(ClientRect()); }
};

template <class T = TTestControl>
T* Add(TWinControl* parent, const char* name, const TRect& bounds) {
    TForm* form = GetParentForm(parent);
    T* control = New<T>(form);
    control->SetName(name);
    control->SetBoundsRect(bounds);
    control->SetParent(parent);
    return control;
}
