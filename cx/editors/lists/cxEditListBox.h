#pragma once

#include "cxInnerListBox.h"

// The list that an editor drops down. It keeps no texts: it asks for them when it draws them. Kinds whose
// items are more than texts draw them, and say how high they are.
class TcxCustomEditListBox : public TcxCustomInnerListBox {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;
    void SetItemIndex(int index) override;
    bool Focused() const override { return true; } // it looks so, while the edit keeps the focus

    bool HotTrack = true;                                          // the item under the mouse is highlighted
    int ItemsHeight(int count);                                    // of the first ones
    void RefreshItemHeights() { SetItemHeight(ItemHeightAt(-1)); } // when the kind's settings have changed

    TEvent<> OnSelectionChanged; // by the user or by code

protected:
    virtual int ItemHeightAt(int index); // -1: the usual height
    void PaintRowText(const QString& text, const TRect& rect);

    void DrawItem(int index, const TRect& rect, TOwnerDrawState state) override;
    void MeasureItem(int index, int& height) override;
    void Click() override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void CMFontChanged(TMessage& message) override;

private:
    TPoint IdlePointer_; // where the mouse was when code selected an item: it highlights none until it moves
};
