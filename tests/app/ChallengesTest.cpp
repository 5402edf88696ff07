#include "MainWindow.h"

#include "FileNames.h"

#include <random>

static int ChipsOnTable(const TPoker& poker) {
    int sum = 0;
    for (int seat = 1; seat <= SeatCount; ++seat)
        sum += poker.Player(seat).Chips();
    return sum;
}

class TChallengesTest : public TMainWindowTest, public testing::WithParamInterface<const char*> {};

// Somebody plays a whole evening without looking.
TEST_P(TChallengesTest, PlayedByClickingAtRandom) {
    constexpr int Hands = 200;
    const int players = QString(GetParam()).section(' ', 0, 0).toInt();
    const auto start = [] { desktop.ChooseMenu(frmMain->Handle(), {"Game", "New Challenge", GetParam()}); };
    Open();
    start();
    std::mt19937 random(1);
    for (int hand = 0; hand < Hands; ++hand) {
        if (Poker().CountSeatedPlayers() < 2 || !Poker().Player(1).InGame())
            start();
        Click("cmdStartHand");
        while (HumansTurn()) {
            const char* buttons[] = {"cmdFoldHand", "cmdCheckCallHand", "cmdBetRaiseHand"};
            Click(buttons[random() % 3]);
        }
        ASSERT_EQ(Poker().Stage(), hsHandOver);
        ASSERT_EQ(ChipsOnTable(Poker()), 1000 * players);
    }

    const QString fileName = FileName("hand.log");
    desktop.AnswerFile({fileName});
    desktop.ChooseMenu(frmMain->Handle(), {"Game", "Save Hand Log File..."});
    EXPECT_EQ(ReadWholeFile(fileName).count("Hand No: "), Hands);
}

INSTANTIATE_TEST_SUITE_P(All, TChallengesTest,
                         testing::Values("5 Player Ring Game", "10 Player Ring Game", "5 Player Sit and Go",
                                         "10 Player Sit and Go"));
