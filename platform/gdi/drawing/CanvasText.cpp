#include "Canvas.h"
#include "WholeCharacters.h"

#include <QPainter>
#include <QVarLengthArray>

#include <limits>

namespace {

int CharWidth(const TCanvas& canvas, const TFontFace& face, QChar character) {
    const bool isBreak = character == ' ' || character == QChar::Nbsp;
    return face.CharWidth(character) + canvas.CharacterExtra + (isBreak ? canvas.BreakExtra : 0);
}

// The part of a text that can be seen, and where its characters begin and the last one ends.
struct TPlacedText {
    QStringView Text;
    qsizetype First = 0; // in the whole text
    QVarLengthArray<int, 256> Positions{0};
};

// Leaves out characters that end before `from` or begin behind `to`.
TPlacedText Placed(const TCanvas& canvas, const TFontFace& face, QStringView text,
                   int from = std::numeric_limits<int>::min(), int to = std::numeric_limits<int>::max()) {
    TPlacedText placed;
    auto& positions = placed.Positions;
    qsizetype end = 0;
    for (; end < text.size() && positions.last() <= to; ++end) {
        const int position = positions.last() + CharWidth(canvas, face, text[end]);
        if (position < from && !text[end].isHighSurrogate()) {
            placed.First = end + 1;
            positions.clear();
        }
        positions.append(position);
    }
    placed.Text = text.mid(placed.First, end - placed.First);
    return placed;
}

// The text turns around the point at which it is drawn.
QTransform PlaceOf(const TCanvas& canvas, int x, int y) {
    return QTransform::fromTranslate(x, y).rotate(canvas.Font().Orientation() / -10.0);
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
    return TWholeCharacters(text).StartAt(count);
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

    const int overhang = metrics.Height; // slanted and accented characters reach out of their cells
    TPlacedText placed;
    if (UpdatePenPos || Font_->Orientation() != 0) {
        placed = Placed(*this, face, text);
    } else {
        TRect seen =
            TRect::From(Context().DrawingRegion().boundingRect().translated(-Context().Translation()));
        if (clip)
            seen = seen.Intersected(*clip);
        if (seen.Empty())
            return;
        placed = Placed(*this, face, text, seen.Left - x - overhang, seen.Right - x + overhang);
    }
    const auto& positions = placed.Positions;
    const int left = positions.first();
    const int width = positions.last() - left;
    hotkey -= int(placed.First);

    if (UpdatePenPos) {
        x = PenPos.X;
        y = PenPos.Y;
        PenPos.X += width;
    }

    const int top = AlignToBaseline ? -metrics.Ascent : 0;
    const QTransform place = PlaceOf(*this, x, y);
    TRect area =
        TRect::From(place.mapRect(QRect(left, top, width, metrics.Height))).Inflated(overhang, overhang);
    if (clip)
        area = area.Intersected(*clip);
    if (placed.Text.isEmpty() || !Context().RectVisible(area))
        return;

    const std::unique_ptr<QPainter> context = Context().Painter(area);
    QPainter& painter = *context;
    painter.setTransform(place, true);
    if (opaque && Brush.Color() != clNone)
        painter.fillRect(left, top, width, metrics.Height, ToQColor(Brush.Color()));

    const QColor color = ToQColor(Font_->Color());
    face.Draw(painter, {0, top}, placed.Text, positions.constData(), color, Context().Density());

    const int thickness = metrics.LineThickness;
    const int underlineTop = top + metrics.Ascent + thickness;
    if (Font_->Style().testFlag(fsUnderline))
        painter.fillRect(left, underlineTop, width, thickness, color);
    else if (hotkey >= 0 && hotkey < placed.Text.size())
        painter.fillRect(positions[hotkey], underlineTop, positions[hotkey + 1] - positions[hotkey],
                         thickness, color);
    if (Font_->Style().testFlag(fsStrikeOut))
        painter.fillRect(left, top + metrics.Ascent - metrics.Ascent / 3, width, thickness, color);
}

QPainterPath TCanvas::TextOutline(int x, int y, QStringView text) {
    const TFontFace& face = FontFace(*Font_);
    const int top = AlignToBaseline ? -face.Metrics().Ascent : 0;
    const TPlacedText placed = Placed(*this, face, text);
    return PlaceOf(*this, x, y).map(face.Outline({0, top}, text, placed.Positions.constData()));
}
