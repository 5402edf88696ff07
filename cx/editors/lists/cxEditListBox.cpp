#include "cxEditListBox.h"

#include "Captions.h"
#include "cxControlRoutines.h"

void TcxCustomEditListBox::Create(TComponent* owner) {
    TcxCustomInnerListBox::Create(owner);
    SetStyle(lbVirtualOwnerDraw);
    RefreshItemHeights();
}

int TcxCustomEditListBox::ItemHeightAt(int) {
    return FontFace(CurrentFont()).Metrics().Height;
}

void TcxCustomEditListBox::MeasureItem(int index, int& height) {
    height = ItemHeightAt(index);
}

int TcxCustomEditListBox::ItemsHeight(int count) {
    int height = 0;
    for (int i = 0; i < count; ++i)
        height += ItemHeightAt(i);
    return height;
}

void TcxCustomEditListBox::CMFontChanged(TMessage& message) {
    WhileAlive(
        this, [&] { RefreshItemHeights(); }, [&] { TcxCustomInnerListBox::CMFontChanged(message); });
}

void TcxCustomEditListBox::DrawItem(int index, const TRect& rect, TOwnerDrawState) {
    Canvas().FillRect(rect);
    PaintRowText(Items()->Get(index),
                 TextDirection().Placed({rect.Left + 2, rect.Top, rect.Right, rect.Bottom}, rect));
}

void TcxCustomEditListBox::PaintRowText(const QString& text, const TRect& rect) {
    const TRect room = rect.Inflated(0, LeavesItsRow(text) ? rect.Height() : 0);
    ListCanvas().PaintText(text, room, DirectionFlags(TextDirection()) | tfSingleLine | tfVCenter);
}

void TcxCustomEditListBox::SetItemIndex(int index) {
    const int old = ItemIndex();
    IdlePointer_ = GetMousePosition();
    const DestroyGuard guard(this);
    TcxCustomInnerListBox::SetItemIndex(index);
    if (!guard.Fired() && ItemIndex() != old)
        OnSelectionChanged();
}

void TcxCustomEditListBox::Click() {
    WhileAlive(
        this, [&] { TcxCustomInnerListBox::Click(); }, [&] { OnSelectionChanged(); });
}

void TcxCustomEditListBox::MouseMove(TShiftState shift, int x, int y) {
    const bool open = WhileAlive(this, [&] { TcxCustomInnerListBox::MouseMove(shift, x, y); });
    if (open && HotTrack && GetMousePosition() != IdlePointer_)
        FollowMouse({x, y});
}
