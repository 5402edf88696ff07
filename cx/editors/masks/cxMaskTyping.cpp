#include "Desktop.h"
#include "cxMaskEdit.h"

// What the user writes into a text with a mask. Its settings know what comes of that.

TcxWriting TcxCustomMaskEdit::Writing(const QString& keys, bool isPasted) const {
    const bool typesOn = TypesOn() && (!isPasted || Typing_.Keys().isEmpty());
    return {typesOn ? Typing_.Before() : Shown(), keys, isPasted, typesOn && Typing_.ClickedPlace};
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
    const QString all = keys + InnerEdit()->Fitting(key);
    const auto written = Written(all, /*isPasted*/ false);
    if (!written) {
        RefuseKey();
        NoteRefusedKey(key);
        return false;
    }
    keys = all;
    ShowTyped(*written);
    return true;
}

// Where more than the mask is read, the user can't see from it what fits.
void TcxCustomMaskEdit::RefuseKey() {
    if (CurrentProperties()->BeepOnError || ReadsFreeText())
        Desktop().Beep();
}

void TcxCustomMaskEdit::InsertTextAtSelection(const QString& text) {
    if (!FollowedMask())
        return TcxCustomTextEdit::InsertTextAtSelection(text);
    if (!text.isEmpty() && !WritePasted(InnerEdit()->Fitting(text)) && IsUserEditing())
        Desktop().Beep();
}

bool TcxCustomMaskEdit::WritePasted(const QString& text) {
    const auto written = Written(text, /*isPasted*/ true);
    if (!written)
        return false;
    InnerEdit()->BeginUndoStep();
    ShowChanged(*written);
    return true;
}

// Where a part is selected, or the text is no whole date or time, it goes where it would if it was typed.
bool TcxCustomMaskEdit::PastePart(const QString& text, bool isWhole) {
    const TcxWriting writing = Writing(text, /*isPasted*/ true);
    const bool isPart = !writing.ReplacesAll() && (!isWhole || writing.Found.SelLength() > CaretLength());
    return isPart && !text.isEmpty() && WritePasted(text);
}
