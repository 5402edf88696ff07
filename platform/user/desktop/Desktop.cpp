#include "Desktop.h"

#include "Colors.h"
#include "Exceptions.h"
#include "Regional.h"
#include "WindowTree.h"

static TDesktop* DesktopInPlace = nullptr;

TDesktop& Desktop() {
    if (!DesktopInPlace)
        throw EInvalidOperation(QStringLiteral("There is no desktop"));
    return *DesktopInPlace;
}

// From the first desktop on, the windows hear of what the layers below keep.
static void ListenToSettings() {
    SetSysColorListener([] {
        TMessage message;
        message.Msg = WM_SYSCOLORCHANGE;
        SendToAllWindows(message);
    });
    AddRegionalListener([] {
        TMessage message;
        message.Msg = WM_SETTINGCHANGE;
        message.Text = QStringLiteral("intl");
        SendToAllWindows(message);
    });
}

void SetDesktop(TDesktop* desktop) {
    static bool listening = false;
    if (!std::exchange(listening, true))
        ListenToSettings();
    DesktopInPlace = desktop;
}
