#include "cxCalculator.h"

#include "Desktop.h"
#include "Guards.h"
#include "Numbers.h"
#include "Regional.h"
#include "ResourceStrings.h"
#include "cxControlRoutines.h"
#include "cxWrittenNumbers.h"

#include <array>

namespace {

struct TButtonLook {
    const char* Caption;
    TColor Color;
};

TButtonLook LookOf(TcxCalcButton button) {
    if (button >= cbDigits && button < cbSign) {
        static constexpr const char* digits[] = {"0", "1", "2", "3", "4", "5", "6", "7", "8", "9"};
        return {digits[button - cbDigits], clBlue};
    }
    static constexpr TButtonLook before[cbDigits] = {{"Back", clMaroon}, {"CE", clMaroon}, {"C", clMaroon},
                                                     {"MC", clRed},      {"MR", clRed},    {"MS", clRed},
                                                     {"M+", clRed}};
    static constexpr TButtonLook behind[cbNone - cbSign] = {
        {"+/-", clBlue}, {"", clBlue},     {"/", clRed},  {"*", clRed},    {"-", clRed},
        {"+", clRed},    {"sqrt", clNavy}, {"%", clNavy}, {"1/x", clNavy}, {"=", clRed}};
    return button < cbDigits ? before[button] : behind[button - cbSign];
}

TcxCalcButton ButtonOfKey(int key, TShiftState shift) {
    struct TKey {
        int Key;
        bool Ctrl;
        TcxCalcButton Button;
    };
    static constexpr TKey keys[] = {
        {'C', false, cbClear},       {'R', false, cbReciprocal}, {'L', true, cbMemoryClear},
        {'R', true, cbMemoryRecall}, {'M', true, cbMemoryStore}, {'P', true, cbMemoryAdd},
    };
    if (key == VK_RETURN)
        return cbEqual;
    if (key == VK_ESCAPE)
        return cbClear;
    if (key == VK_DELETE)
        return cbClearEntry;
    constexpr int f9 = VK_F1 + 8;
    if (key == f9)
        return cbSign;
    for (const TKey& each : keys)
        if (each.Key == key && each.Ctrl == shift.testFlag(ssCtrl))
            return each.Button;
    return cbNone;
}

TcxCalcButton ButtonOfChar(QChar character) {
    static constexpr std::pair<char, TcxCalcButton> characters[] = {
        {VK_BACK, cbBack}, {'/', cbDivide},  {'*', cbMultiply}, {'-', cbSubtract},
        {'+', cbAdd},      {'%', cbPercent}, {'=', cbEqual},    {'@', cbSqrt}};
    if (character.isDigit()) // of any script
        return CalcDigit(character.digitValue());
    if (character == Regional().DecimalSeparator || character == ArabicDecimalSeparator || character == ',' ||
        character == '.')
        return cbDecimal;
    for (const auto& [each, button] : characters)
        if (character == QChar(each))
            return button;
    return cbNone;
}

} // namespace

void TcxCustomCalculator::Create(TComponent* owner) {
    TcxControl::Create(owner);
    SetControlStyle(csCaptureMouse | csOpaque);
    SetWantedKeys(wkAll | wkArrows | wkChars | wkTab);
    SetColor(clBtnFace);
    SetTabStop(true);
    SetBounds(Left(), Top(), 198, 131);
}

// Size

void TcxCustomCalculator::SetAutoFontSize(bool autoFontSize) {
    if (std::exchange(AutoFontSize_, autoFontSize) != autoFontSize)
        Restart();
}

void TcxCustomCalculator::Restart() {
    Calculation_.Display = DisplayText();
    const QString oldText = Calculation_.Display;
    Calculation_.Restart();
    DrawingCanvas().ReplaceFont(CurrentFont());
    Layout_ = AutoFontSize_
                  ? TcxCalculatorLayout::Fitting({ClientWidth(), ClientHeight()})
                  : TcxCalculatorLayout{2 * DrawingCanvas().MeasureTextHeight(QStringLiteral("Qq"))};
    const TSize size = Layout_.Size();
    WhileAlive(
        this, [&] { SetBounds(Left(), Top(), size.Width, size.Height); }, [&] { Invalidate(); },
        [&] { ShowChanges(oldText); });
}

void TcxCustomCalculator::Resize() {
    const DestroyGuard guard(this);
    if (BoundsRect().Size() != Layout_.Size())
        Restart();
    if (!guard.Fired())
        TcxControl::Resize();
}

void TcxCustomCalculator::AfterFontChange() {
    if (WhileAlive(this, [this] { TcxControl::AfterFontChange(); }))
        Restart();
}

// Calculating

void TcxCustomCalculator::ShowChanges(const QString& oldText) {
    if (Calculation_.Display == oldText)
        return;
    WhileAlive(
        this, [this] { SetDisplayText(Calculation_.Display); }, [this] { OnDisplayChange(this); });
}

void TcxCustomCalculator::ExecuteButton(TcxCalcButton button) {
    const DestroyGuard guard(this);
    OnButtonClick(this, button);
    if (guard.Fired())
        return;
    const QString oldText = DisplayText();
    Calculation_.Display = oldText;
    const TcxCalculation::TOutcome outcome = Calculation_.Press(button);
    if (outcome != TcxCalculation::TOutcome::Done && BeepOnError)
        Desktop().Beep();
    Invalidate(); // the memory's buttons may have changed
    ShowChanges(oldText);
    if (guard.Fired())
        return;
    if (outcome == TcxCalculation::TOutcome::Failed)
        OnError(this);
    else if (button == cbPercent || button == cbEqual)
        OnResult(this);
}

void TcxCustomCalculator::Finish() {
    if (Calculation_.IsUnfinished())
        ExecuteButton(cbEqual);
}

void TcxCustomCalculator::SeparateThousands() {
    const QString oldText = Calculation_.Display = DisplayText();
    Calculation_.SeparateThousands();
    ShowChanges(oldText);
}

void TcxCustomCalculator::CopyToClipboard() {
    TClipboardContent content;
    content.Text = DisplayText();
    Desktop().SetClipboard(content);
}

void TcxCustomCalculator::PasteFromClipboard() {
    const QString text = Desktop().ClipboardText();
    const auto number = ReadWrittenNumber(text);
    const QString oldText = DisplayText();
    if (number && !number->IsTooLarge()) {
        Calculation_.Enter(number->Value.ToDouble());
        ShowChanges(oldText);
    } else if (!text.isEmpty() && BeepOnError) {
        Desktop().Beep();
    }
}

// Painting

bool TcxCustomCalculator::IsGrayed(TcxCalcButton button) const {
    return (button == cbMemoryClear || button == cbMemoryRecall) && !Calculation_.HasMemory();
}

TcxButtonState TcxCustomCalculator::StateOf(TcxCalcButton button) const {
    if (IsGrayed(button) || !Enabled())
        return cxbsDisabled;
    if (button == HeldButton_ || button == KeyButton_)
        return cxbsPressed;
    if (button == HotButton_ && TrackedButton_ == cbNone)
        return cxbsHot;
    return button == cbEqual && Focused() ? cxbsDefault : cxbsNormal;
}

void TcxCustomCalculator::Paint() {
    TcxCanvas& canvas = DrawingCanvas();
    canvas.FillColor(ClientRect(), Color());
    canvas.ReplaceFont(CurrentFont());
    if (AutoFontSize_) {
        canvas.WrappedFont().SetSize(Layout_.FontSize());
        canvas.WrappedFont().SetStyle(Layout_.FontSize() >= 10 ? TFontStyles(fsBold) : TFontStyles());
    }
    for (int button = 0; button < cbNone; ++button)
        if (canvas.IsAreaVisible(Layout_.ButtonRect(TcxCalcButton(button))))
            PaintButton(canvas, TcxCalcButton(button));
}

void TcxCustomCalculator::PaintButton(TcxCanvas& canvas, TcxCalcButton button) {
    const TcxPainter painter = ButtonPainterClass();
    const TRect rect = Layout_.ButtonRect(button);
    const TcxButtonState state = StateOf(button);
    const TButtonLook look = LookOf(button);
    painter->PaintButton(canvas, rect, {}, state);
    canvas.WrappedFont().SetColor(look.Color);
    canvas.WrappedBrush().SetStyle(bsClear);
    const int shift = state == cxbsPressed ? painter->PressedCaptionShift() : 0;
    const QString caption = button == cbDecimal ? QString(Regional().DecimalSeparator)
                                                : ResolveResourceString(QString::fromLatin1(look.Caption));
    canvas.PaintText(caption, rect.Moved(shift, shift), tfHCenter | tfVCenter | tfSingleLine,
                     state != cxbsDisabled);
    canvas.WrappedBrush().SetStyle(bsSolid);
    if (button == cbEqual && Focused())
        canvas.PaintFocusFrame(rect.Inflated(-3, -3));
}

void TcxCustomCalculator::ChangeButton(TcxCalcButton& which, TcxCalcButton button) {
    const TcxCalcButton old = std::exchange(which, button);
    if (old == button)
        return;
    for (const TcxCalcButton changed : {old, button})
        if (changed != cbNone)
            InvalidateArea(Layout_.ButtonRect(changed));
}

// The release of a key may go to another control.
void TcxCustomCalculator::FocusSwitched() {
    ChangeButton(KeyButton_, cbNone);
    InvalidateArea(Layout_.ButtonRect(cbEqual));
    TcxControl::FocusSwitched();
}

// Mouse

void TcxCustomCalculator::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    if (!WhileAlive(this, [&] { TcxControl::MouseDown(button, shift, x, y); }) || button != mbLeft)
        return;
    const TcxCalcButton pressed = Layout_.ButtonAt({x, y});
    TrackedButton_ = IsGrayed(pressed) ? cbNone : pressed;
    ChangeButton(HeldButton_, TrackedButton_);
}

void TcxCustomCalculator::MouseMove(TShiftState shift, int x, int y) {
    if (!WhileAlive(this, [&] { TcxControl::MouseMove(shift, x, y); }))
        return;
    const TcxCalcButton under = Layout_.ButtonAt({x, y});
    if (!MouseCapture())
        TrackedButton_ = cbNone;
    if (TrackedButton_ != cbNone)
        ChangeButton(HeldButton_, under == TrackedButton_ ? under : cbNone);
    else if (ButtonPainterClass()->ButtonsTrackHot())
        ChangeButton(HotButton_, under);
}

void TcxCustomCalculator::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const TcxCalcButton pressed = std::exchange(TrackedButton_, cbNone);
    if (WhileAlive(this, [&] { TcxControl::MouseUp(button, shift, x, y); }) && button == mbLeft &&
        pressed != cbNone && pressed == Layout_.ButtonAt({x, y}))
        ExecuteButton(pressed);
}

void TcxCustomCalculator::PointerLeft(TControl* control) {
    ChangeButton(HotButton_, cbNone);
    TcxControl::PointerLeft(control);
}

void TcxCustomCalculator::WMCaptureChanged(TMessage& message) {
    ChangeButton(HeldButton_, cbNone);
    TcxControl::WMCaptureChanged(message);
}

// Keys. A held key counts only once, except Backspace.

void TcxCustomCalculator::PressByKey(TcxCalcButton button) {
    const bool isNew = button != KeyButton_;
    ChangeButton(KeyButton_, button);
    if (isNew || button == cbBack)
        ExecuteButton(button);
}

void TcxCustomCalculator::KeyDown(int& key, TShiftState shift) {
    if (!WhileAlive(this, [&] { TcxControl::KeyDown(key, shift); }))
        return;
    const TcxCalcButton button = ButtonOfKey(key, shift);
    if (button != cbNone)
        PressByKey(button);
}

void TcxCustomCalculator::KeyPress(QChar& key) {
    constexpr QChar copy(3), paste(22);
    if (!WhileAlive(this, [&] { TcxControl::KeyPress(key); }))
        return;
    const TcxCalcButton button = ButtonOfChar(key);
    if (key == copy)
        CopyToClipboard();
    else if (key == paste)
        PasteFromClipboard();
    else if (key == Regional().ThousandSeparator && key != Regional().DecimalSeparator)
        SeparateThousands();
    else if (button != cbNone)
        PressByKey(button);
}

void TcxCustomCalculator::WMKeyUp(TMessage& message) {
    ChangeButton(KeyButton_, cbNone);
    TcxControl::WMKeyUp(message);
}
