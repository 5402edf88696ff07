#include "cxMaskEditModes.h"

QString TcxMaskEditStandardMode::ValueText(const QString& maskedText) {
    return Mask_.ValueText(Mask_.SpreadText(maskedText, /*useConverted*/ false));
}

bool TcxMaskEditStandardMode::AcceptsText(const QString& text, bool ignoreBlank) {
    QString masked = MaskedText(text);
    return (ignoreBlank && masked == Mask_.EmptyMaskText()) || Mask_.IsComplete(masked);
}

// Positions

int TcxMaskEditStandardMode::PlaceFrom(int position) const {
    while (position < Mask_.Count() && !Mask_[position].IsPlace())
        ++position;
    return position;
}

int TcxMaskEditStandardMode::PlaceBefore(int position) const {
    while (--position >= 0 && !Mask_[position].IsPlace()) {
    }
    return position;
}

// An edit without the focus may show less than the mask.
void TcxMaskEditStandardMode::FillMask(TcxShownText& shown) const {
    if (shown.Text.size() != Mask_.Count())
        shown.Text = Mask_.SpreadText(shown.Text, /*useConverted*/ true);
    shown.Anchor = std::min(shown.Anchor, Mask_.Count());
    shown.Caret = std::min(shown.Caret, Mask_.Count());
}

void TcxMaskEditStandardMode::MoveTo(TcxShownText& shown, int position) {
    shown.MoveTo(position);
    if (position < shown.Text.size())
        ++shown.Caret;
}

void TcxMaskEditStandardMode::RefreshCaret(TcxShownText& shown) {
    if (shown.SelLength() == 0)
        MoveTo(shown, shown.Caret);
}

// A click behind the typed text puts the caret to the end of it, or to the clicked part if all places before
// that may stay blank. Where the blank is a digit, as in the time "00:00", the caret goes where the user
// clicks.
void TcxMaskEditStandardMode::HandleClick(TcxShownText& shown) {
    if (Mask_.Blank().isLetterOrNumber() || shown.Text.size() != Mask_.Count())
        return RefreshCaret(shown);
    const int clicked = shown.Caret;
    int end = Mask_.Count(); // of what was typed
    while (end > 0 && !(Mask_[end - 1].IsPlace() && shown.Text[end - 1] != Mask_.Blank()))
        --end;
    int part = clicked;
    while (part > 0 && Mask_[part - 1].IsPlace())
        --part;
    const int next = std::min(PlaceFrom(end), clicked);
    int needed = next; // the first place that may not stay blank
    while (needed < part && !(Mask_[needed].IsPlace() && !Mask_[needed].IsOptional()))
        ++needed;
    MoveTo(shown, end > 0 && needed >= part ? std::max(next, part) : next);
}

// Keys

void TcxMaskEditStandardMode::MoveCaret(TcxShownText& shown, TcxCaretMove move) {
    FillMask(shown);
    const int start = shown.SelStart();
    const bool isRange = shown.SelLength() > 1;
    switch (move) {
    case TcxCaretMove::Left:
        if (isRange)
            MoveTo(shown, PlaceFrom(start));
        else if (PlaceBefore(start) >= 0)
            MoveTo(shown, PlaceBefore(start));
        return;
    case TcxCaretMove::Right:
        if (isRange)
            MoveTo(shown, PlaceBefore(shown.SelEnd()) + 1);
        else if (start < Mask_.Count())
            MoveTo(shown, PlaceFrom(start + 1));
        return;
    case TcxCaretMove::Home:
        return MoveTo(shown, PlaceFrom(0));
    case TcxCaretMove::End:
        return MoveTo(shown, Mask_.Count());
    }
}

// The text behind the gap doesn't move up, so Delete stops at the end of the part.
void TcxMaskEditStandardMode::GrowGap(TcxShownText& gap, bool isBack) {
    FillMask(gap);
    const int start = gap.SelStart(), end = gap.SelEnd();
    const int place = isBack ? PlaceBefore(start) : start == end ? PlaceFrom(end) : end;
    if (place < 0 || place == Mask_.Count() || !Mask_[place].IsPlace())
        return;
    const bool isFirst = start == end;
    gap = {gap.Text, isBack || isFirst ? place : start, isBack && !isFirst ? end : place + 1};
}

// Of a time only digits are deleted, so AM and PM stay.
void TcxMaskEditStandardMode::HandleDelete(TcxShownText& shown) {
    FillMask(shown);
    for (int i = shown.SelStart(); i < shown.SelEnd(); ++i)
        if (Mask_[i].IsPlace() && (!IsMoment_ || shown.Text[i].isDigit()))
            shown.Text[i] = Mask_.Blank();
    MoveTo(shown, shown.SelStart());
}

// Writing

// A text that was copied from such a mask has a character for each position, perhaps not for the literals
// that come first.
std::optional<TcxShownText> TcxMaskEditStandardMode::PlaceByPlace(const TcxShownText& found,
                                                                  const QString& text) {
    const int caret = found.SelStart(), first = PlaceFrom(0);
    for (const int start : {caret == first ? 0 : caret, caret}) {
        TcxShownText pasted{QString(found.Text).replace(start, text.size(), text)};
        if (!Mask_.Holds(pasted.Text))
            continue;
        pasted.Text = Mask_.SpreadText(pasted.Text, /*useConverted*/ true);
        MoveTo(pasted, PlaceFrom(start + int(text.size())));
        return pasted;
    }
    return std::nullopt;
}

// A character that equals a literal before the next place stands for that literal.
std::optional<TcxShownText> TcxMaskEditStandardMode::WriteFrom(int position, const TcxShownText& found,
                                                               const QString& keys, bool leavesOut) {
    TcxShownText written = found;
    bool isTaken = !leavesOut;
    for (QChar character : keys) {
        const int place = PlaceFrom(position);
        int literal = position;
        while (literal < place && Mask_[literal].Literal != character)
            ++literal;
        if (literal < place) {
            position = literal + 1;
        } else if (place < Mask_.Count() && (Mask_[place].Accepts(character) ||
                                             Mask_[place].Accepts(character = PlainDigit(character)))) {
            written.Text[place] = character;
            position = place + 1;
            isTaken = true;
        } else if (character.isDigit() || !leavesOut) {
            return std::nullopt;
        }
    }
    MoveTo(written, PlaceFrom(position));
    return isTaken ? std::optional(written) : std::nullopt;
}

// The user may write all of "+1 (555) 123-4567", with the literals that stand there already. Digits alone
// always go into places, as a 1 may be the first of the number.
std::optional<TcxShownText> TcxMaskEditStandardMode::Write(const TcxWriting& writing) {
    TcxShownText before = writing.Found;
    FillMask(before);
    if (before.SelLength() > 1) // else the end of the old text would stand behind a shorter new one
        HandleDelete(before);
    if (const auto pasted = writing.IsPasted ? PlaceByPlace(before, writing.Keys) : std::nullopt)
        return pasted;
    const int caret = before.SelStart(), place = PlaceFrom(caret);
    const bool isNumber = std::ranges::all_of(writing.Keys, [](QChar key) { return key.isDigit(); });
    const int beforePlace = isNumber ? place : place == PlaceFrom(0) ? 0 : caret;
    for (const bool leavesOut : {false, writing.IsPasted})
        for (const int start : {place, beforePlace})
            if (const auto written = WriteFrom(start, before, writing.Keys, leavesOut))
                return written;
    return std::nullopt;
}
