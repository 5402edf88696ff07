#include "WholeCharacters.h"
#include "cxMaskEditModes.h"

// Backspace skips the separators before the caret. Behind a gap, and at the end of the text, it deletes them
// like any other character.
void TcxMaskEditPartsMode::GrowGap(TcxShownText& gap, bool isBack) {
    const int start = gap.SelStart(), end = gap.SelEnd(), size = int(gap.Text.size());
    if (!isBack) {
        gap = {gap.Text, start, std::min(end + 1, size)};
        return;
    }
    int behind = start;
    while (behind > 0 && start == end && end < size && SeparatesParts(gap.Text[behind - 1]))
        --behind;
    gap = {gap.Text, int(WithoutLastTyped(gap.Text.left(behind)).size()), start == end ? behind : end};
}

// A separator at the end of what is selected stays before the next part.
void TcxMaskEditPartsMode::HandleDelete(TcxShownText& shown) {
    const int start = shown.SelStart();
    int end = shown.SelEnd();
    while (end > start + 1 && SeparatesParts(shown.Text[end - 1]))
        --end;
    shown.Text.remove(start, end - start);
    shown.MoveTo(start);
}
