#include "Input.h"
#include "ScrollBars.h"
#include "TestControls.h"
#include "TrackBars.h"

#include <gtest/gtest.h>

#include <limits>

TEST(TrackBars, KeepThePositionInTheirRangeAndTellOfEachNewOne) {
    const auto bar = NewOwned<TTrackBar>(nullptr);
    QStringList changes;
    bar->OnChange = [&](QObject*) { changes << QString::number(bar->Position()); };
    bar->SetPosition(99);
    bar->SetPosition(10);
    bar->SetMax(5);
    bar->SetMin(20); // takes the maximum along
    EXPECT_EQ(bar->Max(), 20);
    bar->SetMax(std::numeric_limits<int>::max());
    bar->SetMin(std::numeric_limits<int>::min());
    bar->SetPosition(std::numeric_limits<int>::max());
    EXPECT_EQ(changes.join(' '), "10 5 20 2147483647");
}

TEST(TrackBars, FollowKeysAndMouse) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* bar = Add<TTrackBar>(form.get(), "bar", TRect::Bounds(0, 0, 127, 45)); // the thumb has 100 to go
    bar->SetMax(50);
    bar->PageSize = 20;
    form->Show();
    const int middle = 13; // of the thumb at position 0
    desktop.Drag(bar->Handle(), {middle, 10}, {middle + 60, 10});
    EXPECT_EQ(bar->Position(), 30);
    desktop.Drag(bar->Handle(), {middle + 60, 10}, {500, -10});
    EXPECT_EQ(bar->Position(), 50);
    desktop.Click(bar->Handle(), {middle, 10});
    EXPECT_EQ(bar->Position(), 30);

    struct {
        int Key;
        int Expected;
    } const keys[] = {{VK_LEFT, 29},  {VK_DOWN, 30}, {VK_NEXT, 50},
                      {VK_PRIOR, 30}, {VK_END, 50},  {VK_HOME, 0}};
    for (const auto& c : keys) {
        desktop.Key(c.Key);
        EXPECT_EQ(bar->Position(), c.Expected) << c.Key;
    }
}

TEST(ScrollBars, EndWithTheLastPage) {
    constexpr int Largest = std::numeric_limits<int>::max();
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* bar = Add<TScrollBar>(form.get(), "bar", TRect::Bounds(0, 0, 16, 232));
    bar->SetKind(sbVertical);
    bar->SetBounds(0, 0, 16, 232); // 200 between the arrows
    form->Show();
    for (const int max : {99, Largest}) {
        const int page = max / 4 + 1;
        bar->SetParams(0, {0, max, page});
        bar->LargeChange = page;
        const int last = max - page + 1;
        bar->SetPosition(max);
        EXPECT_EQ(bar->Position(), last);
        bar->SetPosition(0);
        desktop.Drag(bar->Handle(), {8, 30}, {8, 300});
        EXPECT_EQ(bar->Position(), last);
        desktop.Key(VK_PRIOR);
        EXPECT_EQ(bar->Position(), last - page);
        desktop.Key(VK_END);
        desktop.Key(VK_DOWN);
        EXPECT_EQ(bar->Position(), last);
    }
}

TEST(ScrollBars, GoOnWhileAnArrowIsHeld) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* bar = Add<TScrollBar>(form.get(), "bar", TRect::Bounds(0, 0, 200, 16));
    form->Show();
    desktop.Press(bar->Handle(), {195, 8});
    EXPECT_EQ(bar->Position(), 1);
    desktop.Wait(1000);
    const int reached = bar->Position();
    EXPECT_GT(reached, 5);
    desktop.MoveTo(bar->Handle(), {195, 50}); // not over it: it waits
    desktop.Wait(1000);
    EXPECT_EQ(bar->Position(), reached);
    desktop.Release(bar->Handle(), {195, 8});
    desktop.Wait(1000);
    EXPECT_EQ(bar->Position(), reached);
}
