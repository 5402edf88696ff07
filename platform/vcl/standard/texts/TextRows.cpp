#include "TextRows.h"

#include "UnspacedWords.h"
#include "WholeCharacters.h"

#include <algorithm>

namespace {

bool IsRowBreak(QChar character) {
    return character == ' ' || character == '\t';
}

} // namespace

TCharWidths TTextRows::WidthsOf(QStringView text) const {
    return {*Format_.Face, text, /*extra*/ 0, Format_.Face->Metrics().TabWidth()};
}

void TTextRows::Lay(const QString& text, const TRowFormat& format) {
    const QString old = std::exchange(Text_, text);
    Placed_.reset();
    if (std::exchange(Format_, format) != format || !format.Lines)
        Rows_.clear();
    if (!format.Lines)
        AddLine(0, int(text.size()));
    else if (Rows_.empty())
        AddLines(0, int(text.size()));
    else
        ReplaceLines(TTextDifference(old, text));
}

void TTextRows::ReplaceLines(const TTextDifference& difference) {
    int start = difference.Start;
    while (start > 0 && Text_[start - 1] != '\n')
        --start;
    const int end = int(Text_.indexOf(LineBreak, difference.End));
    const auto rowFrom = [this](int place) {
        return std::ranges::lower_bound(Rows_, place, {}, &TTextRow::Start);
    };

    std::vector<TTextRow> behind;
    if (end >= 0) {
        const int shift = difference.End - difference.OldEnd;
        behind.assign(rowFrom(end + int(LineBreak.size()) - shift), Rows_.end());
        for (TTextRow& row : behind)
            row.Start += shift, row.End += shift;
    }
    Rows_.erase(rowFrom(start), Rows_.end());
    AddLines(start, end < 0 ? int(Text_.size()) : end);
    Rows_.insert(Rows_.end(), behind.begin(), behind.end());
}

void TTextRows::AddLines(int start, int end) {
    while (true) {
        const int lineBreak = int(Text_.indexOf(LineBreak, start));
        if (lineBreak < 0 || lineBreak >= end)
            break;
        AddLine(start, lineBreak);
        start = lineBreak + int(LineBreak.size());
    }
    AddLine(start, end);
}

// Rows end between words, behind the blanks there, which may exceed the width. A word that is wider than a
// row is broken.
void TTextRows::AddLine(int start, int end) {
    const QStringView line = TextOf(start, end);
    TWholeCharacters characters(line);
    TUnspacedWords words(line);
    TCharWidths widths = WidthsOf(line);
    TTextRow row{start, start, 0};
    int word = start; // where the last word begins, and its place
    int wordPlace = 0;
    while (row.End < end) {
        const int index = row.End - start;
        const int width = widths.EndOf(index, row.Width);
        const bool blank =
            IsRowBreak(line[index]) && characters.Next(index) == index + 1; // without an accent
        const bool fits = Format_.WrapWidth <= 0 || blank || width <= Format_.WrapWidth;
        if (fits || row.End == row.Start || characters.StartAt(index) < index) {
            row.Width = width;
            ++row.End;
            if (blank || (Format_.WrapWidth > 0 && words.IsBetween(index + 1))) {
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

const TPlacedLine& TTextRows::Line(int row) const {
    if (!Placed_ || Placed_->Row != row) {
        const auto [start, end, width] = Rows_[row];
        const QStringView text = TextOf(start, end);
        Placed_ = {row,
                   {text.toString(), WidthsOf(text).Begins(), TextOf(0, start),
                    TextOf(end, int(Text_.size())), Format_.FromRight}};
    }
    return Placed_->Line;
}

bool TTextRows::GoesFromRight() const {
    const auto hasWords = [this](bool fromRight) {
        return std::ranges::any_of(Text_, [=](QChar c) {
            return fromRight ? IsReadFromRight(c.unicode()) : c.direction() == QChar::DirL;
        });
    };
    const bool isOtherWay = !hasWords(Format_.FromRight) && hasWords(!Format_.FromRight);
    return Format_.FromRight != isOtherWay;
}

int TTextRows::PlaceOf(int index, bool isBeforeNext) const {
    const int row = RowOf(index);
    return Line(row).Caret(std::min(index, Rows_[row].End) - Rows_[row].Start, isBeforeNext);
}

int TTextRows::IndexAt(int row, int place) const {
    const auto [start, end, width] = Rows_[row];
    const TPlacedLine& line = Line(row);
    const int last = LastIndex(row) - start;
    const auto distance = [&](int index) {
        return std::min(std::abs(line.Caret(index) - place), std::abs(line.Caret(index, true) - place));
    };
    const auto nearer = [&](int one, int other) { return distance(other) < distance(one) ? other : one; };
    const auto isOn = [&](int left, int right) { return place >= left && place <= right; };
    const bool endsInBlank = last < line.Size() && IsRowBreak(line.Text()[last]);
    if (!isOn(line.Left(), line.Right()) || (endsInBlank && isOn(line.LeftOf(last), line.RightOf(last))))
        return start + nearer(0, last); // an end of the words is meant

    TWholeCharacters characters(TextOf(start, end));
    const auto wholeAt = [&](int x) {
        const int index = line.IndexAt(x);
        return nearer(characters.StartAt(index), characters.EndAt(index));
    };
    int index = wholeAt(std::min(place, line.Right() - 1));
    if (index > last) // shown in the next row; but what stands on its other side here, may end there, too
        index = wholeAt(line.Caret(index) - (line.IsFromRight(index - 1) ? 1 : 0));
    return start + std::min(index, last);
}

int TTextRows::LastIndex(int row) const {
    const auto [start, end, width] = Rows_[row];
    return GoesOn(row) ? start + TWholeCharacters(TextOf(start, end)).Previous(end - start) : end;
}
