#include "Clock.h"
#include "Desktop.h"
#include "WholeCharacters.h"
#include "cxLookupData.h"
#include "cxTextEdit.h"
#include "cxVariants.h"

// Typing completes the text from the first item that begins with it. The rest of the item is selected, so
// that the next character replaces it. Typing_ keeps the beginning as the user has typed it, in upper or
// lower case.

bool TcxCustomTextEdit::IsCompletionSelected() const {
    return TypesOn() && CompletesText() && !Typing_.Keys().isEmpty();
}

bool TcxCustomTextEdit::CompletesText() const {
    const TcxCustomTextEditProperties& properties = *CurrentTextProperties();
    return TakesOnlyItems(properties.TextEditingMode()) ||
           (!LookupData_->IsEmpty() && properties.IncrementalSearch() &&
            SelStart() + SelLength() == Text().size());
}

// What the user has typed so far. The text before the selection may be another one, as a selection can't
// begin within a character, such as between a letter and its accent.
QString TcxCustomTextEdit::TypedText() const {
    if (IsCompletionSelected())
        return Typing_.Keys();
    const bool isSearch = CurrentTextProperties()->TextEditingMode() == temItem;
    return isSearch ? QString() : InnerEdit()->Text().left(InnerEdit()->SelStart());
}

std::optional<QString> TcxCustomTextEdit::Locate(const QString& text) {
    const TcxHeldValue<TcxTyping> searching(this, Typing_, {}); // else it would be completed anew
    return LookupData_->Locate(text);
}

// Shows the item that `text` begins. An empty text is shown though it is no item.
bool TcxCustomTextEdit::LocateTyped(const QString& text) {
    const DestroyGuard guard(this);
    const std::optional<QString> item = Locate(text);
    if (guard.Fired() || (!item && !text.isEmpty()))
        return guard.Fired();
    const TcxHeldValue<bool> showing(this, ShowingValue_, true);
    const QString shown = item.value_or(QString());
    WhileAlive(
        this,
        [&] {
            ShowTyped({shown, int(text.size()), int(shown.size())});
        },
        [&] { RepaintDisplayText(); });
    return true;
}

bool TcxCustomTextEdit::CompleteAnew() {
    const bool completes = IsCompletionSelected();
    if (completes && LocateTyped(TypedText()) && !Typing_.Steps.empty())
        Typing_.Steps.back().Shown = Shown();
    return completes;
}

// After a refused letter the next one may continue the word, but not begin another: typing "Thomas" must not
// find "Anna" by its "a". After a pause or another key it may.
bool TcxCustomTextEdit::MayBeginWord() const {
    constexpr quint32 pause = 2000; // milliseconds
    const TcxTyping::TStep& last = Typing_.Last();
    if (!last.Refused.isEmpty() && GetTickCount() - last.RefusedAt <= pause)
        return false;
    const TcxTextEditingMode mode = CurrentTextProperties()->TextEditingMode();
    const bool isBehindWord = mode == temItem
                                  ? !CurrentTextProperties()->IncrementalSearch() || SelLength() == 0
                                  : mode == temItemText && Typing_.Keys().isEmpty();
    return isBehindWord || TypedText().isEmpty();
}

bool TcxCustomTextEdit::TypeItem(const QString& character, QString& keys) {
    const TcxTextEditingMode mode = CurrentTextProperties()->TextEditingMode();
    const bool mayBegin = MayBeginWord();
    const QString begun = TypedText();
    const QString text = begun + character;
    const TVariant oldKey = LookupData_->CurrentKey();
    const DestroyGuard guard(this);
    const auto complete = [&](const QString& typed) {
        const bool found = LocateTyped(typed);
        if (found)
            keys = typed;
        return found;
    };
    bool found = false;
    AsUserChange([&] { found = (!begun.isEmpty() && complete(text)) || (mayBegin && complete(character)); });
    if (guard.Fired())
        return false;
    const bool isRefused = !found && (TakesOnlyItems(mode) || IsTooLong(text));
    if (isRefused) {
        Desktop().Beep();
        if (TakesOnlyItems(mode))
            NoteRefusedKey(character.front());
    } else if (!found) { // a free text
        keys = QString();
        ShowTyped(WithCaretBehind(text));
    }
    if (!guard.Fired() && !VariantsCompareEqual(LookupData_->CurrentKey(), oldKey))
        LookupItemChanged(/*posts*/ found);
    return !isRefused;
}

void TcxCustomTextEdit::PutStep(const TcxTyping::TStep& step) {
    const TcxHeldValue<bool> showing(this, ShowingValue_, true);
    WhileAlive(
        this, [&] { Locate(step.Keys); }, [&] { ShowTyped(step.Shown); },
        [&] { LookupData_->SyncCurrentWithText(); }, [&] { RepaintDisplayText(); });
}

// Where only items can be typed, Backspace leaves the beginning of one.
void TcxCustomTextEdit::EraseBack(QChar& backspace) {
    const TcxTextEditingMode mode = CurrentTextProperties()->TextEditingMode();
    if (TakesOnlyItems(mode))
        backspace = QChar();
    if (mode == temItemText)
        AsUserChange([&] { TellingOfLookupItem([&] { LocateTyped(WithoutLastTyped(TypedText())); }); });
}

void TcxCustomTextEdit::LookupItemChanged(bool posts) {
    const DestroyGuard guard(this);
    if (!Modified()) // else the value may be an old one, which needs no check
        SetModified(true);
    Click();
    if (!guard.Fired() && posts)
        PostFromLookup();
}

void TcxCustomTextEdit::PostFromLookup() {
    if (!CurrentProperties()->ImmediatePost)
        return;
    const TcxHeldValue<bool> posting(this, PostingFromLookup_, true);
    PostValidValue();
}

// Keys that step through the items, in the kinds that have a list to show

void TcxCustomTextEdit::HandleKeyDown(int& key, TShiftState shift) {
    const TcxTextEditingMode mode = CurrentTextProperties()->TextEditingMode();
    const bool isForHost = (mode == temItem && (key == VK_LEFT || key == VK_RIGHT || key == VK_DELETE)) ||
                           (mode == temItemText && key == VK_DELETE);
    const bool isCommand = shift.testFlag(ssCtrl) && key != VK_CONTROL && key != 'Z'; // which takes keys back
    const bool endsWord = isForHost || (TakesOnlyItems(mode) && (key == VK_ESCAPE || isCommand));
    if (!TypesOn() || endsWord) // else old keys would count when the same text comes back
        Typing_ = {};
    if (isForHost)
        return HandKeyToHost(key, shift);
    const DestroyGuard guard(this);
    const bool isEnter = key == VK_RETURN;
    TcxCustomEdit::HandleKeyDown(key, shift);
    if (guard.Fired())
        return;
    if (isEnter && IsCompletionSelected())
        SelectAllText();
    if (key == VK_DELETE && !shift && IsCompletionSelected() && SelLength() > 0) {
        key = 0;
        const TcxTyping::TStep typed{.Shown = WithCaretBehind(TypedText())}; // without the completion
        return AsUserChange([&] { TellingOfLookupItem([&] { PutStep(typed); }); });
    }
    const bool movesInText = !CurrentTextProperties()->IsSpecialLookupKey(key, shift);
    if (key == 0 || movesInText || StepThroughItems(key, shift) || guard.Fired())
        return;
    const bool isRowKey = key == VK_UP || key == VK_DOWN || key == VK_PRIOR || key == VK_NEXT;
    if (isRowKey && !CurrentTextProperties()->IsMultiLine())
        HandKeyToHost(key, shift);
}

bool TcxCustomTextEdit::StepThroughItems(int& key, TShiftState shift) {
    const bool far = shift.testFlag(ssCtrl);
    const std::pair<int, TcxLookupStep> steps[] = {
        {VK_UP, TcxLookupStep::Previous},
        {VK_DOWN, TcxLookupStep::Next},
        {VK_PRIOR, far ? TcxLookupStep::First : TcxLookupStep::PageUp},
        {VK_NEXT, far ? TcxLookupStep::Last : TcxLookupStep::PageDown},
        {VK_HOME, TcxLookupStep::First},
        {VK_END, TcxLookupStep::Last},
    };
    const auto step = std::ranges::find(steps, key, &std::pair<int, TcxLookupStep>::first);
    if (step == std::end(steps) || !UsesArrowKeysForLookup(/*forWheel*/ false) || LookupData_->IsEmpty())
        return false;
    key = 0;
    StepLookup(step->second);
    return true;
}

bool TcxCustomTextEdit::StepLookup(TcxLookupStep step, bool wrap) {
    const bool may = !LookupData_->StepsChoose() || RequestEditing();
    if (may)
        TellingOfLookupItem([&] { LookupData_->SelectItem(step, wrap); });
    return may;
}

// A wheel that was meant for what lies around the edit must not change its value.
bool TcxCustomTextEdit::WheelSteps(TShiftState shift, TPoint screenPoint) const {
    const bool isMeant =
        !IsInplace() || (Edited() && (CurrentProperties()->UseMouseWheel || shift.testFlag(ssCtrl)));
    return isMeant && Focused() && ClientRect().Contains(ScreenToClient(screenPoint));
}

bool TcxCustomTextEdit::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    const DestroyGuard guard(this);
    if (TcxCustomEdit::DoMouseWheel(shift, delta, screenPoint) || guard.Fired())
        return true;
    const bool may = UsesArrowKeysForLookup(/*forWheel*/ true) && !PopupShown() && !LookupData_->IsEmpty() &&
                     WheelSteps(shift, screenPoint);
    return may && (StepLookup(delta > 0 ? TcxLookupStep::Previous : TcxLookupStep::Next) || guard.Fired());
}

TVariant TcxCustomTextEdit::LookupKeyToEditValue(const TVariant& key) const {
    return DisplayToEditValue(LookupData_->ItemTextAtKey(key));
}

// Shows the text of the item that code has chosen, or the user, who may. That counts as a change even if the
// same text was there before.
void TcxCustomTextEdit::AcceptLookupSelection() {
    const TVariant value = LookupKeyToEditValue(LookupData_->CurrentKey());
    WhileAlive(
        this, [&] { ShowChosenValue(value); }, [&] { SelectAllText(); }, [&] { RefreshState(); });
}

void TcxCustomTextEdit::TakeCheckedText(const TVariant& displayValue) {
    const TcxCustomTextEditProperties& properties = *CurrentTextProperties();
    const QString text = VarToStr(displayValue);
    const DestroyGuard guard(this);
    if (properties.TextEditingMode() == temFree && !LookupData_->IsEmpty() && !properties.IsLookupText(text))
        properties.OnNewLookupDisplayText(this, text);
    if (!guard.Fired())
        TcxCustomEdit::TakeCheckedText(displayValue);
}
