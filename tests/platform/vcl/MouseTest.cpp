#include "TestControls.h"

#include "Application.h"
#include "Input.h"
#include "Screen.h"

#include <gtest/gtest.h>

namespace {

class TMouseTest : public testing::Test {
public:
    TLog Log;
    Owned<TTestForm> Form = NewOwned<TTestForm>(nullptr);

    TTestControl* Logged(const char* name, const TRect& bounds) {
        auto* control = Add(Form.get(), name, bounds);
        control->SetTabStop(false);
        control->Log = &Log;
        return control;
    }
};

} // namespace

using MouseInput = TMouseTest;

TEST_F(MouseInput, SecondPressIsADoubleClickWhenItComesSoonAndIsWanted) {
    const QString twoClicks = "x down, x click, x up, x down, x click, x up";
    const QString doubleClick = "x down, x click, x up, x double click, x double down, x up";
    auto* x = Logged("x", {10, 10, 100, 100});
    Form->Show();
    const auto clickTwice = [&](int pause) {
        Log.clear();
        desktop.Click(x->Handle(), {5, 5});
        desktop.Wait(pause);
        desktop.Press(x->Handle(), {7, 5});
        desktop.Release(x->Handle(), {7, 5});
        desktop.Wait(1000);
        return Log.join(", ");
    };
    EXPECT_EQ(clickTwice(300), doubleClick);
    EXPECT_EQ(clickTwice(600), twoClicks);
    x->SetControlStyle(x->ControlStyle() & ~TControlStyle(csDoubleClicks));
    EXPECT_EQ(clickTwice(300), twoClicks);
}
