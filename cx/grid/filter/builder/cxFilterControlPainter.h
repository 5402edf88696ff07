#pragma once

#include "cxFilterControlViewInfo.h"

// Paints what a filter builder's view info has worked out.
class TcxFilterControlPainter {
public:
    explicit TcxFilterControlPainter(const TcxCustomFilterControl& control);

    void Paint();

private:
    void PaintRow(const TcxFilterRowViewInfo& row);
    void PaintValues(const TcxFilterRowViewInfo& row);
    void PaintLevelLines(const TcxFilterRowViewInfo& row);
    void PaintButton(const TRect& rect, const QString& caption, TcxButtonState state);
    void PaintText(TPoint place, const QString& text, const TFont& font);
    void PaintDots(const TRect& rect);

    const TcxCustomFilterControl& Control_;
    const TcxFilterControlViewInfo& ViewInfo_;
    TcxCanvas& Canvas_;
};
