#include "Application.h"
#include "Startup.h"
#include "TestProgram.h"

int main(int argc, char** argv) {
    std::optional<TControlLibrary> controls;
    return RunTests(
        argc, argv,
        [&] {
            InitVcl();
            controls.emplace();
            InitApp();
        },
        [&] {
            DoneVcl();
            controls.reset();
        });
}
