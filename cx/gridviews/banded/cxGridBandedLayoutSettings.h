#pragma once

#include "cxGridBandedLayout.h"

class TcxGridBandedTableView;

// Asks a view for all settings from which its layout is built.
TcxGridBandedTableSettings BandedLayoutSettings(TcxGridBandedTableView& view, const TRect& room);

// Only the settings for the widths of bands and columns; runs no handlers.
TcxGridBandedTableSettings BandedWidthSettings(const TcxGridBandedTableView& view);
