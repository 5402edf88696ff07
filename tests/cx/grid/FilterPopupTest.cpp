#include "GridFixture.h"
#include "Handlers.h"
#include "Screen.h"
#include "cxControlRoutines.h"
#include "cxGridFilterPopup.h"
#include "cxImageComboBoxProperties.h"

namespace {

class GridFilterPopupTest : public GridTest {
protected:
    GridFilterPopupTest() { MakeTable(); }

    void MakeTable() {
        Fill(6); // numbers 0, 5, 4, 3, 2, 1
        Data().ChangeValueAt(0, Number->Index(), TVariant::Null());
        Data().ChangeValueAt(5, Number->Index(), 4);
        Show();
    }

    TPoint Button() const { // in the group-by box, when the column is only there
        const TcxGridItemPlace* place = Table->Layout()->PlaceOf(Number);
        const TRect button =
            place ? place->Header.FilterButton : Table->Layout()->GroupHeaders[0].FilterButton;
        return {(button.Left + button.Right) / 2, (button.Top + button.Bottom) / 2};
    }
    static TcxGridFilterPopup* Popup() { return qobject_cast<TcxGridFilterPopup*>(Screen().ActiveForm()); }
    void Open(std::function<void(TcxChoiceListBox&)> act) {
        desktop.Then([=] {
            ASSERT_TRUE(Popup());
            act(*Popup()->List());
        });
        desktop.Click(Site(), Button());
        EXPECT_FALSE(Popup());
    }
    void Choose(const QString& text) {
        Open([=](TcxChoiceListBox& list) {
            const int item = list.Items()->IndexOf(text);
            desktop.Click(list.Handle(), {5, item * list.ItemHeight() + 2});
        });
    }
    QString Current() {
        QString text;
        Open([&](TcxChoiceListBox& list) {
            text = list.Items()->Get(list.ItemIndex());
            desktop.Key(VK_ESCAPE);
        });
        return text;
    }

    QPointer<TEdit> Other;
};

} // namespace

TEST_F(GridFilterPopupTest, ChoosesWhichValuesAreSeen) {
    struct TCase {
        const char* Text;
        int Rows;
        const char* Caption;
    };
    for (const auto& [text, rows, caption] : {TCase{"4", 2, "(Number = 4)"},
                                              {"(Blanks)", 1, "(Number = blank)"},
                                              {"(NonBlanks)", 5, "(Number <> blank)"},
                                              {"3", 1, "(Number = 3)"},
                                              {"(All)", 6, ""}}) {
        Choose(text);
        EXPECT_EQ(Data().RowTotal(), rows) << text;
        EXPECT_EQ(Data().Filter()->BuildCaption(), caption);
        EXPECT_EQ(Current(), text);
    }
    EXPECT_TRUE(Data().Filter()->Active());
}

TEST_F(GridFilterPopupTest, OpensInTheGroupByBox) {
    Number->SetGroupIndex(0);
    Number->SetVisible(false);
    desktop.Process();
    Choose("4");
    EXPECT_EQ(Data().Filter()->BuildCaption(), "(Number = 4)");
    EXPECT_EQ(Current(), "4");
}

// A filter shows all that looks like what was chosen.
TEST_F(GridFilterPopupTest, MeansAllValuesOfTheChosenText) {
    Number->SetPropertiesClass(ClassOf<TcxCustomEditProperties>::Of<TcxImageComboBoxProperties>());
    for (const int value : {2, 3, 4}) { // of which the last is there twice
        TcxImageComboBoxItems& items =
            *static_cast<TcxImageComboBoxProperties*>(Number->Properties())->Items();
        auto* item = static_cast<TcxImageComboBoxItem*>(items.Add());
        item->SetValue(value);
        item->SetDescription(value == 3 ? "Rome" : "Oslo");
    }
    for (const auto& [text, rows, caption] :
         {std::tuple("Rome", 1, "(Number = Rome)"), {"Oslo", 3, "(Number in (Oslo))"}}) {
        Choose(text);
        EXPECT_EQ(Data().RowTotal(), rows);
        EXPECT_EQ(Data().Filter()->BuildCaption(), caption);
        EXPECT_EQ(Current(), text);
    }
    Number->OnGetFilterDisplayText = [](TcxCustomGridTableItem*, const TVariant&, QString& text) {
        text.replace("Rome", "Roma");
    };
    Choose("Roma");
    EXPECT_EQ(Current(), "Roma");
}

TEST_F(GridFilterPopupTest, NarrowsWhatWasSeenHoweverTheRestIsJoined) {
    TcxFilterCriteriaItemList& root = Data().Filter()->Root();
    root.ChangeBoolOperator(fjkOr);
    for (const char* name : {"Player 1", "Player 2"})
        root.AddCriterion(Name.data(), focEqual, name, name);
    Data().Filter()->SetActive(true);
    ASSERT_EQ(Data().RowTotal(), 2);
    for (const auto& [number, rows] : {std::pair("3", 0), {"4", 1}}) { // the second choice replaces the first
        Choose(number);
        EXPECT_EQ(Data().RowTotal(), rows) << number;
    }
}

TEST_F(GridFilterPopupTest, IsAsLargeAsItsValuesNeed) {
    const auto size = [this] {
        TSize size;
        Open([&](TcxChoiceListBox& list) {
            EXPECT_EQ(list.Count(), 8);
            EXPECT_EQ(Popup()->Width(), list.Width() + 2);
            size = {list.Width(), list.Height() / list.ItemHeight()};
            desktop.Key(VK_ESCAPE);
        });
        return size;
    };
    const int header = 150 - 2; // less the frame
    EXPECT_EQ(size(), (TSize{header + 1, 8}));
    Table->Filtering()->SetMaxDropDownCount(3);
    Table->Filtering()->SetDropDownWidth(200);
    EXPECT_EQ(size(), (TSize{216, 3}));
    Table->Filtering()->SetDropDownWidth(50'000); // its scroll bar stays on the screen
    EXPECT_EQ(size(), (TSize{GetMonitorWorkArea({}).Width() - 2, 3}));
    Fill(1000);
    Table->Filtering()->SetMaxDropDownCount(0); // no limit, but for the screen
    Open([&](TcxChoiceListBox&) {
        const TRect popup = Popup()->BoundsRect();
        EXPECT_EQ(popup.Intersected(GetMonitorWorkArea({})), popup);
        desktop.Key(VK_ESCAPE);
    });
}

TEST_F(GridFilterPopupTest, TheButtonClosesItToo) {
    int opened = 0;
    desktop.Then([&] {
        ASSERT_TRUE(Popup());
        ++opened;
        EXPECT_EQ(Table->Controller().StateOf(Table->HitTestAt(Button())), TcxGridCellState::Pressed);
        desktop.Click(Site(), Button());
    });
    desktop.Click(Site(), Button());
    EXPECT_EQ(opened, 1);
    EXPECT_FALSE(Popup());
    EXPECT_EQ(Table->Controller().StateOf(Table->HitTestAt(Button())), TcxGridCellState::Hot);
    EXPECT_EQ(Current(), "(All)");
}

TEST_F(GridFilterPopupTest, AsksTheColumnAndTheDialog) {
    Number->OnGetFilterValues = [](TcxCustomGridTableItem*, TcxDataFilterValueList* values) {
        values->Add(fviUserFiltering, 7, false, "Mine");
    };
    QString asked;
    Number->OnUserFiltering = [&](TcxGridColumn*, const TVariant& value, const QString& text) {
        asked = text + ": " + value.ToText();
    };
    Choose("Mine");
    EXPECT_EQ(asked, "Mine: 7");

    Open([&](TcxChoiceListBox& list) {
        desktop.Then([&] {
            asked = Screen().ActiveForm()->Text();
            desktop.Key(VK_ESCAPE);
        });
        desktop.Click(list.Handle(), {5, list.Items()->IndexOf("(Custom...)") * list.ItemHeight() + 2});
    });
    EXPECT_EQ(asked, "Custom Filter");
}

TEST_F(GridFilterPopupTest, HandlersMayDoAnything) {
    const auto filter = [this] { return Data().Filter(); };
    TryHandlers({EventOf(Number, "OnGetFilterValues", &TcxGridColumn::OnGetFilterValues),
                 EventOf(Number, "OnGetFilterDisplayText", &TcxGridColumn::OnGetFilterDisplayText),
                 EventOf(filter, "filter's OnChanged", &TcxFilterCriteria::OnChanged)},
                DeedsTo(Grid, Other,
                        {{"frees the table", [this] { Free(Table.data()); }},
                         {"frees the column", [this] { Free(Number.data()); }},
                         {"deletes all records", [this] { Data().ChangeStoredRecordCount(0); }}}),
                [this](TBadHandler& handler) {
                    MakeForm();
                    Other = Add<TEdit>({0, 280, 50, 300});
                    MakeGrid();
                    MakeTable();
                    handler.Bind();
                    desktop.Then([] {
                        desktop.Key(VK_END);
                        desktop.Key(VK_RETURN);
                    });
                    desktop.Click(Site(), Button());
                    desktop.Wait(1); // the popup may not have come
                    EXPECT_FALSE(Popup());
                });
}

TEST_F(GridFilterPopupTest, LeavesTheTableLookingFocused) {
    Table->Site()->SetFocus();
    Open([&](TcxChoiceListBox&) {
        EXPECT_TRUE(Table->IsViewFocused());
        desktop.Key(VK_ESCAPE);
    });
    EXPECT_TRUE(Table->Site()->Focused());
}
