#pragma once

#include <QtGlobal>

#include <span>
#include <vector>

// Hashes of a row's values, to see whether they have changed. The first is that of the key, or without a key
// of the texts: if it differs, the id may belong to another record now.
struct TRowDigest {
    quint32 Who = 0;
    quint32 Rest = 0;
    bool operator==(const TRowDigest& other) const = default;
};
inline constexpr TRowDigest UnreadRow, MissingRow{.Who = 2}; // a row that exists has an odd Who

// The rows of a table in their order, each found by its id.
class TRowOrder {
public:
    void Assign(std::vector<qint64> ids, bool isById);
    int Count() const { return int(Ids_.size()); }
    qint64 IdAt(int place) const { return Ids_[place]; }
    std::span<const qint64> IdsFrom(int place, int count) const {
        return std::span(Ids_).subspan(place, count);
    }
    TRowDigest& SeenAt(int place) { return Seen_[place]; } // what it held when it was shown

    int PlaceOf(qint64 id) const;   // -1: it isn't there
    int PlaceById(qint64 id) const; // where it is or would be, in rows that are ordered by id
    int NextById(int place) const;  // the place of the next greater id; -1: there is none

    void Insert(int place, qint64 id);
    void Erase(std::vector<int> places);

private:
    void SortPlaces() const;
    std::vector<int>::iterator FindPlace(qint64 id) const;

    std::vector<qint64> Ids_;
    std::vector<TRowDigest> Seen_;
    bool IsById_ = true;
    mutable std::vector<int> Places_; // sorted by id; made on demand, if the rows aren't in that order
};
