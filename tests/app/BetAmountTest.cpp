#include "MainWindow.h"

#include "Program.h"
#include "f_info.h"

#include <set>

// A game without a limit against somebody who always calls.
static const QByteArray NoLimit = "[Game]\n"
                                  "LimitType=No Limit\n"
                                  "[GamePlayers]\n"
                                  "Human=Human,Human,1,1000\n"
                                  "Caller=Computer,AlwaysCall,2,1000\n";

class TBetAmountTest : public TMainWindowTest {
protected:
    TBetAmountTest() {
        Open(NoLimit);
        Click("cmdStartHand");
    }

    void Enter(const QString& text) {
        Click("editBetAmount");
        Amount().SelectAllText();
        desktop.Type(text);
    }

    TcxSpinEdit& Amount() { return *Find<TcxSpinEdit>("editBetAmount"); }
    TcxTrackBar& Slider() { return *Find<TcxTrackBar>("tbBetAmount"); }
    QString Raise() { return Button("cmdBetRaiseHand")->Caption(); }
    const TPlayer& Human() { return Poker().Player(1); }
};

TEST_F(TBetAmountTest, SliderAndNumberFollowEachOther) {
    ASSERT_TRUE(HumansTurn());
    ASSERT_TRUE(Slider().Visible() && Slider().Enabled() && Amount().Visible() && Amount().Enabled());
    Slider().SetPosition(70);
    EXPECT_EQ(Amount().Text(), "70");
    EXPECT_EQ(Raise(), "Raise $70");

    Enter("");
    desktop.Key('X', ssCtrl);
    EXPECT_EQ(Slider().Position(), 0);
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Amount().Text(), "70");
    EXPECT_EQ(Slider().Position(), 70);

    Enter("110");
    desktop.Key(VK_UP); // by the bet unit
    EXPECT_EQ(Raise(), "Raise $120");
    const int tableBet = Poker().TableBet();
    Click("cmdBetRaiseHand");
    EXPECT_EQ(Human().HandTotal(), tableBet + 120);
}

TEST_F(TBetAmountTest, ButtonTellsWhatThePlayerCanRaise) {
    ASSERT_EQ(Button("cmdCheckCallHand")->Caption(), "Check");
    const struct {
        const char* Typed;
        const char* Shown;
    } cases[] = {{"50000", "Raise $990"}, {"990", "Raise $990"}, {"11", "Raise $11"}, {"3", "Raise $10"}};
    for (const auto& [typed, shown] : cases) {
        Enter(typed);
        EXPECT_EQ(Raise(), shown) << typed;
    }
}

// The amount comes on top of what is called, however much that is.
TEST_F(TBetAmountTest, AnyRaiseCanBeChosenAfterOthersHaveRaised) {
    Open("[Game]\nLimitType=No Limit\n[GamePlayers]\nMe=Human,Human,1,1000\n"
         "Ann=Computer,AlwaysRaise,2,1000\nBob=Computer,AlwaysRaise,3,1000\nCid=Computer,AlwaysRaise,4,1000\n");
    Click("cmdStartHand");
    ASSERT_EQ(Button("cmdCheckCallHand")->Caption(), "Call $20");
    desktop.Click(Slider().Handle(), {Slider().Width() / 2, 10});
    desktop.Key(VK_HOME);
    EXPECT_EQ(Raise(), "Raise $10");
    desktop.Key(VK_NEXT); // by the bet unit
    desktop.Key(VK_RIGHT);
    EXPECT_EQ(Raise(), "Raise $11");
}

TEST_F(TBetAmountTest, NoNumberRaisesByTheBetUnit) {
    Enter("-");
    EXPECT_EQ(Slider().Position(), 0);
    const int tableBet = Poker().TableBet();
    Click("cmdBetRaiseHand");
    EXPECT_EQ(Human().HandTotal(), tableBet + 10);
}

TEST_F(TBetAmountTest, APartOfADollarIsLeftOut) {
    Enter("20.5");
    EXPECT_EQ(Raise(), "Raise $20");
    const int tableBet = Poker().TableBet();
    Click("cmdBetRaiseHand"); // without a word about what was typed
    EXPECT_EQ(Human().HandTotal(), tableBet + 20);
}

TEST_F(TBetAmountTest, HugeNumberIsAllInAndTheBoardIsDealtOnce) {
    Enter("99,999,999,999");
    EXPECT_EQ(Raise(), "Raise $990");
    desktop.Sounds.clear();
    Click("cmdBetRaiseHand");
    ASSERT_EQ(Poker().Stage(), hsHandOver);
    EXPECT_EQ(Poker().CurrentHand().Pots[1], 2000);

    std::set<QByteArray> dealSounds;
    for (const char* wave : {"deal1", "deal2", "deal3", "deal4"})
        dealSounds.insert(FindResource("waves", wave).value());
    const auto cardsDealt = std::ranges::count_if(
        desktop.Sounds, [&](const QByteArray& wave) { return dealSounds.contains(wave); });
    const int playersShowing = Poker().Player(1).ShowsCards() + Poker().Player(2).ShowsCards();
    EXPECT_EQ(cardsDealt, 5 + playersShowing);
}

TEST_F(TBetAmountTest, AHandIsPlayedWithTheMouseAlone) {
    const TRect thumb = Slider().Layout().Thumb;
    const TPoint grip = thumb.TopLeft() + TPoint{5, 5};
    desktop.Drag(Slider().Handle(), grip, grip + TPoint{60, 0});
    const int bet = Slider().Position();
    EXPECT_GT(bet, 100);
    desktop.Click(Amount().Handle(), {5, 5});
    desktop.Wheel(Amount().Handle(), {5, 5}, 120); // by the bet unit
    EXPECT_EQ(Raise(), "Raise $" + QString::number(bet + 10));
    const int tableBet = Poker().TableBet();
    Click("cmdBetRaiseHand");
    EXPECT_EQ(Human().HandTotal(), tableBet + bet + 10);
    desktop.Click(Slider().Handle(), {Slider().Width() - 4, 10});
    EXPECT_EQ(Raise(), "Raise $" + QString::number(Human().Chips()));
    Click("cmdCheckCallHand");
    EXPECT_EQ(Poker().Stage(), hsTurnBetting);
    Click("cmdFoldHand");
    EXPECT_EQ(Poker().Stage(), hsHandOver);
}

// Its links take the focus from the Tab key and clicks only.
TEST_F(TBetAmountTest, ResultsStayInPlaceWhenTheFieldIsSwitchedOff) {
    for (int i = 0; i < 9; ++i) {
        Click("cmdFoldHand");
        Click("cmdStartHand");
    }
    auto& results = *Find<THTMLViewer>("htmlResults");
    const int place = results.VerticalPosition();
    ASSERT_GT(place, 0);
    Enter("20");
    Click("cmdBetRaiseHand");
    EXPECT_EQ(results.VerticalPosition(), place);
    desktop.Activate(NoWindow);
    desktop.Activate(frmMain->Handle());
    EXPECT_EQ(results.VerticalPosition(), place);
    EXPECT_FALSE(results.ContainsControl(frmMain->ActiveControl()));
}

TEST_F(TBetAmountTest, AHandIsPlayedOnTheKeyboardAlone) {
    desktop.Key(VK_TAB);
    while (!Slider().Focused())
        desktop.Key(VK_TAB);
    desktop.Key(VK_RIGHT);
    desktop.Key(VK_NEXT); // by the bet unit
    EXPECT_EQ(Raise(), "Raise $21");
    desktop.Key('R', ssAlt);
    EXPECT_EQ(Poker().Stage(), hsFlopBetting);
    desktop.Key('C', ssAlt);
    EXPECT_EQ(Poker().Stage(), hsTurnBetting);
    desktop.Key('F', ssAlt);
    EXPECT_EQ(Poker().Stage(), hsHandOver);
    desktop.Key('S', ssAlt);
    EXPECT_TRUE(HumansTurn());
    for (const bool shown : {true, false}) {
        desktop.Key('T', ssAlt);
        EXPECT_EQ(frmInfo->Visible(), shown);
    }
}

// The field is switched off while the others play, and each hand adds a link to the results.
TEST_F(TBetAmountTest, AmountsAreTypedTurnAfterTurn) {
    Click("cmdFoldHand");
    Click("cmdStartHand");
    desktop.Key(VK_TAB);
    desktop.Key(VK_TAB);
    for (const QString amount : {"50", "60"}) {
        desktop.Type(amount);
        EXPECT_EQ(Raise(), "Raise $" + amount);
        desktop.Key('R', ssAlt);
    }
    EXPECT_EQ(Poker().Stage(), hsTurnBetting);
}

// The button says "Raise" as soon as an amount is typed.
TEST_F(TBetAmountTest, ABetIsPlacedByEitherLetterOfItsButton) {
    for (const char letter : {'B', 'R'}) {
        Click("cmdCheckCallHand"); // nobody has bet yet after the next card
        ASSERT_TRUE(Raise().startsWith("Bet $")) << letter;
        Enter("60");
        const int chips = Human().Chips();
        desktop.Key(letter, ssAlt);
        EXPECT_EQ(Human().Chips(), chips - 60) << letter;
    }
}
