#include "../core/ControlFixture.h"
#include "Application.h"
#include "Dice.h"
#include "Handlers.h"
#include "RecordedStyles.h"
#include "cxTrackBar.h"

namespace {

class TrackBarTest : public ControlTest {
protected:
    TrackBarTest() {
        Bar = Add<TcxTrackBar>({10, 10, 206, 86});
        Bar->Properties()->OnChange = [this](QObject* sender) {
            EXPECT_EQ(sender, Bar);
            Changes.push_back(Bar->Position());
        };
        Next = Add<TcxTrackBar>({10, 100, 206, 186});
        Form->Show();
    }
    std::vector<int> Told() { return std::exchange(Changes, {}); }

    void BecomeBetSlider() {
        Bar->SetBounds(10, 10, 265, 33);
        Bar->Properties()->ThumbStep = cxtsJump;
        Bar->Properties()->SetMax(500);
        Bar->Properties()->SetMin(20);
        Bar->SetPosition(20);
        Told();
    }

    TcxTrackBar* Bar = nullptr;
    TcxTrackBar* Next = nullptr;
    std::vector<int> Changes;
};

TEST_F(TrackBarTest, IsAsHighAsItsTrackWhereItSizesItself) {
    Bar->Properties()->SetAutoSize(false);
    Bar->SetAutoSize(true);
    Bar->Properties()->SetTrackSize(30);
    EXPECT_GE(Bar->Layout().Track.Top, 0);
    EXPECT_LE(Bar->Layout().Track.Bottom, Bar->Height());
    EXPECT_LT(Bar->Height(), 40);
    Bar->Properties()->SetOrientation(tboVertical);
    Bar->SetHeight(150);
    EXPECT_EQ(Bar->Height(), 150);
}

TEST_F(TrackBarTest, RangeKeepsItsOrderAndLeavesThePositionAlone) {
    TcxTrackBarProperties& properties = *Bar->Properties();
    EXPECT_EQ(std::tuple(properties.Min(), properties.Max(), Bar->Position()), std::tuple(0, 10, 0));
    Bar->SetPosition(15);
    EXPECT_EQ(Bar->Position(), 15);
    EXPECT_EQ(properties.DisplayTextOf(Bar->EditValue()), "10");
    Bar->SetPosition(15);
    EXPECT_EQ(Told(), std::vector{15});

    properties.SetMin(20);
    EXPECT_EQ(properties.Max(), 20);
    properties.SetMax(5);
    EXPECT_EQ(properties.Max(), 20);
    EXPECT_EQ(Bar->Position(), 15);
    Next->SetProperties(&properties);
    EXPECT_EQ(Next->Properties()->Settings(), properties.Settings());
    Next->Properties()->SetMin(0);

    properties.SetReadOnly(true);
    Bar->SetPosition(3);
    EXPECT_EQ(Bar->Position(), 15);
    EXPECT_EQ(Told(), std::vector<int>());
    Next->OnEditing = [](QObject*, bool& allow) { allow = false; };
    Next->SetPosition(3);
    EXPECT_EQ(Next->Position(), 0);
}

TEST_F(TrackBarTest, ReadsWholeNumbersOnly) {
    Bar->Properties()->SetMin(-7);
    const std::pair<TVariant, int> cases[] = {
        {" 42 ", 42},
        {"$FF", 255},
        {"-3", -3},
        {"4a", -7},
        {"", -7},
        {"1-2", -7},
        {3.5, -7},
        {true, -7},
        {qint64(9), 9},
        {quint8(200), 200},
        {TVariant(), -7},
        {TVariant::Null(), -7},
        {qint64(1) << 40, INT_MAX},
    };
    for (const auto& [value, position] : cases)
        EXPECT_EQ(Bar->Properties()->PositionOf(value), position) << VarToStr(value).toStdString();
}

TEST_F(TrackBarTest, PlacesItsParts) {
    const auto& parts = [this] { return Bar->Layout(); };
    EXPECT_EQ(parts().Track, TRect(7, 28, 185, 38).Moved(2, 2));
    EXPECT_EQ(parts().Thumb, TRect(7, 24, 17, 43).Moved(2, 2));
    EXPECT_DOUBLE_EQ(parts().Travel / parts().Range, 16.8);
    BecomeBetSlider();
    const std::pair<int, int> lefts[] = {{20, 7}, {260, 125}, {500, 244}, {5000, 244}, {0, 7}};
    for (const auto& [position, left] : lefts) {
        Bar->SetPosition(position);
        EXPECT_EQ(parts().Thumb, TRect(left, 3, left + 10, 22).Moved(2, 2)) << position;
    }
}

TEST_F(TrackBarTest, KeysMoveItWithinItsRange) {
    Next->SetFocus();
    Bar->SetFocus();
    const std::pair<int, std::vector<int>> keys[] = {
        {VK_RIGHT, {1}}, {VK_DOWN, {2}}, {VK_LEFT, {1}}, {VK_UP, {0}},    {VK_UP, {}},    {VK_NEXT, {4}},
        {VK_END, {10}},  {VK_END, {}},   {VK_RIGHT, {}}, {VK_PRIOR, {6}}, {VK_HOME, {0}},
    };
    Bar->Properties()->SetPageSize(4);
    for (const auto& [key, changes] : keys) {
        desktop.Key(key);
        EXPECT_EQ(Told(), changes) << key;
        EXPECT_TRUE(Bar->Focused());
    }
    Bar->SetPosition(4);
    desktop.KeyDown(VK_SHIFT, ssShift);
    for (int i = 0; i < 3; ++i)
        desktop.Key(VK_RIGHT, ssShift);
    desktop.KeyUp(VK_SHIFT);
    desktop.Key(VK_RIGHT);
    const TcxTrackBarSettings& settings = Bar->Properties()->Settings();
    EXPECT_EQ(std::pair(settings.SelectionStart, settings.SelectionEnd), std::pair(4, 7));
    EXPECT_EQ(Bar->Layout().Selection.Width(), int(3 * 16.8) + 1);
}

TEST_F(TrackBarTest, ClickJumpsToItsValueButNoFurther) {
    BecomeBetSlider();
    const std::pair<int, int> clicks[] = {{130, 265}, {253, 500}, {263, 500}, {2, 20}};
    for (const auto& [x, position] : clicks) {
        desktop.Click(Bar->Handle(), {x, 10});
        EXPECT_EQ(Bar->Position(), position) << x;
    }
    Told();
    Bar->Properties()->ThumbStep = cxtsNormal;
    desktop.Click(Bar->Handle(), {100, 10});
    Bar->SetPosition(500);
    desktop.Click(Bar->Handle(), {262, 10});
    EXPECT_EQ(Told(), (std::vector{21, 500}));
    Bar->Properties()->ThumbStep = cxtsJump;
    Bar->SetWidth(20); // shorter than its thumb
    desktop.Click(Bar->Handle(), {1, 10});
    EXPECT_EQ(Told(), std::vector<int>());
}

TEST_F(TrackBarTest, ThumbFollowsTheMouseToTheEnds) {
    BecomeBetSlider();
    desktop.Press(Bar->Handle(), {12, 10});
    for (int x = 20; x <= 150; x += 10)
        desktop.MoveTo(Bar->Handle(), {x, 10});
    EXPECT_NEAR(Bar->Layout().Thumb.Left + 5, 150, 2);
    desktop.MoveTo(Bar->Handle(), {400, 10});
    EXPECT_EQ(Bar->Position(), 500);
    desktop.MoveTo(Bar->Handle(), {-300, 10});
    EXPECT_EQ(Bar->Position(), 20);
    desktop.Release(Bar->Handle(), {-300, 10});
    desktop.MoveTo(Bar->Handle(), {200, 10});
    EXPECT_EQ(Bar->Position(), 20);
}

// Whoever presses Shift to go back with Tab releases it elsewhere.
TEST_F(TrackBarTest, SelectsOnlyWhileShiftIsHeld) {
    Bar->SetFocus();
    desktop.KeyDown(VK_SHIFT, ssShift);
    desktop.Key(VK_TAB, ssShift);
    desktop.KeyUp(VK_SHIFT);
    EXPECT_TRUE(Next->Focused());
    Bar->SetFocus();
    desktop.Key(VK_RIGHT);
    EXPECT_EQ(Bar->Properties()->SelectionEnd(), 0);
}

TEST_F(TrackBarTest, ShowsThatItHasTheFocus) {
    const auto picture = [this] {
        desktop.Process();
        return desktop.Picture(Form->Handle()).copy(10, 10, 196, 76);
    };
    Next->SetFocus();
    const QImage without = picture();
    Bar->SetFocus();
    EXPECT_NE(picture(), without);
    Next->SetFocus();
    EXPECT_EQ(picture(), without);
}

// Whatever a handler does while the thumb is dragged: once the mouse is released, it follows no more.
TEST_F(TrackBarTest, LetsGoWhenAHandlerTakesItAway) {
    const TDeeds deeds = {
        {"hides", [&] { Bar->Hide(); }},
        {"disables", [&] { Bar->SetEnabled(false); }},
        {"moves the focus", [&] { Next->SetFocus(); }},
        {"forbids changes", [&] { Bar->Properties()->SetReadOnly(true); }},
        {"leaves two places", [&] { Bar->Properties()->SetMax(Bar->Properties()->Min() + 1); }},
        {"turns it", [&] { Bar->Properties()->SetOrientation(tboVertical); }},
        {"shows a dialog",
         [&] {
             desktop.Answer(IDOK, [&] { desktop.Release(NoWindow, {1, 1}); });
             Application().MessageBox("", "");
         }},
    };
    const auto properties = [&] { return Bar->Properties(); };
    const THandledEvent change = EventOf(properties, "OnChange", &TcxTrackBarProperties::OnChange);
    TryHandlers({change}, deeds, [&](TBadHandler& handler) {
        BecomeBetSlider();
        const TcxTrackBarProperties* old = Next->Properties();
        handler.Bind();
        desktop.Press(Bar->Handle(), {12, 10});
        desktop.MoveTo(Bar->Handle(), {60, 10});
        desktop.MoveTo(Bar->Handle(), {90, 10});
        desktop.Release(NoWindow, {1, 1});
        EXPECT_EQ(GetCapture(), NoWindow);
        Bar->Properties()->Assign(old);
        Bar->SetEnabled(true);
        Bar->Show();
        desktop.Process();
        const int position = Bar->Position();
        desktop.MoveTo(Bar->Handle(), {150, 10});
        EXPECT_EQ(Bar->Position(), position);
        Bar->SetFocus();
        desktop.Key(VK_HOME);
        EXPECT_EQ(Bar->Position(), 0);
    });
    Bar->Properties()->OnChange = {};
}

// A lying bar, 265 x 33, in the hands of a user and a program.
TEST_F(TrackBarTest, FollowsThePlainRulesWhateverHappens) {
    BecomeBetSlider();
    Bar->SetFocus();
    TDice any(1);
    int min = 20, max = 500, position = 20, page = 1;
    TcxTrackBarProperties& properties = *Bar->Properties();
    for (int step = 0; step < 3000; ++step) {
        const int old = position;
        const auto clamped = [&](int value) { return std::clamp(value, min, max); };
        const auto place = [&](int value) { return 9 + (value - min) * 237 / std::max(max - min, 1); };
        const int action = any(9);
        SCOPED_TRACE("step " + std::to_string(step) + ", action " + std::to_string(action));
        switch (action) {
        case 0:
            desktop.Key(VK_RIGHT);
            position = clamped(position + 1);
            break;
        case 1:
            desktop.Key(VK_PRIOR);
            position = clamped(position - page);
            break;
        case 2:
            desktop.Key(VK_END);
            position = max;
            break;
        case 3:
            properties.SetPageSize(page = 1 + any(50));
            break;
        case 4:
            properties.SetMin(min = any(200) - 50);
            max = std::max(min, max);
            break;
        case 5: {
            const int wanted = any(600);
            properties.SetMax(wanted);
            max = wanted > min ? wanted : max;
            break;
        }
        case 6:
            Bar->SetPosition(position = any(700) - 100);
            break;
        default: { // beside the thumb, or on it
            const int x = 2 + any(261), thumb = place(clamped(position));
            desktop.Click(Bar->Handle(), {x, 12});
            if (x < thumb || x > thumb + 10)
                position = clamped(min + (x - 9) * std::max(max - min, 1) / 237);
        }
        }
        ASSERT_EQ(Told(), position == old ? std::vector<int>() : std::vector{position});
        ASSERT_EQ(Bar->Position(), position);
        ASSERT_EQ(Bar->Layout().Thumb.Left, place(clamped(position)));
    }
}

TEST_F(TrackBarTest, StandsUpright) {
    Bar->SetBounds(300, 10, 40, 200);
    Bar->Properties()->SetOrientation(tboVertical);
    Bar->Properties()->ThumbStep = cxtsJump;
    EXPECT_EQ(Bar->Layout().Track.Top, 9);
    desktop.Click(Bar->Handle(), {20, 110});
    EXPECT_EQ(Bar->Position(), 5);
    EXPECT_TRUE(Bar->Layout().Thumb.Contains({20, 101}));
}

// The events of its settings too, whatever leads to them.
TEST_F(TrackBarTest, StandsWhatTheEventsOfItsPropertiesDo) {
    QPointer<TcxTrackBar> bar;
    const auto properties = [&] { return bar->Properties(); };
    const std::vector<THandledEvent> events = {
        EventOf(properties, "OnChange", &TcxTrackBarProperties::OnChange),
        EventOf(properties, "OnEditValueChanged", &TcxTrackBarProperties::OnEditValueChanged),
        EventOf(properties, "OnGetThumbRect", &TcxTrackBarProperties::OnGetThumbRect),
        EventOf(properties, "OnDrawThumb", &TcxTrackBarProperties::OnDrawThumb),
    };
    const TDo uses[] = {
        [&] { bar->SetPosition(5); },
        [&] {
            desktop.Click(bar->Handle(), {100, 10});
        },
        [&] {
            desktop.Drag(bar->Handle(), {9, 10}, {80, 10});
        },
        [&] {
            bar->SetFocus();
            desktop.Key(VK_RIGHT);
        },
        [&] { bar->Properties()->SetMax(50); },
    };
    TryHandlers(events, DeedsTo(bar, Next), [&](TBadHandler& handler) {
        for (const TDo& use : uses) {
            bar = Add<TcxTrackBar>({220, 10, 390, 40});
            bar->Properties()->SetThumbType(cxttCustom);
            bar->Properties()->OnGetThumbRect = [](QObject*, TRect& rect) { rect = {0, 0, 10, 20}; };
            desktop.Process();
            handler.Bind();
            Attempt(use);
            desktop.Process();
            handler.Rest();
            Next->SetFocus();
            EXPECT_TRUE(Next->Focused());
            Free(bar.data());
        }
    });
}

TEST_F(TrackBarTest, ThumbsOfCellsLightUpWhereTheyStand) {
    const auto data = Bar->Properties()->NewViewData(*Bar->Style(), /*isInplace*/ true);
    TPaper paper;
    const auto cell = [&](int value, TPoint place) {
        TcxEditMouse mouse;
        mouse.Point = place;
        TcxCustomTrackBarViewInfo info;
        data->ComputeViewInfo(paper.Canvas, {0, 0, 100, 30}, info, mouse);
        data->ComputeDisplayContent(paper.Canvas, value, info);
        return info.Look;
    };
    for (const int value : {0, 8})
        for (const int place : {0, 8}) {
            const TPoint mouse = cell(place, {-1, -1}).Layout.Thumb.TopLeft() + TPoint{2, 2};
            EXPECT_EQ(cell(value, mouse).ThumbState == TcxThumbState::Hot, value == place);
        }
}

TEST(TrackBarThemeTest, TheThemeDrawsTrackAndThumb) {
    TRecordedStyles styles;
    const TcxCore core;
    const Owned<TForm> form = NewOwned<TForm>(nullptr);
    auto* bar = New<TcxTrackBar>(form.get());
    bar->Style()->LookAndFeel()->SetNativeStyle(true);
    bar->SetParent(form.get());
    form->Show();
    const auto parts = [&] {
        styles.Drawn.clear();
        bar->Repaint();
        return styles.Drawn;
    };
    EXPECT_EQ(parts(),
              (QStringList{"background TrackBar 1/1 9,30,187,40", "background TrackBar 4/1 10,26,20,45"}));
    bar->Properties()->SetOrientation(tboVertical);
    bar->Properties()->SetTickMarks(cxtmTopLeft);
    bar->SetEnabled(false);
    const QStringList upright = parts();
    ASSERT_EQ(upright.size(), 2);
    EXPECT_TRUE(upright[0].startsWith("background TrackBar 2/5") &&
                upright[1].startsWith("background TrackBar 7/5"))
        << upright.join('\n').toStdString();
}

TEST(TrackBarLayoutTest, TicksStandAtMultiplesWithoutWalkingTheRange) {
    const struct {
        int Min, Max, Frequency, Position;
        std::vector<int> Ticks;
    } cases[] = {
        {0, 10, 5, 3, {0, 5, 10}},
        {3, 17, 5, 0, {3, 5, 10, 15, 17}},
        {-7, 7, 5, 0, {-7, -5, 0, 5, 7}},
        {0, 10, 0, 3, {0, 10}},
        {4, 4, 1, 4, {4}},
    };
    for (const auto& [min, max, frequency, position, ticks] : cases) {
        const TcxTrackBarSettings settings{.Min = min, .Max = max, .Frequency = frequency};
        const auto layout = LayOutTrackBar(settings, {.Bounds = {0, 0, 192, 72}}, position);
        EXPECT_EQ(TrackBarTicks(settings, layout, position), ticks) << min << ' ' << max;
    }
    const TcxTrackBarSettings huge{.Min = INT_MIN, .Max = INT_MAX};
    const auto layout = LayOutTrackBar(huge, {.Bounds = {0, 0, 192, 72}}, 5);
    const std::vector<int> ticks = TrackBarTicks(huge, layout, 5);
    EXPECT_LT(ticks.size(), 200u);
    EXPECT_TRUE(std::ranges::binary_search(ticks, 5));
    EXPECT_EQ(ticks.back(), INT_MAX);
}

// The ticks of a dense scale fall on the same pixels as if each value were drawn.
TEST(TrackBarLayoutTest, DenseTicksLeaveNoPixelOut) {
    const TcxTrackBarSettings settings{.Min = -3, .Max = 2000, .Frequency = 3};
    const auto layout = LayOutTrackBar(settings, {.Bounds = {0, 0, 192, 72}}, 0);
    std::set<int> expected, pixels;
    for (int value = -3; value <= 2000; ++value)
        if (value % 3 == 0 || value == 2000)
            expected.insert(layout.OffsetOf(value));
    for (const int value : TrackBarTicks(settings, layout, 0))
        pixels.insert(layout.OffsetOf(value));
    EXPECT_EQ(pixels, expected);
}

} // namespace
