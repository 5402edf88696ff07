#pragma once

#include "Controls.h"
#include "TextLayout.h"

// Captions with an accelerator: the character after "&".

bool IsAccelerator(QChar character, const QString& caption);
quint32 AlignmentFlag(TAlignment alignment); // for DrawText

// Without a background, in the canvas's font. A disabled one looks engraved.
void DrawCaption(TCanvas& canvas, const QString& caption, const TRect& rect, quint32 flags, bool enabled);
TSize MeasureCaption(TCanvas& canvas, const QString& caption);
