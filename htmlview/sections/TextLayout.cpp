#include "DocumentRoot.h"
#include "FormControls.h"
#include "TextSection.h"

namespace {

constexpr int LeastControlWidth = 10;

// Whether it gets wider in a justified line.
bool IsSpread(QChar c) {
    return c == ' ' || c == QChar::Nbsp;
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
    int LeftEdge() const { return Indents_.LeftEdgeAt(Y_, Height_) + (Start_ == 0 ? Text_.TextIndent_ : 0); }
    int RightEdge() const { return Indents_.RightEdgeAt(Y_, Height_); }
    int Room() const { return RightEdge() - LeftEdge(); }

    void PlaceLeadingFloats();
    int LastFittingEnd() const;
    int FirstEnd() const;
    bool EndsAt(int end) const { return end == Length() || Text_.MayBreak_[size_t(end) - 1]; }
    bool MoveBelowFloat();

    void PlaceFloat(TFloatingObj& object, int y);
    void AddLine(int end);
    void MeasureHeight(LineRec& line) const;
    void MakeRoomForObjects(LineRec& line) const;
    void Align(LineRec& line, int left, int right) const;

    TSection& Text_;
    const TLayoutSpace& Space_;
    IndentManager& Indents_;
    int Y_;
    int Height_ = 1; // of the line, as far as it is known
    int Start_ = 0;
    int From_ = 0; // behind the floats at the line's beginning, which have been placed
    int FloatBottom_ = 0;
    int Widest_ = 0;
};

void TLineBreaker::BreakAll() {
    while (Start_ < Length()) {
        if (Text_.IsPreformatted()) {
            if (Text_.Advance_.back() <= Room() || !MoveBelowFloat())
                AddLine(Length());
            continue;
        }
        PlaceLeadingFloats();
        if (const int end = LastFittingEnd(); end > From_ || end == Length())
            AddLine(end);
        else if (!MoveBelowFloat())
            AddLine(FirstEnd());
    }
}

void TLineBreaker::PlaceLeadingFloats() {
    while (From_ < Length() && Text_.FloatsAt(From_)) {
        TFloatingObj& object = *Text_.ObjectAt(From_);
        if (object.FullWidth() > Room() && MoveBelowFloat())
            continue;
        PlaceFloat(object, Y_);
        ++From_;
    }
}

// The end of the longest line that has room, not counting blanks at its end; From_ when nothing fits.
int TLineBreaker::LastFittingEnd() const {
    const std::vector<int>& advance = Text_.Advance_;
    const int reach = advance[size_t(From_)] + Room();
    int end = int(std::upper_bound(advance.begin() + From_ + 1, advance.end(), reach) - advance.begin()) - 1;
    while (CharAt(end) == ' ')
        ++end;
    while (end > From_ && !EndsAt(end))
        --end;
    return end;
}

int TLineBreaker::FirstEnd() const {
    int end = From_ + 1;
    while (!EndsAt(end))
        ++end;
    return end;
}

bool TLineBreaker::MoveBelowFloat() {
    const int next = Indents_.NextWiderAt(Y_, Height_);
    if (next == Y_)
        return false;
    Y_ = next;
    Height_ = 1;
    return true;
}

// Puts a float at the first place from y on that has room for it.
void TLineBreaker::PlaceFloat(TFloatingObj& object, int y) {
    y = Indents_.NextWithRoom(Indents_.FloatTopFrom(y), Space_.X, Space_.X + Space_.Width,
                              object.FullWidth());
    if (object.ObjAlign == acLeft) {
        const int left = Indents_.LeftEdgeAt(y);
        object.DrawnX = left + object.HSpaceLeft + Space_.Shift;
        Indents_.AddFloat(TMargin::Left, left + object.FullWidth(), y, object.FullHeight());
    } else {
        const int left = std::max(Indents_.LeftEdgeAt(y), Indents_.RightEdgeAt(y) - object.FullWidth());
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

    if (Indents_.FloatBottom() > Y_ && line.Advance() > Height_) {
        const int room = Room();
        Height_ = line.Advance();
        if (Room() < room)
            return; // floats leave less room beside the lower part of the line: break it again
    }
    Align(line, LeftEdge(), RightEdge());
    Text_.PlaceObjects(line);

    Widest_ = std::max(Widest_, line.X - Text_.Left_ + Text_.TextWidthTrimmed(line.Start, line.Count));
    Text_.Lines_.push_back(line);
    Y_ += line.Advance();
    Height_ = 1;
    for (auto object = Text_.ObjectFrom(From_); object != Text_.Objects_.end() && (*object)->Pos < end;
         ++object)
        if ((*object)->Floats())
            PlaceFloat(**object, Y_);
    Start_ = From_ = end;
}

void TLineBreaker::MeasureHeight(LineRec& line) const {
    const QStringView text = QStringView(Text_.Text_).mid(line.Start, line.Count);
    const bool hasText = !std::all_of(text.begin(), text.end(), IsMark);
    for (size_t i = size_t(Text_.RunIndexAt(line.Start)); hasText && i < Text_.Fonts_.size(); ++i) {
        const TFontObj& run = *Text_.Fonts_[i];
        if (run.StartPos >= line.Start + line.Count)
            break;
        line.TextHeight = std::max(line.TextHeight, run.LineHeight());
        line.Descent = std::max(line.Descent, run.Descent());
    }
    if (Text_.LineHeight_ >= 0 && From_ < line.Start + line.Count) {
        const int leading = Text_.LineHeight_ - line.TextHeight;
        line.SpaceAbove = leading / 2;
        line.SpaceBelow = leading - leading / 2;
    }
}

void TLineBreaker::MakeRoomForObjects(LineRec& line) const {
    const auto makeRoom = [&](int height, TAlignCode align, bool atBaseline, int lower = 0) {
        const int missing = height - line.TextHeight;
        if (align == acTop) {
            line.SpaceBelow = std::max(line.SpaceBelow, missing);
        } else if (align == acMiddle) {
            line.SpaceBelow = std::max(line.SpaceBelow, missing / 2 + lower);
            line.SpaceAbove = std::max(line.SpaceAbove, missing - missing / 2 - lower);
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
            const TFontObj& run = Text_.RunAt(i);
            if (object->ObjAlign == acMiddle && line.TextHeight == 0) {
                line.TextHeight = run.TextHeight();
                line.Descent = run.Descent();
            }
            // The middle of the object is that of the text around it, which may be smaller than other text of
            // the line.
            const int lower = run.Descent() - run.TextHeight() / 2 - (line.Descent - line.TextHeight / 2);
            makeRoom(object->FullHeight(), object->ObjAlign, true, lower);
        } else if (c == ControlMark) {
            const TFormControlObj* control = Text_.ControlAt(i);
            makeRoom(control->Height(), control->VAlign, control->VAlign == acBaseline);
        }
    }
}

void TLineBreaker::Align(LineRec& line, int left, int right) const {
    line.AvailWidth = right - left;
    line.X = left + Space_.Shift;
    if (Text_.Justify_ == acLeft)
        return;
    const int rest = line.AvailWidth - Text_.TextWidthTrimmed(line.Start, line.Count);
    if (rest <= 0)
        return;
    if (Text_.Justify_ == acMiddle) {
        line.X += rest / 2;
    } else if (Text_.Justify_ == acRight) {
        line.X += rest;
    } else if (line.Start + line.Count < Length()) {
        const QStringView text = QStringView(Text_.Text_).mid(line.Start, line.Count - 1);
        line.BlankCount = int(std::ranges::count_if(text, IsSpread));
        line.ExtraWidth = line.BlankCount > 0 ? rest : 0;
    }
}

void TSection::PlaceObjects(const LineRec& line) {
    if (Objects_.empty() && Controls_.empty())
        return;
    const TPlacedLine places = PlacesOf(line);
    for (int i = line.Start; i < line.Start + line.Count; ++i) {
        if (Text_[i] == ControlMark) {
            ControlAt(i)->NotePlace(FirstPos + i, line.Top);
        } else if (Text_[i] == ObjectMark) {
            TFloatingObj& object = *ObjectAt(i);
            if (object.Floats())
                continue;
            object.DrawnX = places.LeftOf(i - line.Start) + object.HSpaceLeft;
            if (object.ObjAlign == acTop) {
                object.DrawnY = line.TextTop() + object.VSpaceTop;
            } else if (object.ObjAlign == acMiddle) {
                const TFontObj& run = RunAt(i);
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
            control->SetWidth(
                std::max(LeastControlWidth, std::min(lineWidth * control->SpecWidth / 100, room)));
        }
    Measure(TPercents::AsLaidOut);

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
    NoteOverreach();

    for (const auto& object : Objects_)
        object->NotePlace(FirstPos + object->Pos);
    int widest = CharCount > 0 ? std::max(lineWidth, breaker.Widest()) : 0;
    for (const auto& object : Objects_)
        widest = std::max(widest, object->DrawnX + object->ObjWidth - Left_);
    for (const TFormControlObj* control : Controls_)
        widest = std::max(widest, control->Width());
    return {Height, widest};
}

// The minimum is the width of the widest word, the maximum that of all in one line. Both count the
// indent of the first line.
TWidthRange TSection::WidthRange() {
    if (RangeKnown_ && Objects_.empty())
        return Range_;
    RangeKnown_ = true;
    Range_ = {};
    TWidthRange floats;
    for (const auto& object : Objects_) {
        object->SizeObject(RunAt(object->Pos), 0, 0);
        if (!object->Floats())
            continue;
        floats.Min += object->WidthIsPercent ? 0 : object->FullWidth();
        floats.Max += object->FullWidth();
    }
    Measure(TPercents::Open);

    const auto widthOf = [&](int start, int end) {
        const int width = TextWidthTrimmed(start, end - start);
        if (start > 0)
            return width;
        return IndentIsPercent_ ? WholeWidth(width, TextIndent_ * 10) : width + TextIndent_;
    };
    int word = 0;
    for (int end = 1; end <= Length(); ++end) {
        if (end < Length() && !MayBreak_[size_t(end) - 1])
            continue;
        Range_.Min = std::max(Range_.Min, widthOf(word, end) - PercentWidth(word, end));
        word = end;
    }
    const int all = floats.Max + (Length() > 0 ? widthOf(0, Length()) : 0);
    Range_.Min = IsPreformatted() ? all : std::max(Range_.Min, floats.Min);
    Range_.Max = std::max(Range_.Min, all); // the first line may begin left of the others
    return Range_;
}

bool TSection::HasPercentHeight() const {
    return std::ranges::any_of(Objects_, &TFloatingObj::HeightIsPercent);
}

int TSection::PercentWidth(int start, int end) const {
    int width = 0;
    for (auto object = ObjectFrom(start); object != Objects_.end() && (*object)->Pos < end; ++object)
        if ((*object)->WidthIsPercent && !(*object)->Floats())
            width += (*object)->FullWidth();
    return width;
}

void TSection::Measure(TPercents percents) {
    if (!Advance_.empty() && Objects_.empty() && Controls_.empty())
        return;
    Advance_.assign(1, 0);
    Advance_.reserve(size_t(Length()) + 1);
    for (size_t i = 0; i < Fonts_.size(); ++i) {
        const int end = i + 1 < Fonts_.size() ? Fonts_[i + 1]->StartPos : Length();
        // Letters join those of other fonts, too.
        TCharWidths widths(Fonts_[i]->RunFont().Face(), Text_, Fonts_[i]->RunFont().LetterSpacing);
        for (int at = Fonts_[i]->StartPos; at < end; ++at) {
            const std::optional<int> mark = WidthOfMark(at, percents);
            Advance_.push_back(Advance_.back() + (mark ? *mark : widths[at]));
        }
    }
}

TPlacedLine TSection::PlacesOf(const LineRec& line) const {
    const int end = line.Start + line.Count;
    std::vector<int> begins;
    begins.reserve(size_t(line.Count) + 1);
    int before = line.X - Advance_[size_t(line.Start)];
    int blanks = 0;
    for (int i = line.Start; i < end; ++i) {
        begins.push_back(before + Advance_[size_t(i)]);
        if (line.BlankCount > 0 && IsSpread(Text_[i])) // the first ones get the pixels that are left over
            before += line.ExtraWidth / line.BlankCount + (blanks++ < line.ExtraWidth % line.BlankCount);
    }
    begins.push_back(before + Advance_[size_t(end)]);

    QString text = Text_.mid(line.Start, line.Count);
    for (const QChar mark : {ControlMark, ObjectMark}) // they stand among words of any script
        text.replace(mark, QChar::ObjectReplacementCharacter);
    const QStringView all = Text_;
    return {text, std::move(begins), all.first(line.Start), all.sliced(end)};
}

std::optional<int> TSection::WidthOfMark(int index, TPercents percents) const {
    const QChar c = Text_[index];
    if (c == BreakMark)
        return 0;
    if (c == ObjectMark)
        return FloatsAt(index) ? 0 : ObjectAt(index)->FullWidth();
    if (c != ControlMark)
        return std::nullopt;
    const TFormControlObj* control = ControlAt(index);
    const int width =
        percents == TPercents::Open && control->WidthIsPercent ? LeastControlWidth : control->Width();
    return width + control->HSpaceLeft + control->HSpaceRight;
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

std::vector<std::unique_ptr<TFloatingObj>>::const_iterator TSection::ObjectFrom(int index) const {
    return std::lower_bound(Objects_.begin(), Objects_.end(), index,
                            [](const auto& object, int position) { return object->Pos < position; });
}

TFloatingObj* TSection::ObjectAt(int index) const {
    const auto found = ObjectFrom(index);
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
