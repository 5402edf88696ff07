#pragma once

#include <QImage>

// A transparent image, as fine as the finest screen, for what is painted now and shown later. Sizes count in
// points, for a QPainter too.
QImage ClearImage(int width, int height);
