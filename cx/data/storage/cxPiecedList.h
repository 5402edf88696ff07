#pragma once

#include <algorithm>
#include <span>
#include <vector>

// A list in which inserting and deleting cost about the same at every place, also among millions: it lies in
// pieces, and only one of them is moved.
template <class T>
class TcxPiecedList {
public:
    TcxPiecedList() = default;
    explicit TcxPiecedList(const std::vector<T>& items) {
        constexpr int Length = MaxLength / 2; // leaves room to insert
        for (auto first = items.begin(); first != items.end();) {
            const auto last = first + std::min<ptrdiff_t>(Length, items.end() - first);
            Pieces_.emplace_back(first, last);
            Ends_.push_back(int(last - items.begin()));
            first = last;
        }
    }

    int Count() const { return Ends_.empty() ? 0 : Ends_.back(); }
    const T& operator[](int index) const {
        const int piece = PieceOf(index);
        return Pieces_[piece][index - StartOf(piece)];
    }
    T& operator[](int index) { return const_cast<T&>(std::as_const(*this)[index]); }

    void Insert(int index, const T& item) {
        if (Pieces_.empty()) {
            Pieces_.emplace_back();
            Ends_.push_back(0);
        }
        int piece = index == Count() ? int(Pieces_.size()) - 1 : PieceOf(index);
        if (int(Pieces_[piece].size()) == MaxLength) {
            Split(piece);
            piece += index >= Ends_[piece];
        }
        Pieces_[piece].insert(Pieces_[piece].begin() + index - StartOf(piece), item);
        std::for_each(Ends_.begin() + piece, Ends_.end(), [](int& end) { ++end; });
    }

    void Delete(int index) {
        const int piece = PieceOf(index);
        Pieces_[piece].erase(Pieces_[piece].begin() + index - StartOf(piece));
        std::for_each(Ends_.begin() + piece, Ends_.end(), [](int& end) { --end; });
        if (Pieces_[piece].empty()) {
            Pieces_.erase(Pieces_.begin() + piece);
            Ends_.erase(Ends_.begin() + piece);
        }
    }

    // Where the item is between two places, the second excluded; -1 when it isn't there.
    int Find(const T& item, int first, int last) const {
        while (first < last) {
            const int piece = PieceOf(first), start = StartOf(piece);
            const auto items = Pieces_[piece].begin();
            const auto end = items + std::min(last, Ends_[piece]) - start;
            if (const auto place = std::find(items + first - start, end, item); place != end)
                return start + int(place - items);
            first = Ends_[piece];
        }
        return -1;
    }

    bool DeleteAll(const T& item) {
        const int count = Count();
        for (std::vector<T>& piece : Pieces_)
            std::erase(piece, item);
        std::erase_if(Pieces_, [](const std::vector<T>& piece) { return piece.empty(); });
        Ends_.clear();
        for (const std::vector<T>& piece : Pieces_)
            Ends_.push_back(Count() + int(piece.size()));
        return Count() != count;
    }

    // The first place whose item doesn't come before what is looked for.
    template <class F>
    int PartitionPoint(const F& isBefore) const {
        const auto piece = std::partition_point(
            Pieces_.begin(), Pieces_.end(), [&](const std::vector<T>& it) { return isBefore(it.back()); });
        if (piece == Pieces_.end())
            return Count();
        return StartOf(int(piece - Pieces_.begin())) +
               int(std::partition_point(piece->begin(), piece->end(), isBefore) - piece->begin());
    }

    template <class F>
    void ForEachPiece(const F& visit) {
        for (std::vector<T>& piece : Pieces_)
            visit(std::span<T>(piece));
    }

    std::vector<T> ToVector() const {
        std::vector<T> items;
        items.reserve(Count());
        for (const std::vector<T>& piece : Pieces_)
            items.insert(items.end(), piece.begin(), piece.end());
        return items;
    }

private:
    static constexpr int MaxLength = 1024;

    int StartOf(int piece) const { return piece == 0 ? 0 : Ends_[piece - 1]; }

    // Most questions are for the next item, or one near it.
    int PieceOf(int index) const {
        if (Last_ >= int(Pieces_.size()) || index < StartOf(Last_) || index >= Ends_[Last_])
            Last_ = int(std::upper_bound(Ends_.begin(), Ends_.end(), index) - Ends_.begin());
        return Last_;
    }

    void Split(int piece) {
        const auto half = Pieces_[piece].begin() + MaxLength / 2;
        std::vector<T> second(half, Pieces_[piece].end());
        Pieces_[piece].erase(half, Pieces_[piece].end());
        Pieces_.insert(Pieces_.begin() + piece + 1, std::move(second));
        Ends_.insert(Ends_.begin() + piece, StartOf(piece) + MaxLength / 2);
    }

    std::vector<std::vector<T>> Pieces_; // none is empty
    std::vector<int> Ends_;              // the place behind each piece
    mutable int Last_ = 0;               // the piece that was asked for last
};
