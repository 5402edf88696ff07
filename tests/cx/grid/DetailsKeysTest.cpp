#include "Edits.h"
#include "GridFixture.h"
#include "Handlers.h"
#include "cxGridRecordDetails.h"

namespace {

// Each record has three details.
class GridDetailsKeysTest : public GridTest {
protected:
    GridDetailsKeysTest() {
        Fill(3);
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(Table->Level());
        auto* pattern = New<TcxGridTableView>(Form.get());
        pattern->SetParentComponent(Grid);
        level->SetGridView(pattern);
        pattern->CreateColumn()->SetCaption("Place");
        pattern->DataController()->SetItemValueType(0, ValueType<TcxStringValueType>());
        pattern->OptionsView()->SetGroupByBox(false);
        Table->OptionsView()->SetGroupByBox(false);
        Show();
        Table->Site()->SetFocus();
        Table->Controller().MoveFocusToRow(0);
        Details = Unfold(Table->ViewData().RecordAt(0), 3);
        desktop.Process();
    }
    // Answers the details, which get that many records.
    static TcxGridTableView* Unfold(TcxCustomGridRecord master, int count) {
        master.Unfold();
        auto* details = qobject_cast<TcxGridTableView*>(master.Details().ActiveView());
        details->DataController()->ChangeStoredRecordCount(count);
        return details;
    }
    // The row of the view that has the focus, with a letter for the view
    QString Place() const {
        const bool inDetails = Grid->FocusedView() == Details;
        const auto* view = inDetails ? Details.data() : Table.data();
        EXPECT_TRUE(view->Site()->Focused());
        return (inDetails ? "d" : "m") + QString::number(view->DataController()->CurrentRowIndex());
    }

    QPointer<TcxGridTableView> Details;
};

} // namespace

TEST_F(GridDetailsKeysTest, LieOnTheWayOfTheKeys) {
    for (const char* place : {"d0", "d1", "d2", "m1", "m2"}) {
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Place(), place);
    }
    for (const char* place : {"m1", "d2", "d1", "d0", "m0"}) {
        desktop.Key(VK_UP);
        EXPECT_EQ(Place(), place);
    }
}

TEST_F(GridDetailsKeysTest, KnowTheirMasterWhileItIsAmongTheRows) {
    const TcxCustomGridRecord detail = Details->ViewData().RecordAt(1);
    EXPECT_EQ(detail.OwningRecord(), Table->ViewData().RecordAt(0));
    Table->OptionsView()->SetNewItemRow(true);
    Name->SetGroupIndex(0);
    Table->DataController()->Groups().ExpandAll(false);
    EXPECT_FALSE(detail.OwningRecord());
}

TEST_F(GridDetailsKeysTest, CanAlwaysBeEditedOnThatWay) {
    for (const auto& view : {Table, Details})
        view->OptionsBehavior()->AlwaysShowEditor = true;
    for (const int key : {VK_DOWN, VK_DOWN, VK_UP, VK_UP}) {
        desktop.Key(key);
        EXPECT_TRUE(static_cast<TcxGridTableView*>(Grid->FocusedView())->Controller().Editing().HasFocus());
    }
}

TEST_F(GridDetailsKeysTest, OpenAndCloseByTheArrowsWhileTheirMasterIsEdited) {
    Table->OptionsBehavior()->AlwaysShowEditor = true;
    Table->Controller().MoveFocusToRow(1);
    for (const auto& [item, edge, arrow] : {std::tuple(Number, VK_END, VK_RIGHT), {Name, VK_HOME, VK_LEFT}}) {
        Table->Controller().PutFocusedItem(item);
        desktop.Key(edge); // of the text
        desktop.Key(arrow);
        EXPECT_EQ(Table->ViewData().RecordAt(1).IsUnfolded(), arrow == VK_RIGHT);
    }
}

TEST_F(GridDetailsKeysTest, OpenByTheirButtonWhileAnotherMasterIsEdited) {
    Table->OptionsBehavior()->AlwaysShowEditor = true;
    Table->Controller().PutFocusedItem(Number);
    ASSERT_TRUE(Table->Controller().Editing().HasFocus());
    desktop.Click(Site(), Table->Layout()->PlaceOfRow(1)->ExpandButton.TopLeft() + TPoint{2, 2});
    EXPECT_TRUE(Table->ViewData().RecordAt(1).IsUnfolded());
    EXPECT_TRUE(Table->Controller().Editing().HasFocus());
}

TEST_F(GridDetailsKeysTest, GetTheFocusFromAnotherControl) {
    auto* edit = Add<TEdit>({0, 280, 100, 300});
    edit->SetFocus();
    const TRect row = Details->Layout()->PlaceOfRow(1)->Bounds;
    desktop.Click(Details->Site()->Handle(), row.TopLeft() + TPoint{10, 5});
    EXPECT_EQ(Grid->FocusedView(), Details);
    EXPECT_TRUE(Details->Controller().Editing().Edit());
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Place(), "d1");
}

TEST_F(GridDetailsKeysTest, GetTheFocusByAClick) {
    const TRect row = Details->Layout()->PlaceOfRow(1)->Bounds;
    desktop.Click(Details->Site()->Handle(), row.TopLeft() + TPoint{10, 5});
    EXPECT_EQ(Grid->FocusedView(), Details);
    EXPECT_TRUE(Details->Controller().Editing().Edit());
    desktop.Type("Inn");
    const TRect master = Table->Layout()->PlaceOfRow(2)->Cells;
    desktop.Click(Site(), master.TopLeft() + TPoint{30, 5});
    EXPECT_EQ(Grid->FocusedView(), Table);
    EXPECT_TRUE(VarToStr(Details->DataController()->ValueAt(1, 0)).contains("Inn"));
    EXPECT_FALSE(Details->DataController()->Editing().InEditState());
}

TEST_F(GridDetailsKeysTest, OpenAlsoForWhoDesignsTheForm) {
    const TPoint button = Table->Layout()->PlaceOfRow(1)->ExpandButton.TopLeft() + TPoint{1, 1};
    EXPECT_EQ(Table->Site()->Perform({.Msg = CM_DESIGNHITTEST, .Point = button, .Shift = ssLeft}), 1);
}

// There is only room for some of them, but their master doesn't scroll beneath the mouse.
TEST_F(GridDetailsKeysTest, StayWhereTheyArePressed) {
    Table->ViewData().RecordAt(0).FoldUp();
    Fill(40);
    desktop.Process();
    TcxGridTableView* details = Unfold(Table->ViewData().RecordAt(Table->Layout()->VisibleRowCount - 2), 8);
    desktop.Process();
    const TRect row = details->Layout()->PlaceOfRow(0)->Bounds;
    desktop.Press(details->Site()->Handle(), row.TopLeft() + TPoint{10, 5});
    EXPECT_EQ(Grid->FocusedView(), details);
    EXPECT_EQ(Table->Controller().TopRecordIndex(), 0);
    desktop.Release(details->Site()->Handle(), row.TopLeft() + TPoint{10, 5});
}

TEST_F(GridDetailsKeysTest, GetTheFocusFromOthersWhileTheUserIsInAnotherControl) {
    TcxGridTableView* others = Unfold(Table->ViewData().RecordAt(1), 1);
    Details->ChangeGridFocus(true);
    Add<TEdit>({0, 280, 100, 300})->SetFocus();
    others->ChangeGridFocus(true);
    EXPECT_EQ(Grid->FocusedView(), others);
}

// Who presses them saves it, and it goes to the end of the table.
TEST_F(GridDetailsKeysTest, StayInSightWhenTheirMasterMoves) {
    Fill(40);
    Name->SetSortOrder(soAscending);
    Table->Controller().PutFocusedItem(Name);
    desktop.Process();
    desktop.Type("Zoe");
    const TRect row = Details->Layout()->PlaceOfRow(1)->Bounds;
    desktop.Click(Details->Site()->Handle(), row.TopLeft() + TPoint{10, 5});
    EXPECT_EQ(Data().CurrentRowIndex(), 39);
    EXPECT_TRUE(Table->Layout()->PlaceOfRow(39));
}

// It may be a master of theirs at any depth.
TEST_F(GridDetailsKeysTest, StayInSightWhenTheMasterOfTheirMasterMoves) {
    auto* level = New<TcxGridLevel>(Form.get());
    level->SetParentComponent(Table->Level()->Children()[0]);
    auto* pattern = New<TcxGridTableView>(Form.get());
    pattern->SetParentComponent(Grid);
    level->SetGridView(pattern);
    pattern->CreateColumn();
    Fill(40);
    Name->SetSortOrder(soAscending);
    Table->Controller().PutFocusedItem(Name);
    TcxGridTableView* details = Unfold(Table->ViewData().RecordAt(0), 1);
    TcxGridTableView* deepest = Unfold(details->ViewData().RecordAt(0), 2);
    desktop.Process();
    desktop.Type("Zoe");
    const TRect row = deepest->Layout()->PlaceOfRow(1)->Bounds;
    desktop.Click(deepest->Site()->Handle(), row.TopLeft() + TPoint{10, 5});
    EXPECT_EQ(Grid->FocusedView(), deepest);
    EXPECT_TRUE(Table->Layout()->PlaceOfRow(39));
}

// For the first time, and again.
TEST_F(GridDetailsKeysTest, ComeIntoSightWhenTheProgramLeadsTheUserThere) {
    Fill(40);
    TcxGridTableView* details = Unfold(Table->ViewData().RecordAt(20), 1);
    details->DataController()->MoveToRow(0);
    for (const char* place : {"Inn", "Pub"}) {
        Table->Controller().MoveFocusToRow(0);
        desktop.Process();
        details->ChangeGridFocus(true);
        desktop.Type(place);
        desktop.Key(VK_RETURN);
        EXPECT_EQ(VarToStr(details->DataController()->ValueAt(0, 0)), place);
        EXPECT_TRUE(Table->Layout()->PlaceOfRow(20));
    }
}

TEST_F(GridDetailsKeysTest, GetTheKeysThoughAHandlerRaisesAsTheyComeIntoSight) {
    Fill(40);
    TcxGridTableView* details = Unfold(Table->ViewData().RecordAt(20), 1);
    details->DataController()->MoveToRow(0);
    Table->Controller().MoveFocusToRow(0);
    desktop.Process();
    Table->OnTopRecordIndexChanged = [](auto...) { throw Exception("no"); };
    EXPECT_THROW(details->ChangeGridFocus(true), Exception);
    Table->OnTopRecordIndexChanged = {};
    desktop.Process();
    desktop.Type("Inn");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(VarToStr(details->DataController()->ValueAt(0, 0)), "Inn");
}

// As when it names what is missing there.
TEST_F(GridDetailsKeysTest, LeaveTheUserWhereAHandlerLeadsHimThatRefusesAnotherRecord) {
    const TSilentErrors silent;
    auto* edit = Add<TEdit>({0, 280, 100, 300});
    TcxGridTableView* others = Unfold(Table->ViewData().RecordAt(1), 2);
    desktop.Process();
    desktop.Type("bad");
    Data().OnBeforePost = [&](auto...) {
        Data().OnBeforePost = {};
        edit->SetFocus();
        throw Exception("no");
    };
    const TRect row = others->Layout()->PlaceOfRow(1)->Bounds;
    desktop.Click(others->Site()->Handle(), row.TopLeft() + TPoint{10, 5});
    EXPECT_TRUE(edit->Focused());
}

// The master's focus goes to their record first.
TEST_F(GridDetailsKeysTest, LeaveTheFocusWhereAHandlerWantsItThen) {
    TcxGridTableView* others = Unfold(Table->ViewData().RecordAt(1), 1);
    const std::pair<std::function<void()>, TcxGridTableView*> wishes[] = {
        {[&] { others->ChangeGridFocus(true); }, others},
        {[&] { Table->ViewData().RecordAt(0).FoldUp(); }, Table},
    };
    for (const auto& [act, wanted] : wishes) {
        Table->OnFocusedRecordChanged = {};
        Table->Controller().MoveFocusToRow(2);
        bool isFirst = true;
        Table->OnFocusedRecordChanged = [&](auto...) {
            if (std::exchange(isFirst, false))
                act();
        };
        Details->ChangeGridFocus(true);
        EXPECT_FALSE(isFirst);
        EXPECT_EQ(Grid->FocusedView(), wanted);
    }
    Table->OnFocusedRecordChanged = {};
}

// Nothing has the focus in a level without a view.
TEST_F(GridDetailsKeysTest, LeaveTheFocusWhenAHandlerShowsAnotherTopLevelThen) {
    auto* empty = New<TcxGridLevel>(Form.get());
    empty->SetParentComponent(Grid);
    TcxGridTableView* others = Unfold(Table->ViewData().RecordAt(1), 1);
    Details->ChangeGridFocus(true);
    Add<TEdit>({0, 280, 100, 300})->SetFocus();
    Table->OnFocusedRecordChanged = [&](auto...) { empty->Activate(true); };
    others->ChangeGridFocus(true);
    Table->OnFocusedRecordChanged = {};
    EXPECT_TRUE(empty->IsActive());
    EXPECT_EQ(Grid->FocusedView(), nullptr);
}

TEST_F(GridDetailsKeysTest, LeaveTheFocusToTheirMasterWhenAHandlerGoesOnThere) {
    TcxGridTableView* others = Unfold(Table->ViewData().RecordAt(1), 1);
    Details->ChangeGridFocus(true);
    Table->OnFocusedRecordChanged = [&](auto...) {
        Table->OnFocusedRecordChanged = {};
        Table->Controller().MoveFocusToRow(2);
    };
    others->ChangeGridFocus(true);
    EXPECT_EQ(Place(), "m2");
}

// As by a shortcut.
TEST_F(GridDetailsKeysTest, LetTheProgramLeadTheUserElsewhereWhileHeTypes) {
    const TRect row = Details->Layout()->PlaceOfRow(1)->Bounds;
    desktop.Click(Details->Site()->Handle(), row.TopLeft() + TPoint{10, 5});
    desktop.Type("Inn");
    Table->Controller().MoveFocusToRow(2);
    EXPECT_EQ(Place(), "m2");
    EXPECT_EQ(VarToStr(Details->DataController()->ValueAt(1, 0)), "Inn");
}

// Also when another top level was to be shown, but what is typed in them is refused.
TEST_F(GridDetailsKeysTest, AreSeenWhenTheyHaveTheFocus) {
    auto* level = New<TcxGridLevel>(Form.get());
    level->SetParentComponent(Grid);
    auto* other = New<TcxGridTableView>(Form.get());
    other->SetParentComponent(Grid);
    level->SetGridView(other);
    desktop.Key(VK_DOWN);
    desktop.Type("Inn");
    for (const bool refuses : {true, false}) {
        Details->DataController()->OnBeforePost = [&](auto...) {
            if (refuses)
                throw Exception("no");
        };
        try {
            level->Activate(true);
        } catch (const Exception&) {
        }
        EXPECT_EQ(Table->Level()->IsActive(), refuses);
        Details->ChangeGridFocus(true);
        desktop.Process();
        EXPECT_EQ(Place(), "d0");
        EXPECT_TRUE(Table->Level()->IsActive());
    }
    Details->DataController()->OnBeforePost = {};
}

// Only the focused record's details stay open.
TEST_F(GridDetailsKeysTest, TakeTheFocusFromThoseThatAHandlerClosesThen) {
    TcxCustomGridRecord first = Table->ViewData().RecordAt(0), second = Table->ViewData().RecordAt(1);
    TcxGridTableView* others = Unfold(second, 3);
    Grid->OnFocusedViewChanged = [](auto, auto* before, auto* now) { EXPECT_NE(before, now); };
    for (const bool focusesThem : {false, true}) {
        Table->OnFocusedRecordChanged = {};
        first.Unfold();
        desktop.Process();
        first.Details().ActiveView()->ChangeGridFocus(true);
        Table->OnFocusedRecordChanged = [&](auto...) {
            first.FoldUp();
            if (focusesThem)
                others->ChangeGridFocus(true);
        };
        const TRect row = others->Layout()->PlaceOfRow(1)->Bounds;
        desktop.Click(others->Site()->Handle(), row.TopLeft() + TPoint{10, 5});
        EXPECT_EQ(Grid->FocusedView(), others);
        EXPECT_EQ(others->DataController()->CurrentRowIndex(), 1);
    }
}

// As many as there is room for, below their master.
TEST_F(GridDetailsKeysTest, ComeIntoSightWhenTheUserOpensThem) {
    Table->ViewData().RecordAt(0).FoldUp();
    Fill(40);
    desktop.Process();
    const int lowest = Table->Layout()->VisibleRowCount - 1;
    TcxCustomGridRecord master = Table->ViewData().RecordAt(lowest);
    const TPoint button = Table->Layout()->PlaceOfRow(lowest)->ExpandButton.TopLeft() + TPoint{3, 3};
    const std::function<void()> ways[] = {[&] { desktop.Click(Site(), button); },
                                          [&] { desktop.Key(VK_RIGHT); }, [&] { desktop.Key(VK_ADD); }};
    for (const int count : {3, 30}) {
        TcxGridTableView* details = Unfold(master, count);
        for (const auto& open : ways) {
            master.FoldUp();
            Table->Controller().MoveFocusToRow(lowest);
            Table->Controller().StoreTopRecordIndex(0);
            desktop.Process();
            open();
            EXPECT_TRUE(Table->Layout()->PlaceOfRow(lowest));
            EXPECT_GE(details->Layout()->VisibleRowCount, 3);
            EXPECT_EQ(Table->Layout()->TopRow == lowest, count == 30);
        }
    }
    master.FoldUp();
    Table->Controller().StoreTopRecordIndex(0);
    Table->OptionsBehavior()->ExpandMasterRowOnDblClick = false;
    desktop.Process();
    desktop.DoubleClick(Site(), button); // it is for the button, wherever that has gone
    EXPECT_FALSE(master.IsUnfolded());
}

// A new record that is taken back leads nobody to the one that gets its focus.
TEST_F(GridDetailsKeysTest, ScrollNothingAsTheUserGoesOn) {
    Grid->SetBounds(0, 0, 400, 110);
    Details->ChangeGridFocus(true);
    desktop.Process();
    desktop.Key(VK_INSERT);
    Table->Controller().StoreTopRecordIndex(1);
    desktop.Process();
    ASSERT_EQ(Table->Controller().TopRecordIndex(), 1);
    auto* edit = Add<TEdit>({0, 280, 100, 300});
    desktop.Click(edit->Handle(), {5, 5});
    desktop.Process();
    EXPECT_EQ(Details->DataController()->StoredRecordCount(), 3);
    EXPECT_EQ(Table->Controller().TopRecordIndex(), 1);
}

// The press scrolls them into sight, and beneath the mouse.
TEST_F(GridDetailsKeysTest, LeaveADoubleClickToTheirMaster) {
    Table->OptionsData()->SetEditing(false);
    Table->ViewData().RecordAt(0).FoldUp();
    TcxCustomGridRecord master = Table->ViewData().RecordAt(1);
    Unfold(master, 30);
    desktop.Process();
    desktop.DoubleClick(Site(), CellPoint(1, Name));
    EXPECT_FALSE(master.IsUnfolded());
}

// The press saves their master, which takes them to its new place.
TEST_F(GridDetailsKeysTest, KeepADoubleClickThoughTheyMove) {
    Name->SetSortOrder(soAscending);
    Table->Controller().PutFocusedItem(Name);
    desktop.Type("Zoe");
    Details->OptionsData()->SetEditing(false);
    int doubleClicks = 0;
    Details->OnDblClick = [&](QObject*) { ++doubleClicks; };
    const TRect row = Details->Layout()->PlaceOfRow(0)->Bounds;
    const TPoint place = Details->Site()->ClientToScreen(row.TopLeft() + TPoint{10, 5});
    desktop.DoubleClick(Form->Handle(), Form->ScreenToClient(place));
    EXPECT_NE(Details->Site()->ClientToScreen(row.TopLeft() + TPoint{10, 5}), place);
    EXPECT_EQ(doubleClicks, 1);
    EXPECT_EQ(Place(), "d0");
}

TEST_F(GridDetailsKeysTest, LoseTheFocusWhenTheirMasterIsNotSeen) {
    const auto hide = [&](const std::function<void()>& act) {
        Details->ChangeGridFocus(true);
        EXPECT_EQ(Place()[0], 'd');
        act();
        desktop.Process();
        EXPECT_EQ(Grid->FocusedView(), Table);
        EXPECT_TRUE(Table->Site()->Focused());
    };
    hide([&] {
        Name->SetGroupIndex(0);
        Table->DataController()->Groups().ExpandAll(false);
    });
    Name->SetGroupIndex(-1);
    desktop.Process();
    hide([&] {
        Name->DataBinding()->AddFilterCriterion(nullptr, focEqual, "Player 1", "Player 1", true);
        Data().Filter()->SetActive(true);
    });
}

// The editor's text belongs to a record that has gone with its master.
TEST_F(GridDetailsKeysTest, GoWithTheirMasterWhileTheyAreEdited) {
    desktop.Key(VK_DOWN);
    desktop.Type("Lon");
    ASSERT_TRUE(Details->Controller().Editing().Edit());
    Data().RemoveRecord(0);
    desktop.Process();
    EXPECT_FALSE(Details);
    EXPECT_EQ(Place(), "m0");
    Form->Close();
}

TEST_F(GridDetailsKeysTest, LeadToTheNextMasterInSight) {
    Details->DataController()->ChangeStoredRecordCount(30);
    desktop.Process();
    Details->ChangeGridFocus(true);
    Details->DataController()->MoveToRow(29);
    desktop.Process();
    for (const char* place : {"m1", "m2"}) {
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Place(), place);
        const TcxGridRowPlace* row = Table->Layout()->PlaceOfRow(Data().CurrentRowIndex());
        EXPECT_TRUE(row && row->Cells.Bottom <= Table->Layout()->RowsArea.Bottom) << place;
    }
}

TEST_F(GridDetailsKeysTest, ComeBackIntoSightWithTheNextKey) {
    Fill(40);
    Details->ChangeGridFocus(true);
    Table->Controller().StoreTopRecordIndex(30);
    desktop.Process();
    desktop.Key(VK_DOWN);
    desktop.Process();
    EXPECT_EQ(Place(), "d0");
    EXPECT_TRUE(Table->Layout()->PlaceOfRow(0));
}

// Where they never come into sight, they would take no keys.
TEST_F(GridDetailsKeysTest, AreLeftOutBelowARowThatFillsTheTable) {
    Table->OptionsView()->SetCellAutoHeight(true);
    Data().ChangeValueAt(0, Name->Index(), QString("line\n").repeated(60));
    desktop.Process();
    for (const auto& [key, place] : {std::pair(VK_DOWN, "m1"), {VK_UP, "m0"}}) {
        desktop.Key(key);
        EXPECT_EQ(Place(), place);
    }
    Data().ChangeStoredRecordCount(1);
    desktop.Process();
    desktop.Key(VK_END, ssCtrl);
    EXPECT_EQ(Place(), "m0");
    Table->OptionsBehavior()->FocusCellOnTab = Table->OptionsBehavior()->FocusCellOnCycle = true;
    Table->Controller().PutFocusedItem(Number);
    desktop.Key(VK_TAB);
    EXPECT_EQ(Place(), "m0");
    EXPECT_EQ(Table->Controller().FocusedItem(), Number);
}
