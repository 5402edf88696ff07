#include "Clock.h"
#include "Input.h"
#include "Regional.h"
#include "cxTextEdit.h"

// How keys are typed and taken back, whether they make an item, a masked text or a time. Until something else
// happens, Backspace takes back one key after the other, and Undo all of them. Where keys are only letters,
// the inner edit does the same by itself.
//
// The way of a key:
//
//   HandleKeyPress   gets it from the inner edit
//   AddKey           adds it to all keys since the typing began
//   TypeKey          makes a text of them all. An item: cxTextCompletion.cpp; a number: cxNumberTyping.cpp;
//                    with a mask, a date or a time: cxMaskTyping.cpp, which asks the settings' Write
//   ShowTyped        shows it in the inner edit

void TcxCustomTextEdit::Select(const TcxShownText& shown) {
    if (shown != Shown())
        InnerEdit()->Select(shown.Anchor, shown.Caret);
}

void TcxCustomTextEdit::ShowTyped(TcxShownText typed) {
    typed.Text = InnerEdit()->Fitting(typed.Text);
    InnerEdit()->Type(typed);
}

bool TcxCustomTextEdit::IsTooLong(const QString& text) const {
    const int maxLength = InnerEdit()->MaxLength;
    return maxLength > 0 && text.size() > maxLength;
}

bool TcxCustomTextEdit::TypesOn() const {
    return !Typing_.Steps.empty() && Typing_.Last().Shown == Shown();
}

bool TcxCustomTextEdit::ReadsKeys() const {
    return CompletesText() || CurrentTextProperties()->NumberDecimals();
}

bool TcxCustomTextEdit::TypeKey(QChar key, QString& keys) {
    const QString character = Typed_.Take(key);
    if (character.isEmpty())
        return false;
    return CompletesText() ? TypeItem(character, keys) : TypeNumber(character);
}

void TcxCustomTextEdit::BeginTyping() {
    if (TypesOn())
        return;
    Typing_ = {.Steps = {{.Shown = Shown()}}, .Value = EditValue_};
    if (Shown().SelLength() > CaretLength())
        InnerEdit()->BeginUndoStep();
}

// A refused key also adds a step. The user may have felt the slip and press Backspace: that must not delete
// the key before it.
void TcxCustomTextEdit::NoteRefusedKey(QChar key) {
    BeginTyping();
    TcxTyping::TStep step = Typing_.Last();
    step.Refused += key;
    step.RefusedAt = GetTickCount();
    Typing_.Steps.push_back(step);
}

void TcxCustomTextEdit::HandleKeyPress(QChar& key) {
    const bool types = key >= ' ' && key != QChar(127);
    const QChar typed = key;
    const DestroyGuard guard(this);
    if (types && CurrentTextProperties()->NumberDecimals() && !TakesNumberKey(key))
        return NoteRefusedKey(std::exchange(key, QChar()));
    if (!FilterTypedChar(key))
        return;
    const bool erasesWord = CurrentShiftState().testFlag(ssCtrl);
    if (key == CharOf(VK_BACK))
        Typing_.Steps.size() > 1 && !erasesWord ? TakeBackKey(key) : EraseBack(key);
    else if (types && ReadsKeys())
        AddKey(std::exchange(key, QChar()), typed);
    else if (types && !DropsChar(key))
        SetModified(true); // the text may stay the same
}

void TcxCustomTextEdit::AddKey(QChar key, QChar typed) {
    BeginTyping();
    if (Typing_.Keys().isEmpty()) // also after all others were taken back: there may be another value now
        Typing_.Value = EditValue_;
    const QString text = Text();
    QString keys = Typing_.Keys();
    const DestroyGuard guard(this);
    const bool counts = TypeKey(key, keys);
    if (guard.Fired() || !counts || Typing_.Steps.empty())
        return;
    if (Text() == text)
        SetModified(true);
    const QChar decimalKey = key == Regional().DecimalSeparator ? typed : Typing_.Last().DecimalKey;
    Typing_.Steps.push_back({.Keys = keys, .Shown = Shown(), .DecimalKey = decimalKey});
}

// Handlers hear of the value and item that are found again, and may set others.
template <class F>
void TcxCustomTextEdit::TakingBack(F change) {
    WithEventsHeld([&] { AsUserChange([&] { TellingOfLookupItem(change); }); });
}

// With the first key, the selection that it was typed over is deleted, too.
void TcxCustomTextEdit::TakeBackKey(QChar& backspace) {
    backspace = QChar();
    const TcxShownText shown = Typing_.Last().Shown;
    Typing_.Steps.pop_back();
    if (shown == Typing_.Last().Shown) // the key was refused
        return;
    const TcxTyping::TStep left = Typing_.Last();
    const TcxShownText found = Typing_.Found();
    const bool isFirst = Typing_.Steps.size() == 1;
    const bool erases = isFirst && left.Shown.SelLength() > CaretLength() &&
                        !TakesOnlyItems(CurrentTextProperties()->TextEditingMode());
    const DestroyGuard guard(this);
    TakingBack([&] {
        PutStep(left);
        if (!guard.Fired() && erases) {
            // It belongs to the same change, of which handlers hear once.
            const TcxHeldValue<bool> showing(this, ShowingValue_, true);
            DeleteByUser();
        }
        if (!guard.Fired() && isFirst)
            ReturnTo(Typing_.Value);
    });
    if (guard.Fired() || Typing_.Steps.empty())
        return;
    Typing_.Steps.back().Shown = Shown();
    if (erases)
        Typing_.BeforeErasing = found;
}

// A step may have left the text as it was, as when "0" is typed over "0".
void TcxCustomTextEdit::NoteUndoValue() {
    const int step = InnerEdit()->UndoStep();
    if (std::exchange(UndoStep_, step) == step)
        return;
    UndoValue_ = Typing_.Steps.empty() ? EditValue_ : Typing_.Value;
}

void TcxCustomTextEdit::UndoByUser() {
    NoteUndoValue();
    Typing_ = {};
    if (!TextCanBeTyped() || !InnerEdit()->CanUndo() || !RequestEditing())
        return;
    const TVariant before = std::exchange(UndoValue_, EditValue_); // a second call takes back the first
    TakingBack([&] {
        const TcxHeldValue<bool> showing(this, ShowingValue_, true);
        WhileAlive(
            this, [&] { InnerEdit()->TCustomEdit::Undo(); }, [&] { return ReturnTo(before); },
            [&] { SyncDisplayWithEditValue(); }); // forgets how the undone value was written
    });
}

// If the text is that of the value again, the edit returns to it instead of reading the text, which may stand
// for others, too: midnight and no time can look the same, and so can two people. What was typed may have
// been taken meanwhile.
bool TcxCustomTextEdit::ReturnTo(const TVariant& value) {
    bool isShown = false;
    const auto attempt = [&] { // handlers may hear of the list's focus
        const TcxHeldValue<TVariant> trying(this, EditValue_, value);
        WhileAlive(
            this, [&] { LookupData_->FollowEditValue(); },
            [&] { isShown = DisplayText() == VarToStr(TextOfEditValue()); });
    };
    if (!WhileAlive(this, attempt))
        return false;
    if (!isShown) {
        LookupData_->SyncCurrentWithText();
        return false;
    }
    const bool wasTaken = !VariantsIdentical(std::exchange(EditValue_, value), value);
    if (wasTaken)
        SetModified(true);
    Flags_.Validated = true;
    return !wasTaken || WhileAlive(this, [&] { FireEditValueChanged(); });
}

// The next keys begin anew, even if the same text is shown then: it may be that of another cell.
void TcxCustomTextEdit::DoExit() {
    Typing_ = {};
    TcxCustomEdit::DoExit();
}
