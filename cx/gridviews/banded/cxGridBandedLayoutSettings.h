#pragma once

#include "cxGridBandedLayout.h"

class TcxGridBandedTableView;

// Asks a view for all that its layout follows from.
TcxGridBandedTableSettings BandedLayoutSettings(TcxGridBandedTableView& view, const TRect& room);

// Only what the widths of bands and columns follow from; no handler runs.
TcxGridBandedTableSettings BandedWidthSettings(const TcxGridBandedTableView& view);
