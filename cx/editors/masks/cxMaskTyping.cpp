#include "Desktop.h"
#include "cxMaskEdit.h"

// What the user types or pastes into a text with a mask. The properties' Write makes the new text of it.

TcxWriting TcxCustomMaskEdit::Writing(const QString& keys, bool isPasted) const {
    const bool typesOn = TypesOn() && (!isPasted || Typing_.Keys().isEmpty());
    return {typesOn ? Typing_.Found() : Shown(), keys, isPasted, typesOn && Typing_.ClickedPlace,
            typesOn && Typing_.KeepsRest};
}

std::optional<TcxShownText> TcxCustomMaskEdit::Written(const QString& keys, bool isPasted) const {
    auto written = CurrentMaskProperties()->Write(Writing(keys, isPasted));
    TcxMaskEditCustomMode* mask = CurrentMaskProperties()->Mask();
    if (written && mask && mask->Holds(written->Text))
        mask->RefreshCaret(*written);
    return written;
}

bool TcxCustomMaskEdit::TypeKey(QChar key, QString& keys) {
    if (!CurrentMaskProperties()->MaskIsSet())
        return TcxCustomTextEdit::TypeKey(key, keys);
    // The next digit replaces those that were refused. Anything else ends a number of a date or time, and
    // they count as part of it: "61:" is no time, but what was typed.
    const bool countsAll = ReadsFreeText() && !key.isDigit();
    const QString all = keys + (countsAll ? Typing_.RefusedDigits() : QString()) + InnerEdit()->Fitting(key);
    const auto written = Written(all, /*isPasted*/ false);
    if (!written) {
        RefuseKey();
        NoteRefusedKey(key);
        return false;
    }
    keys = all;
    const DestroyGuard guard(this);
    ShowTyped(*written);
    if (!guard.Fired() && DisplayText() != InnerEdit()->Fitting(written->Text))
        Typing_ = {}; // a handler has set another text, in which the user goes on
    return true;
}

// Also beeps where the text may leave the mask, which then doesn't show the user what is allowed.
void TcxCustomMaskEdit::RefuseKey() {
    if (CurrentProperties()->BeepOnError || ReadsFreeText())
        Desktop().Beep();
}

void TcxCustomMaskEdit::InsertTextAtSelection(const QString& text) {
    if (!CurrentMaskProperties()->MaskIsSet() && !ReadsFreeText())
        return TcxCustomTextEdit::InsertTextAtSelection(text);
    if (text.isEmpty())
        return;
    if (const auto written = Written(InnerEdit()->Fitting(text), /*isPasted*/ true))
        ShowChanged(*written);
    else if (IsUserEditing())
        Desktop().Beep();
}
