#pragma once

#include "Variant.h"

#include <vector>

class TcxCustomDataControllerInfo;
class TcxCustomDataField;

// Which groups were expanded or selected before they are built anew. They are found again by their values.
class TcxDataExpandingInfos {
public:
    enum TStates { Expanded = 1, Selected = 2 };

    explicit TcxDataExpandingInfos(TcxCustomDataControllerInfo& info) : Info_(info) {}

    void Save(int states);
    void SaveForReload(); // before the records are read anew; the next pass restores this and saves nothing
    // Also gives the selected data rows their new rows: the selection always names the records that were
    // selected.
    void Restore();
    void Clear();
    void FieldChanged(const TcxCustomDataField* field); // what was saved by it is worth nothing now

private:
    struct TGroup {
        int Parent; // among the saved ones
        int Level;
        TVariant Value;
        int States;
        // When all its records changed their values may be those of another group now: only one with this
        // record in front and as many is the same. Else -1.
        int FirstRecord;
        int RecordCount;
    };

    TGroup Describe(int index, int parent) const;
    bool IsSame(const TGroup& saved, int group) const;
    std::vector<int> FindGroups() const;
    void RestoreSelection(const std::vector<int>& selectedGroups);

    TcxCustomDataControllerInfo& Info_;
    int States_ = 0;
    bool Held_ = false;
    std::vector<TcxCustomDataField*> Fields_;
    std::vector<TGroup> Groups_; // each behind the one that it lies in
};
