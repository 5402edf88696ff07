#include "Desktop.h"
#include "Regional.h"
#include "cxTextEdit.h"
#include "cxWrittenNumbers.h"

// Typing and pasting where only numbers go. The text stays as it was written until the edit is left: only
// then can it be told whether a comma separates decimals or thousands.

// A number that has decimals keeps them, even where only whole numbers can be typed.
int TcxCustomTextEdit::MostDecimals() const {
    const TcxCustomTextEditProperties& properties = *CurrentTextProperties();
    const QString old = properties.DisplayValueOf(EditValue_, /*isEditing*/ true);
    return std::max(properties.NumberDecimals().value_or(INT_MAX), DecimalsOfBegunNumber(old).value_or(0));
}

// The first separator seems to be that of decimals until the next one comes, as in "1,234.50" and
// "1.234.567". Then it is shown as it was typed, and digits count that were refused before for lack of room.
TcxShownText TcxCustomTextEdit::NumberBefore(QChar key) const {
    const TcxShownText shown = Shown();
    if (!TypesOn() || (key != ',' && key != '.'))
        return shown;
    TcxShownText whole = shown;
    whole.Insert(Typing_.RefusedDigits());
    if (const QChar typed = Typing_.Last().DecimalKey; !typed.isNull())
        whole.Text.replace(Regional().DecimalSeparator, typed);
    return DecimalsOfBegunNumber(QString(whole.Text).insert(whole.Caret, key)) == 0 ? whole : shown;
}

// Where only whole numbers are allowed "1.5" is shown all the same, and refused later: without the point it
// would become 15.
bool TcxCustomTextEdit::TakesNumberKey(QChar& key) {
    const TRegionalSettings& regional = Regional();
    if (CurrentTextProperties()->ValidChars.contains(key))
        return true;
    const TcxShownText before = NumberBefore(key);
    const QString rest = QString(before.Text).remove(before.SelStart(), before.SelLength());
    const auto typedOn = [&](QChar key) {
        return DecimalsOfBegunNumber(QString(rest).insert(before.SelStart(), key));
    };
    const QChar typed = key;
    if ((key == ',' || key == '.') && key != regional.ThousandSeparator)
        key = regional.DecimalSeparator;
    const int room = MostDecimals();
    const int most = std::max(room, DecimalsOfBegunNumber(rest).value_or(0)); // existing ones stay
    auto decimals = typedOn(key);
    // The dot of "1,234.50", the second one of "1.234.567", or that of a currency.
    if (typed != key && (!decimals || rest.contains(key) || rest.contains(typed)))
        if (const auto asTyped = typedOn(typed)) {
            decimals = asTyped;
            key = typed;
        }
    const bool isTooFine = decimals.value_or(0) > most;
    if (!decimals && CurrentTextProperties()->EditedForm() == TcxEditedForm::Text &&
        TcxCustomEdit::IsValidChar(key))
        return true; // the data take any character
    if (!decimals || isTooFine)
        BeepAtNumber();
    return decimals && (!isTooFine || room == 0);
}

bool TcxCustomTextEdit::TypeNumber(const QString& character) {
    TcxShownText number = NumberBefore(character.front());
    number.Insert(character);
    const bool fits = !IsTooLong(number.Text);
    fits ? ShowTyped(number) : Desktop().Beep();
    return fits;
}

void TcxCustomTextEdit::BeepAtNumber() const {
    Desktop().Beep();
}

void TcxCustomTextEdit::PasteText(const QString& text) {
    if (!CurrentTextProperties()->NumberDecimals() || text.isEmpty())
        return InsertTextAtSelection(text);
    const QString shown = DisplayText();
    const bool replacesAll = SelLength() == shown.size();
    TDecimal number;
    QString errorText;
    const bool isNumber = CurrentTextProperties()->ReadNumber(
        QString(shown).replace(SelStart(), SelLength(), text), MostDecimals(), number, errorText);
    isNumber ? InsertTextAtSelection(replacesAll ? number.ToText() : text) : BeepAtNumber();
}
