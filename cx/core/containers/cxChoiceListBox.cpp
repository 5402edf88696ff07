#include "cxChoiceListBox.h"

#include "Guards.h"
#include "Input.h"

int TcxChoiceListBox::WidestItem() {
    ListCanvas().ReplaceFont(CurrentFont());
    int width = 0;
    for (int i = 0; i < Count(); ++i)
        width = std::max(width, ListCanvas().MeasureTextWidth(Items()->Get(i)));
    return width;
}

void TcxChoiceListBox::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TcxCustomInnerListBox::KeyDown(key, shift);
    if (guard.Fired() || (key != VK_RETURN && key != VK_ESCAPE))
        return;
    const int chosen = key == VK_RETURN ? ItemIndex() : -1;
    key = 0;
    OnChoose(chosen);
}

void TcxChoiceListBox::MouseMove(TShiftState shift, int x, int y) {
    if (WhileAlive(this, [&] { TcxCustomInnerListBox::MouseMove(shift, x, y); }))
        FollowMouse({x, y});
}

void TcxChoiceListBox::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomInnerListBox::MouseUp(button, shift, x, y);
    if (guard.Fired() || button != mbLeft)
        return;
    const bool onItem = ItemAtPos({x, y}, /*existing*/ true) >= 0;
    if (!onItem && !ReleaseOutsideCancels)
        return;
    SetMouseCapture(false);
    OnChoose(onItem ? ItemIndex() : -1);
}
