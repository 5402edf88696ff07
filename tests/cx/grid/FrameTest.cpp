#include "Edits.h"
#include "GridFixture.h"
#include "cxControlScrollBar.h"
#include "cxGridDetails.h"

// A second top level beside the first
class GridLevelsTest : public GridTest {
protected:
    GridLevelsTest() {
        First = Table->Level();
        Second = AddLevel(Grid, "Second");
        Other = New<TcxGridTableView>(Form.get());
        Other->SetParentComponent(Grid);
        Second->SetGridView(Other);
    }

    TcxGridLevel* AddLevel(TComponent* parent, const QString& caption) {
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetCaption(caption);
        level->SetParentComponent(parent);
        return level;
    }

    TcxGridLevel *First, *Second;
    TcxGridTableView* Other;
};

TEST_F(GridLevelsTest, ShowTheViewOfTheActiveOne) {
    Show();
    EXPECT_EQ(Grid->ActiveLevel(), First);
    EXPECT_EQ(Grid->FocusedView(), Table);

    First->SetVisible(false);
    desktop.Process();
    EXPECT_EQ(Grid->ActiveLevel(), Second);
    EXPECT_EQ(Grid->FocusedView(), Other);
    EXPECT_EQ(Other->Site()->Parent(), Grid);
    EXPECT_FALSE(Table->Site()->Parent());

    Second->SetVisible(false);
    EXPECT_EQ(Grid->ActiveLevel(), nullptr);
    EXPECT_EQ(Grid->FocusedView(), nullptr);

    First->SetVisible(true);
    EXPECT_EQ(Grid->ActiveLevel(), First);
    EXPECT_EQ(Grid->FocusedView(), Table);

    Second->SetGridView(Table);
    EXPECT_EQ(First->GridView(), nullptr);
}

TEST_F(GridLevelsTest, GetTheKeysWhereAFormBeginsWithThem) {
    Add<TEdit>({0, 310, 100, 20});
    Show();
    EXPECT_TRUE(Table->Site()->Focused());
}

TEST_F(GridLevelsTest, AreChosenByTabs) {
    Grid->RootLevelOptions()->SetDetailTabsPosition(dtpTop);
    First->SetCaption("First");
    Show();
    Table->Site()->SetFocus();
    const TcxGridHitTest hit = Grid->HitTestAt({100, 12});
    EXPECT_EQ(hit.HitCode, ghtLevelTab);
    EXPECT_EQ(hit.Level, Second);

    std::vector<TcxCustomGridView*> told;
    Grid->OnFocusedViewChanged = [&](TcxCustomGrid*, TcxCustomGridView* old, TcxCustomGridView* view) {
        told = {old, view};
    };
    desktop.Click(Grid->Handle(), {100, 12});
    EXPECT_EQ(Grid->ActiveLevel(), Second);
    EXPECT_EQ(told, (std::vector<TcxCustomGridView*>{Table, Other}));
    EXPECT_TRUE(Other->Site()->Focused());
    EXPECT_FALSE(Table->Site()->TabStop());
    EXPECT_TRUE(Other->Site()->TabStop());
    desktop.Click(Grid->Handle(), {20, 12}, mbRight);
    EXPECT_EQ(Grid->ActiveLevel(), First);
    desktop.Click(Grid->Handle(), {100, 12}, mbMiddle);
    EXPECT_EQ(Grid->ActiveLevel(), Second);
}

// Also when a handler leads it back.
TEST_F(GridLevelsTest, LoseTheFocusWhenTheyGoToAnotherGrid) {
    auto* grid = Add<TcxGrid>({0, 300, 400, 600});
    Show();
    First->SetParentComponent(grid);
    EXPECT_EQ(Grid->FocusedView(), Other);
    Grid->OnFocusedViewChanged = [&](auto...) { Other->ChangeGridFocus(true); };
    Second->SetParentComponent(grid);
    Grid->OnFocusedViewChanged = {};
    EXPECT_EQ(Other->Grid(), grid);
}

TEST_F(GridLevelsTest, GetTheirPartsNamesFromTheGrid) {
    Grid->SetName("grid1"); // the first name changes none
    Table->SetName("grid1View");
    Other->SetName("othergrid1View");
    Second->SetName("grid1Level2");
    Grid->SetName("gridBlinds");
    EXPECT_EQ(Table->Name(), "gridBlindsView");
    EXPECT_EQ(Other->Name(), "othergrid1View");
    EXPECT_EQ(Second->Name(), "gridBlindsLevel2");
}

TEST_F(GridLevelsTest, TellOfEachLayoutOnce) {
    Show();
    std::vector<TcxCustomGridView*> told;
    Grid->OnLayoutChanged = [&](TcxCustomGrid*, TcxCustomGridView* view) { told.push_back(view); };
    Table->PostLayoutChange();
    Table->PostLayoutChange();
    EXPECT_TRUE(told.empty());
    desktop.Process();
    EXPECT_EQ(told, std::vector<TcxCustomGridView*>{Table});

    told.clear();
    Grid->LockChanges();
    Table->PostLayoutChange();
    Grid->PostGridSizeChange();
    desktop.Process();
    EXPECT_TRUE(told.empty());
    Grid->UnlockApplyingChanges();
    desktop.Process();
    EXPECT_EQ(told, std::vector<TcxCustomGridView*>{nullptr});

    told.clear();
    Grid->LockChanges();
    Table->PostSizeChange();
    Grid->UnlockDiscardingChanges();
    desktop.Process();
    EXPECT_TRUE(told.empty());
}

// Texts of 50 x 20, in a look with edges of a pixel
TEST(GridDetailsLayout, PlacesTabs) {
    TcxGridDetailsSettings settings;
    settings.FrameWidth = 1;
    settings.TabEdgeWidth = 1;
    for (const bool active : {true, false, false})
        settings.Tabs.push_back({nullptr, {50, 20}, active});

    settings.TabsPosition = dtpTop;
    const TcxGridDetailsLayout top = BuildDetailsLayout(settings, {0, 0, 400, 300});
    EXPECT_EQ(top.LevelTabs[0].Bounds, (TRect{1, 2, 69, 30}));
    EXPECT_EQ(top.LevelTabs[0].Borders, TcxBorders(bLeft | bTop | bRight));
    EXPECT_EQ(top.LevelTabs[1].Bounds, (TRect{69, 4, 134, 30})); // its edge is the active tab's
    EXPECT_EQ(top.LevelTabs[2].Bounds, (TRect{134, 4, 200, 30}));
    EXPECT_EQ(top.Strip, (TRect{0, 29, 400, 33}));
    EXPECT_EQ(top.View, (TRect{1, 34, 399, 299}));

    settings.TabsPosition = dtpLeft;
    settings.Tabs.resize(1);
    const TcxGridDetailsLayout left = BuildDetailsLayout(settings, {0, 0, 400, 300});
    EXPECT_EQ(left.LevelTabs[0].Bounds, (TRect{2, 1, 68, 29}));
    EXPECT_EQ(left.View, (TRect{72, 1, 399, 299}));
    EXPECT_EQ(HeightOfTabColumn(settings), 32);
}

class GridDetailsTest : public GridLevelsTest {
protected:
    GridDetailsTest() {
        Details = AddLevel(First, "Details");
        Pattern = New<TcxGridTableView>(Form.get());
        Pattern->SetParentComponent(Grid);
        Details->SetGridView(Pattern);
        Pattern->CreateColumn()->SetCaption("Evening");
        Fill(5);
    }

    TcxGridTableView* DetailOf(int record) {
        return static_cast<TcxGridTableView*>(Data().Details().DetailController(record, 0)->Owner());
    }

    TcxGridLevel* Details;
    TcxGridTableView* Pattern;
};

TEST_F(GridDetailsTest, AreShownByClones) {
    Show();
    Data().Details().ExpandDetails(1, true);
    TcxGridTableView* clone = DetailOf(1);
    clone->DataController()->AddNewRecord();
    desktop.Process();
    EXPECT_EQ(clone->PatternView(), Pattern);
    EXPECT_EQ(clone->OwningMasterView(), Table);
    EXPECT_EQ(clone->DataController()->StoredRecordCount(), 1);
    EXPECT_EQ(Pattern->DataController()->StoredRecordCount(), 0);
    EXPECT_EQ(clone->Items().size(), 1u);

    Free(Pattern);
    EXPECT_FALSE(clone->PatternView());
}

TEST_F(GridDetailsTest, KeepRoomForTheirFirstRow) {
    Show();
    Data().Details().ExpandDetails(1, true);
    desktop.Process();
    const TcxGridTableView* clone = DetailOf(1);
    const int room = clone->Layout()->RowsArea.Height();
    clone->DataController()->AddNewRecord();
    desktop.Process();
    EXPECT_EQ(room, clone->Layout()->Rows[0].Bounds.Height());
}

// At the lower edge they are cut off, not squeezed, and nothing of them lies over the footer.
TEST_F(GridDetailsTest, HaveRoomForARowAtLeast) {
    Table->OptionsView()->SetFooter(true);
    Fill(30);
    Show();
    const int last = int(Table->Layout()->Rows.size()) - 2;
    Data().Details().ExpandDetails(last, true);
    TcxGridTableView* clone = DetailOf(last);
    for (int i = 0; i < 20; ++i)
        clone->DataController()->AddNewRecord();
    for (int height = 300; height > 260; height -= 3) {
        Grid->SetHeight(height);
        desktop.Process();
        const TcxGridRowPlace* master = Table->Layout()->PlaceOfRow(last);
        if (!master || master->Details.Empty())
            continue;
        const auto details = clone->Layout();
        ASSERT_TRUE(details->PlaceOfRow(0)) << height;
        EXPECT_LE(details->PlaceOfRow(0)->Content.Bottom, details->RowsArea.Bottom) << height;
        const TPoint below = Table->Layout()->Footer.Bounds.TopLeft() + TPoint{100, 5};
        EXPECT_EQ(WindowFromPoint(Table->Site()->ClientToScreen(below)), Site()) << height;
        ExpectRightPicture();
    }
    Table->Controller().StoreTopRecordIndex(last);
    desktop.Process();
    EXPECT_GT(clone->Layout()->VisibleRowCount, 1);
}

TEST_F(GridDetailsTest, ScrollAloneWhenTheyAreAsHighAsTheyMayBe) {
    Grid->SetHeight(600);
    First->SetMaxDetailHeight(100);
    Show();
    Data().Details().ExpandDetails(4, true);
    DetailOf(4)->DataController()->ChangeStoredRecordCount(30);
    desktop.Process();
    EXPECT_TRUE(DetailOf(4)->Site()->VScrollBar()->Visible());
    EXPECT_FALSE(Table->Site()->VScrollBar()->Visible());
}

TEST_F(GridDetailsTest, GetTheRoomForWhatWasChangedWhileUpdatesWereLocked) {
    Grid->SetHeight(600);
    Show();
    Data().Details().ExpandDetails(1, true);
    TcxGridTableView* clone = DetailOf(1);
    for (int i = 0; i < 3; ++i)
        clone->DataController()->AddNewRecord();
    desktop.Process();
    clone->LockViewUpdates();
    clone->OptionsView()->SetFooter(true);
    clone->EnsureLayout(); // as moving the focus does
    clone->UnlockViewUpdates();
    desktop.Process();
    EXPECT_EQ(clone->Layout()->VisibleRowCount, 3);
}

// Here the first details fill the grid, so that their own size stays.
TEST_F(GridDetailsTest, FollowTheSettingsOfLevelsAtAnyDepth) {
    auto* pattern = New<TcxGridTableView>(Form.get());
    pattern->SetParentComponent(Grid);
    TcxGridLevel* deeper = AddLevel(Details, "Deeper");
    deeper->SetGridView(pattern);
    Show();
    Data().Details().ExpandDetails(0, true);
    TcxGridTableView* clone = DetailOf(0);
    clone->DataController()->ChangeStoredRecordCount(30);
    clone->DataController()->Details().ExpandDetails(0, true);
    desktop.Process();
    const auto details = [&] {
        desktop.Process();
        const TRect place = clone->Layout()->PlaceOfRow(0)->Details;
        return clone->DetailsAreaAt(place.TopLeft())->Layout();
    };
    const int usual = details().View.Left;
    Details->Options()->SetDetailFrameWidth(5);
    EXPECT_EQ(details().View.Left, usual + 4);
    Details->Options()->SetDetailTabsPosition(dtpTop);
    ASSERT_EQ(details().LevelTabs.size(), 1u);
    const int tab = details().LevelTabs[0].Bounds.Width();
    deeper->SetCaption("Deeper still");
    EXPECT_GT(details().LevelTabs[0].Bounds.Width(), tab);
    Details->SetMaxDetailHeight(60);
    EXPECT_EQ(details().Bounds.Height(), 60);
}

TEST_F(GridDetailsTest, GiveTheFocusBackWhenTheyAreHidden) {
    Show();
    Data().Details().ExpandDetails(1, true);
    desktop.Process();
    DetailOf(1)->Site()->SetFocus();
    EXPECT_EQ(Grid->FocusedView(), DetailOf(1));
    Data().Details().ExpandDetails(1, false);
    desktop.Process();
    EXPECT_EQ(Grid->FocusedView(), Table);
    EXPECT_TRUE(Table->Site()->Focused());
}

// Those of an open record stay as they are.
TEST_F(GridDetailsTest, OpenWithTheirOwnDetailsOnWish) {
    auto* pattern = New<TcxGridTableView>(Form.get());
    pattern->SetParentComponent(Grid);
    AddLevel(Details, "Deeper")->SetGridView(pattern);
    Show();
    Table->Site()->SetFocus();
    Table->Controller().MoveFocusToRow(1);
    DetailOf(1)->DataController()->AddNewRecord();
    const auto isDeepOpen = [&](int record) { return DetailOf(record)->ViewData().RecordAt(0).IsUnfolded(); };
    desktop.Key(VK_ADD);
    desktop.Key(VK_MULTIPLY);
    EXPECT_FALSE(isDeepOpen(1));
    desktop.Key(VK_SUBTRACT);
    Data().OnDetailExpanded = [&](auto...) { // the record gets another number
        Data().OnDetailExpanded = {};
        Data().MoveToRow(0);
        Data().Editing().DeleteFocusedRow();
    };
    desktop.Key(VK_MULTIPLY);
    EXPECT_TRUE(isDeepOpen(0));
}
