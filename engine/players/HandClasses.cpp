#include "HandClasses.h"

#include <algorithm>
#include <array>

namespace {

// How often each suit and each rank comes among some cards.
struct TCardCounts {
    std::array<int, SuitCount + 1> Suits{};
    std::array<int, AceRank + 1> Ranks{};

    void Add(const TCard& card) {
        ++Suits[card.Suit];
        ++Ranks[card.Rank];
    }

    bool HasRank(int rank) const { return Ranks[rank] > 0; }

    int HighestRank() const {
        int rank = AceRank;
        while (rank > 0 && !HasRank(rank))
            --rank;
        return rank;
    }
};

constexpr std::array<int, 5> Wheel = {5, 4, 3, 2, AceRank};

std::array<int, 5> StraightFrom(int high) {
    return {high, high - 1, high - 2, high - 3, high - 4};
}

int RanksPresent(const TCardCounts& cards, const std::array<int, 5>& ranks) {
    return static_cast<int>(std::ranges::count_if(ranks, [&](int rank) { return cards.HasRank(rank); }));
}

int CardsAmong(const TCardCounts& cards, const std::array<int, 5>& ranks) {
    int count = 0;
    for (int rank : ranks)
        count += cards.Ranks[rank];
    return count;
}

// Judges the hole cards by their part in what they make with the board.
class TOwnHandClassifier {
public:
    TOwnHandClassifier(const TSevenCards& cards, int count) : Cards_(cards), Count_(count) {
        for (int i = 1; i <= count; ++i) {
            All_.Add(cards[i]);
            if (i <= 2)
                Hole_.Add(cards[i]);
        }
        HoleHigh_ = Hole_.HighestRank();
        BoardHigh_ = AceRank;
        while (BoardHigh_ > 0 && All_.Ranks[BoardHigh_] <= Hole_.Ranks[BoardHigh_])
            --BoardHigh_;
    }

    // Collects all classes that fit the hand. The search ends with a flush or better, with three of a kind or
    // two pair, and with a draw to the straight from the Ace to the Five.
    TOwnClasses Classify() {
        if (FindStraightFlush() || FindFourOfAKind() || FindFullHouse() || FindFlush())
            return Found_;
        FindFlushDraw();
        if (!FindStraight() && FindStraightDraw())
            return Found_;
        if (FindThreeOfAKind() || FindTwoPair())
            return Found_;
        FindPair();
        if (HoleHigh_ > BoardHigh_)
            Found_.Add(ocHighCard);
        if (Found_.IsEmpty())
            Found_.Add(ocNone);
        return Found_;
    }

private:
    bool Found(TOwnClass ownClass) {
        Found_.Add(ownClass);
        return true;
    }

    bool BoardIsComplete() const { return Count_ == 7; }

    bool FindStraightFlush() {
        return HandCategory(EvaluateHand(Cards_, Count_)) == hcStraightFlush && Found(ocStraightFlush);
    }

    bool FindFourOfAKind() {
        for (int rank = AceRank; rank >= LowestRank; --rank)
            if (All_.Ranks[rank] == 4 && Hole_.Ranks[rank] == 2)
                return Found(ocFourOfAKind);
        return false;
    }

    // Both hole cards have one of these two ranks.
    bool BothHoleCardsIn(int rank, int other) const { return Hole_.Ranks[rank] + Hole_.Ranks[other] == 2; }
    bool AnyHoleCardIn(int rank, int other) const { return Hole_.Ranks[rank] + Hole_.Ranks[other] > 0; }

    bool FindFullHouse() {
        for (int three = AceRank; three >= LowestRank; --three) {
            if (All_.Ranks[three] != 3)
                continue;
            for (int pair = AceRank; pair >= LowestRank; --pair) {
                if (pair == three || All_.Ranks[pair] < 2)
                    continue;
                if (BothHoleCardsIn(three, pair))
                    return Found(HoleHigh_ < BoardHigh_ ? ocFullHouse : ocHighFullHouse);
                if (AnyHoleCardIn(three, pair))
                    return Found(ocWeakFullHouse);
            }
        }
        return false;
    }

    // Classes of a flush: weak, ordinary, high, with the King, with the Ace
    using TFlushGrades = std::array<TOwnClass, 5>;

    // Looks for a suit with at least `count` cards, one of them a hole card.
    bool FindCardsOfSuit(int count, const TFlushGrades& grades) {
        for (int suit = 1; suit <= SuitCount; ++suit) {
            if (All_.Suits[suit] < count || Hole_.Suits[suit] == 0)
                continue;
            if (HoleHigh_ == AceRank)
                return Found(grades[4]);
            if (HoleHigh_ == AceRank - 1)
                return Found(grades[3]);
            if (HoleHigh_ >= BoardHigh_)
                return Found(grades[2]);
            return Found(grades[Hole_.Suits[suit] == 2 ? 1 : 0]);
        }
        return false;
    }

    bool FindFlush() {
        return FindCardsOfSuit(5, {ocWeakFlush, ocFlush, ocHighFlush, ocKingFlush, ocAceFlush});
    }

    void FindFlushDraw() {
        if (!BoardIsComplete())
            FindCardsOfSuit(4, {ocPossibleWeakFlush, ocPossibleFlush, ocPossibleHighFlush,
                                ocPossibleKingFlush, ocPossibleAceFlush});
    }

    bool FindStraight() {
        for (int high = AceRank; high >= 6; --high) {
            const auto ranks = StraightFrom(high);
            const int holeCards = CardsAmong(Hole_, ranks);
            if (RanksPresent(All_, ranks) < 5 || holeCards == 0)
                continue;
            if (holeCards == 1)
                return Found(ocWeakStraight);
            if (high == AceRank)
                return Found(ocAceStraight);
            return Found(high == HoleHigh_ && HoleHigh_ >= BoardHigh_ ? ocHighStraight : ocStraight);
        }
        return RanksPresent(All_, Wheel) == 5 && CardsAmong(Hole_, Wheel) > 0 && Found(ocStraight);
    }

    // True when no other class is looked for: only with the draw to the straight from the Ace to the Five.
    bool FindStraightDraw() {
        for (int high = AceRank; high >= 6 && !BoardIsComplete(); --high) {
            const auto ranks = StraightFrom(high);
            if (!All_.HasRank(high) || RanksPresent(All_, ranks) < 4)
                continue;
            if (const int holeCards = CardsAmong(Hole_, ranks))
                Found(holeCards == 2 ? ocPossibleStraight : ocPossibleWeakStraight);
            return false;
        }
        return All_.HasRank(5) && RanksPresent(All_, Wheel) >= 4 && CardsAmong(Hole_, Wheel) > 0 &&
               Found(ocPossibleStraight);
    }

    bool FindThreeOfAKind() {
        for (int rank = AceRank; rank >= LowestRank; --rank) {
            if (All_.Ranks[rank] != 3 || !Hole_.HasRank(rank))
                continue;
            if (HoleHigh_ == rank && HoleHigh_ >= BoardHigh_)
                return Found(ocHighThree);
            return Found(Hole_.Ranks[rank] == 2 ? ocThreeOfAKind : ocWeakThree);
        }
        return false;
    }

    bool FindTwoPair() {
        for (int high = AceRank; high > LowestRank; --high) {
            for (int low = high - 1; low >= LowestRank; --low) {
                if (All_.Ranks[high] != 2 || All_.Ranks[low] != 2)
                    continue;
                if (BothHoleCardsIn(high, low))
                    return Found(HoleHigh_ == high && HoleHigh_ >= BoardHigh_ ? ocHighTwoPair : ocTwoPair);
                if (AnyHoleCardIn(high, low))
                    return Found(ocWeakTwoPair);
            }
        }
        return false;
    }

    void FindPair() {
        for (int rank = AceRank; rank >= LowestRank; --rank) {
            if (All_.Ranks[rank] != 2 || !Hole_.HasRank(rank))
                continue;
            if (HoleHigh_ == rank && HoleHigh_ > BoardHigh_)
                Found(ocOverPair);
            else
                Found(BoardHigh_ == HoleHigh_ ? ocHighPair : ocPair);
            return;
        }
    }

    const TSevenCards& Cards_;
    int Count_;
    TCardCounts All_;
    TCardCounts Hole_;
    int HoleHigh_;
    int BoardHigh_; // the highest rank on the board
    TOwnClasses Found_;
};

} // namespace

TOwnClasses ClassifyOwnHand(const TSevenCards& cards, int count) {
    return TOwnHandClassifier(cards, count).Classify();
}

TThreats ClassifyBoardThreats(const TSevenCards& cards, int count) {
    TCardCounts hole;
    TCardCounts board;
    for (int i = 1; i <= count; ++i)
        (i <= 2 ? hole : board).Add(cards[i]);
    const int holeHigh = hole.HighestRank();
    const auto onBoardOnly = [&](int rank) { return board.HasRank(rank) && !hole.HasRank(rank); };

    TThreats threats;
    const auto addIf = [&](bool condition, TThreat threat) {
        if (condition)
            threats.Add(threat);
    };
    addIf(onBoardOnly(AceRank), thAce);
    addIf(board.HasRank(AceRank - 1) && !hole.HasRank(AceRank), thKing);
    for (int rank = AceRank; rank >= LowestRank; --rank) {
        const bool missed = !hole.HasRank(rank);
        addIf(onBoardOnly(rank) && rank > holeHigh, thHighCard);
        addIf(board.Ranks[rank] >= 2 && missed && rank > holeHigh, thHighPair);
        addIf(board.Ranks[rank] >= 2 && missed, thPair);
        addIf(board.Ranks[rank] >= 3 && missed, thThreeOfAKind);
        for (int lower = rank - 1; lower >= LowestRank; --lower) {
            if (board.Ranks[rank] < 2 || board.Ranks[lower] < 2)
                continue;
            const bool missedLower = !hole.HasRank(lower);
            addIf(missed && missedLower, thHighTwoPair);
            addIf(missed || missedLower, thTwoPair);
        }
    }
    for (int high = AceRank; high >= 5; --high) {
        if (!onBoardOnly(high) || hole.HasRank(high - 1))
            continue;
        const int nextThree = board.HasRank(high - 1) + board.HasRank(high - 2) + board.HasRank(high - 3);
        addIf(nextThree >= 2, thStraight);
        addIf(high >= 6 && nextThree + board.HasRank(high - 4) >= 3, thBigStraight);
    }
    for (int suit = 1; suit <= SuitCount; ++suit) {
        const int onBoard = board.Suits[suit];
        addIf((onBoard >= 3 && hole.Suits[suit] == 0) || (onBoard >= 4 && hole.Suits[suit] == 1), thFlush);
        addIf(onBoard >= 4 && hole.Suits[suit] == 0, thBigFlush);
    }
    addIf(threats.IsEmpty(), thNone);
    return threats;
}

static constexpr std::array<const char*, OwnClassCount> OwnClassNames = {
    "None",
    "High Card",
    "Pair",
    "High Pair",
    "Over Pair",
    "Weak Two Pair",
    "Two Pair",
    "High Two Pair",
    "Weak Three",
    "Three of a Kind",
    "High Three of a Kind",
    "Possible Weak Straight",
    "Possible Straight",
    "Weak Straight",
    "Straight",
    "High Straight",
    "Ace Straight",
    "Possible Weak Flush",
    "Possible Flush",
    "Possible High Flush",
    "Possible King Flush",
    "Possible Ace Flush",
    "Weak Flush",
    "Flush",
    "High Flush",
    "King Flush",
    "Ace Flush",
    "Weak Full House",
    "Full House",
    "High Full House",
    "Four of a Kind",
    "Straight Flush",
};

static constexpr std::array<const char*, ThreatClassCount> ThreatClassNames = {
    "None",         "Ace",           "King",      "High Card",       "High Pair",
    "Pair",         "High Two Pair", "Two Pair",  "Three Of A Kind", "Straight",
    "Big Straight", "Flush",         "Big Flush",
};

std::string OwnClassName(int number) {
    if (number < 1 || number > OwnClassCount)
        return "Missisng" + std::to_string(number) + "*";
    return OwnClassNames[number - 1];
}

std::string ThreatClassName(int number) {
    if (number < 1 || number > ThreatClassCount)
        return "Missing" + std::to_string(number);
    return ThreatClassNames[number - 1];
}

template <class TClass>
static std::string JoinNames(const TClassSet<TClass>& set, std::string (*name)(int)) {
    std::string text;
    for (TClass member : set) {
        if (!text.empty())
            text += "; ";
        text += name(member);
    }
    return text;
}

std::string OwnClassSetText(const TOwnClasses& set) {
    return JoinNames(set, OwnClassName);
}

std::string ThreatSetText(const TThreats& set) {
    return JoinNames(set, ThreatClassName);
}
