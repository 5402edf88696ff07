#include "d_splash.h"

#include "Desktop.h"
#include "Program.h"
#include "WebPage.h"

int TdlgSplash::ShowAsAboutBox() {
    static constexpr int ButtonRowHeight = 32;
    SetHeight(Height() + ButtonRowHeight);
    cmdClose->SetVisible(true);
    return ShowModal();
}

void TdlgSplash::FormCreate(QObject*) {
    verinfo->SetFileName(ProgramFileName());
    lbVersion->SetText("Version: " + verinfo->GetFileVersionText());
}

void TdlgSplash::Image1Click(QObject*) {
    Desktop().OpenLink(WebPage());
}

void TdlgSplash::cmdCloseClick(QObject*) {
    ModalResult = mrOk;
}
