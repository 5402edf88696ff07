#pragma once

#include "cxEditViewInfo.h"
#include "cxGridHitTest.h"

// One cell or part of a grid as it is about to be painted or was clicked, for handlers: made for the call.
//
// While a drawing event runs, the canvas has the cell's colour, font and text colour. What the handler leaves
// there paints the cell, unless it says that it has drawn it.
struct TcxCustomGridCellViewInfo {
    TcxGridHitCode Kind = ghtNone; // what a hit on it tells
    TcxCustomGridView* GridView = nullptr;
    TcxCustomGridRecord Record;
    TcxCustomGridTableItem* Item = nullptr;
    TCollectionItem* Band = nullptr; // of a band's header
    TcxGridContainer Container = TcxGridContainer::None;

    TRect Bounds;
    TRect InnerBounds; // inside the borders
    TRect TextBounds;
    TcxBorders Borders;
    int BorderWidth = 0;

    QString Text;
    TVariant Value; // of data cells
    TAlignment AlignmentHorz = taLeftJustify;
    TcxAlignmentVert AlignmentVert = vaTop;
    TcxGridCellState State = TcxGridCellState::Normal;
    TcxViewParams Params;
    TcxCustomEditViewInfo* EditViewInfo = nullptr; // of data cells: how their editor looks there

    // Text keeps a distance of two pixels.
    void Place(const TRect& bounds, TcxBorders borders, int borderWidth = 1);
    TRect BorderStrip(TcxBorder side) const;
};

// What drawing events call it
using TcxGridTableCellViewInfo = TcxCustomGridCellViewInfo;
using TcxGridTableDataCellViewInfo = TcxCustomGridCellViewInfo;
using TcxGridColumnHeaderViewInfo = TcxCustomGridCellViewInfo;
using TcxGridBandHeaderViewInfo = TcxCustomGridCellViewInfo;
using TcxCustomGridIndicatorItemViewInfo = TcxCustomGridCellViewInfo;
