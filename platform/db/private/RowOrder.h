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
    void Assign(std::vector<qint64> ids, std::vector<quint64> keys, bool isById);
    int Count() const { return int(Ids_.size()); }
    qint64 IdAt(int row) const { return Ids_[row]; }
    std::span<const qint64> IdsFrom(int row, int count) const { return std::span(Ids_).subspan(row, count); }
    TRowDigest& SeenAt(int row) { return Seen_[row]; }                      // what it held when it was shown
    quint64 KeyAt(int row) const { return Keys_.empty() ? 0 : Keys_[row]; } // a hash of its key; 0: not known
    void SetKey(int row, quint64 key) {
        if (!Keys_.empty())
            Keys_[row] = key;
    }

    int RowOf(qint64 id) const;  // -1: it isn't there
    int RowFor(qint64 id) const; // where it is or would be, in rows that are ordered by id
    int NextById(int row) const; // the row with the next greater id; -1: there is none

    void Insert(int row, qint64 id, quint64 key);
    void Erase(std::vector<int> rows);

private:
    void SortById() const;
    std::vector<int>::iterator FindById(qint64 id) const;

    std::vector<qint64> Ids_;
    std::vector<TRowDigest> Seen_;
    std::vector<quint64> Keys_; // none where the ids are the only keys
    bool IsById_ = true;
    mutable std::vector<int> RowsById_; // sorted by id; made on demand, if the rows aren't in that order
};
