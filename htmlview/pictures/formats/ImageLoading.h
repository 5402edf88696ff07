#pragma once

#include "ImageCache.h"

// By the first bytes, whatever the name.
enum TImageKind { ikUnknown, ikBmp, ikGif87, ikGif89, ikPng, ikJpeg };
TImageKind SniffImageKind(const QByteArray& bytes);

// Both return null when the picture cannot be read, is empty or too large. Only regular files are read. A
// file named .gif must be a GIF, and a GIF must be named so.
TPictureRef ReadImageBytes(const QByteArray& bytes);
TPictureRef ReadImageFile(const QString& fileName);

// The picture with the colour of its bottom left pixel made transparent; unchanged when it has transparent
// places of its own or can't have any.
TPictureRef MaskedByCorner(const TPictureRef& picture);
