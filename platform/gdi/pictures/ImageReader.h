#pragma once

#include <QImage>

// Decodes a picture file of the given format ("png", "jpeg"). Raises EInvalidGraphic when the file is no such
// picture, has more than MaxPicturePixels, or announces more pixels than its bytes could hold.
QImage ReadImage(const QByteArray& file, const char* format);
