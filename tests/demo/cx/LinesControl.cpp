#include "LinesControl.h"

void TLinesControl::Create(TComponent* owner) {
    TcxControl::Create(owner);
    SetColor(clWindow);
    SetBorderStyle(cxcbsDefault);
    SetWantedKeys(wkArrows);
    SetBounds(0, 0, 300, 200);
}

int TLinesControl::LineHeight() const {
    return DrawingCanvas().MeasureTextHeight("0") + 2;
}

void TLinesControl::FillScrollBarData() {
    const TRect inner = GetInnerArea();
    LoadScrollBarRange(sbHorizontal,
                       {.Max = LineWidth - 1, .Step = 10, .Page = inner.Width(), .Position = LeftPixel_});
    LoadScrollBarRange(sbVertical,
                       {.Max = LineCount - 1, .Page = inner.Height() / LineHeight(), .Position = TopLine_});
}

void TLinesControl::ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) {
    const TRect inner = GetInnerArea();
    const bool vertical = kind == sbVertical;
    const int page = vertical ? inner.Height() / LineHeight() : inner.Width();
    const int step = vertical ? 1 : 10;
    const int last = std::max((vertical ? LineCount : LineWidth) - page, 0);
    int& place = vertical ? TopLine_ : LeftPixel_;
    const int old = place;
    if (code == scLineUp || code == scLineDown)
        position = place + (code == scLineUp ? -step : step);
    place = position = std::clamp(position, 0, last);
    if (place == old)
        return;
    const int way = (old - place) * (vertical ? LineHeight() : 1);
    ScrollWindowEx(Handle(), vertical ? 0 : way, vertical ? way : 0, &inner, &inner);
    RefreshScrollBars();
}

void TLinesControl::LookAndFeelUpdated(TcxLookAndFeel&, TcxLookAndFeelValues) {
    GeometryChanged(); // the border may have another width
    Invalidate();
}

void TLinesControl::Paint() {
    TcxControl::Paint();
    TcxCanvas& canvas = DrawingCanvas();
    const TRect inner = GetInnerArea();
    const int height = LineHeight();
    TRect row{inner.Left - LeftPixel_, inner.Top, inner.Right, inner.Top + height};
    for (int line = TopLine_; row.Top < inner.Bottom; ++line, row = row.Moved(0, height)) {
        if (!canvas.IsAreaVisible(row))
            continue;
        canvas.FillColor(row, line % 2 ? clWindow : TColor(0xF5F5F5));
        if (line < LineCount)
            canvas.PaintText(QString("Line %1, and what it has to say about itself").arg(line),
                             row.Moved(4, 0), tfLeft | tfVCenter | tfSingleLine);
    }
}
