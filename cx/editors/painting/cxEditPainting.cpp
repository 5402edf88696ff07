#include "cxEditPainting.h"

#include "ImageLists.h"

QString StripAccelChar(const QString& caption) {
    QString text;
    for (qsizetype i = 0; i < caption.size(); ++i) {
        const bool isPrefix = caption[i] == '&';
        if (isPrefix && ++i == caption.size())
            return text + '_'; // it would stand below nothing
        text += caption[i];
    }
    return text;
}

void DrawImageListItem(TcxCanvas& canvas, const TRect& rect, const TCustomImageList& images, int index,
                       bool enabled, TColor backColor) {
    canvas.FillColor(TRect::Bounds(rect.Left, rect.Top, images.Width(), images.Height()), backColor);
    images.Draw(canvas.Wrapped(), rect.Left, rect.Top, index, enabled);
}
