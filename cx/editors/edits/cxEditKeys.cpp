#include "Forms.h"
#include "Hooks.h"
#include "MessageQueue.h"
#include "cxEdit.h"

// Keys come from the inner control, or from the edit's own window when it has none.

bool TcxCustomEdit::IsEditingKey(int, TShiftState) const {
    return false;
}

bool TcxCustomEdit::IsEditingChar(QChar) const {
    return false;
}

bool TcxCustomEdit::ResendsActivationChar(QChar) const {
    return true;
}

bool TcxCustomEdit::IsValidChar(QChar character) const {
    const auto* data = CurrentProperties()->DefaultValuesProvider();
    return !data || data->DataIsValidChar(character);
}

bool TcxCustomEdit::FilterTypedChar(QChar& character) {
    const bool isValid = character < ' ' || IsValidChar(character);
    if (!isValid || (IsEditingChar(character) && !RequestTyping()))
        character = QChar();
    return !character.isNull();
}

// Leaves Ctrl+Tab to a page control around the edit, which turns its page.
void TcxCustomEdit::WMGetDlgCode(TMessage& message) {
    TcxContainer::WMGetDlgCode(message);
    if (message.Key == VK_TAB && message.Shift.testFlag(ssCtrl))
        message.Result = 0;
}

// The host would save what Esc in an open list is to take back.
void TcxCustomEdit::HandKeyToHost(int& key, TShiftState shift) {
    if (!PopupShown())
        OnHostKeyDown(this, key, shift);
    key = 0;
}

void TcxCustomEdit::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    if (!KeepsKey(key, shift))
        TcxContainer::KeyDown(key, shift);
    if (!guard.Fired() && key != 0 && !ClearByKey(key, shift))
        HandleKeyDown(key, shift);
    if (!guard.Fired() && key != 0 && !TextCapable()) // else the text may have a use for it
        OnHostKeyDown(this, key, shift);
}

void TcxCustomEdit::KeyPress(QChar& key) {
    WhileAlive(
        this, [&] { TcxContainer::KeyPress(key); }, [&] { HandleKeyPress(key); });
}

static TShortCut ShortCutOf(int key, TShiftState shift) {
    return {key, shift & (ssShift | ssAlt | ssCtrl)};
}

bool TcxCustomEdit::IsButtonClickKey(int key, TShiftState shift) const {
    return !EditViewInfo().Buttons.empty() && ShortCutOf(key, shift) == CurrentProperties()->ClickKey;
}

bool TcxCustomEdit::IsClearKey(int key, TShiftState shift) const {
    return ShortCutOf(key, shift) == CurrentProperties()->ClearKey;
}

// It comes before whatever else the key would do.
bool TcxCustomEdit::ClearByKey(int& key, TShiftState shift) {
    if (!IsClearKey(key, shift))
        return false;
    key = 0;
    const auto clear = [this] { AsUserChange([this] { TakeEditValue(TVariant::Null()); }); };
    WhileAlive(this, clear, [this] { Flags_.Validated = true; });
    return true;
}

void TcxCustomEdit::HandleKeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    if (IsButtonClickKey(key, shift)) {
        key = 0;
        DropCharacters();
        return ClickDefaultButton();
    }
    if (IsEditingKey(key, shift) && !RequestTyping()) {
        DropCharacters(); // that of Enter would break a line
        if (!guard.Fired())
            OnHostKeyDown(this, key, shift);
        key = 0;
        return;
    }
    const TcxCustomEditProperties& properties = *CurrentProperties();
    switch (key) {
    case VK_TAB:
        return HandleTabKey(key, shift);
    case VK_RETURN:
        if (!properties.ValidateOnEnter)
            return;
        key = 0;
        return PostValidValue();
    case VK_ESCAPE:
        if (!Flags_.Modified || !properties.KeepsValueOnEnter())
            return;
        key = 0;
        DropCharacters();
        return RevertToValue(EnterValue_);
    }
}

void TcxCustomEdit::HandleTabKey(int& key, TShiftState shift) {
    if (shift & (ssAlt | ssCtrl) || CurrentProperties()->WantsTabKey())
        return;
    const DestroyGuard guard(this);
    OnHostKeyDown(this, key, shift);
    if (guard.Fired() || std::exchange(key, 0) == 0)
        return;
    if (TForm* form = HasActiveFocus() ? GetParentForm(this) : nullptr) // else a handler has moved it
        form->SelectNext(form->ActiveControl(), !shift.testFlag(ssShift), /*checkTabStop*/ true);
}

// Focus

bool TcxCustomEdit::HasActiveFocus() const {
    const TForm* form = GetParentForm(this);
    return form && ContainsControl(form->ActiveControl());
}

void TcxCustomEdit::DoEnter() {
    if (ReturningAfterError_)
        return RefreshState();
    WhileAlive(
        this, [this] { TcxContainer::DoEnter(); }, [this] { DataBinding_->UpdateDisplayValue(); },
        [this] { KeepValueForEscape(); }, [this] { SetModified(false); }, [this] { RefreshState(); });
}

// What isn't valid keeps the focus here.
void TcxCustomEdit::DoExit() {
    if (IsContainerDestroying())
        return;
    const DestroyGuard guard(this);
    const TcxHeldValue<bool> byCode(this, UserEditing_, false);
    if (!PostInput() || guard.Fired())
        return;
    try {
        const TcxHeldValue<bool> leaving(this, Leaving_, true);
        WhileAlive(
            this, [this] { DataBinding_->UpdateDisplayValue(); }, [this] { RefreshState(); },
            [this] { TcxContainer::DoExit(); });
    } catch (...) { // the edit keeps the focus
        if (!guard.Fired())
            SyncDisplayWithEditValue();
        throw;
    }
    if (!guard.Fired())
        SetModified(false);
}

void TcxCustomEdit::FocusSwitched() {
    const bool focused = Focused();
    if (IsContainerDestroying() || std::exchange(SeenFocused_, focused) == focused)
        return;
    AwaitOtherWindow();
    const DestroyGuard guard(this);
    TcxContainer::FocusSwitched();
    if (!guard.Fired())
        RepaintDisplayText();
    // A dialog that was closed with OK keeps what was typed.
    const TForm* form = guard.Fired() ? nullptr : GetParentForm(this);
    if (!form || form->Visible() || form->ModalResult == mrNone || form->ModalResult == mrCancel)
        return;
    try {
        if (!PostInput() || guard.Fired() || IsInplace_)
            return;
        KeepValueForEscape(); // else Esc would take it back when the dialog is shown again
        SetModified(false);
    } catch (const Exception&) { // the dialog has closed: nobody can correct the text
    }
}

// Fires OnOtherWindow once the user goes on in another window of this program, which may show the same
// record. Going to another program doesn't count, as it is no reason to check a half-typed text.
void TcxCustomEdit::AwaitOtherWindow() {
    RemoveHook(std::exchange(WindowHook_, 0));
    if (Focused() || !HasActiveFocus())
        return;
    WindowHook_ = SetHook(THookPoint::BeforeWindow, [this](HWND window, const TMessage& message) {
        if (message.Msg != WM_ACTIVATE || !message.Flag)
            return false;
        RemoveHook(std::exchange(WindowHook_, 0));
        if (!HasActiveFocus() || TopLevelWindow(Handle()) == FramedWindow(window))
            return false;
        try {
            OnOtherWindow(this);
        } catch (const Exception&) { // what can't be taken yet stays here
        }
        return false;
    });
}
