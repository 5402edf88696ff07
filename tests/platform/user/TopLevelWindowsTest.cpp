#include "TestWindow.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

static TWindowParams OwnedBy(HWND owner, const TRect& bounds) {
    TWindowParams params;
    params.Owner = owner;
    params.Bounds = bounds;
    params.Visible = true;
    return params;
}

static bool InFrontOf(const TTestWindow& behind, const TTestWindow& window) {
    const auto all = ChildWindows(NoWindow);
    return std::ranges::find(all, behind.Handle) < std::ranges::find(all, window.Handle);
}

TEST(TopLevelWindows, AWindowOwnedByAChildStaysWithTheForm) {
    TTestWindow form({0, 0, 100, 100});
    const TTestWindow button(form, {0, 0, 50, 50});
    const TTestWindow popup(OwnedBy(button.Handle, {0, 0, 100, 100}));
    EXPECT_EQ(GetOwner(popup.Handle), form.Handle);
    SetActiveWindow(form.Handle);
    EXPECT_TRUE(InFrontOf(form, popup));
    SetWindowPos(popup.Handle, HWND_BOTTOM, {}, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    EXPECT_TRUE(InFrontOf(form, popup));
    DestroyWindow(form.Handle);
    EXPECT_FALSE(IsWindow(popup.Handle));
}

TEST(TopLevelWindows, ADialogLiesInFrontOfAFormThatStaysOnTop) {
    TWindowParams params = OwnedBy(NoWindow, {0, 0, 100, 100});
    params.StayOnTop = true;
    const TTestWindow form(params);
    const TTestWindow dialog(OwnedBy(form.Handle, {0, 0, 100, 100}));
    const TTestWindow other({0, 0, 100, 100});
    EXPECT_EQ(WindowFromPoint({5, 5}), dialog.Handle);
    SetActiveWindow(form.Handle);
    EXPECT_EQ(WindowFromPoint({5, 5}), dialog.Handle);
}

TEST(TopLevelWindows, OwnedWindowsLiveOnWithAnotherOwner) {
    TTestWindow old({0, 0, 100, 100});
    const TTestWindow tool(OwnedBy(old.Handle, {0, 0, 50, 50}));
    const TTestWindow dialog(OwnedBy(tool.Handle, {0, 0, 50, 50}));
    SetOwner(tool.Handle, NoWindow);
    DestroyWindow(old.Handle);
    const TTestWindow next({0, 0, 100, 100});
    SetOwner(tool.Handle, next.Handle);
    EXPECT_TRUE(InFrontOf(next, tool));
    EXPECT_TRUE(InFrontOf(tool, dialog));
    EXPECT_TRUE(IsWindowVisible(dialog.Handle));

    SetOwner(next.Handle, dialog.Handle); // which it owns itself
    EXPECT_EQ(GetOwner(next.Handle), NoWindow);
}

TEST(TopLevelWindows, AWindowWithAFrameMovesIntoAnotherAndBack) {
    const TTestWindow form({0, 0, 500, 500});
    const TTestWindow panel(form, {100, 100, 400, 400});
    TWindowParams params = OwnedBy(NoWindow, {10, 10, 110, 110});
    params.Frame = TWindowFrame::Dialog;
    const TTestWindow popup(params, clRed);
    const TTestWindow tip(OwnedBy(popup.Handle, {600, 600, 610, 610}));
    ShowWindow(popup.Handle, TShowState::Maximize);
    SetParent(popup.Handle, panel.Handle);
    EXPECT_EQ(GetWindowRect(popup.Handle), (TRect{110, 110, 210, 210}));
    EXPECT_EQ(GetClientRect(popup.Handle), (TRect{0, 0, 100, 100}));
    EXPECT_EQ(GetOwner(tip.Handle), form.Handle);
    desktop.Process();
    EXPECT_EQ(desktop.Pixel(panel.Handle, {10, 10}), QColor(Qt::red));

    SetParent(popup.Handle, NoWindow);
    EXPECT_EQ(GetWindowRect(popup.Handle), (TRect{10, 10, 110, 110}));
    EXPECT_EQ(GetClientRect(popup.Handle), (TRect{0, 0, 94, 75}));
    EXPECT_TRUE(IsWindowVisible(popup.Handle));
}

TEST(TopLevelWindows, AFrameChangesAroundTheSameWindow) {
    const TTestWindow form({0, 0, 100, 100});
    const TTestWindow child(form, {0, 0, 50, 50});
    const TTestWindow tool(OwnedBy(form.Handle, {0, 0, 50, 50}));
    const TTestWindow other({0, 0, 100, 100});
    SetFocus(child.Handle);
    TWindowParams params;
    params.Frame = TWindowFrame::Dialog;
    params.StayOnTop = true;
    SetWindowFrame(form.Handle, params);
    EXPECT_EQ(GetClientRect(form.Handle), (TRect{0, 0, 94, 75}));
    EXPECT_EQ(GetFocus(), child.Handle);
    SetActiveWindow(other.Handle);
    EXPECT_TRUE(InFrontOf(other, form));
    EXPECT_TRUE(InFrontOf(form, tool));
}

TEST(TopLevelWindows, NoPlaceOrSizeIsTooMuch) {
    const int most = std::numeric_limits<int>::max();
    const int least = std::numeric_limits<int>::min();
    const TTestWindow form({0, 0, 100, 100});
    const TTestWindow panel(form, {0, 0, 50, 50});
    const TTestWindow child(panel, {0, 0, 50, 50}, clRed);
    for (const TRect& bounds : {TRect::Bounds(0, 0, 20000, 20000), TRect::Bounds(most, most, most, most),
                                TRect::Bounds(least, least, most, most)}) {
        for (const HWND window : {form.Handle, panel.Handle, child.Handle})
            SetWindowPos(window, HWND_TOP, bounds, 0);
        desktop.Process();
        const TRect surface = SurfaceRect(form.Handle);
        EXPECT_LE(surface.Width(), 4096);
        EXPECT_LE(surface.Height(), 4096);
    }
    const TTestWindow made(TRect::Bounds(0, 0, 20000, 20000));
    EXPECT_EQ(GetClientRect(made.Handle), (TRect{0, 0, 4096, 4096}));
}
