#include "cxEditProperties.h"

#include "Guards.h"
#include "cxEdit.h"
#include "cxEditViewData.h"
#include "cxVariants.h"

// Alignment

TPersistent* TcxEditAlignment::GetOwner() const {
    return Properties_;
}

TAlignment TcxEditAlignment::Horz() const {
    return Horz_ ? *Horz_ : Properties_->DefaultHorzAlignment();
}

void TcxEditAlignment::SetHorz(TAlignment horz) {
    if (std::exchange(Horz_, horz) != horz)
        Properties_->NotifyChanged();
}

void TcxEditAlignment::SetVert(TcxEditVertAlignment vert) {
    if (std::exchange(Vert_, vert) != vert)
        Properties_->NotifyChanged();
}

void TcxEditAlignment::Reset() {
    Horz_.reset();
    Properties_->NotifyChanged();
}

void TcxEditAlignment::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxEditAlignment*>(source);
    if (!other)
        return TPersistent::Assign(source);
    Horz_ = other->Horz_;
    Vert_ = other->Vert_;
    Properties_->NotifyChanged();
}

std::optional<bool> TcxEditAlignment::IsPropertySet(const QByteArray& name) const {
    return name == "Horz" ? Horz_.has_value() : TPersistent::IsPropertySet(name);
}

// Life

void TcxCustomEditProperties::Create(TPersistent* owner) {
    TcxInterfacedPersistent::Create(owner);
    Alignment_ = NewOwned<TcxEditAlignment>(this);
    Buttons_ = NewOwned<TcxEditButtons>(this);
    Buttons_->OnChange = [this](QObject*) { NotifyChanged(); };
}

void TcxCustomEditProperties::BeforeDestruction() {
    OnPropertiesChanged = nullptr;
    TcxInterfacedPersistent::BeforeDestruction();
}

void TcxCustomEditProperties::Destroy() {
    if (Provider_)
        Provider_->Users_.Remove(this);
    Buttons_.reset();
    Alignment_.reset();
    TcxInterfacedPersistent::Destroy();
}

void TcxCustomEditProperties::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxCustomEditProperties*>(source);
    if (!other)
        return TcxInterfacedPersistent::Assign(source);
    if (other == this)
        return;
    ChangeAtOnce([&] {
        AnswerFor(other->Provider_);
        AssignSettings(*other);
    });
}

void TcxCustomEditProperties::AssignSettings(const TcxCustomEditProperties& other) {
    AutoSelect_ = other.AutoSelect_;
    SetButtons(other.Buttons());
    BeepOnError = other.BeepOnError;
    ClearKey = other.ClearKey;
    ClickKey = other.ClickKey;
    UseLeftAlignmentOnEditing_ = other.UseLeftAlignmentOnEditing_;
    SetAlignment(other.Alignment());
    ReadOnly_ = other.ReadOnly_;
    ImmediatePost = other.ImmediatePost;
    UseMouseWheel = other.UseMouseWheel;
    ValidateOnEnter = other.ValidateOnEnter;
    OnButtonClick = other.OnButtonClick;
    OnChange = other.OnChange;
    OnEditValueChanged = other.OnEditValueChanged;
    OnValidate = other.OnValidate;
}

std::optional<bool> TcxCustomEditProperties::IsPropertySet(const QByteArray& name) const {
    if (name == "ReadOnly")
        return ReadOnly_.has_value();
    if (name == "Alignment" && HasOnlyHorzAlignment())
        return Alignment_->IsPropertySet("Horz");
    return TcxInterfacedPersistent::IsPropertySet(name);
}

bool TcxCustomEditProperties::UseLeftAlignmentOnEditing() const {
    return UseLeftAlignmentOnEditing_.value_or(DefaultUseLeftAlignmentOnEditing());
}

void TcxCustomEditProperties::ResetToDefaults() {
    ChangeAtOnce([this] { ResetSettings(); });
}

void TcxCustomEditProperties::ResetSettings() {
    Alignment_->Reset();
    ReadOnly_.reset();
}

// Changes

void TcxCustomEditProperties::NotifyChanged() {
    const auto* component = qobject_cast<const TComponent*>(Owner());
    if (!ChangesLocked && ChangeBatches_ == 0 && !(component && component->IsDestroying()))
        OnPropertiesChanged(this);
}

template <class F>
void TcxCustomEditProperties::ChangeAtOnce(F change) {
    const DestroyGuard guard(this);
    BeginChangeBatch();
    InAnyCase(change, [&] {
        if (!guard.Fired())
            EndChangeBatch();
    });
}

void TcxCustomEditProperties::EndChangeBatch(bool notify) {
    if (ChangeBatches_ > 0 && --ChangeBatches_ == 0 && notify)
        NotifyChanged();
}

// The data

// Edits show it at once; cells ask each time.
static bool BelongsToEdit(const TcxCustomEditProperties& properties) {
    return qobject_cast<const TcxCustomEdit*>(properties.Owner());
}

void TcxCustomEditDefaultValuesProvider::DoChanged() {
    const auto tellEdits = [this] {
        Users_.Tell([](TcxCustomEditProperties& properties) {
            if (BelongsToEdit(properties))
                properties.NotifyChanged();
        });
    };
    WhileAlive(this, tellEdits, [this] { OnChanged(this); });
}

void TcxCustomEditDefaultValuesProvider::ClearUsages() {
    Users_.Tell([this](TcxCustomEditProperties& properties) {
        properties.Provider_ = nullptr;
        Users_.Remove(&properties);
    });
}

void TcxCustomEditDefaultValuesProvider::Destroy() {
    ClearUsages();
    TcxInterfacedPersistent::Destroy();
}

void TcxCustomEditProperties::AttachDefaultValuesProvider(TcxCustomEditDefaultValuesProvider* provider) {
    if (Provider_)
        Provider_->Users_.Remove(this);
    Provider_ = provider;
    if (Provider_)
        Provider_->Users_.Add(this);
    if (BelongsToEdit(*this))
        NotifyChanged();
}

// Edits and columns may share settings, which answer for the data of the one that used them last.
void TcxCustomEditProperties::AnswerFor(TcxCustomEditDefaultValuesProvider* data) {
    if (data != Provider_)
        AttachDefaultValuesProvider(data);
}

bool TcxCustomEditProperties::ReadOnly() const {
    return ReadOnly_.value_or(Provider_ && Provider_->DataIsReadOnly());
}

bool TcxCustomEditProperties::CanEditValue() const {
    return ReadOnly_ ? !*ReadOnly_ : !ReadOnly() && (!Provider_ || Provider_->DataCanBeModified());
}

TAlignment TcxCustomEditProperties::DefaultHorzAlignment() const {
    return Provider_ ? Provider_->DefaultAlignment() : taLeftJustify;
}

bool TcxCustomEditProperties::DataGivesFormat() const {
    return FormatSupport() & fsDisplay && Provider_ &&
           Provider_->DataHasDisplayFormat(/*forEditing*/ !(FormatSupport() & fsEditing));
}

bool TcxCustomEditProperties::UsesDataDisplayFormat(bool focused) const {
    return !focused && DataGivesFormat();
}

bool TcxCustomEditProperties::ShowsDataDisplayFormat() const {
    return !UsesTextForState(/*focused*/ true) && UsesTextForState(/*focused*/ false) && DataGivesFormat();
}

// What most kinds have in common

TcxEditFeatures TcxCustomEditProperties::SupportedFeatures() const {
    return Buttons_->Count() > 0 ? efButtons : 0;
}

QString TcxCustomEditProperties::ValidationErrorText(TValidationError) const {
    static constexpr TcxResourceString text{u"Invalid input value. Use escape key to abandon changes"};
    return ResolveResourceString(text);
}

QString TcxCustomEditProperties::DisplayTextOf(const TVariant&, bool) const {
    return {};
}

TVariant TcxCustomEditProperties::MakeDisplayValue(const TVariant& editValue, bool) const {
    return editValue;
}

bool TcxCustomEditProperties::IsEditValueValid(const TVariant&, bool) const {
    return true;
}

bool TcxCustomEditProperties::DisplayTextsEqual(const TVariant&, const TcxCustomEditProperties&,
                                                const TVariant&) const {
    return false;
}

bool VariantsIdentical(const TVariant& a, const TVariant& b) {
    return a.Kind() == b.Kind() && VariantsEqual(a, b);
}

// What belongs to a kind

std::unique_ptr<TcxCustomEditViewData> TcxCustomEditProperties::NewViewData(const TcxCustomEditStyle& style,
                                                                            bool isInplace) const {
    return std::make_unique<TcxCustomEditViewData>(*this, style, isInplace);
}

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomEditProperties::NewViewInfo() const {
    return std::make_unique<TcxCustomEditViewInfo>();
}

ClassOf<TcxCustomEdit> TcxCustomEditProperties::EditControlClass() const {
    return {};
}

// Validation

void TcxCustomEditProperties::CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                                                TcxCustomEdit& edit) const {
    if (!CanValidate())
        return;
    if (errorText.isEmpty())
        errorText = ValidationErrorText(veInvalid);
    FireOnValidate(displayValue, errorText, error, edit);
}

// A handler may put another value in the place of this one, here or in the edit itself. What it refuses stays
// as it was typed.
bool TcxCustomEditProperties::FireOnValidate(TVariant& displayValue, QString& errorText, bool& error,
                                             TcxCustomEdit& edit) const {
    const TcxEditValidateEvent handler = OnValidate;
    if (!handler)
        return false;
    const DestroyGuard guard(&edit);
    const QString old = VarToStr(displayValue), shown = edit.DisplayText();
    handler(&edit, displayValue, errorText, error);
    if (guard.Fired())
        return false;
    const bool replaced = VarToStr(displayValue) != old;
    if (!replaced && (error || edit.DisplayText() != shown))
        displayValue = edit.DisplayText();
    return error && replaced;
}
