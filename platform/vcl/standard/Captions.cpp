#include "Captions.h"

#include "Text.h"

bool IsAccelerator(QChar character, const QString& caption) {
    const QChar hotkey = HotkeyOf(caption);
    return !hotkey.isNull() && SameText(QString(hotkey), QString(character));
}

quint32 AlignmentFlag(TAlignment alignment) {
    constexpr quint32 flags[] = {DT_LEFT, DT_RIGHT, DT_CENTER};
    return flags[alignment];
}

void DrawCaption(TCanvas& canvas, const QString& caption, const TRect& rect, quint32 flags, bool enabled) {
    canvas.Brush.SetStyle(bsClear);
    if (enabled) {
        DrawText(canvas, caption, rect, flags);
        return;
    }
    const TColor color = canvas.Font().Color();
    canvas.Font().SetColor(clBtnHighlight);
    DrawText(canvas, caption, rect.Moved(1, 1), flags);
    canvas.Font().SetColor(clGrayText);
    DrawText(canvas, caption, rect, flags);
    canvas.Font().SetColor(color);
}

TSize MeasureCaption(TCanvas& canvas, const QString& caption) {
    TRect rect;
    DrawText(canvas, caption, rect, DT_CALCRECT);
    return rect.Size();
}
