#pragma once

#include "cxGridLayout.h"
#include "cxGridTableItem.h"
#include "cxLookAndFeelPainters.h"

// A column as its header needs it.
struct TcxGridColumnSettings {
    QPointer<TcxCustomGridTableItem> Item{}; // handlers may remove it while the others are asked
    int Width = 0;                           // of its cells
    int MinWidth = 0;
    bool KeepsWidth = false; // while the others share the room that is left

    int CaptionWidth = 0;
    bool HasSizingEdge = false;
    int LineCount = 1; // of its cells and its header
    bool HasVertSizingEdge = false;
    bool HasFilterButton = false;
    bool HasSortMark = false;
    TSize Glyph{};
    TAlignment GlyphHorz = taLeftJustify;
    TcxAlignmentVert GlyphVert = vaCenter;
    int FooterSummary = -1; // -1: nothing below it
};

TcxGridHeaderPlace PlaceHeader(TcxPainter painter, const TcxGridColumnSettings& column, const TRect& bounds);
// In a row of headers: it may cover the border of the one before it.
TcxGridHeaderPlace PlaceHeader(TcxPainter painter, const TcxGridColumnSettings& column, const TRect& bounds,
                               TcxNeighbors neighbors);

// How wide a header has to be to show its caption and all its parts.
int HeaderBestFit(TcxPainter painter, const TcxGridColumnSettings& column);

// The widths of the cells when the columns fill a width. Indents stand before the cells of the first one.
std::vector<int> FitColumnWidths(const std::vector<TcxGridColumnSettings>& columns, int indents, int width);
