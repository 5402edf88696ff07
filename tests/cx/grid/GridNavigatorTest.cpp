#include "GridFixture.h"
#include "cxControlScrollBar.h"

class GridNavigatorTest : public GridTest {
protected:
    GridNavigatorTest() {
        Table->OptionsView()->SetNavigator(true);
        Fill(50);
        Show();
    }
    void Click(TcxNavigatorButtonIndex button) {
        const TRect bounds = Table->Navigator().ButtonBounds(button);
        desktop.Click(Site(), {(bounds.Left + bounds.Right) / 2, (bounds.Top + bounds.Bottom) / 2});
    }
    int Row() const { return Data().CurrentRowIndex(); }
};

TEST_F(GridNavigatorTest, StandsBesideTheScrollBar) {
    const int frame = Table->Site()->FrameThickness();
    const TcxControlScrollBar* bar = Table->Site()->HScrollBar();
    EXPECT_TRUE(bar->Visible()); // though there is nothing to scroll
    EXPECT_FALSE(bar->Enabled());
    EXPECT_EQ(bar->Left(), 277 + frame);
    EXPECT_EQ(Table->HitTestAt({frame + 5, bar->Top() + 5}).HitCode, ghtNavigator);
    Table->NavigatorButtons()->Filter()->SetVisible(false);
    desktop.Process();
    EXPECT_EQ(bar->Left(), 277 - 15 + frame);
    Table->OptionsView()->SetNavigator(false);
    desktop.Process();
    EXPECT_FALSE(bar->Visible());
}

TEST_F(GridNavigatorTest, LeadsThroughTheRecords) {
    const int seen = Table->Layout()->VisibleRowCount;
    const struct {
        TcxNavigatorButtonIndex Button;
        int Row;
    } steps[] = {{nbFirst, 0},
                 {nbNext, 1},
                 {nbNextPage, seen - 1},
                 {nbNextPage, 2 * seen - 2},
                 {nbSaveBookmark, 2 * seen - 2},
                 {nbLast, 49},
                 {nbNext, 49},
                 {nbPrior, 48},
                 {nbPriorPage, 50 - seen},
                 {nbGotoBookmark, 2 * seen - 2},
                 {nbFirst, 0},
                 {nbPriorPage, 0}};
    for (const auto& step : steps) {
        Click(step.Button);
        EXPECT_EQ(Row(), step.Row) << step.Button;
    }
}

TEST_F(GridNavigatorTest, ChangesTheRecords) {
    Click(nbFirst);
    desktop.Answer(IDCANCEL);
    Click(nbDelete);
    EXPECT_EQ(Data().RowTotal(), 50);
    desktop.Answer(IDOK);
    Click(nbDelete);
    EXPECT_EQ(Data().RowTotal(), 49);
    Click(nbInsert);
    EXPECT_EQ(Data().RowTotal(), 50);
    Click(nbCancel);
    EXPECT_EQ(Data().RowTotal(), 49);

    // What is typed is kept by one button, and dropped by the other
    Table->Controller().PutFocusedItem(Name);
    const QString before = VarToStr(Data().ValueAt(Data().CurrentRecordIndex(), Name->Index()));
    for (const auto& [button, text] : {std::pair(nbCancel, before), {nbPost, QStringLiteral("new")}}) {
        Click(nbEdit);
        desktop.Type("new");
        Click(button);
        EXPECT_EQ(VarToStr(Data().ValueAt(Data().CurrentRecordIndex(), Name->Index())), text);
        EXPECT_FALSE(Data().InEditState());
    }
}
