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

// Draws the lines of a text, piece by piece: a piece has one font and is selected or not.
class TLinePainter {
public:
    TLinePainter(TSection& text, const TPaintSpace& space)
        : Text_(text), Document_(text.Document), Space_(space), Canvas_(space.Canvas),
          SelStart_(Document_.SelStart - text.FirstPos), SelEnd_(Document_.SelEnd - text.FirstPos) {}

    void PaintLine(const LineRec& line);

private:
    int DrawnEnd(const LineRec& line) const;
    void PaintBorders(const LineRec& line);
    TRect CoveredBox(const LineRec& line, int from, int to) const;
    int PieceEnd(const LineRec& line, int from, int end) const;
    void PaintText(const LineRec& line, int from, int to);
    void PaintControl(const LineRec& line, int index);
    void PaintCaret(const LineRec& line, const TFontObj& run, int index);
    void NoteFocus(const TRect& rect);
    void PaintFocus(const TRect& rect);

    bool IsSelected(int index) const { return index >= SelStart_ && index < SelEnd_; }
    bool HasCaret(int index) const {
        return Document_.ShowDummyCaret && SelStart_ == SelEnd_ && index == SelStart_;
    }
    static int ShiftOf(const TFontObj& run) {
        return run.VAlign == acSuper ? -run.LineHeight() / 3
               : run.VAlign == acSub ? run.Descent() / 2 + 1
                                     : 0;
    }

    TSection& Text_;
    TSectionList& Document_;
    const TPaintSpace& Space_;
    TCanvas& Canvas_;
    int SelStart_;
    int SelEnd_;
    std::vector<TRect> Focused_; // of the line; they are framed when all of it is there
};

// A blank or a break at the end is left out.
int TLinePainter::DrawnEnd(const LineRec& line) const {
    const int end = line.Start + line.Count;
    const QChar last = Text_.Text_[end - 1];
    return !Text_.IsPreformatted() && (last == ' ' || last == BreakMark) ? end - 1 : end;
}

void TLinePainter::PaintLine(const LineRec& line) {
    if (!Document_.InlineBoxes.Empty())
        PaintBorders(line);

    const int end = DrawnEnd(line);
    for (int at = line.Start; at < end;) {
        const QChar c = Text_.Text_[at];
        if (c == ControlMark) {
            PaintControl(line, at++);
        } else if (c == ObjectMark) {
            if (!Text_.FloatsAt(at))
                Text_.ObjectAt(at)->Draw(Space_, Text_.RunAt(at));
            ++at;
        } else {
            const int next = PieceEnd(line, at, end);
            PaintText(line, at, next);
            at = next;
        }
    }
    // The caret can stand at what is left out, and after the last character.
    for (int i = end; i < line.Start + line.Count || i == Text_.Length(); ++i)
        if (HasCaret(i))
            PaintCaret(line, Text_.RunAt(std::min(i, Text_.Length() - 1)), i);
    for (const TRect& rect : std::exchange(Focused_, {}))
        PaintFocus(rect);
}

int TLinePainter::PieceEnd(const LineRec& line, int from, int end) const {
    const auto cutAt = [&](int index) {
        if (index > from && index < end)
            end = index;
    };
    const size_t nextRun = size_t(Text_.RunIndexAt(from)) + 1;
    if (nextRun < Text_.Fonts_.size())
        cutAt(Text_.Fonts_[nextRun]->StartPos);
    if (SelStart_ < SelEnd_ || Document_.ShowDummyCaret) {
        cutAt(SelStart_);
        cutAt(SelEnd_);
    }
    for (int i = from; i < end; ++i)
        if (Text_.Text_[i] == ControlMark || Text_.Text_[i] == ObjectMark)
            cutAt(i);

    // Blanks of one piece must be equally wide: cut behind the last one that is a pixel wider.
    if (line.BlankCount > 0) {
        int wider = line.ExtraWidth % line.BlankCount - Text_.BlanksBefore(line, from - line.Start);
        for (int i = from; i < end && wider > 0; ++i)
            if ((Text_.Text_[i] == ' ' || Text_.Text_[i] == QChar::Nbsp) && --wider == 0)
                cutAt(i + 1);
    }
    return end;
}

void TLinePainter::PaintText(const LineRec& line, int from, int to) {
    const TFontObj& run = Text_.RunAt(from);
    const TMyFont& font = run.RunFont();
    const int x = Space_.Origin.X + Text_.CharX(line, from);
    const int baseline = Space_.Origin.Y + line.Baseline() + ShiftOf(run);

    font.ApplyTo(Canvas_);
    Canvas_.AlignToBaseline = true;
    if (line.BlankCount > 0) {
        const bool isWider = Text_.BlanksBefore(line, from - line.Start) < line.ExtraWidth % line.BlankCount;
        Canvas_.BreakExtra = line.ExtraWidth / line.BlankCount + (isWider ? 1 : 0);
    }
    if (IsSelected(from)) {
        const TColor back = font.Color();
        Canvas_.Brush.SetColor(back);
        Canvas_.Font().SetColor(font.BackgroundColor != TransparentColor ? font.BackgroundColor
                                                                         : TextOnSelection(back));
    } else if (font.BackgroundColor != TransparentColor) {
        Canvas_.Brush.SetColor(font.BackgroundColor);
    } else {
        Canvas_.Brush.SetStyle(bsClear);
    }
    Canvas_.TextOut(x, baseline, Text_.Text_.mid(from, to - from));
    Canvas_.BreakExtra = 0;
    Canvas_.CharacterExtra = 0;
    Canvas_.AlignToBaseline = false;

    if (HasCaret(from))
        PaintCaret(line, run, from);
    if (run.Active()) {
        const int bottom = baseline + run.Descent();
        const int right = Space_.Origin.X + Text_.CharX(line, to) + 1;
        NoteFocus({x, bottom - run.LineHeight(), right, bottom});
    }
}

// Pieces of one height that touch each other get one frame.
void TLinePainter::NoteFocus(const TRect& rect) {
    const bool goesOn = !Focused_.empty() && Focused_.back().Right == rect.Left + 1 &&
                        Focused_.back().Top == rect.Top && Focused_.back().Bottom == rect.Bottom;
    if (goesOn)
        Focused_.back().Right = rect.Right;
    else
        Focused_.push_back(rect);
}

void TLinePainter::PaintCaret(const LineRec& line, const TFontObj& run, int index) {
    const int x = Space_.Origin.X + Text_.CharX(line, index);
    const int bottom = Space_.Origin.Y + line.Baseline() + run.Descent() + ShiftOf(run);
    Canvas_.Brush.SetColor(run.RunFont().Color());
    Canvas_.FillRect({x, bottom - run.LineHeight(), x + 1, bottom});
}

void TLinePainter::PaintFocus(const TRect& rect) {
    Canvas_.Font().SetColor(clBlack);
    Canvas_.Brush.SetColor(clWhite);
    Canvas_.DrawFocusRect(rect);
}

void TLinePainter::PaintControl(const LineRec& line, int index) {
    TFormControlObj& control = *Text_.ControlAt(index);
    const TPoint place =
        Space_.Origin + TPoint{Text_.CharX(line, index) + control.HSpaceLeft, Text_.ReachOf(line, index).Top};
    control.Place(place);
    if (const std::optional<TRect> focus = control.FocusRect())
        PaintFocus(focus->Moved(place.X, place.Y));
}

TRect TLinePainter::CoveredBox(const LineRec& line, int from, int to) const {
    TRect box{Text_.CharX(line, from), INT_MAX, Text_.CharX(line, to), INT_MIN};
    for (int i = from; i < to; ++i)
        if (!Text_.FloatsAt(i)) {
            const TReach reach = Text_.ReachOf(line, i);
            box.Top = std::min(box.Top, reach.Top);
            box.Bottom = std::max(box.Bottom, reach.Bottom);
        }
    return box;
}

void TLinePainter::PaintBorders(const LineRec& line) {
    for (const TInlineList::InlineRec* record :
         Document_.InlineBoxes.Within(Text_.FirstPos + line.Start, line.Count, Document_)) {
        const int from = std::max(record->Start - Text_.FirstPos, line.Start);
        const int to = std::min(record->End - Text_.FirstPos, DrawnEnd(line));
        const TRect covered = CoveredBox(line, from, to);
        if (covered.Top > covered.Bottom) // nothing but a float
            continue;
        const TRect inner = covered.Moved(Space_.Origin.X, Space_.Origin.Y);

        std::array<int, 4> widths;
        for (const TSide side : {sdTop, sdRight, sdBottom, sdLeft})
            widths[side] = record->Box.BorderWidth(side);
        if (record->Start - Text_.FirstPos < line.Start)
            widths[sdLeft] = 0;
        if (record->End - Text_.FirstPos > line.Start + line.Count)
            widths[sdRight] = 0;

        const TColor background = TColor(record->Box[spBackgroundColor]);
        if (background != TransparentColor) {
            Canvas_.Brush.SetColor(background);
            Canvas_.FillRect(inner);
        }
        const TRect outer{inner.Left - widths[sdLeft], inner.Top - widths[sdTop],
                          inner.Right + widths[sdRight], inner.Bottom + widths[sdBottom]};
        DrawBorder(Canvas_, outer, inner, background, BorderLookOf(record->Box));
    }
}

void TSection::Paint(const TPaintSpace& space) {
    TLinePainter painter(*this, space);
    const int top = space.Clip.Top - space.Origin.Y;
    const int bottom = space.Clip.Bottom - space.Origin.Y;
    auto line = std::lower_bound(Lines_.begin(), Lines_.end(), top, [](const LineRec& item, int y) {
        return std::max(item.Top + item.Advance(), item.TextBottom()) <= y;
    });
    for (; line != Lines_.end() && line->Top < bottom; ++line)
        painter.PaintLine(*line);

    for (const auto& object : Objects_)
        if (object->Floats() && object->DrawnY < bottom && object->DrawnY + object->ObjHeight > top)
            Document.DrawLater(*object, RunAt(object->Pos), space);
}
