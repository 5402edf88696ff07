#pragma once

#include "cxCalculatorLayout.h"
#include "cxControls.h"

using TcxCalcButtonClickEvent = TEvent<QObject*, TcxCalcButton&>;

// A drawn pocket calculator, used by mouse and keys. Descendants hold the text that it shows.
class TcxCustomCalculator : public TcxControl {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;

    bool AutoFontSize() const { return AutoFontSize_; } // as large as there is room, else as its font
    void SetAutoFontSize(bool autoFontSize);
    bool BeepOnError = true;
    int Precision() const { return Calculation_.Precision; } // most digits of a number
    void SetPrecision(int precision) { Calculation_.Precision = precision; }

    void ExecuteButton(TcxCalcButton button);
    void Finish(); // presses "=" if an operator waits for it
    void CopyToClipboard();
    void PasteFromClipboard(); // ignores a text that is no number
    void Restart();            // with the size that its font asks for, and nothing remembered

    TNotifyEvent OnDisplayChange;
    TcxCalcButtonClickEvent OnButtonClick; // may put another button in its place
    TNotifyEvent OnError;
    TNotifyEvent OnResult;

protected:
    virtual QString DisplayText() const = 0;
    virtual void SetDisplayText(const QString& text) = 0;
    virtual TcxPainter ButtonPainterClass() const = 0;

    void Paint() override;
    void Resize() override;
    void AfterFontChange() override;
    void FocusSwitched() override;
    void KeyDown(int& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void PointerLeft(TControl* control) override;
    void WMKeyUp(TMessage& message) override; // also of keys that only type
    void WMCaptureChanged(TMessage& message) override;

private:
    bool IsGrayed(TcxCalcButton button) const;
    TcxButtonState StateOf(TcxCalcButton button) const;
    void PaintButton(TcxCanvas& canvas, TcxCalcButton button);
    void ShowChanges(const QString& oldText);
    void ChangeButton(TcxCalcButton& which, TcxCalcButton button); // that is hot or pressed
    void SeparateThousands();
    void PressByKey(TcxCalcButton button);

    TcxCalculation Calculation_;
    TcxCalculatorLayout Layout_;
    bool AutoFontSize_ = true;
    TcxCalcButton HotButton_ = cbNone;
    TcxCalcButton TrackedButton_ = cbNone; // on which the mouse was pressed
    TcxCalcButton HeldButton_ = cbNone;    // the same, while the mouse is over it
    TcxCalcButton KeyButton_ = cbNone;     // whose key is held
};
