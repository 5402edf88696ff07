#pragma once

#include "cxButtons.h"
#include "cxPopupEdit.h"

// The window of a large value, with its buttons on the panel: OK and Cancel, or Close for one that can only
// be read.
class TcxBlobEditPopupWindow : public TcxPopupEditPopupWindow {
    Q_OBJECT

public:
    using TcxPopupEditPopupWindow::Create;
    void Create(TControl* ownerControl) override;

    void PrepareButtons(const TFont& font, TcxLookAndFeel* lookAndFeel, bool readOnly);
    void AllowOK(bool allow); // then it is also the default button
    void CloseWith(int modalResult);

protected:
    void AlignControls(TControl* control, TRect& rect) override;
    bool AcceptsKey(int key) const override { return key > VK_SPACE; } // letters press its buttons
    void CancelAndClose() override { CloseWith(mrCancel); }
    void ForwardTypedChar(QChar character) override;

private:
    void PlaceButtons();

    TcxButton* OKButton_ = nullptr; // the window owns both
    TcxButton* CancelButton_ = nullptr;
};
