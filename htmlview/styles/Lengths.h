#pragma once

#include "StyleValues.h"

inline constexpr int ScreenPixelsPerInch = 96;

// What relative lengths refer to.
struct TFontUnits {
    int Em = 0;
    int Ex = 0;
};

bool IsPercentText(const TStyleValue& value);
bool IsLength(const QString& text); // a number, with a unit that is known if any

// Pixels, rounded to even and within MaxLength. The base is what a percentage is taken of; words such as
// "auto" give the default. With `multiplier` a plain number is a factor of the base, else it counts pixels.
int ConvertLength(const QString& text, bool multiplier, int base, int defaultValue, TFontUnits units);

// The width of which `rest` is left when so many thousandths of it are taken.
int WholeWidth(int rest, int taken);

// Points. The keyword sizes are taken of the default size.
double ConvertFontSize(const QString& text, double parentSize, double defaultSize);

// Pixels; `isAutomatic` is set when the value is the usual distance of paragraphs.
int ConvertMarginValue(const TStyleValue& value, int base, TFontUnits units, bool& isAutomatic);

struct TVerticalMargins {
    bool TopIsAutomatic = false;
    bool BottomIsAutomatic = false;
};
TVerticalMargins ConvertVerticalMargins(const TBoxValues& values, int base, TFontUnits units,
                                        TBoxPixels& box);

// All but the vertical margins. Answers how many of width, left and right margin are "auto".
int ConvertBox(const TBoxValues& values, int baseWidth, int baseHeight, TFontUnits units, TBoxPixels& box);

// Paddings of a table cell: -1 where none is set, percentages as negative numbers.
void ConvertPaddings(const TBoxValues& values, TFontUnits units, TBoxPixels& box);

// Margins, width and height of a picture or control: NotSet where none is set.
void ConvertMarginsAndSize(const TBoxValues& values, int base, TFontUnits units, TBoxPixels& box);
