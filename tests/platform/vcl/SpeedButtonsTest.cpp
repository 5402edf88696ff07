#include "SpeedButtons.h"

#include "Images.h"
#include "Panels.h"
#include "TestControls.h"

#include <gtest/gtest.h>

TEST(SpeedButtons, GroupsAreDownOneAtATime) {
    const auto form = NewOwned<TTestForm>(nullptr);
    TLog log;
    TSpeedButton* buttons[3];
    for (int i = 0; i < 3; ++i) {
        buttons[i] = Add<TSpeedButton>(form.get(), "", TRect::Bounds(30 * i, 0, 30, 30));
        buttons[i]->SetGroupIndex(i < 2 ? 1 : 2);
        buttons[i]->OnClick = [&](QObject* sender) {
            log << (qobject_cast<TSpeedButton*>(sender)->Down() ? "down" : "up");
        };
    }
    buttons[2]->SetAllowAllUp(true);
    form->Show();
    const auto click = [&](int index) { desktop.Click(form->Handle(), {30 * index + 5, 5}); };
    click(2);
    click(2);
    EXPECT_EQ(log.join(' '), "down up");
    click(0);
    click(0);
    EXPECT_TRUE(buttons[0]->Down()); // one of the group has to be
    click(1);
    EXPECT_FALSE(buttons[0]->Down());
    EXPECT_TRUE(buttons[1]->Down());
}

TEST(SpeedButtons, ContentIsPlacedByLayoutMarginAndSpacing) {
    const TRect client{0, 0, 88, 57};
    const TSize glyph{32, 32};
    const TSize text{60, 13};
    struct {
        TButtonLayout Layout;
        int Margin;
        int Spacing;
        TSize Text;
        TPoint GlyphPlace;
        TPoint TextPlace;
    } const cases[] = {
        {blGlyphTop, -1, 4, text, {28, 4}, {14, 40}},
        {blGlyphBottom, -1, 4, text, {28, 21}, {14, 4}},
        {blGlyphTop, -1, -1, text, {28, 4}, {14, 40}},
        {blGlyphLeft, 3, 2, {20, 13}, {3, 13}, {37, 22}},
        {blGlyphLeft, 3, -2, {20, 13}, {3, 13}, {33, 22}}, // over the picture
        {blGlyphRight, 3, 2, {20, 13}, {53, 13}, {31, 22}},
        {blGlyphLeft, -1, 4, {}, {28, 13}, {60, 29}}, // alone, the glyph has the middle
    };
    for (const auto& c : cases) {
        const TButtonContent content =
            PlaceButtonContent(client, glyph, c.Text, c.Layout, c.Margin, c.Spacing);
        EXPECT_EQ(content.Glyph.TopLeft(), c.GlyphPlace) << c.Layout;
        EXPECT_EQ(content.Text.TopLeft(), c.TextPlace) << c.Layout;
    }
}

TEST(Panels, HaveTheirBorderAroundTheBevels) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* panel = Add<TPanel>(form.get(), "panel", {0, 0, 100, 50});
    auto* inner = Add<TPanel>(panel, "inner", {0, 0, 10, 10});
    inner->SetAlign(alClient);
    panel->SetBorderStyle(Borders::bsSingle);
    form->Show();
    EXPECT_EQ(inner->BoundsRect(), (TRect{1, 1, 95, 45}));
    panel->SetCtl3D(false);
    desktop.Process();
    EXPECT_EQ(inner->BoundsRect(), (TRect{1, 1, 97, 47}));
    EXPECT_EQ(desktop.Pixel(form->Handle(), {0, 0}), ToQColor(clWindowFrame));
    EXPECT_EQ(desktop.Pixel(form->Handle(), {99, 49}), ToQColor(clWindowFrame));
}
