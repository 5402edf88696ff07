#include "cxMaskEdit.h"

#include "Desktop.h"
#include "Input.h"
#include "cxVariants.h"

bool TcxCustomMaskEdit::IsFree(const TcxShownText& shown) const {
    TcxMaskEditCustomMode* mask = CurrentMaskProperties()->Mask();
    return mask && ReadsFreeText() && IsInEditingState() && shown.SelLength() < shown.Text.size() &&
           !mask->Holds(shown.Text);
}

bool TcxCustomMaskEdit::IsTextFree() const {
    return InnerEdit() && IsFree(Shown());
}

TcxMaskEditCustomMode* TcxCustomMaskEdit::Mask() const {
    return IsTextFree() ? nullptr : CurrentMaskProperties()->Mask();
}

// Text and value

QString TcxCustomMaskEdit::Text() const {
    TcxMaskEditCustomMode* mask = Mask();
    return mask ? mask->ValueText(DisplayText()) : DisplayText();
}

TVariant TcxCustomMaskEdit::DisplayToEditValue(const TVariant& displayValue) const {
    TcxMaskEditCustomMode* mask = Mask();
    return mask ? mask->ValueText(VarToStr(displayValue))
                : TcxCustomTextEdit::DisplayToEditValue(displayValue);
}

void TcxCustomMaskEdit::SetDisplayText(const TVariant& displayValue) {
    const TcxCustomMaskEditProperties& properties = *CurrentMaskProperties();
    const QString text = VarToStr(displayValue);
    const bool mayBeFree = ReadsFreeText() && IsUserEditing();
    const bool isMasked = properties.MaskIsSet() && (!mayBeFree || properties.Mask()->Holds(text));
    TcxCustomTextEdit::SetDisplayText(isMasked ? properties.MaskedText(text, IsInEditingState())
                                               : displayValue);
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
    if (guard.Fired() || !InnerEdit())
        return;
    InnerEdit()->SetHasParts(CurrentMaskProperties()->MaskIsSet() || ReadsFreeText());
    TcxMaskEditCustomMode* mask = Mask();
    const bool overwrites = mask && CurrentMaskProperties()->MaskKind() == emkStandard;
    if (std::exchange(Overwrites_, overwrites) && !overwrites && InnerEdit()->SelLength() == 1)
        InnerEdit()->SetSelLength(0);
    if (!mask)
        return;
    if (Modified())
        ShowDisplayValue(mask->MaskedText(DisplayText()));
    if (guard.Fired())
        return;
    // What could be undone may not fit the mask any more.
    const TcxShownText shown = Shown();
    InnerEdit()->SetSelStart(shown.Caret);
    InnerEdit()->SetSelText({});
    Select(shown);
}

// A date that was read is shown as the new region has it: typed on in two orders it would be a third one.
void TcxCustomMaskEdit::FitDisplayToProperties() {
    const bool isRead = ReadsFreeText() && CurrentProperties()->FormatChanging && !NeedsValidation();
    isRead ? SyncDisplayWithEditValue() : TcxCustomTextEdit::FitDisplayToProperties();
}

// The mask's changes to what is shown

void TcxCustomMaskEdit::PlaceCaret(void (TcxMaskEditCustomMode::*place)(TcxShownText&)) {
    TcxMaskEditCustomMode* mask = Mask();
    if (!mask || !IsInEditingState())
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

// Answers whether anything has changed.
template <class F>
bool TcxCustomMaskEdit::ChangeByKey(F change) {
    const TcxShownText old = Shown();
    TcxShownText changed = old;
    if (!change(*Mask(), changed))
        RefuseKey();
    if (changed == old)
        return false;
    ShowTyped(changed);
    return true;
}

template <class F>
void TcxCustomMaskEdit::ChangeSelection(F change) {
    const DestroyGuard guard(this);
    if (IsUserEditing()) {
        if (RequestEditing() && !guard.Fired() && Mask())
            ChangeByKey(change);
        return;
    }
    TcxShownText changed = Shown();
    change(*Mask(), changed);
    SetDisplayText(changed.Text);
    if (!guard.Fired() && DisplayText() == changed.Text)
        Select(changed);
}

void TcxCustomMaskEdit::InsertTextAtSelection(const QString& text) {
    if (!Mask())
        return TcxCustomTextEdit::InsertTextAtSelection(text);
    if (text.isEmpty())
        return;
    ChangeSelection([&](TcxMaskEditCustomMode& mask, TcxShownText& shown) {
        shown = ShownToReplace();
        const bool taken = mask.HandlePaste(shown, InnerEdit()->Fitting(text));
        if (!taken && IsUserEditing() && !CurrentProperties()->BeepOnError)
            Desktop().Beep();
        return taken;
    });
}

void TcxCustomMaskEdit::DeleteSelection() {
    if (!Mask())
        return TcxCustomTextEdit::DeleteSelection();
    if (SelLength() == 0)
        return;
    const TcxShownText old = Shown();
    const DestroyGuard guard(this);
    ChangeSelection(
        [](TcxMaskEditCustomMode& mask, TcxShownText& shown) { return mask.HandleDelete(shown); });
    if (!guard.Fired() && IsUserEditing())
        TypeInPlaceOf(old);
}

// Keys

void TcxCustomMaskEdit::HandleKeyDown(int& key, TShiftState shift) {
    if (!Mask())
        return TcxCustomTextEdit::HandleKeyDown(key, shift);
    const DestroyGuard guard(this);
    if ((key == VK_UP || key == VK_DOWN) && !PopupShown())
        return HandKeyToHost(key, shift);
    TcxCustomTextEdit::HandleKeyDown(key, shift);
    if (!guard.Fired() && key != 0 && Mask())
        HandleMaskKey(key, shift);
}

// The inner edit selects, cuts, copies and pastes by itself.
void TcxCustomMaskEdit::HandleMaskKey(int& key, TShiftState shift) {
    using TMode = TcxMaskEditCustomMode;
    const bool selects = shift.testFlag(ssShift);
    const bool far = shift.testFlag(ssCtrl);
    using THandler = bool (TMode::*)(TcxShownText&);
    const std::pair<int, THandler> handlers[] = {
        {VK_LEFT, far ? &TMode::HandleHome : &TMode::HandleLeft},
        {VK_RIGHT, far ? &TMode::HandleEnd : &TMode::HandleRight},
        {VK_HOME, &TMode::HandleHome},
        {VK_END, &TMode::HandleEnd},
        {VK_DELETE, &TMode::HandleDelete},
    };
    const auto found = std::ranges::find(handlers, key, &std::pair<int, THandler>::first);
    if (found == std::end(handlers))
        return;
    THandler handler = found->second;
    if (selects && key != VK_DELETE) {
        TcxShownText shown = Shown();
        if (key == VK_LEFT)
            Mask()->ExtendToLeft(shown);
        if (far && (key == VK_LEFT || key == VK_RIGHT)) // the inner edit would stop at words
            key = key == VK_LEFT ? VK_HOME : VK_END;
        return Select(shown);
    }
    if (selects && InnerEdit()->SelLength() > 0)
        return;
    if (selects)
        handler = &TMode::HandleBackspace;
    const TcxShownText old = Shown();
    const DestroyGuard guard(this);
    const bool changed =
        ChangeByKey([&](TMode& mask, TcxShownText& shown) { return (mask.*handler)(shown); });
    if (!changed && key != VK_DELETE && !guard.Fired())
        OnHostKeyDown(this, key, shift); // perhaps it moves to another cell
    if (guard.Fired())
        return;
    if (key == VK_DELETE)
        TypeInPlaceOf(old);
    key = 0;
}

bool TcxCustomMaskEdit::ReadsKeys() const {
    return CurrentMaskProperties()->MaskIsSet() || TcxCustomTextEdit::ReadsKeys();
}

bool TcxCustomMaskEdit::CompletesText() const {
    return !CurrentMaskProperties()->MaskIsSet() && TcxCustomTextEdit::CompletesText();
}

// Among fixed places it leaves a blank, whatever it was typed over.
TcxShownText TcxCustomMaskEdit::WithoutLastKey(const TcxShownText& before) const {
    const TcxShownText now = Shown();
    if (!Overwrites_ || now.SelStart() <= before.SelStart() || IsFree(now))
        return before;
    TcxShownText typed{now.Text, before.SelStart(), now.SelStart()};
    CurrentMaskProperties()->Mask()->HandleDelete(typed);
    return {typed.Text, before.Anchor, before.Caret};
}

void TcxCustomMaskEdit::EraseBack(QChar& backspace) {
    if (!Mask())
        return TcxCustomTextEdit::EraseBack(backspace);
    backspace = QChar();
    const TcxShownText old = Shown();
    const std::optional<int> clicked = TypesOn() ? Typing_.ClickedPlace : std::nullopt;
    const auto erase = [&](TcxMaskEditCustomMode& mask, TcxShownText& shown) {
        if (shown.SelLength() <= CaretLength() && clicked == shown.SelEnd())
            shown.MoveTo(*clicked); // behind the character that was clicked and is selected
        return mask.HandleBackspace(shown);
    };
    if (WhileAlive(this, [&] { ChangeByKey(erase); }))
        TypeInPlaceOf(old);
}

// Else a date that was written over a part of another one, or in another order, would lose characters and
// become a third.
bool TcxCustomMaskEdit::LeavesMask(QChar character) const {
    const bool isFirst = Typing().Keys().isEmpty();
    if (Typing().ReplacesAll())
        return !isFirst || BeginsFreeText(character);
    if (!Overwrites_)
        return !isFirst || character.isDigit() || character == ' '; // as a time behind a date
    return !isFirst && Typing().Before().SelStart() == 0 && BeginsFreeText(character);
}

// A separator that the mask has added, or that stands behind the part, and the user types, too.
bool TcxCustomMaskEdit::IsThere(TcxShownText& shown, QChar character) const {
    if (Overwrites_ || Typing().ReplacesAll() || character.isLetterOrNumber())
        return false;
    if (shown.Text.mid(shown.SelStart(), 1) == character && shown.SelLength() == 0) {
        shown.MoveTo(shown.Caret + 1);
        return true;
    }
    return shown.Text.left(shown.Caret).endsWith(character) && !Typing().Keys().endsWith(character);
}

// Who types all of "+1 (555) 123-4567" begins with what stands there already, though a digit of it would fit
// behind it, too: there it is taken back as soon as he types on.
bool TcxCustomMaskEdit::TypeFromStart(TcxShownText& shown, QChar character) {
    TcxMaskEditCustomMode& mask = *CurrentMaskProperties()->Mask();
    const QString start = mask.Start();
    const bool beganThere = Typing().Before().SelStart() <= start.size();
    const bool repeats = beganThere && start.startsWith(Typing().Keys() + character);
    const bool isInStart = !Typing().Keys().isEmpty() && shown.SelStart() <= start.size();
    if ((repeats && isInStart) || TypeIntoMask(shown, character))
        return true;
    if (!repeats)
        return false;
    shown = Typing().Before();
    if (shown.SelLength() > 1)
        mask.HandleDelete(shown);
    shown.MoveTo(int(start.size()));
    mask.RefreshCaret(shown);
    return true;
}

// What doesn't follow the mask any more stands there as it was typed from its beginning.
TcxShownText TcxCustomMaskEdit::OutsideMask(const QString& keys) const {
    TcxShownText shown = Overwrites_ ? TcxShownText() : Typing().Before();
    shown.Insert(keys);
    return shown;
}

// What the key makes of the last step, if it fits.
std::optional<TcxShownText> TcxCustomMaskEdit::TypedOn(QChar character) {
    const QString keys = Typing_.Keys() + character;
    const bool knowsParts = KnowsParts();
    if (const auto typed = knowsParts ? TypeParts(keys) : std::nullopt)
        return typed;
    TcxShownText shown = Typing_.Last().Shown;
    if (IsFree(shown)) {
        shown.Insert(character);
        return shown;
    }
    if (!knowsParts && (TypeFromStart(shown, character) || IsThere(shown, character)))
        return shown;
    if (ReadsFreeText() && LeavesMask(character))
        return OutsideMask(keys);
    return std::nullopt;
}

bool TcxCustomMaskEdit::TypeKey(QChar key, QString& keys) {
    if (!CurrentMaskProperties()->MaskIsSet())
        return TcxCustomTextEdit::TypeKey(key, keys);
    const QChar character = InnerEdit()->Fitting(key)[0];
    const auto shown = TypedOn(character);
    if (!shown) {
        RefuseKey();
        return false;
    }
    keys += character;
    ShowTyped(*shown);
    return true;
}

// What is pasted goes where it would if it was typed: also into the place of a part that was deleted.
TcxShownText TcxCustomMaskEdit::ShownToReplace() const {
    return TypesOn() && Typing().Keys().isEmpty() ? Typing().Before() : Shown();
}

// What a text makes of a part of a date or time, as long as it leaves the other parts alone.
std::optional<TcxShownText> TcxCustomMaskEdit::TypedPart(const QString& text) {
    const TcxShownText before = ShownToReplace();
    const std::optional<int> clicked = TypesOn() ? Typing_.ClickedPlace : std::nullopt;
    const TcxHeldValue<TcxTyping> trying(this, Typing_, {{{{}, before, {}}}, before, clicked});
    const auto typed = KnowsParts() ? TypeParts(text) : std::nullopt;
    if (!typed)
        return std::nullopt;
    const auto separates = [](QChar each) { return each != ' ' && SeparatesParts(each); }; // an empty place
    const auto begin = before.Text.begin(), end = before.Text.end(), start = begin + before.SelStart();
    const auto behindSeparator =
        std::find_if(std::reverse_iterator(start), std::reverse_iterator(begin), separates).base();
    auto next = std::find_if(start, end, separates);
    const auto parts = std::max(std::ranges::count_if(text, separates),
                                std::count_if(start, begin + before.SelEnd(), separates));
    for (auto left = parts; left > 0 && next != end; --left)
        next = std::find_if(next + 1, end, separates);
    const bool leavesOthers = typed->Text.startsWith(before.Text.first(behindSeparator - begin)) &&
                              typed->Text.endsWith(before.Text.sliced(next - begin));
    return leavesOthers && !IsFree(*typed) ? typed : std::nullopt;
}

bool TcxCustomMaskEdit::PastePart(const QString& text, bool isWhole) {
    const bool replacesAll = SelLength() == DisplayText().size();
    const bool isForPart = ShownToReplace().SelLength() > CaretLength() || (!isWhole && text.size() > 1);
    if (text.isEmpty() || replacesAll || !isForPart)
        return false;
    if (!Mask()) {
        const bool isNumber = std::ranges::all_of(text, [](QChar each) { return each.isDigit(); });
        if (isNumber)
            InsertTextAtSelection(text);
        return isNumber;
    }
    const auto typed = TypedPart(text);
    if (typed)
        ChangeSelection([&](TcxMaskEditCustomMode&, TcxShownText& shown) {
            shown = *typed;
            return true;
        });
    return typed.has_value();
}

// Where more than the mask is read, the user can't see from it what fits.
void TcxCustomMaskEdit::RefuseKey() {
    if (CurrentProperties()->BeepOnError || ReadsFreeText())
        Desktop().Beep();
}

// Masks know the digits of one script.
bool TcxCustomMaskEdit::TypeIntoMask(TcxShownText& shown, QChar character) {
    TcxMaskEditCustomMode& mask = *CurrentMaskProperties()->Mask();
    return mask.HandleChar(shown, character) ||
           (character.isDigit() && mask.HandleChar(shown, QChar('0' + character.digitValue())));
}

// Mouse and focus

// Between places where a click puts the caret alike, as beside a separator, a drag selects nothing. Among
// fixed places it selects the character under the mouse, not the nearest gap.
void TcxCustomMaskEdit::FollowMouse(int x) {
    TcxMaskEditCustomMode* mask = Mask();
    if (!mask || !IsInEditingState())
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
    const int place = InnerEdit()->Caret();
    FollowMouse(x);
    if (!CurrentMaskProperties()->MaskIsSet())
        return;
    Typing_ = {{{{}, Shown(), {}}}, Shown(), place};
    InnerEdit()->BeginUndoStep();
}

void TcxCustomMaskEdit::PutCaretAt(TPoint place) {
    InnerEdit()->SetSelStart(InnerEdit()->CharFromPos(place));
    TypeFromClick(place.X + InnerEdit()->Left());
}

void TcxCustomMaskEdit::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    if (button == mbLeft && ClickedThroughInner)
        TypeFromClick(x);
    else if (button == mbLeft)
        FollowMouse(x);
    TcxCustomTextEdit::MouseDown(button, shift, x, y);
}

void TcxCustomMaskEdit::MouseMove(TShiftState shift, int x, int y) {
    if (shift.testFlag(ssLeft))
        FollowMouse(x);
    TcxCustomTextEdit::MouseMove(shift, x, y);
}

// The text of the mask may have come with the focus.
void TcxCustomMaskEdit::DoEnter() {
    const DestroyGuard guard(this);
    TcxCustomTextEdit::DoEnter();
    if (guard.Fired() || !InnerEdit() || !Mask())
        return;
    if (InnerEdit()->AutoSelect)
        SelectAllText();
    else
        PlaceCaret(&TcxMaskEditCustomMode::AdoptText);
}
