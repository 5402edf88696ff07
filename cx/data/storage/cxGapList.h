#pragma once

#include <algorithm>
#include <vector>

// A list in which inserting and deleting cost as much as the distance from the place where that was done
// last: deleting one item after the other is cheap also in the middle of a million.
template <class T>
class TcxGapList {
public:
    int Count() const { return int(Items_.size() - GapLength_); }
    T& operator[](int index) { return Items_[Place(index)]; }
    const T& operator[](int index) const { return Items_[Place(index)]; }

    void Insert(int index, const T& item) {
        if (GapLength_ == 0) {
            GapStart_ = index;
            GapLength_ = Items_.size() / 16 + 16;
            Items_.insert(Items_.begin() + index, GapLength_, T());
        }
        MoveGap(index);
        Items_[GapStart_++] = item;
        --GapLength_;
    }

    void Delete(int index) {
        MoveGap(index);
        ++GapLength_;
    }

    void SetCount(int count) {
        MoveGap(Count());
        Items_.resize(Count());
        GapStart_ = GapLength_ = 0;
        Items_.resize(count);
    }

private:
    size_t Place(int index) const { return size_t(index) < GapStart_ ? index : index + GapLength_; }

    void MoveGap(size_t start) {
        const auto items = Items_.begin();
        if (start < GapStart_)
            std::copy_backward(items + start, items + GapStart_, items + GapStart_ + GapLength_);
        else
            std::copy(items + GapStart_ + GapLength_, items + start + GapLength_, items + GapStart_);
        GapStart_ = start;
    }

    std::vector<T> Items_;
    size_t GapStart_ = 0, GapLength_ = 0;
};
