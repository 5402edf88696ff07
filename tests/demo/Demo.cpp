#include "Application.h"
#include "DemoForm.h"
#include "HostDesktop.h"

int main(int argc, char** argv) {
    THostDesktop desktop(argc, argv);
    SetDesktop(&desktop);
    InitVcl();
    InitDemo();
    TDemoForm* form = nullptr;
    Application().CreateForm(form);
    Application().Run();
    DoneVcl();
}
