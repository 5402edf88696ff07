#pragma once

#include <vector>

// Numbers, none below 0, whose sums are asked for while single ones change. Both cost a logarithm.
class TcxPartialSums {
public:
    TcxPartialSums() = default;
    explicit TcxPartialSums(const std::vector<int>& numbers);

    int Total() const { return Total_; }
    void Set(int index, int number);
    int SumBefore(int index) const;
    int IndexAt(int sum) const; // whose share of the total it falls into

private:
    std::vector<int> Numbers_;
    std::vector<int> Sums_; // each of some numbers that lie together
    int Total_ = 0;
};
