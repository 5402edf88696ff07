#include "f_help.h"

#include "Application.h"
#include "Desktop.h"
#include "Input.h"
#include "StringLists.h"

#include <QFileInfo>

void TfrmHelp::FormClose(QObject*, TCloseAction& action) {
    action = caFree;
}

void TfrmHelp::FormKeyDown(QObject*, int& key, TShiftState) {
    if (key == VK_ESCAPE)
        Close();
}

void ShowHelp(const QString& fileName, int context) {
    if (!QFileInfo(fileName).isFile()) {
        Application().MessageBox(QStringLiteral("Cannot find the help file %1.").arg(fileName),
                                 Application().Title(), MB_OK | MB_ICONINFORMATION);
        return;
    }
    TStringList lines;
    lines.LoadFromFile(fileName);

    // Opens a new window each time, as a dialog disables the one that was open before it.
    static QPointer<TfrmHelp> shown;
    if (shown)
        shown->Release();
    shown = New<TfrmHelp>(&Application());
    shown->pnlHTML->LoadFromLines(lines.ToStringList(), QStringLiteral("#%1").arg(context));
    shown->SetVisible(true);
}
