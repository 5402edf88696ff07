#include "cxMaskEditProperties.h"

#include "PlacedLine.h"
#include "Text.h"
#include "cxMaskEdit.h"
#include "cxVariants.h"
#include "cxWrittenMoments.h"

static bool IsBlankMask(const QString& mask) {
    return mask.trimmed().isEmpty();
}

void TcxCustomMaskEditProperties::Create(TPersistent* owner) {
    TcxCustomTextEditProperties::Create(owner);
    ValidateOnEnter = true;
}

void TcxCustomMaskEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomTextEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomMaskEditProperties*>(&source);
    if (!other)
        return;
    MaskKind_ = other->MaskKind_;
    EditMask_ = other->EditMask_;
    CaseInsensitive_ = other->CaseInsensitive_;
    IgnoreMaskBlank = other->IgnoreMaskBlank;
    AlwaysShowBlanksAndLiterals_ = other->AlwaysShowBlanksAndLiterals_;
}

bool TcxCustomMaskEditProperties::StoresProperty(const QByteArray& name) const {
    return name == "EditMask" ? !IsBlankMask(EditMask_) : TcxCustomTextEditProperties::StoresProperty(name);
}

// In one case only, no letter can be refused for its case.
bool TcxCustomMaskEditProperties::CaseInsensitive() const {
    return CaseInsensitive_ || CharCase() != ecNormal;
}

void TcxCustomMaskEditProperties::SetCaseInsensitive(bool caseInsensitive) {
    Store(CaseInsensitive_, caseInsensitive);
}

// The letters of masks are A to Z: also where others write İ for it, the capital of i is I.
QString TcxCustomMaskEditProperties::ApplyCase(const QString& text) const {
    if (CharCase() == ecNormal || !MaskIsSet())
        return TcxCustomTextEditProperties::ApplyCase(text);
    return CharCase() == ecUpperCase ? UpperCase(text) : LowerCase(text);
}

// A mask or a date is, unless there are words in it that aren't, such as the name of a month.
bool TcxCustomMaskEditProperties::IsReadFromLeft(const QString& text) const {
    return ((MaskIsSet() || ReadsFreeText()) && !TPlacedLine::HasTurns(text)) ||
           TcxCustomTextEditProperties::IsReadFromLeft(text);
}

// The mask

void TcxCustomMaskEditProperties::SetMaskKind(TcxEditMaskKind kind) {
    if ((kind == emkStandard) != (MaskKind_ == emkStandard) && !MaskIsNew_)
        EditMask_.clear();
    if (!IsBlankMask(EditMask_))
        Compile(EditMask_, kind); // raises when it is none
    Store(MaskKind_, kind);
}

QString TcxCustomMaskEditProperties::EditMask() const {
    const auto* data = DefaultValuesProvider();
    return data && MaskKind_ == emkStandard && IsBlankMask(EditMask_) ? data->DataEditMask() : EditMask_;
}

void TcxCustomMaskEditProperties::SetEditMask(const QString& mask) {
    if (!IsBlankMask(mask))
        Compile(mask, MaskKind_);
    Store(EditMask_, mask);
    MaskIsNew_ = InChangeBatch();
}

bool TcxCustomMaskEditProperties::MaskIsSet() const {
    return !IsBlankMask(EditMask());
}

std::unique_ptr<TcxMaskEditCustomMode> TcxCustomMaskEditProperties::Compile(const QString& mask,
                                                                            TcxEditMaskKind kind) const {
    if (kind == emkStandard)
        return std::make_unique<TcxMaskEditStandardMode>(mask, /*isMoment*/ ReadsFreeText());
    try {
        if (kind == emkRegExpr)
            return std::make_unique<TcxMaskEditRegExprMode>(mask, CaseInsensitive());
        if (ReadsFreeText())
            return std::make_unique<TcxMaskEditPartsMode>(mask, CaseInsensitive());
        return std::make_unique<TcxMaskEditRegExprExMode>(mask, CaseInsensitive());
    } catch (const EcxRegExprError& error) {
        static constexpr TcxResourceString text{u"Regular expression errors:"};
        QString message = ResolveResourceString(text);
        for (const TcxRegExprError& each : error.Errors())
            message += "\r\n" + each.Text();
        throw EcxMaskEditError(message);
    }
}

TcxMaskEditCustomMode* TcxCustomMaskEditProperties::Mask() const {
    const QString source = EditMask();
    if (IsBlankMask(source))
        return nullptr;
    if (Mask_.Source != source)
        Mask_ = {source, Compile(source, MaskKind_)};
    return Mask_.Mode.get();
}

// Letter case, separators and the kind of the mask are part of what was compiled.
void TcxCustomMaskEditProperties::NotifyChanged() {
    Mask_ = {};
    MaskIsNew_ = MaskIsNew_ && InChangeBatch();
    TcxCustomTextEditProperties::NotifyChanged();
}

// Writing

std::optional<TcxShownText> TcxCustomMaskEditProperties::Write(const TcxWriting& writing) const {
    const auto masked = Mask() ? Mask()->Write(writing) : std::nullopt;
    return masked || !IsFree(writing) ? masked : WriteFreely(writing);
}

bool TcxCustomMaskEditProperties::IsFree(const TcxWriting& writing) const {
    return !writing.ReplacesAll() && (!Mask() || !Mask()->Holds(writing.Found.Text));
}

// A date or time may leave the mask from its first key on. What has left it goes on as it is written, until a
// whole new one is written within it.
std::optional<TcxShownText> TcxCustomMaskEditProperties::WriteFreely(const TcxWriting& writing) const {
    const bool begins = writing.ReplacesAll() && !writing.IsPasted && MayBecomeMoment(writing.Keys);
    if (!begins && !IsFree(writing))
        return std::nullopt;
    TcxShownText text = writing.Found;
    text.Insert(writing.Keys);
    return !begins && IsWhole(writing.Keys) && !IsWhole(text.Text) ? Write(writing.OverAll()) : text;
}

// Values and texts

QString TcxCustomMaskEditProperties::EmptyMaskText() const {
    TcxMaskEditCustomMode* mask = Mask();
    return mask ? mask->EmptyValueText() : QString();
}

QString TcxCustomMaskEditProperties::MaskedText(const QString& text, bool isEditing) const {
    const QString masked = Mask()->MaskedText(text);
    return isEditing || AlwaysShowBlanksAndLiterals_ ? masked : Mask()->ValueText(masked);
}

// A text that isn't of the mask would lose characters there.
bool TcxCustomMaskEditProperties::AlwaysShowsMaskOf(const TVariant& value) const {
    if (!AlwaysShowBlanksAndLiterals_ || !HasPlaces() || ReadsFreeText())
        return false;
    const QString text = VarToStr(value);
    const QString kept = Mask()->ValueText(Mask()->MaskedText(text));
    return text.isEmpty() || kept.trimmed() == text.trimmed();
}

TVariant TcxCustomMaskEditProperties::MakeDisplayValue(const TVariant& editValue, bool isEditing) const {
    return MaskIsSet() ? MaskedText(VarToStr(editValue), isEditing)
                       : TcxCustomTextEditProperties::MakeDisplayValue(editValue, isEditing);
}

void TcxCustomMaskEditProperties::CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                                                    TcxCustomEdit& edit) const {
    TcxMaskEditCustomMode* mask = Mask();
    if (mask && !mask->AcceptsText(VarToStr(displayValue), IgnoreMaskBlank)) {
        static constexpr TcxResourceString text{u"The edit value is invalid"};
        error = true;
        errorText = ResolveResourceString(text);
    }
    TcxCustomTextEditProperties::CheckDisplayValue(displayValue, errorText, error, edit);
}

ClassOf<TcxCustomEdit> TcxCustomMaskEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxMaskEdit>();
}
