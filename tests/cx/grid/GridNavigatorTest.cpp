#include "Edits.h"
#include "FormText.h"
#include "GridFixture.h"
#include "Handlers.h"
#include "cxControlScrollBar.h"
#include "cxGridViews.h"

class GridNavigatorTest : public GridTest {
protected:
    GridNavigatorTest() {
        Table->OptionsView()->SetNavigator(true);
        Fill(50);
        Show();
    }
    TPoint Middle(TcxNavigatorButtonIndex button) const {
        const TRect bounds = Table->Navigator().ButtonBounds(button);
        return {(bounds.Left + bounds.Right) / 2, (bounds.Top + bounds.Bottom) / 2};
    }
    void Click(TcxNavigatorButtonIndex button) { desktop.Click(Site(), Middle(button)); }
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
        EXPECT_FALSE(Data().Editing().InEditState());
    }
}

// Who cancels or deletes wants no check, and who lets go elsewhere has lost nothing.
TEST_F(GridNavigatorTest, GivesUpATextThatIsRefused) {
    Name->SetPropertiesClassName("TcxTextEditProperties");
    Name->Properties()->OnValidate = [](QObject*, TVariant&, QString&, bool& error) { error = true; };
    Table->OptionsData()->DeletingConfirmation = false;
    const TcxGridEditingController& editing = Table->Controller().Editing();
    for (const auto button : {nbCancel, nbDelete}) {
        Click(nbFirst);
        Table->Controller().PutFocusedItem(Name);
        desktop.Type("new");
        desktop.Press(Site(), Middle(button));
        desktop.Release(Site(), CellPoint(1, Number));
        ASSERT_TRUE(editing.Edit());
        EXPECT_EQ(editing.Edit()->DisplayText(), "new");
        Click(button);
        EXPECT_FALSE(editing.Edit());
        EXPECT_FALSE(Data().Editing().InEditState());
        EXPECT_TRUE(Table->Site()->Focused());
    }
    EXPECT_EQ(Data().RowTotal(), 49);
}

TEST_F(GridNavigatorTest, TakesATextBeforeAnythingElse) {
    Click(nbFirst);
    Table->Controller().PutFocusedItem(Name);
    for (const auto button : {nbSaveBookmark, nbRefresh}) {
        desktop.Type("new");
        Click(button);
        EXPECT_FALSE(Table->Controller().Editing().Edit());
        EXPECT_EQ(VarToStr(Data().ValueAt(Data().CurrentRecordIndex(), Name->Index())), "new");
        Click(nbCancel);
    }
}

// A program's own "Cancel edit" leads the user to the cell where he is to begin anew.
TEST_F(GridNavigatorTest, LeavesTheCellOpenThatAHandlerOpens) {
    Table->NavigatorButtons()->Cancel()->OnClick = [&](QObject*) {
        Data().Editing().CancelEditing();
        Table->Controller().PutFocusedItem(Number);
        Table->Controller().Editing().ShowEdit();
    };
    for (const bool wasOpen : {false, true}) {
        Click(nbFirst);
        Table->Controller().PutFocusedItem(Name);
        desktop.Type("new");
        if (!wasOpen)
            desktop.Key(VK_RETURN); // the record is still edited
        Click(nbCancel);
        EXPECT_EQ(Table->Controller().Editing().EditingItem(), Number) << wasOpen;
    }
}

TEST_F(GridNavigatorTest, IsStoredWithTheForm) {
    InitGridViews();
    Grid->SetName("Grid");
    Table->Level()->SetName("Level");
    Table->SetName("Table");
    EXPECT_FALSE(WriteFormText(Form.get()).contains("NavigatorButtons"));
    Table->NavigatorButtons()->ConfirmDelete = true;
    Table->NavigatorButtons()->Filter()->SetVisible(false);
    Table->NavigatorButtons()->Next()->Hint = "On";

    const Owned<TForm> copy(New<TForm>(nullptr));
    ReadFormText(WriteFormText(Form.get()), copy.get());
    const auto* table = qobject_cast<TcxGridTableView*>(copy->FindComponent("Table"));
    EXPECT_TRUE(table->NavigatorButtons()->ConfirmDelete);
    EXPECT_FALSE(table->NavigatorButtons()->Filter()->Visible());
    EXPECT_EQ(table->NavigatorButtons()->Next()->GetHintText(), "On");
}

TEST_F(GridNavigatorTest, SurvivesWhateverHandlersDo) {
    auto* other = Add<TEdit>({0, 280, 100, 300});
    const auto buttons = [&] { return Table->NavigatorButtons(); };
    const auto next = [&] { return Table->NavigatorButtons()->Next(); };
    const std::vector<THandledEvent> events = {
        EventOf(buttons, "OnButtonClick", &TcxNavigatorControlButtons::OnButtonClick),
        EventOf(next, "OnClick", &TcxNavigatorButton::OnClick),
        EventOf(Table, "OnFocusedRecordChanged", &TcxGridTableView::OnFocusedRecordChanged),
    };
    const TDeeds deeds = {
        {"frees the view", [&] { Free(Table.data()); }},
        {"takes the navigator away", [&] { Table->OptionsView()->SetNavigator(false); }},
        {"hides the button", [&] { next()->SetVisible(false); }},
        {"deletes the records", [&] { Table->DataController()->ChangeStoredRecordCount(0); }},
    };
    TryHandlers(events, DeedsTo(Grid, other, deeds), [&](TBadHandler& handler) {
        for (const bool held : {false, true}) {
            if (Table)
                Free(Table.data());
            if (Grid)
                Free(Grid.data());
            Form->Show();
            MakeGrid();
            Table->OptionsView()->SetNavigator(true);
            Fill(50);
            desktop.Process();
            handler.Bind();
            const TRect button = Table->Navigator().ButtonBounds(nbNext);
            desktop.Press(Site(), button.TopLeft() + TPoint{5, 5});
            desktop.Wait(held ? 450 : 0);
            desktop.Release(NoWindow, TPoint{100, 100} + button.TopLeft() + TPoint{6, 6});
            desktop.Wait(500);
            EXPECT_EQ(GetCapture(), NoWindow);
        }
    });
}
