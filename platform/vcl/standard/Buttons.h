#pragma once

#include "WinControls.h"

namespace Buttons {
Q_NAMESPACE

enum TCheckBoxState { cbUnchecked, cbChecked, cbGrayed };
Q_ENUM_NS(TCheckBoxState)
} // namespace Buttons
using namespace Buttons;

struct TButtonState {
    bool Pressed = false;
    bool Focused = false;
    bool Default = false;
    bool Hot = false;
    bool Enabled = true;
};

// What push buttons, check boxes and radio buttons share: pressing by mouse and Space, accelerators.
class TButtonControl : public TCustomControl {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Text WRITE SetText)

public:
    TButtonControl();
    void Click() override;

protected:
    virtual void PaintItem(TCanvas& canvas, const TButtonState& state) = 0;
    bool Pressed() const { return Pressed_; } // only while the pointer is over it

    void Paint() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void KeyDown(int& key, TShiftState shift) override;
    void KeyUp(int& key, TShiftState shift) override;
    void WMSetFocus(TMessage& message) override;
    void WMKillFocus(TMessage& message) override;
    void CMTextChanged(TMessage& message) override;
    void CMEnabledChanged(TMessage& message) override;
    void CMDialogChar(TMessage& message) override;

private:
    bool Pressed_ = false;
    bool Holding_ = false; // the mouse or Space went down on it
};

// A push button. A modal result other than 0 closes the form that shows it.
class TButton : public TButtonControl {
    Q_OBJECT
    Q_PROPERTY(bool Cancel MEMBER Cancel)
    Q_PROPERTY(bool Default READ Default WRITE SetDefault)
    Q_PROPERTY(int ModalResult MEMBER ModalResult)

public:
    Q_INVOKABLE TButton();
    void Click() override;

    bool Cancel = false;                      // Esc clicks it
    bool Default() const { return Default_; } // Enter clicks it while no other button has the focus
    void SetDefault(bool isDefault);
    int ModalResult = 0;

protected:
    void PaintItem(TCanvas& canvas, const TButtonState& state) override;
    void CMDialogKey(TMessage& message) override;
    void CMFocusChanged(TMessage& message) override;

private:
    bool Default_ = false;
    bool Active_ = false; // Enter clicks it now
};

class TCheckBox : public TButtonControl {
    Q_OBJECT
    Q_PROPERTY(bool AllowGrayed MEMBER AllowGrayed)
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked STORED false)
    Q_PROPERTY(Buttons::TCheckBoxState State READ State WRITE SetState)

public:
    Q_INVOKABLE TCheckBox();
    void Click() override;

    bool AllowGrayed = false;
    bool Checked() const { return State_ == cbChecked; }
    void SetChecked(bool checked) { SetState(checked ? cbChecked : cbUnchecked); }
    TCheckBoxState State() const { return State_; }
    void SetState(TCheckBoxState state); // clicks, unless clicks are disabled
    bool ClicksDisabled = false;

protected:
    virtual void Toggle();
    void PaintItem(TCanvas& canvas, const TButtonState& state) override;

private:
    TCheckBoxState State_ = cbUnchecked;
};

// Checking one unchecks its siblings.
class TRadioButton : public TButtonControl {
    Q_OBJECT
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked)

public:
    Q_INVOKABLE TRadioButton();
    void Click() override;

    bool Checked() const { return Checked_; }
    void SetChecked(bool checked); // checking clicks, unless clicks are disabled; unchecking never does
    bool ClicksDisabled = false;

protected:
    void PaintItem(TCanvas& canvas, const TButtonState& state) override;

private:
    bool Checked_ = false;
};
