#include "DocumentRoot.h"
#include "FormControls.h"
#include "TextSection.h"

namespace {

bool IsSpace(QChar c) {
    return c == ' ';
}

bool IsMark(QChar c) {
    return c == ControlMark || c == ObjectMark;
}

// Lines may end on both sides of these: the characters of China, Japan and Korea.
bool IsWide(QChar c) {
    return c.unicode() > 0x2FFF;
}

bool EndsWord(QChar c) {
    return c == '-' || c == '?';
}

} // namespace

// Puts the characters of a text into lines, from top to bottom.
class TLineBreaker {
public:
    TLineBreaker(TSection& text, const TLayoutSpace& space, int top)
        : Text_(text), Space_(space), Indents_(space.Indents), Y_(top) {}

    void BreakAll();

    int Bottom() const { return Y_; }
    int FloatBottom() const { return FloatBottom_; }
    int Widest() const { return Widest_; }

private:
    int Length() const { return Text_.Length(); }
    QChar CharAt(int index) const { return index < Length() ? Text_.Text_[index] : QChar(); }
    bool MayBreak(int index) const { return index >= Length() || Text_.MayBreak_[size_t(index)]; }
    int WidthOf(int from, int to) const { return Text_.Advance_[size_t(to)] - Text_.Advance_[size_t(from)]; }
    int LeftEdge() const { return Indents_.LeftEdgeAt(Y_) + (Start_ == 0 ? Text_.TextIndent_ : 0); }
    int Room() const { return Indents_.RightEdgeAt(Y_) - LeftEdge(); }

    auto ObjectFrom(int index) const {
        return std::lower_bound(Text_.Objects_.begin(), Text_.Objects_.end(), index,
                                [](const auto& object, int position) { return object->Pos < position; });
    }

    int FittingEnd();
    int EndOfLine(int fitting);
    bool BreaksAfter(int index) const;
    int EndOfWord(int index) const;
    int PassBlanks(int index) const;
    bool MoveBelowFloat();

    void PlaceFloat(TFloatingObj& object, int y);
    void AddLine(int end);
    void MeasureHeight(LineRec& line) const;
    void MakeRoomForObjects(LineRec& line) const;
    void Align(LineRec& line, int left, int right) const;
    void PlaceObjects(const LineRec& line);

    TSection& Text_;
    const TLayoutSpace& Space_;
    IndentManager& Indents_;
    int Y_;
    int Start_ = 0; // of the line
    int FloatBottom_ = 0;
    int Widest_ = 0;
    int NextBreak_ = -1;   // where a line must end
    int PlacedFloats_ = 0; // those before this character have their place
};

void TLineBreaker::BreakAll() {
    while (Start_ < Length()) {
        const int fitting = FittingEnd();
        if (fitting == Start_ && MoveBelowFloat())
            continue;
        const int end = EndOfLine(std::max(fitting, Start_ + 1));
        if (Text_.TrimmedEnd(Start_, end) > fitting && MoveBelowFloat())
            continue;
        AddLine(end);
    }
}

// How far the text fits beside what stands at the margins. Floats at the beginning of the line go there at
// once, the others when the line has ended.
int TLineBreaker::FittingEnd() {
    if (NextBreak_ < Start_) {
        const qsizetype breakAt = Text_.Text_.indexOf(BreakMark, Start_);
        NextBreak_ = breakAt < 0 ? Length() : int(breakAt);
    }
    const int limit = NextBreak_;
    if (limit == Start_)
        return Start_ + 1;
    if (Text_.IsPreformatted())
        return Indents_.NextWiderAt(Y_) > Y_ ? Start_ : Length();

    bool atLineStart = true;
    int from = Start_;
    int used = 0;
    auto object = ObjectFrom(Start_);
    while (true) {
        while (object != Text_.Objects_.end() && !(*object)->Floats())
            ++object;
        const int to = object == Text_.Objects_.end() ? limit : std::min(limit, (*object)->Pos);
        const auto begin = Text_.Advance_.begin();
        const auto fit =
            std::upper_bound(begin + from + 1, begin + to + 1, Text_.Advance_[size_t(from)] + Room() - used);
        const int end = int(fit - begin) - 1;
        if (end < to)
            return end;
        used += WidthOf(from, to);
        atLineStart = atLineStart && to == from;
        if (to == limit)
            return limit < Length() ? limit + 1 : limit; // with the break

        if (atLineStart && to >= PlacedFloats_) {
            if ((*object)->FullWidth() > Room() && (to > Start_ || Indents_.NextWiderAt(Y_) > Y_))
                return to;
            PlaceFloat(**object, Y_);
            PlacedFloats_ = to + 1;
        }
        from = to + 1;
        ++object;
    }
}

bool TLineBreaker::BreaksAfter(int index) const {
    const QChar c = CharAt(index);
    const QChar next = CharAt(index + 1);
    return MayBreak(index) && (IsMark(c) || IsSpace(c) || EndsWord(c) || IsWide(c) || IsMark(next) ||
                               IsSpace(next) || IsWide(next));
}

int TLineBreaker::PassBlanks(int index) const {
    while (index < Length() && IsSpace(CharAt(index)))
        ++index;
    return index;
}

// Where the line ends when this many characters fit: after the last word that fits wholly, or after the first
// word when none does.
int TLineBreaker::EndOfLine(int fitting) {
    if (fitting >= Length())
        return Length();
    const int last = fitting - 1;
    if (CharAt(last) == BreakMark)
        return fitting;
    for (int i = last; i >= Start_; --i)
        if (BreaksAfter(i) && (i > Start_ || i == last || IsMark(CharAt(i))))
            return PassBlanks(i + 1);
    return EndOfWord(last);
}

int TLineBreaker::EndOfWord(int index) const {
    while (index + 1 < Length()) {
        const QChar next = CharAt(index + 1);
        const bool ends =
            EndsWord(CharAt(index)) || IsMark(next) || next == BreakMark || IsSpace(next) || IsWide(next);
        if (ends && MayBreak(index + 1) && !CharAt(index).isHighSurrogate())
            break;
        ++index;
    }
    const int end = PassBlanks(index + 1);
    return CharAt(end) == BreakMark ? end + 1 : end;
}

bool TLineBreaker::MoveBelowFloat() {
    const int next = Indents_.NextWiderAt(Y_);
    if (next == Y_)
        return false;
    Y_ = next;
    return true;
}

void TLineBreaker::PlaceFloat(TFloatingObj& object, int y) {
    if (object.ObjAlign == acLeft) {
        const int left = Indents_.LeftEdgeAt(y);
        object.DrawnX = left + object.HSpaceLeft + Space_.Shift;
        Indents_.AddFloat(TMargin::Left, left + object.FullWidth(), y, object.FullHeight());
    } else {
        const int left = Indents_.RightEdgeAt(y) - object.FullWidth();
        object.DrawnX = left + object.HSpaceLeft + Space_.Shift;
        Indents_.AddFloat(TMargin::Right, left, y, object.FullHeight());
    }
    object.DrawnY = y + object.VSpaceTop;
    FloatBottom_ = std::max(FloatBottom_, y + object.FullHeight());
}

void TLineBreaker::AddLine(int end) {
    LineRec line{.Start = Start_, .Count = end - Start_, .Top = Y_};
    MeasureHeight(line);
    MakeRoomForObjects(line);
    Align(line, LeftEdge(), Indents_.RightEdgeAt(Y_));
    PlaceObjects(line);

    Widest_ = std::max(Widest_, Text_.TextWidthTrimmed(line.Start, line.Count));
    Text_.Lines_.push_back(line);
    Y_ += line.Advance();
    Start_ = end;
    for (auto object = ObjectFrom(PlacedFloats_); object != Text_.Objects_.end() && (*object)->Pos < end;
         ++object)
        if ((*object)->Floats())
            PlaceFloat(**object, Y_);
    PlacedFloats_ = std::max(PlacedFloats_, end);
}

void TLineBreaker::MeasureHeight(LineRec& line) const {
    const QStringView text = QStringView(Text_.Text_).mid(line.Start, line.Count);
    const bool hasText =
        (line.Count == 1 && text[0] == BreakMark) ||
        std::any_of(text.begin(), text.end(), [](QChar c) { return !IsMark(c) && c != BreakMark; });
    for (size_t i = size_t(Text_.RunIndexAt(line.Start)); hasText && i < Text_.Fonts_.size(); ++i) {
        const TFontObj& run = *Text_.Fonts_[i];
        if (run.StartPos >= line.Start + line.Count)
            break;
        line.TextHeight = std::max(line.TextHeight, run.LineHeight());
        line.Descent = std::max(line.Descent, run.Descent());
    }
    if (Text_.LineHeight_ >= 0) {
        const int leading = Text_.LineHeight_ - line.TextHeight;
        line.SpaceAbove = leading / 2;
        line.SpaceBelow = leading - leading / 2;
    }
}

void TLineBreaker::MakeRoomForObjects(LineRec& line) const {
    const auto makeRoom = [&](int height, TAlignCode align, bool atBaseline) {
        const int missing = height - line.TextHeight;
        if (align == acTop) {
            line.SpaceBelow = std::max(line.SpaceBelow, missing);
        } else if (align == acMiddle) {
            line.SpaceBelow = std::max(line.SpaceBelow, missing / 2);
            line.SpaceAbove = std::max(line.SpaceAbove, missing - missing / 2);
        } else {
            line.SpaceAbove = std::max(line.SpaceAbove, missing + (atBaseline ? line.Descent : 0));
        }
    };
    for (int i = line.Start; i < line.Start + line.Count; ++i) {
        const QChar c = CharAt(i);
        if (c == ObjectMark) {
            const TFloatingObj* object = Text_.ObjectAt(i);
            if (object->Floats())
                continue;
            if (object->ObjAlign == acMiddle && line.TextHeight == 0)
                line.TextHeight = Text_.RunAt(i).TextHeight();
            makeRoom(object->FullHeight(), object->ObjAlign, true);
        } else if (c == ControlMark) {
            const TFormControlObj* control = Text_.ControlAt(i);
            makeRoom(control->Height(), control->VAlign, control->VAlign == acBaseline);
        }
    }
}

void TLineBreaker::Align(LineRec& line, int left, int right) const {
    line.AvailWidth = right - left;
    line.X = left + Space_.Shift;
    if (Text_.Justify_ == acLeft || Text_.IsPreformatted())
        return;
    const int rest = line.AvailWidth - Text_.TextWidthTrimmed(line.Start, line.Count);
    if (rest <= 0)
        return;
    if (Text_.Justify_ == acMiddle) {
        line.X += rest / 2;
    } else if (Text_.Justify_ == acRight) {
        line.X += rest;
    } else if (line.Start + line.Count < Length()) {
        line.BlankCount = Text_.BlanksBefore(line, line.Count - 1);
        line.ExtraWidth = line.BlankCount > 0 ? rest : 0;
    }
}

void TLineBreaker::PlaceObjects(const LineRec& line) {
    for (int i = line.Start; i < line.Start + line.Count; ++i) {
        if (CharAt(i) == ControlMark) {
            TFormControlObj& control = *Text_.ControlAt(i);
            control.DocPos = Text_.FirstPos + i;
            control.DocY = line.Top;
        } else if (CharAt(i) == ObjectMark) {
            TFloatingObj& object = *Text_.ObjectAt(i);
            if (object.Floats())
                continue;
            object.DrawnX = Text_.CharX(line, i) + object.HSpaceLeft;
            if (object.ObjAlign == acTop) {
                object.DrawnY = line.TextTop() + object.VSpaceTop;
            } else if (object.ObjAlign == acMiddle) {
                const TFontObj& run = Text_.RunAt(i);
                object.DrawnY = line.Baseline() + run.Descent() - run.TextHeight() / 2 -
                                (object.ObjHeight + object.VSpaceBottom - object.VSpaceTop) / 2;
            } else {
                object.DrawnY = line.Baseline() - object.ObjHeight - object.VSpaceBottom;
            }
        }
    }
}

TExtent TSection::Layout(const TLayoutSpace& space, int& charPos) {
    OuterTop = HitTop = space.Y;
    Left_ = space.X + space.Shift;
    FirstPos = charPos;
    charPos += CharCount;
    Lines_.clear();

    const int top = space.Indents.ClearedY(space.Y, Clear_);
    ContentTop = top;
    const int lineWidth =
        std::min(space.Indents.RightEdgeAt(top) - space.Indents.LeftEdgeAt(top), space.Width);
    for (const auto& object : Objects_)
        object->SizeObject(RunAt(object->Pos), lineWidth,
                           space.Height > 0 ? space.Height : space.BlockHeight);
    for (TFormControlObj* control : Controls_)
        if (control->WidthIsPercent) {
            const int room = lineWidth - control->HSpaceLeft - control->HSpaceRight;
            control->SetWidth(std::max(10, std::min(lineWidth * control->SpecWidth / 100, room)));
        }
    Measure();

    const int indent = TextIndent_;
    if (IndentIsPercent_)
        TextIndent_ = space.Width * indent / 100;
    TLineBreaker breaker(*this, space, top);
    breaker.BreakAll();
    TextIndent_ = indent;

    int bottom = breaker.Bottom();
    if (IsPreformatted() && CharCount == 0)
        bottom += Fonts_.front()->LineHeight();
    Height = bottom - space.Y;
    OuterBottom = bottom;
    HitBottom = std::max(bottom, breaker.FloatBottom());
    if (Document.Pass.FirstBaseline && *Document.Pass.FirstBaseline == 0 && !Lines_.empty())
        *Document.Pass.FirstBaseline = Lines_.front().Baseline();
    Document.TextLaidOut(Number_);

    int widest = CharCount > 0 ? std::max(lineWidth, breaker.Widest()) : 0;
    for (const auto& object : Objects_)
        widest = std::max(widest, object->ObjWidth);
    for (const TFormControlObj* control : Controls_)
        widest = std::max(widest, control->Width());
    return {Height, widest};
}

TWidthRange TSection::WidthRange() {
    if (RangeKnown_ && Objects_.empty())
        return Range_;
    Range_ = {};
    if (CharCount == 0)
        return Range_;

    int floatWidth = 0;
    for (const auto& object : Objects_) {
        if (object->WidthIsPercent)
            continue;
        object->SizeObject(RunAt(object->Pos), 0, 0);
        if (object->Floats()) {
            floatWidth += object->FullWidth();
            MayBreak_[size_t(object->Pos)] = true;
        } else {
            Range_.Min = std::max(Range_.Min, object->ObjWidth);
        }
    }
    for (const TFormControlObj* control : Controls_)
        if (!control->WidthIsPercent)
            Range_.Min = std::max(Range_.Min, control->Width() + control->HSpaceLeft + control->HSpaceRight);
    Measure();

    // With the indent of the first line
    const auto widthOf = [&](int start, int end) {
        const int width = TextWidthTrimmed(start, end - start);
        if (start > 0)
            return width;
        return IndentIsPercent_ ? width * 100 / (100 - TextIndent_) : width + TextIndent_;
    };
    for (int start = 0; start < Length();) {
        const qsizetype breakAt = Text_.indexOf(BreakMark, start);
        const int end = breakAt < 0 ? Length() : int(breakAt);
        Range_.Max = std::max(Range_.Max, widthOf(start, end));
        start = end + 1;
    }
    Range_.Max += floatWidth;

    if (IsPreformatted()) {
        Range_.Min = std::min(2000, Range_.Max);
    } else {
        for (int start = 0; start < Length();) {
            int end = start;
            while (end < Length() && !EndsWordAt(end))
                ++end;
            end = std::min(end + 1, Length());
            if (!IsMark(Text_[start]))
                Range_.Min = std::max(Range_.Min, widthOf(start, end));
            start = end;
        }
        Range_.Min = std::max(Range_.Min, floatWidth);
    }
    RangeKnown_ = true;
    return Range_;
}

bool TSection::EndsWordAt(int index) const {
    const QChar c = Text_[index];
    const bool beforeWide = index + 1 < Length() && IsWide(Text_[index + 1]);
    const bool beforeMark = index + 1 < Length() && IsMark(Text_[index + 1]);
    return MayBreak_[size_t(index)] && (IsSpace(c) || IsMark(c) || c == BreakMark || EndsWord(c) ||
                                        IsWide(c) || beforeWide || beforeMark);
}

void TSection::Measure() {
    if (!Advance_.empty() && Objects_.empty() && Controls_.empty())
        return;
    Advance_.assign(1, 0);
    Advance_.reserve(size_t(Length()) + 1);
    for (size_t i = 0; i < Fonts_.size(); ++i) {
        const int end = i + 1 < Fonts_.size() ? Fonts_[i + 1]->StartPos : Length();
        const TFontFace& face = Fonts_[i]->RunFont().Face();
        const int spacing = Fonts_[i]->RunFont().LetterSpacing;
        for (int at = Fonts_[i]->StartPos; at < end; ++at)
            Advance_.push_back(Advance_.back() +
                               WidthOfMark(at).value_or(face.CharWidth(Text_[at]) + spacing));
    }
}

std::optional<int> TSection::WidthOfMark(int index) const {
    const QChar c = Text_[index];
    if (c == BreakMark)
        return 0;
    if (c == ObjectMark)
        return FloatsAt(index) ? 0 : ObjectAt(index)->FullWidth();
    if (c != ControlMark)
        return std::nullopt;
    const TFormControlObj* control = ControlAt(index);
    return control->Width() + control->HSpaceLeft + control->HSpaceRight;
}

int TSection::TextWidth(int start, int count) const {
    int width = Advance_[size_t(start + count)] - Advance_[size_t(start)];
    for (size_t i = size_t(RunIndexAt(start)); i < Fonts_.size() && Fonts_[i]->StartPos < start + count; ++i)
        width += Fonts_[i]->Overhang();
    return width;
}

int TSection::TrimmedEnd(int start, int end) const {
    while (end > start && (Text_[end - 1] == ' ' || Text_[end - 1] == BreakMark))
        --end;
    return end;
}

int TSection::TextWidthTrimmed(int start, int count) const {
    const int end = TrimmedEnd(start, start + count);
    return end > start ? TextWidth(start, end - start) : 0;
}

int TSection::RunIndexAt(int index) const {
    const auto next =
        std::upper_bound(Fonts_.begin(), Fonts_.end(), index,
                         [](int position, const auto& run) { return position < run->StartPos; });
    return std::max(0, int(next - Fonts_.begin()) - 1);
}

TFloatingObj* TSection::ObjectAt(int index) const {
    const auto found =
        std::lower_bound(Objects_.begin(), Objects_.end(), index,
                         [](const auto& object, int position) { return object->Pos < position; });
    return found != Objects_.end() && (*found)->Pos == index ? found->get() : nullptr;
}

TFormControlObj* TSection::ControlAt(int index) const {
    const auto found = std::lower_bound(
        Controls_.begin(), Controls_.end(), index,
        [](const TFormControlObj* control, int position) { return control->Pos < position; });
    return found != Controls_.end() && (*found)->Pos == index ? *found : nullptr;
}

bool TSection::FloatsAt(int index) const {
    const TFloatingObj* object = Text_[index] == ObjectMark ? ObjectAt(index) : nullptr;
    return object && object->Floats();
}
