#pragma once

#include "StoredPixels.h"

// The pixel format of a BMP file. Raises EInvalidGraphic when the file is shorter than its header says.
TPixelFormat CheckBitmapFile(const QByteArray& file);

QByteArray ToBitmapFile(const TStoredPixels& rows);
