#pragma once

#include "Timers.h"
#include "cxEditOf.h"
#include "cxMaskEdit.h"
#include "cxSpinEditProperties.h"

// The control for numbers that can be typed, and stepped by buttons, keys and the wheel. Buttons step again
// and again while they are held.
class TcxCustomSpinEdit : public TcxCustomMaskEdit {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;
    using TcxCustomMaskEdit::Create;

    TcxCustomSpinEditProperties* CurrentSpinProperties() const {
        return static_cast<TcxCustomSpinEditProperties*>(CurrentProperties());
    }

    virtual TVariant Value() const; // while it is typed it can raise, since it may be no number yet
    virtual void SetValue(const TVariant& value); // what is no number is ignored
    virtual bool DoSpinStep(int direction);       // TcxSpinDirection; false: nothing has changed

    // The number that the text stands for, or what is wrong with it.
    bool ShownNumber(TVariant& number, QString& errorText) const;

    void SyncDisplayWithEditValue() override;
    TVariant DisplayToEditValue(const TVariant& displayValue) const override;
    TcxContainerStyleValues UnstoredStyleValues() const override { return svPopupBorderStyle; }
    void KeyUp(int& key, TShiftState shift) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override;
    void FocusSwitched() override;

protected:
    void Destroy() override;

    virtual TVariant StepFor(int direction) const;
    virtual QString ValueToText(const TVariant& value) const;
    void ClampValueToRange();

    void HandlePropertiesChange() override;
    void UpdateEditValueFromText() override;
    bool TextCanBeTyped() const override;
    bool IsValidChar(QChar character) const override;
    void HandleKeyDown(int& key, TShiftState shift) override;
    void HandleKeyPress(QChar& key) override;
    void ButtonPressed(int index) override;
    void PrepareViewData(TcxCustomEditViewData& data) const override;
    bool RecalcAndRepaint(TPoint mouse, TcxContainerButton button, TShiftState shift,
                          bool isMouseEvent) override;
    void DblClick() override;

private:
    bool NextSpinValue(int direction, TVariant& value) const;
    void ShowSteppedValue(const TVariant& value);
    void RememberShownValue();

    void RepeatStep();
    void StopSpinning();
    void PressButtonByKey(int index); // -1: none

    // The last value that was set or stepped to, with more digits than the text may show. It counts until the
    // text is another.
    TVariant KnownValue_;
    QString KnownText_;

    int PressedByKey_ = -1;
    Owned<TTimer> RepeatTimer_;
};

class TcxSpinEdit : public TcxEditOf<TcxCustomSpinEdit, TcxSpinEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxSpinEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(TVariant Value READ Value WRITE SetValue)

public:
    Q_INVOKABLE TcxSpinEdit() = default;
    bool StoresProperty(const QByteArray& name) const override;
};
