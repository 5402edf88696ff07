#include "Input.h"
#include "cxTextEdit.h"

// What holds for all that is typed, whatever an item, a mask or a time makes of it. Until something else
// happens, Backspace takes back one key after the other, and undoing all of them. Where an edit makes nothing
// of the keys, the inner edit does the same by itself.

TcxMaskedText TcxCustomTextEdit::Shown() const {
    const TCustomEdit& inner = *InnerEdit();
    const int end = inner.SelStart() + inner.SelLength();
    const bool forward = inner.Caret() == end;
    return {inner.Text(), forward ? inner.SelStart() : end, inner.Caret()};
}

void TcxCustomTextEdit::Select(const TcxMaskedText& shown) {
    if (shown != Shown())
        InnerEdit()->Select(shown.Anchor, shown.Caret);
}

void TcxCustomTextEdit::ShowTyped(TcxMaskedText typed) {
    typed.Text = InnerEdit()->Fitting(typed.Text);
    const DestroyGuard guard(this);
    InnerEdit()->TypeDifference(typed.Text);
    if (!guard.Fired() && InnerEdit()->Text() == typed.Text) // a handler may have set another
        Select(typed);
}

bool TcxCustomTextEdit::TypesOn() const {
    return !Typing_.Steps.empty() && Typing_.Steps.back().Shown == Shown();
}

void TcxCustomTextEdit::HandleKeyPress(QChar& key) {
    const DestroyGuard guard(this);
    if (key >= ' ' && CurrentTextProperties()->NumberDecimals() && !TakesNumberKey(key)) {
        key = QChar();
        return;
    }
    if (!FilterTypedChar(key) || guard.Fired() || !InnerEdit())
        return;
    if (key == CharOf(VK_BACK)) {
        const bool erasesWord = CurrentShiftState().testFlag(ssCtrl);
        return TypesOn() && Typing_.Steps.size() > 1 && !erasesWord ? TakeBackKey(key) : EraseBack(key);
    }
    if (key < ' ' || key == QChar(127))
        return;
    if (!ReadsKeys()) {
        if (!DropsChar(key))
            SetModified(true); // the text may stay the same
        return;
    }
    if (!TypesOn()) {
        Typing_ = {Shown(), {{{}, Shown()}}};
        InnerEdit()->BeginUndoStep();
    }
    const QString text = Text();
    QString keys = Typing_.Keys();
    const bool counts = TypeKey(key, keys);
    if (guard.Fired() || Typing_.Steps.empty())
        return;
    if (counts && keys != Typing_.Keys() && Text() == text)
        SetModified(true);
    if (counts)
        Typing_.Steps.push_back({keys, {}});
    Typing_.Steps.back().Shown = Shown();
}

// With the first one goes what it was typed over. One character may be only the caret of a mask.
void TcxCustomTextEdit::TakeBackKey(QChar& backspace) {
    backspace = QChar();
    Typing_.Steps.pop_back();
    const TcxTyping::TStep before = Typing_.Steps.back();
    const bool erases = Typing_.Steps.size() == 1 && Typing_.Before.SelLength() > 1 &&
                        !TakesOnlyItems(CurrentTextProperties()->TextEditingMode());
    const DestroyGuard guard(this);
    WithEventsHeld([&] {
        ShowStep(before);
        if (!guard.Fired() && erases)
            DeleteByUser();
    });
    if (guard.Fired() || Typing_.Steps.empty())
        return;
    Typing_.Steps.back().Shown = Shown();
    if (before.Keys.isEmpty())
        KeepShownValue();
}

void TcxCustomTextEdit::UndoByUser() {
    const DestroyGuard guard(this);
    if (!TextCanBeTyped() || !RequestEditing() || guard.Fired())
        return;
    InnerEdit()->TCustomEdit::Undo();
    if (!guard.Fired())
        KeepShownValue();
}

// Back at the text of its value, the edit has that, which may not be saved yet: another one may have the same
// text, as midnight and no time.
void TcxCustomTextEdit::KeepShownValue() {
    if (DisplayText() == VarToStr(TextOfEditValue()))
        Flags_.Validated = true;
}

// What comes next begins anew, though the same text may be there: perhaps that of another cell.
void TcxCustomTextEdit::DoExit() {
    Typing_ = {};
    TcxCustomEdit::DoExit();
}
