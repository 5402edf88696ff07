#pragma once

#include "cxGridCustomizationForm.h"

class TcxGridBandedTableView;

class TcxGridBandedTableBandsListBox : public TcxCustomGridTableItemsListBox {
    Q_OBJECT

protected:
    void FillItems() override;
    TcxGridHitTest MakeHitTest(int item) const override;
};

// Has a page with the hidden bands before that with the columns.
class TcxGridBandedTableCustomizationForm : public TcxGridTableCustomizationForm {
    Q_OBJECT

public:
    void RefreshLists() override;
    void ShowBands() { ActivatePage(BandsPage_); }
    TRect PressedItemBounds(TcxGridHitCode kind) const override;

protected:
    void CreatePages() override;

private:
    TTabSheet* BandsPage_ = nullptr; // the parts are children
    TcxGridBandedTableBandsListBox* Bands_ = nullptr;
};
