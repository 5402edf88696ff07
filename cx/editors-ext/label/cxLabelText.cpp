#include "cxLabelText.h"

#include "Bitmap.h"
#include "PlacedLine.h"
#include "TextLayout.h"
#include "cxExtendedPainting.h"
#include "cxTextRows.h"

#include <QPainter>

#include <cmath>
#include <numbers>

namespace {

TPoint DirectionOf(TcxLabelOrientation orientation) {
    static constexpr TPoint directions[] = {{-1, 0},  {1, 0},  {0, -1}, {0, 1},
                                            {-1, -1}, {-1, 1}, {1, -1}, {1, 1}};
    return directions[orientation];
}

// Room for the light and the shadow around raised and lowered letters.
int StyleDepth(const TcxLabelText& label) {
    const bool isRelief = label.Settings.Style == cxlsRaised || label.Settings.Style == cxlsLowered;
    return !isRelief ? 0 : label.Font->Size() < 12 ? 1 : 2;
}

quint32 TextFlags(const TcxLabelText& label, int angle) {
    quint32 flags = DirectionFlags(label.Direction, label.Horz) | MakeVertFlag(label.Vert) | tfShowPrefix;
    if (label.Settings.WordWrap && angle == 0)
        flags |= tfWordBreak;
    if (label.Settings.ShowEndEllipsis)
        flags |= tfEndEllipsis;
    return flags;
}

double Radians(int angle) {
    return angle * std::numbers::pi / 180;
}

TColor Blend(TColor from, TColor to, int part, int parts) {
    const QColor a = ToQColor(from), b = ToQColor(to);
    const auto mixed = [&](int x, int y) { return x + part * (y - x) / parts; };
    return RGB(mixed(a.red(), b.red()), mixed(a.green(), b.green()), mixed(a.blue(), b.blue()));
}

class TLabelPainter {
public:
    TLabelPainter(TcxCanvas& canvas, const TRect& rect, const TcxLabelText& label)
        : Canvas_(canvas), Rect_(rect), Label_(label), Settings_(label.Settings), Depth_(StyleDepth(label)),
          Offset_(Settings_.EffectOffset()),
          IsTrueType_(SetRotatedFont(canvas, *label.Font, Settings_.Angle)),
          Angle_(IsTrueType_ ? NormalizedAngle(Settings_.Angle) : 0) {}

    void Draw() {
        if (Angle_ != 0)
            At_ = RotationStart();
        if (Offset_ != TSize())
            DrawCopies();
        DrawStyled();
    }

private:
    // The text turns around the middle of its place.
    TPoint RotationStart() const {
        const TSize text = Canvas_.MeasureText(StripHotkey(Label_.Text));
        const double sine = std::sin(Radians(Angle_)), cosine = std::cos(Radians(Angle_));
        const double x = (Rect_.Width() - Offset_.Width) / 2, y = (Rect_.Height() - Offset_.Height) / 2;
        return {int(std::lround(x - cosine * text.Width / 2 - sine * text.Height / 2)),
                int(std::lround(y + sine * text.Width / 2 - cosine * text.Height / 2))};
    }

    // From the farthest copy to the text itself.
    void DrawCopies() {
        const TPoint direction = DirectionOf(Settings_.Orientation);
        if (direction.X > 0)
            At_.X += Depth_ + Offset_.Width;
        if (direction.Y > 0)
            At_.Y += Depth_ + Offset_.Height;
        const int count = Settings_.Effect == cxleCool ? 1 : Settings_.Depth;
        const int distance = Settings_.Depth / count;
        for (int i = 1; i <= count; ++i) {
            DrawText(At_, Settings_.Effect == cxleFun
                              ? Blend(Label_.BackColor, Settings_.ShadowedColor, i, count)
                              : Settings_.ShadowedColor);
            At_ = At_ - TPoint{direction.X * distance, direction.Y * distance};
        }
        if (direction.X > 0)
            At_.X -= Depth_;
        if (direction.Y > 0)
            At_.Y -= Depth_;
    }

    void DrawStyled() {
        static constexpr int largeSize = 12;
        const bool isLarge = Label_.Font->Size() >= largeSize;
        const TPoint middle = At_ + TPoint{1, 1}, far = At_ + TPoint{2, 2};
        switch (Settings_.Style) {
        case cxlsRaised:
            DrawText(At_, clBtnHighlight);
            if (isLarge)
                DrawText(far, clBtnShadow);
            return DrawText(middle, Label_.TextColor);
        case cxlsLowered:
            if (isLarge)
                DrawText(At_, clBtnShadow);
            DrawText(far, clBtnHighlight);
            return DrawText(middle, Label_.TextColor);
        case cxlsOutLine:
            DrawText(At_, Label_.TextColor);
            if (IsTrueType_)
                StrokeOutline();
            return;
        default:
            return DrawText(At_, Label_.TextColor);
        }
    }

    void DrawText(TPoint at, TColor color) {
        Canvas_.WrappedFont().SetColor(color);
        Canvas_.WrappedBrush().SetStyle(bsClear);
        const TPoint corner = Rect_.TopLeft() + at;
        if (HasTexture())
            FillWithTexture(at);
        else if (Angle_ != 0)
            Canvas_.Wrapped().ExtTextOut(corner.X, corner.Y, /*opaque*/ false, nullptr,
                                         StripHotkey(Label_.Text), Label_.Direction.FromRight);
        else
            Canvas_.PaintText(Label_.Text, PlaceOfText(at), TextFlags(Label_, Angle_));
    }

    TRect PlaceOfText(TPoint at) const {
        TRect place = Rect_.Moved(at.X, at.Y);
        place.Right -= Offset_.Width + Depth_;
        place.Bottom -= Offset_.Height + Depth_;
        return place;
    }

    bool HasTexture() const { return IsTrueType_ && Label_.Texture && !Label_.Texture->Empty(); }

    void FillWithTexture(TPoint at) {
        const auto painter = PathPainter();
        painter->setBrushOrigin(Rect_.Left, Rect_.Top);
        painter->fillPath(Outline(at), QBrush(Label_.Texture->Image()));
    }

    void StrokeOutline() {
        PathPainter()->strokePath(Outline(At_), QPen(ToQColor(Label_.TextColor), Settings_.PenWidth));
    }

    std::unique_ptr<QPainter> PathPainter() {
        std::unique_ptr<QPainter> painter = Canvas_.DeviceContext().Painter(Rect_);
        painter->setRenderHint(QPainter::Antialiasing);
        return painter;
    }

    // When its last line is too long, the painted text ends in an ellipsis.
    QString Shortened(const QString& text, int width) {
        TCanvas& canvas = Canvas_.Wrapped();
        const bool mayBeCut = Settings_.ShowEndEllipsis && !Settings_.WordWrap && Angle_ == 0;
        const QString last = text.section('\n', -1);
        if (!mayBeCut || canvas.TextWidth(last) <= width)
            return text;
        const QString ellipsis("...");
        const int kept = canvas.FitText(last, width - canvas.TextWidth(ellipsis));
        return text.chopped(last.size() - kept) + ellipsis;
    }

    QPainterPath Outline(TPoint at) {
        TCanvas& canvas = Canvas_.Wrapped();
        const TRect place = PlaceOfText(at);
        const QString text = Shortened(StripHotkey(Label_.Text), place.Width());
        const auto outlineOf = [&](int left, int top, QStringView row, qsizetype offset) {
            const TPlacedLine line(row.toString(), canvas.CharWidths(row).Begins(),
                                   QStringView(text).first(offset),
                                   QStringView(text).sliced(offset + row.size()), Label_.Direction.FromRight);
            return canvas.TextOutline(left, top, line);
        };
        if (Angle_ != 0)
            return outlineOf(Rect_.Left + at.X, Rect_.Top + at.Y, text, 0);
        const TcxTextParams params =
            PrepareTextParams(canvas, TextRowAlignment(Label_.Horz, Label_.Vert, Label_.Direction) |
                                          (Settings_.WordWrap ? etfWordBreak | etfCharBreak : 0));
        TcxTextRows rows;
        MakeTextRows(canvas, text, place, 0, params, rows);
        for (TcxTextRow& row : rows) {
            while (Settings_.WordWrap && row.Text.endsWith(' ')) // painted rows end before it
                row.Text.chop(1);
            row.Width = canvas.TextWidth(row.Text);
        }
        PlaceTextRows(place, params, rows);
        QPainterPath outline;
        for (const TcxTextRow& row : rows)
            outline.addPath(outlineOf(row.Left, row.Top, row.Text, row.Offset));
        return outline;
    }

    TcxCanvas& Canvas_;
    const TRect Rect_;
    const TcxLabelText& Label_;
    const TcxLabelSettings& Settings_;
    const int Depth_;
    const TSize Offset_;
    const bool IsTrueType_;
    const int Angle_;
    TPoint At_; // in the rectangle
};

} // namespace

TSize TcxLabelSettings::EffectOffset() const {
    if (Effect == cxleNormal)
        return {};
    const TPoint direction = DirectionOf(Orientation);
    return {Depth * std::abs(direction.X), Depth * std::abs(direction.Y)};
}

TSize MeasureLabelText(TcxCanvas& canvas, const TcxLabelText& label, int width) {
    const int angle =
        SetRotatedFont(canvas, *label.Font, label.Settings.Angle) ? NormalizedAngle(label.Settings.Angle) : 0;
    const TSize offset = label.Settings.EffectOffset();
    const TSize extra{offset.Width + StyleDepth(label), offset.Height + StyleDepth(label)};
    const int room = width < 0 ? TRect::Farthest : std::max(width - extra.Width, 1);
    TSize text = canvas
                     .MeasureTextBounds(label.Text.isEmpty() ? QStringLiteral(" ") : label.Text,
                                        {0, 0, room, 0}, TextFlags(label, angle) & ~quint32(tfEndEllipsis))
                     .Size();
    if (angle != 0) {
        const double sine = std::abs(std::sin(Radians(angle))), cosine = std::abs(std::cos(Radians(angle)));
        text = {int(cosine * text.Width + sine * text.Height + 0.5),
                int(sine * text.Width + cosine * text.Height + 0.5)};
    }
    return {text.Width + extra.Width, text.Height + extra.Height};
}

void DrawLabelText(TcxCanvas& canvas, const TRect& rect, const TcxLabelText& label) {
    const TcxClipScope clip(canvas);
    canvas.NarrowClipRect(rect);
    TLabelPainter(canvas, rect, label).Draw();
    canvas.WrappedFont().SetOrientation(0);
    canvas.WrappedBrush().SetStyle(bsSolid);
}
