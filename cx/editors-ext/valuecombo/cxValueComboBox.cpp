#include "cxValueComboBox.h"

#include "Text.h"

TcxValueLookupData::TcxValueLookupData(TcxValueComboBox& edit) : TcxComboBoxLookupData(edit), Edit_(edit) {}

void TcxValueLookupData::SyncCurrentWithText() {
    if (!Edit_.Modified() || !SameText(ItemTextAtKey(CurrentKey()), Edit_.Text()))
        FindEditValue();
}

void TcxValueLookupData::FindEditValue() {
    SetCurrentIndex(Edit_.ItemIndexOfValue(Edit_.EditValue()));
}

TVariant TcxValueComboBox::DisplayToEditValue(const TVariant&) const {
    return LookupKeyToEditValue(LookupData().CurrentKey());
}

void TcxValueComboBox::SyncDisplayWithEditValue() {
    ValueLookup().FindEditValue();
    TcxCustomComboBox::SyncDisplayWithEditValue();
}

// A text that isn't the current item's comes from a handler or from code.
void TcxValueComboBox::SetDisplayText(const TVariant& displayValue) {
    const DestroyGuard guard(this);
    ShowDisplayValue(displayValue);
    if (guard.Fired() || (IsUserEditing() && Focused()))
        return;
    if (!SameText(LookupData().ItemTextAtKey(LookupData().CurrentKey()), DisplayText()))
        LookupData().Locate(DisplayText());
    UpdateEditValueFromText();
    if (!guard.Fired())
        RepaintDisplayText();
}
