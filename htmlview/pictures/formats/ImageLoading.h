#pragma once

#include "ImageCache.h"

// By the first bytes, whatever the name.
enum TImageKind { ikUnknown, ikBmp, ikGif87, ikGif89, ikPng, ikJpeg };
TImageKind SniffImageKind(const QByteArray& bytes);

// Both answer null when the picture cannot be read, is empty or too large. Files are regular ones only; those
// named .gif must be GIFs, and no others may.
TPictureRef ReadImageBytes(const QByteArray& bytes);
TPictureRef ReadImageFile(const QString& fileName);

// Transparent where it has the colour of its bottom left pixel. The same picture when it says itself what is
// transparent, or can't have such places.
TPictureRef MaskedByCorner(const TPictureRef& picture);
