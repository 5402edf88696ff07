#include "GameSettings.h"

#include "Exceptions.h"
#include "FileNames.h"
#include "Program.h"

static QString SettingsFileName() {
    return ChangeFileExt(ProgramFileName(), ".dat");
}

TIniFile SettingsFile() {
    return TIniFile(SettingsFileName());
}

TIniFile ReadSettings(QString* problem) {
    try {
        return TIniFile::InMemory(FileExists(SettingsFileName()) ? ReadWholeFile(SettingsFileName())
                                                                 : QByteArray());
    } catch (const Exception& error) {
        if (problem)
            *problem = error.Message();
        return TIniFile::InMemory();
    }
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

std::vector<std::string> ReadRoster(const TIniFile& settings) {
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
    const auto readText = [&settings](const char* section, const char* key, std::string& value) {
        value = settings.ReadString(section, key, QString::fromStdString(value)).toStdString();
    };
    const auto readNumber = [&settings](const char* key, int& value) {
        value = settings.ReadInteger("Game", key, value);
    };

    TGameSetup setup;
    setup.Roster = ReadRoster(settings);
    setup.GameName = "Ring Game";
    setup.GameDesc = "Welcome to Vantrel Vadov Iver'id";
    readText("Game", "GameName", setup.GameName);
    readText("Game", "GameDesc", setup.GameDesc);
    readText("Game", "GameType", setup.GameType);
    readText("Game", "LimitType", setup.LimitType);
    readText("Game", "SkillLevel", setup.SkillLevel);
    if (setup.GameType == "Tourney")
        setup.GameType = "Sit and Go";
    readNumber("TableSize", setup.TableSize);
    readNumber("StartingChips", setup.StartingChips);
    readNumber("SmallBlind", setup.SmallBlind);
    readNumber("BigBlind", setup.BigBlind);
    readNumber("MinBetOne", setup.MinBetOne);
    readNumber("MinBetTwo", setup.MinBetTwo);
    readNumber("MinBetThree", setup.MinBetThree);
    readNumber("MinBetFour", setup.MinBetFour);

    readText("GameBlinds", "RoundNo", setup.Blinds.RoundNo);
    readText("GameBlinds", "Anti", setup.Blinds.Anti);
    readText("GameBlinds", "SmallBlind", setup.Blinds.SmallBlind);
    readText("GameBlinds", "BigBlind", setup.Blinds.BigBlind);
    readText("GameBlinds", "HandCount", setup.Blinds.HandCount);
    readText("GameBlinds", "SmallestChipValue", setup.Blinds.SmallestChipValue);
    return setup;
}
