#include "cxValueComboBox.h"

#include "Text.h"
#include "cxVariants.h"

TcxValueLookupData::TcxValueLookupData(TcxValueComboBox& edit) : TcxComboBoxLookupData(edit), Edit_(edit) {}

void TcxValueLookupData::SyncCurrentWithText() {
    if (!Edit_.Modified() || !SameText(ItemTextAtKey(CurrentKey()), Edit_.Text()))
        FollowEditValue();
}

void TcxValueLookupData::FindEditValue() {
    SetCurrentIndex(Edit_.ItemIndexOfValue(Edit_.EditValue()));
}

void TcxValueLookupData::FollowEditValue() {
    Follow(Edit_.EditValue());
}

bool TcxValueLookupData::FindCurrentAgain() {
    return CurrentValue && Follow(TVariant(*CurrentValue));
}

bool TcxValueLookupData::Follow(const TVariant& value) {
    if (CurrentIndex() < 0 || !VariantsCompareEqual(Edit_.LookupKeyToEditValue(CurrentKey()), value))
        SetCurrentIndex(Edit_.ItemIndexOfValue(value));
    return CurrentIndex() >= 0;
}

void TcxValueLookupData::SetCurrentIndex(int index) {
    TcxComboBoxLookupData::SetCurrentIndex(index);
    CurrentValue =
        CurrentIndex() < 0 ? std::nullopt : std::optional(Edit_.LookupKeyToEditValue(CurrentKey()));
}

// While the list is closed, steps skip items with the text and value of the current one, as the user would
// see no change.
int TcxValueLookupData::Target(TcxLookupStep step, bool wrap) const {
    const int target = TcxComboBoxLookupData::Target(step, wrap);
    const int way = step == TcxLookupStep::Next ? 1 : step == TcxLookupStep::Previous ? -1 : 0;
    if (way == 0 || IsListVisible() || CurrentIndex() < 0)
        return target;
    const auto looksSame = [&](int index) {
        return ItemText(index) == ItemText(CurrentIndex()) &&
               VariantsCompareEqual(Edit_.LookupKeyToEditValue(index),
                                    Edit_.LookupKeyToEditValue(CurrentKey()));
    };
    int next = target;
    while (next >= 0 && next < ItemCount() && looksSame(next))
        next += way;
    return next >= 0 && next < ItemCount() ? next : target;
}

// A value that no item has stays as it is.
TVariant TcxValueComboBox::DisplayToEditValue(const TVariant&) const {
    return SelectedItemIndex() < 0 ? EditValue() : LookupKeyToEditValue(LookupData().CurrentKey());
}

void TcxValueComboBox::SyncDisplayWithEditValue() {
    ValueLookup().FollowEditValue();
    TcxCustomComboBox::SyncDisplayWithEditValue();
}

// A handler may fill the items anew when the list opens. Then only its value tells which one the user has
// found.
void TcxValueComboBox::PreparePopup() {
    const auto takeFound = [this] {
        if (Modified() && SelectedItemIndex() >= 0)
            UpdateEditValueFromText();
    };
    WhileAlive(this, takeFound, [this] { TcxCustomComboBox::PreparePopup(); });
}

// Items that are filled anew one by one may lack the current one for a moment.
void TcxValueComboBox::HandlePropertiesChange() {
    const TcxHeldValue<std::optional<TVariant>> sought(this, ValueLookup().CurrentValue,
                                                       ValueLookup().CurrentValue);
    TcxCustomComboBox::HandlePropertiesChange();
}

// The item that the user has found stays, wherever it is now.
void TcxValueComboBox::FitDisplayToProperties() {
    if (!Modified() || !ValueLookup().FindCurrentAgain())
        return SyncDisplayWithEditValue();
    WhileAlive(
        this, [this] { ShowDisplayValue(LookupData().ItemTextAtKey(LookupData().CurrentKey())); },
        [this] { RepaintDisplayText(); });
}

void TcxValueComboBox::DoSetEditValue(const TVariant& value) {
    const int old = SelectedItemIndex();
    if (WhileAlive(this, [&] { TcxCustomComboBox::DoSetEditValue(value); }) && SelectedItemIndex() != old)
        Click();
}

// The cell shows the first item of its value. The current one may be from another cell.
void TcxValueComboBox::ActivateInplace(std::shared_ptr<TcxCustomEditData>& editData) {
    ValueLookup().FindEditValue();
    TcxCustomComboBox::ActivateInplace(editData);
}

// For the user Cut only copies, as an item can't lose its text.
void TcxValueComboBox::CutSelection() {
    if (IsUserEditing())
        CopySelection();
    else
        TcxCustomComboBox::CutSelection();
}

// A text that isn't the current item's selects another one: it was pasted, or comes from a handler or from
// code.
void TcxValueComboBox::SetDisplayText(const TVariant& displayValue) {
    const DestroyGuard guard(this);
    ShowDisplayValue(displayValue);
    if (guard.Fired())
        return;
    if (!SameText(LookupData().ItemTextAtKey(LookupData().CurrentKey()), DisplayText()))
        LookupData().Locate(DisplayText());
    if (IsUserEditing() && Focused()) // the value follows when the user leaves the edit
        return;
    UpdateEditValueFromText();
    if (!guard.Fired())
        RepaintDisplayText();
}
