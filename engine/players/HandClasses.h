#pragma once

#include "u_cards.h"

#include <bit>
#include <compare>
#include <cstdint>
#include <initializer_list>
#include <string>

// How strong a player's hole cards are together with the board, from the weakest. "Possible" means that one
// card is missing.
enum TOwnClass {
    ocNone = 1,
    ocHighCard,
    ocPair,
    ocHighPair,
    ocOverPair,
    ocWeakTwoPair,
    ocTwoPair,
    ocHighTwoPair,
    ocWeakThree,
    ocThreeOfAKind,
    ocHighThree,
    ocPossibleWeakStraight,
    ocPossibleStraight,
    ocWeakStraight,
    ocStraight,
    ocHighStraight,
    ocAceStraight,
    ocPossibleWeakFlush,
    ocPossibleFlush,
    ocPossibleHighFlush,
    ocPossibleKingFlush,
    ocPossibleAceFlush,
    ocWeakFlush,
    ocFlush,
    ocHighFlush,
    ocKingFlush,
    ocAceFlush,
    ocWeakFullHouse,
    ocFullHouse,
    ocHighFullHouse,
    ocFourOfAKind,
    ocStraightFlush,
};
inline constexpr int OwnClassCount = ocStraightFlush;

// What the board may give to the other players but not to this one.
enum TThreat {
    thNone = 1,
    thAce,
    thKing,
    thHighCard,
    thHighPair,
    thPair,
    thHighTwoPair,
    thTwoPair,
    thThreeOfAKind,
    thStraight,
    thBigStraight,
    thFlush,
    thBigFlush,
};
inline constexpr int ThreatClassCount = thBigFlush;

// A set of classes, which are numbered from 1 to 32 at most. It is walked in ascending order.
template <class TClass>
class TClassSet {
public:
    constexpr TClassSet() = default;
    constexpr TClassSet(std::initializer_list<TClass> members) {
        for (TClass member : members)
            Add(member);
    }

    constexpr bool Has(TClass member) const { return Bits_ & Bit(member); }
    constexpr bool Intersects(const TClassSet& other) const { return Bits_ & other.Bits_; }
    constexpr bool IsEmpty() const { return Bits_ == 0; }
    constexpr void Add(TClass member) { Bits_ |= Bit(member); }
    constexpr void Add(const TClassSet& other) { Bits_ |= other.Bits_; }
    constexpr void Remove(const TClassSet& other) { Bits_ &= ~other.Bits_; }

    constexpr auto operator<=>(const TClassSet&) const = default;

    class TIterator {
    public:
        constexpr explicit TIterator(std::uint32_t rest) : Rest_(rest) {}
        constexpr TClass operator*() const { return static_cast<TClass>(std::countr_zero(Rest_) + 1); }
        constexpr TIterator& operator++() {
            Rest_ &= Rest_ - 1;
            return *this;
        }
        constexpr bool operator==(const TIterator&) const = default;

    private:
        std::uint32_t Rest_;
    };
    constexpr TIterator begin() const { return TIterator(Bits_); }
    constexpr TIterator end() const { return TIterator(0); }

private:
    static constexpr std::uint32_t Bit(TClass member) { return std::uint32_t{1} << (member - 1); }

    std::uint32_t Bits_ = 0;
};

using TOwnClasses = TClassSet<TOwnClass>;
using TThreats = TClassSet<TThreat>;

// The first `count` cards are known.
TOwnClasses ClassifyOwnHand(const TSevenCards& cards, int count);
TThreats ClassifyBoardThreats(const TSevenCards& cards, int count);

std::string OwnClassName(int number);
std::string ThreatClassName(int number);
std::string OwnClassSetText(const TOwnClasses& set);
std::string ThreatSetText(const TThreats& set);
