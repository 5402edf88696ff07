#include "TestControls.h"

#include "Application.h"

#include <gtest/gtest.h>

namespace {

class Hints : public testing::Test {
protected:
    Owned<TTestForm> Form = NewOwned<TTestForm>(nullptr);
    TTestControl* Panel = Add(Form.get(), "panel", {0, 0, 100, 100});
    TTestGraphic* Inner = Add<TTestGraphic>(Panel, "inner", {0, 0, 50, 50});

    void SetUp() override {
        Panel->Hint = "panel";
        Form->SetShowHint(true); // all inside follow
        Form->Show();
        desktop.MoveTo(Form->Handle(), {200, 200});
    }
    void TearDown() override { Application().Hints().Cancel(); }

    // The window that shows a hint now.
    static HWND Shown() {
        for (const HWND window : ChildWindows(NoWindow))
            if (IsWindowVisible(window) && WindowParams(window).MouseTransparent)
                return window;
        return NoWindow;
    }
    static std::string ShownText() {
        const TWinControl* window = FindControl(Shown());
        return window ? window->Text().toStdString() : "";
    }
};

} // namespace

TEST_F(Hints, ComeWhenThePointerHasRested) {
    desktop.MoveTo(Panel->Handle(), {10, 10});
    desktop.Wait(400);
    desktop.MoveTo(Panel->Handle(), {12, 10});
    desktop.Wait(499);
    EXPECT_EQ(Shown(), NoWindow);
    desktop.Wait(1);
    EXPECT_EQ(ShownText(), "panel"); // nothing of its own
    desktop.MoveTo(Panel->Handle(), {60, 60});
    EXPECT_NE(Shown(), NoWindow);
    desktop.Press(Panel->Handle(), {60, 60});
    EXPECT_EQ(Shown(), NoWindow);
    desktop.Release(Panel->Handle(), {60, 60});

    Inner->Hint = "inner|Told at more length in the status bar";
    desktop.MoveTo(Panel->Handle(), {10, 10});
    desktop.Wait(500);
    EXPECT_EQ(ShownText(), "inner");
    desktop.LeaveWithMouse();
    EXPECT_EQ(Shown(), NoWindow);
    Panel->SetShowHint(false);
    desktop.MoveTo(Panel->Handle(), {10, 10});
    desktop.Wait(500);
    EXPECT_EQ(Shown(), NoWindow);
}

TEST_F(Hints, GoWithTheirControl) {
    const std::function<void()> ways[] = {
        [&] { Panel->Hide(); },
        [&] {
            Panel->SetParent(nullptr);
            Panel->SetParent(Form.get());
        },
        [&] { Free(Panel); },
    };
    for (const auto& go : ways) {
        Panel->Show();
        desktop.MoveTo(Form->Handle(), {200, 200});
        desktop.MoveTo(Panel->Handle(), {60, 60});
        desktop.Wait(500);
        EXPECT_EQ(ShownText(), "panel") << &go - ways;
        go();
        desktop.Wait(100);
        EXPECT_EQ(Shown(), NoWindow) << &go - ways;
    }
}

TEST_F(Hints, LeaveOtherProgramsAlone) {
    const TPoint places[] = {{60, 60}, {10, 10}};
    Inner->Hint = "inner";
    TPointerHint own; // as controls have for their parts
    const auto rest = [&](TPoint place) {
        desktop.MoveTo(Panel->Handle(), place);
        desktop.Wait(500);
    };
    rest(places[0]);
    EXPECT_EQ(ShownText(), "panel");
    own.ShowNow("part");
    desktop.Activate(NoWindow);
    EXPECT_EQ(Shown(), NoWindow);
    for (const TPoint place : places)
        rest(place);
    own.ShowNow("part");
    EXPECT_EQ(Shown(), NoWindow);
    desktop.Activate(Form->Handle());
    rest(places[0]);
    EXPECT_EQ(ShownText(), "panel");
}

TEST_F(Hints, WindowHasItsTextTwoPixelsInside) {
    const auto window = NewOwned<THintWindow>(nullptr);
    EXPECT_EQ(window->CalcHintRect(1000, "ab"), (TRect{0, 0, 26, 22}));
    EXPECT_EQ(window->CalcHintRect(70, "aaa bbb ccc"), (TRect{0, 0, 76, 42}));
    window->ActivateHint({300, 300, 326, 322}, "ab");
    desktop.Process();
    EXPECT_EQ(GetWindowRect(window->Handle()), (TRect{300, 300, 326, 326}));
    // The test font fills columns 1 to 8 and rows 4 to 15 of each cell.
    EXPECT_EQ(desktop.Pixel(window->Handle(), {2 + 1, 2 + 4}), ToQColor(clBlack));
    EXPECT_EQ(desktop.Pixel(window->Handle(), {2, 2 + 4}), ToQColor(clInfoBk));
    window->ActivateHint({1270, 1020, 1296, 1042}, "ab"); // moved onto the screen
    EXPECT_EQ(GetWindowRect(window->Handle()), (TRect{1254, 998, 1280, 1024}));
}
