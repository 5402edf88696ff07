#pragma once

#include "cxDataTypes.h"
#include "cxGraphics.h"

class TcxCustomLookupGrid;

// How a lookup grid looks and what clicks on it do.
class TcxLookupGridOptions : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(bool AnsiSort READ AnsiSort WRITE SetAnsiSort)
    Q_PROPERTY(bool CaseInsensitive READ CaseInsensitive WRITE SetCaseInsensitive)
    Q_PROPERTY(bool ColumnSorting MEMBER ColumnSorting)
    Q_PROPERTY(cxGraphics::TcxGridLines GridLines READ GridLines WRITE SetGridLines)
    Q_PROPERTY(bool RowSelect READ RowSelect WRITE SetRowSelect)
    Q_PROPERTY(bool ShowHeader READ ShowHeader WRITE SetShowHeader)

public:
    virtual void Create(TcxCustomLookupGrid* grid);
    void Assign(const TPersistent* source) override;
    TPersistent* GetOwner() const override;

    bool AnsiSort() const { return HasDataOption(dcoAnsiSort); }
    void SetAnsiSort(bool sort) { SetDataOption(dcoAnsiSort, sort); }
    bool CaseInsensitive() const { return HasDataOption(dcoCaseInsensitive); }
    void SetCaseInsensitive(bool insensitive) { SetDataOption(dcoCaseInsensitive, insensitive); }
    bool ColumnSorting = true; // by a click on a header
    TcxGridLines GridLines() const { return GridLines_; }
    void SetGridLines(TcxGridLines lines) { Store(GridLines_, lines); }
    bool RowSelect() const { return RowSelect_; } // whole rows have the focus, else cells
    void SetRowSelect(bool select);
    bool ShowHeader() const { return ShowHeader_; }
    void SetShowHeader(bool show) { Store(ShowHeader_, show); }

    TEvent<> OnChanged; // for the owner of the grid

private:
    bool HasDataOption(TcxDataControllerOption option) const;
    void SetDataOption(TcxDataControllerOption option, bool on);
    template <class T>
    void Store(T& field, T value) {
        if (std::exchange(field, value) != value)
            Changed();
    }
    void Changed();

    TcxCustomLookupGrid* Grid_ = nullptr;
    TcxGridLines GridLines_ = glBoth;
    bool RowSelect_ = true;
    bool ShowHeader_ = true;
};
