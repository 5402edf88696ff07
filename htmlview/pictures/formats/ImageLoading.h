#pragma once

#include "ImageCache.h"

// By the first bytes, whatever the name.
enum TImageKind { ikUnknown, ikBmp, ikGif87, ikGif89, ikPng, ikJpeg };
TImageKind SniffImageKind(const QByteArray& bytes);

// Both answer null when the picture cannot be read, is empty or too large. Files are regular ones only.
TPictureRef ReadImageBytes(const QByteArray& bytes, TTranspMode mode);
TPictureRef ReadImageFile(const QString& fileName, TTranspMode mode);

// Transparent where the picture has this colour.
QImage MakeImageMask(const QImage& image, TColor color);
QImage MakeCornerMask(const QImage& image);
