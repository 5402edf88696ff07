#include "Application.h"
#include "CxDemoForm.h"
#include "DemoForm.h"
#include "HostDesktop.h"
#include "Pictures.h"
#include "cxDBEditors.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGridViews.h"
#include "cxGrids.h"
#include "cxPageControls.h"
#include "cxPlainStyles.h"

// Without arguments the standard controls, with "cx" the custom-drawn ones. "cx <folder>" saves pictures of
// all their looks there.
int main(int argc, char** argv) {
    THostDesktop desktop(argc, argv);
    SetDesktop(&desktop);
    InitVcl();
    RegisterStandardPictures();
    InitDemo();
    TcxPlainStyles styles;
    SetVisualStyles(&styles);
    {
        TcxCore core;
        InitEditors();
        InitExtendedEditors();
        InitDBEditors();
        InitPageControls();
        InitGrids();
        InitGridViews();
        const QStringList arguments = QCoreApplication::arguments();
        if (arguments.size() > 2) {
            TCxDemoForm::SaveLooks(arguments[2]);
        } else {
            TDemoForm* form = nullptr;
            TCxDemoForm* cxForm = nullptr;
            if (arguments.size() > 1)
                Application().CreateForm(cxForm);
            else
                Application().CreateForm(form);
            Application().Run();
        }
        DoneGrids();
        DoneDBEditors();
        DoneExtendedEditors();
        DoneEditors();
        DoneVcl();
        DonePageControls();
    }
}
