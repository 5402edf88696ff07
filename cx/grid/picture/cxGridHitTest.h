#pragma once

#include "cxGridRecord.h"

#include "Collections.h"
#include "Geometry.h"

class TcxCustomGridView;
class TcxGridLevel;

// The parts of a grid that the mouse can meet. Callers know the numbers.
enum TcxGridHitCode {
    ghtNone = 0,
    ghtLevelTab = 50,
    ghtRecord = 101,
    ghtCell = 102,
    ghtExpandButton = 103,
    ghtNavigator = 104,
    ghtGroupByBox = 201,
    ghtColumnHeader = 202,
    ghtColumnHeaderHorzSizingEdge = 203,
    ghtColumnHeaderFilterButton = 204,
    ghtFooter = 205,
    ghtFooterCell = 206,
    ghtGroupFooter = 207,
    ghtGroupFooterCell = 208,
    ghtFilter = 209,
    ghtFilterActivateButton = 210,
    ghtFilterCloseButton = 211,
    ghtFilterCustomizeButton = 212,
    ghtRowIndicator = 213,
    ghtRowSizingEdge = 214,
    ghtIndicator = 215,
    ghtRowLevelIndent = 216,
    ghtCustomizationForm = 217,
    ghtHeader = 218,
    ghtPreview = 231,
    ghtColumnHeaderVertSizingEdge = 251,
    ghtBand = 252,
    ghtBandHeader = 253,
    ghtBandHeaderSizingEdge = 254,
    ghtCardRowCaption = 301,
    ghtCardSeparator = 302,
};

// Where headers of columns and bands lie.
enum class TcxGridContainer { None, Header, GroupByBox, CustomizationForm, Footer };

enum class TcxGridCellState { Normal, Hot, Pressed };

// What lies under a point. It may be kept: pointers to what has gone since then are null.
struct TcxGridHitTest {
    TcxGridHitCode HitCode = ghtNone;
    TPoint Pos;
    QPointer<TcxCustomGridView> GridView;
    QPointer<TcxGridLevel> Level; // of a tab
    TcxCustomGridRecord Record;
    TRect Cell; // the bounds of a cell with a value
    QPointer<TcxCustomGridTableItem> Item;
    QPointer<TCollectionItem> Band;
    TcxGridContainer Container = TcxGridContainer::None;
    // The number of a separator between cards, or of a row in a band; below the band's last row their count.
    int Index = -1;

    // The same thing, wherever on it.
    bool IsSameAs(const TcxGridHitTest& other) const;
    bool IsOnRecord() const; // a press focuses it
};
