#include "cxLookupEdit.h"

#include "Desktop.h"
#include "Text.h"
#include "cxVariants.h"

// Life

void TcxCustomLookupEdit::Create(TComponent* owner) {
    TcxCustomComboBox::Create(owner);
    SetWidth(145);
}

void TcxCustomLookupEdit::BeforeDestruction() {
    Records().DetachList(); // it belongs to the properties
    TcxCustomComboBox::BeforeDestruction();
}

void TcxCustomLookupEdit::Loaded() {
    WhileAlive(
        this, [this] { TcxCustomComboBox::Loaded(); },
        [this] { CurrentLookupProperties()->ClampListFieldIndex(); });
}

ClassOf<TcxCustomEditProperties> TcxCustomLookupEdit::EditPropertiesClass() const {
    return ClassOf<TcxCustomEditProperties>::Of<TcxCustomLookupEditProperties>();
}

std::unique_ptr<IcxTextEditLookupData> TcxCustomLookupEdit::CreateLookupData() {
    return std::make_unique<TcxCustomLookupEditLookupData>(*this);
}

void TcxCustomLookupEdit::BeforeRepositoryItemChange() {
    Records().DetachList();
}

void TcxCustomLookupEdit::ReleasePopupContent() {
    Records().CloseList();
}

bool TcxCustomLookupEdit::IsOverItems(TPoint place) const {
    return CurrentLookupProperties()->ListGrid()->IsPointOverRow(place);
}

// The value

void TcxCustomLookupEdit::SyncDisplayWithEditValue() {
    const DestroyGuard guard(this);
    TcxCustomComboBox::SyncDisplayWithEditValue();
    if (!guard.Fired())
        Records().FollowEditValue();
}

// Records may share a text: the current one counts if it has this text. If no record has it, the value stays.
TVariant TcxCustomLookupEdit::DisplayToEditValue(const TVariant& displayValue) const {
    if (CurrentLookupProperties()->EditValueIsText())
        return displayValue;
    const QString text = VarToStr(displayValue);
    const TVariant key = Records().CurrentKey();
    const bool isCurrent = !VarIsNull(key) && Records().ItemTextAtKey(key) == text;
    return isCurrent || Records().LocateExactText(text) ? Records().CurrentKey() : EditValue();
}

void TcxCustomLookupEdit::UpdateEditValueFromText() {
    WhileAlive(
        this, [this] { TcxCustomComboBox::UpdateEditValueFromText(); },
        [this] { SyncDisplayWithEditValue(); }); // perhaps no record has the text
}

// A handler may add the new text to the list, which must not bring the old value back.
void TcxCustomLookupEdit::TakeCheckedText(const TVariant& displayValue) {
    const TcxCustomLookupEditProperties::TListWork work(*CurrentLookupProperties());
    const DestroyGuard guard(this);
    TcxCustomComboBox::TakeCheckedText(displayValue);
    if (!guard.Fired())
        IsNobodys_ = !SameText(DisplayText(), VarToStr(displayValue));
}

// A text that no record has is replaced by that of the value, with a beep, even if the program has asked for
// the value before.
bool TcxCustomLookupEdit::TakeDisplayValue() {
    IsNobodys_ = Modified() && !SameText(DisplayText(), VarToStr(TextOfEditValue()));
    if (!TcxCustomComboBox::TakeDisplayValue())
        return false;
    if (!IsNobodys_)
        return true;
    Desktop().Beep();
    return WhileAlive(this, [this] { SyncDisplayWithEditValue(); });
}

// The list may have another text for the value now, or for what is typed.
void TcxCustomLookupEdit::FitDisplayToProperties() {
    if (!Modified())
        SyncDisplayWithEditValue();
    else if (!CompleteAnew())
        Records().FollowChangedText();
}

// Posting may change the list, which must not change this edit again.
void TcxCustomLookupEdit::PostEditValue() {
    const TcxCustomLookupEditProperties::TListWork work(*CurrentLookupProperties());
    TcxCustomComboBox::PostEditValue();
}
