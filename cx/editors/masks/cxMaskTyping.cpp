#include "Desktop.h"
#include "cxMaskEdit.h"

// What the user writes into a text with a mask. Its settings know what comes of that.

TcxWriting TcxCustomMaskEdit::Writing(const QString& keys, bool isPasted) const {
    const bool typesOn = TypesOn() && (!isPasted || Typing_.Keys().isEmpty());
    return {typesOn ? Typing_.Found() : Shown(), keys, isPasted, typesOn && Typing_.ClickedPlace};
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
    // Another digit is the right one, but what separates a date or time ends all digits before it.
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
        Typing_ = {}; // a handler has set another text, in which he goes on
    return true;
}

// Where more than the mask is read, the user can't see from it what fits.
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
