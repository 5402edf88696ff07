#include "ScriptDesktop.h"
#include "Surface.h"

#include <QApplication>
#include <benchmark/benchmark.h>

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    SetDesktop(&desktop);
    SetScreenDensity(std::clamp(qEnvironmentVariableIntValue("TEST_DENSITY"), 1, MaxDensity));
    SetClock(&desktop.Clock);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    SetClock(nullptr);
    SetDesktop(nullptr);
}
