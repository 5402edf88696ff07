#pragma once

#include "InputControls.h"

namespace Buttons {
Q_NAMESPACE

enum TCheckBoxState { cbUnchecked, cbChecked, cbGrayed };
Q_ENUM_NS(TCheckBoxState)
} // namespace Buttons
using namespace Buttons;

struct TButtonState {
    bool Pressed = false;
    bool Focused = false;
    bool Default = false; // Enter clicks it now
    bool Enabled = true;
};

// What push buttons, check boxes and radio buttons share: they are pushed with the mouse, the Space bar and
// the accelerator of their caption.
class TButtonControl : public TInputControl {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Text WRITE SetText)

public:
    TButtonControl();
    using TInputControl::Click;

protected:
    // Draws all of the control. The canvas has its font and colour.
    virtual void PaintItem(TCanvas& canvas, const TButtonState& state) = 0;
    virtual bool IsDefault() const { return false; }
    virtual void Push() = 0;                  // clicks a button, toggles a check box
    bool Pressed() const { return Pressed_; } // by the mouse only while the pointer is over it

    void Paint() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void KeyDown(int& key, TShiftState shift) override;
    void KeyUp(int& key, TShiftState shift) override;
    void WMCaptureChanged(TMessage& message) override;
    void WMSetFocus(TMessage& message) override;
    void WMKillFocus(TMessage& message) override;
    void CMTextChanged(TMessage& message) override;
    void CMDialogChar(TMessage& message) override;

private:
    void SetPressed(bool pressed);

    bool Pressed_ = false;
};

// A push button. With a ModalResult other than 0, a click closes the modal form that it is on.
class TButton : public TButtonControl {
    Q_OBJECT
    Q_PROPERTY(bool Cancel MEMBER Cancel)
    Q_PROPERTY(bool Default READ Default WRITE SetDefault)
    Q_PROPERTY(int ModalResult MEMBER ModalResult)

public:
    Q_INVOKABLE TButton() = default;
    void Create(TComponent* owner) override;
    void Click() override; // sets the form's modal result first

    bool Cancel = false;                      // Esc clicks it
    bool Default() const { return Default_; } // Enter clicks it while no other button has the focus
    void SetDefault(bool isDefault);
    int ModalResult = 0;

protected:
    void PaintItem(TCanvas& canvas, const TButtonState& state) override;
    bool IsDefault() const override { return Active_; }
    // A Cancel button doesn't take the focus, since an edit whose text isn't valid would refuse to lose it.
    bool TakesFocusWhenPushed() const override { return !Cancel || Default_; }
    void Push() override { Click(); }
    void CMDialogKey(TMessage& message) override;
    void CMFocusChanged(TMessage& message) override;

private:
    bool Default_ = false;
    bool Active_ = false; // Enter clicks it now
};

// A mark with a text beside it.
class TCheckControl : public TButtonControl {
    Q_OBJECT
    Q_PROPERTY(ControlTypes::TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(bool WordWrap READ WordWrap WRITE SetWordWrap)

public:
    void Create(TComponent* owner) override;

    TAlignment Alignment() const { return Alignment_; } // of the text; left: the mark stands at the right
    void SetAlignment(TAlignment alignment);
    bool WordWrap() const { return WordWrap_; }
    void SetWordWrap(bool wrap);
    bool ClicksDisabled = false; // while code changes the mark without a click

protected:
    virtual void PaintMark(TCanvas& canvas, const TRect& rect, const TButtonState& state) = 0;
    void PaintItem(TCanvas& canvas, const TButtonState& state) override;

private:
    TAlignment Alignment_ = taRightJustify;
    bool WordWrap_ = false;
};

class TCheckBox : public TCheckControl {
    Q_OBJECT
    Q_PROPERTY(bool AllowGrayed MEMBER AllowGrayed)
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked STORED false)
    Q_PROPERTY(Buttons::TCheckBoxState State READ State WRITE SetState)

public:
    Q_INVOKABLE TCheckBox() = default;
    void Create(TComponent* owner) override;

    bool AllowGrayed = false;
    bool Checked() const { return State_ == cbChecked; }
    void SetChecked(bool checked) { SetState(checked ? cbChecked : cbUnchecked); }
    TCheckBoxState State() const { return State_; }
    void SetState(TCheckBoxState state); // clicks, unless clicks are disabled

protected:
    virtual void Toggle();
    void Push() override { Toggle(); }
    void PaintMark(TCanvas& canvas, const TRect& rect, const TButtonState& state) override;

private:
    TCheckBoxState State_ = cbUnchecked;
};

// Checking one unchecks its siblings. Tab stops at the checked one, or at the first if none is checked.
class TRadioButton : public TCheckControl {
    Q_OBJECT
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked)

public:
    Q_INVOKABLE TRadioButton() = default;

    bool Checked() const { return Checked_; }
    virtual void SetChecked(bool checked); // checking clicks, unless ClicksDisabled; unchecking doesn't
    bool TakesTab() const override;

protected:
    virtual void UncheckSiblings();
    void Push() override { SetChecked(true); }
    void PaintMark(TCanvas& canvas, const TRect& rect, const TButtonState& state) override;
    void CMDialogKey(TMessage& message) override; // arrows check the next one

private:
    bool Checked_ = false;
};
