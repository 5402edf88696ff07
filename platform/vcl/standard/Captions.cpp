#include "Captions.h"

#include "Text.h"

bool IsAccelerator(QChar character, const QString& caption) {
    const QChar hotkey = HotkeyOf(caption);
    return !hotkey.isNull() && SameText(QString(hotkey), QString(character));
}

void DrawCaption(TCanvas& canvas, const QString& caption, const TRect& rect, quint32 flags, bool enabled,
                 TColor disabledColor) {
    canvas.Brush.SetStyle(bsClear);
    if (enabled) {
        DrawText(canvas, caption, rect, flags);
        return;
    }
    const TColor color = canvas.Font().Color();
    canvas.Font().SetColor(clBtnHighlight);
    DrawText(canvas, caption, rect.Moved(1, 1), flags);
    canvas.Font().SetColor(disabledColor);
    DrawText(canvas, caption, rect, flags);
    canvas.Font().SetColor(color);
}

TSize MeasureCaption(TCanvas& canvas, const QString& caption) {
    TRect rect;
    DrawText(canvas, caption, rect, DT_CALCRECT);
    return rect.Size();
}

bool LeavesItsRow(const QString& text) {
    constexpr char16_t firstAccented = 0xC0;
    return std::ranges::any_of(text, [](QChar c) { return c >= firstAccented; });
}

void DrawRow(TCanvas& canvas, const QString& text, const TRect& rect, int top, int indent,
             const TTextDirection& direction) {
    const TRect room = rect.Inflated(0, LeavesItsRow(text) ? rect.Height() : 0);
    canvas.FillRect(rect);
    const int left = direction.IsMirrored ? rect.Right - indent - canvas.TextWidth(text) : rect.Left + indent;
    canvas.ExtTextOut(left, top, /*opaque*/ false, &room, text, direction.FromRight);
}
