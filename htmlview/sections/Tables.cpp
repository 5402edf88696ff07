#include "Tables.h"

#include "Attributes.h"
#include "DocumentRoot.h"
#include "HtmlColors.h"
#include "RowHeights.h"

#include <numeric>

namespace {

constexpr int MaxColumns = 1000; // as far as spans alone can make them

int NumberOf(const TAttributeList& attributes, THtmlSymbol symbol, int most, int otherwise) {
    const TAttribute* attribute = attributes.Find(symbol);
    return attribute && attribute->Number >= 0 ? std::min(attribute->Number, most) : otherwise;
}

} // namespace

ThtmlTable::ThtmlTable(TBuildContext& context, const TAttributeList& attributes)
    : TSectionBase(context.Document) {
    BorderWidth_ = NumberOf(attributes, SymBorder, 100, 0);
    Look_.HasBorder = BorderWidth_ > 0;
    Look_.CellPadding = NumberOf(attributes, SymCellPadding, 50, Look_.CellPadding);
    Look_.CellSpacing = NumberOf(attributes, SymCellSpacing, 40, Look_.CellSpacing);
    for (const TAttribute& attribute : attributes) {
        const auto color = ColorFromString(attribute.Value, false);
        if (!color)
            continue;
        if (attribute.Symbol == SymBorderColor || attribute.Symbol == SymBorderColorLight)
            Look_.BorderLight = *color;
        if (attribute.Symbol == SymBorderColor || attribute.Symbol == SymBorderColorDark)
            Look_.BorderDark = *color;
    }
}

ThtmlTable::~ThtmlTable() = default;

// Each cell goes to the first column of its row that no cell from above reaches into.
void ThtmlTable::BuildGrid() {
    if (std::exchange(GridBuilt_, true))
        return;
    std::vector<int> takenUntil; // the first row in which a column is free again
    for (int row = 0; row < int(Rows_.size()); ++row) {
        Rows_[size_t(row)]->ApplyBackground(BgColor);
        int column = 0;
        for (const auto& cell : Rows_[size_t(row)]->Cells()) {
            cell->ApplyTableDefaults(Look_);
            while (column < int(takenUntil.size()) && takenUntil[size_t(column)] > row)
                ++column;
            const int colSpan = std::clamp(cell->ColSpan, 1, std::max(1, MaxColumns - column));
            const int rowSpan = std::clamp(cell->RowSpan, 1, int(Rows_.size()) - row);
            Grid_.push_back({cell.get(), row, column, colSpan, rowSpan});
            if (int(takenUntil.size()) < column + colSpan)
                takenUntil.resize(size_t(column + colSpan));
            for (int i = column; i < column + colSpan; ++i)
                takenUntil[size_t(i)] = std::max(takenUntil[size_t(i)], row + rowSpan);
            if (column < int(ColSpecs_.size()) && ColSpecs_[size_t(column)].Width.Value > 0)
                cell->SpecWidth = ColSpecs_[size_t(column)].Width;
            if (ColSpecs_.empty() ? cell->SpecWidth.Pixels() > 0 : !cell->SpecWidth.IsPercent)
                HasFixedWidthCell_ = true;
            column += colSpan;
        }
    }
    ColumnCount_ = int(takenUntil.size());
}

const TColumnRanges& ThtmlTable::Ranges(int tableWidth) {
    if (RangesPass_ == Document.Pass.Number && RangesWidth_ == tableWidth)
        return Ranges_;
    const bool ignorePercents = HasFixedWidthCell_ && tableWidth <= 0;
    std::vector<TColumnNeed> needs;
    for (const TPlaced& placed : Grid_) {
        TWidthRange range = placed.Cell->WidthRange();
        range.Min += Look_.CellSpacing;
        range.Max += Look_.CellSpacing;
        const TSpecWidth width = placed.Cell->SpecWidth;
        needs.push_back({placed.Column, placed.ColSpan, range,
                         ignorePercents && width.IsPercent ? TSpecWidth() : width,
                         placed.Cell->HzSpace() + Look_.CellSpacing});
    }
    std::stable_sort(needs.begin(), needs.end(),
                     [](const TColumnNeed& a, const TColumnNeed& b) { return a.Span < b.Span; });
    Ranges_ = ColumnRanges(needs, ColumnCount_, tableWidth);
    RangesPass_ = Document.Pass.Number;
    RangesWidth_ = tableWidth;
    return Ranges_;
}

TWidthRange ThtmlTable::WidthRange() {
    BuildGrid();
    const TColumnRanges& ranges = Ranges(RequestedWidth);
    const std::vector<int> full = FullWidths(ranges);
    return {std::max(ranges.Total().Min + Look_.CellSpacing, RequestedWidth),
            std::max(std::accumulate(full.begin(), full.end(), Look_.CellSpacing), RequestedWidth)};
}

int ThtmlTable::NaturalWidth(int room) {
    RequestedWidth = 0;
    const TWidthRange range = WidthRange();
    return std::max(range.Min, std::min(range.Max, room));
}

void ThtmlTable::SpreadColumns(int width) {
    const TColumnRanges& ranges = Ranges(RequestedWidth > 0 ? width : 0);
    if (ColumnCount_ == 0 || ranges.Total().Min >= width)
        Widths_ = ranges.Min;
    else if (RequestedWidth > 0)
        Widths_ = SpreadWithTableWidth(ranges, width);
    else
        Widths_ = SpreadByContent(ranges, width);
}

int ThtmlTable::WidthOf(const TPlaced& placed) const {
    const auto first = Widths_.begin() + placed.Column;
    return std::accumulate(first, first + placed.ColSpan, 0);
}

// The cells are laid out to see how high they are; they get their places when the heights of all rows are
// known.
void ThtmlTable::MeasureRows(int availHeight) {
    if (Measured_.Pass == Document.Pass.Number && Measured_.Widths == Widths_ &&
        Measured_.AvailHeight == availHeight)
        return;
    Measured_ = {Document.Pass.Number, Widths_, availHeight};

    const int rowCount = int(Rows_.size());
    const int available = availHeight - Look_.CellSpacing;
    const int percentBase = std::max(0, available - rowCount * Look_.CellSpacing);
    std::vector<TRowNeed> needs;
    for (const TPlaced& placed : Grid_) {
        TCellObj& cell = *placed.Cell;
        const int specHeight =
            cell.SpecHeight > 0 ? cell.SpecHeight : int(qint64(cell.SpecHeightPercent) * percentBase / 100);
        const int height = cell.MeasureHeight(WidthOf(placed), specHeight, Look_);
        needs.push_back({placed.Row, placed.RowSpan, std::max(height, cell.SpecHeight), specHeight});
    }
    std::stable_sort(needs.begin(), needs.end(),
                     [](const TRowNeed& a, const TRowNeed& b) { return a.Span < b.Span; });
    Heights_ = RowHeights(needs, rowCount, Look_.CellSpacing, available);
}

void ThtmlTable::PlaceCells(const TLayoutSpace& space, int& charPos) {
    std::vector<int> lefts(1, space.X + space.Shift);
    for (const int width : Widths_)
        lefts.push_back(lefts.back() + width);
    std::vector<int> tops(1, space.Y);
    for (const int height : Heights_)
        tops.push_back(tops.back() + height);
    for (const TPlaced& placed : Grid_)
        placed.Cell->LayoutCell({lefts[size_t(placed.Column)], tops[size_t(placed.Row)],
                                 lefts[size_t(placed.Column + placed.ColSpan)],
                                 tops[size_t(placed.Row + placed.RowSpan)]},
                                Look_, charPos);
}

TExtent ThtmlTable::Layout(const TLayoutSpace& space, int& charPos) {
    TLayoutPass& pass = Document.Pass;
    int* const firstBaseline = std::exchange(pass.FirstBaseline, nullptr);
    ++pass.TableDepth;
    OuterTop = ContentTop = HitTop = space.Y;
    FirstPos = charPos;

    BuildGrid();
    SpreadColumns((RequestedWidth > 0 ? RequestedWidth : space.Width) - Look_.CellSpacing);
    MeasureRows(space.Height);
    if (pass.TableDepth == 1 || pass.Final) {
        const bool wasFinal = std::exchange(pass.Final, true);
        PlaceCells(space, charPos);
        pass.Final = wasFinal;
    }

    Height = std::accumulate(Heights_.begin(), Heights_.end(), Look_.CellSpacing);
    CharCount = charPos - FirstPos;
    OuterBottom = HitBottom = space.Y + Height;
    --pass.TableDepth;
    pass.FirstBaseline = firstBaseline;
    if (firstBaseline && *firstBaseline == 0)
        *firstBaseline = OuterBottom;
    return {Height, std::accumulate(Widths_.begin(), Widths_.end(), Look_.CellSpacing)};
}

void ThtmlTable::Paint(const TPaintSpace& space) {
    for (const TPlaced& placed : Grid_)
        placed.Cell->PaintCell(space, Look_);
}

bool ThtmlTable::VisitAt(TPoint point, TPointQuery& query) {
    for (const TPlaced& placed : Grid_)
        if (placed.Cell->Place().Contains(point))
            return placed.Cell->VisitAt(point, query);
    return false;
}

void ThtmlTable::VisitTexts(const std::function<void(TSection&)>& visit) {
    for (const auto& row : Rows_)
        for (const auto& cell : row->Cells())
            cell->Content().VisitTexts(visit);
}

void ThtmlTable::CopySelection(QString& buffer) const {
    for (const auto& row : Rows_)
        for (const auto& cell : row->Cells())
            cell->Content().CopySelection(buffer);
}
