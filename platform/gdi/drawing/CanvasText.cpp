#include "Canvas.h"

#include <QPainter>
#include <QVarLengthArray>

namespace {

int CharWidth(const TCanvas& canvas, const TFontFace& face, QChar character) {
    const bool isBreak = character == ' ' || character == QChar::Nbsp;
    return face.CharWidth(character) + canvas.CharacterExtra + (isBreak ? canvas.BreakExtra : 0);
}

// Of each character, and where the text ends.
QVarLengthArray<int, 256> PositionsOf(const TCanvas& canvas, const TFontFace& face, QStringView text) {
    QVarLengthArray<int, 256> positions{0};
    for (const QChar character : text)
        positions.append(positions.last() + CharWidth(canvas, face, character));
    return positions;
}

// The text turns around the point at which it is drawn.
QTransform PlaceOf(const TCanvas& canvas, int x, int y) {
    return QTransform::fromTranslate(x, y).rotate(-canvas.Font().Orientation() / 10.0);
}

} // namespace

TSize TCanvas::TextExtent(QStringView text) {
    const TFontFace& face = FontFace(*Font_);
    int width = 0;
    for (const QChar character : text)
        width += CharWidth(*this, face, character);
    return {width, face.Metrics().Height};
}

int TCanvas::FitText(QStringView text, int maxWidth) {
    if (maxWidth <= 0)
        return 0;
    const TFontFace& face = FontFace(*Font_);
    int width = 0;
    int count = 0;
    for (const QChar character : text) {
        width += CharWidth(*this, face, character);
        if (width > maxWidth)
            break;
        ++count;
    }
    return count;
}

TFontMetrics TCanvas::TextMetrics() {
    return FontFace(*Font_).Metrics();
}

void TCanvas::TextOut(int x, int y, const QString& text) {
    ExtTextOut(x, y, Brush.Style() == bsSolid, nullptr, text);
}

void TCanvas::TextRect(const TRect& rect, int x, int y, const QString& text) {
    if (Brush.Style() == bsSolid)
        FillRect(rect);
    ExtTextOut(x, y, false, &rect, text);
}

void TCanvas::ExtTextOut(int x, int y, bool opaque, const TRect* clip, QStringView text, int hotkey) {
    const TFontFace& face = FontFace(*Font_);
    const TFontMetrics& metrics = face.Metrics();

    const auto positions = PositionsOf(*this, face, text);
    const int width = positions.last();

    if (UpdatePenPos) {
        x = PenPos.X;
        y = PenPos.Y;
        PenPos.X += width;
    }

    const int top = AlignToBaseline ? -metrics.Ascent : 0;
    const QTransform place = PlaceOf(*this, x, y);
    const int overhang = metrics.Height; // slanted and accented characters reach out of their cells
    TRect area =
        TRect::From(place.mapRect(QRect(0, top, width, metrics.Height))).Inflated(overhang, overhang);
    if (clip)
        area = area.Intersected(*clip);
    if (text.isEmpty() || !Context().RectVisible(area))
        return;

    const std::unique_ptr<QPainter> context = Context().Painter(area);
    QPainter& painter = *context;
    painter.setTransform(place, true);
    if (opaque && Brush.Color() != clNone)
        painter.fillRect(0, top, width, metrics.Height, ToQColor(Brush.Color()));

    const QColor color = ToQColor(Font_->Color());
    face.Draw(painter, {0, top}, text, positions.constData(), color);

    const int thickness = metrics.LineThickness;
    const int underlineTop = top + metrics.Ascent + thickness;
    if (Font_->Style().testFlag(fsUnderline))
        painter.fillRect(0, underlineTop, width, thickness, color);
    else if (hotkey >= 0 && hotkey < text.size())
        painter.fillRect(positions[hotkey], underlineTop, positions[hotkey + 1] - positions[hotkey],
                         thickness, color);
    if (Font_->Style().testFlag(fsStrikeOut))
        painter.fillRect(0, top + metrics.Ascent - metrics.Ascent / 3, width, thickness, color);
}

QPainterPath TCanvas::TextOutline(int x, int y, QStringView text) {
    const TFontFace& face = FontFace(*Font_);
    const int top = AlignToBaseline ? -face.Metrics().Ascent : 0;
    const auto positions = PositionsOf(*this, face, text);
    return PlaceOf(*this, x, y).map(face.Outline({0, top}, text, positions.constData()));
}
