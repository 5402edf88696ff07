#include "Desktop.h"
#include "cxMaskEdit.h"

// What the keys of the user make of a text with a mask. Each goes on from the last step: into a part that the
// edit knows, into free text, into the mask, over a separator that is there already, or out of the mask.

bool TcxCustomMaskEdit::TypeKey(QChar key, QString& keys) {
    if (!CurrentMaskProperties()->MaskIsSet())
        return TcxCustomTextEdit::TypeKey(key, keys);
    const QChar character = InnerEdit()->Fitting(key)[0];
    const auto shown = TypedOn(character);
    if (!shown) {
        RefuseKey();
        NoteRefusedKey(character);
        return false;
    }
    keys += character;
    ShowTyped(*shown);
    return true;
}

// What the key makes of the last step, if it fits.
std::optional<TcxShownText> TcxCustomMaskEdit::TypedOn(QChar character) {
    const QString keys = Typing_.Keys() + character;
    const bool knowsParts = KnowsParts();
    if (const auto typed = knowsParts ? TypeParts(keys, /*showsSlips*/ true) : std::nullopt)
        return typed;
    TcxShownText shown = Typing_.Last().Shown;
    if (IsFree(shown)) {
        shown.Insert(character);
        return shown;
    }
    if (!knowsParts && (TypeOverSelection(shown, keys) || TypeFromStart(shown, character) ||
                        StepOverSeparator(shown, character)))
        return shown;
    if (ReadsFreeText() && LeavesMask(character))
        return OutsideMask(keys);
    return std::nullopt;
}

// All keys together take the place of what was selected, as a pasted text does: behind the first ones there
// may have been no room for the rest.
bool TcxCustomMaskEdit::TypeOverSelection(TcxShownText& shown, const QString& keys) const {
    TcxShownText typed = Typing_.Before();
    const QString selected = typed.Text.mid(typed.SelStart(), typed.SelLength());
    const bool isPart = !selected.isEmpty() && typed.SelEnd() < typed.Text.size();
    const bool leavesPart =
        std::ranges::count_if(keys, SeparatesParts) > std::ranges::count_if(selected, SeparatesParts);
    if (Overwrites_ || !isPart || leavesPart || !CurrentMaskProperties()->Mask()->HandlePaste(typed, keys))
        return false;
    const bool counts = typed != shown; // else the last key has no place there
    shown = typed;
    return counts;
}

// Who types all of "+1 (555) 123-4567" begins with what stands there already, though a digit of it would fit
// behind it, too: there it is taken back as soon as he types on.
bool TcxCustomMaskEdit::TypeFromStart(TcxShownText& shown, QChar character) {
    TcxMaskEditCustomMode& mask = *CurrentMaskProperties()->Mask();
    const QString start = mask.Start();
    const bool beganThere = Typing_.Before().SelStart() <= start.size();
    const bool repeats = beganThere && start.startsWith(Typing_.Keys() + character);
    const bool isInStart = !Typing_.Keys().isEmpty() && shown.SelStart() <= start.size();
    if ((repeats && isInStart) || TypeIntoMask(shown, character))
        return true;
    if (!repeats)
        return false;
    shown = Typing_.Before();
    if (shown.SelLength() > 1)
        mask.HandleDelete(shown);
    shown.MoveTo(int(start.size()));
    mask.RefreshCaret(shown);
    return true;
}

// Masks know the digits of one script.
bool TcxCustomMaskEdit::TypeIntoMask(TcxShownText& shown, QChar character) {
    TcxMaskEditCustomMode& mask = *CurrentMaskProperties()->Mask();
    return mask.HandleChar(shown, character) ||
           (character.isDigit() && mask.HandleChar(shown, QChar('0' + character.digitValue())));
}

// The user types a separator, too, that stands behind the part, or that the mask has added before the caret.
bool TcxCustomMaskEdit::StepOverSeparator(TcxShownText& shown, QChar character) const {
    if (Overwrites_ || Typing_.ReplacesAll() || !SeparatesParts(character))
        return false;
    const bool isNext = shown.SelLength() == 0 && shown.Text.mid(shown.Caret, 1) == character;
    const bool wasAdded =
        shown.Text.left(shown.Caret).endsWith(character) && !Typing_.Keys().endsWith(character);
    if (isNext)
        shown.MoveTo(shown.Caret + 1);
    return isNext || wasAdded;
}

// Else a date that was written over a part of another one, or in another order, would lose characters and
// become a third.
bool TcxCustomMaskEdit::LeavesMask(QChar character) const {
    const bool isFirst = Typing_.Keys().isEmpty();
    if (Typing_.ReplacesAll())
        return !isFirst || BeginsFreeText(character);
    if (!Overwrites_)
        return !isFirst || character.isDigit() || character == ' '; // as a time behind a date
    return !isFirst && Typing_.Before().SelStart() == 0 && BeginsFreeText(character);
}

// What doesn't follow the mask any more stands there as it was typed from its beginning.
TcxShownText TcxCustomMaskEdit::OutsideMask(const QString& keys) const {
    TcxShownText shown = Overwrites_ ? TcxShownText() : Typing_.Before();
    shown.Insert(keys);
    return shown;
}

// Where more than the mask is read, the user can't see from it what fits.
void TcxCustomMaskEdit::RefuseKey() {
    if (CurrentProperties()->BeepOnError || ReadsFreeText())
        Desktop().Beep();
}

// Among fixed places it leaves a blank, whatever it was typed over. But a digit too many for a part of a date
// has run into the next one, which comes back.
TcxShownText TcxCustomMaskEdit::WithoutLastKey(const TcxShownText& before) const {
    const TcxShownText now = Shown();
    const int begun = Typing_.Before().SelStart();
    const QString parts = now.Text.mid(begun, std::max(before.SelStart() - begun, 0));
    const bool isInNextPart = std::ranges::any_of(parts, SeparatesParts) && KnowsParts();
    if (!Overwrites_ || isInNextPart || now.SelStart() <= before.SelStart() || IsFree(now))
        return before;
    TcxShownText typed{now.Text, before.SelStart(), now.SelStart()};
    CurrentMaskProperties()->Mask()->HandleDelete(typed);
    return {typed.Text, before.Anchor, before.Caret};
}
