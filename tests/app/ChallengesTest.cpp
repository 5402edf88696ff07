#include "MainWindow.h"

#include "FileNames.h"

#include <random>

static int ChipsOnTable(const TPoker& poker) {
    int sum = 0;
    for (int seat = 1; seat <= SeatCount; ++seat)
        sum += poker.Player(seat).Chips();
    return sum;
}

// Somebody plays whole evenings without looking.
TEST_F(TMainWindowTest, ChallengesPlayedByClickingAtRandom) {
    constexpr int Hands = 200;
    const struct {
        const char* Menu;
        int Players;
    } challenges[] = {{"5 Player Ring Game", 5},
                      {"10 Player Ring Game", 10},
                      {"5 Player Sit and Go", 5},
                      {"10 Player Sit and Go", 10}};
    Open();
    std::mt19937 random(1);
    for (const auto& challenge : challenges) {
        const auto start = [&] {
            desktop.ChooseMenu(frmMain->Handle(), {"Game", "New Challenge", challenge.Menu});
        };
        start();
        for (int hand = 0; hand < Hands; ++hand) {
            if (Poker().CountSeatedPlayers() < 2 || !Poker().Player(1).InGame())
                start();
            Click("cmdStartHand");
            while (HumansTurn()) {
                const char* buttons[] = {"cmdFoldHand", "cmdCheckCallHand", "cmdBetRaiseHand"};
                Click(buttons[random() % 3]);
            }
            ASSERT_EQ(Poker().Stage(), hsHandOver);
            ASSERT_EQ(ChipsOnTable(Poker()), 1000 * challenge.Players);
        }
    }

    const QString fileName = FileName("hand.log");
    desktop.AnswerFile({fileName});
    desktop.ChooseMenu(frmMain->Handle(), {"Game", "Save Hand Log File..."});
    EXPECT_EQ(ReadWholeFile(fileName).count("Hand No: "), 4 * Hands);
}
