#include "cxEditListBox.h"

void TcxCustomEditListBox::Create(TComponent* owner) {
    TcxCustomInnerListBox::Create(owner);
    SetStyle(lbVirtual);
}

void TcxCustomEditListBox::SetItemIndex(int index) {
    const int old = ItemIndex();
    const DestroyGuard guard(this);
    TcxCustomInnerListBox::SetItemIndex(index);
    if (!guard.Fired() && ItemIndex() != old)
        OnSelectionChanged();
}

void TcxCustomEditListBox::Click() {
    const DestroyGuard guard(this);
    TcxCustomInnerListBox::Click();
    if (!guard.Fired())
        OnSelectionChanged();
}

void TcxCustomEditListBox::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomInnerListBox::MouseMove(shift, x, y);
    if (guard.Fired() || !HotTrack || MouseCapture())
        return;
    const int item = ItemAtPos({x, y}, /*existing*/ true);
    if (item >= 0)
        SetItemIndex(item);
}
