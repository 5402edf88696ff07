#include "FormText.h"
#include "Labels.h"
#include "Panels.h"
#include "TestControls.h"

#include <gtest/gtest.h>

TEST(Layout, AnchorsKeepTheirDistance) {
    struct {
        TAnchors Anchors;
        TRect Expected;
    } const cases[] = {
        {akLeft | akTop, TRect::Bounds(10, 10, 50, 20)},
        {akRight | akBottom, TRect::Bounds(110, 60, 50, 20)},
        {akLeft | akRight | akTop, TRect::Bounds(10, 10, 150, 20)},
        {akTop, TRect::Bounds(28, 10, 50, 20)}, // the centre keeps its share
    };
    for (const auto& c : cases) {
        const auto form = NewOwned<TTestForm>(nullptr);
        auto* parent = Add(form.get(), "parent", TRect::Bounds(0, 0, 200, 100));
        auto* child = Add(parent, "child", TRect::Bounds(10, 10, 50, 20));
        child->SetAnchors(c.Anchors);
        for (const TSize step : {TSize{217, 93}, TSize{0, 0}, TSize{300, 150}}) // rounding does not add up
            parent->SetBounds(0, 0, step.Width, step.Height);
        EXPECT_EQ(child->BoundsRect(), c.Expected) << int(c.Anchors);
    }
}

TEST(Layout, SidesGoOutermostFirstAndHiddenOnesTakeNoRoom) {
    const auto form = NewOwned<TTestForm>(nullptr);
    form->SetBorderWidth(5);
    auto* client = Add(form.get(), "client", {0, 0, 10, 10});
    auto* left = Add(form.get(), "left", {0, 0, 40, 10});
    auto* lower = Add(form.get(), "lower", {0, 50, 10, 70});
    auto* upper = Add(form.get(), "upper", {0, 0, 10, 30});
    auto* hidden = Add(form.get(), "hidden", {0, 0, 10, 90});
    hidden->SetVisible(false);
    client->SetAlign(alClient);
    left->SetAlign(alLeft);
    upper->SetAlign(alTop);
    lower->SetAlign(alTop);
    hidden->SetAlign(alBottom);
    form->Show();
    EXPECT_EQ(form->ClientOrigin(), form->BoundsRect().TopLeft() + (TPoint{5, 5})); // all lies in its border
    EXPECT_EQ(upper->BoundsRect(), (TRect{0, 0, 390, 30}));
    EXPECT_EQ(lower->BoundsRect(), (TRect{0, 30, 390, 50}));
    EXPECT_EQ(left->BoundsRect(), (TRect{0, 50, 40, 290}));
    EXPECT_EQ(client->BoundsRect(), (TRect{40, 50, 390, 290}));
    hidden->SetVisible(true);
    EXPECT_EQ(client->BoundsRect(), (TRect{40, 50, 390, 200}));
}

TEST(Layout, SizesKeepWithinTheirLimits) {
    for (const bool shown : {false, true}) {
        const auto form = NewOwned<TTestForm>(nullptr);
        auto* control = Add(form.get(), "control", {0, 0, 50, 50});
        if (shown)
            form->Show();
        control->Constraints()->MinWidth = 40;
        control->Constraints()->MaxHeight = 60;
        control->SetBounds(5, 5, 10, 100);
        EXPECT_EQ(control->BoundsRect(), TRect::Bounds(5, 5, 40, 60));
        control->OnCanResize = [](QObject*, int& width, int&, bool& accept) {
            accept = width < 100;
            width = 2 * width;
        };
        control->SetWidth(45);
        EXPECT_EQ(control->Width(), 90);
        control->SetWidth(100);
        EXPECT_EQ(control->Width(), 90);
    }
}

// Forms may say any number.
TEST(Layout, EndsWithTheLargestNumbers) {
    for (const int number : {std::numeric_limits<int>::max(), std::numeric_limits<int>::min()}) {
        const auto form = NewOwned<TTestForm>(nullptr);
        auto* panel = New<TPanel>(form.get());
        panel->SetParent(form.get());
        panel->SetBevelInner(bvRaised);
        panel->SetBevelWidth(number);
        panel->SetBorderWidth(number);
        Add(panel, "client", {0, 0, 10, 10})->SetAlign(alClient);
        for (int i = 0; i < 20; ++i) {
            auto* side = New<TPanel>(form.get());
            side->SetParent(form.get());
            side->SetWidth(number);
            side->SetAlign(alLeft);
        }
        form->Show();
        desktop.Process();
        form->SetBorderWidth(number);
        panel->SetClientWidth(number);
        EXPECT_EQ(panel->Width() > 1'000'000, number > 0);
    }
}

TEST(Layout, FollowsWhoIsResizedOnTheWay) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* upper = Add(form.get(), "upper", {0, 0, 10, 20});
    auto* lower = Add(form.get(), "lower", {0, 20, 10, 40});
    auto* client = Add(form.get(), "client", {0, 0, 10, 10});
    upper->SetAlign(alTop);
    lower->SetAlign(alTop);
    client->SetAlign(alClient);
    lower->OnResize = [&](QObject*) { upper->SetHeight(lower->Width() < 300 ? 40 : 20); }; // its tools wrap
    form->SetWidth(200);
    EXPECT_EQ(lower->BoundsRect(), (TRect{0, 40, 200, 60}));
    EXPECT_EQ(client->BoundsRect(), (TRect{0, 60, 200, 300}));
}

TEST(Layout, ResizeComesAfterTheChildrenHaveTheirPlace) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* client = Add(form.get(), "client", {0, 0, 10, 10});
    client->SetAlign(alClient);
    int width = 0;
    form->OnResize = [&](QObject*) { width = client->Width(); };
    form->Show();
    desktop.MoveWindow(form->Handle(), {100, 100, 350, 350});
    EXPECT_EQ(width, 250);
}

TEST(Layout, OneThatRaisesDoesNotHoldUpTheOthers) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* upper = Add(form.get(), "upper", {0, 0, 10, 20});
    auto* client = Add(form.get(), "client", {0, 0, 10, 10});
    upper->SetAlign(alTop);
    client->SetAlign(alClient);
    upper->OnResize = [](QObject*) { throw EInvalidOperation("No"); };
    EXPECT_THROW(form->SetWidth(200), EInvalidOperation);
    EXPECT_EQ(client->BoundsRect(), (TRect{0, 20, 200, 300}));
    upper->OnResize = nullptr;
    upper->SetHeight(30); // it can still ask for its place
    EXPECT_EQ(client->BoundsRect(), (TRect{0, 30, 200, 300}));
}

TEST(Layout, TextsThatBeginAtTheRightGrowToTheLeft) {
    RegisterClasses<TLabel, TPanel>();
    const auto form = NewOwned<TTestForm>(nullptr);
    ReadFormText(R"(object Form: TTestForm
  BiDiMode = bdRightToLeft
  object Total: TLabel
    Left = 200
    Width = 50
    Caption = 'abcde'
  end
  object Box: TPanel
    Left = 200
    Top = 50
    AutoSize = True
  end
end)",
                 form.get());
    auto* total = static_cast<TLabel*>(form->FindComponent("Total"));
    int leftWhenResized = 0;
    total->OnResize = [&](QObject*) { leftWhenResized = total->Left(); };
    total->SetCaption("abcdefgh");
    EXPECT_EQ(total->BoundsRect(), (TRect{170, 0, 250, 20}));
    EXPECT_EQ(leftWhenResized, 170);

    auto* box = static_cast<TPanel*>(form->FindComponent("Box"));
    Add(box, "inner", {0, 0, 250, 30}); // places count from the left
    EXPECT_EQ(box->Left(), 200);

    auto* added = Add<TLabel>(form.get(), "added", TRect::Bounds(10, 100, 0, 0));
    added->SetCaption("abc"); // code has placed it
    EXPECT_EQ(added->Left(), 10);
}

TEST(Layout, TakesTheSizeOfTheContentAgainWhereNoSideGivesIt) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* label = Add<TLabel>(form.get(), "label", {});
    label->SetCaption("text");
    const std::pair<TAlign, TSize> cases[] = {
        {alLeft, {40, 300}}, {alBottom, {400, 20}}, {alClient, {400, 300}}, {alNone, {40, 20}}};
    for (const auto& [align, size] : cases) {
        label->SetAlign(align);
        EXPECT_EQ(label->BoundsRect().Size(), size) << align;
    }
}

TEST(Layout, StaysAtItsSideWhenItsSizeFollowsFromIt) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* label = Add<TLabel>(form.get(), "label", {});
    label->SetWordWrap(true);
    label->SetAlign(alBottom);
    label->SetCaption("some words");
    for (const auto& [width, height] : {std::pair{60, 40}, {200, 20}}) {
        form->SetWidth(width);
        EXPECT_EQ(label->BoundsRect(), (TRect{0, 300 - height, width, 300}));
    }
}

TEST(Layout, WrapsWhatItHolds) {
    const struct {
        std::vector<std::pair<TAlign, TRect>> Children;
        TSize Size;
    } cases[] = {
        {{{alTop, {0, 0, 10, 30}}, {alBottom, {0, 0, 10, 20}}}, {200, 50}},
        {{{alLeft, {0, 0, 30, 10}}, {alRight, {0, 0, 20, 10}}, {alClient, {0, 0, 9, 9}}}, {50, 100}},
        {{{alNone, {10, 10, 60, 40}}, {alBottom, {0, 0, 10, 20}}}, {60, 60}},
        {{{alBottom, {0, 0, 10, 20}}, {alBottom, {0, 0, 10, 25}}}, {200, 45}},
    };
    for (const auto& [children, size] : cases) {
        const auto form = NewOwned<TTestForm>(nullptr);
        auto* panel = Add(form.get(), "panel", {0, 0, 200, 100});
        for (const auto& [align, bounds] : children)
            Add(panel, "", bounds)->SetAlign(align);
        panel->SetAutoSize(true);
        EXPECT_EQ(panel->BoundsRect().Size(), size) << &size - &cases[0].Size;
    }
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* panel = Add(form.get(), "panel", {0, 0, 200, 100});
    Add(panel, "child", {100, 50, 120, 70})->SetAnchors(akRight | akBottom); // it only goes along
    panel->SetAutoSize(true);
    EXPECT_EQ(panel->BoundsRect(), TRect::Bounds(0, 0, 200, 100));
}
