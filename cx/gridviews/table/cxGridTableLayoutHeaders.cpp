#include "cxGridTableLayoutHeaders.h"

#include "cxClasses.h"

namespace {

constexpr int SizingEdgeWidth = 8; // half of it in the next header

// Which parts of a header take room at its sides: the text keeps a distance from them.
struct TSides {
    bool Left = false;
    bool Right = false;
};

TSides SidesWithParts(const TcxGridColumnSettings& column) {
    const bool hasGlyph = column.Glyph.Width > 0;
    return {.Left = hasGlyph && column.GlyphHorz == taLeftJustify,
            .Right = column.HasFilterButton || column.HasSortMark ||
                     (hasGlyph && column.GlyphHorz == taRightJustify)};
}

// Takes a part of a header from the room of its text. A part without a height is as high as the room.
TRect TakePart(TRect& room, TSize size, TAlignment horz, TcxAlignmentVert vert) {
    TRect part = room;
    switch (horz) {
    case taLeftJustify:
        part.Right = room.Left = part.Left + size.Width;
        break;
    case taRightJustify:
        part.Left = room.Right = part.Right - size.Width;
        break;
    case taCenter:
        part.Left += (part.Width() - size.Width) / 2;
        part.Right = part.Left + size.Width;
        break;
    }
    if (size.Height == 0)
        return part;
    switch (vert) {
    case vaTop:
        break;
    case vaBottom:
        part.Top = part.Bottom - size.Height;
        break;
    case vaCenter:
        part.Top += (part.Height() - size.Height) / 2;
        break;
    }
    part.Bottom = part.Top + size.Height;
    return part;
}

} // namespace

TcxGridHeaderPlace PlaceHeader(TcxPainter painter, const TcxGridColumnSettings& column, const TRect& bounds) {
    TcxGridHeaderPlace place;
    place.Item = column.Item;
    place.Bounds = bounds;
    place.Text = painter->HeaderInnerRect(bounds, AllBorders).Inflated(-2, -2);
    if (column.HasSizingEdge)
        place.SizingEdge =
            TRect::Bounds(bounds.Right - SizingEdgeWidth / 2, bounds.Top, SizingEdgeWidth, bounds.Height());
    if (column.HasFilterButton)
        place.FilterButton =
            TakePart(place.Text, painter->FilterDropButtonExtent(), taRightJustify, vaCenter);
    if (column.HasSortMark)
        place.SortMark = TakePart(place.Text, painter->SortMarkArea(), taRightJustify, vaCenter);
    if (column.Glyph.Width > 0)
        place.Glyph = TakePart(place.Text, column.Glyph, column.GlyphHorz, column.GlyphVert);
    const TSides sides = SidesWithParts(column);
    place.Text.Left += sides.Left ? 2 : 0;
    place.Text.Right -= sides.Right ? 2 : 0;
    return place;
}

TcxGridHeaderPlace PlaceHeader(TcxPainter painter, const TcxGridColumnSettings& column, const TRect& bounds,
                               TcxNeighbors neighbors) {
    TcxGridHeaderPlace place =
        PlaceHeader(painter, column, painter->HeaderOverlapRect(bounds, neighbors, AllBorders));
    place.Neighbors = neighbors;
    return place;
}

int HeaderBestFit(TcxPainter painter, const TcxGridColumnSettings& column) {
    const TSides sides = SidesWithParts(column);
    int width = column.CaptionWidth + 4 + 2 * painter->HeaderFrameWidth() + column.Glyph.Width;
    width += (sides.Left ? 2 : 0) + (sides.Right ? 2 : 0);
    width += column.HasFilterButton ? painter->FilterDropButtonExtent().Width : 0;
    return width + (column.HasSortMark ? painter->SortMarkArea().Width : 0);
}

std::vector<int> FitColumnWidths(const std::vector<TcxGridColumnSettings>& columns, int indents, int width) {
    TcxAutoWidthObject fitting;
    fitting.TargetWidth = width;
    for (size_t i = 0; i < columns.size(); ++i) {
        const int before = i == 0 ? indents : 0;
        fitting.NewItem(columns[i].MinWidth + before, columns[i].Width + before, columns[i].KeepsWidth);
    }
    fitting.DistributeWidths();
    std::vector<int> widths;
    for (int i = 0; i < fitting.Count(); ++i)
        widths.push_back(fitting.ItemAt(i).FittedWidth - (i == 0 ? indents : 0));
    return widths;
}
