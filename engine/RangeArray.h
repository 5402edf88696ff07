#pragma once

#include <array>
#include <cassert>

// An array whose first index is not 0: seats run from 1 to 10, cards from 1 to 52.
template <class T, int First, int Last>
class TRangeArray {
public:
    T& operator[](int index) {
        assert(index >= First && index <= Last);
        return Items_[index - First];
    }
    const T& operator[](int index) const {
        assert(index >= First && index <= Last);
        return Items_[index - First];
    }

    void fill(const T& value) { Items_.fill(value); }
    auto begin() { return Items_.begin(); }
    auto end() { return Items_.end(); }
    auto begin() const { return Items_.begin(); }
    auto end() const { return Items_.end(); }

    bool operator==(const TRangeArray&) const = default;

private:
    std::array<T, Last - First + 1> Items_{};
};

inline constexpr int SeatCount = 10;

// One value for each seat, 1 to 10.
template <class T>
using TSeatArray = TRangeArray<T, 1, SeatCount>;
