#include "WholeCharacters.h"
#include "cxLookupData.h"
#include "cxTextEdit.h"
#include "cxVariants.h"

// Typing completes the text from the first item that begins with it. The rest of the item is selected, so
// that the next character replaces it, and Backspace goes back through what was typed.

bool TcxCustomTextEdit::IsCompletionSelected() const {
    const TCustomEdit& inner = *InnerEdit();
    return Completion_ && inner.SelStart() == Completion_->TypedLength && inner.Text() == Completion_->Text &&
           inner.SelStart() + inner.SelLength() == Completion_->Text.size();
}

bool TcxCustomTextEdit::CanCompleteTyping() const {
    const TcxCustomTextEditProperties& properties = *CurrentTextProperties();
    const TcxTextEditingMode mode = properties.TextEditingMode();
    return TakesOnlyItems(mode) ||
           (mode == temFree && properties.IncrementalSearch() && SelStart() + SelLength() == Text().size());
}

bool TcxCustomTextEdit::LocateTyped(const QString& text) {
    const bool clears = text.isEmpty() && CurrentTextProperties()->TextEditingMode() != temItem;
    const auto match = LookupData_->Locate(text);
    if (!match && !clears)
        return false;
    const QString shown = match ? match->Typed + match->Tail : QString();
    const DestroyGuard guard(this);
    ShowDisplayValue(shown);
    if (guard.Fired())
        return true;
    const int typed = int(text.size());
    InnerEdit()->Select(typed, int(shown.size()));
    Completion_.reset();
    if (match)
        Completion_ = TCompletion{shown, typed};
    RepaintDisplayText();
    return true;
}

// What is typed so far, with the new character.
QString TcxCustomTextEdit::SearchText(const QString& character) const {
    const TCustomEdit& inner = *InnerEdit();
    const bool isSearch = CurrentTextProperties()->TextEditingMode() == temItem;
    if (isSearch && !IsCompletionSelected())
        return character;
    const QString before = inner.Text().left(inner.SelStart()) + character;
    return inner.SelLength() > 0 || isSearch ? before : before + inner.Text().mid(inner.SelStart());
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
    const TcxCustomTextEditProperties& properties = *CurrentTextProperties();
    const TcxTextEditingMode mode = properties.TextEditingMode();
    if (LookupData_->IsEmpty() && !TakesOnlyItems(mode))
        return;
    const TVariant oldKey = LookupData_->CurrentKey();
    bool found = false;
    AsUserChange([&] {
        if (key == CharOf(VK_BACK)) {
            const bool walksBack = IsCompletionSelected() || (mode == temItemText && !Text().isEmpty());
            if (walksBack && (mode != temItem || properties.IncrementalSearch()))
                found = LocateTyped(CutText(Text(), std::max(InnerEdit()->SelStart() - 1, 0)));
        } else if (key >= ' ' && CanCompleteTyping()) {
            const bool startsAnew = mode == temItem ? !properties.IncrementalSearch() || SelLength() == 0
                                                    : mode == temItemText && !IsCompletionSelected();
            const QString typed = Typed_.Take(key);
            found =
                !typed.isEmpty() && (LocateTyped(SearchText(typed)) || (startsAnew && LocateTyped(typed)));
        } else {
            return;
        }
        if (found || TakesOnlyItems(mode))
            key = QChar();
    });
    if (!guard.Fired() && !VariantsCompareEqual(LookupData_->CurrentKey(), oldKey))
        LookupItemChanged(/*posts*/ found);
}

// The next search begins anew.
void TcxCustomTextEdit::DoExit() {
    Completion_.reset();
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
        Completion_.reset();
        return HandKeyToHost(key, shift);
    }
    const bool isEnter = key == VK_RETURN;
    TcxCustomEdit::HandleKeyDown(key, shift);
    if (guard.Fired())
        return;
    if (isEnter && InnerEdit() && IsCompletionSelected())
        SelectAllText();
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
