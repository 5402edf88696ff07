#pragma once

#include "Canvas.h"
#include "cxEditTypes.h"

// How editors lay out and draw their texts.
enum TcxTextRowFlag : quint32 {
    etfLeft = 0,
    etfCenter = 1,
    etfRight = 2,
    etfJustify = 3,    // all rows but the last of a paragraph fill the width
    etfDistribute = 4, // all rows do
    etfHorizontalMask = 7,
    etfTop = 0,
    etfMiddle = 0x10,
    etfBottom = 0x20,
    etfSpread = 0x30, // rows fill the height
    etfVerticalMask = 0x30,
    etfNoLeftExceed = 0x40, // no row starts left of the rectangle
    etfNoTopExceed = 0x80,  // nor the first above it
    etfWordBreak = 0x100,
    etfSingleLine = 0x200,
    etfExpandTabs = 0x400,
    etfEndEllipsis = 0x800, // on the last row
    etfExternalLeading = 0x2000,
    etfEditControl = 0x4000, // no row that would not fit entirely
    etfNoClip = 0x8000,
    etfCharBreak = 0x20000,    // a word that is wider than the row goes on in the next one
    etfRtlReading = 0x40000,   // the rows as a whole run from right to left
    etfCalcRect = 0x100000,    // set the rectangle, draw nothing
    etfCalcRowCount = 0x200000 // answer the number of rows, not the height
};

quint32 TextRowAlignment(TAlignment horz, TcxEditVertAlignment vert,
                         const TTextDirection& direction = {}); // of TcxTextRowFlag

// The flags, and what the canvas's font adds to them.
struct TcxTextParams {
    quint32 Flags = 0;
    int FontHeight = 0;
    int ExternalLeading = 0;
    int RowHeight = 0;
    int EllipsisWidth = 0;
    int TabWidth = 0; // for etfExpandTabs

    bool Has(TcxTextRowFlag flag) const { return Flags & flag; }
    quint32 Horizontal() const { return Flags & etfHorizontalMask; }
    quint32 Vertical() const { return Flags & etfVerticalMask; }
    bool FillsRows() const { return Horizontal() >= etfJustify; }
};

struct TcxTextRow {
    QStringView Text;
    int Offset = 0; // in the whole text
    int Width = 0;
    int BreakCount = 0; // blanks and tabs that can be stretched
    int Left = 0;
    int Top = 0;
};
using TcxTextRows = std::vector<TcxTextRow>;

struct TcxTextSelection {
    int Start = 0;
    int Length = 0;
    TColor TextColor = clHighlightText;
    TColor BackgroundColor = clHighlight;
};

TcxTextParams PrepareTextParams(TCanvas& canvas, quint32 flags);

// The rows look into the text. False when there is more of it than the maximal number of rows holds; 0 stands
// for any number.
bool MakeTextRows(TCanvas& canvas, const QString& text, const TRect& rect, int maxLineCount,
                  const TcxTextParams& params, TcxTextRows& rows);
void PlaceTextRows(const TRect& rect, const TcxTextParams& params, TcxTextRows& rows);
int MaxRowWidth(const TcxTextRows& rows, int count = INT_MAX); // of the first ones

// Makes, places and draws the rows in the canvas's font. The answer is the height of the text, or the number
// of its rows.
int DrawTextEx(TCanvas& canvas, const QString& text, TRect& rect, quint32 flags, int maxLineCount = 0,
               int leftIndent = 0, int rightIndent = 0, const TcxTextSelection& selection = {});
