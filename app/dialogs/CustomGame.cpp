#include "CustomGame.h"

#include "CommaList.h"
#include "EngineText.h"
#include "GameSettings.h"
#include "Numbers.h"
#include "Text.h"

#include <limits>
#include <set>
#include <variant>

namespace {

constexpr int LevelCount = 25;
constexpr int UsualHandsCount = 10;
constexpr const char* Human = "Human";
constexpr const char* Computer = "Computer";
constexpr const char* Out = "Out";

constexpr struct {
    const char* Key;
    std::variant<const char*, int> Default;
} GameKeys[] = {
    {"GameName", "Custom"},
    {"GameDesc", ""},
    {"GameType", "Ring Game"},
    {"LimitType", "Limit"},
    {"TableSize", SeatCount},
    {"SkillLevel", "Advanced"},
    {"SmallestChipValue", 1},
    {"DefaultStartingChips", 1000},
    {"Anti", 0},
    {"SmallBlind", 5},
    {"BigBlind", 10},
    {"RakePercent", 0},
    {"MaxRaises", 4},
    {"MinBetOne", 10},
    {"MinBetTwo", 10},
    {"MinBetThree", 20},
    {"MinBetFour", 20},
    {"TourneyTables", 1},
};

constexpr const char* BlindLists[] = {"RoundNo",  "Anti",      "SmallBlind",
                                      "BigBlind", "HandCount", "SmallestChipValue"};
static_assert(std::size(BlindLists) == BlindFieldCount);

QStringList SplitFields(const std::string& text) {
    return ToStringList(SplitCommaList(text));
}

// The whole number that the text holds; empty when it holds none.
QString NumberText(const QString& text) {
    int number = 0;
    return TryStrToInt(text, number) ? QString::number(number) : QString();
}

TFieldRows SplitPlayers(const std::vector<std::string>& roster) {
    TFieldRows players;
    for (const std::string& line : roster) {
        QStringList fields = SplitFields(line);
        fields.resize(PlayerFieldCount);
        for (const TPlayerField number : {pfSeat, pfChips})
            fields[number] = NumberText(fields[number]);
        players.push_back(fields);
    }
    return players;
}

QString JoinColumn(const TFieldRows& rows, int column) {
    QStringList items;
    for (const QStringList& row : rows)
        items << row[column];
    return items.join(',');
}

int Twice(int amount) {
    return int(std::min<qint64>(2 * qint64(amount), std::numeric_limits<int>::max()));
}

QStringList BlindLevel(int round, int smallBlind, int bigBlind) {
    QStringList level;
    for (const int number : {round, 0, smallBlind, bigBlind, UsualHandsCount, /*smallest chip*/ 1})
        level << QString::number(number);
    return level;
}

TFieldRows DefaultBlinds() {
    TFieldRows levels = {BlindLevel(1, 5, 10)};
    for (int i = 1; i < LevelCount; ++i)
        levels.push_back(BlindLevel(i + 1, 10 * i, 20 * i));
    return levels;
}

TFieldRows ReadBlinds(const TIniFile& settings) {
    const TFieldRows defaults = DefaultBlinds();
    TFieldRows levels;
    for (int field = 0; field < BlindFieldCount; ++field) {
        const QString list =
            settings.ReadString("GameBlinds", BlindLists[field], JoinColumn(defaults, field));
        const QStringList items = SplitFields(list.toStdString());
        if (field == bfRoundNo && !list.isEmpty())
            levels.resize(items.size());
        for (int i = 0; i < int(levels.size()); ++i)
            levels[i] << NumberText(items.value(i));
    }
    return levels;
}

// A settings file may hold a game type or a table size that the dialog doesn't offer.
TVariant OfferedValue(QLatin1String key, const TVariant& value) {
    if (key == QLatin1String("GameType") && value == "Tourney")
        return "Sit and Go";
    if (key == QLatin1String("TableSize") && (value < 2 || value > SeatCount))
        return SeatCount;
    return value;
}

// Replaces line breaks and commas, which would end a line or a field of the file.
QString FieldText(const QString& text) {
    return SplitAtLineBreaks(text).join(' ').replace(',', ' ');
}

// A player's name is also the key of his line in the file, so it holds no "=" and doesn't begin with "[" or
// ";".
QString NameText(const QString& text) {
    QString name = FieldText(text).replace('=', ' ').trimmed();
    while (name.startsWith('[') || name.startsWith(';'))
        name = name.mid(1).trimmed();
    return name;
}

int CheckedSeat(const QStringList& player, int index) {
    int seat = 0;
    if (!TryStrToInt(player[pfSeat], seat))
        throw EPlayerIncomplete(
            QStringLiteral("%1 has no seat. Type its number in the column \"Seat\".").arg(player[pfName]),
            index, pfSeat);
    return seat;
}

// The engine takes any other type, such as a misspelt "Human", for a computer player.
void CheckType(const QStringList& player, int index) {
    const QString& type = player[pfType];
    if (type != Human && type != Computer && type != Out)
        throw EPlayerIncomplete(
            QStringLiteral("%1 has the unknown type \"%2\". Choose one from the list in the column \"Type\".")
                .arg(player[pfName], type),
            index, pfType);
}

// In the file, the keys are the players' names: each player needs one of his own.
void CheckNames(const TFieldRows& players) {
    QStringList names;
    for (int i = 0; i < int(players.size()); ++i) {
        const QString name = NameText(players[i][pfName]);
        const bool isBlank = players[i].join(QString()).isEmpty();
        if (name.isEmpty() && !isBlank && players[i][pfType] != Out)
            throw EPlayerIncomplete(QStringLiteral("A player has no name. Type it in the column \"Name\"."),
                                    i, pfName);
        const auto isSame = [&](const QString& other) { return SameText(other, name); };
        const int other = int(std::ranges::find_if(names, isSame) - names.begin());
        if (!name.isEmpty() && other < i)
            throw EPlayerIncomplete(
                QStringLiteral("There are two players called %1. Give one of them another name.").arg(name),
                players[other][pfType] == Human ? other : i, pfName);
        names << name;
    }
}

} // namespace

void CompleteLevel(QStringList& level) {
    int number = 0;
    if (level[bfBigBlind].isEmpty() && TryStrToInt(level[bfSmallBlind], number))
        level[bfBigBlind] = QString::number(Twice(number));
    if (level[bfSmallBlind].isEmpty() && TryStrToInt(level[bfBigBlind], number))
        level[bfSmallBlind] = QString::number(number / 2);
    if (level[bfHandsCount].isEmpty())
        level[bfHandsCount] = QString::number(UsualHandsCount);
}

const TVariant& TCustomGame::Setting(QLatin1String key) const {
    return std::ranges::find(Settings, key,
                             [](const TSetting& setting) { return QLatin1String(setting.Key); })
        ->Value;
}

// A field that the user has cleared holds 0 and gets its usual value.
void TCustomGame::CompleteSettings() {
    const auto complete = [this](const char* key, int usual) {
        for (auto& [name, value] : Settings)
            if (QLatin1String(name) == QLatin1String(key) && value < 1)
                value = usual;
    };
    complete("SmallBlind", 0);
    complete("BigBlind", Twice(Setting(QLatin1String("SmallBlind")).ToInteger()));
    const int bigBlind = Setting(QLatin1String("BigBlind")).ToInteger();
    const int bet = bigBlind > 0 ? bigBlind : 10; // a game can do without blinds, but not without bets
    for (const char* key : {"MinBetOne", "MinBetTwo"})
        complete(key, bet);
    for (const char* key : {"MinBetThree", "MinBetFour"})
        complete(key, Twice(bet));
}

void TCustomGame::CompletePlayer(QStringList& player) const {
    std::ranges::transform(player, player.begin(), FieldText);
    player[pfName] = NameText(player[pfName]);
    if (player[pfType].isEmpty())
        player[pfType] = Computer;
    if (player[pfChips].isEmpty())
        player[pfChips] = VarToStr(Setting(QLatin1String("DefaultStartingChips")));
}

void TCustomGame::Complete() {
    CheckNames(Players);
    CompleteSettings();
    const int tableSize = Setting(QLatin1String("TableSize")).ToInteger();
    std::set<int> taken;
    for (int i = 0; i < int(Players.size()); ++i) {
        QStringList& player = Players[i];
        if (NameText(player[pfName]).isEmpty())
            continue; // the file has no players without a name
        CompletePlayer(player);
        CheckType(player, i);
        const int seat = CheckedSeat(player, i);
        if (player[pfType] != Out && (seat < 1 || seat > tableSize || !taken.insert(seat).second))
            player[pfType] = Out;
    }
    CompleteLevels();
}

void TCustomGame::CompleteLevels() {
    QStringList before = BlindLevel(0, Setting(QLatin1String("SmallBlind")).ToInteger(),
                                    Setting(QLatin1String("BigBlind")).ToInteger());
    for (int i = 0; i < int(Blinds.size()); ++i) {
        QStringList& level = Blinds[i];
        if (level[bfRoundNo].isEmpty()) // without any number the list would count as missing
            level[bfRoundNo] = QString::number(i + 1);
        CompleteLevel(level);
        if (level[bfSmallBlind].isEmpty()) // then the big blind is empty, too
            for (const TBlindField field : {bfSmallBlind, bfBigBlind})
                level[field] = before[field];
        before = level;
    }
}

TCustomGame ReadCustomGame(const TIniFile& settings) {
    TCustomGame game;
    for (const auto& [key, defaultValue] : GameKeys) {
        const auto* text = std::get_if<const char*>(&defaultValue);
        const TVariant value = text
                                   ? TVariant(settings.ReadString("Game", key, *text))
                                   : TVariant(settings.ReadInteger("Game", key, std::get<int>(defaultValue)));
        game.Settings.push_back({key, OfferedValue(QLatin1String(key), value)});
    }
    game.Players = SplitPlayers(ReadRoster(settings));
    game.Blinds = ReadBlinds(settings);
    return game;
}

void WriteCustomGame(TIniFile& settings, const TCustomGame& game) {
    settings.WriteTogether([&] {
        for (const auto& [key, value] : game.Settings)
            settings.WriteString("Game", key, VarToStr(value));

        settings.EraseSection("GamePlayers");
        for (const QStringList& player : game.Players)
            if (!NameText(player[pfName]).isEmpty())
                settings.WriteString("GamePlayers", player[pfName], player.mid(pfName + 1).join(','));

        settings.EraseSection("GameBlinds");
        for (int field = 0; field < BlindFieldCount; ++field)
            settings.WriteString("GameBlinds", BlindLists[field], JoinColumn(game.Blinds, field));
    });
}

TFieldRows DefaultPlayers() {
    return SplitPlayers(DefaultRoster(SeatCount - 1));
}

// The small blind grows by its first value; from a number of `steps` on, by that number. So 5 leads to 10,
// 20, 30, 40, 50, 100, 200.
TFieldRows TourneyBlinds(int smallBlind, int bigBlind) {
    constexpr qint64 steps[] = {10, 50, 100, 500, 1000, 5000, 10000, 50000, 100000};
    constexpr qint64 most = std::numeric_limits<int>::max();
    TFieldRows levels;
    qint64 blind = smallBlind;
    qint64 step = smallBlind;
    for (int i = 1; i <= LevelCount; ++i) {
        levels.push_back(BlindLevel(i, int(blind), i == 1 && bigBlind > 0 ? bigBlind : Twice(int(blind))));
        if (std::ranges::count(steps, blind) > 0)
            step = blind;
        blind = std::min(blind + step, most);
    }
    return levels;
}
