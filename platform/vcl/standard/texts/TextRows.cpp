#include "TextRows.h"

#include <algorithm>

namespace {

constexpr int TabStops = 8; // average characters

const QLatin1String LineBreak("\r\n");

bool IsBlank(QChar character) {
    return character == ' ' || character == '\t';
}

} // namespace

int TTextRows::Advance(int place, QChar character) const {
    if (character != '\t')
        return place + Format_.Face->CharWidth(character);
    const int tab = std::max(TabStops * Format_.Face->Metrics().AverageCharWidth, 1);
    return (place / tab + 1) * tab;
}

void TTextRows::Lay(const QString& text, const TRowFormat& format) {
    const QString old = std::exchange(Text_, text);
    if (std::exchange(Format_, format) != format || !format.Lines)
        Rows_.clear();
    if (!format.Lines) {
        AddLine(0, int(text.size()));
        return;
    }
    int start = int(old.size());
    if (!text.startsWith(old)) // mostly it has just grown
        start = int(std::mismatch(old.begin(), old.end(), text.begin(), text.end()).first - old.begin());
    while (start > 0 && text[start - 1] != '\n')
        --start;
    while (!Rows_.empty() && Rows_.back().Start >= start)
        Rows_.pop_back();
    if (Rows_.empty())
        start = 0;
    while (true) {
        const int end = int(text.indexOf(LineBreak, start));
        AddLine(start, end < 0 ? int(text.size()) : end);
        if (end < 0)
            return;
        start = end + int(LineBreak.size());
    }
}

// Rows end behind blanks. These may reach out of the width; a longer word is broken.
void TTextRows::AddLine(int start, int end) {
    TTextRow row{start, start, 0};
    int word = start; // where the last one begins, and its place
    int wordPlace = 0;
    while (row.End < end) {
        const QChar character = Text_[row.End];
        const int width = Advance(row.Width, character);
        const bool blank = IsBlank(character);
        if (Format_.WrapWidth <= 0 || blank || width <= Format_.WrapWidth || row.End == row.Start) {
            row.Width = width;
            ++row.End;
            if (blank) {
                word = row.End;
                wordPlace = row.Width;
            }
            continue;
        }
        if (word > row.Start)
            row = {row.Start, word, wordPlace};
        Rows_.push_back(row);
        row = {row.End, row.End, 0};
        word = row.Start;
        wordPlace = 0;
    }
    Rows_.push_back(row);
}

int TTextRows::Width() const {
    int width = 0;
    for (const TTextRow& row : Rows_)
        width = std::max(width, row.Width);
    return width;
}

int TTextRows::RowOf(int index) const {
    const auto next = std::upper_bound(Rows_.begin(), Rows_.end(), index,
                                       [](int i, const TTextRow& row) { return i < row.Start; });
    return std::max(int(next - Rows_.begin()) - 1, 0);
}

int TTextRows::PlaceOf(int index) const {
    const TTextRow& row = Rows_[RowOf(index)];
    int place = 0;
    for (int i = row.Start; i < std::min(index, row.End); ++i)
        place = Advance(place, Text_[i]);
    return place;
}

int TTextRows::IndexAt(int row, int place) const {
    int left = 0;
    for (int i = Rows_[row].Start; i < LastIndex(row); ++i) {
        const int right = Advance(left, Text_[i]);
        if (place < (left + right + 1) / 2)
            return i;
        left = right;
    }
    return LastIndex(row);
}

int TTextRows::LastIndex(int row) const {
    return GoesOn(row) ? Rows_[row].End - 1 : Rows_[row].End;
}
