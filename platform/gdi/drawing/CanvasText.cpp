#include "Canvas.h"
#include "PlacedLine.h"
#include "WholeCharacters.h"

#include <QPainter>

namespace {

// Of a shorter text it takes longer to ask what is seen than to draw all.
constexpr qsizetype LongText = 200;

// The text turns around the point at which it is drawn.
QTransform PlaceOf(const TCanvas& canvas, int x, int y) {
    return QTransform::fromTranslate(x, y).rotate(canvas.Font().Orientation() / -10.0);
}

} // namespace

TCharWidths TCanvas::CharWidths(QStringView text, int tabWidth) const {
    return {FontFace(*Font_), text, CharacterExtra, tabWidth};
}

TSize TCanvas::TextExtent(QStringView text, int tabWidth) {
    return {CharWidths(text, tabWidth).Sum(), TextMetrics().Height};
}

int TCanvas::FitText(QStringView text, int maxWidth, int tabWidth) {
    if (maxWidth <= 0)
        return 0;
    int count = CharWidths(text, tabWidth).CountWithin(maxWidth);
    TWholeCharacters characters(text.first(std::min<qsizetype>(count + 2, text.size()))); // with the next one
    count = characters.StartAt(count);
    // A letter may be wider now that it joins none behind it.
    while (count > 0 && JoinedPartAt(text, count - 1).End > count &&
           TextWidth(text.first(count), tabWidth) > maxWidth)
        count = characters.Previous(count);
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

void TCanvas::ExtTextOut(int x, int y, bool opaque, const TRect* clip, QStringView text,
                         bool readsFromRight) {
    const TPlacedLine line = PlaceSeen(x, clip, text, readsFromRight);
    if (UpdatePenPos) {
        x = PenPos.X;
        y = PenPos.Y;
        PenPos.X += line.Right();
    }
    DrawLine(x, y, opaque, clip, line, line.All());
}

TPlacedLine TCanvas::PlaceSeen(int x, const TRect* clip, QStringView text, bool readsFromRight, int tabWidth,
                               QStringView before, QStringView behind) {
    const bool needsAll =
        text.size() < LongText || UpdatePenPos || Font_->Orientation() != 0 || readsFromRight;
    std::vector<int> begins =
        CharWidths(text, tabWidth).Begins(needsAll ? INT_MAX : SeenArea(clip).Right - x + Overhang());
    // Behind the first word that is read from the right, what comes last may be at the left.
    const auto count = qsizetype(begins.size()) - 1;
    if (count < text.size() && TPlacedLine::HasTurns(text.first(count), before))
        begins = CharWidths(text, tabWidth).Begins();
    const QString seen = text.first(qsizetype(begins.size()) - 1).toString();
    return {seen, std::move(begins), before, behind, readsFromRight};
}

void TCanvas::DrawLine(int x, int y, bool opaque, const TRect* clip, const TPlacedLine& line,
                       TPlacedLine::TRange part) {
    if (line.Size() >= LongText && Font_->Orientation() == 0) {
        const TRect seen = SeenArea(clip).Moved(-x, 0).Inflated(Overhang(), 0);
        part = part.Within(line.Between(seen.Left, seen.Right));
    }
    const std::vector<TPlacedLine::TSpan> spans = line.Spans(part);
    if (spans.empty())
        return;
    const TFontFace& face = FontFace(*Font_);
    const TFontMetrics& metrics = face.Metrics();
    const int left = spans.front().Left;
    const int top = AlignToBaseline ? -metrics.Ascent : 0;
    const QTransform place = PlaceOf(*this, x, y);
    TRect area = TRect::From(place.mapRect(QRect(left, top, spans.back().Right - left, metrics.Height)))
                     .Inflated(Overhang(), Overhang());
    if (clip)
        area = area.Intersected(*clip);
    if (!Context().RectVisible(area))
        return;

    const std::unique_ptr<QPainter> painter = Context().Painter(area);
    painter->setTransform(place, true);
    const auto fill = [&](const std::vector<TPlacedLine::TSpan>& parts, int from, int height,
                          const QColor& color) {
        for (const auto& [partLeft, partRight] : parts)
            painter->fillRect(partLeft, from, partRight - partLeft, height, color);
    };
    if (opaque && Brush.Color() != clNone)
        fill(spans, top, metrics.Height, ToQColor(Brush.Color()));

    const QColor color = ToQColor(Font_->Color());
    face.Draw(*painter, {0, top}, line, part, color, Context().Density());

    const int thickness = metrics.LineThickness;
    const int underlineTop = top + metrics.Ascent + thickness;
    const bool isUnderlined = Font_->Style().testFlag(fsUnderline);
    fill(isUnderlined ? spans : line.Spans(part.Within({line.Hotkey, line.Hotkey + 1})), underlineTop,
         thickness, color);
    if (Font_->Style().testFlag(fsStrikeOut))
        fill(spans, top + metrics.Ascent - metrics.Ascent / 3, thickness, color);
}

TRect TCanvas::SeenArea(const TRect* clip) {
    const TRect seen =
        TRect::From(Context().DrawingRegion().boundingRect().translated(-Context().Translation()));
    return clip ? seen.Intersected(*clip) : seen;
}

// Slanted and accented characters reach out of their cells.
int TCanvas::Overhang() {
    return TextMetrics().Height;
}

QPainterPath TCanvas::TextOutline(int x, int y, const TPlacedLine& line) {
    const TFontFace& face = FontFace(*Font_);
    const int top = AlignToBaseline ? -face.Metrics().Ascent : 0;
    return PlaceOf(*this, x, y).map(face.Outline({0, top}, line));
}
