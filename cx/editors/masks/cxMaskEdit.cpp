#include "cxMaskEdit.h"

#include "Desktop.h"
#include "Input.h"
#include "cxVariants.h"

bool TcxCustomMaskEdit::IsTextFree() const {
    TcxMaskEditCustomMode* mask = CurrentMaskProperties()->Mask();
    return mask && ReadsFreeText() && SelLength() < DisplayText().size() &&
           !mask->Holds(IsErasing() ? Typing_.Found().Text : DisplayText());
}

TcxMaskEditCustomMode* TcxCustomMaskEdit::FollowedMask() const {
    return IsTextFree() ? nullptr : CurrentMaskProperties()->Mask();
}

// Text and value

QString TcxCustomMaskEdit::Text() const {
    TcxMaskEditCustomMode* mask = FollowedMask();
    return mask ? mask->ValueText(DisplayText()) : DisplayText();
}

TVariant TcxCustomMaskEdit::DisplayToEditValue(const TVariant& displayValue) const {
    TcxMaskEditCustomMode* mask = FollowedMask();
    return mask ? mask->ValueText(VarToStr(displayValue))
                : TcxCustomTextEdit::DisplayToEditValue(displayValue);
}

void TcxCustomMaskEdit::SetDisplayText(const TVariant& displayValue) {
    const TcxCustomMaskEditProperties& properties = *CurrentMaskProperties();
    const bool isMasked = properties.MaskIsSet() && !ReadsFreeText();
    TcxCustomTextEdit::SetDisplayText(
        isMasked ? properties.MaskedText(VarToStr(displayValue), IsInEditingState()) : displayValue);
}

void TcxCustomMaskEdit::ShowDisplayValue(const TVariant& displayValue) {
    const QString old = DisplayText();
    const DestroyGuard guard(this);
    TcxCustomTextEdit::ShowDisplayValue(displayValue);
    if (!guard.Fired() && DisplayText() != old)
        PlaceCaret(&TcxMaskEditCustomMode::AdoptText);
}

void TcxCustomMaskEdit::HandlePropertiesChange() {
    const DestroyGuard guard(this);
    TcxCustomTextEdit::HandlePropertiesChange();
    if (guard.Fired())
        return;
    InnerEdit()->SetHasParts(CurrentMaskProperties()->MaskIsSet() || ReadsFreeText());
    const bool overwrites = CurrentMaskProperties()->HasPlaces();
    if (std::exchange(Overwrites_, overwrites) && !overwrites)
        InnerEdit()->SetSelLength(0);
    if (FollowedMask() && Modified())
        ShowDisplayValue(FollowedMask()->MaskedText(DisplayText()));
    if (guard.Fired() || !FollowedMask()) // a handler may have taken it
        return;
    // Texts that Undo or Backspace would bring back may not fit the new mask.
    if (!Typing_.Steps.empty() && !FollowedMask()->Holds(Typing_.Found().Text))
        Typing_ = {};
    InnerEdit()->ForgetUndo();
}

// When the region changes, a date that the edit has already taken is shown in the new order. Typing on in the
// old one would make another date.
void TcxCustomMaskEdit::FitDisplayToProperties() {
    const bool isRead = ReadsFreeText() && CurrentProperties()->FormatChanging && !NeedsValidation();
    isRead ? SyncDisplayWithEditValue() : TcxCustomTextEdit::FitDisplayToProperties();
}

// The mask's changes to what is shown

void TcxCustomMaskEdit::PlaceCaret(void (TcxMaskEditCustomMode::*place)(TcxShownText&)) {
    TcxMaskEditCustomMode* mask = FollowedMask();
    if (!mask)
        return;
    TcxShownText shown = Shown();
    (mask->*place)(shown);
    Select(shown);
}

void TcxCustomMaskEdit::SetSelStart(int start) {
    TcxCustomTextEdit::SetSelStart(start);
    PlaceCaret(&TcxMaskEditCustomMode::RefreshCaret);
}

void TcxCustomMaskEdit::SetSelLength(int length) {
    TcxCustomTextEdit::SetSelLength(length);
    PlaceCaret(&TcxMaskEditCustomMode::RefreshCaret);
}

// Shows a text that the user or code has changed.
void TcxCustomMaskEdit::ShowChanged(const TcxShownText& changed) {
    if (IsUserEditing()) {
        if (!RequestEditing())
            return;
        SetModified(true); // the text may stay the same
        return ShowTyped(changed);
    }
    WhileAlive(
        this, [&] { SetDisplayText(changed.Text); }, [&] { SettleByCode(); }, [&] { Select(changed); });
}

// A deleted part of a date leaves its place to what is typed next, even if the text doesn't fit the mask.
void TcxCustomMaskEdit::DeleteSelection() {
    if (!FollowedMask() && !ReadsFreeText())
        return TcxCustomTextEdit::DeleteSelection();
    if (SelLength() == 0)
        return;
    const auto erase = [this] {
        if (!FollowedMask())
            return TcxCustomTextEdit::DeleteSelection();
        TcxShownText shown = Shown();
        FollowedMask()->HandleDelete(shown);
        shown.Text == DisplayText() ? Select(shown) : ShowChanged(shown);
    };
    IsUserEditing() ? Erase(Shown(), /*keepsRest*/ false, erase) : erase();
}

// What is typed after `erase` goes into `gap`, as if it was typed over the text that stood there.
template <class F>
void TcxCustomMaskEdit::Erase(TcxShownText gap, bool keepsRest, F erase) {
    if (SelLength() > CaretLength())
        InnerEdit()->BeginUndoStep();
    if (WhileAlive(this, erase))
        Typing_ = {
            .Steps = {{.Shown = Shown()}}, .Value = EditValue_, .BeforeErasing = gap, .KeepsRest = keepsRest};
}

// Deletes the selection, or else the next character. Each further key makes the gap larger, with Ctrl
// (`isFar`) by the rest of the part.
void TcxCustomMaskEdit::EraseNext(bool isBack, bool isFar) {
    if (SelLength() > CaretLength())
        return DeleteByUser();
    const bool goesOn = IsErasing();
    const bool isBehindClicked = isBack && Typing_.ClickedPlace == Shown().SelEnd();
    TcxShownText gap = goesOn ? Typing_.Found() : Shown();
    if (!goesOn)
        gap.MoveTo(isBehindClicked ? gap.SelEnd() : gap.SelStart());
    const auto isInPart = [&] {
        const int next = isBack ? gap.SelStart() - 1 : gap.SelEnd();
        return next >= 0 && next < gap.Text.size() && !SeparatesParts(gap.Text[next]);
    };
    int length = 0;
    do {
        length = gap.SelLength();
        FollowedMask()->GrowGap(gap, isBack);
    } while (isFar && gap.SelLength() > length && isInPart());
    if (gap.SelLength() == 0)
        return;
    if (InnerEdit()->HasTypedInStep() && (!isBack || isFar))
        InnerEdit()->BeginUndoStep();
    TcxShownText rest = gap;
    FollowedMask()->HandleDelete(rest);
    Erase(gap, /*keepsRest*/ true, [&] { ShowTyped(rest); });
}

// Keys

void TcxCustomMaskEdit::HandleKeyDown(int& key, TShiftState shift) {
    if (!FollowedMask())
        return TcxCustomTextEdit::HandleKeyDown(key, shift);
    const DestroyGuard guard(this);
    if ((key == VK_UP || key == VK_DOWN) && !PopupShown())
        return HandKeyToHost(key, shift);
    TcxCustomTextEdit::HandleKeyDown(key, shift);
    if (!guard.Fired() && FollowedMask())
        HandleMaskKey(key, shift);
}

// The inner edit selects, cuts, copies and pastes by itself.
void TcxCustomMaskEdit::HandleMaskKey(int& key, TShiftState shift) {
    using enum TcxCaretMove;
    const bool far = shift.testFlag(ssCtrl);
    const int end = int(DisplayText().size());
    const bool isFromRight = InnerEdit()->PosFromChar(end).X < InnerEdit()->PosFromChar(0).X;
    const int back = isFromRight ? VK_RIGHT : VK_LEFT, on = isFromRight ? VK_LEFT : VK_RIGHT;
    const std::pair<int, TcxCaretMove> moves[] = {
        {back, far ? Home : Left}, {on, far ? End : Right}, {VK_HOME, Home}, {VK_END, End}};
    if (key == VK_DELETE)
        return HandleDeleteKey(key, shift);
    const auto move = std::ranges::find(moves, key, &std::pair<int, TcxCaretMove>::first);
    const bool isFree = ReadsFreeText() && !FollowedMask()->Holds(DisplayText()); // the mask would cut it
    if (move == std::end(moves) || isFree)
        return;
    if (shift.testFlag(ssShift))
        return PrepareSelecting(key, /*isBack*/ key == back, far);
    TcxShownText moved = Shown();
    FollowedMask()->MoveCaret(moved, move->second);
    if (moved == Shown()) {
        HandKeyToHost(key, shift); // perhaps it moves to another cell
    } else {
        InnerEdit()->BeginUndoStep();
        Select(moved);
    }
    key = 0;
}

void TcxCustomMaskEdit::HandleDeleteKey(int& key, TShiftState shift) {
    const bool isBack = shift.testFlag(ssShift);
    if (isBack && SelLength() > 0)
        return; // Shift+Delete cuts the selection
    key = 0;
    EraseNext(isBack, shift.testFlag(ssCtrl));
}

// Shift+Left begins to select at the right end of the character that is selected to show the caret, and where
// a text is read from the right, Shift+Right at the left end.
void TcxCustomMaskEdit::PrepareSelecting(int& key, bool isBack, bool far) {
    const TcxShownText shown = Shown();
    if (isBack && shown.Caret == shown.Anchor + CaretLength())
        Select({shown.Text, shown.Caret, shown.Anchor});
    if (far && (key == VK_LEFT || key == VK_RIGHT)) // the inner edit would stop at words
        key = isBack ? VK_HOME : VK_END;
}

bool TcxCustomMaskEdit::DropsChar(QChar character) const {
    return (character == CharOf(VK_ESCAPE) && CurrentMaskProperties()->MaskIsSet()) ||
           TcxCustomTextEdit::DropsChar(character);
}

bool TcxCustomMaskEdit::ReadsKeys() const {
    return CurrentMaskProperties()->MaskIsSet() || TcxCustomTextEdit::ReadsKeys();
}

bool TcxCustomMaskEdit::CompletesText() const {
    return !CurrentMaskProperties()->MaskIsSet() && TcxCustomTextEdit::CompletesText();
}

void TcxCustomMaskEdit::EraseBack(QChar& backspace) {
    if (!FollowedMask())
        return TcxCustomTextEdit::EraseBack(backspace);
    backspace = QChar();
    EraseNext(/*isBack*/ true, CurrentShiftState().testFlag(ssCtrl));
}

// Mouse and focus

// A drag selects nothing between places where a click puts the caret to the same position, as on both sides
// of a separator. In a mask of fixed positions a click selects the character under the mouse, not the nearest
// gap.
void TcxCustomMaskEdit::FollowMouse(int x) {
    TcxMaskEditCustomMode* mask = FollowedMask();
    if (!mask)
        return;
    TcxShownText shown = Shown();
    if (Overwrites_ && shown.SelLength() == 0)
        shown.MoveTo(CharacterAt(x));
    const auto clickedAt = [&](int place) {
        TcxShownText clicked{shown.Text, place, place};
        mask->HandleClick(clicked);
        return clicked;
    };
    const TcxShownText clicked = clickedAt(shown.Caret);
    if (clickedAt(shown.Anchor) == clicked)
        Select(clicked);
}

// The keys that follow are meant for the part that was clicked, and Backspace for what is left of the mouse.
void TcxCustomMaskEdit::TypeFromClick(int x) {
    const int place = InnerEdit()->Shown().SelEnd();
    FollowMouse(x);
    if (HasGoneAt(x))
        Typing_ = {};
    else if (CurrentMaskProperties()->MaskIsSet())
        Typing_ = {.Steps = {{.Shown = Shown()}}, .Value = EditValue_, .ClickedPlace = place};
}

void TcxCustomMaskEdit::PutCaretAt(TPoint place) {
    InnerEdit()->SetSelStart(InnerEdit()->CharFromPos(place));
    TypeFromClick(place.X + InnerEdit()->Left());
}

void TcxCustomMaskEdit::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    if (button == mbLeft)
        TypeFromClick(x);
    TcxCustomTextEdit::MouseDown(button, shift, x, y);
}

void TcxCustomMaskEdit::MouseMove(TShiftState shift, int x, int y) {
    if (shift.testFlag(ssLeft))
        TypeFromClick(x);
    TcxCustomTextEdit::MouseMove(shift, x, y);
}
