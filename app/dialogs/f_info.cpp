#include "f_info.h"

#include "Application.h"
#include "Metrics.h"
#include "WindowTree.h"

TfrmInfo* frmInfo = nullptr;

// The first time, the window opens beside the main window; later, where the player has moved it. The main
// window owns it, so a click on the table doesn't cover it.
void TfrmInfo::FormShow(QObject*) {
    TForm* main = Application().MainForm();
    if (!main)
        return;
    SetOwner(Handle(), main->Handle());
    if (std::exchange(Placed_, true))
        return;
    const int rightmost = MonitorFromPoint({main->Left(), main->Top()}).WorkArea.Right - Width();
    SetBounds(std::min(main->Left() + main->Width(), rightmost), main->Top(), Width(), Height());
}
