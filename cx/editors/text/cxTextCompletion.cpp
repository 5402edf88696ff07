#include "Desktop.h"
#include "WholeCharacters.h"
#include "cxLookupData.h"
#include "cxTextEdit.h"
#include "cxVariants.h"

// Typing completes the text from the first item that begins with it. The rest of the item is selected, so
// that the next character replaces it, and Backspace goes back through what was typed.

TcxCustomTextEdit::TSeen TcxCustomTextEdit::Seen() const {
    const TCustomEdit& inner = *InnerEdit();
    return {inner.Text(), inner.SelStart(), inner.SelLength()};
}

bool TcxCustomTextEdit::IsCompletionSelected() const {
    return InnerEdit() && Typing_.Completed && Typing_.Seen == Seen();
}

bool TcxCustomTextEdit::CanCompleteTyping() const {
    const TcxCustomTextEditProperties& properties = *CurrentTextProperties();
    const TcxTextEditingMode mode = properties.TextEditingMode();
    return TakesOnlyItems(mode) ||
           (mode == temFree && properties.IncrementalSearch() && SelStart() + SelLength() == Text().size());
}

// What is typed so far. It may end within the character of an item where the selection begins.
QString TcxCustomTextEdit::TypedText() const {
    if (IsCompletionSelected())
        return *Typing_.Completed;
    const bool isSearch = CurrentTextProperties()->TextEditingMode() == temItem;
    return isSearch ? QString() : InnerEdit()->Text().left(InnerEdit()->SelStart());
}

bool TcxCustomTextEdit::LocateTyped(const QString& text) {
    const DestroyGuard guard(this);
    const TcxHeldValue<bool> typing(this, GoesOnTyping_, IsCompletionSelected());
    const TTyping before = std::exchange(Typing_, {}); // else the search would complete it anew
    const std::optional<QString> item = LookupData_->Locate(text);
    if (guard.Fired())
        return true;
    if (!item && !text.isEmpty()) {
        Typing_ = before;
        return false;
    }
    const bool keepsItem = CurrentTextProperties()->TextEditingMode() == temItem;
    const QString shown = item.value_or(keepsItem ? DisplayText() : QString());
    ShowDisplayValue(shown);
    if (guard.Fired())
        return true;
    InnerEdit()->Select(int(text.size()), int(shown.size()));
    Typing_ = {Seen(), item ? std::optional(text) : std::nullopt};
    RepaintDisplayText();
    return true;
}

bool TcxCustomTextEdit::CompleteAnew() {
    const bool completes = IsCompletionSelected();
    if (completes)
        LocateTyped(TypedText());
    return completes;
}

// Where no item goes on from it, a free text is what was typed alone.
void TcxCustomTextEdit::ShowTypedAlone(const QString& text) {
    const TcxHeldValue<bool> typing(this, GoesOnTyping_, true);
    SelectAllText();
    InsertTextAtSelection(text);
}

// Both answer whether an item was found.

bool TcxCustomTextEdit::CompleteTyped(QChar& key) {
    const QString character = Typed_.Take(key);
    if (character.isEmpty())
        return false;
    const TcxTextEditingMode mode = CurrentTextProperties()->TextEditingMode();
    const bool startsAnew = mode == temItem
                                ? !CurrentTextProperties()->IncrementalSearch() || SelLength() == 0
                                : mode == temItemText && !IsCompletionSelected();
    const bool inserts = mode != temItem && InnerEdit()->SelLength() == 0;
    const QString text =
        TypedText() + character + (inserts ? InnerEdit()->Text().mid(InnerEdit()->SelStart()) : QString());
    if (LocateTyped(text) || (startsAnew && LocateTyped(character)))
        return true;
    if (TakesOnlyItems(mode)) {
        ++Typing_.Refused;
        Desktop().Beep();
    } else if (IsCompletionSelected()) {
        key = QChar();
        ShowTypedAlone(text);
    }
    return false;
}

bool TcxCustomTextEdit::TakeBackTyped() {
    const TcxTextEditingMode mode = CurrentTextProperties()->TextEditingMode();
    const bool walksBack = IsCompletionSelected() || (mode == temItemText && !Text().isEmpty());
    return walksBack && (mode != temItem || CurrentTextProperties()->IncrementalSearch()) &&
           LocateTyped(WithoutLastTyped(TypedText()));
}

void TcxCustomTextEdit::HandleKeyPress(QChar& key) {
    const DestroyGuard guard(this);
    if (key >= ' ' && CurrentTextProperties()->NumberDecimals() && !TakesNumberKey(key)) {
        key = QChar();
        return;
    }
    TcxCustomEdit::HandleKeyPress(key);
    if (guard.Fired() || key.isNull() || !InnerEdit())
        return;
    const bool takesOnlyItems = TakesOnlyItems(CurrentTextProperties()->TextEditingMode());
    const bool isBack = key == CharOf(VK_BACK);
    if ((LookupData_->IsEmpty() && !takesOnlyItems) || !(isBack || (key >= ' ' && CanCompleteTyping())))
        return;
    const TVariant oldKey = LookupData_->CurrentKey();
    if (Typing_.Seen != Seen()) // something else has happened since
        Typing_ = {Seen(), std::nullopt};
    bool found = false;
    AsUserChange([&] {
        if (!isBack)
            found = CompleteTyped(key);
        else if (Typing_.Refused > 0)
            --Typing_.Refused; // it has changed nothing
        else
            found = TakeBackTyped();
    });
    if (found || takesOnlyItems)
        key = QChar();
    if (!guard.Fired() && !VariantsCompareEqual(LookupData_->CurrentKey(), oldKey))
        LookupItemChanged(/*posts*/ found);
}

// The next search begins anew.
void TcxCustomTextEdit::DoExit() {
    Typing_ = {};
    TcxCustomEdit::DoExit();
}

void TcxCustomTextEdit::LookupItemChanged(bool posts) {
    const DestroyGuard guard(this);
    ModifyAndClick();
    if (guard.Fired() || !posts || !CurrentProperties()->ImmediatePost)
        return;
    const TcxHeldValue<bool> posting(this, PostingFromLookup_, true);
    WithEventsHeld([this] { PostEditValue(/*validate*/ true); }); // while the user pastes, too
}

// Keys that step through the items, in the kinds that have a list to show

void TcxCustomTextEdit::HandleKeyDown(int& key, TShiftState shift) {
    const TcxTextEditingMode mode = CurrentTextProperties()->TextEditingMode();
    const DestroyGuard guard(this);
    const bool noEditing = (mode == temItem && (key == VK_LEFT || key == VK_RIGHT || key == VK_DELETE)) ||
                           (mode == temItemText && key == VK_DELETE);
    if (noEditing) {
        Typing_ = {};
        return HandKeyToHost(key, shift);
    }
    const bool isEnter = key == VK_RETURN;
    TcxCustomEdit::HandleKeyDown(key, shift);
    if (guard.Fired())
        return;
    if (isEnter && IsCompletionSelected())
        SelectAllText();
    if (key == VK_DELETE && !shift && IsCompletionSelected() && SelLength() > 0) {
        key = 0;
        return AsUserChange([this] { TellingOfLookupItem([this] { ShowTypedAlone(TypedText()); }); });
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

void TcxCustomTextEdit::StepLookup(TcxLookupStep step, bool wrap) {
    TellingOfLookupItem([&] { LookupData_->SelectItem(step, wrap); });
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
    if (!may || !RequestEditing() || guard.Fired())
        return guard.Fired();
    StepLookup(delta > 0 ? TcxLookupStep::Previous : TcxLookupStep::Next);
    return true;
}

TVariant TcxCustomTextEdit::LookupKeyToEditValue(const TVariant& key) const {
    return DisplayToEditValue(LookupData_->ItemTextAtKey(key));
}

// The text follows the item that was chosen.
void TcxCustomTextEdit::AcceptLookupSelection() {
    const TVariant value = LookupKeyToEditValue(LookupData_->CurrentKey());
    const bool differs = !VariantsIdentical(value, EditValue());
    const DestroyGuard guard(this);
    if ((differs && !RequestEditing()) || guard.Fired())
        return;
    {
        const TcxHeldValue<TFlags> flags(this, Flags_, Flags_);
        ShowChosenValue(value);
    }
    if (guard.Fired())
        return;
    if (differs)
        SetModified(true);
    SelectAllText();
    if (!guard.Fired())
        RefreshState();
}

void TcxCustomTextEdit::SetDisplayTextKeepingFlags(const TVariant& displayValue) {
    const TcxCustomTextEditProperties& properties = *CurrentTextProperties();
    const QString text = VarToStr(displayValue);
    const DestroyGuard guard(this);
    if (properties.TextEditingMode() == temFree && !LookupData_->IsEmpty() && !properties.IsLookupText(text))
        properties.OnNewLookupDisplayText(this, text);
    if (!guard.Fired())
        TcxCustomEdit::SetDisplayTextKeepingFlags(displayValue);
}
