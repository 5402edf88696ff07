#include "cxLookupGridOptions.h"

#include "cxLookupGrid.h"

void TcxLookupGridOptions::Create(TcxCustomLookupGrid* grid) {
    Grid_ = grid;
    TPersistent::Create();
}

TPersistent* TcxLookupGridOptions::GetOwner() const {
    return Grid_;
}

void TcxLookupGridOptions::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxLookupGridOptions*>(source);
    if (!other)
        return TPersistent::Assign(source);
    const auto copy = [&] {
        ColumnSorting = other->ColumnSorting;
        SetAnsiSort(other->AnsiSort());
        SetCaseInsensitive(other->CaseInsensitive());
        SetGridLines(other->GridLines_);
        SetRowSelect(other->RowSelect_);
        SetShowHeader(other->ShowHeader_);
    };
    if (Grid_)
        Grid_->ChangeAtOnce(copy);
    else
        copy();
}

void TcxLookupGridOptions::Changed() {
    const auto tellGrid = [this] {
        if (Grid_)
            Grid_->Changed();
    };
    WhileAlive(this, tellGrid, [this] { OnChanged(); });
}

void TcxLookupGridOptions::SetRowSelect(bool select) {
    RowSelect_ = select;
    if (select && Grid_)
        Grid_->SetFocusedColumn(nullptr);
}

bool TcxLookupGridOptions::HasDataOption(TcxDataControllerOption option) const {
    return Grid_ && Grid_->DataController()->Options().testFlag(option);
}

void TcxLookupGridOptions::SetDataOption(TcxDataControllerOption option, bool on) {
    if (!Grid_)
        return;
    TcxDataControllerOptions options = Grid_->DataController()->Options();
    Grid_->DataController()->SetOptions(options.setFlag(option, on));
}
