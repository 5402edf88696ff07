#include "Application.h"
#include "Startup.h"

int main() {
    InitVcl();
    InitApp();
    Application().Run();
    DoneVcl();
}
