#pragma once

#include <vector>

// A Fenwick tree: numbers of at least 0, where changing one and summing up both take O(log n).
class TcxPartialSums {
public:
    TcxPartialSums() = default;
    explicit TcxPartialSums(const std::vector<int>& numbers);

    int Total() const { return Total_; }
    void Set(int index, int number);
    int SumBefore(int index) const;
    int IndexAt(int sum) const; // the number in whose share of the total `sum` falls

private:
    std::vector<int> Numbers_;
    std::vector<int> Sums_; // each is the sum of some adjacent numbers
    int Total_ = 0;
};
