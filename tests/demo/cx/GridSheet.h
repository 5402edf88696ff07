#pragma once

#include "GuestSheet.h"

// Shows guests in tables: plain, in groups with sums, with notes below them, and with the evenings of each.
class TGridSheet : public TGuestSheet {
    Q_OBJECT

public:
    Q_INVOKABLE TGridSheet() = default;
    void Create(TComponent* owner) override;

private:
    void AddSummary(TcxGridTableView& table, TcxDataSummaryItems& items, int column, TcxSummaryKind kind,
                    TcxSummaryPosition position);
    void AddGrouped(int quarter);
    void AddWithNotes(int quarter);
    void AddWithEvenings(int quarter);
    static void FillEvenings(TcxCustomDataController& data, int guest);
};
