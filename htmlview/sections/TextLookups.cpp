#include "DocumentRoot.h"
#include "FormControls.h"
#include "ImageMaps.h"
#include "ImageObjects.h"
#include "Text.h"
#include "TextSection.h"

const LineRec* TSection::LineOf(int index) const {
    const auto next = std::upper_bound(Lines_.begin(), Lines_.end(), index,
                                       [](int i, const LineRec& line) { return i < line.Start; });
    return next == Lines_.begin() ? nullptr : &*std::prev(next);
}

TObjectHit TSection::HitObject(TPoint point) const {
    for (const auto& object : Objects_) {
        const int border = object->BorderWidth();
        const TRect box = TRect::Bounds(object->DrawnX, object->DrawnY, object->ObjWidth, object->ObjHeight)
                              .Inflated(-border, -border);
        auto* image = dynamic_cast<TImageObj*>(object.get());
        if (image && box.Contains(point))
            return {image, point - box.TopLeft()};
    }
    return {};
}

TLinkHit TSection::HitLink(TPoint point) const {
    if (const TObjectHit hit = HitObject(point)) {
        TImageObj* image = hit.Object;
        TLinkHit result;
        result.Image = image;
        result.Place = hit.Place;
        result.Title = image->ObjTitle.isEmpty() ? image->AltText : image->ObjTitle;
        if (image->FormControl) {
            result.Control = image->FormControl;
        } else if (const TMapItem* map = image->Map()) {
            if (const TMapItem::TArea* area = map->LinkAt(hit.Place)) {
                result.Link = area->Link;
                result.Title = area->Title;
            }
        } else {
            result.Link = RunAt(image->Pos).Target();
            if (result.Link.IsLink() && image->IsMap())
                result.Link.Url += QStringLiteral("?%1,%2").arg(hit.Place.X).arg(hit.Place.Y);
        }
        return result;
    }

    for (const LineRec& line : Lines_) {
        if (point.Y < line.TextTop() || point.Y >= line.TextBottom())
            continue;
        const TPlacedLine places = PlacesOf(line);
        if (point.X < places.Left() || point.X >= places.Right())
            continue;
        const int index = line.Start + places.CharacterAt(point.X);
        if (Text_[index] != ObjectMark)
            return {.Link = RunAt(index).Target(), .Title = RunAt(index).Title};
    }
    return {};
}

TCaretHit TSection::CaretAt(TPoint point) const {
    const auto line = std::find_if(Lines_.begin(), Lines_.end(), [&](const LineRec& item) {
        return point.Y >= item.Top && point.Y < item.Top + item.Advance();
    });
    if (line == Lines_.end() || point.X < Left_)
        return {};
    LineRec seen = *line;
    // The blank at the end of a Hebrew line stands to the right of its beginning.
    if (TPlacedLine::HasTurns(QStringView(Text_).mid(line->Start, line->Count)))
        seen.Count = TrimmedEnd(line->Start, line->Start + line->Count) - line->Start;
    const TPlacedLine places = PlacesOf(seen);
    if (point.X > std::max(line->X + line->AvailWidth, places.Right()))
        return {};
    const int start = FirstPos + line->Start;
    TCaretHit hit{.Position = start + places.IndexAt(point.X)};
    if (point.X >= places.Left() && point.X < places.Right())
        hit.Character = start + places.CharacterAt(point.X);
    return hit;
}

TPoint TSection::CaretPoint(int position) const {
    const int index = std::clamp(position - FirstPos, 0, Length());
    const LineRec* line = LineOf(index);
    return line ? TPoint{PlacesOf(*line).Caret(index - line->Start), line->Top} : TPoint{0, ContentTop};
}

TReach TSection::ReachAt(int position) const {
    const LineRec* line = LineOf(position - FirstPos);
    return line ? ReachOf(*line, position - FirstPos) : TReach{ContentTop, ContentTop};
}

TReach TSection::ReachOf(const LineRec& line, int index) const {
    if (const TFormControlObj* control = ControlAt(index)) {
        const int height = control->Height();
        const int bottom = line.TextBottom();
        const int top = control->VAlign == acTop        ? line.TextTop()
                        : control->VAlign == acMiddle   ? bottom - (line.TextHeight + height) / 2
                        : control->VAlign == acBaseline ? line.Baseline() - height
                                                        : bottom - height;
        return {top, top + height};
    }
    if (const TFloatingObj* object = ObjectAt(index))
        return {object->DrawnY, object->DrawnY + object->ObjHeight};
    const TFontObj& run = RunAt(index);
    const int bottom = line.Baseline() + run.Descent();
    return {bottom - run.LineHeight() + 1, bottom};
}

int TSection::SearchForward(int from, const QString& text, bool matchCase) const {
    if (from >= FirstPos + CharCount)
        return -1;
    const QString here = matchCase ? Text_ : WithoutCase(Text_);
    const qsizetype index = here.indexOf(matchCase ? text : WithoutCase(text), std::max(0, from - FirstPos));
    return index < 0 ? -1 : FirstPos + int(index);
}

int TSection::SearchBackward(int from, const QString& text, bool matchCase) const {
    const int end = std::min(from - FirstPos, CharCount); // the text that is found ends before `from`
    if (text.isEmpty() || end < text.size())
        return -1;
    const QString here = matchCase ? Text_ : WithoutCase(Text_);
    const qsizetype index = here.lastIndexOf(matchCase ? text : WithoutCase(text), end - text.size());
    return index < 0 ? -1 : FirstPos + int(index);
}

int TSection::SourceIndexOf(int position) const {
    const int index = position - FirstPos;
    const auto next = std::upper_bound(SourceRuns_.begin(), SourceRuns_.end(), index,
                                       [](int i, const TSourceRun& run) { return i < run.Index; });
    const TSourceRun& run = *std::prev(next);
    return run.SourceIndex + index - run.Index;
}

int TSection::PositionOfSource(int sourceIndex) const {
    const auto next =
        std::lower_bound(SourceRuns_.begin(), SourceRuns_.end(), sourceIndex,
                         [](const TSourceRun& run, int source) { return run.SourceIndex < source; });
    const TSourceRun& run = *std::prev(next);
    const int index = run.Index + sourceIndex - run.SourceIndex;
    const int runEnd = next == SourceRuns_.end() ? CharCount : next->Index;
    if (index < runEnd)
        return FirstPos + index;
    return next == SourceRuns_.end() ? -1 : FirstPos + runEnd;
}

void TSection::CopySelection(QString& buffer) const {
    const int start = std::max(Document.SelStart - FirstPos, 0);
    const int end = Document.SelEnd - FirstPos;
    for (int i = start; i < std::min(end, CharCount); ++i)
        if (!IsMark(Text_[i]) && Text_[i] != BreakMark)
            buffer += Text_[i];
    if (end > CharCount)
        buffer += QLatin1String("\r\n");
}
