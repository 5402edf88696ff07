#pragma once

#include "Controls.h"
#include "TextLayout.h"

// Captions with an accelerator: the character after "&".

bool IsAccelerator(QChar character, const QString& caption);

// Without a background, in the canvas's font. A disabled one looks engraved.
void DrawCaption(TCanvas& canvas, const QString& caption, const TRect& rect, quint32 flags, bool enabled,
                 TColor disabledColor = clGrayText);
TSize MeasureCaption(TCanvas& canvas, const QString& caption);

// Whether accents or vowel signs may reach over the edges of the text's row. Letters without them don't.
bool LeavesItsRow(const QString& text);

// A row of a list, with what reaches over its edges. The indent is where reading begins.
void DrawRow(TCanvas& canvas, const QString& text, const TRect& rect, int top, int indent,
             const TTextDirection& direction);
