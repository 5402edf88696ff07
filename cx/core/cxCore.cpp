#include "cxCore.h"

#include "cxCursors.h"
#include "cxGraphics.h"
#include "cxLookAndFeels.h"
#include "cxMouseTracking.h"
#include "cxPainterResources.h"
#include "cxPopups.h"
#include "cxScrollBar.h"

static TcxCore* Core = nullptr;

TcxCore::TcxCore() {
    Core = this; // the parts made below use those made before
    Themes = std::make_unique<TdxThemeManager>();
    Colors = std::make_unique<TcxSystemPaletteChangedListener>();
    PainterResources = std::make_unique<TcxPainterResources>();
    RootLookAndFeel = NewOwned<TcxLookAndFeel>();
    RootLookAndFeel->IsRoot_ = true;
    SharedScreenCanvas = std::make_unique<TcxScreenCanvas>();
    MouseTracking = std::make_unique<TcxMouseTracking>();
    Popups = std::make_unique<TcxPopups>();
    RegisterControlCursors();
    RegisterClasses<TcxLookAndFeelController, TcxScrollBar>();
}

TcxCore::~TcxCore() {
    Popups.reset();
    MouseTracking.reset();
    SharedScreenCanvas.reset();
    RootLookAndFeel.reset();
    PainterResources.reset();
    Colors.reset();
    Themes.reset();
    Core = nullptr;
}

TcxCore& TcxCore::Current() {
    Q_ASSERT(Core);
    return *Core;
}

bool TcxCore::Exists() {
    return Core;
}
