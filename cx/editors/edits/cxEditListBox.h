#pragma once

#include "cxInnerListBox.h"

// The list that an editor drops down. It keeps no texts: it asks for them when it draws them.
class TcxCustomEditListBox : public TcxCustomInnerListBox {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;
    void SetItemIndex(int index) override;

    bool HotTrack = true; // the item under the mouse is highlighted
    int ItemsHeight(int count) const { return count * ItemHeight(); }

    TEvent<> OnSelectionChanged; // by whomever

protected:
    void Click() override;
    void MouseMove(TShiftState shift, int x, int y) override;
};
