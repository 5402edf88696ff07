#include "cxGridTableLayoutRows.h"

namespace {

constexpr int ExpandButtonOffset = 3;

// `rect` without the frame at its `sides`.
TRect InsideSides(const TRect& rect, TcxBorders sides, int width) {
    return {rect.Left + (sides & bLeft ? width : 0), rect.Top + (sides & bTop ? width : 0),
            rect.Right - (sides & bRight ? width : 0), rect.Bottom - (sides & bBottom ? width : 0)};
}

} // namespace

TcxGridRowPlace TcxGridTableRowBuilder::PlaceRow(int rowIndex, int top) const {
    const TcxGridRowSettings row = From_.Row(rowIndex, Layout_);
    TcxGridRowPlace place;
    place.Record = row.Record;
    place.Kind = row.Kind;
    place.Level = row.Level;
    place.EndedGroups = row.EndedGroups;
    place.IsExpanded = row.IsExpanded;
    place.CanSizeHeight = row.CanSizeHeight;

    const int left = Layout_.Header.Left;
    const int right = Layout_.Header.Right;
    const int contentLeft = left + row.Level * From_.LevelIndent;
    place.Content = {contentLeft, top, right, top + row.Height + row.PreviewHeight};
    if (row.CanExpand)
        PlaceExpandButton(place, row.Kind == TcxGridRowKind::Group);
    const int further = FurtherHeight(row, rowIndex);
    int bottom = place.Content.Bottom;
    if (row.Kind == TcxGridRowKind::Data) {
        if (From_.HasDetails)
            place.Content.Left += From_.LevelIndent;
        PlaceCells(place, row.PreviewHeight);
        if (HasDetails(row)) {
            PlaceDetails(place, Layout_.RowsArea.Bottom - bottom - further);
            bottom = place.Details.Bottom;
        }
    }
    place.Bounds = {left, top, right, bottom + further};
    PlaceFooters(place, row, bottom);
    place.Separator = place.Bounds;
    place.Separator.Top = place.Bounds.Bottom - From_.RowSeparator;
    place.Separator.Left = contentLeft - row.EndedGroups * From_.LevelIndent;
    if (row.Kind == TcxGridRowKind::Group && row.IsExpanded)
        place.Separator.Left += From_.LevelIndent;
    if (HasBottomLine(rowIndex))
        place.BottomLine = {left, place.Bounds.Bottom - 1, place.Bounds.Right, place.Bounds.Bottom};
    return place;
}

TcxGridRowPlace TcxGridTableRowBuilder::PlaceNewItemRow(int top) const {
    TcxGridRowPlace place;
    place.Record = From_.NewItemRow;
    place.Kind = TcxGridRowKind::NewItem;
    place.CanSizeHeight = From_.CanSizeNewItemRow;
    place.Bounds = {Layout_.Header.Left, top, Layout_.Header.Right, top + NewItemRowHeight()};
    place.Content = place.Separator = place.Bounds;
    place.Content.Bottom = place.Separator.Top = place.Bounds.Bottom - From_.NewItemRowSeparator;
    place.Cells = place.Content;
    return place;
}

int TcxGridTableRowBuilder::CountUpwards(int rowIndex) const {
    int room = Layout_.RowsArea.Height();
    int count = 0;
    while (rowIndex - count >= 0 && (room -= NormalHeight(rowIndex - count)) >= 0)
        ++count;
    return std::max(count, 1);
}

// Parts of a row

// In the row of a group the button lies inside its cell, above the cell's bottom line.
void TcxGridTableRowBuilder::PlaceExpandButton(TcxGridRowPlace& place, bool isInCell) const {
    const int size = From_.Painter->ExpandBoxSize();
    TRect room = place.Content;
    if (isInCell && Layout_.CellBorders(/*isLast*/ true) & bBottom)
        --room.Bottom;
    place.ExpandButton =
        TRect::Bounds(room.Left + ExpandButtonOffset, (room.Top + room.Bottom - size) / 2, size, size);
}

void TcxGridTableRowBuilder::PlaceCells(TcxGridRowPlace& place, int previewHeight) const {
    place.Cells = place.Content;
    if (previewHeight == 0)
        return;
    place.Preview = place.Content;
    if (From_.PreviewOnTop)
        place.Cells.Top = place.Preview.Bottom = place.Content.Top + previewHeight;
    else
        place.Cells.Bottom = place.Preview.Top = place.Content.Bottom - previewHeight;
}

void TcxGridTableRowBuilder::PlaceDetails(TcxGridRowPlace& place, int height) const {
    TcxGridDetailsSize details{.Size = {}, .IsCut = true};
    if (height > 0)
        details = From_.Details(place.Record, DetailsRoom(place.Level, height));
    place.AreDetailsCut = details.IsCut;
    place.Details =
        TRect::Bounds(place.Content.Left, place.Content.Bottom, details.Size.Width, details.Size.Height);
}

bool TcxGridTableRowBuilder::HasDetails(const TcxGridRowSettings& row) const {
    return From_.HasDetails && row.IsExpanded && row.Kind == TcxGridRowKind::Data;
}

TSize TcxGridTableRowBuilder::DetailsRoom(int level, int height) const {
    return {Layout_.RowsArea.Width() - (level + 1) * From_.LevelIndent, height};
}

// Without horizontal lines nothing would end the last row's vertical ones.
bool TcxGridTableRowBuilder::HasBottomLine(int rowIndex) const {
    return From_.GridLines == glVertical && From_.RowSeparator == 0 && rowIndex == From_.RowCount - 1;
}

// Heights

int TcxGridTableRowBuilder::FurtherHeight(const TcxGridRowSettings& row, int rowIndex) const {
    int height = From_.RowSeparator + (HasBottomLine(rowIndex) ? 1 : 0);
    for (const int level : FooterLevels(row))
        height += FooterHeight(level, row.Record);
    return height;
}

int TcxGridTableRowBuilder::NormalHeight(int rowIndex) const {
    const TcxGridRowSettings row = From_.Row(rowIndex, Layout_);
    const int height = row.Height + row.PreviewHeight + FurtherHeight(row, rowIndex);
    if (!HasDetails(row))
        return height;
    return height + From_.Details(row.Record, DetailsRoom(row.Level, TRect::Farthest)).Size.Height;
}

int TcxGridTableRowBuilder::NewItemRowHeight() const {
    return From_.NewItemRowHeight + From_.NewItemRowSeparator;
}

// Footers

// The height of the highest sum; without sums, a line in the view's style
int TcxGridTableRowBuilder::FooterLineHeight(const std::vector<TcxGridFooterCellPlace>& cells, int level,
                                             const TcxCustomGridRecord& record) const {
    int text = 0;
    if (From_.SumHeight)
        for (const TcxGridFooterCellPlace& cell : cells)
            text = std::max(text, From_.SumHeight(cell, level, record));
    if (text == 0)
        text = From_.FooterLineHeight;
    const TcxPainter painter = From_.Painter;
    return text + 4 + 2 * (painter->FooterCellInset() + painter->FooterCellFrameWidth());
}

int TcxGridTableRowBuilder::FooterHeight(int level, const TcxCustomGridRecord& record) const {
    const TcxPainter painter = From_.Painter;
    const auto cells = From_.SumHeight ? FooterCells(level) : std::vector<TcxGridFooterCellPlace>();
    return From_.LineCount * FooterLineHeight(cells, level, record) -
           InsideSides({}, painter->FooterSides(), painter->FooterFrameWidth()).Height();
}

// The groups whose sums stand below a row, the innermost first.
std::vector<int> TcxGridTableRowBuilder::FooterLevels(const TcxGridRowSettings& row) const {
    std::vector<int> levels;
    if (!From_.HasGroupFooters)
        return levels;
    if (From_.ShowsCollapsedFooters && row.Kind == TcxGridRowKind::Group && !row.IsExpanded)
        levels.push_back(row.Level);
    for (int ended = 1; ended <= row.EndedGroups; ++ended)
        levels.push_back(row.Level - ended);
    return levels;
}

void TcxGridTableRowBuilder::PlaceFooters(TcxGridRowPlace& place, const TcxGridRowSettings& row,
                                          int top) const {
    for (const int level : FooterLevels(row)) {
        TcxGridFooterPlace& footer = place.Footers.emplace_back();
        footer.Level = level;
        footer.Bounds = place.Bounds;
        footer.Bounds.Left += FooterIndent(level);
        footer.Bounds.Top = top;
        top = footer.Bounds.Bottom = top + FooterHeight(level, row.Record);
        PlaceFooterCells(footer, row.Record);
    }
}

// Footers are indented as the rows of their group; if collapsed groups have footers, too, as the group's own
// row.
int TcxGridTableRowBuilder::FooterIndent(int level) const {
    return level < 0 ? 0 : (level + (From_.ShowsCollapsedFooters ? 0 : 1)) * From_.LevelIndent;
}

std::vector<TcxGridFooterCellPlace> TcxGridTableRowBuilder::FooterCells(int level) const {
    const TcxPainter painter = From_.Painter;
    TRect room = Layout_.Header;
    room.Left += FooterIndent(level);
    room = InsideSides(room, painter->FooterSides(), painter->FooterFrameWidth());
    std::vector<TcxGridFooterCellPlace> cells;
    for (size_t i = 0; i < Layout_.Items.size(); ++i) {
        const TcxGridItemPlace& item = Layout_.Items[i];
        const int summary = level < 0 ? From_.Columns[i].FooterSummary : From_.GroupSummary(item.Item, level);
        if (summary < 0)
            continue;
        // Between fixed bands a cell isn't cut where it leaves the view: its text scrolls with it.
        const bool scrolls = item.Band >= 0 && !Layout_.Bands[item.Band].IsFixed;
        const bool isFreeLeft = scrolls && Layout_.Bands.front().IsFixed;
        const bool isFreeRight = scrolls && Layout_.Bands.back().IsFixed;
        const TRect across{isFreeLeft ? item.Left : std::max(item.Left, room.Left), 0,
                           isFreeRight ? item.CellRight : std::min(item.CellRight, room.Right), 0};
        cells.push_back({item.Item, int(i), summary, across.Inflated(-painter->FooterCellFrameWidth(), 0)});
    }
    return cells;
}

void TcxGridTableRowBuilder::PlaceFooterCells(TcxGridFooterPlace& footer,
                                              const TcxCustomGridRecord& record) const {
    const TcxPainter painter = From_.Painter;
    TRect room = footer.Bounds;
    room.Top += footer.Separator.Height();
    const int top = InsideSides(room, painter->FooterSides(), painter->FooterFrameWidth()).Top;
    footer.Cells = FooterCells(footer.Level);
    const int line = FooterLineHeight(footer.Cells, footer.Level, record);
    for (TcxGridFooterCellPlace& cell : footer.Cells) {
        const TcxGridItemPlace& item = Layout_.Items[cell.Place];
        cell.Bounds.Top = top + item.FirstLine * line + painter->FooterCellFrameWidth();
        cell.Bounds.Bottom = top + (item.FirstLine + item.LineCount) * line - painter->FooterCellFrameWidth();
    }
}
