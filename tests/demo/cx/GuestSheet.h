#pragma once

#include "cxGrid.h"
#include "cxGridTableView.h"

// Tables of the guests of a card club, all in one look, which can be changed.
class TGuestSheet : public TCustomControl {
    Q_OBJECT

public:
    static constexpr TSize SheetSize{1000, 640};

    void Create(TComponent* owner) override;
    void Dress(TcxLookAndFeelKind kind, bool native);

protected:
    enum TGuestColumn { gName, gTown, gSince, gEvenings, gBalance, gMember, gChips, gNotes };
    struct TColumn {
        const char* Caption;
        const TcxValueType* Type;
        int Width;
    };

    struct TGuest {
        const char* Name;
        const char* Town;
        const char* Notes;
    };
    static const std::vector<TGuest>& Guests();
    static int Scattered(int number, int range);
    TcxGridLevel* AddGrid(int quarter); // of the sheet
    void ShowTable(TcxGridTableView* table, TcxGridLevel* level, const std::vector<TColumn>& columns);
    void ShowGuests(TcxGridTableView* table, int quarter, int count); // in a quarter of the sheet

private:
    std::vector<TcxGrid*> Grids_;
};
