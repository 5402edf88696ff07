#include "Desktop.h"
#include "Edits.h"
#include "Input.h"
#include "MouseSelection.h"

// Keys, mouse and menu of an edit.

void TCustomEdit::CMEnter(TMessage& message) {
    if (AutoSelect && message.Reason != TFocusReason::Mouse)
        SelectAll();
    TBorderedControl::CMEnter(message);
}

void TCustomEdit::WMGetDlgCode(TMessage& message) {
    message.Result = DLGC_WANTARROWS | DLGC_WANTCHARS;
}

// Keys

void TCustomEdit::WMKeyDown(TMessage& message) {
    const DestroyGuard guard(this);
    TBorderedControl::WMKeyDown(message);
    if (!guard.Fired() && message.Key != 0 && message.Msg == WM_KEYDOWN)
        HandleKey(message.Key, message.Shift);
}

void TCustomEdit::HandleKey(int key, TShiftState shift) {
    const bool select = shift.testFlag(ssShift);
    const bool far = shift.testFlag(ssCtrl);
    const TTextRow row = Rows()[Rows().RowOf(Caret())];
    switch (key) {
    case VK_LEFT:
    case VK_RIGHT:
        return MoveSideways(key == VK_RIGHT, far, select);
    case VK_UP:
        return MoveByRows(-1, select);
    case VK_DOWN:
        return MoveByRows(1, select);
    case VK_PRIOR:
        return MoveByRows(-RowsSeen(), select);
    case VK_NEXT:
        return MoveByRows(RowsSeen(), select);
    case VK_HOME:
        return MoveCaret(far ? 0 : row.Start, select);
    case VK_END:
        return MoveCaret(far ? Content_.Length() : Rows().LastIndex(Rows().RowOf(Caret())), select);
    case VK_INSERT:
        if (far)
            CopyToClipboard();
        else if (select)
            PasteFromClipboard();
        return;
    case VK_DELETE:
        if (select && SelLength() > 0)
            return CutToClipboard();
        return EraseTo(far ? Content_.NextWord(Caret()) : Content_.Next(Caret()));
    }
}

void TCustomEdit::SelectByUser(int anchor, int caret, bool isBeforeNext) {
    if (anchor != Shown().Anchor || caret != Shown().Caret)
        BeginUndoStep();
    Select(anchor, caret, isBeforeNext);
}

// In that of its two places that is nearer to x.
void TCustomEdit::SelectNear(int x, int anchor, int caret) {
    const auto distance = [&](bool isBeforeNext) { return std::abs(PosFromChar(caret, isBeforeNext).X - x); };
    SelectByUser(anchor, caret, distance(true) < distance(false));
}

void TCustomEdit::MoveCaret(int index, bool select, bool isBeforeNext) {
    SelectByUser(select ? Shown().Anchor : index, index, isBeforeNext);
}

void TCustomEdit::MoveToRow(int row, int x, bool select) {
    const int index = Rows().IndexAt(row, x - RowLeft(row));
    SelectNear(x, select ? Shown().Anchor : index, index);
}

void TCustomEdit::MoveSideways(bool toRight, bool byWord, bool select) {
    const bool goesOn = toRight != Rows().GoesFromRight();
    if (byWord)
        return MoveCaret(goesOn ? Content_.NextWord(Caret()) : Content_.PreviousWord(Caret()), select);
    if (SelLength() > 0 && !select)
        return LeaveSelection(toRight);
    if (!PasswordChar_.isNull()) // its rows may end within characters, which don't show
        return MoveCaret(goesOn ? Content_.Next(Caret()) : Content_.Previous(Caret()), select);

    // Past the next character on that side, whichever way its word is read.
    const int row = Rows().RowOf(Caret());
    const int start = Rows()[row].Start;
    const TPlacedLine& line = Rows().Line(row);
    const int place = line.Caret(Caret() - start, CaretIsBeforeNext_);
    if (const std::optional<int> passed = line.CharacterBeside(place, toRight)) {
        const bool isBehind = toRight != line.IsFromRight(*passed);
        const int before = Content_.Previous(start + *passed + 1), behind = Content_.Next(start + *passed);
        const int index = isBehind ? behind : before;
        const int anchor = !select ? index : SelLength() > 0 ? Shown().Anchor : isBehind ? before : behind;
        if (Rows().RowOf(index) == row)
            return SelectByUser(anchor, index, /*isBeforeNext*/ !isBehind);
        const int x = line.Caret(index - start);
        if (line.CharacterBeside(x, toRight)) // the next row begins behind it, but not on this side
            return MoveToRow(row, RowLeft(row) + (toRight ? x : x - 1), select);
    }
    const int next = goesOn ? row + 1 : row - 1;
    if (next < 0 || next >= Rows().Count())
        return MoveCaret(Caret(), select, CaretIsBeforeNext_);
    MoveToRow(next, RowLeft(next) + (toRight ? 0 : Rows()[next].Width - 1), select);
}

void TCustomEdit::LeaveSelection(bool toRight) {
    const TPoint start = PosFromChar(SelStart(), /*isBeforeNext*/ true), end = PosFromChar(Shown().SelEnd());
    const bool endIsRight = start.Y == end.Y ? end.X > start.X : !Rows().GoesFromRight();
    const bool toEnd = toRight == endIsRight;
    MoveCaret(toEnd ? Shown().SelEnd() : SelStart(), /*select*/ false, /*isBeforeNext*/ !toEnd);
}

// As far as there are rows.
void TCustomEdit::MoveByRows(int rows, bool select) {
    const int from = Rows().RowOf(Caret());
    const int to = std::clamp(from + rows, 0, Rows().Count() - 1);
    if (to == from)
        return MoveCaret(Caret(), select, CaretIsBeforeNext_);
    const auto scrolled = [this] { return TextDirection().FromRight ? -ScrollX_ : ScrollX_; };
    const int x = WantedX_.value_or(CaretPos().X + scrolled());
    MoveToRow(to, x - scrolled(), select);
    WantedX_ = x;
}

void TCustomEdit::EraseTo(int index) {
    if (SelLength() > 0)
        return EraseSelection();
    const int caret = Caret();
    ChangeByUser([&] { Content_.Replace(std::min(caret, index), std::max(caret, index), {}); });
}

void TCustomEdit::EraseBack(bool word) {
    if (word || SelLength() > 0)
        return EraseTo(Content_.PreviousWord(Caret()));
    ChangeByUser([this] { Content_.EraseBack(); });
}

// Characters

void TCustomEdit::WMChar(TMessage& message) {
    const DestroyGuard guard(this);
    TBorderedControl::WMChar(message);
    const QChar character = message.Char;
    if (guard.Fired() || character.isNull())
        return;
    if (character >= ' ' && character != QChar(127))
        Insert(Fitting(Typed_.Take(character)));
    else
        TypeControlCharacter(character, message.Shift);
}

void TCustomEdit::TypeControlCharacter(QChar character, TShiftState shift) {
    constexpr auto Ctrl = [](char letter) { return letter - 'A' + 1; };
    switch (character.unicode()) {
    case Ctrl('A'):
        return SelectAll();
    case Ctrl('C'):
        return CopyToClipboard();
    case Ctrl('V'):
        return PasteFromClipboard();
    case Ctrl('X'):
        return CutToClipboard();
    case Ctrl('Z'):
        return Undo();
    case VK_BACK:
        return EraseBack(/*word*/ shift.testFlag(ssCtrl));
    case VK_RETURN:
    case VK_ESCAPE:
        return Desktop().Beep();
    }
}

// Input methods

void TCustomEdit::WMImeComposition(TMessage& message) {
    if (ReadOnly && Composed_.Text.isEmpty())
        return;
    Composed_ = {ReadOnly ? QString() : message.Text, int(message.Value), message.Delta};
    SeenRowsOutdated_ = true;
    CaretIsBeforeNext_ = false;
    ScrollToCaret();
}

void TCustomEdit::WMImeRequest(TMessage& message) {
    message.Result = !ReadOnly;
    message.Flag = !PasswordChar_.isNull();
    if (message.Flag)
        return;
    const TTextRow row = OwnRows()[OwnRows().RowOf(Caret())];
    message.Text = Text().mid(row.Start, row.End - row.Start);
    message.Value = Caret() - row.Start;
    message.Delta = std::clamp(Shown().Anchor, row.Start, row.End) - Caret();
}

void TCustomEdit::WMImeSelect(TMessage& message) {
    const int start = Caret() + int(message.Value);
    Select(start, start + message.Delta);
}

// Mouse

void TCustomEdit::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TBorderedControl::MouseDown(button, shift, x, y);
    if (guard.Fired() || button != mbLeft || !ControlState().testFlag(csLButtonDown))
        return;
    const int index = CharFromPos({x, y});
    if (shift.testFlag(ssDouble)) {
        Selecting_ = TSelecting::Words;
        Pressed_ = Content_.WordAt(index);
    } else {
        Selecting_ = TSelecting::Characters;
        const int anchor = shift.testFlag(ssShift) ? Shown().Anchor : index;
        Pressed_ = {anchor, anchor};
    }
    SelectTo(index, x);
}

void TCustomEdit::SelectTo(int index, int x) {
    const TEditText::TRange last =
        Selecting_ == TSelecting::Words ? Content_.WordAt(index) : TEditText::TRange{index, index};
    const bool isBack = last.Start < Pressed_.Start;
    const int caret = isBack ? last.Start : last.End;
    SelectNear(x, isBack ? Pressed_.End : Pressed_.Start, caret);
}

void TCustomEdit::MouseMove(TShiftState shift, int x, int y) {
    if (Selecting_ != TSelecting::No && ControlState().testFlag(csLButtonDown)) {
        SelectTo(CharFromPos({x, y}), x);
        KeepSelecting(*this, {x, y});
    }
    TBorderedControl::MouseMove(shift, x, y);
}

void TCustomEdit::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    Selecting_ = TSelecting::No;
    TBorderedControl::MouseUp(button, shift, x, y);
}

// Menu

void TCustomEdit::WMContextMenu(TMessage& message) {
    const DestroyGuard guard(this);
    TControl::WMContextMenu(message); // the edit's own menu comes first; the parent's isn't used
    if (guard.Fired() || message.Result != 0)
        return;
    message.Result = 1;
    if (!Focused() && CanFocus()) // by mouse: keys open the menu of the focused window
        TakeFocusToAct(TFocusReason::Mouse);
    if (guard.Fired())
        return;

    const bool hasSelection = SelLength() > 0;
    const bool canCopy = hasSelection && PasswordChar_.isNull();
    const struct {
        const char* Caption;
        bool Enabled;
        void (TCustomEdit::*Run)();
    } commands[] = {
        {"&Undo", CanUndo() && !ReadOnly, &TCustomEdit::Undo},
        {"-", false, nullptr},
        {"Cu&t", canCopy && !ReadOnly, &TCustomEdit::CutToClipboard},
        {"&Copy", canCopy, &TCustomEdit::CopyToClipboard},
        {"&Paste", !ReadOnly && !Desktop().ClipboardText().isEmpty(), &TCustomEdit::PasteFromClipboard},
        {"&Delete", hasSelection && !ReadOnly, &TCustomEdit::ClearSelection},
        {"-", false, nullptr},
        {"Select &All", !Text().isEmpty(), &TCustomEdit::SelectAll},
    };
    std::vector<TMenuEntry> entries;
    for (const auto& command : commands) {
        TMenuEntry& entry = entries.emplace_back();
        entry.Id = int(entries.size());
        entry.Caption = command.Caption;
        entry.Enabled = command.Enabled;
    }
    const bool isByMouse = message.Point != TPoint{-1, -1};
    const TPoint place = isByMouse ? message.Point : ClientToScreen(CaretPos());
    const int chosen = Desktop().PopupMenu(Handle(), place, entries);
    if (chosen != 0 && !guard.Fired())
        (this->*commands[chosen - 1].Run)();
}
