#include "u_player.h"

#include "u_tovrin.h"

#include <algorithm>
#include <cmath>

// Finds the value that the best N percent of the entries reach.
class TRatingRanks {
public:
    void Count(int value) {
        ++Entries_;
        ++Counts_[value];
    }

    int ReachedBy(int percent) const {
        const double target = std::nearbyint(percent * static_cast<double>(Entries_) / 100); // halves to even
        int sum = 0;
        for (int value = HighestRating; value > 0; --value) {
            sum += Counts_[value];
            if (sum >= target)
                return value;
        }
        return 0;
    }

    TStyle ReachedBy(const TStyle& style) const {
        return {ReachedBy(style.Call), ReachedBy(style.Bet), ReachedBy(style.Premium)};
    }

private:
    int Entries_ = 0;
    std::array<int, HighestRating + 1> Counts_{};
};

void TPlayer::ComputeThresholds() {
    for (int players = 2; players <= SeatCount; ++players) {
        TRatingRanks ranks;
        for (int value : Tables_->PreFlop[players])
            ranks.Count(value);
        PreFlopThresholds_[players] = ranks.ReachedBy(PreFlopStyle_);
    }

    // The thresholds for all streets and numbers of players come from the flop with ten players.
    TRatingRanks ranks;
    for (const auto& threats : Tables_->PostFlop[SeatCount][1])
        for (int value : threats)
            ranks.Count(value);
    PostFlopThresholds_ = ranks.ReachedBy(PostFlopStyle_);
}

int TPlayer::RateHand() {
    PlayersCounted_ = Owner_.CountSeatedPlayers();
    if (Owner_.Stage() == hsPreFlopBetting) {
        Rating_ = Tables_->PreFlop[PlayersCounted_][StartingHandClass(Cards_)];
    } else if (Owner_.BettingRound() > 1) {
        const int knownCards = 2 + Owner_.KnownBoardCards();
        Threats_ = ClassifyBoardThreats(Cards_, knownCards);
        OwnClasses_ = ClassifyOwnHand(Cards_, knownCards);
        const int street = Owner_.BettingRound() - 1;
        RatedOnStreet_[street - 1] = true;
        Rating_ = LookUpPostFlopValue(street);
    }
    return Rating_;
}

// Adds up the values of all own classes, each under the threat that leaves it the least.
int TPlayer::LookUpPostFlopValue(int street) const {
    const auto& table = Tables_->PostFlop[Owner_.CountPlayersInPot()][street];
    int sum = 0;
    for (TOwnClass own : OwnClasses_) {
        int value = HighestRating;
        for (TThreat threat : Threats_)
            value = std::min(value, table[own][threat]);
        if (value != HighestRating)
            sum += value;
    }
    return sum;
}

void TPlayer::BuildStatsHtml() {
    const auto percentage = [&](int count) {
        return std::to_string(HandsPlayed_ == 0 ? 0 : count * std::int64_t{100} / HandsPlayed_) + "%";
    };
    const auto street = [&](const char* name, int count) {
        return std::string("<TD>") + name + "</TD><TD ALIGN=\"RIGHT\">" + std::to_string(count) +
               "</TD><TD ALIGN=\"RIGHT\">" + percentage(count) + "</TD>";
    };
    StatsLines_ = {
        "<HTML><BODY>",
        "<TABLE BORDER=\"1\">",
        "<TR>",
        "<TD>Hands Played</TD><TD COLSPAN=\"2\">" + std::to_string(HandsPlayed_) + "</TD>",
        "</TR><TR>",
        "<TD>Hands Won</TD><TD ALIGN=\"RIGHT\">" + std::to_string(HandsWon_) + "</TD>",
        "<TD>" + percentage(HandsWon_) + "</TD>",
        "</TR><TR>",
        street("Flop", StreetsSeen_[0]),
        "</TR><TR>",
        street("Turn", StreetsSeen_[1]),
        "</TR><TR>",
        street("River", StreetsSeen_[2]),
        "</TR><TR>",
        "</TR>",
        "</TABLE>",
        "</BODY></HTML>",
    };
}
