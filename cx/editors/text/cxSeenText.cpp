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

TcxSeenText::TcxSeenText(const TCustomEdit& edit) : Text_(edit.Text()), Alignment_(edit.Alignment()) {
    for (int i = 0; i <= Text_.size(); ++i)
        Places_.push_back(edit.PosFromChar(i).X);
}

bool TcxSeenText::IsSeenIn(const TCustomEdit& edit) const {
    return edit.Text() == Text_ && edit.Alignment() == Alignment_;
}

int TcxSeenText::PlaceAt(int x, const QString& now) const {
    const auto isNearer = [x](int one, int other) { return std::abs(one - x) < std::abs(other - x); };
    const auto nearest = std::ranges::min_element(Places_, isNearer);
    return SamePlaces(Text_, now)[size_t(nearest - Places_.begin())];
}

int TcxSeenText::CharacterAt(int x, const QString& now) const {
    const std::vector<int> same = SamePlaces(Text_, now);
    const auto behind = size_t(std::ranges::upper_bound(Places_, x) - Places_.begin());
    return behind == 0             ? 0
           : behind == same.size() ? same.back()
                                   : std::max(same[behind] - 1, same[behind - 1]);
}

bool TcxSeenText::IsThereAt(int x, const QString& now) const {
    const auto behind = std::ranges::upper_bound(Places_, x);
    if (behind == Places_.begin() || behind == Places_.end())
        return true; // beside the text, which means the nearest end
    const std::vector<int> same = SamePlaces(Text_, now);
    const auto place = size_t(behind - Places_.begin());
    return same[place] > same[place - 1];
}
