#include "CommaList.h"
#include "StRandom.h"
#include "u_player_strategies.h"

#include <algorithm>
#include <span>

namespace {

struct TStyleWord {
    const char* Word;
    int Number;
};

constexpr TStyleWord CallWords[] = {
    {"Tilt", 60}, {"Very Loose", 50}, {"Loose", 40}, {"Average", 30}, {"Tight", 25}, {"Very Tight", 20},
};

// Settings files hold both spellings.
constexpr TStyleWord BetWords[] = {
    {"Very Passive", 20}, {"Passive", 30},        {"Average", 50},         {"Aggresive", 70},
    {"Aggressive", 70},   {"Very Aggresive", 80}, {"Very Aggressive", 80}, {"Tilt", 100},
};

constexpr TStyleWord SkillWords[] = {
    {"Novice", 20}, {"Intermediate", 40}, {"Advanced", 50}, {"Expert", 60}, {"Genius", 80}, {"Alien", 100},
};

int StyleNumber(const std::string& text, std::span<const TStyleWord> words, int defaultNumber) {
    const auto known = std::ranges::find_if(words, [&](const TStyleWord& word) { return text == word.Word; });
    return known != words.end() ? known->Number : NumberOr(text, defaultNumber);
}

std::unique_ptr<TPlayer> CreatePlayerOfKind(TPoker& game, const std::string& name, const std::string& kind,
                                            const std::string& type) {
    if (kind == "Out")
        return std::make_unique<TPlayer>(game, "none", TPlayerKind::Out);
    if (kind == "Human")
        return std::make_unique<TPlayer>(game, name, TPlayerKind::Human);
    return CreateComputerPlayer(game, name, type);
}

} // namespace

std::unique_ptr<TPlayer> CreatePlayerFromDefinition(TPoker& game, const std::string& line) {
    std::vector<std::string> fields = SplitCommaList(line);
    fields.resize(
        std::max<std::size_t>(fields.size(), 12)); // name, kind, type, seat, chips, styles and skills
    auto player = CreatePlayerOfKind(game, fields[0], fields[1], fields[2]);

    const auto style = [](const std::string& call, const std::string& bet) {
        const int betNumber = StyleNumber(bet, BetWords, 50);
        return TStyle{StyleNumber(call, CallWords, 30), betNumber, betNumber / 2};
    };
    player->SetStyles(style(fields[5], fields[6]), style(fields[8], fields[9]));

    const std::string& skill = fields[10];
    const int chance = StyleNumber(skill, SkillWords, 10) / 5;
    player->SetSkillChances(chance, chance, chance);
    const bool alien = skill == "Alien" || skill == "100";
    player->SetKnowsWinnerChance(alien ? 25 + static_cast<int>(RuntimeRandomBelow(25))
                                       : StyleNumber(skill, SkillWords, 5) / 5);

    player->TakeDefinition(NumberOr(fields[3], 0), LimitChips(NumberOr(fields[4], 0)));
    return player;
}
