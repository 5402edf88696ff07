#include "cxCheckBoxProperties.h"

#include "FormText.h"
#include "cxCheckBox.h"
#include "cxCheckBoxViews.h"
#include "cxFormReading.h"
#include "cxVariants.h"

void TcxCustomCheckBoxProperties::Create(TPersistent* owner) {
    static constexpr TcxResourceString checked{u"True"}, unchecked{u"False"};
    DisplayChecked = ResolveResourceString(checked);
    DisplayUnchecked = ResolveResourceString(unchecked);
    TcxCustomEditProperties::Create(owner);
    Glyph_ = NewOwned<TBitmap>();
    Glyph_->OnChange = [this](QObject*) { NotifyChanged(); };
}

void TcxCustomCheckBoxProperties::Destroy() {
    TcxCustomEditProperties::Destroy();
    Glyph_.reset();
}

void TcxCustomCheckBoxProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomCheckBoxProperties*>(&source);
    if (!other)
        return;
    AllowGrayed = other->AllowGrayed;
    Caption_ = other->Caption_;
    FullFocusRect_ = other->FullFocusRect_;
    SetGlyph(other->Glyph());
    GlyphCount_ = other->GlyphCount_;
    MultiLine_ = other->MultiLine_;
    NullStyle_ = other->NullStyle_;
    Values_ = other->Values_;
}

QString TcxCustomCheckBoxProperties::Caption() const {
    const auto* checkBox = qobject_cast<const TcxCustomCheckBox*>(Owner());
    return Caption_ ? *Caption_ : checkBox ? checkBox->TextInsteadOfCaption() : QString();
}

void TcxCustomCheckBoxProperties::ResetSettings() {
    Caption_.reset();
    TcxCustomEditProperties::ResetSettings();
}

// Stores the caption itself, so that an empty one is stored, too, if it was set.
void TcxCustomCheckBoxProperties::DefineProperties(TFormFiler& filer) {
    TcxCustomEditProperties::DefineProperties(filer);
    filer.DefineProperty(
        QStringLiteral("Caption"), [this](const TFormValue& value) { SetCaption(value.Text); },
        [this] {
            return TFormValue{TFormValue::TKind::Text, 0, Caption()};
        },
        HasCaption());
}

// Values

// Values read from a form aren't checked, as two of them may be equal until all are read.
void TcxCustomCheckBoxProperties::SetValue(TcxCheckBoxState state, const TVariant& value) {
    const bool isTaken =
        std::ranges::any_of(Values_, [&](const TVariant& other) { return VariantsIdentical(value, other); });
    const bool isRefused = isTaken || (state != cbsGrayed && VarIsNull(value));
    if (isRefused && !IsBeingRead(this))
        return;
    Values_[state] = value;
    NotifyChanged();
}

TcxCheckBoxState TcxCustomCheckBoxProperties::StateOf(const TVariant& editValue) const {
    return VariantsEqual(editValue, ValueChecked())     ? cbsChecked
           : VariantsEqual(editValue, ValueUnchecked()) ? cbsUnchecked
                                                        : cbsGrayed;
}

TVariant TcxCustomCheckBoxProperties::MakeDisplayValue(const TVariant& editValue, bool) const {
    return int(StateOf(editValue));
}

bool TcxCustomCheckBoxProperties::IsEditValueValid(const TVariant& editValue, bool) const {
    return std::ranges::any_of(Values_,
                               [&](const TVariant& value) { return VariantsIdentical(editValue, value); });
}

QString TcxCustomCheckBoxProperties::DisplayTextOf(const TVariant& editValue, bool) const {
    const QString* texts[] = {&DisplayUnchecked, &DisplayChecked, &DisplayGrayed};
    return *texts[StateOf(editValue)];
}

TcxEditFeatures TcxCustomCheckBoxProperties::SupportedFeatures() const {
    return efMouseActivation | efFiltering | efButtons | efSorting;
}

// Looks

ClassOf<TcxCustomEdit> TcxCustomCheckBoxProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxCheckBox>();
}

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomCheckBoxProperties::NewViewInfo() const {
    return std::make_unique<TcxCustomCheckBoxViewInfo>();
}

std::unique_ptr<TcxCustomEditViewData>
TcxCustomCheckBoxProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxCustomCheckBoxViewData>(*this, style, isInplace);
}
