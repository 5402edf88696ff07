#include "EditText.h"

#include "WholeCharacters.h"

// Whole characters

TEditText::TRange TEditText::LineOf(int index) const {
    const int before = index > 0 ? int(Text().lastIndexOf('\n', index - 1)) : -1;
    const int end = int(Text().indexOf('\n', index));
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
    Shown_.Anchor = StartAt(anchor);
    Shown_.Caret = StartAt(caret);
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
        const bool isSign = (before == '-' || before == '+') && behind.isDigit() &&
                            (index == 1 || Line_[index - 2].isSpace());
        Finder_.setPosition(index);
        return isPartsEnd ||
               (Finder_.isAtBoundary() && !isSign && !(IsPunctuation(before) && IsPunctuation(behind)));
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
    while (next < line.End && IsBlank(Text()[next]))
        ++next;
    return next;
}

int TEditText::PreviousWord(int index) const {
    if (IsOneWord || index <= 0)
        return 0;
    const TRange line = LineOf(index - 1);
    int end = index;
    while (end > line.Start && IsBlank(Text()[end - 1]))
        --end;
    return line.Start + TPieces(PartOf(line), HasParts).Before(end - line.Start);
}

// Changes

void TEditText::SetText(const QString& text) {
    Shown_ = {text, int(text.size()), int(text.size())};
    ForgetUndo();
}

void TEditText::GoOnWithStep() {
    if (!StepStart_) {
        Before_ = Shown_;
        ++Step_;
    }
    StepStart_ = std::min(StepStart_.value_or(Length()), Shown_.SelStart());
}

void TEditText::Type(const TShownText& typed) {
    if (typed == Shown_)
        return;
    GoOnWithStep();
    Shown_.Text = typed.Text;
    Select(typed.Anchor, typed.Caret);
}

void TEditText::Put(int start, int end, const QString& text) {
    GoOnWithStep();
    Shown_.Text.replace(start, end - start, text);
    Shown_.MoveTo(EndAt(start + int(text.size())));
}

void TEditText::Replace(int start, int end, const QString& text) {
    if (start == end && text.isEmpty())
        return;
    if (Shown_.SelLength() > 0 || (text.isEmpty() && HasTyped()))
        BeginStep();
    Put(start, end, text);
}

void TEditText::EraseBack() {
    const TRange line = LineOf(std::max(Caret() - 1, 0));
    const int start = line.Start + TWholeCharacters(PartOf(line)).PreviousTyped(Caret() - line.Start);
    if (start < Caret())
        Put(start, Caret(), {});
}

void TEditText::Undo() {
    if (!Before_)
        return;
    std::swap(*Before_, Shown_);
    BeginStep();
}

void TEditText::ForgetUndo() {
    Before_.reset();
    BeginStep();
}
