#include "cxPartialSums.h"

#include <bit>

// Places count from 1. Sums_[place] sums as many numbers, up to its own, as the lowest bit of the place says:
// Sums_[6] has the numbers 5 and 6.
static size_t LowestBit(size_t place) {
    return place & -place;
}

TcxPartialSums::TcxPartialSums(const std::vector<int>& numbers)
    : Numbers_(numbers), Sums_(numbers.size() + 1) {
    for (size_t place = 1; place < Sums_.size(); ++place) {
        Total_ += numbers[place - 1];
        Sums_[place] += numbers[place - 1];
        if (const size_t next = place + LowestBit(place); next < Sums_.size())
            Sums_[next] += Sums_[place];
    }
}

void TcxPartialSums::Set(int index, int number) {
    const int change = number - Numbers_[index];
    Numbers_[index] = number;
    Total_ += change;
    for (size_t place = index + 1; place < Sums_.size(); place += LowestBit(place))
        Sums_[place] += change;
}

int TcxPartialSums::SumBefore(int index) const {
    int sum = 0;
    for (size_t place = index; place > 0; place -= LowestBit(place))
        sum += Sums_[place];
    return sum;
}

int TcxPartialSums::IndexAt(int sum) const {
    size_t place = 0;
    for (size_t step = std::bit_floor(Sums_.size()); step > 0; step /= 2)
        if (place + step < Sums_.size() && Sums_[place + step] <= sum) {
            place += step;
            sum -= Sums_[place];
        }
    return int(place);
}
