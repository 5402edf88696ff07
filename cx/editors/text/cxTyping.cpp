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
    WithEventsHeld([&] {
        ShowStep(left);
        if (!guard.Fired() && erases)
            DeleteByUser();
        if (!guard.Fired() && isFirst)
            ReturnToOneOf(FoundValues());
    });
    if (guard.Fired() || Typing_.Steps.empty())
        return;
    Typing_.Steps.back().Shown = Shown();
    if (erases)
        Typing_.BeforeErasing = found;
}

void TcxCustomTextEdit::UndoByUser() {
    const DestroyGuard guard(this);
    if (!TextCanBeTyped() || !RequestEditing())
        return;
    const std::vector<TVariant> found = FoundValues();
    WithEventsHeld([&] {
        InnerEdit()->TCustomEdit::Undo();
        if (!guard.Fired() && ReturnToOneOf(found))
            SyncDisplayWithEditValue(); // forgets how the undone value was written
    });
    if (!guard.Fired())
        Typing_ = {};
}

// The value from before the typing or the last change, which may have been saved meanwhile, and the one that
// the user found when he came here.
std::vector<TVariant> TcxCustomTextEdit::FoundValues() const {
    return {ValueBeforeTyping(), ValueBeforeChange_, EnterValue()};
}

// If the text is that of such a value again, the edit returns to that value instead of reading the text,
// which may stand for others, too: midnight and no time can look the same, and so can two people. Call it
// while events are held: handlers hear of the value that is found again, and may set another.
bool TcxCustomTextEdit::ReturnToOneOf(const std::vector<TVariant>& found) {
    const TVariant typed = EditValue_;
    const auto isShown = [this](const TVariant& value) {
        EditValue_ = value;
        LookupData_->FollowEditValue();
        return DisplayText() == VarToStr(TextOfEditValue());
    };
    if (std::ranges::none_of(found, isShown)) {
        EditValue_ = typed;
        LookupData_->SyncCurrentWithText();
        return false;
    }
    const bool wasSaved = !VariantsIdentical(typed, EditValue_);
    if (wasSaved)
        SetModified(true);
    Flags_.Validated = true;
    return !wasSaved || WhileAlive(
                            this, [&] { FireEditValueChanged(); }, [&] { PostFromLookup(); });
}

// The next keys begin anew, even if the same text is shown then: it may be that of another cell.
void TcxCustomTextEdit::DoExit() {
    Typing_ = {};
    TcxCustomEdit::DoExit();
}
