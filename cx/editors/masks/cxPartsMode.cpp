#include "cxMaskEditModes.h"

// A separator at the end of what is selected stays before the next part.
static QString TextBehind(const TcxShownText& shown) {
    int end = shown.SelEnd();
    while (end > shown.SelStart() + 1 && SeparatesParts(shown.Text[end - 1]))
        --end;
    return shown.Text.mid(end);
}

bool TcxMaskEditPartsMode::HandleBackspace(TcxShownText& shown) {
    RefreshCaret(shown);
    if (shown.SelEnd() == shown.Text.size())
        return TcxMaskEditRegExprExMode::HandleBackspace(shown);
    if (shown.SelLength() == 0) {
        const int end = shown.Caret;
        MoveCaret(shown, TcxCaretMove::Left);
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
