#include "TestProgram.h"

#include "Fonts.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "Regional.h"
#include "ScriptDesktop.h"
#include "Surface.h"

#include <QGuiApplication>
#include <gtest/gtest.h>

namespace {

class TFreshSettings : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        ResetQuit();
        ResetInput();
        UseTestFont(true);
        SetRegional(TRegionalSettings());
        TSystemMetrics metrics;
        metrics.CaretBlinkTime = 0; // a caret that blinks would keep every wait from ending
        SetMetrics(metrics);
    }
    void OnTestEnd(const testing::TestInfo&) override { desktop.Reset(); }
};

} // namespace

int RunTests(int argc, char** argv, const std::function<void()>& start, const std::function<void()>& end) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(argc, argv);
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new TFreshSettings);
    SetDesktop(&desktop);
    // All that tests see also holds on a fine screen: TEST_DENSITY=2 runs them on one.
    SetScreenDensity(std::clamp(qEnvironmentVariableIntValue("TEST_DENSITY"), 1, MaxDensity));
    SetClock(&desktop.Clock);
    if (start)
        start();
    const int result = RUN_ALL_TESTS();
    if (end)
        end();
    SetClock(nullptr);
    SetDesktop(nullptr);
    return result;
}
