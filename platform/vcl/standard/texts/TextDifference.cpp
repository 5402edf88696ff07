#include "TextDifference.h"

#include <algorithm>

// Mostly nearly all is equal, and whole blocks are compared much faster than single characters.
static constexpr qsizetype Block = 512;

TTextDifference::TTextDifference(QStringView old, QStringView text) {
    const qsizetype shorter = std::min(old.size(), text.size());
    qsizetype start = 0;
    while (start + Block <= shorter && old.mid(start, Block) == text.mid(start, Block))
        start += Block;
    while (start < shorter && old[start] == text[start])
        ++start;

    const auto fromEnd = [](QStringView whole, qsizetype end) {
        return whole.mid(whole.size() - end, Block);
    };
    qsizetype equal = 0;
    while (equal + Block <= shorter - start && fromEnd(old, equal + Block) == fromEnd(text, equal + Block))
        equal += Block;
    while (equal < shorter - start && old[old.size() - equal - 1] == text[text.size() - equal - 1])
        ++equal;
    Start = int(start);
    OldEnd = int(old.size() - equal);
    End = int(text.size() - equal);
}
