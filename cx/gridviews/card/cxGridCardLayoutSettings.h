#pragma once

#include "cxGridCardLayout.h"

class TcxGridCardView;

// Asks a view for all settings from which its layout is built.
TcxGridCardViewSettings CardLayoutSettings(TcxGridCardView& view, const TRect& room);
