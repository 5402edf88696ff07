#pragma once

#include "cxDropDownWindow.h"
#include "cxInnerListBox.h"

// Its items are chosen with Enter or by a click, and follow the mouse.
class TcxPCGoDialogListBox : public TcxCustomInnerListBox {
    Q_OBJECT

public:
    int WidestItem();

    TEvent<int> OnChoose; // -1: none

protected:
    void KeyDown(int& key, TShiftState shift) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
};

// Drops the captions of tabs down from a button, to choose one.
class TcxPCGoDialog : public TcxCustomPopupWindow {
    Q_OBJECT

public:
    void Create(TControl* ownerControl) override;

    // Answers when it has closed: the index of the caption, or -1.
    int Choose(const QStringList& captions, int current);

    TcxPCGoDialogListBox* List() const { return List_; }

private:
    void FitList();

    TcxPCGoDialogListBox* List_ = nullptr; // a child
    int Chosen_ = -1;
};
