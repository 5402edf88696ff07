#include "Application.h"
#include "Startup.h"
#include "TestProgram.h"

int main(int argc, char** argv) {
    return RunTests(
        argc, argv,
        [] {
            InitVcl();
            InitApp();
        },
        DoneVcl);
}
