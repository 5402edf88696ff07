#pragma once

#include "cxGridTableLayout.h"

class TcxGridTableView;

// Asks a view for all that its layout follows from.
TcxGridTableSettings TableLayoutSettings(TcxGridTableView& view, const TRect& room);
