#include "EditText.h"

int TEditText::OutOfBreak(int index) const {
    const bool within = index > 0 && index < Length() && Text_[index] == '\n' && Text_[index - 1] == '\r';
    return within ? index - 1 : index;
}

void TEditText::Select(int anchor, int caret) {
    Anchor_ = OutOfBreak(std::clamp(anchor, 0, Length()));
    Caret_ = OutOfBreak(std::clamp(caret, 0, Length()));
}

int TEditText::Next(int index) const {
    if (index >= Length())
        return Length();
    return OutOfBreak(index + 1) > index ? index + 1 : index + 2;
}

int TEditText::Previous(int index) const {
    return index <= 0 ? 0 : OutOfBreak(index - 1);
}

TEditText::TRange TEditText::WordAt(int index) const {
    int start = index;
    while (start > 0 && !Text_[start - 1].isSpace())
        --start;
    int end = index;
    while (end < Length() && !Text_[end].isSpace())
        ++end;
    return {start, end};
}

int TEditText::NextWord(int index) const {
    index = WordAt(index).End;
    while (index < Length() && Text_[index].isSpace())
        ++index;
    return index;
}

int TEditText::PreviousWord(int index) const {
    while (index > 0 && Text_[index - 1].isSpace())
        --index;
    return WordAt(index).Start;
}

void TEditText::SetText(const QString& text) {
    Text_ = text;
    Anchor_ = Caret_ = Length();
    LastChange_ = {};
}

void TEditText::Replace(const QString& text, TUndo undo) {
    const int start = SelStart();
    const int length = SelLength();
    if (undo == TUndo::Keep)
        Remember(start, start + length, int(text.size()));
    else
        LastChange_ = {};
    Text_.replace(start, length, text);
    Anchor_ = Caret_ = start + int(text.size());
}

void TEditText::Remember(int start, int end, int inserted) {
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
    Anchor_ = change.Start;
    Caret_ = change.Start + int(change.Removed.size());
    LastChange_ = {change.Start, int(change.Removed.size()), inserted, false};
}
