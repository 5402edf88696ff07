#include "cxEditPainting.h"

#include "ImageLists.h"

void DrawImageListItem(TcxCanvas& canvas, const TRect& rect, const TCustomImageList& images, int index,
                       bool enabled, TColor backColor) {
    canvas.FillColor(TRect::Bounds(rect.Left, rect.Top, images.Width(), images.Height()), backColor);
    images.Draw(canvas.Wrapped(), rect.Left, rect.Top, index, enabled);
}
