#pragma once

#include "Objects.h"

#include <memory>

class TcxLookAndFeel;
class TcxMouseTracking;
class TcxPainterResources;
class TcxPopups;
class TcxScreenCanvas;
class TcxSystemPaletteChangedListener;
class TdxThemeManager;

// What the library keeps for the whole program. Start-up makes one after the application object, and it goes
// when the last control has gone; each test begins with a fresh one.
class TcxCore {
public:
    TcxCore();
    ~TcxCore();
    TcxCore(const TcxCore&) = delete;
    TcxCore& operator=(const TcxCore&) = delete;

    static TcxCore& Current();
    static bool Exists(); // false before start-up and after the end

    // In the order in which they are made.
    std::unique_ptr<TdxThemeManager> Themes;
    std::unique_ptr<TcxSystemPaletteChangedListener> Colors;
    std::unique_ptr<TcxPainterResources> PainterResources;
    Owned<TcxLookAndFeel> RootLookAndFeel;
    std::unique_ptr<TcxScreenCanvas> SharedScreenCanvas;
    std::unique_ptr<TcxMouseTracking> MouseTracking;
    std::unique_ptr<TcxPopups> Popups;
};
