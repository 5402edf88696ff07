#include "UnspacedWords.h"

namespace {

bool IsUnspaced(QChar c) {
    constexpr char16_t firstCommon = 0x3000; // of the punctuation of Chinese and Japanese
    if (c.isSurrogate())                     // an emoji, or a rare Chinese character
        return true;
    switch (c.script()) {
    case QChar::Script_Thai:
    case QChar::Script_Lao:
    case QChar::Script_Khmer:
    case QChar::Script_Myanmar:
    case QChar::Script_Han:
    case QChar::Script_Hiragana:
    case QChar::Script_Katakana:
    case QChar::Script_Hangul:
        return true;
    case QChar::Script_Common:
        return c >= firstCommon;
    default:
        return false;
    }
}

} // namespace

bool TUnspacedWords::IsBetween(qsizetype index) {
    constexpr char16_t firstUnspaced = 0xE00;
    if (index <= 0 || index >= Text_.size())
        return false;
    const QChar before = Text_[index - 1], behind = Text_[index];
    if ((before < firstUnspaced && behind < firstUnspaced) || before.isSpace() || behind.isSpace() ||
        behind.isMark() || (!IsUnspaced(before) && !IsUnspaced(behind)))
        return false;
    if (index <= Start_ || index >= End_) {
        for (Start_ = index - 1; Start_ > 0 && !Text_[Start_ - 1].isSpace();)
            --Start_;
        for (End_ = index + 1; End_ < Text_.size() && !Text_[End_].isSpace();)
            ++End_;
        Finder_.emplace(QTextBoundaryFinder::Line, Text_.sliced(Start_, End_ - Start_));
    }
    Finder_->setPosition(index - Start_);
    return Finder_->isAtBoundary() && Characters_.StartAt(int(index)) == index;
}
