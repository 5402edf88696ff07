#pragma once

#include <vector>

// One line of a text. It is painted and hit just as it stands here; x counts in its cell.
struct LineRec {
    int Start = 0; // in the section's text
    int Count = 0;
    int X = 0;
    int Top = 0; // of the line with its spaces, in the document
    int SpaceAbove = 0;
    int TextHeight = 0;
    int SpaceBelow = 0;
    int Descent = 0;
    int AvailWidth = 0;
    int PaintHeight = 0; // more than its own when floats begin here
    int ExtraWidth = 0;  // pixels that a justified line spreads over its blanks, the first ones getting more
    int BlankCount = 0;

    int Advance() const { return SpaceAbove + TextHeight + SpaceBelow; }
    int TextTop() const { return Top + SpaceAbove; }
    int TextBottom() const { return TextTop() + TextHeight; }
    int Baseline() const { return TextBottom() - Descent; }
};
