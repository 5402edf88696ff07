#include "f_info.h"

#include "Application.h"
#include "Metrics.h"
#include "WindowTree.h"

TfrmInfo* frmInfo = nullptr;

// At first beside the table, where it hides nothing. Later it comes back to where the player has put it. A
// click on a table that fills the screen leaves it in sight.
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
