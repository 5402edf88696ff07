#pragma once

#include "Variant.h"

#include <vector>

class TcxCustomDataControllerInfo;
class TcxCustomDataField;

// Which groups were expanded or selected before they are built anew. They are found again by their values.
class TcxDataExpandingInfos {
public:
    enum TStates { Expanded = 1, Selected = 2, Anchor = 4 }; // Anchor: Shift selects from this row

    explicit TcxDataExpandingInfos(TcxCustomDataControllerInfo& info) : Info_(info) {}

    void Save(int states);
    void SaveForReload(); // before the records are read anew; the next pass restores this and saves nothing
    // Also updates the row indexes in the selection, which names the same records as before.
    void Restore();
    void Clear();
    void FieldChanged(const TcxCustomDataField* field); // drops groups that were saved by this field

private:
    struct TGroup {
        int Parent; // among the saved ones
        int Level;
        TVariant Value;
        int States;
        std::vector<int> Records; // by which it is found when all of them have another value now, else empty
    };

    bool IsRenamed(int group) const;
    std::vector<int> RecordsOf(int group) const;
    int GroupOfRecords(const TGroup& saved) const;
    std::vector<int> FindGroups() const;
    void RestoreSelection(const std::vector<int>& found);

    TcxCustomDataControllerInfo& Info_;
    int States_ = 0;
    bool Held_ = false;
    std::vector<TcxCustomDataField*> Fields_;
    std::vector<TGroup> Groups_; // parents before their children
};
