#include "PageControlFixture.h"
#include "RecordedStyles.h"
#include "cxPCStandardPainter.h"

#include <QRegularExpression>

namespace {

enum TStyle { Tabs = 1, Buttons = 2, FlatButtons = 3, Flat = 5 };

TEST(TabContent, LiesAsTheTextReads) {
    TcxPCContentInput input;
    input.Margins = {.Image = {6, 1, 0, 3}, .Text = {5, 1, 3, 1}};
    input.ImageBorder = 2;
    const TSize image{16, 10};
    const struct {
        const char* Name;
        TRect Bounds;
        TcxPCRotation Rotation;
        TSize Image;
        TRect TextPlace;
        TRect ImagePlace;
    } rows[] = {
        {"a text alone is centred", {100, 50, 208, 74}, TcxPCRotation::None, {}, {135, 52, 175, 72}, {}},
        {"after its image",
         {100, 50, 208, 74},
         TcxPCRotation::None,
         image,
         {132, 52, 172, 72},
         {108, 56, 124, 66}},
        {"upwards",
         {50, 100, 74, 208},
         TcxPCRotation::CounterClockwise,
         image,
         {52, 136, 72, 176},
         {56, 184, 66, 200}},
        {"downwards",
         {50, 100, 74, 208},
         TcxPCRotation::Clockwise,
         image,
         {52, 132, 72, 172},
         {58, 108, 68, 124}},
    };
    for (const auto& row : rows) {
        input.Bounds = row.Bounds;
        input.Rotation = row.Rotation;
        input.ImageSize = row.Image;
        EXPECT_EQ(input.PlaceText({40, 20}), row.TextPlace) << row.Name;
        const TRect imagePlace = row.Image == image ? input.PlaceImage(/*withText*/ true) : TRect();
        EXPECT_EQ(imagePlace, row.ImagePlace) << row.Name;
    }
}

TEST(TabContent, ALongCaptionIsCut) {
    const struct {
        const char* Caption;
        int Width; // ten for each character
        const char* Shown;
    } rows[] = {
        {"Players", 70, "Players"}, {"Players", 69, "Pla..."},   {"&Players", 69, "&Pla..."},
        {"Pla&yers", 69, "Pla..."}, {"Pl&ayers", 69, "Pl&a..."}, {"A&&Bcde", 50, "A&&..."},
        {"Players", 39, "Pla"},     {"Players", 5, ""},          {"Tail&", 60, "Tail_"},
    };
    for (const auto& row : rows)
        EXPECT_EQ(ShortenCaption(ScreenCanvas(), row.Caption, row.Width), row.Shown) << row.Caption;
}

class PaintersTest : public PageControlTest {
protected:
    TRect TabRect(int tab) const { return Pages->Tabs()->GetVisibleTab(tab)->GetNormalRect(); }
    // Whether one colour leads from the middle of the current tab's outer part into the page.
    bool IsOpenToPage() {
        Form->Update();
        const QImage picture = desktop.Picture(Form->Handle());
        const TcxTab& tab = *Pages->Tabs()->GetVisibleTab(Pages->CurrentVisibleIndex());
        const TcxPCSideFrame frame(tab.GetFullRect(), Pages->TabPosition());
        for (int depth = 4; depth < frame.Depth() + 8; ++depth)
            if (FromQColor(picture.pixelColor(frame.Part(4, 5, depth, depth + 1).TopLeft())) !=
                TColor(ColorToRGB(clBtnFace)))
                return false;
        return true;
    }
};

TEST_F(PaintersTest, EachStyleLeavesRoomForItsTabs) {
    AddPages({"Game", "Players", "A"});
    const struct {
        TStyle Style;
        TcxTabPosition Position;
        TRect FirstTab;
        TRect LastTab;
        TRect Page;
    } rows[] = {
        {Flat, tpTop, {6, 3, 58, 27}, {142, 3, 164, 27}, {0, 30, 300, 200}},
        {Flat, tpBottom, {6, 173, 58, 197}, {142, 173, 164, 197}, {0, 0, 300, 170}},
        {Flat, tpLeft, {3, 142, 27, 194}, {3, 36, 27, 58}, {30, 0, 300, 200}},
        {Flat, tpRight, {273, 142, 297, 194}, {273, 36, 297, 58}, {0, 0, 270, 200}},
        {Tabs, tpTop, {2, 2, 54, 27}, {136, 2, 178, 27}, {2, 29, 298, 198}},
        {Tabs, tpRight, {273, 146, 298, 198}, {273, 22, 298, 64}, {2, 2, 271, 198}},
        {Buttons, tpTop, {0, 0, 52, 28}, {140, 0, 182, 28}, {0, 30, 300, 200}},
        {FlatButtons, tpBottom, {0, 172, 52, 200}, {154, 172, 196, 200}, {0, 0, 300, 170}},
    };
    for (const auto& row : rows) {
        const std::string name = std::to_string(row.Style) + " at " + std::to_string(row.Position);
        Pages->SetStyle(row.Style);
        Pages->SetTabPosition(row.Position);
        EXPECT_EQ(TabRect(0), row.FirstTab) << name;
        EXPECT_EQ(TabRect(2), row.LastTab) << name;
        EXPECT_EQ(Pages->GetPageRect(), row.Page) << name;
        EXPECT_EQ(Pages->Layout().NavButtons, nbNone) << name;
    }
    Pages->SetHideTabs(true);
    EXPECT_EQ(Pages->GetPageRect(), (TRect{0, 0, 300, 200}));
}

TEST_F(PaintersTest, NavigatorButtonsLieBesideTheTabs) {
    AddPages({"Game", "Players", "Blinds", "Sounds", "History"});
    Pages->SetOptions(pcoGoDialog);
    const struct {
        TStyle Style;
        TcxTabPosition Side;
        TcxPCNavigatorPosition Position;
        TRect Back, Forward, Go;
        TPoint List; // 50 x 30
    } rows[] = {
        {Tabs, tpTop, npRightTop, {260, 0, 280, 20}, {280, 0, 300, 20}, {248, 0, 260, 20}, {210, 20}},
        {Tabs, tpBottom, npLeftTop, {0, 180, 20, 200}, {20, 180, 40, 200}, {40, 180, 52, 200}, {40, 170}},
        {Tabs, tpLeft, npRightBottom, {0, 160, 20, 180}, {0, 180, 20, 200}, {0, 147, 20, 160}, {0, 130}},
        {Flat, tpTop, npRightTop, {269, 6, 282, 19}, {286, 6, 299, 19}, {252, 6, 265, 19}, {215, 19}},
        {Flat, tpRight, npRightTop, {281, 1, 294, 14}, {281, 18, 294, 31}, {281, 35, 294, 48}, {244, 48}},
    };
    for (const auto& row : rows) {
        Pages->SetStyle(row.Style);
        Pages->SetTabPosition(row.Side);
        Pages->SetNavigatorPosition(row.Position);
        const TcxPCCustomPainter& painter = *Pages->Painter();
        EXPECT_EQ(painter.GetGoDialogButtonBounds(), row.Go);
        EXPECT_EQ(painter.GetGoDialogPosition({50, 30}), row.List);
        for (const auto& [button, rect] :
             {std::pair(nbBack, row.Back), {nbForward, row.Forward}, {nbGoDialog, row.Go}}) {
            EXPECT_EQ(painter.GetButtonAt(rect.TopLeft()), button);
            EXPECT_EQ(painter.GetButtonAt({rect.Right - 1, rect.Bottom - 1}), button);
            EXPECT_NE(painter.GetButtonAt({rect.Right, rect.Bottom - 1}), button);
        }
    }
}

TEST_F(PaintersTest, TheCurrentTabIsOpenToItsPage) {
    AddPages({"Game", "Players", "Blinds"});
    Pages->SetActivePage(Pages->Pages(1));
    Pages->SetColor(clBtnFace);
    Pages->SetTabStop(false); // no dots of the focus
    Form->Show();
    for (const TStyle style : {Tabs, Flat})
        for (const TcxTabPosition side : {tpTop, tpBottom, tpLeft, tpRight}) {
            Pages->SetStyle(style);
            Pages->SetTabPosition(side);
            EXPECT_TRUE(IsOpenToPage()) << "style " << style << ", side " << side;
        }
}

// A caption is measured in the font that it gets.
TEST_F(PaintersTest, HandlersMayWidenACaption) {
    const auto testFont = qScopeGuard([] { UseTestFont(true); });
    UseTestFont(false);
    Pages->Font()->SetSize(5);
    Pages->OnDrawTabEx = [](TcxCustomTabControl*, TcxTab*, TFont* font) {
        font->SetName("Test"); // 10 pixels for each character
        font->SetColor(clRed);
    };
    Pages->SetTabWidth(100);
    AddPage("iiiiiii");
    Form->Show();
    for (const TStyle style : {Tabs, Buttons, FlatButtons, Flat})
        for (const bool enabled : {true, false}) {
            Pages->SetStyle(style);
            Pages->SetEnabled(enabled);
            Form->Update();
            const QImage picture = desktop.Picture(Form->Handle());
            const int y = Pages->Tabs()->GetTab(0)->GetFullRect().Top + 12;
            int red = 0;
            for (int x = 0; x < 100; ++x)
                red += FromQColor(picture.pixelColor(x, y)) == clRed;
            EXPECT_EQ(red, 7 * 8) << style << ", enabled: " << enabled;
        }
}

// Behind the last one, too, when the next one is scrolled away
TEST_F(PaintersTest, LinesLieBetweenFlatButtons) {
    AddPages({"A", "B", "C", "D", "E", "F"});
    Pages->SetStyle(FlatButtons);
    Form->Show();
    const auto hasLineBehind = [&](int tab) {
        desktop.Process();
        const TRect rect = TabRect(tab);
        return FromQColor(desktop.Picture(Form->Handle()).pixelColor(rect.Right + 4, rect.Top + 5)) ==
               TColor(ColorToRGB(clBtnShadow));
    };
    EXPECT_TRUE(hasLineBehind(0));
    ASSERT_EQ(Pages->GetShownTabRange().Last, 4);
    EXPECT_TRUE(hasLineBehind(4));
    Free(Pages->Pages(5));
    EXPECT_FALSE(hasLineBehind(4));
}

TEST_F(PaintersTest, CaptionsAreReadAsTheirControlIs) {
    AddPage("");
    Form->Show();
    const auto shown = [this](const QString& caption, TBiDiMode mode) {
        Pages->SetBiDiMode(mode);
        Pages->Pages(0)->SetCaption(caption);
        Form->Update();
        return desktop.Picture(Form->Handle());
    };
    EXPECT_EQ(shown("אבג ד!", bdRightToLeft), shown("ab cde", bdLeftToRight));
}

// The picture after a change is the one that is painted anew.
TEST_F(PaintersTest, NothingStaysOfAnOldState) {
    AddPages({"Game", "Players", "Blinds", "Sounds"});
    Pages->SetHotTrack(true);
    Pages->SetOptions(pcoGoDialog);
    Form->Show();
    for (const TStyle style : {Tabs, Buttons, FlatButtons, Flat})
        for (const TcxTabPosition side : {tpTop, tpRight}) {
            Pages->SetStyle(style);
            Pages->SetTabPosition(side);
            Pages->SetTabIndex(0);
            const TRect first = TabRect(0).Intersected(Pages->ClientRect());
            const TRect second = TabRect(1).Intersected(Pages->ClientRect());
            const std::function<void()> changes[] = {
                [&] {
                    desktop.MoveTo(Pages->Handle(), second.TopLeft() + TPoint{9, 9});
                },
                [&] {
                    desktop.Press(Pages->Handle(), second.TopLeft() + TPoint{9, 9});
                },
                [&] {
                    desktop.Release(Pages->Handle(), second.TopLeft() + TPoint{9, 9});
                },
                [&] {
                    desktop.Click(Pages->Handle(), first.TopLeft() + TPoint{9, 9});
                },
                [&] { desktop.Key(VK_RIGHT); },
                [&] { Pages->Tabs()->GetTab(0)->SetHighlighted(true); },
                [&] { Pages->Tabs()->GetTab(1)->SetEnabled(false); },
                [&] { Pages->SetTabIndex(-1); },
                [&] { Pages->Tabs()->GetTab(1)->SetEnabled(true); },
                [&] { desktop.LeaveWithMouse(); },
            };
            for (size_t i = 0; i < std::size(changes); ++i) {
                changes[i]();
                desktop.Process();
                const QImage changed = desktop.Picture(Form->Handle()).copy();
                Pages->Repaint();
                desktop.Process();
                EXPECT_EQ(changed, desktop.Picture(Form->Handle()))
                    << "style " << style << ", side " << side << ", change " << i;
            }
            Pages->Tabs()->GetTab(0)->SetHighlighted(false);
        }
}

TEST_F(PaintersTest, LooksHaveTheirStyles) {
    PaintersFactory().UnregisterPCPainterClass(TPlainPainter::Kind);
    for (const auto& [kind, style] :
         {std::pair(lfStandard, Tabs), {lfFlat, FlatButtons}, {lfUltraFlat, Flat}}) {
        Pages->LookAndFeel()->SetKind(kind);
        EXPECT_EQ(Pages->PainterDescription().StyleID, style);
        EXPECT_EQ(Pages->Style(), 0);
    }
}

// What the visual styles draw, without the backgrounds of forms.
TEST_F(PaintersTest, VisualStylesDrawTabsOfNativeControls) {
    TRecordedStyles styles;
    AddPages({"Game", "Players", "Blinds", "Sounds", "History"});
    Pages->SetStyle(Tabs);
    Pages->SetHotTrack(true);
    Form->Show();
    Pages->SetActivePage(nullptr);
    const auto drawn = [&] {
        desktop.Process();
        styles.Drawn.clear();
        Pages->Repaint();
        QStringList parts = styles.Drawn.filter(QRegularExpression("^background"));
        return parts.replaceInStrings("background ", "").join("; ");
    };
    EXPECT_EQ(drawn(), "");
    Pages->LookAndFeel()->SetNativeStyle(true);
    EXPECT_EQ(drawn(), "Tab 9/0 0,27,300,200; Spin 4/4 266,2,283,19; Spin 3/1 283,2,300,19; "
                       "Tab 2/1 2,2,54,27; Tab 1/1 54,2,136,27; Tab 1/1 136,2,208,27; Tab 1/1 208,2,280,27");
    desktop.MoveTo(Pages->Handle(), {70, 10});
    Pages->SetTabIndex(0);
    EXPECT_EQ(drawn(), "Tab 9/0 0,27,300,200; Spin 4/4 266,2,283,19; Spin 3/1 283,2,300,19; "
                       "Tab 1/2 54,2,136,27; Tab 1/1 136,2,208,27; Tab 1/1 208,2,280,27; Tab 6/3 0,0,56,29");
    Pages->SetTabPosition(tpBottom); // each is drawn upright first
    EXPECT_EQ(drawn(), "Tab 9/0 0,0,300,173; Spin 4/4 266,181,283,198; Spin 3/1 283,181,300,198; "
                       "Tab 1/1 0,0,82,25; Tab 1/1 0,0,72,25; Tab 1/1 0,0,72,25; Tab 6/3 0,0,56,29");
}

} // namespace
