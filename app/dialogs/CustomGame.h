#pragma once

#include "Exceptions.h"
#include "IniFile.h"
#include "Variant.h"

#include <QStringList>

#include <vector>

// The fields of a player definition line, in its order.
enum TPlayerField {
    pfName,
    pfType,
    pfModel,
    pfSeat,
    pfChips,
    pfPreFlopCallStyle,
    pfPreFlopBetStyle,
    pfPreFlopSkills,
    pfCallStyle,
    pfBetStyle,
    pfSkills,
    pfDescription,
    PlayerFieldCount
};

// The fields of a blind level, in the order of the lists that hold them.
enum TBlindField {
    bfRoundNo,
    bfAnte,
    bfSmallBlind,
    bfBigBlind,
    bfHandsCount,
    bfSmallestChipValue,
    BlindFieldCount
};

using TFieldRows = std::vector<QStringList>; // players or blind levels, field by field

// The game that the player puts together, as the settings file holds it.
struct TCustomGame {
    struct TSetting {
        const char* Key;
        TVariant Value; // a text or a whole number
    };
    std::vector<TSetting> Settings; // that concern the whole game, in the file's order
    TFieldRows Players;
    TFieldRows Blinds;

    const TVariant& Setting(QLatin1String key) const;

    // Prepares the game for the file: empty fields get their usual values, and players whose seat is taken or
    // not at the table become "Out". Raises EPlayerIncomplete.
    void Complete();

private:
    void CompleteSettings();
    void CompletePlayer(QStringList& player) const;
    void CompleteLevels();
};

// A player's field needs a value that only the user can give.
class EPlayerIncomplete : public Exception {
public:
    EPlayerIncomplete(const QString& message, int player, TPlayerField field)
        : Exception(message), Player(player), Field(field) {}

    const int Player; // his index in TCustomGame::Players
    const TPlayerField Field;
};

void CompleteLevel(QStringList& level); // what was left empty gets its usual value

TCustomGame ReadCustomGame(const TIniFile& settings);
void WriteCustomGame(TIniFile& settings, const TCustomGame& game);

TFieldRows DefaultPlayers(); // the human and eight others; one more is out
TFieldRows TourneyBlinds(int smallBlind, int bigBlind);
