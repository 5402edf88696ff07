#pragma once

#include "cxGridTableLayout.h"

class TcxGridColumn;
class TcxGridTableView;

// Style and text events run here: afterwards the view may have gone.
TcxGridTableSettings TableLayoutSettings(TcxGridTableView& view, const TRect& room);

// What a footer shows of the records above it: of a group, or for level -1 of all.
QString SumText(const TcxGridTableView& view, int summaryIndex, int level, const TcxCustomGridRecord& record);

// The width with which the header shows its caption and all its parts; 0 when a handler has freed the view.
int HeaderBestFit(TcxGridTableView& view, TcxGridColumn& column);
