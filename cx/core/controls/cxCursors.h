#pragma once

#include <QImage>

void RegisterControlCursors(); // those of cxDragAndDrop.h

// Marks where the middle button was pressed, with arrows for the ways to scroll.
inline constexpr int AutoScrollPictureSize = 28;
QImage AutoScrollPicture(bool horizontal, bool vertical);
