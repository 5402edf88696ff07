#include "MainWindow.h"

#include "Application.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "f_debug.h"
#include "f_info.h"

TEST_F(TMainWindowTest, StartsTheRingGameWithoutSettings) {
    Open();
    const QStringList lines = {
        "Starting new Ring Game, Ring Game \"Welcome to Vantrel Vadov Iver'id\"",
        "<BR>",
        "Good luck!",
        "<A NAME=\"end\"></A><BR>",
    };
    EXPECT_EQ(frmMain->ResultLines(), lines);
    for (int seat = 1; seat <= SeatCount; ++seat)
        EXPECT_EQ(TextAt(Table.ChipsX[seat], Table.ChipsY[seat]), "$1000");
    EXPECT_TRUE(Button("cmdStartHand")->Enabled());
    for (const char* action : {"cmdFoldHand", "cmdCheckCallHand", "cmdBetRaiseHand"})
        EXPECT_FALSE(Button(action)->Enabled());
    EXPECT_FALSE(Button("cmdExtra")->Visible());
}

// The labels' and the empty places' own green must not show.
TEST_F(TMainWindowTest, FeltIsOneGreenUnderSeatsAndBoard) {
    Open();
    const auto* background = Find<TImage>("imgBackground");
    const QImage picture = background->Picture()->Bitmap()->Image();
    const auto expectGreen = [&](int x, int y, int width, int height) {
        for (int row = y; row < y + height; ++row)
            for (int column = x; column < x + width; ++column)
                ASSERT_EQ(picture.pixelColor(column - background->Left(), row - background->Top()),
                          QColor(0, 128, 0))
                    << column << ", " << row;
    };
    for (int seat = 1; seat <= SeatCount; ++seat) {
        const int top = std::min(Table.NameY[seat], Table.ActionY[seat]);
        const int bottom = std::max(Table.NameY[seat], Table.ActionY[seat]) + 18;
        expectGreen(Table.NameX[seat], top, Table.SeatWidth(), bottom - top);
    }
    expectGreen(Table.PotX[1], Table.BoardY[1], Table.BoardX[5] + Table.CardWidth - Table.PotX[1],
                Table.CardHeight + 22);
}

TEST_F(TMainWindowTest, KeepsTheSizeThatItsButtonsNeed) {
    Open();
    const auto expectWhole = [] {
        EXPECT_EQ(frmMain->Width(), 600);
        EXPECT_EQ(frmMain->Height(), 440);
    };
    frmMain->SetBounds(0, 0, 300, 200);
    expectWhole();
    desktop.MoveWindow(frmMain->Handle(), {100, 100, 400, 300}); // by its edge
    expectWhole();
    InitCardTable(Table, Find<TPanel>("pnlTable")->ClientRect().Size());
    EXPECT_GE(std::min(Table.ActionFontSize, Table.MarkerFontSize), 5) << "can't be read";
}

TEST_F(TMainWindowTest, DrawsTheTableAsLargeAsItFits) {
    TSystemMetrics metrics = Metrics();
    metrics.Monitors = {{{0, 0, 800, 600}, {0, 0, 800, 570}}};
    SetMetrics(metrics);
    Open();
    EXPECT_EQ(frmMain->Height(), 570);
    auto* panel = Find<TPanel>("pnlTable");
    const auto expectFitting = [&] {
        InitCardTable(Table, panel->ClientRect().Size());
        for (int seat = 1; seat <= SeatCount; ++seat) {
            EXPECT_EQ(CardAt(Table.Card2X[seat], Table.Card2Y[seat]).height(), Table.CardHeight);
            EXPECT_LT(Table.NameY[seat] + 18, panel->ClientHeight());
        }
        for (int i = 0; i < panel->ControlCount(); ++i) {
            const auto* label = qobject_cast<TLabel*>(panel->Controls(i));
            EXPECT_TRUE(!label || label->Caption() != "Me" || label->Width() == Table.SeatWidth());
        }
        const int middle = panel->Width() / 2;
        EXPECT_EQ(desktop.Pixel(panel->Handle(), {middle, 0}), desktop.Pixel(panel->Handle(), {1, 0}))
            << "frame";
    };
    expectFitting();
    EXPECT_LT(Table.CardHeight, 64);

    desktop.MoveWindow(frmMain->Handle(), {0, 0, 1600, 985}); // on a larger screen
    expectFitting();
    EXPECT_GT(Table.CardHeight, 100);

    desktop.MoveWindow(frmMain->Handle(), {0, 0, 1600, 965}); // with the same fonts
    expectFitting();
}

TEST_F(TMainWindowTest, NewGameClearsTheOldOne) {
    UseTestFont(false); // in which all digits look alike
    Open();
    const auto start = [](const char* game) {
        desktop.ChooseMenu(frmMain->Handle(), {"Game", "New Challenge", game});
    };
    const auto* round = Find<TPanel>("pnlTourneyRounds");
    EXPECT_EQ(TextAt(Table.NameX[1], Table.NameY[1]), "Me");
    EXPECT_FALSE(round->Visible());

    start("5 Player Sit and Go");
    EXPECT_TRUE(round->Visible());
    EXPECT_EQ(Find<TPanel>("pnlNextIncrease")->Caption(), "Next: 0/10");
    Click("cmdShowStats");
    const QImage noHands = desktop.Picture(frmInfo->Handle());
    desktop.Key('S', ssAlt); // the table still has the keyboard
    EXPECT_TRUE(HumansTurn());
    while (HumansTurn())
        Click("cmdFoldHand");
    EXPECT_NE(desktop.Picture(frmInfo->Handle()), noHands);

    start("10 Player Ring Game");
    EXPECT_EQ(TextAt(Table.NameX[1], Table.NameY[1]), "Me");
    EXPECT_FALSE(round->Visible());
    EXPECT_EQ(desktop.Picture(frmInfo->Handle()), noHands);

    start("5 Player Sit and Go");
    EXPECT_LT(round->Left(), Find<TPanel>("pnlNextIncrease")->Left());
    EXPECT_LT(Find<TPanel>("pnlNextIncrease")->Left(), Find<TPanel>("pnlBlinds")->Left());
}

TEST_F(TMainWindowTest, ShowsLargeBlindsWhole) {
    UseTestFont(false);
    Open("[Game]\nGameType=Sit and Go\n[GameBlinds]\nRoundNo=1\nSmallBlind=5000000\nBigBlind=10000000\n");
    auto* blinds = Find<TPanel>("pnlBlinds");
    EXPECT_EQ(blinds->Caption(), "Blinds: 5000000-10000000");
    EXPECT_GT(blinds->Width(), blinds->Canvas().TextWidth(blinds->Caption()));
}

// Ten players with different stacks, all of them in.
TEST_F(TMainWindowTest, ManySidePotsKeepAwayFromTheSeats) {
    UseTestFont(false);
    QByteArray players = "[Game]\nLimitType=No Limit\n[GamePlayers]\nMe=Human,Human,1,100000000\n";
    for (int seat = 2; seat <= SeatCount; ++seat)
        players += "P" + QByteArray::number(seat) + "=Computer,AlwaysCall," + QByteArray::number(seat) + "," +
                   QByteArray::number(1234567 * seat) + "\n";
    Open(players);
    Click("cmdStartHand");
    Find<TcxSpinEdit>("editBetAmount")->SetText("100000000");
    Click("cmdBetRaiseHand");
    ASSERT_GT(Poker().CurrentHand().Pots[10], 0);
    for (int seat = 1; seat <= SeatCount; ++seat)
        EXPECT_EQ(TextAt(Table.ChipsX[seat], Table.ChipsY[seat]),
                  '$' + QString::number(Poker().Player(seat).Chips()));

    const auto* panel = Find<TPanel>("pnlTable");
    for (int i = 0; i < panel->ControlCount(); ++i) {
        const auto* pots = qobject_cast<TLabel*>(panel->Controls(i));
        if (!pots || !pots->Caption().endsWith("sidepots"))
            continue;
        EXPECT_LT(pots->Left() + pots->Width(), Table.ActionX[6]);
        EXPECT_LE(pots->Top() + pots->Height(), Table.ActionY[8]);
        return;
    }
    FAIL() << "no side pots";
}

TEST_F(TMainWindowTest, PlaysTheFirstHandUpToTheHuman) {
    Open();
    Click("cmdStartHand");

    const char* actions[] = {"*",        "Blind $5", "Blind $10", "Raise $20", "Raise $30",
                             "Call $30", "Call $30", "Call $30",  "Call $30",  "Call $30"};
    for (int seat = 1; seat <= SeatCount; ++seat)
        EXPECT_EQ(TextAt(Table.ActionX[seat], Table.ActionY[seat]), actions[seat - 1]);
    EXPECT_EQ(Poker().CurrentHand().Pots[1], 215);
    EXPECT_EQ(Button("cmdFoldHand")->Caption(), "Fold");
    EXPECT_EQ(Button("cmdCheckCallHand")->Caption(), "Call $30");
    EXPECT_EQ(Button("cmdBetRaiseHand")->Caption(), "Raise $10");
    EXPECT_FALSE(Button("cmdNewGame")->Enabled());
    EXPECT_FALSE(Find<TMenuItem>("menuChallenge")->Enabled());
    EXPECT_EQ(TextAt(Table.NameX[1], Table.NameY[1]), "Me");
}

TEST_F(TMainWindowTest, ShowsEachHandAsThePlayerMaySeeIt) {
    Open();
    const TCardFaces faces(Table);
    const auto face = [&](const QString& name) { return faces.Find(name)->Image(); };
    Click("cmdStartHand");
    const TCard own = Poker().Player(1).Cards()[2];
    EXPECT_EQ(CardAt(Table.Card2X[1], Table.Card2Y[1]), face(QString::fromStdString(CardToText(own))));
    EXPECT_EQ(CardAt(Table.Card1X[2], Table.Card1Y[2]), face("background"));

    Click("cmdFoldHand");
    EXPECT_EQ(Poker().Stage(), hsHandOver);
    EXPECT_EQ(CardAt(Table.Card1X[1], Table.Card1Y[1]), face("blank"));
    EXPECT_TRUE(Button("cmdStartHand")->Enabled());
}

TEST_F(TMainWindowTest, OnlyTheWinnerIsHighlightedAfterAFold) {
    Open("[GamePlayers]\nMe=Human,Human,1,1000\nAnn=Computer,AlwaysCall,2,1000\n");
    const auto remark = [&](int seat) { return TextAt(Table.RemarkX[seat], Table.RemarkY[seat]); };
    const QImage felt = CardAt(Table.Card1X[1], Table.Card1Y[1]);
    Click("cmdStartHand");
    EXPECT_EQ(remark(1), "?");
    Click("cmdCheckCallHand"); // else Ann has won nothing of his
    Click("cmdFoldHand");
    EXPECT_EQ(remark(1), "");
    EXPECT_EQ(CardAt(Table.Card1X[1], Table.Card1Y[1]), felt);
    EXPECT_EQ(remark(2), "!WINNER!");
}

TEST_F(TMainWindowTest, RaisingIsOffWhenNoRaiseIsLeft) {
    const struct {
        int ShortStacks; // each all-in counts as a raise
        bool SomebodyCanAnswer;
        bool CanRaise;
    } cases[] = {{3, true, true}, {4, true, false}, {3, false, false}};
    for (const auto& [shortStacks, somebodyCanAnswer, canRaise] : cases) {
        QByteArray players = "[Game]\nLimitType=No Limit\n[GamePlayers]\nMe=Human,Human,1,1000\n";
        for (int seat = 2; seat < 2 + shortStacks; ++seat)
            players += QByteArray("P%1=Computer,AlwaysCall,%1,4\n").replace("%1", QByteArray::number(seat));
        if (somebodyCanAnswer)
            players += "Ann=Computer,AlwaysCall,10,1000\n";
        Open(players);
        Click("cmdStartHand");
        ASSERT_TRUE(HumansTurn());
        for (const char* name : {"cmdBetRaiseHand", "tbBetAmount", "editBetAmount"})
            EXPECT_EQ(Find<TControl>(name)->Enabled(), canRaise) << name << ", " << shortStacks;
        Click("cmdCheckCallHand");
        EXPECT_EQ(Poker().Player(1).HandTotal(), 4);
        CloseForms();
    }
}

TEST_F(TMainWindowTest, ShowStatsIsReleasedWithItsWindow) {
    Open();
    for (int round = 0; round < 2; ++round) {
        Click("cmdShowStats");
        ASSERT_TRUE(frmInfo->Visible());
        frmMain->BringToFront();
        EXPECT_EQ(ChildWindows(NoWindow).back(), frmInfo->Handle()); // in front of the table
        desktop.CloseWindow(frmInfo->Handle());
        EXPECT_FALSE(Button("cmdShowStats")->Down());
    }
}

TEST_F(TMainWindowTest, LongNamesLeaveRoomForTheirNeighbours) {
    QByteArray players = "[GamePlayers]\n";
    for (int seat = 1; seat <= SeatCount; ++seat)
        players += "Player with a long name " + QByteArray::number(seat) + "=Computer,Easy," +
                   QByteArray::number(seat) + ",1000\n";
    Open(players);

    std::vector<TRect> names; // and the markers beside them
    const auto* panel = Find<TPanel>("pnlTable");
    for (int i = 0; i < panel->ControlCount(); ++i) {
        const auto* label = qobject_cast<TLabel*>(panel->Controls(i));
        if (label && label->Visible() && std::ranges::count(Table.NameY, label->Top()) > 0)
            names.push_back(label->BoundsRect());
    }
    EXPECT_EQ(names.size(), SeatCount + 3u);
    for (size_t i = 0; i < names.size(); ++i)
        for (size_t j = 0; j < i; ++j)
            EXPECT_TRUE(names[i].Intersected(names[j]).Empty());
}

TEST(CardFaces, RedTenOfHearts) {
    UseTestFont(false);
    TCardTable table;
    InitCardTable(table);
    const TCardFaces faces(table);
    const QImage ten = faces.Find("10h")->Image();
    ASSERT_EQ(ten.size(), QSize(52, 64));
    const auto redPixels = [&](const QRect& part) {
        int count = 0;
        for (int y = part.top(); y <= part.bottom(); ++y)
            for (int x = part.left(); x <= part.right(); ++x)
                count += ten.pixelColor(x, y) == Qt::red;
        return count;
    };
    EXPECT_GT(redPixels({5, 3, 20, 22}), 40);  // the number
    EXPECT_GT(redPixels({26, 3, 20, 26}), 80); // the heart
    EXPECT_EQ(faces.Find("1h"), nullptr);
}

TEST(CardFaces, BordersGrowWithTheCards) {
    const auto border = [](double scale) {
        TCardTable table;
        InitCardTable(table, {int(760 * scale), int(402 * scale)});
        const QImage ace = TCardFaces(table).Find("As")->Image();
        int width = 0;
        while (ace.pixelColor(width, ace.height() * 3 / 4) == Qt::black)
            ++width;
        return width;
    };
    EXPECT_GT(border(3), 2 * border(1));
    EXPECT_GT(border(.49), 0) << "in the smallest window it leaves the card's edge out";
}

TEST_F(TMainWindowTest, SecondClickStartsNoSecondHand) {
    Open();
    desktop.Then([this] { Click("cmdStartHand"); }); // while the cards are shuffled
    Click("cmdStartHand");
    EXPECT_EQ(Poker().HandsPlayed(), 1);
    EXPECT_TRUE(HumansTurn());
}

TEST_F(TMainWindowTest, NeedsTwoPlayers) {
    Open("[GamePlayers]\nHuman=Human,Human,1,1000\n");
    desktop.Answer(IDOK);
    Click("cmdStartHand");
    ASSERT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_EQ(desktop.MessageBoxes[0].Text, "Not enought players!");
    EXPECT_EQ(Poker().HandsPlayed(), 0);
}

TEST_F(TMainWindowTest, EndsWhenTheHandStops) {
    for (const bool byDesktop : {false, true}) {
        Open();
        qint64 end = 0;
        desktop.Then([&] {
            if (byDesktop)
                desktop.CloseWindow(frmMain->Handle());
            else
                Click("cmdQuit");
            end = desktop.Clock.Milliseconds();
        });
        Click("cmdStartHand");
        EXPECT_TRUE(HumansTurn()) << "the hand goes on to the human's turn";
        EXPECT_EQ(desktop.Clock.Milliseconds(), end) << "and keeps nobody waiting";
        Application().Run(); // returns at once
        ResetQuit();
        CloseForms();
    }
}

TEST_F(TMainWindowTest, DebugWindowFollowsTheBetting) {
    Open("[GamePlayers]\n"
         "Me=Human,Human,1,1000\n"
         "Ann=Computer,AlwaysCall,2,1000\n"
         "Bob=Computer,AlwaysCall,3,1000\n"
         "Carl=Computer,AlwaysCall,4,1000\n",
         {"EXTRA"});
    ASSERT_TRUE(Button("cmdExtra")->Visible());
    desktop.AnswerPopup({"Show Debug Info"});
    Click("cmdExtra");
    ASSERT_TRUE(frmDebug->Visible());

    QString last;
    int rounds = 0;
    for (Click("cmdStartHand"); HumansTurn(); Click("cmdCheckCallHand")) {
        const QString shown = frmDebug->pnlHTML->DocumentSource();
        EXPECT_NE(shown, last) << "betting round " << Poker().BettingRound();
        last = shown;
        ++rounds;
    }
    EXPECT_EQ(rounds, 4);
}
