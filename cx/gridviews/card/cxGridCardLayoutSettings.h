#pragma once

#include "cxGridCardLayout.h"

class TcxGridCardView;

// Style and text events run here: afterwards the view may have gone.
TcxGridCardViewSettings CardLayoutSettings(TcxGridCardView& view, const TRect& room);
