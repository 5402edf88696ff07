#pragma once

#include <QtGlobal>

#include <vector>

// Which rows of a dataset came, went, moved or have other values. What they are now the dataset tells: any
// number of changes add up to one. While others change, the rows that aren't named keep their order.
class TRowChanges {
public:
    static TRowChanges OfAll();

    bool All() const { return All_; }                       // they are too many, or nobody knows which
    const std::vector<qint64>& Ids() const { return Ids_; } // each once
    bool IsEmpty() const { return !All_ && Ids_.empty(); }
    bool Has(qint64 id) const;

    void Add(qint64 id);
    void Add(const TRowChanges& later);
    void AddAll();
    void Renumber(qint64 old, qint64 now);

private:
    bool All_ = false;
    std::vector<qint64> Ids_; // going up
};
