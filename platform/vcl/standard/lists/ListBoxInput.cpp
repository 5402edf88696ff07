#include "Clock.h"
#include "Guards.h"
#include "Input.h"
#include "ListBoxes.h"
#include "MouseSelection.h"

// Choosing items with the mouse and by key.

namespace {
constexpr quint32 TypingPause = 500; // milliseconds; later characters begin a new search
}

void TCustomListBox::Choose(int index, TShiftState shift, bool toggle) {
    if (MultiSelect_ && ExtendedSelect && shift.testFlag(ssShift)) {
        const auto [first, last] = std::minmax(Anchor_, index);
        for (int i = 0; i < Count(); ++i)
            Selected_[i] = i >= first && i <= last;
    } else if (MultiSelect_) {
        const bool keepsOthers = !ExtendedSelect || shift.testFlag(ssCtrl);
        if (!keepsOthers)
            Selected_.assign(Count(), false);
        if (toggle || !keepsOthers)
            Selected_[index] = !Selected_[index];
        Anchor_ = index;
    }
    ItemIndex_ = index;
    ShowItem(index);
}

void TCustomListBox::WMGetDlgCode(TMessage& message) {
    message.Result = DLGC_WANTARROWS | DLGC_WANTCHARS;
}

void TCustomListBox::WMSetFocus(TMessage& message) {
    Invalidate();
    TBorderedControl::WMSetFocus(message);
}

void TCustomListBox::WMKillFocus(TMessage& message) {
    Invalidate();
    TBorderedControl::WMKillFocus(message);
}

// Keys

void TCustomListBox::WMKeyDown(TMessage& message) {
    const DestroyGuard guard(this);
    TBorderedControl::WMKeyDown(message);
    if (!guard.Fired() && message.Msg == WM_KEYDOWN)
        ChooseByKey(message.Key, message.Shift);
}

void TCustomListBox::ChooseByKey(int key, TShiftState shift) {
    const bool toggle = key == VK_SPACE && MultiSelect_;
    const int target = toggle ? ItemIndex_ : KeyTarget(key);
    if (target == NoTarget || Count() == 0)
        return;
    const int oldIndex = ItemIndex_;
    const std::vector<bool> oldSelected = Selected_;
    Choose(std::clamp(target, 0, Count() - 1), shift, toggle);
    if (ItemIndex_ != oldIndex || Selected_ != oldSelected)
        Click();
}

// Where a key leads, perhaps outside of the list.
int TCustomListBox::KeyTarget(int key) const {
    const int page = std::max(Count() - LastTopIndex() - 1, 1);
    const int aside = Columns_ > 0 ? RowsInColumn() : 1;
    switch (key) {
    case VK_UP:
        return ItemIndex_ - 1;
    case VK_DOWN:
        return ItemIndex_ + 1;
    case VK_LEFT:
        return ItemIndex_ - aside;
    case VK_RIGHT:
        return ItemIndex_ + aside;
    case VK_PRIOR:
        return ItemIndex_ - page;
    case VK_NEXT:
        return ItemIndex_ + page;
    case VK_HOME:
        return 0;
    case VK_END:
        return Count() - 1;
    default:
        return NoTarget;
    }
}

void TCustomListBox::WMChar(TMessage& message) {
    const DestroyGuard guard(this);
    TBorderedControl::WMChar(message);
    if (!guard.Fired())
        ChooseByTyping(message.Char);
}

void TCustomListBox::ChooseByTyping(QChar character) {
    if (character < ' ' || (character == ' ' && MultiSelect_))
        return;
    const quint32 now = GetTickCount();
    if (!AutoComplete || now - std::exchange(TypedAt_, now) > TypingPause)
        Typed_.clear();
    Typed_ += character;
    int found = -1;
    if (Typed_.size() > 1)
        found = FindItem(Typed_, std::max(ItemIndex_, 0));
    if (found < 0) { // the next one that begins with this character
        Typed_ = character;
        found = FindItem(Typed_, ItemIndex_ + 1);
    }
    if (found < 0 || found == ItemIndex_)
        return;
    Choose(found, {}, false);
    Click();
}

// Mouse. An item under the mouse isn't scrolled into view: else the mouse would be over its neighbour.

void TCustomListBox::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    if (button != mbLeft)
        return TBorderedControl::MouseDown(button, shift, x, y);
    const TPoint meant = shift.testFlag(ssDouble) ? PressPoint_ : TPoint{x, y}; // both presses mean one item
    Pressed_ = ItemAtPos(meant, /*existing*/ true); // before an OnExit can change the list
    PressPoint_ = {x, y};
    PressMarksLater_.reset();
    Selecting_ = false;
    const DestroyGuard guard(this);
    if (TakesFocusWhenPushed() && !Focused() && CanFocus())
        TakeFocusToAct(TFocusReason::Mouse);
    if (!guard.Fired() && Pressed_ >= 0 && ControlState().testFlag(csLButtonDown))
        PressItem(shift);
    if (!guard.Fired())
        TCustomControl::MouseDown(button, shift, x, y); // the focus has been asked for
}

// A press on a selected item may begin a drag of all that are selected, so the release selects instead.
void TCustomListBox::PressItem(TShiftState shift) {
    const TcxHeldValue<bool> keepsView(this, KeepsView_, true);
    const bool extends = ExtendedSelect && shift.testFlag(ssShift);
    if (MultiSelect_ && Selected_[Pressed_] && !extends) {
        PressMarksLater_ = shift;
        ItemIndex_ = Pressed_;
        ShowItem(Pressed_);
    } else {
        Choose(Pressed_, shift, /*toggle*/ true);
    }
}

void TCustomListBox::FinishPress() {
    const TcxHeldValue<bool> keepsView(this, KeepsView_, true);
    const auto shift = std::exchange(PressMarksLater_, {});
    if (shift && Pressed_ >= 0)
        Choose(Pressed_, *shift, /*toggle*/ true);
}

void TCustomListBox::MouseMove(TShiftState shift, int x, int y) {
    const bool canSelect = !MultiSelect_ || ExtendedSelect;
    const DestroyGuard guard(this);
    if (Pressed_ >= 0 && canSelect && ControlState().testFlag(csLButtonDown) && !Dragging())
        SelectTo({x, y});
    if (!guard.Fired())
        TBorderedControl::MouseMove(shift, x, y);
}

void TCustomListBox::SelectTo(TPoint mouse) {
    Selecting_ = Selecting_ || !IsTremble(PressPoint_, mouse);
    if (!Selecting_)
        return;
    FinishPress();
    const int index = NearestItem(mouse);
    const DestroyGuard guard(this);
    if (index != ItemIndex_) {
        const TcxHeldValue<bool> keepsView(this, KeepsView_, ClientRect().Contains(mouse));
        Choose(index, ssShift, /*toggle*/ false);
    }
    if (!guard.Fired())
        KeepSelecting(*this, mouse);
}

void TCustomListBox::FollowMouse(TPoint point) {
    const int item = MouseCapture() ? -1 : ItemAtPos(point, /*existing*/ true);
    if (item < 0 || item == ItemIndex_)
        return;
    const TcxHeldValue<bool> keepsView(this, KeepsView_, true);
    SetItemIndex(item);
}

void TCustomListBox::WMLButtonUp(TMessage& message) {
    if (ControlState().testFlag(csLButtonDown)) {
        FinishPress(); // before OnClick
        if (Pressed_ >= 0 && !Selecting_ && IsTremble(PressPoint_, message.Point))
            message.Point = PressPoint_; // so that it is a click, even just outside of the list
    }
    TBorderedControl::WMLButtonUp(message);
}

void TCustomListBox::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    if (button != mbLeft)
        return TBorderedControl::MouseUp(button, shift, x, y);
    const DestroyGuard guard(this);
    if (std::exchange(Pressed_, -1) >= 0 && !ClientRect().Contains({x, y}))
        Click(); // a release inside of the list has clicked already
    if (!guard.Fired())
        TBorderedControl::MouseUp(button, shift, x, y);
}

// Outside of the list it is one out of sight, so that dragging scrolls. -1 when there is none.
int TCustomListBox::NearestItem(TPoint point) const {
    const TRect client = ClientRect();
    const TPoint inside{std::clamp(point.X, 0, std::max(client.Right - 1, 0)),
                        std::clamp(point.Y, 0, std::max(client.Bottom - 1, 0))};
    const bool aside = Columns_ > 0;
    const int step = aside ? RowsInColumn() : 1;
    const int place = aside ? point.X : point.Y;
    const int beyond = place < 0 ? -step : place >= (aside ? client.Right : client.Bottom) ? step : 0;
    const int item = std::max(ItemAtPos(inside, /*existing*/ false), 0);
    return std::min(item + beyond < 0 ? item : item + beyond, Count() - 1);
}
