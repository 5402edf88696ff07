#pragma once

#include "cxGrid.h"
#include "cxGridTableView.h"

// Shows the guests of a card club in tables: plain, in groups with sums, with notes below them, and with the
// evenings of each. All are in one look, which can be changed.
class TGridSheet : public TCustomControl {
    Q_OBJECT

public:
    Q_INVOKABLE TGridSheet() = default;
    void Create(TComponent* owner) override;

    void Dress(TcxLookAndFeelKind kind, bool native);

private:
    struct TColumn {
        const char* Caption;
        const TcxValueType* Type;
        int Width;
    };
    TcxGridTableView* NewTable(TcxCustomGrid* grid, TcxGridLevel* level, const std::vector<TColumn>& columns);
    TcxGridTableView* AddGuests(const TRect& bounds, int count);
    void AddSummary(TcxGridTableView& table, TcxDataSummaryItems& items, int column, TcxSummaryKind kind);
    void AddGrouped(const TRect& bounds);
    void AddWithNotes(const TRect& bounds);
    void AddWithEvenings(const TRect& bounds);

    std::vector<TcxGrid*> Grids_;
};
