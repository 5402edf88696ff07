#include "Startup.h"

#include "Application.h"
#include "Htmlview.h"
#include "LbClass.h"
#include "Pictures.h"
#include "PngImage1.h"
#include "Program.h"
#include "Resources.h"
#include "StVInfo.h"
#include "StandardControls.h"
#include "cxDBEditors.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGridDBTableView.h"
#include "cxGridViews.h"
#include "cxGrids.h"
#include "cxPageControls.h"
#include "d_basestats.h"
#include "d_customgame.h"
#include "d_newgame.h"
#include "d_options.h"
#include "f_debug.h"
#include "f_help.h"
#include "f_info.h"
#include "f_main.h"

#include <QFileInfo>
#include <QVersionNumber>

namespace {

TVersionBlock ProgramVersion() {
    const QString text = QStringLiteral(PROGRAM_VERSION);
    quint64 number = 0;
    for (const int segment : QVersionNumber::fromString(text).segments())
        number = number << 16 | quint16(segment);

    TVersionBlock block;
    block.FileVersion = number;
    block.ProductVersion = number;
    block.FileFlagsMask = 0x3F;
    block.FileType = 1; // a program
    block.FileDate = QFileInfo(ProgramFileName()).lastModified();
    block.Translations = {{0x04B0'0409, QLocale(QLocale::English, QLocale::UnitedStates)}};
    block.Texts = {{"FileDescription", "Vadov Iver'id"},
                   {"FileVersion", text},
                   {"InternalName", "tovrin"},
                   {"ProductName", "Vantrel Vadov Iver'id"},
                   {"ProductVersion", text}};
    return block;
}

} // namespace

TControlLibrary::TControlLibrary() {
    SetVisualStyles(&Styles_);
    Core_ = std::make_unique<TcxCore>();
    InitEditors();
    InitExtendedEditors();
    InitPageControls();
    InitGrids();
    InitGridViews();
    InitDBEditors();
    InitDBGridViews();
}

TControlLibrary::~TControlLibrary() {
    DoneDBEditors();
    DoneGrids();
    DonePageControls();
    DoneExtendedEditors();
    DoneEditors();
    Core_.reset();
    SetVisualStyles(nullptr);
}

void InitApp() {
    InitResources();
    SetVersionBlock(ProgramVersion());
    RegisterStandardPictures();
    RegisterPngPictures();
    RegisterStandardControls();
    RegisterClasses<THTMLViewer, TStVersionInfo, TLbMD5>();
    Application().HelpService = ShowHelp;
}

void CreateForms() {
    Application().CreateForm(frmMain);
    Application().CreateForm(frmInfo);
    frmInfo->OnHide = {frmMain, "InfoHidden"};
    Application().CreateForm(dlgNewGame);
    Application().CreateForm(dlgOptions);
    Application().CreateForm(dlgCreateBaseStats);
    Application().CreateForm(frmDebug);
    Application().CreateForm(dlgCustomGame);
}
