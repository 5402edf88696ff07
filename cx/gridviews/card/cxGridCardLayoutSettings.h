#pragma once

#include "cxGridCardLayout.h"

class TcxGridCardView;

// Asks a view for all that its layout follows from.
TcxGridCardViewSettings CardLayoutSettings(TcxGridCardView& view, const TRect& room);
