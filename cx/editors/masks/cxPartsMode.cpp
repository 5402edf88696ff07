#include "WholeCharacters.h"
#include "cxMaskEditModes.h"

// A separator at the end of what is selected stays before the next part.
static QString TextBehind(const TcxShownText& shown) {
    int end = shown.SelEnd();
    while (end > shown.SelStart() + 1 && SeparatesParts(shown.Text[end - 1]))
        --end;
    return shown.Text.mid(end);
}

// The separators before the caret stay.
bool TcxMaskEditPartsMode::HandleBackspace(TcxShownText& shown) {
    if (shown.SelEnd() == shown.Text.size())
        return TcxMaskEditRegExprExMode::HandleBackspace(shown);
    if (shown.SelLength() > 0)
        return HandleDelete(shown);
    int end = shown.Caret;
    while (end > 0 && SeparatesParts(shown.Text[end - 1]))
        --end;
    const QString left = WithoutLastTyped(shown.Text.left(end));
    shown.Text = left + shown.Text.mid(end);
    shown.MoveTo(int(left.size()));
    return true;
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
