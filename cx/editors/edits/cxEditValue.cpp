#include "Desktop.h"
#include "Forms.h"
#include "cxEdit.h"
#include "cxVariants.h"

void TcxEditDataBinding::UpdateDisplayValue() {
    Edit_.SyncDisplayWithEditValue();
}

// Permission

bool TcxCustomEdit::RequestEditing() {
    return Flags_.Modified || AskForEditing();
}

// A handler that frees the edit while it is asked has refused.
bool TcxCustomEdit::AskForEditing() {
    const TcxHeldValue<bool> locked(this, ValueLocked_, true);
    const auto askHandler = [this] {
        bool allowed = true;
        OnEditing(this, allowed);
        return allowed;
    };
    return EditingAllowed() && WhileAlive(this, askHandler, [this] { return DataBinding_->AllowsEditing(); });
}

bool TcxCustomEdit::RequestTyping() {
    return ShowsTextCursor() && RequestEditing();
}

// The value

void TcxCustomEdit::SetEditValue(const TVariant& value) {
    const bool isTyping = TcxCustomEdit::IsInEditingState(); // some kinds override it with true
    const TcxHeldValue<bool> setting(this, SettingValue_, true);
    if (!isTyping || !Flags_.Validated || !VariantsCompareEqual(value, EditValue_))
        return TakeEditValue(value);
    if (UserEditing_) // what the user changed was taken before, and is still to be saved
        return;
    SettleByCode();
    Flags_.Validated = true; // the text stays
}

void TcxCustomEdit::TakeEditValue(const TVariant& value) {
    if (ReplaceValue(value) && !UserEditing_)
        SettleByCode();
}

void TcxCustomEdit::ShowChosenValue(const TVariant& value) {
    const TcxHeldValue<bool> setting(this, SettingValue_, true);
    SetModified(true);
    ReplaceValue(value);
}

bool TcxCustomEdit::ReplaceValue(const TVariant& value) {
    return !ValueLocked_ && (!UserEditing_ || RequestEditing()) &&
           WhileAlive(this, [&] { DoSetEditValue(value); });
}

void TcxCustomEdit::DoSetEditValue(const TVariant& value) {
    const DestroyGuard guard(this);
    const TcxCustomEditProperties& properties = *CurrentProperties();
    const bool changed = properties.DetectsValueChange() && !VariantsIdentical(EditValue_, value);
    const bool tellsItself = properties.SignalsChangeItself();
    EditValue_ = value;
    SyncDisplayWithEditValue();
    if (guard.Fired())
        return;
    if (UserEditing_)
        SetModified(true);
    if (!changed)
        return;
    FireEditValueChanged();
    if (!guard.Fired() && !tellsItself)
        NotifyContentChange();
}

void TcxCustomEdit::SetModified(bool modified) {
    Flags_.Modified = modified;
    if (!modified) {
        TellingOfUser_ = false; // the user's change was saved or taken back
        return;
    }
    Flags_.Edited = true;
    Flags_.Validated = false;
}

// Code has set the value: Esc returns to it. But what a handler makes of the user's change is still the
// user's: it will be saved, and Esc takes it back.
void TcxCustomEdit::SettleByCode() {
    if (TellingOfUser_)
        return SetModified(true);
    Flags_ = {};
    KeepValueForEscape();
}

// Events

void TcxCustomEdit::NotifyContentChange() {
    const TcxCustomEditProperties& properties = *CurrentProperties();
    const bool tellsValue = !properties.SignalsChangeItself() && !properties.DetectsValueChange();
    const DestroyGuard guard(this);
    Fire(properties.OnChange, ChangePending_);
    if (!guard.Fired() && tellsValue)
        FireEditValueChanged();
}

void TcxCustomEdit::FireEditValueChanged() {
    Fire(CurrentProperties()->OnEditValueChanged, ValueChangePending_);
}

void TcxCustomEdit::Fire(const TNotifyEvent& event, bool& pending) {
    if (IsLoading())
        return;
    const bool isOfUser = Flags_.Modified || TellingOfUser_;
    if (EventHolds_ == 0)
        return Tell(event, isOfUser);
    pending = true;
    PendingOfUser_ |= isOfUser;
}

// In a cell, the handler can have the value saved even if code has set it.
void TcxCustomEdit::Tell(const TNotifyEvent& event, bool isOfUser) {
    const TNotifyEvent handler = event; // may be replaced meanwhile
    const TcxHeldValue<bool> telling(this, TellingOfUser_, isOfUser);
    if (isOfUser || !IsInplace_)
        return handler(this);
    const TcxHeldValue<TFlags> asChanged(this, Flags_, {true, true, Flags_.Validated});
    handler(this);
}

void TcxCustomEdit::ReleaseChangeEvents(bool firePending) {
    if (EventHolds_ == 0 || --EventHolds_ > 0)
        return;
    const bool change = std::exchange(ChangePending_, false) && firePending;
    const bool valueChange = std::exchange(ValueChangePending_, false) && firePending;
    const bool isOfUser = std::exchange(PendingOfUser_, false);
    const DestroyGuard guard(this);
    if (change)
        Tell(CurrentProperties()->OnChange, isOfUser);
    if (!guard.Fired() && valueChange)
        Tell(CurrentProperties()->OnEditValueChanged, isOfUser);
}

// Validation

bool TcxCustomEdit::TakeDisplayValue() {
    if (!NeedsValidation())
        return true;
    const DestroyGuard guard(this);
    const TcxHeldValue<bool> byCode(this, UserEditing_, false); // whoever asks for the value
    const TcxHeldValue<bool> telling(this, TellingOfUser_, true);
    TVariant displayValue = DisplayText();
    QString errorText;
    bool error = false;
    CurrentProperties()->CheckDisplayValue(displayValue, errorText, error, *this);
    if (guard.Fired())
        return false;
    if (error) {
        InAnyCase(
            this, [&] { ReportValidationError(errorText); }, [&] { ShowRefusedValue(displayValue); });
        return false;
    }
    return WhileAlive(
        this, [&] { TakeCheckedText(displayValue); }, [&] { Flags_.Validated = true; });
}

bool TcxCustomEdit::TakeTypedValue() {
    return TcxCustomEdit::TakeDisplayValue();
}

void TcxCustomEdit::ShowRefusedValue(const TVariant& displayValue) {
    WhileAlive(
        this, [&] { ShowDisplayValue(displayValue); }, [&] { SelectAllText(); },
        [&] { RepaintDisplayText(); });
}

static bool GoesWithItsHost(const TWinControl* control) {
    while (control && !control->IsBeingFreed())
        control = control->Parent();
    return control != nullptr;
}

// The edit whose value was refused gets the focus again.
void TcxCustomEdit::ReportValidationError(const QString& text) {
    if (GoesWithItsHost(this)) // nobody can correct the value
        return;
    const DestroyGuard guard(this);
    const TForm* form = GetParentForm(this);
    const QPointer<TWinControl> target = InnerOrSelf();
    if (form && form->ActiveControl() != target && target->CanFocus()) {
        const TcxHeldValue<bool> returning(this, ReturningAfterError_, true);
        target->SetFocus();
    }
    if (guard.Fired())
        return;
    SelectAllText();
    if (CurrentProperties()->BeepOnError)
        Desktop().Beep();
    if (!text.isEmpty())
        throw EcxEditError(text);
}

// Tells a handler of the new value, then asks for permission again, even if it was given before: the handler
// may have ended the editing of the data, which is to get the value.
void TcxCustomEdit::ConfirmNewValue(const std::function<void()>& tell) {
    const DestroyGuard guard(this);
    {
        const TcxHeldValue<bool> locked(this, ValueLocked_, true);
        tell();
    }
    if (!guard.Fired())
        AskForEditing();
}

// Posting

void TcxCustomEdit::PostEditValue() {
    if (!IsInplace_)
        return StoreInData();
    try {
        WhileAlive(
            this, [this] { OnPostEditValue(this); }, [this] { Flags_ = {}; });
    } catch (const std::exception&) { // the host has its own way to refuse
    }
}

void TcxCustomEdit::StoreInData() {
    const DestroyGuard guard(this);
    try {
        DataBinding_->StoreValue(EditValue_);
    } catch (const std::exception&) {
        if (!guard.Fired())
            ReportValidationError({});
        throw;
    }
}

// Handlers hear of the value before it is stored, and may correct it.
bool TcxCustomEdit::PostInput() {
    bool valid = false;
    const auto take = [&] { WithEventsHeld([&] { valid = TakeDisplayValue(); }); };
    const auto store = [&] {
        if (valid && !IsInplace_ && HasValueToPost())
            PostEditValue();
    };
    WhileAlive(this, take, store);
    return valid;
}

// Handlers find the value in the data already. What they make of it is stored when the user goes on.
void TcxCustomEdit::PostValidValue() {
    const TcxHeldValue<bool> byCode(this, UserEditing_, false); // also while the user pastes
    WithEventsHeld([this] {
        if (HasValueToPost() && TakeDisplayValue())
            PostEditValue();
    });
}

void TcxCustomEdit::RevertToValue(const TVariant& value) {
    const DestroyGuard guard(this);
    WithEventsHeld([&] {
        SetModified(false);
        ReplaceValue(value);
        if (guard.Fired())
            return;
        Flags_ = {.Edited = true};
        SelectAllText();
        if (!guard.Fired() && CurrentProperties()->ImmediatePost)
            PostEditValue();
    });
}
