#pragma once

#include <QImage>

// A transparent image to paint on what is shown later, as fine as the finest screen. Sizes count in points, for
// a QPainter too.
QImage ClearImage(int width, int height);
