#include "cxCalcEdit.h"

#include "Numbers.h"
#include "cxWrittenNumbers.h"

// Settings

void TcxCalcEditProperties::Create(TPersistent* owner) {
    TcxCustomPopupEditProperties::Create(owner);
    BeepOnError = true;
    ImmediateDropDown = false;
    SetPopupSizeable(false);
}

void TcxCalcEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomPopupEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCalcEditProperties*>(&source);
    if (!other)
        return;
    Precision_ = other->Precision_;
    QuickClose_ = other->QuickClose_;
}

void TcxCalcEditProperties::ResetSettings() {
    TcxCustomPopupEditProperties::ResetSettings();
    Precision_.reset();
}

std::optional<bool> TcxCalcEditProperties::IsPropertySet(const QByteArray& name) const {
    return name == "Precision" ? Precision_.has_value() : TcxCustomPopupEditProperties::IsPropertySet(name);
}

int TcxCalcEditProperties::Precision() const {
    static constexpr int most = 15;
    const auto* data = DefaultValuesProvider();
    return std::min(Precision_ ? *Precision_ : data ? data->DataPrecision() : most, most);
}

bool TcxCalcEditProperties::UsesTextForState(bool focused) const {
    const auto* data = DefaultValuesProvider();
    return !focused && data && data->DataHasDisplayFormat(/*forEditing*/ false);
}

std::optional<int> TcxCalcEditProperties::NumberDecimals() const {
    const auto* data = DefaultValuesProvider();
    return data && data->DataIsWhole() ? 0 : INT_MAX;
}

ClassOf<TcxCustomEdit> TcxCalcEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxCalcEdit>();
}

static std::optional<double> NumberOf(const TVariant& value) {
    if (VarIsStr(value))
        return FloatOfWrittenNumber(value.ToText());
    return IsNumericVariant(value) ? std::optional(value.ToDouble()) : std::nullopt;
}

TVariant TcxCalcEditProperties::MakeDisplayValue(const TVariant& editValue, bool) const {
    if (editValue.Kind() == TVarKind::Int64 && !Precision_)
        return QString::number(editValue.ToInt64()); // with all its digits
    const auto number = NumberOf(editValue);
    return number ? FloatToStrF(*number, TFloatFormat::General, Precision(), 0) : QString();
}

bool TcxCalcEditProperties::IsEditValueValid(const TVariant& editValue, bool) const {
    return IsNullOrEmptyTextVariant(editValue) || NumberOf(editValue);
}

bool TcxCalcEditProperties::NormalizeEditValue(TVariant&, bool) const {
    return true;
}

void TcxCalcEditProperties::CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                                              TcxCustomEdit& edit) const {
    error = false;
    TcxCustomPopupEditProperties::CheckDisplayValue(displayValue, errorText, error, edit);
}

// The calculator

void TcxPopupCalculator::Create(TcxCalcEdit* edit) {
    Edit_ = edit;
    TcxCustomCalculator::Create(nullptr);
    SetAutoFontSize(false);
}

QString TcxPopupCalculator::DisplayText() const {
    return Edit_->DisplayText();
}

void TcxPopupCalculator::SetDisplayText(const QString& text) {
    TcxCalcEdit* edit = Edit_;
    if (!edit->RequestEditing())
        return;
    const DestroyGuard guard(edit);
    edit->ShowDisplayValue(text);
    if (!guard.Fired())
        edit->SetModified(true);
}

TcxPainter TcxPopupCalculator::ButtonPainterClass() const {
    return Edit_->PopupLookAndFeel()->ActivePainterClassFor(ThemeObjectBit(totButton));
}

void TcxPopupCalculator::KeyDown(int& key, TShiftState shift) {
    const bool alt = shift.testFlag(ssAlt);
    const int pressed = key;
    if (key == VK_TAB && !alt && !shift.testFlag(ssCtrl))
        key = VK_RETURN;
    const bool closes = key == VK_F4 || (alt && (key == VK_UP || key == VK_DOWN));
    const bool calculates = key == VK_RETURN;
    if (key == VK_ESCAPE)
        WhileAlive(
            this, [this] { Restart(); }, [this] { Edit_->CancelPopup(); });
    else if (key == VK_INSERT && shift.testFlag(ssShift))
        PasteFromClipboard();
    else if (key == VK_INSERT && shift.testFlag(ssCtrl))
        CopyToClipboard();
    else if ((closes || WhileAlive(this, [&] { TcxCustomCalculator::KeyDown(key, shift); })) &&
             (closes || calculates) && WhileAlive(this, [&] { OnHidePopup(this); }) && calculates)
        Edit_->GoOnByKey(pressed, shift);
}

void TcxPopupCalculator::KeyPress(QChar& key) {
    const bool closes = key == '=' && Edit_->Properties()->QuickClose();
    if (WhileAlive(this, [&] { TcxCustomCalculator::KeyPress(key); }) && closes)
        OnHidePopup(this);
}

// The edit

void TcxCalcEdit::Create(TComponent* owner) {
    Calculator_ = NewOwned<TcxPopupCalculator>(this);
    Calculator_->OnHidePopup = [this](QObject*) { PopupWindow()->ClosePopupWindow(); };
    TcxCustomPopupEdit::Create(owner);
    SetControlStyle(ControlStyle() & ~TControlStyle(csSetCaption)); // else its Name would be the value
    SetEditValue(0.0);
}

void TcxCalcEdit::Destroy() {
    TcxCustomPopupEdit::Destroy();
    Calculator_.reset();
}

double TcxCalcEdit::Value() const {
    return NumberOf(EditValue()).value_or(0);
}

TVariant TcxCalcEdit::DisplayToEditValue(const TVariant& displayValue) const {
    return ValueOfWrittenNumber(VarToStr(displayValue));
}

// Typing

void TcxCalcEdit::BeepAtNumber() const {
    if (Properties()->BeepOnError)
        TcxCustomPopupEdit::BeepAtNumber();
}

// An open calculator takes the pasted text as a complete number.
void TcxCalcEdit::PasteSelection() {
    if (!PopupShown())
        TcxCustomPopupEdit::PasteSelection();
    else if (RequestEditing())
        Calculator_->PasteFromClipboard();
}

// The calculator drops down

Owned<TcxCustomEditPopupWindow> TcxCalcEdit::CreatePopupWindow() {
    Owned<TcxCustomEditPopupWindow> window = TcxCustomPopupEdit::CreatePopupWindow();
    window->RunsModalLoop = false;
    return window;
}

void TcxCalcEdit::DisplayPopup() {
    Calculator_->BeepOnError = Properties()->BeepOnError;
    Calculator_->SetPrecision(Properties()->Precision());
    WhileAlive(
        this, [this] { Calculator_->SetFont(Style()->Font()); }, [this] { Calculator_->Restart(); },
        [this] { TcxCustomPopupEdit::DisplayPopup(); });
}

// Closing finishes the calculation, also by a click elsewhere: 7 + 5 gives 12, as with Enter or Tab.
void TcxCalcEdit::HandlePopupClosed() {
    const DestroyGuard guard(this);
    Calculator_->Finish();
    if (guard.Fired())
        return;
    if (DisplayText() == CalculatorErrorText())
        AsUserChange([this] { TakeEditValue(0.0); });
    if (guard.Fired())
        return;
    if (Properties()->AutoSelect())
        SelectAllText();
    else
        SetSelStart(int(DisplayText().size()));
    TcxCustomPopupEdit::HandlePopupClosed();
}
