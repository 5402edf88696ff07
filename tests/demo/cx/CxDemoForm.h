#pragma once

#include "Forms.h"
#include "PageControls.h"
#include "cxCore.h"
#include "cxDropDownWindow.h"

// Holds what the library of custom-drawn controls has to show, on a page each.
class TCxDemoForm : public TForm {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;

    // All looks as pictures.
    static void SaveLooks(const QString& folder);

private:
    TWinControl* AddPage(const QString& caption);

    TPageControl* Pages_ = nullptr;
    Owned<TcxCustomPopupWindow> ListPopup_;
};
