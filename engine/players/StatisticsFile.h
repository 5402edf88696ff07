#pragma once

#include "HandClasses.h"
#include "u_cards.h"

#include <memory>
#include <string>

// One value for each number of players from 2 to 10.
template <class T>
using TTableSizeArray = TRangeArray<T, 2, SeatCount>;

inline constexpr int HighestRating = 101; // 0 to 100 in percent; 101 for what adds nothing to a hand

// What the computer players know of the worth of hands, 0 to HighestRating.
struct TStatisticsTables {
    using TPostFlopStreet = TRangeArray<TRangeArray<int, 1, ThreatClassCount>, 1, OwnClassCount>;

    TTableSizeArray<std::array<int, StartingHandCount>> PreFlop;  // [seated][starting hand]
    TTableSizeArray<TRangeArray<TPostFlopStreet, 1, 3>> PostFlop; // [in pot][street][own class][threat]
};

// Finds the tables of a player: his own file next to the program, or the one for all. Players with equal
// files share the tables.
class TStatisticsFiles {
public:
    std::shared_ptr<const TStatisticsTables> TablesFor(const std::string& playerName);

private:
    std::shared_ptr<const TStatisticsTables> Load(const std::string& fileName);

    std::string Content_; // of the file parsed last
    std::shared_ptr<const TStatisticsTables> Tables_;
};

// None when the content is not a whole, well-formed statistics file.
std::shared_ptr<const TStatisticsTables> ParseStatisticsFile(const std::string& content);
std::string FormatStatisticsFile(const TStatisticsTables& tables);
