#include "cxBlobEditWindow.h"

#include "cxBlobEdit.h"

void TcxBlobEditPopupWindow::Create(TControl* ownerControl) {
    TcxPopupEditPopupWindow::Create(ownerControl);
    RunsModalLoop = false;
    for (TcxButton** button : {&OKButton_, &CancelButton_}) {
        *button = New<TcxButton>(this);
        (*button)->SetUseSystemPaint(false);
        (*button)->SetParent(this);
        (*button)->OnClick = [this](QObject*) { CloseWith(ModalResult); };
    }
    OKButton_->ModalResult = mrOk;
    CancelButton_->Cancel = true;
    CancelButton_->ModalResult = mrCancel;
}

void TcxBlobEditPopupWindow::PrepareButtons(const TFont& font, TcxLookAndFeel* lookAndFeel, bool readOnly) {
    static constexpr TcxResourceString ok{u"&OK"}, cancel{u"&Cancel"}, close{u"&Close"};
    OKButton_->SetText(ResolveResourceString(ok));
    CancelButton_->SetText(ResolveResourceString(readOnly ? close : cancel));
    OKButton_->SetVisible(!readOnly);

    TcxScreenCanvas& canvas = SharedScreenCanvas();
    canvas.ReplaceFont(font);
    const int height = canvas.MeasureTextHeight("Wg") * 20 / 13;
    int width = 0;
    for (TcxButton* button : {OKButton_, CancelButton_}) {
        button->SetFont(&font);
        button->LookAndFeel()->AttachMaster(lookAndFeel);
        if (button->Visible())
            width = std::max(width, canvas.MeasureTextWidth(button->Text() + "00"));
    }
    for (TcxButton* button : {OKButton_, CancelButton_})
        button->SetBounds(button->Left(), button->Top(), width, height);

    const int buttons = readOnly ? 1 : 2;
    const int leastWidth = (height / 3 + width) * buttons + GetSystemScrollBarSize().Width + height / 2;
    MinSize.Width = std::max(MinSize.Width, leastWidth);
    ViewInfo().MinSysPanelHeight = height + height / 3;
    ViewInfo().SysPanelStyle = true;
    ViewInfo().CloseButton = false; // OK and Cancel close it
}

void TcxBlobEditPopupWindow::AllowOK(bool allow) {
    OKButton_->SetEnabled(allow);
    OKButton_->SetDefault(allow);
}

// In the middle of the panel, beside its grip.
void TcxBlobEditPopupWindow::PlaceButtons() {
    const TcxCustomEditPopupWindowViewInfo& info = ViewInfo();
    const TSize size = CancelButton_->BoundsRect().Size();
    const int panel = info.SysPanelHeight();
    const int room = (panel - size.Height) / 2;
    const int top =
        info.GripCorner.AtBottom ? info.SizingRegion.Bottom - panel + room : info.SizingRegion.Top + room;
    const int beside =
        info.GripCorner.AtRight && !info.GripRect.Empty() ? info.GripRect.Width() : size.Height / 6;
    const int right = info.SizingRegion.Right - size.Height / 6 - beside;
    CancelButton_->SetBounds(right - size.Width, top, size.Width, size.Height);
    OKButton_->SetBounds(right - 2 * size.Width - size.Height / 3, top, size.Width, size.Height);
}

void TcxBlobEditPopupWindow::AlignControls(TControl* control, TRect& rect) {
    WhileAlive(
        this, [&] { TcxPopupEditPopupWindow::AlignControls(control, rect); },
        [&] {
            if (IsPoppedUp()) // else the panel has no place yet
                PlaceButtons();
        });
}

void TcxBlobEditPopupWindow::CloseWith(int modalResult) {
    ModalResult = modalResult;
    ClosePopupWindow(/*checkCloseQuery*/ true);
}

void TcxBlobEditPopupWindow::ForwardTypedChar(QChar character) {
    if (static_cast<TcxCustomBlobEdit&>(Edit()).TakesTypedChar())
        TcxPopupEditPopupWindow::ForwardTypedChar(character);
}
