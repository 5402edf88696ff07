#include "cxGridTableLayoutColumns.h"

#include <numeric>

int TcxGridTableColumnBuilder::LineHeight() const {
    if (From_.HeaderHeight > 0)
        return From_.HeaderHeight;
    int height = From_.HeaderLineHeight;
    if (From_.CaptionHeight)
        for (size_t i = 0; i < CellWidths_.size(); ++i) {
            const TRect bounds{0, 0, CellWidths_[i] + IndentsBefore(i), 100};
            const TRect text = PlaceHeader(From_.Painter, From_.Columns[i], bounds).Text;
            height = std::max(height, From_.CaptionHeight(From_.Columns[i], text.Width()));
        }
    return From_.Painter->HeaderHeightFor(height);
}

namespace {

// All in one row
class TPlainColumnBuilder : public TcxGridTableColumnBuilder {
public:
    using TcxGridTableColumnBuilder::TcxGridTableColumnBuilder;

    int Fit(int width) override {
        Room_ = width;
        CellWidths_.clear();
        if (From_.ColumnAutoWidth)
            CellWidths_ = FitColumnWidths(From_.Columns, From_.Indents(), width);
        else
            for (const TcxGridColumnSettings& column : From_.Columns)
                CellWidths_.push_back(column.Width);
        if (CellWidths_.empty())
            return From_.ColumnAutoWidth ? width : 0;
        return std::accumulate(CellWidths_.begin(), CellWidths_.end(), From_.Indents());
    }

    int HeaderHeight() const override { return From_.HasHeader ? LineHeight() : 0; }

    void Place(TcxGridLayout& layout) const override {
        int left = layout.Header.Left;
        int indents = From_.Indents(); // stand before the first column's cells, but below its header
        for (size_t i = 0; i < CellWidths_.size(); ++i) {
            const TcxGridColumnSettings& column = From_.Columns[i];
            TcxGridItemPlace& place = layout.Items.emplace_back();
            place.Item = column.Item;
            place.Left = left;
            place.CellLeft = left + std::exchange(indents, 0);
            place.CellRight = place.CellLeft + CellWidths_[i];
            TcxNeighbors neighbors;
            neighbors.setFlag(nLeft, i > 0);
            neighbors.setFlag(nRight, i + 1 < CellWidths_.size());
            const TRect bounds{left, layout.Header.Top, place.CellRight, layout.Header.Bottom};
            place.Header = PlaceHeader(From_.Painter, column, bounds, neighbors);
            left = place.CellRight;
        }
        LimitSizing(layout);
    }

private:
    // When columns fill the view, one that is sized leaves each later one its smallest width.
    void LimitSizing(TcxGridLayout& layout) const {
        int before = 0, smallestBefore = 0, smallestAfter = From_.Indents();
        for (const TcxGridColumnSettings& column : From_.Columns)
            smallestAfter += column.MinWidth;
        for (size_t i = 0; i < layout.Items.size(); ++i) {
            TcxGridItemPlace& place = layout.Items[i];
            place.MinWidth = From_.Columns[i].MinWidth + (i == 0 ? From_.Indents() : 0);
            smallestAfter -= place.MinWidth;
            const int others = i + 1 == layout.Items.size() ? smallestBefore : before + smallestAfter;
            place.MaxWidth =
                From_.ColumnAutoWidth ? std::max(Room_ - others, place.MinWidth) : TRect::Farthest;
            before += place.HeaderWidth();
            smallestBefore += place.MinWidth;
        }
    }

    int Room_ = 0;
};

} // namespace

std::shared_ptr<const TcxGridLayout> BuildTableLayout(const TcxGridTableSettings& settings) {
    TPlainColumnBuilder columns(settings);
    return BuildTableLayout(settings, columns);
}

int TableRowsFittingUpTo(const TcxGridTableSettings& settings, int rowIndex) {
    TPlainColumnBuilder columns(settings);
    return TableRowsFittingUpTo(settings, columns, rowIndex);
}
