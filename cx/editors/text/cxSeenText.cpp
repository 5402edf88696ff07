#include "cxSeenText.h"

// For each place in `old` the same one in `text`, which is another form of it. Found by the longest common
// subsequence.
static std::vector<int> SamePlaces(const QString& old, const QString& text) {
    const int rows = int(old.size()), columns = int(text.size());
    // Length of the subsequence that begins at two places.
    std::vector<int> common(size_t((rows + 1) * (columns + 1)));
    const auto at = [&](int row, int column) -> int& { return common[size_t(row * (columns + 1) + column)]; };
    for (int row = rows - 1; row >= 0; --row)
        for (int column = columns - 1; column >= 0; --column)
            at(row, column) = old[row] == text[column] ? at(row + 1, column + 1) + 1
                                                       : std::max(at(row + 1, column), at(row, column + 1));
    std::vector<int> places{0};
    for (int row = 0, column = 0; row < rows;)
        if (column < columns && old[row] == text[column]) {
            ++row;
            places.push_back(++column);
        } else if (column == columns || at(row + 1, column) > at(row, column + 1)) {
            ++row;
            places.push_back(places.back());
        } else {
            ++column;
        }
    return places;
}

TcxSeenText::TcxSeenText(const TCustomEdit& edit)
    : Text_(edit.Text()), Alignment_(edit.Alignment()), Left_(edit.RowLeft(0)), Rows_(edit.OwnRows()) {}

bool TcxSeenText::IsSeenIn(const TCustomEdit& edit) const {
    return edit.Text() == Text_ && edit.Alignment() == Alignment_;
}

int TcxSeenText::PlaceAt(int x, const QString& now) const {
    return SamePlaces(Text_, now)[size_t(Rows_.IndexAt(0, x - Left_))];
}

std::optional<int> TcxSeenText::SeenAt(int x) const {
    const bool isBeside = x < Left_ || x >= Left_ + Rows_[0].Width;
    return isBeside ? std::nullopt : std::optional(Rows_.Line(0).CharacterAt(x - Left_));
}

int TcxSeenText::CharacterAt(int x, const QString& now) const {
    const std::optional<int> character = SeenAt(x);
    if (!character)
        return PlaceAt(x, now);
    const std::vector<int> same = SamePlaces(Text_, now);
    return std::max(same[size_t(*character) + 1] - 1, same[size_t(*character)]);
}

bool TcxSeenText::IsThereAt(int x, const QString& now) const {
    const std::optional<int> character = SeenAt(x);
    if (!character)
        return true; // the nearest end is meant
    const std::vector<int> same = SamePlaces(Text_, now);
    return same[size_t(*character) + 1] > same[size_t(*character)];
}
