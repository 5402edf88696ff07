#include "cxRadioGroup.h"

#include "cxRadioGroupButton.h"

ClassOf<TcxCustomEdit> TcxCustomRadioGroupProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxRadioGroup>();
}

void TcxCustomRadioGroup::Create(TComponent* owner) {
    TcxCustomButtonGroup::Create(owner);
    SetControlStyle((ControlStyle() & csParentBackground) | csCaptureMouse | csClickEvents | csSetCaption |
                    csDoubleClicks | csReplicatable);
}

// No event reports the choice that is read from a form.
void TcxCustomRadioGroup::Loaded() {
    if (LoadedIndex_)
        EditValue_ = RadioProperties().ValueOfIndex(ClampIndex(*LoadedIndex_));
    LoadedIndex_.reset();
    TcxCustomButtonGroup::Loaded();
}

// Buttons

TWinControl* TcxCustomRadioGroup::CreateButton() {
    return New<TcxCustomRadioGroupButton>(this);
}

void TcxCustomRadioGroup::UpdateButtons() {
    const DestroyGuard guard(this);
    TcxCustomButtonGroup::UpdateButtons();
    if (guard.Fired())
        return;
    const TcxCustomRadioGroupProperties& properties = RadioProperties();
    for (size_t i = 0; i < Buttons().size(); ++i) {
        auto* button = static_cast<TcxCustomRadioGroupButton*>(Buttons()[i]);
        button->SetText(properties.Items()->ItemAt(int(i))->Caption());
        button->SetWordWrap(properties.WordWrap());
    }
    SyncDisplayWithEditValue();
}

void TcxCustomRadioGroup::ShowItemIndex() {
    for (size_t i = 0; i < Buttons().size(); ++i)
        static_cast<TcxCustomRadioGroupButton*>(Buttons()[i])->SetChecked(int(i) == ItemIndex_);
    UpdateTabStop();
}

// The value, and the item that stands for it

void TcxCustomRadioGroup::SyncDisplayWithEditValue() {
    if (IsLoading())
        return;
    ItemIndex_ = RadioProperties().IndexOfValue(EditValue());
    ShowItemIndex();
}

TVariant TcxCustomRadioGroup::DisplayToEditValue(const TVariant& displayValue) const {
    return RadioProperties().ValueOfIndex(displayValue.ToInteger());
}

void TcxCustomRadioGroup::DoSetEditValue(const TVariant& value) {
    const DestroyGuard guard(this);
    const int old = ItemIndex_;
    TcxCustomButtonGroup::DoSetEditValue(value);
    if (guard.Fired() || ItemIndex_ == old)
        return;
    if (ItemIndex_ >= 0 && !IsLoading())
        TcxContainer::Click(); // also when code has chosen
    if (!guard.Fired())
        NotifyContentChange();
    if (!guard.Fired())
        RefreshState();
}

void TcxCustomRadioGroup::SetItemIndex(int index) {
    if (IsLoading()) {
        LoadedIndex_ = index;
        return;
    }
    index = ClampIndex(index);
    if (index != ItemIndex_ || IsUserEditing())
        TakeEditValue(RadioProperties().ValueOfIndex(index));
    else
        Flags_.Edited = false;
}

void TcxCustomRadioGroup::Choose(int index) {
    const DestroyGuard guard(this);
    RefreshState();
    if (guard.Fired())
        return;
    WithEventsHeld([&] {
        AsUserChange([&] { SetItemIndex(index); });
        if (!guard.Fired() && RadioProperties().ImmediatePost)
            PostValidValue();
    });
}
