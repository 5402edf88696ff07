#pragma once

#include "cxGridBandedLayout.h"

class TcxGridBandedTableView;

// Style and text events run here: afterwards the view may have gone.
TcxGridBandedTableSettings BandedLayoutSettings(TcxGridBandedTableView& view, const TRect& room);

// Only the settings for the widths of bands and columns; runs no handlers.
TcxGridBandedTableSettings BandedWidthSettings(const TcxGridBandedTableView& view);
