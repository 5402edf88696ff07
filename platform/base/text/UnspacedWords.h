#pragma once

#include "WholeCharacters.h"

// Where a row may end though there is no blank: between the words of Thai and its neighbours, and between the
// characters of Chinese, Japanese and Korean, or emoji.
class TUnspacedWords {
public:
    explicit TUnspacedWords(QStringView text) : Text_(text), Characters_(text) {}

    bool IsBetween(qsizetype index);

private:
    QStringView Text_;
    TWholeCharacters Characters_;
    std::optional<QTextBoundaryFinder> Finder_; // of the part between two blanks that was asked for last
    qsizetype Start_ = 0;
    qsizetype End_ = 0;
};
