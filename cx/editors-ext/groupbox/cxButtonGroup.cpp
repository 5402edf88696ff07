#include "cxButtonGroup.h"

#include "Input.h"

void TcxCustomButtonGroup::Create(TComponent* owner) {
    TcxCustomGroupBox::Create(owner);
    SetTabStop(true);
}

// Buttons

int TcxCustomButtonGroup::IndexOfButton(const TComponent* button) const {
    const auto found = std::ranges::find_if(Buttons_, [=](const TComponent* own) { return own == button; });
    return found == Buttons_.end() ? -1 : int(found - Buttons_.begin());
}

void TcxCustomButtonGroup::Notification(TComponent* component, TOperation operation) {
    TcxCustomGroupBox::Notification(component, operation);
    const int index = operation == TOperation::Remove ? IndexOfButton(component) : -1;
    if (index >= 0)
        ForgetButton(index);
}

void TcxCustomButtonGroup::ForgetButton(int index) {
    Buttons_.erase(Buttons_.begin() + index);
    ItemsOfButtons_.erase(ItemsOfButtons_.begin() + index);
}

// Passes the events of a button on to the group.
void TcxCustomButtonGroup::InitButton(TWinControl& button) {
    const TWinControl* place = &button;
    button.SetParentShowHint(false);
    button.OnKeyDown = [this](QObject*, int& key, TShiftState shift) { KeyDown(key, shift); };
    button.OnKeyPress = [this](QObject*, QChar& key) { KeyPress(key); };
    button.OnKeyUp = [this](QObject*, int& key, TShiftState shift) { KeyUp(key, shift); };
    button.OnMouseDown = [=, this](QObject*, TMouseButton pressed, TShiftState shift, int x, int y) {
        const TcxHeldValue<bool> through(this, ClickedThroughInner, true);
        MouseDown(pressed, shift, x + place->Left(), y + place->Top());
    };
    button.OnMouseMove = [=, this](QObject*, TShiftState shift, int x, int y) {
        MouseMove(shift, x + place->Left(), y + place->Top());
    };
    button.OnMouseUp = [=, this](QObject*, TMouseButton released, TShiftState shift, int x, int y) {
        MouseUp(released, shift, x + place->Left(), y + place->Top());
    };
    button.OnDragOver = [=, this](QObject*, QObject* source, int x, int y, TDragState state, bool& accept) {
        DragOver(source, x + place->Left(), y + place->Top(), state, accept);
    };
    button.OnDragDrop = [=, this](QObject*, QObject* source, int x, int y) {
        DragDrop(source, x + place->Left(), y + place->Top());
    };
    button.SetDragMode(DragMode());
    button.SetCursor(Cursor());
    button.SetParent(this);
}

// Frees the buttons of deleted items first, so that the other items keep theirs.
void TcxCustomButtonGroup::MatchButtons() {
    const DestroyGuard guard(this);
    const auto items = [this] {
        std::vector<const TcxButtonGroupItem*> list;
        for (int i = 0; i < GroupProperties().Items()->Count(); ++i)
            list.push_back(GroupProperties().Items()->ItemAt(i));
        return list;
    };
    while (Buttons_.size() > items().size()) {
        const auto now = items();
        const auto gone = std::ranges::find_if(ItemsOfButtons_, [&](const TcxButtonGroupItem* item) {
            return std::ranges::find(now, item) == now.end();
        });
        const int index =
            int(gone == ItemsOfButtons_.end() ? Buttons_.size() - 1 : gone - ItemsOfButtons_.begin());
        TWinControl* button = Buttons_[index];
        ForgetButton(index); // first: it may lose the focus, and a handler change the items again
        Free(button);
        if (guard.Fired())
            return;
    }
    while (Buttons_.size() < items().size()) {
        TWinControl* button = CreateButton();
        Buttons_.push_back(button);
        ItemsOfButtons_.push_back(nullptr);
        InitButton(*button);
        if (guard.Fired())
            return;
    }
    ItemsOfButtons_ = items();
}

void TcxCustomButtonGroup::UpdateButtons() {
    const DestroyGuard guard(this);
    MatchButtons();
    for (size_t i = 0; !guard.Fired() && i < Buttons_.size(); ++i)
        Buttons_[i]->SetEnabled(Enabled() && GroupProperties().Items()->ItemAt(int(i))->Enabled());
    if (!guard.Fired())
        UpdateTabStop();
}

void TcxCustomButtonGroup::PlaceButtons() {
    const DestroyGuard guard(this);
    const auto& places = EditViewInfo().Buttons;
    for (size_t i = 0; !guard.Fired() && i < std::min(Buttons_.size(), places.size()); ++i)
        Buttons_[i]->SetBoundsRect(places[i].Bounds);
}

// Changes that concern the buttons

void TcxCustomButtonGroup::HandlePropertiesChange() {
    const DestroyGuard guard(this);
    if (!IsLoading() && !IsCreating())
        UpdateButtons();
    if (!guard.Fired())
        TcxCustomGroupBox::HandlePropertiesChange();
}

bool TcxCustomButtonGroup::RecalcAndRepaint(TPoint mouse, TcxContainerButton button, TShiftState shift,
                                            bool isMouseEvent) {
    const DestroyGuard guard(this);
    const auto& info = static_cast<TcxButtonGroupViewInfo&>(EditViewInfo());
    const TcxPainter oldPainter = info.ItemPainter;
    const bool changed = TcxCustomGroupBox::RecalcAndRepaint(mouse, button, shift, isMouseEvent);
    if (guard.Fired())
        return changed;
    if (info.ItemPainter != oldPainter)
        for (TWinControl* each : Buttons_)
            each->Invalidate();
    PlaceButtons();
    return changed;
}

void TcxCustomButtonGroup::AfterEnabledChange() {
    WhileAlive(
        this, [&] { TcxCustomGroupBox::AfterEnabledChange(); }, [&] { UpdateButtons(); });
}

void TcxCustomButtonGroup::AfterCursorChange() {
    TcxCustomGroupBox::AfterCursorChange();
    for (TWinControl* button : Buttons_)
        button->SetCursor(Cursor());
}

void TcxCustomButtonGroup::ParentBackgroundToggled() {
    for (TWinControl* button : Buttons_)
        button->SetParentBackground(ParentBackground());
}

void TcxCustomButtonGroup::SetDragMode(TDragMode mode) {
    TcxCustomGroupBox::SetDragMode(mode);
    for (TWinControl* button : Buttons_)
        button->SetDragMode(mode);
}

bool TcxCustomButtonGroup::OwnsInnerControl(const TControl* control) const {
    return TcxCustomGroupBox::OwnsInnerControl(control) || IndexOfButton(control) >= 0;
}

// Focus

int TcxCustomButtonGroup::FocusedButtonIndex() const {
    const auto found =
        std::ranges::find_if(Buttons_, [](const TWinControl* button) { return button->Focused(); });
    return found == Buttons_.end() ? -1 : int(found - Buttons_.begin());
}

bool TcxCustomButtonGroup::Focused() const {
    return TcxCustomGroupBox::Focused() || (!InDesignMode() && FocusedButtonIndex() >= 0);
}

// The buttons take the place of the group in the tab order.
void TcxCustomButtonGroup::GetTabOrderList(std::vector<TWinControl*>& list) const {
    std::erase(list, this);
    if (TabStop())
        list.insert(list.end(), Buttons_.begin(), Buttons_.end());
}

int TcxCustomButtonGroup::TabStopButton() const {
    for (const int index : {FocusedButtonIndex(), ChosenButton()})
        if (index >= 0 && index < int(Buttons_.size()) && Buttons_[index]->Enabled())
            return index;
    const auto first = std::ranges::find_if(Buttons_, &TWinControl::Enabled);
    return first == Buttons_.end() ? -1 : int(first - Buttons_.begin());
}

void TcxCustomButtonGroup::UpdateTabStop() {
    const int stop = TabStopButton();
    for (size_t i = 0; i < Buttons_.size(); ++i)
        Buttons_[i]->SetTabStop(int(i) == stop);
}

void TcxCustomButtonGroup::ButtonFocusSwitched(HWND other) {
    UpdateTabStop();
    InnerFocusSwitched(other);
}

void TcxCustomButtonGroup::WMSetFocus(TMessage& message) {
    const DestroyGuard guard(this);
    TcxCustomGroupBox::WMSetFocus(message);
    const int index = guard.Fired() || !TWinControl::Focused() ? -1 : TabStopButton();
    if (index >= 0 && Buttons_[index]->CanFocus())
        Buttons_[index]->SetFocus();
}

// Keys

void TcxCustomButtonGroup::HandleKeyDown(int& key, TShiftState shift) {
    if (FocusedButtonIndex() < 0)
        return;
    if (MoveFocusByKey(key))
        key = 0;
    else
        TcxCustomGroupBox::HandleKeyDown(key, shift);
}

// Moves the focus to the next button that can take it, in the same row or column.
bool TcxCustomButtonGroup::MoveFocusByKey(int key) {
    const bool inRow = key == VK_LEFT || key == VK_RIGHT;
    if (!inRow && key != VK_UP && key != VK_DOWN)
        return false;
    const TcxButtonGrid grid = GroupProperties().Grid();
    const int focused = FocusedButtonIndex();
    const bool goesBack = key == VK_UP || key == (TextDirection().IsMirrored ? VK_RIGHT : VK_LEFT);
    const int step = (inRow ? grid.Rows() : 1) * (goesBack ? -1 : 1);
    for (int i = focused + step; i >= 0 && i < int(Buttons_.size()); i += step) {
        if (!inRow && grid.ColumnOf(i) != grid.ColumnOf(focused))
            return false;
        if (!Buttons_[i]->CanFocus())
            continue;
        const QPointer<TWinControl> next = Buttons_[i];
        next->TakeFocus(TFocusReason::Key);
        if (next && next->Focused())
            ButtonReached(IndexOfButton(next));
        return true;
    }
    return false;
}

// In place

// Passes the press that began the editing to the button under it.
void TcxCustomButtonGroup::ActivateInplaceByMouse(TShiftState shift, TPoint point,
                                                  std::shared_ptr<TcxCustomEditData>& editData) {
    const DestroyGuard guard(this);
    ActivateInplace(editData);
    const int index = guard.Fired() ? -1 : ButtonIndexAt(point - TPoint{Left(), Top()});
    if (index < 0 || index >= int(Buttons_.size()))
        return;
    TWinControl* button = Buttons_[index];
    button->Perform({.Msg = shift.testFlag(ssLeft) ? WM_LBUTTONDOWN : WM_LBUTTONUP,
                     .Point = {button->Width() / 2, button->Height() / 2},
                     .Shift = shift});
}
