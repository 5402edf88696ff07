#pragma once

#include "u_cards.h"

#include <compare>
#include <cstdint>
#include <initializer_list>
#include <string>

// A set of class numbers from 1 to 32.
class TClassSet {
public:
    constexpr TClassSet() = default;
    constexpr TClassSet(std::initializer_list<int> members) {
        for (int member : members)
            Bits_ |= Bit(member);
    }

    constexpr bool Has(int member) const { return Bits_ & Bit(member); }
    constexpr bool Intersects(const TClassSet& other) const { return Bits_ & other.Bits_; }
    constexpr bool IsEmpty() const { return Bits_ == 0; }
    constexpr void Add(int member) { Bits_ |= Bit(member); }
    constexpr void Add(const TClassSet& other) { Bits_ |= other.Bits_; }
    constexpr void Remove(const TClassSet& other) { Bits_ &= ~other.Bits_; }

    constexpr auto operator<=>(const TClassSet&) const = default;

private:
    static constexpr std::uint32_t Bit(int member) { return std::uint32_t{1} << (member - 1); }

    std::uint32_t Bits_ = 0;
};

inline constexpr int OwnClassCount = 32;
inline constexpr int ThreatClassCount = 13;

// How strong a player's hole cards are together with the board. The first `count` cards are known.
TClassSet ClassifyOwnHand(const TSevenCards& cards, int count);

// What the board may give to others that the hole cards do not hold.
TClassSet ClassifyBoardThreats(const TSevenCards& cards, int count);

std::string OwnClassName(int number);
std::string ThreatClassName(int number);
std::string OwnClassSetText(const TClassSet& set);
std::string ThreatSetText(const TClassSet& set);
