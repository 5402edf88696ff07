#include "GameSettings.h"

#include "FileNames.h"
#include "Program.h"

TIniFile SettingsFile() {
    return TIniFile(ChangeFileExt(ProgramFileName(), ".dat"));
}

std::vector<std::string> DefaultRoster(int players) {
    std::vector<std::string> roster = {
        "Human,Human,Human,1,1000,Loose,Agressive,Advanced,Tight,Passive,Advanced,Human Player",
        "Tamsel,Computer,Advanced,2,1000,Loose,Agressive,Advanced,Tight,Passive,Advanced,",
        "Yelka,Computer,Advanced,3,1000,Average,Agressive,Advanced,Loose,Agressive,Advanced,",
        "Ombrel,Computer,Advanced,4,1000,Average,Passive,Advanced,Average,Passive,Advanced,",
        "Felbrin,Computer,Advanced,5,1000,Average,Agressive,Advanced,Tight,Agressive,Advanced,",
        "Junna,Computer,Advanced,6,1000,Average,Average,Advanced,Average,Average,Advanced,",
        "Harvik,Computer,Advanced,7,1000,Average,Average,Average,Advanced,Agressive,Advanced,",
        "Lodesto,Computer,Advanced,8,1000,Tight,Agressive,Advanced,Average,Agressive,Advanced,",
        "Pimmer,Computer,Advanced,9,1000,Loose,Agressive,Advanced,Loose,Agressive,Advanced,",
        "Zarvo,Computer,Advanced,10,1000,Loose,Passive,Advanced,Loose,Passive,Advanced,",
    };
    const std::string computer = ",Computer,";
    for (std::size_t i = std::size_t(players); i < roster.size(); ++i)
        roster[i].replace(roster[i].find(computer), computer.size(), ",Out,");
    return roster;
}

static std::vector<std::string> ReadRoster(const TIniFile& settings) {
    const QString section = "GamePlayers";
    const QStringList names = settings.ReadSection(section);
    if (names.isEmpty())
        return DefaultRoster();

    std::vector<std::string> roster;
    for (const QString& name : names)
        roster.push_back((name + ',' + settings.ReadString(section, name, {})).toStdString());
    return roster;
}

TGameSetup ReadGameSetup(const TIniFile& settings) {
    const auto text = [&settings](const char* section, const char* key, const char* defaultValue) {
        return settings.ReadString(section, key, defaultValue).toStdString();
    };
    const auto number = [&settings](const char* key, int defaultValue) {
        return settings.ReadInteger("Game", key, defaultValue);
    };

    TGameSetup setup;
    setup.Roster = ReadRoster(settings);
    setup.GameName = text("Game", "GameName", "Ring Game");
    setup.GameDesc = text("Game", "GameDesc", "Welcome to Vantrel Vadov Iver'id");
    setup.GameType = text("Game", "GameType", "Ring Game");
    if (setup.GameType == "Tourney")
        setup.GameType = "Sit and Go";
    setup.LimitType = text("Game", "LimitType", "Limit");
    setup.SkillLevel = text("Game", "SkillLevel", "Advanced");
    setup.TableSize = number("TableSize", SeatCount);
    setup.StartingChips = number("StartingChips", 1000);
    setup.SmallBlind = number("SmallBlind", 5);
    setup.BigBlind = number("BigBlind", 10);
    setup.MinBetOne = number("MinBetOne", 10);
    setup.MinBetTwo = number("MinBetTwo", 10);
    setup.MinBetThree = number("MinBetThree", 20);
    setup.MinBetFour = number("MinBetFour", 20);
    setup.Blinds = {
        .RoundNo = text("GameBlinds", "RoundNo", ""),
        .Anti = text("GameBlinds", "Anti", ""),
        .SmallBlind = text("GameBlinds", "SmallBlind", ""),
        .BigBlind = text("GameBlinds", "BigBlind", ""),
        .HandCount = text("GameBlinds", "HandCount", ""),
        .SmallestChipValue = text("GameBlinds", "SmallestChipValue", ""),
    };
    return setup;
}
