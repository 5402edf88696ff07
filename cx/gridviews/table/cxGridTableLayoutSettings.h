#pragma once

#include "cxGridTableLayout.h"

class TcxGridColumn;
class TcxGridTableView;

// Asks a view for all settings from which its layout is built.
TcxGridTableSettings TableLayoutSettings(TcxGridTableView& view, const TRect& room);

// The width with which the header shows its caption and all its parts; 0 when a handler has freed the view.
int HeaderBestFit(TcxGridTableView& view, TcxGridColumn& column);
