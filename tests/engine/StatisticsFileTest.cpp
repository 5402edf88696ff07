#include "Table.h"

#include <gtest/gtest.h>

#include <map>

// A program folder that holds just these files.
class TProgramFolder : public TStillSurroundings {
public:
    std::map<std::string, std::string> Files;

    std::filesystem::path ProgramFolder() const override { return "/program"; }
    std::string ProgramName() const override { return "poker"; }
    std::optional<std::string> ReadFile(const std::filesystem::path& path) const override {
        const auto file = Files.find(path.lexically_normal().string());
        return file == Files.end() ? std::nullopt : std::optional(file->second);
    }
};

// Tables whose pre-flop entries all have this value.
static std::string FileOf(int value) {
    TStatisticsTables tables;
    for (auto& entries : tables.PreFlop)
        entries.fill(value);
    return FormatStatisticsFile(tables);
}

static int CallThreshold(TPoker& game, const std::string& name) {
    return TPlayer(game, name, TPlayerKind::Computer).PreFlopThresholds(10).Call;
}

TEST(StatisticsFile, BelongsToOnePlayerOrToAll) {
    TProgramFolder folder;
    TPoker game;
    EXPECT_EQ(CallThreshold(game, "Ann"), 0);

    folder.Files = {
        {"/program/CalcS1.dat", FileOf(1)},  {"/program/Ann.dat", FileOf(2)},
        {"/program/poker.dat", FileOf(3)},   {"/secret.dat", FileOf(4)},
        {"/program/.hidden.dat", FileOf(5)}, {"/program/Bob.dat", "[Game]\n"},
    };
    struct {
        const char* Player;
        int Threshold;
    } cases[] = {{"Ann", 2},     {"Cid", 1},     {"poker", 1}, {"../secret", 1},
                 {"/secret", 1}, {".hidden", 1}, {"Bob", 1}};
    for (const auto& [player, threshold] : cases)
        EXPECT_EQ(CallThreshold(game, player), threshold) << player;

    folder.Files["/program/CalcS1.dat"] = FileOf(7); // found by the next player to come
    EXPECT_EQ(CallThreshold(game, "Cid"), 7);
}

TEST(StatisticsFile, IsReadWholeOrNotAtAll) {
    const std::string whole = FileOf(42);
    ASSERT_TRUE(ParseStatisticsFile(whole));
    EXPECT_EQ(ParseStatisticsFile(whole)->PreFlop[10][169], 42);
    EXPECT_FALSE(ParseStatisticsFile(""));
    EXPECT_FALSE(ParseStatisticsFile(whole.substr(0, whole.size() - 1)));

    // The first text may have any of three forms, and a length that the file can't hold.
    const std::string rest = whole.substr(2);
    EXPECT_TRUE(ParseStatisticsFile(std::string("\x0C\x02\0\0\0ab", 7) + rest));
    EXPECT_TRUE(ParseStatisticsFile(std::string("\x12\x01\0\0\0a\0", 7) + rest));
    EXPECT_FALSE(ParseStatisticsFile("\x12\xFF\xFF\xFF\xFF" + rest));
    EXPECT_FALSE(ParseStatisticsFile("\x02\x07" + rest));

    // Integers of every size: the first entry follows three empty texts.
    const std::string texts = whole.substr(0, 6);
    const std::string entries = whole.substr(8);
    const auto firstEntry = [&](const std::string& value) {
        return ParseStatisticsFile(texts + value + entries)->PreFlop[2][0];
    };
    EXPECT_EQ(firstEntry(std::string("\x03\x2C\0", 3)), 44);
    EXPECT_EQ(firstEntry(std::string("\x04\x2C\0\0\0", 5)), 44);
    EXPECT_EQ(firstEntry(std::string("\x03\x2C\x01", 3)), HighestRating);
    EXPECT_EQ(firstEntry(std::string("\x04\0\0\0\x80", 5)), 0);
}

TEST(StatisticsFile, StylesBecomeThresholds) {
    TStatisticsTables tables;
    auto& entries = tables.PreFlop[10];
    std::fill_n(entries.begin(), 42, 120); // counts as the highest
    std::fill_n(entries.begin() + 42, 9, 60);
    tables.PostFlop[10][1][1].fill(80); // 13 of 416
    TProgramFolder folder;
    folder.Files = {{"/program/CalcS1.dat", FormatStatisticsFile(tables)}};
    TPoker game;
    TPlayer player(game, "Ann", TPlayerKind::Computer);
    player.SetStyles({.Call = 30, .Bet = 25, .Premium = 31}, {.Call = 3, .Bet = 4, .Premium = 0});
    EXPECT_EQ(player.PreFlopThresholds(10).Call, 60); // 51 entries
    EXPECT_EQ(player.PreFlopThresholds(10).Bet, 101); // 42.5 entries round to 42
    EXPECT_EQ(player.PreFlopThresholds(10).Premium, 0);
    EXPECT_EQ(player.PostFlopThresholds().Call, 80); // 12 entries
    EXPECT_EQ(player.PostFlopThresholds().Bet, 0);
}
