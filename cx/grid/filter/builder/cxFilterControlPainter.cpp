#include "cxFilterControlPainter.h"

#include "cxCustomFilterControl.h"

TcxFilterControlPainter::TcxFilterControlPainter(const TcxCustomFilterControl& control)
    : Control_(control), ViewInfo_(control.ViewInfo()), Canvas_(control.DrawingCanvas()) {}

void TcxFilterControlPainter::Paint() {
    {
        const TcxClipScope clip(Canvas_);
        const TRect inner = Control_.GetInnerArea();
        Canvas_.NarrowClipRect(inner);
        Canvas_.FillColor(inner, Control_.Color());
        for (const TcxFilterRowViewInfo& row : ViewInfo_.Rows())
            if (Canvas_.IsAreaVisible(row.Places.Row))
                PaintRow(row);
        PaintButton(ViewInfo_.AddConditionRect(), ViewInfo_.AddConditionCaption(),
                    ViewInfo_.AddButtonState());
        if (const TRect focus = ViewInfo_.FocusRect(); Control_.HasKeys() && !focus.Empty())
            Canvas_.PaintFocusFrame(focus);
    }
    Control_.PainterClass()->PaintFrame(Canvas_, Control_.GetAreaRect());
}

void TcxFilterControlPainter::PaintRow(const TcxFilterRowViewInfo& row) {
    const TcxFilterRowPlaces& places = row.Places;
    const bool isGroup = row.Row->AsGroup();
    PaintLevelLines(row);
    PaintButton(places.Button, row.ButtonText, row.ButtonState);
    const auto paint = [&](const TRect& rect, const QString& text, const TFont& font) {
        PaintText(rect.TopLeft() + TPoint{1, 1}, text, font);
    };
    paint(places.First, row.First, *Control_.PartFont(isGroup ? ffBoolOperator : ffItem));
    paint(places.Second, row.Second, isGroup ? Control_.CurrentFont() : *Control_.PartFont(ffCondition));
    if (!places.Values.empty())
        PaintValues(row);
}

void TcxFilterControlPainter::PaintValues(const TcxFilterRowViewInfo& row) {
    const TcxFilterCondition& condition = *row.Row->AsCondition();
    const std::vector<TRect>& values = row.Places.Values;
    const TFont& font = *Control_.PartFont(condition.IsBetween() ? ffCondition : ffValue);
    const int beforeSeparator = condition.IsBetween() ? 4 : 2;
    const QString separator = ValueSeparator(condition);
    for (size_t i = 0; i < values.size(); ++i) {
        row.Values[i]->RenderTo(Canvas_);
        if (i + 1 < values.size())
            PaintText({values[i].Right + beforeSeparator, values[i].Top + 1}, separator, font);
    }
    if (!condition.IsList())
        return;
    const TRect& op = row.Places.Second;
    PaintText({op.Right + 4, op.Top}, "(", font);
    PaintText({values.back().Right + 3, values.back().Top + 1}, ")", font);
    PaintButton(row.Places.AddValue, "+", row.AddValueState);
}

void TcxFilterControlPainter::PaintButton(const TRect& rect, const QString& caption, TcxButtonState state) {
    Canvas_.ReplaceFont(Control_.CurrentFont());
    Canvas_.ChangeBrushColor(Control_.Color());
    Control_.PainterClass()->PaintButton(Canvas_, rect, caption, state);
}

void TcxFilterControlPainter::PaintText(TPoint place, const QString& text, const TFont& font) {
    Canvas_.ReplaceFont(font);
    Canvas_.WrappedBrush().SetStyle(bsClear);
    if (!ViewInfo_.Enabled()) {
        Canvas_.WrappedFont().SetColor(clBtnHighlight);
        Canvas_.Wrapped().TextOut(place.X + 1, place.Y + 1, text);
        Canvas_.WrappedFont().SetColor(clBtnShadow);
    }
    Canvas_.Wrapped().TextOut(place.X, place.Y, text);
}

// Lines

// From each group down to its last row, with a branch to each row.
void TcxFilterControlPainter::PaintLevelLines(const TcxFilterRowViewInfo& row) {
    if (!Control_.ShowLevelLines() || !row.Row->Parent())
        return;
    const TRect& bounds = row.Places.Row;
    const int middle = bounds.Top + bounds.Height() / 2;
    const auto lineOf = [&](int level) { // below the button of the group at the level above
        return row.Places.Button.Left + (level - 1 - row.Row->Level()) * bounds.Height() +
               row.Places.Button.Width() / 2;
    };
    int level = row.Row->Level();
    const int branch = lineOf(level);
    PaintDots({branch, bounds.Top, branch + 1, row.Row->IsLast() ? middle : bounds.Bottom});
    PaintDots({branch, middle, row.Places.Button.Left - 3, middle + 1});
    for (const TcxFilterRow* group = row.Row->Parent(); group->Parent(); group = group->Parent()) {
        const int line = lineOf(--level);
        if (!group->IsLast())
            PaintDots({line, bounds.Top, line + 1, bounds.Bottom});
    }
}

void TcxFilterControlPainter::PaintDots(const TRect& rect) {
    for (int y = rect.Top; y < rect.Bottom; ++y)
        for (int x = rect.Left; x < rect.Right; ++x)
            if ((x + y) % 2 != 0)
                Canvas_.PutPixel(x, y, cl3DDkShadow);
}
