#pragma once

#include "cxChoiceListBox.h"
#include "cxDropDownWindow.h"

using TcxPCGoDialogListBox = TcxChoiceListBox;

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
