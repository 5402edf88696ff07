#include "../core/ControlFixture.h"
#include "ControlDeaths.h"
#include "Edits.h"
#include "RecordedStyles.h"
#include "cxButtonGroupProperties.h"
#include "cxGroupBox.h"
#include "cxRadioGroupProperties.h"

namespace {

TEST(GroupBoxLayoutTest, PlacesItsCaption) {
    const TSize box{185, 105};
    const TSize text{50, 13};
    const struct {
        TcxCaptionAlignment Alignment;
        int Shadow;
        TRect Place;
    } cases[] = {
        {alTopLeft, 0, {8, 0, 58, 13}},          {alTopCenter, 0, {67, 0, 117, 13}},
        {alTopRight, 3, {124, 0, 174, 13}},      {alBottomLeft, 0, {8, 90, 58, 103}},
        {alLeftTop, 3, {-1, 8, 12, 58}},         {alLeftCenter, 0, {-1, 28, 12, 78}},
        {alLeftBottom, 3, {-1, 44, 12, 94}},     {alRightCenter, 0, {173, 27, 186, 77}},
        {alRightBottom, 3, {173, 47, 186, 97}},  {alCenterCenter, 0, {67, 46, 117, 59}},
        {alBottomRight, 0, {127, 90, 177, 103}},
    };
    for (const auto& [alignment, shadow, place] : cases)
        EXPECT_EQ(PlaceGroupBoxCaption(box, text, alignment, shadow), place) << alignment;
}

TEST(GroupBoxLayoutTest, FillsColumnsEvenly) {
    const Owned<TcxCustomButtonGroupProperties> properties =
        NewOwned<TcxCustomButtonGroupProperties>(nullptr);
    properties->SetColumns(3);
    EXPECT_EQ(properties->ColumnCount(), 0);
    const int expected[] = {1, 2, 3, 2, 3, 3, 3};
    for (const int columns : expected) {
        properties->Items()->Add();
        EXPECT_EQ(properties->ColumnCount(), columns) << properties->Items()->Count();
    }
    properties->SetColumns(-5);
    EXPECT_EQ(properties->Columns(), 1);

    const Owned<TcxRadioGroupProperties> radio = NewOwned<TcxRadioGroupProperties>(nullptr);
    radio->SetColumns(3);
    EXPECT_EQ(radio->ColumnCount(), 1);
    for (int i = 0; i < 4; ++i)
        radio->Items()->Add();
    EXPECT_EQ(radio->ColumnCount(), 3); // as asked, though the last one stays empty
}

class GroupBoxTest : public ControlTest {
protected:
    GroupBoxTest() {
        Form->Font()->SetName("Test"); // 10 x 20 pixels for each character
        Box = Add<TcxCustomGroupBox>({10, 10, 210, 110});
        Inside = New<TEdit>(Form.get());
        Inside->SetParent(Box);
        Form->Show();
    }

    TcxCustomGroupBox* Box = nullptr;
    TEdit* Inside = nullptr;
};

TEST_F(GroupBoxTest, LeavesRoomForItsCaption) {
    Inside->SetAlign(alClient);
    const std::pair<TcxCaptionAlignment, TRect> cases[] = {{alTopLeft, {2, 23, 198, 98}},
                                                           {alBottomCenter, {2, 2, 198, 77}},
                                                           {alLeftTop, {23, 2, 198, 98}},
                                                           {alRightBottom, {2, 2, 177, 98}},
                                                           {alCenterCenter, {2, 2, 198, 98}}};
    for (const auto& [alignment, room] : cases) {
        Box->SetAlignment(alignment);
        EXPECT_EQ(Inside->BoundsRect(), room) << alignment;
    }
}

TEST_F(GroupBoxTest, AcceleratorLeadsInside) {
    auto* other = Add<TEdit>({10, 150, 110, 170});
    Box->SetText("&Blinds");
    other->SetFocus();
    desktop.Key('B', ssAlt);
    EXPECT_TRUE(Inside->Focused());
    desktop.Click(Box->Handle(), {5, 95}); // takes no focus itself
    EXPECT_TRUE(Inside->Focused());
    other->SetFocus();
    Box->SetEnabled(false);
    desktop.Key('B', ssAlt);
    EXPECT_TRUE(other->Focused());
}

TEST_F(GroupBoxTest, CaptionInterruptsTheLine) {
    Form->SetColor(clYellow);
    Inside->Hide();
    const auto pixel = [this](int x, int y) { return desktop.Pixel(Box->Handle(), {x, y}).name(); };
    const QString background = "#ffff00";
    desktop.Process();
    EXPECT_NE(pixel(12, 10), background);
    Box->SetText(" ");
    desktop.Process();
    EXPECT_EQ(pixel(12, 10), background);
    EXPECT_NE(pixel(30, 10), background);
    Box->SetAlignment(alCenterCenter);
    desktop.Process();
    EXPECT_EQ(pixel(100, 10), background);
    EXPECT_NE(pixel(100, 1), background);
}

TEST_F(GroupBoxTest, CaptionBeginsAtTheRightWhenItIsReadFromThere) {
    Inside->Hide();
    Box->SetText("Text");
    for (const bool hasShadow : {false, true}) {
        Box->Style()->SetShadow(hasShadow);
        const auto shown = [this](TBiDiMode mode, TcxCaptionAlignment alignment) {
            Box->SetBiDiMode(mode);
            Box->SetAlignment(alignment);
            desktop.Process();
            return desktop.Picture(Form->Handle());
        };
        EXPECT_EQ(shown(bdRightToLeft, alTopLeft), shown(bdLeftToRight, alTopRight)) << hasShadow;
    }
}

TEST_F(GroupBoxTest, ThemeDrawsAroundTheCaption) {
    TRecordedStyles styles;
    Box->Style()->LookAndFeel()->SetNativeStyle(true);
    Box->SetText("Text");
    desktop.Process();
    EXPECT_TRUE(styles.Drawn.contains("background Button 4/1 0,10,200,100"))
        << styles.Drawn.join('\n').toStdString();
    styles.Drawn.clear();
    Box->SetEnabled(false);
    desktop.Process();
    EXPECT_TRUE(styles.Drawn.contains("background Button 4/2 0,10,200,100"));
    Form.reset();
}

TEST_F(GroupBoxTest, ThemeShowsWhatLiesBehind) {
    TRecordedStyles styles;
    Form->OnPaint = [this](QObject*) {
        Form->Canvas().Brush.SetColor(clYellow);
        Form->Canvas().FillRect(Form->ClientRect());
    };
    Inside->Hide();
    Box->Style()->SetColor(clRed);
    Box->Style()->LookAndFeel()->SetNativeStyle(true);
    for (const auto& [showsParent, color] : {std::pair(true, "#ffff00"), {false, "#ff0000"}}) {
        Box->SetParentBackground(showsParent);
        desktop.Process();
        EXPECT_EQ(desktop.Pixel(Box->Handle(), {100, 50}).name(), color);
    }
    Form.reset();
}

TEST(ExtendedEditorsTest, GroupBoxesMayBeFreedInTheirEvents) {
    const TcxCore core;
    FreeInEachEvent<TcxCustomGroupBox>([](TcxCustomGroupBox& box) { box.SetText("&Text"); });
}

} // namespace
