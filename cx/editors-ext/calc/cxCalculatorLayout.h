#pragma once

#include "Geometry.h"
#include "cxCalculation.h"

// The places of a calculator's buttons, all of which follow from the height of one.
struct TcxCalculatorLayout {
    int ButtonHeight = 22;

    static TcxCalculatorLayout Fitting(TSize room); // with the nearest height

    int ButtonWidth() const;
    int Gap() const;
    int FontSize() const;
    TSize Size() const;
    TRect ButtonRect(TcxCalcButton button) const;
    TcxCalcButton ButtonAt(TPoint point) const; // or cbNone
};
