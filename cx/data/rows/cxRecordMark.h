#pragma once

#include "Variant.h"

#include <vector>

class TcxCustomDataController;

// In grid mode a record begun in the row for new records also lies among the others.
bool IsNewRowAmongOthers(const TcxCustomDataController& controller, int record);

// Remembers a row by its record or group, to find it again after saving, sorting, filtering or reading. Code
// that holds a row index while an edit may yet be saved needs one of these.
class TcxRecordMark {
public:
    TcxRecordMark() = default;
    // Below 0: none. It takes the row behind the new one among the others.
    TcxRecordMark(const TcxCustomDataController& controller, int rowIndex);

    int FindRow(TcxCustomDataController& controller) const; // expands what hides it; -1: the row has gone

private:
    int FindGroup(const TcxCustomDataController& controller) const;
    bool IsGroup(const TcxCustomDataController& controller, int group) const;

    int Row_ = -1; // where it was
    qint64 RecordId_ = 0;
    std::vector<TVariant> GroupValues_; // from the outermost level to its own; empty for a data row
};
