#include "cxSpinEdit.h"

#include "Desktop.h"
#include "Regional.h"
#include "cxSpinEditViews.h"
#include "cxVariants.h"

static constexpr int FirstRepeat = 400; // milliseconds
static constexpr int NextRepeats = 100;

// The direction of a key; -1: it doesn't step.
static int StepKeyDirection(int key) {
    static constexpr int keys[] = {VK_DOWN, VK_UP, VK_NEXT, VK_PRIOR};
    const auto found = std::ranges::find(keys, key);
    return found == std::end(keys) ? -1 : int(found - keys);
}

void TcxCustomSpinEdit::Create(TComponent* owner) {
    RepeatTimer_ = NewOwned<TTimer>(nullptr);
    RepeatTimer_->SetEnabled(false);
    RepeatTimer_->OnTimer = [this](QObject*) { RepeatStep(); };
    TcxCustomMaskEdit::Create(owner);
    SetEditValue(0);
}

void TcxCustomSpinEdit::Destroy() {
    RepeatTimer_.reset();
    TcxCustomMaskEdit::Destroy();
}

bool TcxSpinEdit::StoresProperty(const QByteArray& name) const {
    return name == "Value" ? Value() != TVariant(0) : TcxCustomSpinEdit::StoresProperty(name);
}

// The value

bool TcxCustomSpinEdit::ShownNumber(TVariant& number, QString& errorText) const {
    const TcxCustomSpinEditProperties& properties = *CurrentSpinProperties();
    const QString text = DisplayText();
    if (text.isEmpty())
        number = properties.Zero();
    else if (text == KnownText_)
        number = KnownValue_;
    else
        return properties.TextToNumber(text, number, errorText);
    return true;
}

TVariant TcxCustomSpinEdit::DisplayToEditValue(const TVariant& displayValue) const {
    const TcxCustomSpinEditProperties& properties = *CurrentSpinProperties();
    const QString text = VarToStr(displayValue);
    const auto* data = properties.DefaultValuesProvider();
    if (text.isEmpty())
        return data && data->DataIsRequired() ? properties.Zero() : TVariant::Null();
    TVariant number;
    QString errorText;
    if (!properties.TextToNumber(text, number, errorText))
        throw EcxEditError(errorText);
    return number;
}

TVariant TcxCustomSpinEdit::Value() const {
    TVariant number;
    QString errorText;
    if (Focused()) {
        if (!ShownNumber(number, errorText))
            throw EcxEditError(errorText);
    } else if (VarIsNull(EditValue()) || !CurrentSpinProperties()->ToNumber(EditValue(), number)) {
        number = CurrentSpinProperties()->Zero();
    }
    return number;
}

void TcxCustomSpinEdit::SetValue(const TVariant& value) {
    TVariant number;
    if (IsNumericVariant(value) && CurrentSpinProperties()->ToNumber(value, number))
        TakeEditValue(number);
}

void TcxCustomSpinEdit::RememberShownValue() {
    if (!CurrentSpinProperties()->ToNumber(EditValue(), KnownValue_))
        KnownValue_ = CurrentSpinProperties()->Zero();
    KnownText_ = DisplayText();
}

void TcxCustomSpinEdit::SyncDisplayWithEditValue() {
    WhileAlive(
        this, [&] { TcxCustomMaskEdit::SyncDisplayWithEditValue(); }, [&] { RememberShownValue(); });
}

void TcxCustomSpinEdit::UpdateEditValueFromText() {
    WhileAlive(
        this, [&] { TcxCustomMaskEdit::UpdateEditValueFromText(); }, [&] { RememberShownValue(); });
}

void TcxCustomSpinEdit::HandlePropertiesChange() {
    const DestroyGuard guard(this);
    TcxCustomMaskEdit::HandlePropertiesChange();
    if (!guard.Fired() && !InDesignMode() && Modified())
        ClampValueToRange();
}

void TcxCustomSpinEdit::ClampValueToRange() {
    TVariant number;
    QString errorText;
    if (!ShownNumber(number, errorText))
        return; // still being typed
    const TVariant clamped = CurrentSpinProperties()->ClampToRange(number);
    if (clamped != number)
        AsUserChange([&] { SetValue(clamped); });
}

// Steps

TVariant TcxCustomSpinEdit::StepFor(int direction) const {
    const TcxCustomSpinEditProperties& properties = *CurrentSpinProperties();
    const double size = direction >= sdFastDown ? properties.LargeIncrement : properties.Increment;
    const TVariant step = direction == sdUp || direction == sdFastUp ? size : -size;
    return properties.ValueType() == vtInt ? TVariant(step.ToInt64()) : step;
}

QString TcxCustomSpinEdit::ValueToText(const TVariant& value) const {
    return VarToStr(CurrentProperties()->MakeDisplayValue(value, IsInEditingState()));
}

// A sum of fractions has no more decimals than they have.
static TVariant Sum(const TVariant& value, const TVariant& step) {
    const TVariant sum = value + step;
    if (sum.Kind() != TVarKind::Double)
        return sum;
    constexpr int allDigits = 17;
    const int decimals = std::max(value.ToDecimal().Decimals(), step.ToDecimal().Decimals());
    return TDecimal::FromDouble(sum.ToDouble(), allDigits).Rounded(-decimals).ToDouble();
}

// False: the range leaves no room for the step. An empty text counts as 0, which may be outside: then the
// first step leads to the limit, not past it.
bool TcxCustomSpinEdit::NextSpinValue(int direction, TVariant& next) const {
    const TcxCustomSpinEditProperties& properties = *CurrentSpinProperties();
    const bool isUp = direction == sdUp || direction == sdFastUp;
    const TVariant value = DisplayText().isEmpty() ? TVariant(0) : Value();
    next = Sum(value, StepFor(direction));
    if (!properties.HasRange())
        return true;

    const TVariant min = properties.MinValue();
    const TVariant max = properties.MaxValue();
    if (value < min || value > max) { // only the way back is open
        next = isUp ? min : max;
        return isUp == (value < min);
    }
    if (next >= min && next <= max)
        return true;
    if (properties.SpinLimitMode() == TcxCustomSpinEditProperties::slmStopAtLimit)
        next = next < min ? min : max;
    return properties.SpinLimitMode() != TcxCustomSpinEditProperties::slmRefuse;
}

bool TcxCustomSpinEdit::DoSpinStep(int direction) {
    const DestroyGuard guard(this);
    bool changed = false;
    WithEventsHeld([&] {
        TVariant value;
        if (!CurrentProperties()->CanEditValue() || !NextSpinValue(direction, value) ||
            !CurrentSpinProperties()->ToNumber(value, value) || !RequestEditing())
            return;
        const QString oldText = Text();
        ShowSteppedValue(value);
        changed = !guard.Fired() && Text() != oldText;
        if (!changed)
            return;
        SetModified(true);
        const bool atOnce = CurrentProperties()->ImmediatePost || !Focused(); // else when the focus leaves
        const bool posts = atOnce && TakeDisplayValue();
        if (!posts || guard.Fired())
            return;
        PostEditValue();
        if (!guard.Fired())
            SyncDisplayWithEditValue();
    });
    return changed;
}

void TcxCustomSpinEdit::ShowSteppedValue(const TVariant& value) {
    const int start = SelStart();
    const int length = SelLength();
    KnownValue_ = value;
    KnownText_ = ValueToText(value);
    const DestroyGuard guard(this);
    AsUserChange([this] { ShowDisplayValue(KnownText_); });
    if (guard.Fired() || !CurrentSpinProperties()->KeepsSelectionOnSpin())
        return;
    SetSelStart(start);
    SetSelLength(length);
}

// Buttons

void TcxCustomSpinEdit::ButtonPressed(int index) {
    const DestroyGuard guard(this);
    TcxCustomMaskEdit::ButtonPressed(index);
    if (guard.Fired() || PressedByKey_ >= 0)
        return;
    DoSpinStep(index);
    if (guard.Fired() || CurrentProperties()->ReadOnly() || EditViewInfo().PressedButton < 0)
        return;
    RepeatTimer_->SetInterval(FirstRepeat);
    RepeatTimer_->SetEnabled(true);
}

// The button under the mouse decides, which may be another by now.
void TcxCustomSpinEdit::RepeatStep() {
    RepeatTimer_->SetInterval(NextRepeats);
    if (EditViewInfo().PressedButton >= 0)
        DoSpinStep(EditViewInfo().PressedButton);
}

void TcxCustomSpinEdit::StopSpinning() {
    if (!RepeatTimer_->Enabled() && PressedByKey_ < 0)
        return;
    RepeatTimer_->SetEnabled(false);
    const DestroyGuard guard(this);
    if (MouseCapture())
        SetMouseCapture(false);
    if (!guard.Fired())
        PressButtonByKey(-1);
}

void TcxCustomSpinEdit::PressButtonByKey(int index) {
    if (!EditViewInfo().Buttons.empty() && std::exchange(PressedByKey_, index) != index)
        RefreshState();
}

void TcxCustomSpinEdit::PrepareViewData(TcxCustomEditViewData& data) const {
    TcxCustomMaskEdit::PrepareViewData(data);
    static_cast<TcxSpinEditViewData&>(data).PressedByKey = PressedByKey_;
}

bool TcxCustomSpinEdit::RecalcAndRepaint(TPoint mouse, TcxContainerButton button, TShiftState shift,
                                         bool isMouseEvent) {
    const DestroyGuard guard(this);
    const bool changed = TcxCustomMaskEdit::RecalcAndRepaint(mouse, button, shift, isMouseEvent);
    if (!guard.Fired() && EditViewInfo().PressedButton < 0 && !MouseCapture())
        StopSpinning();
    return changed;
}

void TcxCustomSpinEdit::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { TcxCustomMaskEdit::MouseUp(button, shift, x, y); }, [&] { StopSpinning(); });
}

void TcxCustomSpinEdit::DblClick() {
    const DestroyGuard guard(this);
    TcxCustomMaskEdit::DblClick();
    if (!guard.Fired() && EditViewInfo().ButtonAt(ScreenToClient(GetCursorPos())) < 0)
        StopSpinning();
}

void TcxCustomSpinEdit::FocusSwitched() {
    WhileAlive(
        this, [&] { TcxCustomMaskEdit::FocusSwitched(); }, [&] { StopSpinning(); });
}

bool TcxCustomSpinEdit::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    const DestroyGuard guard(this);
    if (TcxCustomMaskEdit::DoMouseWheel(shift, delta, screenPoint) || guard.Fired())
        return true;
    if (!WheelSteps(shift, screenPoint))
        return false;
    for (int notches = std::abs(delta) / WheelNotch; notches > 0 && !guard.Fired(); --notches)
        DoSpinStep(delta > 0 ? sdUp : sdDown);
    return true;
}

// Keys

bool TcxCustomSpinEdit::TextCanBeTyped() const {
    return CurrentSpinProperties()->CanEdit() && TcxCustomMaskEdit::TextCanBeTyped();
}

bool TcxCustomSpinEdit::IsValidChar(QChar character) const {
    const bool types = character >= ' ' || character == CharOf(VK_BACK);
    return !types || (CurrentSpinProperties()->CanEdit() &&
                      (character < ' ' || TcxCustomMaskEdit::IsValidChar(character)));
}

void TcxCustomSpinEdit::HandleKeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    const int direction = StepKeyDirection(key);
    if (direction >= 0 && (!CurrentSpinProperties()->UseCtrlIncrement || shift.testFlag(ssCtrl))) {
        key = 0;
        if (!EditingAllowed())
            return;
        if (MouseCapture())
            SetMouseCapture(false);
        if (!guard.Fired())
            PressButtonByKey(direction);
        if (!guard.Fired())
            DoSpinStep(direction);
        return;
    }
    StopSpinning();
    if (guard.Fired())
        return;
    if (!CurrentSpinProperties()->CanEdit() && IsEditingKey(key, shift))
        HandKeyToHost(key, shift);
    else
        TcxCustomMaskEdit::HandleKeyDown(key, shift);
}

void TcxCustomSpinEdit::KeyUp(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TcxCustomMaskEdit::KeyUp(key, shift);
    if (!guard.Fired() && StepKeyDirection(key) >= 0)
        StopSpinning();
}

void TcxCustomSpinEdit::HandleKeyPress(QChar& key) {
    if (!IsValidChar(key)) {
        key = QChar();
        Desktop().Beep();
    } else {
        TcxCustomMaskEdit::HandleKeyPress(key);
    }
}
