#pragma once

class TcxCustomDataControllerInfo;
class TcxCustomDataField;

// Which groups were expanded or selected before they are built anew, by their values.
class TcxDataExpandingInfos {
public:
    enum TStates { Expanded = 1, Selected = 2 };

    explicit TcxDataExpandingInfos(TcxCustomDataControllerInfo& info) : Info_(info) {}

    void Save(int states);
    // Expands and selects the groups again, where they are still there, and gives the selected data rows
    // their new rows. The selection always names the records that were selected.
    void Restore();
    void Clear();
    void FieldChanged(const TcxCustomDataField* field); // forgets what was saved by it

private:
    TcxCustomDataControllerInfo& Info_;
    int States_ = 0;
};
