#include "EditText.h"

#include "TextDifference.h"
#include "WholeCharacters.h"

// Whole characters

TEditText::TRange TEditText::LineOf(int index) const {
    const int before = index > 0 ? int(Text_.lastIndexOf('\n', index - 1)) : -1;
    const int end = int(Text_.indexOf('\n', index));
    return {before + 1, end < 0 ? Length() : end + 1};
}

int TEditText::StartAt(int index) const {
    index = std::clamp(index, 0, Length());
    const TRange line = LineOf(index);
    return line.Start + TWholeCharacters(PartOf(line)).StartAt(index - line.Start);
}

int TEditText::EndAt(int index) const {
    index = std::clamp(index, 0, Length());
    const TRange line = LineOf(index);
    return line.Start + TWholeCharacters(PartOf(line)).EndAt(index - line.Start);
}

void TEditText::Select(int anchor, int caret) {
    Anchor_ = StartAt(anchor);
    Caret_ = StartAt(caret);
}

// Words

namespace {

bool IsPunctuation(QChar character) {
    return character.isPunct() || character.isSymbol();
}

bool IsBlank(QChar character) {
    return character.isSpace() && character != '\r' && character != '\n';
}

// Where the pieces of a line meet.
class TPieces {
public:
    TPieces(QStringView line, bool hasParts)
        : Line_(line), Finder_(QTextBoundaryFinder::Word, line), HasParts_(hasParts) {}

    int Before(int index) {
        do
            --index;
        while (!Meet(index));
        return std::max(index, 0);
    }
    int Behind(int index) {
        do
            ++index;
        while (!Meet(index));
        return std::min(index, int(Line_.size()));
    }
    bool Meet(int index) {
        if (index <= 0 || index >= Line_.size())
            return true;
        const QChar before = Line_[index - 1], behind = Line_[index];
        const bool isPartsEnd = HasParts_ && ((before.isDigit() && IsPunctuation(behind)) ||
                                              (IsPunctuation(before) && behind.isDigit()));
        Finder_.setPosition(index);
        return isPartsEnd || (Finder_.isAtBoundary() && !(IsPunctuation(before) && IsPunctuation(behind)));
    }

private:
    QStringView Line_;
    QTextBoundaryFinder Finder_;
    bool HasParts_;
};

} // namespace

TEditText::TRange TEditText::WordAt(int index) const {
    if (IsOneWord)
        return {0, Length()};
    const TRange line = LineOf(index);
    QStringView text = PartOf(line);
    while (text.endsWith('\n') || text.endsWith('\r'))
        text.chop(1);
    const auto rank = [text](int at) {
        return at < 0 || at >= text.size() ? 0 : text[at].isSpace() ? 1 : IsPunctuation(text[at]) ? 2 : 3;
    };
    TPieces pieces(text, HasParts);
    int start = std::min(index - line.Start, int(text.size()));
    if (!pieces.Meet(start) || rank(start - 1) > rank(start))
        start = pieces.Before(start);
    return {line.Start + start, line.Start + pieces.Behind(start)};
}

int TEditText::NextWord(int index) const {
    if (IsOneWord)
        return Length();
    const TRange line = LineOf(index);
    int next = line.Start + TPieces(PartOf(line), HasParts).Behind(index - line.Start);
    while (next < line.End && IsBlank(Text_[next]))
        ++next;
    return next;
}

int TEditText::PreviousWord(int index) const {
    if (IsOneWord || index <= 0)
        return 0;
    const TRange line = LineOf(index - 1);
    int end = index;
    while (end > line.Start && IsBlank(Text_[end - 1]))
        --end;
    return line.Start + TPieces(PartOf(line), HasParts).Before(end - line.Start);
}

// Changes

void TEditText::SetText(const QString& text) {
    Text_ = text;
    Anchor_ = Caret_ = Length();
    LastChange_ = {};
}

void TEditText::Replace(const QString& text, TUndo undo) {
    Replace(SelStart(), SelEnd(), text, undo);
}

void TEditText::Replace(int start, int end, const QString& text, TUndo undo) {
    if (undo == TUndo::Keep)
        Remember(start, end, int(text.size()));
    else
        ForgetUndo();
    Text_.replace(start, end - start, text);
    Anchor_ = Caret_ = EndAt(start + int(text.size()));
}

void TEditText::EraseBack() {
    const TRange line = LineOf(std::max(Caret_ - 1, 0));
    const int start = line.Start + TWholeCharacters(PartOf(line)).PreviousTyped(Caret_ - line.Start);
    Replace(start, Caret_, {}, TUndo::Keep);
}

// What was selected is replaced as a whole, so that undoing selects it again.
void TEditText::TypeDifference(const QString& text) {
    const TTextDifference difference(Text_, text);
    const bool inSelection = SelStart() <= difference.Start && difference.OldEnd <= SelEnd();
    const int start = inSelection ? SelStart() : difference.Start;
    const int end = inSelection ? SelEnd() : difference.OldEnd;
    const int added = int(text.size()) - Length();
    const TChange last = LastChange_;
    const int lastEnd = last.Start + last.Inserted;
    const int first = std::min(start, last.Start), behind = std::max(end, lastEnd);
    const QString removed =
        Text_.mid(first, last.Start - first) + last.Removed + Text_.mid(lastEnd, behind - lastEnd);
    Replace(start, end, text.mid(start, end + added - start), TUndo::Keep);
    if (last.Open) // goes on in a mask, perhaps behind a separator
        LastChange_ = {first, behind + added - first, removed, true};
}

void TEditText::Remember(int start, int end, int inserted) {
    if (start == end && inserted == 0)
        return;
    TChange& last = LastChange_;
    const int lastEnd = last.Start + last.Inserted;
    if (last.Open && start == end && start == lastEnd) { // goes on typing
        last.Inserted += inserted;
    } else if (last.Open && inserted == 0 && end == lastEnd &&
               start >= last.Start) { // takes back what it typed
        last.Inserted -= end - start;
    } else if (last.Open && inserted == 0 && last.Inserted == 0 &&
               end == last.Start) { // goes on with Backspace
        last.Removed.prepend(Text_.mid(start, end - start));
        last.Start = start;
    } else if (last.Open && inserted == 0 && last.Inserted == 0 && start == last.Start) { // and with Delete
        last.Removed += Text_.mid(start, end - start);
    } else {
        last = {start, inserted, Text_.mid(start, end - start), true};
    }
}

void TEditText::Undo() {
    if (!CanUndo())
        return;
    const TChange change = LastChange_;
    const QString inserted = Text_.mid(change.Start, change.Inserted);
    Text_.replace(change.Start, change.Inserted, change.Removed);
    Select(change.Start, change.Start + int(change.Removed.size()));
    LastChange_ = {change.Start, int(change.Removed.size()), inserted, false};
}
