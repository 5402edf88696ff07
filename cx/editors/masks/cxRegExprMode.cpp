#include "cxMaskEditModes.h"

#include <QStringList>

TcxMaskEditRegExprMode::TcxMaskEditRegExprMode(const QString& mask, bool caseInsensitive) {
    Expression_.CaseInsensitive = caseInsensitive;
    Expression_.Compile(mask);
}

// Following the expression. Each of these goes on where the last one ended.

QString TcxMaskEditRegExprMode::Begin(const QString& text) {
    Expression_.Restart();
    return Expression_.FilterText(text);
}

// The user may leave out what comes by itself.
bool TcxMaskEditRegExprMode::Take(QString& text, QChar character) {
    QString forced;
    if (!Expression_.StepForward(character)) {
        forced = StepOverForced();
        if (!Expression_.StepForward(character)) {
            for (qsizetype i = 0; i < forced.size(); ++i)
                Expression_.StepBack();
            return false;
        }
    }
    text += forced + character;
    return true;
}

bool TcxMaskEditRegExprMode::TakeAll(QString& text, const QString& more) {
    bool all = true;
    for (const QChar character : more)
        all &= Take(text, character);
    return all;
}

QString TcxMaskEditRegExprMode::StepOverForced() {
    return Expression_.FilterText(ForcedHere());
}

// Texts

QString TcxMaskEditRegExprMode::MaskedText(const QString& text) {
    QString masked = Begin({});
    TakeAll(masked, text);
    return masked + ForcedHere();
}

bool TcxMaskEditRegExprMode::AcceptsText(const QString& text, bool ignoreBlank) {
    return text.isEmpty() || text == EmptyValueText() ||
           (Begin(text).size() == text.size() && (ignoreBlank || Expression_.AtFinal()));
}

// The caret

class TcxMaskEditRegExprMode::TStops {
public:
    void Add(int position) { Positions_.push_back(position); }
    int Before(int position) const {
        const auto found = std::lower_bound(Positions_.begin(), Positions_.end(), position);
        return found == Positions_.begin() ? Positions_.front() : *std::prev(found);
    }
    int From(int position) const {
        const auto found = std::lower_bound(Positions_.begin(), Positions_.end(), position);
        return found == Positions_.end() ? Positions_.back() : *found;
    }
    int After(int position) const { return From(position + 1); }

private:
    std::vector<int> Positions_; // ascending, at least one
};

TcxMaskEditRegExprMode::TStops TcxMaskEditRegExprMode::StopsOf(const QString& text) {
    const int size = int(text.size());
    TStops stops;
    Begin({});
    for (int position = 0; position <= size; ++position) {
        position += int(StepOverForced().size());
        stops.Add(std::min(position, size));
        QChar character = position < size ? text[position] : QChar();
        if (!Expression_.StepForward(character)) // there is a gap
            while (position < size)
                stops.Add(++position);
    }
    return stops;
}

void TcxMaskEditRegExprMode::RefreshCaret(TcxShownText& shown) {
    if (shown.SelLength() == 0)
        shown.MoveTo(StopsOf(shown.Text).From(shown.Caret));
}

void TcxMaskEditRegExprMode::MoveCaret(TcxShownText& shown, TcxCaretMove move) {
    const TStops stops = StopsOf(shown.Text);
    const bool isRange = shown.SelLength() > 0;
    switch (move) {
    case TcxCaretMove::Left:
        return shown.MoveTo(isRange ? stops.From(shown.SelStart()) : stops.Before(shown.Caret));
    case TcxCaretMove::Right:
        return shown.MoveTo(isRange ? stops.From(shown.SelEnd()) : stops.After(shown.Caret));
    case TcxCaretMove::Home:
        return shown.MoveTo(stops.From(0));
    case TcxCaretMove::End:
        return shown.MoveTo(int(shown.Text.size()));
    }
}

// Changes. The text before the caret is followed first, then what the user does, then the rest.

// Puts the first of `rests` that fits behind `text`. If none does, the last one stays there until the gap
// before it is filled. The caret stands before it, behind text that comes by itself.
bool TcxMaskEditRegExprMode::Rejoin(TcxShownText& shown, const QString& text, const QStringList& rests) {
    const QString forced = ForcedHere(), &last = rests.back();
    QString whole;
    const auto fits = [&](const QString& rest) {
        whole = Begin(text);
        return TakeAll(whole, rest);
    };
    const bool hasRest = std::ranges::any_of(rests, fits);
    shown.Text = hasRest                   ? whole + ForcedHere()
                 : last.startsWith(forced) ? text + last
                                           : text + forced + last;
    shown.MoveTo(int(text.size() + forced.size()));
    return hasRest;
}

QString TcxMaskEditRegExprMode::Behind(const QString& text, int end) {
    return StopsOf(text).From(end) < text.size() ? text.mid(end) : QString();
}

// What comes by itself behind a character goes with it.
void TcxMaskEditRegExprMode::GrowGap(TcxShownText& gap, bool isBack) {
    RefreshCaret(gap);
    const int start = gap.SelStart(), end = gap.SelEnd(), size = int(gap.Text.size());
    const int before = StopsOf(gap.Text).Before(start);
    if (!isBack)
        gap = {gap.Text, start, std::min(end + 1, size)};
    else if (before < start)
        gap = {gap.Text, before, start == end ? before + 1 : end};
}

void TcxMaskEditRegExprMode::HandleDelete(TcxShownText& shown) {
    const QString rest = Behind(shown.Text, shown.SelEnd());
    const QString before = shown.Text.left(shown.SelStart()), text = Begin(before);
    if (text.size() < before.size()) // behind another gap
        shown.Insert({});
    else
        Rejoin(shown, text, {rest});
}

static int PartsBegunIn(const QString& text) {
    int count = 0;
    for (qsizetype i = 1; i < text.size(); ++i)
        count += SeparatesParts(text[i - 1]) && !SeparatesParts(text[i]);
    return count;
}

// The text without its next part, without the next two, and so on.
static QStringList WithoutParts(const QString& text, int count) {
    QStringList rests;
    for (auto end = std::ranges::find_if(text, SeparatesParts); count > 0; --count) {
        end = std::find_if(std::find_if_not(end, text.end(), SeparatesParts), text.end(), SeparatesParts);
        rests += text.mid(end - text.begin());
    }
    return rests;
}

// A separator takes the place of the same one behind it, and each new part that of the next one.
bool TcxMaskEditRegExprMode::Insert(TcxShownText& shown, const QString& added, TYielding yielding) {
    RefreshCaret(shown);
    const QString rest = Behind(shown.Text, shown.SelEnd());
    const QString before = Begin(shown.Text.left(shown.SelStart()));
    if (before.size() < shown.SelStart()) // behind a gap
        return false;
    QString text = before;
    for (const QChar character : added)
        if (!Take(text, character) && !Take(text, PlainDigit(character)) &&
            (yielding != TYielding::Added || character.isDigit()))
            return false; // without this digit it would be another number
    if (text == before)
        return false;
    qsizetype repeated = std::ranges::find_if_not(rest, SeparatesParts) - rest.begin();
    while (!text.endsWith(rest.first(repeated)))
        --repeated;
    QStringList rests{rest, rest.mid(repeated)};
    const QString old = shown.Text.mid(shown.SelStart(), shown.SelLength()) + rest.left(1);
    if (yielding == TYielding::Rest) {
        const auto endOfPart = std::ranges::find_if(rest, SeparatesParts);
        rests.insert(1, rest.mid(endOfPart - rest.begin())); // behind a number that is full now
        rests += WithoutParts(rest, PartsBegunIn(text.mid(before.size())) - PartsBegunIn(old));
    }
    return Rejoin(shown, text, rests) || yielding == TYielding::Rest;
}

// Replaces as many characters, if the old and the new ones have their separators at the same places.
bool TcxMaskEditRegExprMode::Overwrite(TcxShownText& shown, const QString& added) {
    RefreshCaret(shown);
    const int start = shown.SelStart();
    const QString old = shown.Text.mid(start, added.size());
    const bool isAlike = old.size() >= shown.SelLength() &&
                         std::ranges::equal(old, added.first(old.size()), {}, SeparatesParts, SeparatesParts);
    shown = {shown.Text, start, start + int(old.size())};
    return isAlike && Insert(shown, added, TYielding::None);
}

// The user may also write the text that always stands at the start. What follows is dropped only if it can't
// stay.
std::optional<TcxShownText> TcxMaskEditRegExprMode::Write(const TcxWriting& writing) {
    const TcxShownText& found = writing.Found;
    const bool isAtStart = found.SelStart() <= EmptyValueText().size();
    const TcxShownText whole{found.Text, isAtStart ? 0 : found.SelStart(), found.SelEnd()};
    for (const TYielding yielding : {TYielding::None, writing.IsPasted ? TYielding::Added : TYielding::Rest})
        for (const TcxShownText& before : {found, whole}) {
            TcxShownText inserted = before, overwritten = before;
            if (Insert(inserted, writing.Keys, yielding))
                return inserted;
            if (Overwrite(overwritten, writing.Keys))
                return overwritten;
        }
    return std::nullopt;
}
