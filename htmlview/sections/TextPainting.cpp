#include "BorderDrawing.h"
#include "DocumentRoot.h"
#include "FormControls.h"
#include "TextSection.h"

// The inverse of the selection's colour; white or black where the inverse would be nearly as light.
static TColor TextOnSelection(TColor back) {
    constexpr int leastDifference = 64;
    const QColor color = ToQColor(back);
    const int lightness = (3 * color.red() + 6 * color.green() + color.blue()) / 10;
    if (std::abs(2 * lightness - 255) >= leastDifference)
        return TColor(ColorToRGB(back) ^ 0xFFFFFF);
    return lightness < 128 ? clWhite : clBlack;
}

// Draws a line of a text, piece by piece: a piece has one font.
class TLinePainter {
public:
    TLinePainter(TSection& text, const LineRec& line, const TPaintSpace& space)
        : Text_(text), Document_(text.Document), Line_(line), Places_(text.PlacesOf(line)), Space_(space),
          Canvas_(space.Canvas), End_(DrawnEnd()), SelStart_(Document_.SelStart - text.FirstPos),
          SelEnd_(Document_.SelEnd - text.FirstPos), Selected_(Spans(SelStart_, std::min(SelEnd_, End_))) {}

    void Paint();

private:
    int DrawnEnd() const;
    void PaintBorders();
    std::vector<TPlacedLine::TSpan> BorderedSpans(int from, int to) const;
    TReach ReachOf(int from, int to) const; // without floats
    int PieceEnd(int from) const;
    void PaintText(int from, int to);
    void PaintControl(int index);
    void PaintCaret();
    void NoteFocus(TRect rect);
    void PaintFocus(const TRect& rect);

    std::vector<TPlacedLine::TSpan> Spans(int from, int to) const {
        return Places_.Spans({from - Line_.Start, to - Line_.Start});
    }

    TSection& Text_;
    TSectionList& Document_;
    const LineRec& Line_;
    const TPlacedLine Places_;
    const TPaintSpace& Space_;
    TCanvas& Canvas_;
    const int End_; // of what is drawn
    const int SelStart_;
    const int SelEnd_;
    const std::vector<TPlacedLine::TSpan> Selected_;
    std::vector<TRect> Focused_; // framed when all of the line is there
};

// A blank or a break at the end is left out.
int TLinePainter::DrawnEnd() const {
    const int end = Line_.Start + Line_.Count;
    return Text_.IsPreformatted() ? end : Text_.TrimmedEnd(Line_.Start, end);
}

void TLinePainter::Paint() {
    if (!Document_.InlineBoxes.Empty())
        PaintBorders();

    for (int at = Line_.Start; at < End_;) {
        const QChar c = Text_.Text_[at];
        if (c == ControlMark) {
            PaintControl(at++);
        } else if (c == ObjectMark) {
            if (!Text_.FloatsAt(at))
                Text_.ObjectAt(at)->Draw(Space_, Text_.RunAt(at));
            ++at;
        } else {
            const int next = PieceEnd(at);
            PaintText(at, next);
            at = next;
        }
    }
    if (Document_.ShowDummyCaret && SelStart_ == SelEnd_ && SelStart_ <= Text_.Length() &&
        Text_.LineOf(SelStart_) == &Line_)
        PaintCaret();
    for (const TRect& rect : Focused_)
        PaintFocus(rect);
}

int TLinePainter::PieceEnd(int from) const {
    int end = End_;
    const size_t nextRun = size_t(Text_.RunIndexAt(from)) + 1;
    if (nextRun < Text_.Fonts_.size())
        end = std::min(end, Text_.Fonts_[nextRun]->StartPos);
    for (int i = from; i < end; ++i)
        if (IsMark(Text_.Text_[i]))
            return i;
    return end;
}

// Selected parts are drawn over the whole piece, so that its letters stay as they are in their words.
void TLinePainter::PaintText(int from, int to) {
    const TFontObj& run = Text_.RunAt(from);
    const TMyFont& font = run.RunFont();
    const TColor color = font.Color(), back = font.BackgroundColor;
    const int baseline = Space_.Origin.Y + Line_.Baseline() + run.Shift();
    const auto draw = [&](bool asSelected, const TRect* clip) {
        Canvas_.Brush.SetColor(asSelected ? color : back);
        Canvas_.Font().SetColor(!asSelected                ? color
                                : back != TransparentColor ? back
                                                           : TextOnSelection(color));
        Canvas_.DrawLine(Space_.Origin.X, baseline, /*opaque*/ true, clip, Places_,
                         {from - Line_.Start, to - Line_.Start});
    };

    Canvas_.AlignToBaseline = true;
    Canvas_.Font().Assign(&font);
    const bool isSelected = from >= SelStart_ && to <= SelEnd_;
    draw(isSelected, nullptr);
    if (!isSelected)
        for (const auto& [left, right] : Selected_) {
            const TRect part{Space_.Origin.X + left, Space_.Clip.Top, Space_.Origin.X + right,
                             Space_.Clip.Bottom};
            draw(true, &part);
        }
    Canvas_.AlignToBaseline = false;

    if (run.Active()) {
        const int bottom = baseline + run.Descent();
        for (const auto& [left, right] : Spans(from, to))
            NoteFocus(
                {Space_.Origin.X + left, bottom - run.LineHeight(), Space_.Origin.X + right + 1, bottom});
    }
}

// Pieces of one height that touch each other get one frame.
void TLinePainter::NoteFocus(TRect rect) {
    std::erase_if(Focused_, [&](const TRect& other) {
        const bool touches = other.Top == rect.Top && other.Bottom == rect.Bottom &&
                             (other.Right == rect.Left + 1 || rect.Right == other.Left + 1);
        if (touches) {
            rect.Left = std::min(rect.Left, other.Left);
            rect.Right = std::max(rect.Right, other.Right);
        }
        return touches;
    });
    Focused_.push_back(rect);
}

void TLinePainter::PaintCaret() {
    const TFontObj& run = Text_.RunAt(std::min(SelStart_, Text_.Length() - 1));
    const int x = Space_.Origin.X + Places_.Caret(SelStart_ - Line_.Start);
    const int bottom = Space_.Origin.Y + Line_.Baseline() + run.Descent() + run.Shift();
    Canvas_.Brush.SetColor(run.RunFont().Color());
    Canvas_.FillRect({x, bottom - run.LineHeight(), x + 1, bottom});
}

void TLinePainter::PaintFocus(const TRect& rect) {
    Canvas_.Font().SetColor(clBlack);
    Canvas_.Brush.SetColor(clWhite);
    Canvas_.DrawFocusRect(rect);
}

void TLinePainter::PaintControl(int index) {
    TFormControlObj& control = *Text_.ControlAt(index);
    const TPoint place = Space_.Origin + TPoint{Places_.LeftOf(index - Line_.Start) + control.HSpaceLeft,
                                                Text_.ReachOf(Line_, index).Top};
    control.Place(place);
    if (const std::optional<TRect> focus = control.FocusRect())
        PaintFocus(focus->Moved(place.X, place.Y));
}

TReach TLinePainter::ReachOf(int from, int to) const {
    TReach all{INT_MAX, INT_MIN};
    for (int i = from; i < to; ++i)
        if (!Text_.FloatsAt(i)) {
            const TReach reach = Text_.ReachOf(Line_, i);
            all.Top = std::min(all.Top, reach.Top);
            all.Bottom = std::max(all.Bottom, reach.Bottom);
        }
    return all;
}

// What a border goes around: not the spaces beside a picture or control at its ends.
std::vector<TPlacedLine::TSpan> TLinePainter::BorderedSpans(int from, int to) const {
    std::vector<TPlacedLine::TSpan> spans = Spans(from, to);
    const auto trim = [&](int index, const auto& thing) {
        for (TPlacedLine::TSpan& span : spans) {
            if (span.Left == Places_.LeftOf(index - Line_.Start))
                span.Left += thing.HSpaceLeft;
            if (span.Right == Places_.RightOf(index - Line_.Start))
                span.Right -= thing.HSpaceRight;
        }
    };
    for (const int index : {from, to - 1}) {
        if (const TFormControlObj* control = Text_.ControlAt(index))
            trim(index, *control);
        else if (const TFloatingObj* object = Text_.ObjectAt(index); object && !object->Floats())
            trim(index, *object);
    }
    return spans;
}

void TLinePainter::PaintBorders() {
    const int lineEnd = Line_.Start + Line_.Count;
    for (const TInlineList::InlineRec* record :
         Document_.InlineBoxes.Within(Text_.FirstPos + Line_.Start, Line_.Count, Document_)) {
        const int from = std::max(record->Start - Text_.FirstPos, Line_.Start);
        const int to = std::min(record->End - Text_.FirstPos, End_);
        const TReach covered = ReachOf(from, to);
        if (covered.Top > covered.Bottom) // nothing but a float
            continue;

        const TColor own = TColor(record->Box[spBackgroundColor]);
        const TColor background = own != TransparentColor ? own : Text_.RunAt(from).RunFont().BackgroundColor;
        const auto spans = BorderedSpans(from, to);
        for (const auto& span : spans) {
            std::array<int, 4> widths;
            for (const TSide side : {sdTop, sdRight, sdBottom, sdLeft})
                widths[side] = record->Box.BorderWidth(side);
            if (span != spans.front() || record->Start - Text_.FirstPos < Line_.Start)
                widths[sdLeft] = 0;
            if (span != spans.back() || record->End - Text_.FirstPos > lineEnd)
                widths[sdRight] = 0;

            const TRect inner = TRect{span.Left, covered.Top, span.Right, covered.Bottom}.Moved(
                Space_.Origin.X, Space_.Origin.Y);
            if (background != TransparentColor) {
                Canvas_.Brush.SetColor(background);
                Canvas_.FillRect(inner);
            }
            const TRect outer{inner.Left - widths[sdLeft], inner.Top - widths[sdTop],
                              inner.Right + widths[sdRight], inner.Bottom + widths[sdBottom]};
            DrawBorder(Canvas_, outer, inner, background, BorderLookOf(record->Box));
        }
    }
}

void TSection::NoteOverreach() {
    int& most = Document.Pass.Overreach;
    const auto note = [&](const LineRec& line, int top, int bottom) {
        most = std::max({most, line.Top - top, bottom - line.Top - line.Advance()});
    };
    for (const LineRec& line : Lines_) {
        const int end = line.Start + line.Count;
        if (line.TextHeight > 0)
            for (size_t i = size_t(RunIndexAt(line.Start)); i < Fonts_.size() && Fonts_[i]->StartPos < end;
                 ++i) {
                const int bottom = line.Baseline() + Fonts_[i]->Descent() + Fonts_[i]->Shift();
                note(line, bottom - Fonts_[i]->LineHeight(), bottom);
            }
        for (auto object = ObjectFrom(line.Start); object != Objects_.end() && (*object)->Pos < end; ++object)
            if (!(*object)->Floats())
                note(line, (*object)->DrawnY, (*object)->DrawnY + (*object)->ObjHeight);
    }
}

void TSection::Paint(const TPaintSpace& space) {
    const int top = space.Clip.Top - space.Origin.Y;
    const int bottom = space.Clip.Bottom - space.Origin.Y;
    auto line = std::lower_bound(Lines_.begin(), Lines_.end(), top,
                                 [](const LineRec& item, int y) { return item.Top + item.Advance() <= y; });
    for (; line != Lines_.end() && line->Top < bottom; ++line)
        TLinePainter(*this, *line, space).Paint();

    for (const auto& object : Objects_)
        if (object->Floats() && object->DrawnY < bottom && object->DrawnY + object->ObjHeight > top)
            Document.DrawLater(*object, RunAt(object->Pos), space);
}
