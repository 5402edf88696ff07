#pragma once

#include "Variant.h"

#include <vector>

class TcxCustomDataControllerInfo;
class TcxCustomDataField;

// Which groups were expanded or selected, or had the focus, before they are built anew. They are found again
// by their values.
class TcxDataExpandingInfos {
public:
    // Anchor: Shift selects from this row.
    enum TStates { Expanded = 1, Selected = 2, Anchor = 4, Focused = 8 };

    explicit TcxDataExpandingInfos(TcxCustomDataControllerInfo& info) : Info_(info) {}

    void Save(int states);
    void SaveForReload(); // before the records are read anew; the next pass restores this and saves nothing
    // Also updates the row indexes in the selection, which names the same records as before.
    void Restore();
    void Clear();
    void FieldChanged(const TcxCustomDataField* field); // drops groups that were saved by this field
    void FocusMoved();                                  // no saved group gets it back

private:
    struct TGroup {
        int Parent; // among the saved ones
        int Level;
        TVariant Value;
        int Record;                    // one that still belongs to it; -1: none, or not known
        std::vector<int> Records = {}; // all, when each of them has another value now
        int States = 0;
    };

    void ForgetRecords();
    int FocusedGroup() const;
    int RecordLeftIn(int group) const;
    std::vector<int> RecordsOf(int group) const;
    int GroupByRecords(const TGroup& saved, int parent) const;
    std::vector<int> FindGroups() const;
    void RestoreSelection(const std::vector<int>& found);

    TcxCustomDataControllerInfo& Info_;
    int States_ = 0;
    bool Held_ = false;
    std::vector<TcxCustomDataField*> Fields_;
    std::vector<TGroup> Groups_; // parents before their children
};
