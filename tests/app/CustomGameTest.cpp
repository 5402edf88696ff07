#include "CustomGame.h"

#include "FileNames.h"
#include "ScriptDesktop.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

class TCustomGameTest : public testing::Test {
protected:
    TIniFile File(const QByteArray& content) const {
        const QString name = Folder_.filePath("game.dat");
        WriteWholeFile(name, content);
        return TIniFile(name);
    }
    // As the file has the game after it has been read, changed and written.
    template <class F>
    TIniFile Rewritten(const QByteArray& content, F change) const {
        TIniFile file = File(content);
        TCustomGame game = ReadCustomGame(file);
        change(game);
        game.Complete();
        WriteCustomGame(file, game);
        return file;
    }

private:
    QTemporaryDir Folder_;
};

QStringList Player(const QString& name, const QString& type, const QString& seat,
                   const QString& chips = "500") {
    return {name, type, "Novice", seat, chips, "", "", "", "", "", "", "A friend"};
}

QString Column(const TFieldRows& rows, int field) {
    QStringList texts;
    for (const QStringList& row : rows)
        texts << row[field];
    return texts.join(',');
}

} // namespace

TEST_F(TCustomGameTest, BeginsWithTheUsualOne) {
    const TCustomGame game = ReadCustomGame(File(""));
    EXPECT_EQ(VarToStr(game.Setting(QLatin1String("GameName"))), "Custom");
    EXPECT_EQ(game.Players.size(), 10u);
    EXPECT_EQ(game.Players[9].join(','),
              "Zarvo,Computer,Advanced,10,1000,Loose,Passive,Advanced,Loose,Passive,Advanced,");
    EXPECT_EQ(game.Blinds.size(), 25u);
    EXPECT_EQ(game.Blinds[0].join(','), "1,0,5,10,10,1");
    EXPECT_EQ(game.Blinds[24].join(','), "25,0,240,480,10,1");
}

TEST_F(TCustomGameTest, ReadsWhatOthersHaveWritten) {
    const TCustomGame game = ReadCustomGame(File("[Game]\nGameType=Tourney\nTableSize=11\nSmallBlind=x\n"
                                                 "[GamePlayers]\nAnn=Human,Human,first,$10\nBob=\n"
                                                 "[GameBlinds]\nRoundNo=1,2,3\nAnti=0\nSmallBlind=5,ten\n"
                                                 "BigBlind=10,20,30,40\nHandCount=\n"));
    EXPECT_EQ(VarToStr(game.Setting(QLatin1String("GameType"))), "Sit and Go");
    EXPECT_EQ(VarToStr(game.Setting(QLatin1String("TableSize"))), "10");
    EXPECT_EQ(VarToStr(game.Setting(QLatin1String("SmallBlind"))), "5");
    EXPECT_EQ(game.Players, TFieldRows({{"Ann", "Human", "Human", "", "16", "", "", "", "", "", "", ""},
                                        {"Bob", "", "", "", "", "", "", "", "", "", "", ""}}));
    EXPECT_EQ(game.Blinds, TFieldRows({{"1", "0", "5", "10", "", "1"},
                                       {"2", "", "", "20", "", "1"},
                                       {"3", "", "", "30", "", "1"}}));
}

TEST_F(TCustomGameTest, SeatsOnePlayerOnEachPlace) {
    const TIniFile file = Rewritten("[Game]\nTableSize=6\n[Speed]\nDelayDeal=5\n", [](TCustomGame& game) {
        game.Players = {Player("Ann", "Human", "4"),    Player("Bob", "Out", "5"),
                        Player("Cid", "Computer", "4"), Player("Dot", "Computer", "5"),
                        Player("Eve", "Computer", "0"), Player("Fay", "Computer", "7"),
                        Player("", "Out", "6"),         Player("Gus", "", "6", "")};
    });
    const QString friendly = ",,,,,,,A friend";
    const std::pair<const char*, QString> players[] = {
        {"Ann", "Human,Novice,4,500"},    {"Bob", "Out,Novice,5,500"}, {"Cid", "Out,Novice,4,500"},
        {"Dot", "Computer,Novice,5,500"}, {"Eve", "Out,Novice,0,500"}, {"Fay", "Out,Novice,7,500"},
        {"Gus", "Computer,Novice,6,1000"}};
    EXPECT_EQ(file.ReadSection("GamePlayers").size(), std::ssize(players));
    for (const auto& [name, line] : players)
        EXPECT_EQ(file.ReadString("GamePlayers", name, {}), line + friendly);
    EXPECT_EQ(file.ReadInteger("Speed", "DelayDeal", 0), 5);
}

TEST_F(TCustomGameTest, NeedsANameATypeAndASeatForEachPlayer) {
    const struct {
        QStringList Player; // after Ann and an empty line
        TPlayerField Field;
        int GoesTo;
        const char* Told;
    } cases[] = {{Player("Bob", "Computer", ""), pfSeat, 2, "Bob has no seat"},
                 {Player("Bob", "Me", "2"), pfType, 2, "Bob has the unknown type \"Me\""},
                 {Player(" ", "Human", "2"), pfName, 2, "has no name"},
                 {Player("", "", "", ""), pfName, 2, "has no name"}, // but a model
                 {Player("ann", "Computer", "2"), pfName, 0, "two players called ann"}};
    for (const auto& c : cases) {
        TCustomGame game = ReadCustomGame(File(""));
        game.Players = {Player("Ann", "Human", "1"), QStringList(PlayerFieldCount), c.Player};
        try {
            game.Complete();
            ADD_FAILURE() << c.Told;
        } catch (const EPlayerIncomplete& error) {
            EXPECT_EQ(error.Player, c.GoesTo);
            EXPECT_EQ(error.Field, c.Field);
            EXPECT_TRUE(error.Message().contains(c.Told)) << error.Message().toStdString();
        }
    }
}

TEST_F(TCustomGameTest, KeepsFieldsAndLinesApart) {
    const struct {
        const char* Typed;
        const char* Kept; // null: nothing
    } names[] = {{"A,B", "A B"},        {"a=b", "a b"}, {"[Speed]", "Speed]"}, {"; no comment", "no comment"},
                 {" ,[;[x", "x"},       {",", nullptr}, {"[", nullptr},        {"two\nlines", "two lines"},
                 {"\"Doc\"", "\"Doc\""}};
    for (const auto& [typed, kept] : names) {
        const TIniFile file = Rewritten("", [&](TCustomGame& game) {
            game.Players = {Player(typed, kept ? "Human" : "Out", "1")};
            game.Players[0][pfDescription] = "Tea, not coffee\r\n[Game]";
        });
        const TFieldRows players = ReadCustomGame(file).Players;
        if (!kept) {
            EXPECT_EQ(players.size(), 10u) << typed; // the default ones
            continue;
        }
        ASSERT_EQ(players.size(), 1u) << typed;
        EXPECT_EQ(players[0][pfName], kept);
        EXPECT_EQ(players[0][pfDescription], "Tea  not coffee [Game]");
    }
}

TEST_F(TCustomGameTest, CompletesLevels) {
    const TIniFile file = Rewritten("", [](TCustomGame& game) {
        game.Blinds = {{"", "", "", "", "", "1"},
                       {"", "", "50", "100", "5", "1"},
                       {"", "", "75", "", "", ""},
                       {"", "", "", "", "7", ""},
                       {"", "", "", "300", "", ""}};
    });
    EXPECT_EQ(ReadCustomGame(file).Blinds, TFieldRows({{"1", "", "5", "10", "10", "1"},
                                                       {"2", "", "50", "100", "5", "1"},
                                                       {"3", "", "75", "150", "10", ""},
                                                       {"4", "", "75", "150", "7", ""},
                                                       {"5", "", "150", "300", "10", ""}}));
}

TEST_F(TCustomGameTest, PlaysForMoreThanNothing) {
    const struct {
        const char* Amounts; // the blinds, then the bets of the four rounds
        const char* Completed;
    } cases[] = {{"50,0,10,10,20,20", "50,100,10,10,20,20"},
                 {"25,40,0,30,0,0", "25,40,40,30,80,80"},
                 {"0,10,10,10,20,20", "0,10,10,10,20,20"},
                 {"-3,0,0,0,0,5", "0,0,10,10,20,5"}};
    const QStringList keys = {"SmallBlind", "BigBlind",    "MinBetOne",
                              "MinBetTwo",  "MinBetThree", "MinBetFour"};
    for (const auto& [amounts, completed] : cases) {
        QString content = "[Game]";
        for (int i = 0; i < keys.size(); ++i)
            content += '\n' + keys[i] + '=' + QString(amounts).split(',')[i];
        const TIniFile file = Rewritten(content.toUtf8(), [](TCustomGame&) {});
        QStringList saved;
        for (const QString& key : keys)
            saved << file.ReadString("Game", key, {});
        EXPECT_EQ(saved.join(','), completed) << amounts;
    }
}

TEST_F(TCustomGameTest, MakesBlindsThatGrow) {
    EXPECT_EQ(Column(TourneyBlinds(5, 10), bfSmallBlind),
              "5,10,20,30,40,50,100,200,300,400,500,1000,2000,3000,4000,5000,10000,20000,30000,40000,50000,"
              "100000,200000,300000,400000");
    EXPECT_EQ(
        Column(TourneyBlinds(25, 50), bfSmallBlind),
        "25,50,100,200,300,400,500,1000,2000,3000,4000,5000,10000,20000,30000,40000,50000,100000,200000,"
        "300000,400000,500000,600000,700000,800000");
    EXPECT_EQ(TourneyBlinds(50, 0)[0].join(','), "1,0,50,100,10,1");
    const TFieldRows odd = TourneyBlinds(7, 15);
    EXPECT_EQ(odd[0].join(','), "1,0,7,15,10,1");
    EXPECT_EQ(odd[1].join(','), "2,0,14,28,10,1");
    EXPECT_EQ(TourneyBlinds(2000000000, 1)[24][bfBigBlind], "2147483647");
}
