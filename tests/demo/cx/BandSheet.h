#pragma once

#include "GuestSheet.h"
#include "cxGridBandedTableView.h"

// Shows guests in bands: side by side, fixed at the edges, in several rows, and with own colours.
class TBandSheet : public TGuestSheet {
    Q_OBJECT

public:
    Q_INVOKABLE TBandSheet() = default;
    void Create(TComponent* owner) override;

private:
    struct TBand {
        const char* Caption;
        std::vector<std::vector<TGuestColumn>> Rows;
        TcxGridBandFixedKind FixedKind = fkNone;
    };
    TcxGridBandedTableView* ShowInBands(int quarter, const std::vector<TBand>& bands);
    void AddColored(int quarter);
};
