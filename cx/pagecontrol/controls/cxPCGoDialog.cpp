#include "cxPCGoDialog.h"

#include "Input.h"
#include "Metrics.h"

// The list

int TcxPCGoDialogListBox::WidestItem() {
    int width = 0;
    for (int i = 0; i < Count(); ++i)
        width = std::max(width, ListCanvas().MeasureTextWidth(Items()->Get(i)));
    return width;
}

void TcxPCGoDialogListBox::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TcxCustomInnerListBox::KeyDown(key, shift);
    if (guard.Fired() || (key != VK_RETURN && key != VK_ESCAPE))
        return;
    const int chosen = key == VK_RETURN ? ItemIndex() : -1;
    key = 0;
    OnChoose(chosen);
}

void TcxPCGoDialogListBox::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomInnerListBox::MouseMove(shift, x, y);
    const int item = guard.Fired() || MouseCapture() ? -1 : ItemAtPos({x, y}, /*existing*/ true);
    if (item >= 0)
        SetItemIndex(item);
}

void TcxPCGoDialogListBox::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomInnerListBox::MouseUp(button, shift, x, y);
    const int item = guard.Fired() || button != mbLeft ? -1 : ItemAtPos({x, y}, /*existing*/ true);
    if (item < 0)
        return;
    SetMouseCapture(false);
    OnChoose(item);
}

// The window

void TcxPCGoDialog::Create(TControl* ownerControl) {
    TcxCustomPopupWindow::Create(ownerControl);
    SetFrameStyle(3);
    OwnerParent = ownerControl;
    List_ = New<TcxPCGoDialogListBox>(this);
    List_->SetParent(this);
    List_->OnChoose = [this](int item) {
        Chosen_ = item;
        ClosePopupWindow();
    };
    if (auto* control = qobject_cast<TcxControl*>(ownerControl))
        List_->LookAndFeel()->AttachMaster(control->LookAndFeel());
}

int TcxPCGoDialog::Choose(const QStringList& captions, int current) {
    SetFont(&OwnerControl()->CurrentFont());
    List_->Clear();
    for (const QString& caption : captions)
        List_->Items()->Add(caption);
    List_->SetItemIndex(current);
    FitList();
    Chosen_ = -1;
    const DestroyGuard guard(this);
    ShowPopupWindow(List_);
    return guard.Fired() ? -1 : Chosen_;
}

void TcxPCGoDialog::FitList() {
    constexpr int width = 125;
    constexpr int maxRows = 7;
    constexpr int textMargin = 4;
    const int needed = List_->WidestItem() + textMargin;
    const int barSize = Metrics().ScrollBarSize;
    const int room = List_->Count() > maxRows ? width - barSize : width;
    const int height = std::min(List_->Count(), maxRows) * List_->ItemHeight();
    List_->SetScrollWidth(needed);
    List_->SetBounds(0, 0, width, needed > room ? height + barSize : height);
}
