#pragma once

#include "cxGridTableLayout.h"

// Places the columns of a table side by side. Views whose columns stand otherwise have their own.
class TcxGridTableColumnBuilder {
public:
    explicit TcxGridTableColumnBuilder(const TcxGridTableSettings& settings) : From_(settings) {}
    virtual ~TcxGridTableColumnBuilder() = default;

    virtual int Fit(int width) = 0; // into that width, with ColumnAutoWidth; answers how much they take
    virtual int HeaderHeight() const = 0;
    virtual void Place(TcxGridLayout& layout) const = 0; // below the header, whose place is known

    const std::vector<int>& CellWidths() const { return CellWidths_; }
    bool HasFixedLeft() const { return HasFixedLeft_; } // then rows begin at their left end, however scrolled
    bool HasFixedRight() const { return HasFixedRight_; }

protected:
    int LineHeight() const; // of one row of headers
    virtual int IndentsBefore(size_t column) const { return column == 0 ? From_.Indents() : 0; }

    const TcxGridTableSettings& From_;
    std::vector<int> CellWidths_; // without the indents before them
    bool HasFixedLeft_ = false;
    bool HasFixedRight_ = false;
};

std::shared_ptr<const TcxGridLayout> BuildTableLayout(const TcxGridTableSettings& settings,
                                                      TcxGridTableColumnBuilder& columns);
int TableRowsFittingUpTo(const TcxGridTableSettings& settings, TcxGridTableColumnBuilder& columns,
                         int rowIndex);
