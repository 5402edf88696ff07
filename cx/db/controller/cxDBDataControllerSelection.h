#pragma once

#include "cxDataControllerSelection.h"

class TcxDBDataController;

// In grid mode rows can be selected that aren't loaded.
class TcxDBDataControllerSelection : public TcxDataControllerSelection {
public:
    explicit TcxDBDataControllerSelection(TcxDBDataController& controller);

    int SelectedRowIndex(int index) const override;
    TVariant SelectionKey(int index) const override;
    void SelectAllRows() override;
    void SelectToRow(int rowIndex, bool keepSelection) override;
    int SelectionAnchorRow() const override;
    bool HasSelectionAnchor() const override;
    void ChangeSelectionAnchor(int rowIndex) override;

private:
    TcxDBDataController& Controller_;
};
