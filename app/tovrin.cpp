#include "Application.h"
#include "Clock.h"
#include "HostDesktop.h"
#include "Regional.h"
#include "Startup.h"
#include "d_splash.h"

// The splash is seen this long at least, from the start of the program.
static constexpr quint32 SplashTime = 3500;

static void WaitSince(quint32 start, quint32 milliseconds) {
    const quint32 passed = GetTickCount() - start;
    if (passed < milliseconds)
        Clock().Sleep(int(milliseconds - passed));
}

int main(int argc, char** argv) {
    THostDesktop desktop(argc, argv);
    SetDesktop(&desktop);
    SetRegional(TRegionalSettings(QLocale::system()));
    InitVcl();
    const TControlLibrary controls;
    InitApp();

    const quint32 start = GetTickCount();
    auto splash = NewOwned<TdlgSplash>(&Application());
    splash->Show();
    splash->Repaint();

    Application().SetTitle("Vantrel Vadov Iver'id");
    CreateForms();
    WaitSince(start, SplashTime);
    splash.reset();

    Application().Run();
    DoneVcl();
}
