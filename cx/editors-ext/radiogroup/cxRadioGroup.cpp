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

void TcxCustomRadioGroup::ShowChosenItem() {
    const int index = ItemIndex();
    for (size_t i = 0; i < Buttons().size(); ++i)
        static_cast<TcxCustomRadioGroupButton*>(Buttons()[i])->SetChecked(int(i) == index);
    UpdateTabStop();
}

// The value, and the item that stands for it

int TcxCustomRadioGroup::ItemIndex() const {
    const TcxRadioGroupItems* items = RadioProperties().Items();
    return Chosen_ && Chosen_->Collection() == items ? Chosen_->Index() : -1;
}

// An item that gets another caption or value stays chosen, unless the old one is another item's now. An empty
// value is no choice: each new item stands for it until it has its caption.
void TcxCustomRadioGroup::SyncDisplayWithEditValue() {
    if (IsLoading())
        return;
    const int index = RadioProperties().IndexOfValue(EditValue());
    if (index >= 0)
        Chosen_ = RadioProperties().Items()->RadioItemAt(index);
    else if (VarToStr(EditValue()).isEmpty())
        Chosen_ = nullptr;
    ShowChosenItem();
}

TVariant TcxCustomRadioGroup::DisplayToEditValue(const TVariant& displayValue) const {
    return RadioProperties().ValueOfIndex(displayValue.ToInteger());
}

void TcxCustomRadioGroup::DoSetEditValue(const TVariant& value) {
    const DestroyGuard guard(this);
    const int old = ItemIndex();
    Chosen_ = nullptr;
    TcxCustomButtonGroup::DoSetEditValue(value);
    if (guard.Fired() || ItemIndex() == old)
        return;
    if (ItemIndex() >= 0 && !IsLoading())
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
    if (index != ItemIndex()) {
        SetEditValue(RadioProperties().ValueOfIndex(index));
    } else if (!IsUserEditing()) {
        SettleByCode();
    }
}

void TcxCustomRadioGroup::Choose(int index) {
    const DestroyGuard guard(this);
    RefreshState();
    if (guard.Fired())
        return;
    WithEventsHeld([&] {
        AsUserChange([&] { TakeEditValue(RadioProperties().ValueOfIndex(index)); });
        if (!guard.Fired() && RadioProperties().ImmediatePost)
            PostValidValue();
    });
}
