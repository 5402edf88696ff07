#pragma once

#include "Geometry.h"

#include <QImage>
#include <QObject>

namespace Cursors {
Q_NAMESPACE

enum TCursor : int {
    crDefault = 0,
    crNone = -1,
    crArrow = -2,
    crCross = -3,
    crIBeam = -4,
    crSizeNESW = -6,
    crSizeNS = -7,
    crSizeNWSE = -8,
    crSizeWE = -9,
    crHourGlass = -11,
    crDrag = -12,
    crNoDrop = -13,
    crHSplit = -14,
    crVSplit = -15,
    crHelp = -20,
    crHandPoint = -21,
    crSizeAll = -22,
};
Q_ENUM_NS(TCursor)
} // namespace Cursors
using namespace Cursors;

// The program's own cursors have positive numbers.
void AddCursor(int cursor, const QImage& image, TPoint hotSpot);
void ShowCursorShape(int cursor); // what the pointer looks like from now on
