#include "cxMaskEditModes.h"

// A separator at the end of what is selected stays before the next part.
static QString TextBehind(const TcxShownText& shown) {
    int end = shown.SelEnd();
    while (end > shown.SelStart() + 1 && SeparatesParts(shown.Text[end - 1]))
        --end;
    return shown.Text.mid(end);
}

// Without the rest of the part where the user types. What is selected beyond it leaves the rest of another.
static QString PartsBehind(const TcxShownText& shown) {
    const auto separator =
        std::find_if(shown.Text.begin() + shown.SelStart(), shown.Text.end(), SeparatesParts);
    const auto next = int(separator - shown.Text.begin());
    return next < shown.SelEnd() ? TextBehind(shown) : shown.Text.mid(next);
}

// With one separator between them.
static QString Joined(const QString& text, const QString& rest) {
    const bool isDouble = SeparatesParts(text.back()) && rest.startsWith(text.back());
    return text + rest.mid(isDouble);
}

bool TcxMaskEditPartsMode::HandleBackspace(TcxShownText& shown) {
    RefreshCaret(shown);
    if (shown.SelEnd() == shown.Text.size())
        return TcxMaskEditRegExprExMode::HandleBackspace(shown);
    if (shown.SelLength() == 0) {
        const int end = shown.Caret;
        HandleLeft(shown);
        shown.Anchor = end;
    }
    return shown.SelLength() == 0 || HandleDelete(shown);
}

bool TcxMaskEditPartsMode::HandleDelete(TcxShownText& shown) {
    if (shown.SelEnd() == shown.Text.size())
        return TcxMaskEditRegExprExMode::HandleDelete(shown);
    if (shown.SelLength() == 0)
        ++shown.Caret;
    const int start = shown.SelStart();
    shown.Text = shown.Text.left(start) + TextBehind(shown);
    shown.MoveTo(start);
    return true;
}

// It is added to its part, or else replaces what follows there.
bool TcxMaskEditPartsMode::HandleChar(TcxShownText& shown, QChar character) {
    RefreshCaret(shown);
    const int start = shown.SelStart();
    TcxShownText typed{shown.Text.left(start), start, start};
    if (!TcxMaskEditRegExprExMode::HandleChar(typed, character))
        return false;
    const QString behind = TextBehind(shown), parts = PartsBehind(shown);
    for (const QString& rest : {behind, parts})
        if (const QString text = Joined(typed.Text, rest); Holds(text)) {
            shown = {text, typed.Caret, typed.Caret};
            return true;
        }
    while (SeparatesParts(typed.Text.back()) && !SeparatesParts(character)) // the user types on to this part
        typed.Text.chop(1);
    shown.Text = Joined(typed.Text, shown.SelLength() > 0 ? behind : parts);
    shown.MoveTo(int(typed.Text.size()));
    return true;
}
