#pragma once

#include "Variant.h"

#include <vector>

class TcxCustomDataController;

// A row that is meant, wherever saving, sorting, filtering and reading anew take it. Whoever points at a row
// while something may yet be saved holds one of these, and finds the row's number afterwards.
class TcxRecordMark {
public:
    TcxRecordMark() = default;
    TcxRecordMark(const TcxCustomDataController& controller, int rowIndex); // below 0: none

    int FindRow(TcxCustomDataController& controller) const; // opens what hides it; -1: it has gone

private:
    int FindGroup(const TcxCustomDataController& controller) const;
    bool IsGroup(const TcxCustomDataController& controller, int group) const;

    int Row_ = -1; // where it was
    qint64 RecordId_ = 0;
    std::vector<TVariant> GroupValues_; // from the outermost level to its own; empty for a data row
};
