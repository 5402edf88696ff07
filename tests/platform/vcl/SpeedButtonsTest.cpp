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

TEST(Panels, KeepTheirBevelsFreeOfChildren) {
    const auto form = NewOwned<TTestForm>(nullptr);
    form->SetBounds(0, 0, 760, 597);
    auto* bar = Add<TPanel>(form.get(), "bar", {0, 0, 760, 41});
    bar->SetBevelOuter(bvNone);
    bar->SetBevelInner(bvLowered);
    bar->SetBorderWidth(4);
    Add<TSpeedButton>(bar, "button", TRect::Bounds(8, 5, 88, 57));
    bar->SetAlign(alTop);
    bar->SetAutoSize(true);
    EXPECT_EQ(bar->Height(), 67);

    auto* table = Add<TPanel>(form.get(), "table", {0, 67, 760, 469});
    table->SetBevelInner(bvSpace);
    table->SetBorderWidth(2);
    auto* image = Add<TImage>(table, "image", {0, 0, 10, 10});
    image->SetAlign(alClient);
    EXPECT_EQ(image->BoundsRect(), TRect::Bounds(4, 4, 752, 394));
}
