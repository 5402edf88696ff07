#pragma once

#include "Messages.h"

#include <QImage>

class QPainter;

// Pictures and inverted frames over all our windows, at places on the screen: drag images, insertion arrows,
// sizing frames.
int ShowOverlay(TPoint screenPoint, const QImage& image);
int ShowInvertedFrame(const TRect& screenRect, int thickness);
void MoveOverlay(int overlay, TPoint screenPoint);
void HideOverlay(int overlay);

// What the desktop shows of a top-level window, or of a part of it: what the windows painted, the caret and
// the overlays.
QImage ComposedPicture(HWND topLevel); // its device pixel ratio tells how fine it is
QImage ComposedPicture(HWND topLevel, const TRect& part);
void DrawComposedPicture(QPainter& painter, HWND topLevel, const TRect& part); // in its place
