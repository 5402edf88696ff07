#pragma once

#include "cxGridTableLayout.h"

class TcxGridColumn;
class TcxGridTableView;

// Asks a view for all that its layout follows from.
TcxGridTableSettings TableLayoutSettings(TcxGridTableView& view, const TRect& room);

// With which the header shows its caption and all its parts; 0 when a handler has freed the view.
int HeaderBestFit(TcxGridTableView& view, TcxGridColumn& column);
