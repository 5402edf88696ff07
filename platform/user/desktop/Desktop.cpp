#include "Desktop.h"

#include "Colors.h"
#include "Exceptions.h"
#include "Regional.h"
#include "VisualStyles.h"
#include "WindowNode.h"
#include "WindowPainting.h"

static TDesktop* DesktopInPlace = nullptr;

TDesktop& Desktop() {
    if (!DesktopInPlace)
        throw EInvalidOperation(QStringLiteral("There is no desktop"));
    return *DesktopInPlace;
}

// Tells all windows of changes to what lower layers keep: system colours, visual styles, regional settings.
static void ListenToSettings() {
    SetSysColorListener([] {
        for (TWindow* window : TopLevelWindows())
            InvalidateAll(*window); // with all borders and scroll bars
        SendToAllWindows({.Msg = WM_SYSCOLORCHANGE});
    });
    SetVisualStylesListener([] { SendToAllWindows({.Msg = WM_THEMECHANGED}); });
    AddRegionalListener([] { SendToAllWindows({.Msg = WM_SETTINGCHANGE, .Text = QStringLiteral("intl")}); });
}

void SetDesktop(TDesktop* desktop) {
    static bool listening = false;
    if (!std::exchange(listening, true))
        ListenToSettings();
    DesktopInPlace = desktop;
}
