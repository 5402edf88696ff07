#include "f_info.h"

#include "Application.h"
#include "Screen.h"

TfrmInfo* frmInfo = nullptr;

// At first beside the table, where it hides nothing. Later it comes back to where the player has put it.
void TfrmInfo::FormShow(QObject*) {
    const TForm* main = Application().MainForm();
    if (!main || std::exchange(Placed_, true))
        return;
    const int rightmost = Screen().WorkAreaRect().Right - Width();
    SetBounds(std::min(main->Left() + main->Width(), rightmost), main->Top(), Width(), Height());
}
