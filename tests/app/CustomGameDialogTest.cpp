#include "MainWindow.h"

#include "IniFile.h"
#include "Program.h"
#include "Regional.h"
#include "Screen.h"
#include "cxGridBands.h"
#include "cxGridFilterPopup.h"
#include "cxRadioGroup.h"
#include "cxTextEdit.h"
#include "d_customgame.h"

namespace {

// The user puts a game together in the dialog that "New Game" opens. What he does is a list of steps.
class TCustomGameDialogTest : public TMainWindowTest {
protected:
    using TStep = std::function<void()>;

    void Customize(const std::vector<TStep>& steps) {
        for (const TStep& step : steps)
            desktop.Then(step);
        desktop.ChooseMenu(frmMain->Handle(), {"Game", "New Custom Game..."});
        EXPECT_FALSE(dlgCustomGame->Visible());
    }

    template <class T = TWinControl>
    static T* Part(const char* name) {
        return qobject_cast<T*>(dlgCustomGame->FindComponent(name));
    }
    static TcxGridColumn* Column(const char* name) { return Part<TcxGridColumn>(name); }

    // By mouse
    static void ClickAt(const TWinControl& control, const TRect& place) {
        desktop.Click(const_cast<TWinControl&>(control).Handle(),
                      {(place.Left + place.Right) / 2, (place.Top + place.Bottom) / 2});
    }
    static TStep Press(const char* name) {
        return [name] { ClickAt(*Part(name), Part(name)->ClientRect()); };
    }
    static TStep OpenPage(int index) {
        return [index] {
            ClickAt(*dlgCustomGame->pageControl,
                    dlgCustomGame->pageControl->Tabs()->GetVisibleTab(index)->GetVisibleRect());
        };
    }
    static TStep Choose(const char* group, int item) {
        return [=] {
            const auto* radioGroup = Part<TcxRadioGroup>(group);
            for (int i = 0; i < radioGroup->ControlCount(); ++i)
                if (auto* button = qobject_cast<TWinControl*>(radioGroup->Controls(i));
                    radioGroup->IndexOfButton(button) == item)
                    ClickAt(*button, button->ClientRect());
        };
    }
    static TStep ClickCell(int row, const char* column) {
        return [=] {
            const TcxGridTableView& view = *Column(column)->GridView();
            const auto layout = view.Layout();
            ClickAt(*view.Site(),
                    layout->CellBounds(*layout->PlaceOfRow(row), *layout->PlaceOf(Column(column))));
        };
    }
    static constexpr int NewRow = TcxCustomGridRecord::NewItemRow;
    static TStep ClickNavigator(TcxGridTableView* TdlgCustomGame::*view, TcxNavigatorButtonIndex button) {
        return [=] {
            const TcxGridTableView& table = *(dlgCustomGame->*view);
            ClickAt(*table.Site(), table.Navigator().ButtonBounds(button));
        };
    }

    // By keyboard
    static TStep Key(int key, TShiftState shift = {}) {
        return [=] { desktop.Key(key, shift); };
    }
    static TStep Type(const char* text) {
        return [text] { desktop.Type(text); };
    }

    static TStep Expect(const char* what, std::function<bool()> holds) {
        return [=] { EXPECT_TRUE(holds()) << what; };
    }

    TIniFile Settings() const { return TIniFile(FileName("tovrin.dat")); }
    QString Saved(const char* section, const char* key) const {
        return Settings().ReadString(section, key, "none");
    }

    // The game that both users make from nothing
    void ExpectDuel() const {
        EXPECT_EQ(Settings().ReadSection("GamePlayers"), QStringList({"Ann", "Bob"}));
        EXPECT_EQ(Saved("GamePlayers", "Ann"), "Human,,1,300,,,,,,,");
        EXPECT_EQ(Saved("GamePlayers", "Bob"), "Computer,,2,300,,,,,,,");
        EXPECT_EQ(Saved("Game", "GameName"), "Duel");
        EXPECT_EQ(Saved("Game", "GameType"), "Sit and Go");
        EXPECT_EQ(Saved("Game", "SmallBlind"), "25");
        EXPECT_EQ(Saved("GameBlinds", "SmallBlind"), "50");
        EXPECT_EQ(Saved("GameBlinds", "HandCount"), "3");
        EXPECT_TRUE(frmMain->ResultLines().join(' ').contains("Starting new Sit and Go, Duel"));
        EXPECT_EQ(Poker().CountSeatedPlayers(), 2);
    }
    void PlayAndComeBack() {
        Click("cmdStartHand");
        EXPECT_TRUE(HumansTurn());
        CloseForms();
        Open();
        EXPECT_TRUE(frmMain->ResultLines().join(' ').contains("Starting new Sit and Go, Duel"));
        Customize({Expect("the name", [] { return Part<TcxTextEdit>("editGameName")->Text() == "Duel"; }),
                   Expect("two players",
                          [] {
                              return dlgCustomGame->gridviewPlayers->DataController()->StoredRecordCount() ==
                                     2;
                          }),
                   Key(VK_ESCAPE)});
    }
};

} // namespace

TEST_F(TCustomGameDialogTest, MakesAGameByMouse) {
    Open();
    std::vector<TStep> steps = {
        Press("editGameName"),   Key('A', ssCtrl), Type("Duel"), Choose("rgrpGameType", 1),
        Press("editSmallBlind"), Key('A', ssCtrl), Type("25"),   OpenPage(1)};
    const auto add = [&](std::initializer_list<TStep> more) { steps.insert(steps.end(), more); };
    for (int i = 0; i < 10; ++i)
        add({ClickNavigator(&TdlgCustomGame::gridviewPlayers, nbDelete)});
    for (const auto& [name, type, seat] : {std::tuple("Ann", "Human", "1"), {"Bob", "Computer", "2"}})
        add({ClickCell(NewRow, "geditPlayerName"), Type(name), ClickCell(NewRow, "geditPlayerType"),
             Type(type), ClickCell(NewRow, "geditTableSeat"), Type(seat),
             ClickCell(NewRow, "geditTableChips"), Type("300"),
             ClickNavigator(&TdlgCustomGame::gridviewPlayers, nbPost)});
    add({OpenPage(2)});
    for (int i = 0; i < 25; ++i)
        add({ClickNavigator(&TdlgCustomGame::gridviewBlinds, nbDelete)});
    add({ClickCell(NewRow, "geditBlindsSmallBlind"), Type("50"), ClickCell(NewRow, "geditBlindsHandsCount"),
         Type("3"), Press("cmdStartGame")});
    Customize(steps);
    ExpectDuel();
    PlayAndComeBack();
}

TEST_F(TCustomGameDialogTest, MakesAGameByKeyboard) {
    Open();
    std::vector<TStep> steps = {Key(VK_TAB), Type("Duel"), Key(VK_TAB), Key(VK_TAB), Key(VK_RIGHT)};
    const auto add = [&](std::initializer_list<TStep> more) { steps.insert(steps.end(), more); };
    for (int i = 0; i < 7; ++i)
        add({Key(VK_TAB)});
    add({Type("25"), Key(VK_TAB, ssCtrl)});
    for (int i = 0; i < 10; ++i)
        add({Key(VK_DELETE)});
    for (const auto& [name, type, seat] : {std::tuple("Ann", "Human", "1"), {"Bob", "Computer", "2"}})
        add({Key(VK_INSERT), Key(VK_HOME), Type(name), Key(VK_TAB), Type(type), Key(VK_TAB), Key(VK_TAB),
             Type(seat), Key(VK_TAB), Type("300"), Key(VK_RETURN)});
    add({Key(VK_TAB, ssCtrl)});
    for (int i = 0; i < 25; ++i)
        add({Key(VK_DELETE)});
    add({Key(VK_INSERT), Key(VK_TAB), Type("50"), Key(VK_TAB), Key(VK_TAB), Type("3"), Key('S', ssAlt)});
    Customize(steps);
    ExpectDuel();
    PlayAndComeBack();
}

TEST_F(TCustomGameDialogTest, TakesAllThatIsTyped) {
    Open();
    const auto typeInto = [](const char* edit) {
        return std::vector<TStep>{[edit] { Part(edit)->SetFocus(); }, Key('A', ssCtrl), Type("77")};
    };
    const std::vector<TStep> cell = {OpenPage(1), ClickCell(3, "geditTableChips"), Key('A', ssCtrl),
                                     Type("77")};
    const std::vector<TStep> newRow = {OpenPage(2), ClickCell(NewRow, "geditBlindsBigBlind"), Type("77")};
    const struct {
        std::vector<TStep> Typing;
        const char* Section;
        const char* Key;
        const char* Saved;
    } places[] = {{typeInto("editGameName"), "Game", "GameName", "77"},
                  {typeInto("editSmallBlind"), "Game", "SmallBlind", "77"},
                  {cell, "GamePlayers", "Ombrel",
                   "Computer,Advanced,4,77,Average,Passive,Advanced,Average,Passive,Advanced,"},
                  {newRow, "GameBlinds", "BigBlind", ",77"}};
    const std::pair<const char*, TStep> ways[] = {
        {"Enter", Key(VK_RETURN)}, {"letter", Key('S', ssAlt)}, {"mouse", Press("cmdStartGame")}};
    for (const auto& place : places)
        for (const auto& [name, start] : ways) {
            const bool isGrid = place.Section != QString("Game");
            if (isGrid && name == QString("Enter"))
                continue; // it ends the cell
            CloseForms();
            Open("[Game]\n");
            std::vector<TStep> steps = place.Typing;
            steps.push_back(start);
            Customize(steps);
            EXPECT_TRUE(Saved(place.Section, place.Key).endsWith(place.Saved))
                << place.Key << " by " << name << ": " << Saved(place.Section, place.Key).toStdString();
        }
}

// Chips and blinds are whole, so a point or a comma can only separate thousands.
TEST_F(TCustomGameDialogTest, TakesChipsAsTheyWereWritten) {
    for (const auto& [region, text, chips] :
         {std::tuple("en_US", "10,000", "10000"), {"de_DE", "2.500", "2500"}, {"ja_JP", "10,000", "10000"}}) {
        CloseForms();
        SetRegional(TRegionalSettings(QLocale(region)));
        Open("[Game]\n");
        Customize({OpenPage(1), ClickCell(3, "geditTableChips"), Key('A', ssCtrl), Type(text), OpenPage(2),
                   ClickCell(NewRow, "geditBlindsBigBlind"), Type(text), Key('S', ssAlt)});
        EXPECT_TRUE(Saved("GamePlayers", "Ombrel").contains(QString(",4,%1,").arg(chips)))
            << Saved("GamePlayers", "Ombrel").toStdString();
        EXPECT_TRUE(Saved("GameBlinds", "BigBlind").endsWith(QString(",") + chips));
    }
}

// The arrow keys lead through the players in every column.
TEST_F(TCustomGameDialogTest, TakesChipsTypedDownTheColumn) {
    Open();
    Customize({OpenPage(1), ClickCell(1, "geditTableChips"), Key('A', ssCtrl), Type("500"), Key(VK_DOWN),
               Type("600"), Key('S', ssAlt)});
    EXPECT_EQ(Saved("GamePlayers", "Tamsel").section(',', 3, 3), "500");
    EXPECT_EQ(Saved("GamePlayers", "Yelka").section(',', 3, 3), "600");
}

TEST_F(TCustomGameDialogTest, ComesBackForWhatCannotBeRead) {
    Open("[Game]\nGameName=Old\n");
    const auto isOpen = Expect("open at the players", [] {
        return dlgCustomGame->Visible() &&
               dlgCustomGame->pageControl->ActivePage() == dlgCustomGame->tabPlayers;
    });
    // A seat that the table hasn't got
    desktop.Answer(IDOK);
    Customize({OpenPage(1), ClickCell(3, "geditTableSeat"), Key('A', ssCtrl), Type("11"), Key('S', ssAlt),
               isOpen, Press("cmdCancel")});
    // No seat at all, told from another page
    desktop.Answer(IDOK);
    Customize({Key(VK_ESCAPE), Key(VK_ESCAPE), ClickCell(NewRow, "geditPlayerName"), Type("Ann"), OpenPage(0),
               Press("cmdStartGame"), isOpen, Type("3"), Key(VK_RETURN), Press("cmdStartGame")});
    // Hidden by a filter
    desktop.Answer(IDOK);
    Customize({[] {
                   const TcxGridTableView& view = *dlgCustomGame->gridviewPlayers;
                   TcxCustomDataController& data = *view.DataController();
                   data.ChangeValueAt(4, Column("geditTableSeat")->Index(), TVariant::Null());
                   Column("geditPlayerName")
                       ->DataBinding()
                       ->AddFilterCriterion(nullptr, focEqual, "Ann", {}, /*replaceExisting*/ true);
                   data.Filter()->SetActive(true);
                   EXPECT_EQ(data.RowTotal(), 1);
               },
               Key('S', ssAlt), Type("5"), Key('S', ssAlt)});
    EXPECT_TRUE(Saved("GamePlayers", "Felbrin").startsWith("Computer,Advanced,5,"));
    ASSERT_EQ(desktop.MessageBoxes.size(), 3u);
    EXPECT_TRUE(desktop.MessageBoxes[1].Text.contains("Ann"));
    EXPECT_EQ(Saved("GamePlayers", "Ann"), "Out,,3,1000,,,,,,,"); // Yelka sits there
    // More than a game can hold
    desktop.Answer(IDOK);
    Customize({OpenPage(0), Press("editMinBetOne"), Key('A', ssCtrl), Type("3000000000"),
               Press("cmdStartGame"), Press("editMinBetOne"), Key('A', ssCtrl), Type("30"),
               Press("cmdStartGame")});
    EXPECT_EQ(Poker().Settings().MinBetOne, 30);
}

TEST_F(TCustomGameDialogTest, TellsThatTheHumanHasLostHisName) {
    Open("[Game]\n");
    desktop.Answer(IDOK);
    desktop.Answer(IDOK);
    const auto isAtName = Expect("open at the name", [] {
        return dlgCustomGame->Visible() &&
               dlgCustomGame->gridviewPlayers->Controller().FocusedItem() == Column("geditPlayerName");
    });
    Customize({OpenPage(1), ClickCell(0, "geditPlayerName"), Key('A', ssCtrl), Key(VK_DELETE),
               Key('S', ssAlt), isAtName, Type("Tamsel"), Press("cmdStartGame"), isAtName, Type("Ann"),
               Key(VK_RETURN), Press("cmdStartGame")});
    EXPECT_TRUE(Settings().ReadSection("GamePlayers").contains("Ann"));
    EXPECT_EQ(desktop.MessageBoxes.size(), 2u);
}

TEST_F(TCustomGameDialogTest, ShowsWhatAClearedAmountBecame) {
    Open("[Game]\nSmallBlind=50\nBigBlind=100\n");
    Customize({Press("editBigBlind"), Key('A', ssCtrl), Key(VK_DELETE), Key(VK_RETURN)});
    EXPECT_EQ(Poker().BigBlind(), 100);
    Customize(
        {Expect("100", [] { return Part<TcxSpinEdit>("editBigBlind")->Text() == "100"; }), Key(VK_ESCAPE)});
}

TEST_F(TCustomGameDialogTest, ShowsTheBigBlindOfALevelAsSoonAsItIsTold) {
    Open("[Game]\n");
    const auto bigBlind = [](int row) {
        const TcxCustomDataController& data = *dlgCustomGame->gridviewBlinds->DataController();
        return VarToStr(data.ValueAt(row, Column("geditBlindsBigBlind")->Index()));
    };
    Customize({OpenPage(2), ClickCell(NewRow, "geditBlindsSmallBlind"), Type("50"), Key(VK_RETURN),
               ClickNavigator(&TdlgCustomGame::gridviewBlinds, nbPost),
               Expect("twice the small one", [&] { return bigBlind(25) == "100"; }),
               ClickCell(NewRow, "geditBlindsSmallBlind"), Type("60"),
               ClickCell(NewRow, "geditBlindsBigBlind"), Type("90"),
               ClickNavigator(&TdlgCustomGame::gridviewBlinds, nbPost),
               Expect("what was typed", [&] { return bigBlind(26) == "90"; }), Key(VK_ESCAPE)});
}

// The keys of the dialog work from a cell, whatever it has opened.
TEST_F(TCustomGameDialogTest, HearsItsKeysInCells) {
    const auto typeOf = [](int row) {
        const TcxGridTableView& view = *dlgCustomGame->gridviewPlayers;
        return VarToStr(view.DataController()->ValueAt(row, Column("geditPlayerType")->Index()));
    };
    const auto listIsOpen = [](bool open) {
        return Expect(open ? "an open list" : "no list", [open] {
            const TcxCustomEdit* edit = dlgCustomGame->gridviewPlayers->Controller().Editing().Edit();
            return (edit && edit->PopupShown()) == open;
        });
    };
    const TStep atBlinds = Expect(
        "the next page", [] { return dlgCustomGame->pageControl->ActivePage() == dlgCustomGame->tabBlinds; });
    Open("[Game]\n");
    Customize({OpenPage(1), ClickCell(3, "geditPlayerType"), Key('A', ssCtrl), Type("Ou"), listIsOpen(true),
               Key('S', ssAlt)});
    EXPECT_TRUE(Saved("GamePlayers", "Ombrel").startsWith("Out,"));

    Customize({OpenPage(1),
               ClickCell(4, "geditPlayerType"),
               Key('A', ssCtrl),
               Type("Ou"),
               Key(VK_TAB, ssCtrl),
               atBlinds,
               listIsOpen(false),
               Expect("what was typed", [&] { return typeOf(4) == "Out"; }),
               OpenPage(1),
               ClickCell(4, "geditTableChips"),
               Key(VK_TAB, ssCtrl),
               atBlinds,
               OpenPage(1),
               ClickCell(5, "geditPlayerType"),
               Key(VK_RETURN),
               Key(VK_DOWN, ssAlt),
               listIsOpen(true),
               Key(VK_DOWN),
               Key(VK_RETURN),
               Key(VK_RETURN),
               Expect("the next one", [&] { return typeOf(5) == "Out"; }),
               Key('C', ssAlt)});
}

TEST_F(TCustomGameDialogTest, DropsDownInAHalfTypedPlayer) {
    Open("[Game]\n");
    const auto count = [] { return dlgCustomGame->gridviewPlayers->DataController()->StoredRecordCount(); };
    Customize(
        {OpenPage(1), ClickCell(NewRow, "geditPlayerName"), Type("Ann"), Key(VK_DOWN, ssAlt),
         Expect("still new", [&] { return count() == 10; }), Key(VK_TAB), Key(VK_DOWN, ssAlt),
         Expect("its list",
                [] {
                    const auto* edit = dlgCustomGame->gridviewPlayers->Controller().Editing().Edit();
                    return edit && edit->PopupShown();
                }),
         Key(VK_ESCAPE),
         Expect("still being typed",
                [] { return dlgCustomGame->gridviewPlayers->DataController()->Editing().InEditState(); }),
         Key(VK_ESCAPE), Key('C', ssAlt)});
}

// What the table hides still plays.
TEST_F(TCustomGameDialogTest, FiltersThePlayers) {
    Open("[Game]\n");
    const auto layout = [] { return dlgCustomGame->gridviewPlayers->Layout(); };
    const auto clickTable = [](const TRect& place) {
        ClickAt(*dlgCustomGame->gridviewPlayers->Site(), place);
    };
    const auto openList = [=](const char* column) -> TStep {
        return [=] { clickTable(layout()->PlaceOf(Column(column))->Header.FilterButton); };
    };
    const auto choose = [](const char* text) -> TStep {
        return [=] {
            const TcxChoiceListBox& list = *static_cast<TcxGridFilterPopup*>(Screen().ActiveForm())->List();
            ClickAt(list, list.ItemRect(list.Items()->IndexOf(text)));
        };
    };
    const auto expectRows = [](int count, const char* filter) {
        return Expect(filter, [=] {
            const TcxCustomDataController& data = *dlgCustomGame->gridviewPlayers->DataController();
            return data.RowTotal() == count && data.Filter()->BuildCaption() == filter;
        });
    };
    Customize({OpenPage(1), openList("geditPlayerType"), choose("Computer"),
               expectRows(9, "(Type = Computer)"), [=] { clickTable(layout()->FilterActivateButton); },
               expectRows(10, "(Type = Computer)"), [=] { clickTable(layout()->FilterCloseButton); },
               expectRows(10, ""), openList("geditTableChips"), choose("(Custom...)"),
               Type("is greater than"), Key(VK_TAB), Type("5000"), Key(VK_RETURN),
               expectRows(0, "(Chips > 5000)"), Key('S', ssAlt)});
    EXPECT_EQ(Settings().ReadSection("GamePlayers").size(), 10);
}

TEST_F(TCustomGameDialogTest, TurnsPagesByKeyboardWheneverItOpens) {
    Open();
    const auto isAt = [](int page) {
        return Expect("its page",
                      [page] { return dlgCustomGame->pageControl->ActivePage()->PageIndex() == page; });
    };
    int page = 0;
    for (const TStep& end : {Press("cmdCancel"), Press("cmdStartGame"), Key('S', ssAlt), Key(VK_ESCAPE)}) {
        page = (page + 1) % 3;
        Customize({Key(VK_TAB, ssCtrl), isAt(page), end});
        Customize({Press("cmdCancel")});
    }
}

TEST_F(TCustomGameDialogTest, StartsAGameThatCannotBeSaved) {
    Open();
    SetProgram(FileName("missing/tovrin"), {});
    desktop.Answer(IDOK);
    Customize({Press("editGameName"), Key('A', ssCtrl), Type("Duel"), Press("editSmallBlind"),
               Key('A', ssCtrl), Type("25"), Press("cmdStartGame")});
    ASSERT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_TRUE(desktop.MessageBoxes[0].Text.contains("wasn't saved"));
    EXPECT_TRUE(frmMain->ResultLines().join(' ').contains("Starting new Ring Game, Duel"));
    EXPECT_EQ(Poker().SmallBlind(), 25);
}

TEST_F(TCustomGameDialogTest, LeavesTheGameAloneWhenCancelled) {
    Open();
    Click("cmdStartHand");
    Click("cmdFoldHand");
    const int chips = Poker().Player(2).Chips() + Poker().Player(3).Chips();
    const QStringList results = frmMain->ResultLines();
    const auto name = [] { return Part<TcxTextEdit>("editGameName")->Text(); };
    Customize({Press("editGameName"), Key(VK_END), Type("!"), Press("cmdCancel")});
    EXPECT_EQ(Poker().Player(2).Chips() + Poker().Player(3).Chips(), chips);
    EXPECT_EQ(frmMain->ResultLines(), results);
    EXPECT_EQ(Settings().ReadSection("Game"), QStringList());
    Customize({Expect("what was typed", [&] { return name() == "Custom!"; }), Key(VK_ESCAPE)});
}

TEST_F(TCustomGameDialogTest, SavesBlindsWhateverTheOrderOfTheirColumns) {
    Open();
    Customize({OpenPage(2),
               [] {
                   desktop.Drag(dlgCustomGame->gridviewBlinds->Site()->Handle(), {100, 10}, {10, 10});
               },
               Expect("another order",
                      [] {
                          return Column("geditBlindsSmallBlind")->Index() <
                                 Column("geditBlindsRoundNo")->Index();
                      }),
               Press("cmdStartGame")});
    EXPECT_TRUE(Saved("GameBlinds", "RoundNo").startsWith("1,2,3,"));
    EXPECT_TRUE(Saved("GameBlinds", "Anti").startsWith("0,0,0,"));
    EXPECT_TRUE(Saved("GameBlinds", "SmallBlind").startsWith("5,10,20,"));
}

TEST_F(TCustomGameDialogTest, GeneratesBlindsAndPlayers) {
    Open();
    Customize({Press("editSmallBlind"), Key('A', ssCtrl), Type("25"), Press("editBigBlind"), Key('A', ssCtrl),
               Type("50"), Press("cmdGenerateBlinds"), OpenPage(1), Key(VK_TAB), Key(VK_DELETE),
               Press("cmdGenerateDefaultPlayers"), Press("cmdStartGame")});
    EXPECT_TRUE(Saved("GameBlinds", "SmallBlind").startsWith("25,50,100,200,300,400,500,1000,2000,"));
    EXPECT_TRUE(Saved("GameBlinds", "BigBlind").startsWith("50,100,200,"));
    EXPECT_EQ(Settings().ReadSection("GamePlayers").size(), 10);
    EXPECT_EQ(Poker().CountSeatedPlayers(), 9);
}

TEST_F(TCustomGameDialogTest, ShowsTheBlindsAsATable) {
    Open();
    Customize(
        {OpenPage(2),
         [] {
             const auto layout = dlgCustomGame->gridviewBlinds->Layout();
             std::vector<int> edges;
             for (const char* name : {"geditBlindsRoundNo", "geditBlindsSmallBlind", "geditBlindsBigBlind",
                                      "geditBlindsHandsCount", "geditBlindsSmallestChipValue"})
                 edges.push_back(layout->PlaceOf(Column(name))->Header.Bounds.Right - layout->Bounds.Left);
             EXPECT_EQ(edges, std::vector({88, 181, 281, 399, 531}));
             EXPECT_EQ(layout->Header.Height(), 26);
             EXPECT_EQ(layout->MaxLeftPos(), 0);
             EXPECT_FALSE(layout->PlaceOf(Column("geditBlindsAnte")));
             const TcxCustomDataController& data = *dlgCustomGame->gridviewBlinds->DataController();
             for (const int row : {0, 1, 24})
                 EXPECT_EQ(data.FillRowInfo(row).RecordIndex, row);
         },
         Key(VK_ESCAPE)});
}

TEST_F(TCustomGameDialogTest, LeadsThroughThePlayers) {
    Open();
    const auto clickHeader = [](const char* column, TShiftState shift) {
        return [=] {
            const TcxGridTableView& view = *dlgCustomGame->gridviewPlayers;
            const TRect header = view.Layout()->PlaceOf(Column(column))->Header.Bounds;
            desktop.Click(view.Site()->Handle(), {header.Left + 15, (header.Top + header.Bottom) / 2}, mbLeft,
                          shift);
        };
    };
    const auto expectOrder = [](TcxDataSortOrder name, TcxDataSortOrder seat) {
        return [=] {
            EXPECT_EQ(Column("geditPlayerName")->SortOrder(), name);
            EXPECT_EQ(Column("geditTableSeat")->SortOrder(), seat);
        };
    };
    std::vector<TStep> steps = {OpenPage(1), expectOrder(soNone, soAscending)};
    const struct {
        const char* Header;
        TShiftState Shift;
        TcxDataSortOrder Name, Seat;
    } clicks[] = {{"geditTableSeat", {}, soNone, soDescending},
                  {"geditTableSeat", {}, soNone, soAscending},
                  {"geditPlayerName", {}, soAscending, soNone},
                  {"geditTableSeat", ssShift, soAscending, soAscending},
                  {"geditPlayerName", ssCtrl, soNone, soAscending}};
    for (const auto& click : clicks)
        steps.insert(steps.end(),
                     {clickHeader(click.Header, click.Shift), expectOrder(click.Name, click.Seat)});

    steps.insert(steps.end(), {ClickCell(0, "geditPlayerName"), Key(VK_ESCAPE)});
    for (int i = 0; i <= PlayerFieldCount; ++i)
        steps.insert(steps.end(), {[i] {
                                       const TcxGridTableView& view = *dlgCustomGame->gridviewPlayers;
                                       const int last = PlayerFieldCount - 1;
                                       EXPECT_EQ(view.Controller().FocusedItem(),
                                                 view.Items()[std::min(i, last)]);
                                   },
                                   Key(VK_TAB)});
    steps.push_back(Key(VK_ESCAPE));
    Customize(steps);
}

TEST_F(TCustomGameDialogTest, ScrollsWithTheWheelAndChangesNoSeat) {
    Open();
    Customize({OpenPage(1), ClickCell(3, "geditTableSeat"),
               [] {
                   TcxCustomEdit* edit = dlgCustomGame->gridviewPlayers->Controller().Editing().Edit();
                   ASSERT_TRUE(edit);
                   desktop.Wheel(edit->Handle(), {5, 5}, 120);
               },
               Press("cmdStartGame")});
    EXPECT_TRUE(Saved("GamePlayers", "Ombrel").startsWith("Computer,Advanced,4,"));
}

TEST_F(TCustomGameDialogTest, ShowsThePlayersInBands) {
    Open();
    Customize({OpenPage(1),
               [] {
                   std::vector<std::pair<QString, int>> bands;
                   for (const TcxGridBandPlace& place : dlgCustomGame->gridviewPlayers->Layout()->Bands)
                       bands.emplace_back(qobject_cast<TcxGridBand*>(place.Band)->Caption(), place.Width());
                   EXPECT_EQ(bands, (std::vector<std::pair<QString, int>>{{"Player", 90 + 85 + 100},
                                                                          {"Table", 65 + 70},
                                                                          {"Pre-Flop", 100 + 125 + 100},
                                                                          {"Post-Flop", 100 + 125 + 100},
                                                                          {"Extra", 150}}));
               },
               Key(VK_ESCAPE)});
}
