// Makes the file from which the computer players know what hands are worth. The values come from simulated
// hands with a fixed seed, so every run makes the same file.

#include "StatisticsFile.h"
#include "u_cards.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iostream>
#include <map>
#include <memory>
#include <utility>
#include <vector>

namespace {

// A deal for a full table: every seat's seven cards and what they are worth in the end.
struct TDeal {
    TSeatArray<TSevenCards> Cards;
    TSeatArray<THandValue> Values;
};

void DealTable(TDeck& deck, TDeal& deal) {
    constexpr int cardCount = 2 * SeatCount + 5;
    for (int i = 1; i <= cardCount; ++i)
        std::swap(deck[i], deck[i + RandomBelow(53 - i)]);
    for (int seat = 1; seat <= SeatCount; ++seat) {
        TSevenCards& cards = deal.Cards[seat];
        cards[1] = deck[2 * seat - 1];
        cards[2] = deck[2 * seat];
        for (int i = 3; i <= 7; ++i)
            cards[i] = deck[2 * SeatCount - 2 + i];
        deal.Values[seat] = EvaluateHand(cards, 7);
    }
}

// How often hands of one kind came, and how many pots they won.
struct TRecord {
    int Hands = 0;
    double Pots = 0;

    double PotsPerHand() const { return Hands == 0 ? 0 : Pots / Hands; }
};

// Splits the table into games of `players` seats and adds each seat's share of its game's pot to its record.
template <class TRecordOfSeat>
void PlayOut(const TDeal& deal, int players, TRecordOfSeat recordOf) {
    for (int first = 1; first + players - 1 <= SeatCount; first += players) {
        const auto begin = deal.Values.begin() + (first - 1);
        const THandValue best = *std::max_element(begin, begin + players);
        const auto winners = std::count(begin, begin + players, best);
        for (int seat = first; seat < first + players; ++seat) {
            TRecord& record = recordOf(seat);
            ++record.Hands;
            if (deal.Values[seat] == best)
                record.Pots += 1.0 / static_cast<double>(winners);
        }
    }
}

// That many percent of the entries, rounded as TPlayer does it for its thresholds.
int EntriesIn(int percent, int entryCount) {
    return static_cast<int>(std::nearbyint(percent * entryCount / 100.0));
}

// Before the flop

// How many pairs of cards make this starting hand.
int CardPairs(TStartingHand hand) {
    constexpr int pairedHands = 13;
    if (hand <= pairedHands)
        return 6;
    return hand % 2 == 0 ? 4 : 12; // suited, offsuit
}

// The best 5 percent of the hands dealt are worth 100, the next 5 percent 95, and so on. TPlayer's thresholds
// count entries instead, though offsuit hands are dealt three times as often as suited ones: so the next
// value begins at the latest with the entry that completes the next 5 percent of the entries.
void RateStartingHands(const std::array<TRecord, StartingHandCount>& records,
                       std::array<int, StartingHandCount>& table) {
    std::vector<TStartingHand> byStrength;
    for (TStartingHand hand = 1; hand < StartingHandCount; ++hand)
        byStrength.push_back(hand);
    std::ranges::stable_sort(byStrength, std::greater(),
                             [&](TStartingHand hand) { return records[hand].PotsPerHand(); });

    constexpr int step = 5;
    constexpr int allCardPairs = 52 * 51 / 2;
    int cardPairs = 0;
    int entries = 0;
    int percent = step;
    for (TStartingHand hand : byStrength) {
        if (cardPairs * 100 >= percent * allCardPairs ||
            entries + 1 == EntriesIn(percent + step, StartingHandCount))
            percent += step;
        table[hand] = 100 + step - percent;
        cardPairs += CardPairs(hand);
        ++entries;
    }
}

void RatePreFlop(TStatisticsTables& tables) {
    constexpr int deals = 2'000'000;
    TTableSizeArray<std::array<TRecord, StartingHandCount>> records;
    TDeck deck;
    BuildDeck(deck);
    TDeal deal;
    for (int i = 0; i < deals; ++i) {
        DealTable(deck, deal);
        TSeatArray<TStartingHand> hands;
        for (int seat = 1; seat <= SeatCount; ++seat)
            hands[seat] = StartingHandClass(deal.Cards[seat]);
        for (int players = 2; players <= SeatCount; ++players)
            PlayOut(deal, players, [&](int seat) -> TRecord& { return records[players][hands[seat]]; });
    }
    // About half of the seated players stay in to the end: hands are rated against that many.
    for (int seated = 2; seated <= SeatCount; ++seated)
        RateStartingHands(records[std::max(2, (seated + 1) / 2)], tables.PreFlop[seated]);
}

// After the flop

// What a player knows of his hand on the flop, the turn or the river.
struct TSituation {
    TOwnClasses Own;
    TThreats Threats;

    auto operator<=>(const TSituation&) const = default;
};

using TSituationRecords = std::map<TSituation, TTableSizeArray<TRecord>>; // by the number of players

// A situation's rank is the percentage of hands that are weaker.
struct TRankedSituation {
    TSituation Situation;
    double Hands;
    double Rank;
};

std::vector<TRankedSituation> RankSituations(const TSituationRecords& records, int players) {
    std::vector<std::pair<TSituation, TRecord>> byStrength;
    for (const auto& [situation, recordOfSize] : records)
        byStrength.emplace_back(situation, recordOfSize[players]);
    std::ranges::stable_sort(byStrength, std::less(),
                             [](const auto& entry) { return entry.second.PotsPerHand(); });
    double allHands = 0;
    for (const auto& [situation, record] : byStrength)
        allHands += record.Hands;

    std::vector<TRankedSituation> ranked;
    double weaker = 0;
    for (const auto& [situation, record] : byStrength) {
        const double hands = record.Hands;
        ranked.push_back({situation, hands, 100 * (weaker + hands / 2) / allHands});
        weaker += hands;
    }
    return ranked;
}

// Finds the entries of one street's table whose sums come closest to the ranks of the situations.
class TStreetFit {
public:
    explicit TStreetFit(const std::vector<TRankedSituation>& situations) {
        for (int own = 1; own <= OwnClassCount; ++own)
            for (TEntry& entry : Entries_[own])
                entry.Value = 100.0 * own / OwnClassCount; // the classes are numbered by strength, roughly
        constexpr int passes = 100;
        for (int pass = 0; pass < passes; ++pass)
            Improve(situations);
    }

    void WriteTo(TStatisticsTables::TPostFlopStreet& table) const {
        for (int own = 1; own <= OwnClassCount; ++own)
            for (int threat = 1; threat <= ThreatClassCount; ++threat)
                table[own][threat] = static_cast<int>(std::lround(Entries_[own][threat].Value));
    }

    // False for an entry that no hand looks up.
    bool IsUsed(int own, int threat) const { return Entries_[own][threat].Used; }

private:
    struct TEntry {
        double Value = 0;
        bool Used = false;
        double Hands = 0; // that read the entry in this pass
        double Error = 0; // of all these hands together
    };

    // The entries that a player adds up: for each own class that of the worst threat.
    std::vector<TEntry*> EntriesOf(const TSituation& situation) {
        std::vector<TEntry*> entries;
        for (TOwnClass own : situation.Own) {
            TEntry* worst = nullptr;
            for (TThreat threat : situation.Threats) {
                TEntry& entry = Entries_[own][threat];
                entry.Used = true;
                if (!worst || entry.Value < worst->Value)
                    worst = &entry;
            }
            entries.push_back(worst);
        }
        return entries;
    }

    void Improve(const std::vector<TRankedSituation>& situations) {
        for (const auto& [situation, hands, rank] : situations) {
            const std::vector<TEntry*> entries = EntriesOf(situation);
            double error = rank;
            for (const TEntry* entry : entries)
                error -= entry->Value;
            for (TEntry* entry : entries) {
                entry->Hands += hands;
                entry->Error += hands * error / static_cast<double>(entries.size());
            }
        }
        for (auto& threats : Entries_)
            for (TEntry& entry : threats) {
                if (entry.Hands > 0)
                    entry.Value = std::clamp(entry.Value + entry.Error / entry.Hands, 0.0, 100.0);
                entry.Hands = entry.Error = 0;
            }
    }

    TRangeArray<TRangeArray<TEntry, 1, ThreatClassCount>, 1, OwnClassCount> Entries_;
};

// TPlayer takes its thresholds for all streets from the table for the flop with ten players, by counting
// entries. So in that table, the entries that no hand looks up get values such that p percent of all entries
// reach 100 - p, as the best p percent of the hands do.
void SpreadEntries(const TStreetFit& fit, TStatisticsTables::TPostFlopStreet& table) {
    std::array<int, 101> counts{};
    std::vector<int*> unused; // the strongest classes first
    for (int own = OwnClassCount; own >= 1; --own)
        for (int threat = 1; threat <= ThreatClassCount; ++threat) {
            int& entry = table[own][threat];
            if (fit.IsUsed(own, threat))
                ++counts[entry];
            else
                unused.push_back(&entry);
        }

    int reached = 0;
    auto next = unused.begin();
    for (int percent = 0; percent <= 100; ++percent) {
        const int value = 100 - percent;
        reached += counts[value];
        for (; reached < EntriesIn(percent, OwnClassCount * ThreatClassCount) && next != unused.end();
             ++reached)
            **next++ = value;
    }
}

void RatePostFlop(TStatisticsTables& tables) {
    constexpr int deals = 200'000;
    TRangeArray<TSituationRecords, 1, 3> records;
    TDeck deck;
    BuildDeck(deck);
    TDeal deal;
    for (int i = 0; i < deals; ++i) {
        DealTable(deck, deal);
        for (int street = 1; street <= 3; ++street) {
            const int knownCards = street + 4;
            TSeatArray<TTableSizeArray<TRecord>*> recordsOfSeat;
            for (int seat = 1; seat <= SeatCount; ++seat)
                recordsOfSeat[seat] = &records[street][{ClassifyOwnHand(deal.Cards[seat], knownCards),
                                                        ClassifyBoardThreats(deal.Cards[seat], knownCards)}];
            for (int players = 2; players <= SeatCount; ++players)
                PlayOut(deal, players, [&](int seat) -> TRecord& { return (*recordsOfSeat[seat])[players]; });
        }
    }
    for (int street = 1; street <= 3; ++street)
        for (int players = 2; players <= SeatCount; ++players) {
            const TStreetFit fit(RankSituations(records[street], players));
            auto& table = tables.PostFlop[players][street];
            fit.WriteTo(table);
            if (street == 1 && players == SeatCount)
                SpreadEntries(fit, table);
        }
}

} // namespace

int main(int argumentCount, char** arguments) {
    if (argumentCount != 2) {
        std::cerr << "usage: make_statistics FILE\n";
        return 2;
    }
    ReseedCardRandom(1);
    const auto tables = std::make_unique<TStatisticsTables>();
    RatePreFlop(*tables);
    RatePostFlop(*tables);
    std::ofstream file(arguments[1], std::ios::binary);
    file << FormatStatisticsFile(*tables) << std::flush;
    if (!file) {
        std::cerr << "cannot write " << arguments[1] << '\n';
        return 1;
    }
}
