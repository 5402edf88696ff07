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

    // A new window each time: one that was open when a dialog was shown does not take part until that ends.
    static QPointer<TfrmHelp> shown;
    if (shown)
        shown->Release();
    shown = New<TfrmHelp>(&Application());
    shown->pnlHTML->LoadFromLines(lines.ToStringList(), QStringLiteral("#%1").arg(context));
    shown->SetVisible(true);
}
