#include "ScrollBarLayout.h"

#include "Edges.h"
#include "Metrics.h"

namespace {

// A long range is counted in 64 bits.
int Scale(qint64 value, qint64 to, qint64 from) {
    return from == 0 ? 0 : int((value * to + from / 2) / from);
}

constexpr int SmallestThumb = 8;

} // namespace

TScrollBarLayout::TScrollBarLayout(const TRect& bar, bool vertical, const TScrollRange& range)
    : Bar_(bar), Vertical_(vertical), Range_(range) {
    const int start = vertical ? bar.Top : bar.Left;
    const int end = vertical ? bar.Bottom : bar.Right;
    const int arrow = std::min(Metrics().ScrollBarSize, (end - start) / 2);
    Track_ = {start + arrow, end - arrow};
    Thumb_ = {Track_.Start, Track_.Start};
    const int track = Track_.End - Track_.Start;
    if (!range.Scrolls() || track <= SmallestThumb)
        return;

    // The thumb covers the share of the track that the page covers of the range.
    const qint64 values = qint64(range.Max) - range.Min + 1;
    const int length = range.Page > 0 ? std::max(Scale(range.Page, track, values), SmallestThumb)
                                      : std::min(Metrics().ScrollThumbSize, track);
    const qint64 pos = std::clamp<qint64>(range.Pos, range.Min, range.LastPos());
    Thumb_.Start += Scale(pos - range.Min, track - length, range.LastPos() - range.Min);
    Thumb_.End = Thumb_.Start + length;
}

TScrollBarLayout::TSpan TScrollBarLayout::PartSpan(TScrollBarPart part) const {
    switch (part) {
    case TScrollBarPart::LineUp:
        return {Vertical_ ? Bar_.Top : Bar_.Left, Track_.Start};
    case TScrollBarPart::PageUp:
        return {Track_.Start, Thumb_.Start};
    case TScrollBarPart::Thumb:
        return Thumb_;
    case TScrollBarPart::PageDown:
        return {Thumb_.End, Track_.End};
    case TScrollBarPart::LineDown:
        return {Track_.End, Vertical_ ? Bar_.Bottom : Bar_.Right};
    default:
        return {0, 0};
    }
}

TRect TScrollBarLayout::PartRect(TScrollBarPart part) const {
    const TSpan span = PartSpan(part);
    return Vertical_ ? TRect{Bar_.Left, span.Start, Bar_.Right, span.End}
                     : TRect{span.Start, Bar_.Top, span.End, Bar_.Bottom};
}

TScrollBarPart TScrollBarLayout::PartAt(TPoint point) const {
    using enum TScrollBarPart;
    for (const TScrollBarPart part : {LineUp, PageUp, Thumb, PageDown, LineDown})
        if (PartRect(part).Contains(point))
            return part;
    return None;
}

int TScrollBarLayout::PosOfThumb(int thumbStart) const {
    const int travel = Track_.End - Track_.Start - (Thumb_.End - Thumb_.Start);
    const int way = std::clamp(thumbStart - Track_.Start, 0, travel);
    return int(Range_.Min + Scale(way, Range_.LastPos() - Range_.Min, travel));
}

void DrawScrollBar(TCanvas& canvas, const TScrollBarLayout& layout, bool enabled, TScrollBarPart pressed) {
    using enum TScrollBarPart;
    for (const TScrollBarPart part : {PageUp, PageDown}) {
        canvas.Brush.SetColor(part == pressed ? cl3DDkShadow : clScrollBar);
        canvas.FillRect(layout.PartRect(part));
    }
    const TFrameControl up = layout.Vertical() ? TFrameControl::ScrollUp : TFrameControl::ScrollLeft;
    const TFrameControl down = layout.Vertical() ? TFrameControl::ScrollDown : TFrameControl::ScrollRight;
    for (const auto& [part, arrow] : {std::pair(LineUp, up), std::pair(LineDown, down)}) {
        TFrameState state;
        state.Pushed = part == pressed;
        state.Inactive = !enabled;
        DrawFrameControl(canvas, layout.PartRect(part), arrow, state);
    }
    TRect thumb = layout.PartRect(Thumb);
    if (!thumb.Empty())
        DrawEdge(canvas, thumb, EDGE_RAISED, BF_RECT | BF_MIDDLE);
}
