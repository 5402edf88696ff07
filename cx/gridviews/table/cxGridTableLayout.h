#pragma once

#include "cxGridTableLayoutHeaders.h"

// A row before it has a place.
struct TcxGridRowSettings {
    TcxCustomGridRecord Record{};
    TcxGridRowKind Kind = TcxGridRowKind::Data;
    int Level = 0;
    int EndedGroups = 0; // how many groups end with this row
    bool CanExpand = false;
    bool IsExpanded = false;
    bool CanSizeHeight = false;
    int Height = 0; // of its cells or its text, with the grid line
    int PreviewHeight = 0;
};

// The settings from which the layout of a table is built. What depends on a row or a width is a function.
struct TcxGridTableSettings {
    TRect Room;             // inside the frame, with the scroll bars
    TSize ScrollBars;       // 0: one that never shows
    int NavigatorWidth = 0; // 0: none
    TcxPainter Painter = nullptr;

    // Columns and their headers
    std::vector<TcxGridColumnSettings> Columns;
    bool ColumnAutoWidth = false; // they fill the view
    bool HasHeader = true;
    int HeaderHeight = 0; // 0: as the captions need it
    int HeaderLineHeight = 0;
    std::function<int(const TcxGridColumnSettings& column, int width)> CaptionHeight; // empty: one line

    bool HasGroupByBox = false;
    int GroupByLineHeight = 0; // of its headers, or of its own text
    std::vector<TcxGridColumnSettings> GroupColumns;

    // Below the rows
    bool HasFooter = false;
    int FooterLineHeight = 0;
    bool HasFilterBox = false;
    bool HasFilter = false; // else there is nothing to clear or to switch off
    int FilterLineHeight = 0;
    TSize CustomizeText; // 0: no such button

    // What belongs to the rows
    int IndicatorWidth = 0;
    TcxGridLines GridLines = glBoth;
    int LevelIndent = 0;
    int GroupLevels = 0;
    bool HasDetails = false;
    int RowSeparator = 0;
    bool HasGroupFooters = false;       // below the last row of each group
    bool ShowsCollapsedFooters = false; // below the rows of collapsed groups, too
    std::function<int(const TcxCustomGridTableItem* item, int level)> GroupSummary; // -1: none
    // Of a sum below a record, as wide as its cell; empty: one line. Level -1: below all records.
    std::function<int(const TcxGridFooterCellPlace& cell, int level, const TcxCustomGridRecord& record)>
        SumHeight;
    bool PreviewOnTop = false;
    int NewItemRowHeight = 0; // 0: none
    int NewItemRowSeparator = 0;
    bool CanSizeNewItemRow = false;

    // Rows. They are asked for when they come into view.
    int RowCount = 0;
    int LineCount = 1; // of cells, one below the other, in each
    int RowHeight = 0; // of a record without further texts
    int LowestRow = 1; // no row is less high
    std::function<TcxGridRowSettings(int rowIndex, const TcxGridLayout& columns)> Row;
    std::function<TcxGridDetailsSize(const TcxCustomGridRecord& record, TSize room)> Details;
    TcxCustomGridRecord NewItemRow;
    int TopRow = 0;
    int LeftPos = 0;
    bool ScrollsBeyondRows = false; // there is a bar though all of them fit

    int Indents() const { return (GroupLevels + (HasDetails ? 1 : 0)) * LevelIndent; }
};

std::shared_ptr<const TcxGridLayout> BuildTableLayout(const TcxGridTableSettings& settings);

// How many rows are seen whole when this one is the lowest; at least one.
int TableRowsFittingUpTo(const TcxGridTableSettings& settings, int rowIndex);
