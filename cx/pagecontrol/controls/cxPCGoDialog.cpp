#include "cxPCGoDialog.h"

#include "Metrics.h"

void TcxPCGoDialog::Create(TControl* ownerControl) {
    TcxCustomPopupWindow::Create(ownerControl);
    SetFrameStyle(TcxPopupFrame::RaisedTwice);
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
    List_->SetScrollWidth(0); // scrolls back to where the captions begin
    List_->SetScrollWidth(needed);
    List_->SetBounds(0, 0, width, needed > room ? height + barSize : height);
}
