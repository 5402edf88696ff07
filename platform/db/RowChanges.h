#pragma once

#include <QtGlobal>

#include <vector>

// The ids of rows that were added, deleted, moved or written, not what happened to them: the dataset has
// their present state. All other rows keep their order.
class TRowChanges {
public:
    static TRowChanges OfAll();

    bool All() const { return All_; }                       // too many to list, or not known which
    const std::vector<qint64>& Ids() const { return Ids_; } // each once
    bool IsEmpty() const { return !All_ && Ids_.empty(); }
    bool Has(qint64 id) const;

    void Add(qint64 id);
    void Add(const TRowChanges& later);
    void AddAll();
    void Renumber(qint64 old, qint64 now);

private:
    bool All_ = false;
    std::vector<qint64> Ids_; // ascending
};
