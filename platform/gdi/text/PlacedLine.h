#pragma once

#include <QString>

#include <optional>
#include <vector>

bool IsReadFromRight(char32_t c); // as the letters of Arabic and Hebrew

// A line of text, and where each of its characters stands. Those of Hebrew and Arabic words run from right to
// left, whatever else the line holds.
class TPlacedLine {
public:
    struct TSpan {
        int Left = 0;
        int Right = 0;
        bool operator==(const TSpan&) const = default;
    };
    struct TRange { // of characters
        int Start = 0;
        int End = 0;

        TRange Within(TRange other) const { return {std::max(Start, other.Start), std::min(End, other.End)}; }
    };

    // `begins` tells where each character would begin if all were read from left to right, and where the last
    // one would end. Characters of zero width stand on the one before. A row of a longer text is read as part
    // of what stands before and behind it. With `readsFromRight` the line as a whole runs from right to left,
    // as those of Hebrew and Arabic texts do.
    TPlacedLine(const QString& text, std::vector<int> begins, QStringView before = {},
                QStringView behind = {}, bool readsFromRight = false);

    // Whether some of it is read from right to left, or may be behind what stands before it.
    static bool HasTurns(QStringView text, QStringView before = {});

    const QString& Text() const { return Text_; } // as drawn: with brackets mirrored in words from the right
    int Size() const { return int(Begins_.size()) - 1; }
    TRange All() const { return {0, Size()}; }
    int Left() const { return Begins_.front(); }
    int Right() const { return Begins_.back(); }

    int LeftOf(int index) const { return (Lefts_.empty() ? Begins_ : Lefts_)[size_t(index)]; }
    int RightOf(int index) const { return LeftOf(index) + WidthOf(index); }
    bool IsFromRight(int index) const { return !FromRight_.empty() && FromRight_[size_t(index)]; }
    std::vector<TSpan> Spans(TRange part) const; // what it covers, from left to right

    // Behind the character before `index`, or before the next one: two places where the text turns.
    int Caret(int index, bool isBeforeNext = false) const;
    int CharacterAt(int x) const; // the nearest one
    std::optional<int> CharacterBeside(int x, bool toRight) const;
    int IndexAt(int x) const; // of the nearest gap between two characters; of an end for what is beside

    TRange Between(int left, int right) const; // all characters that are seen there, and maybe some others
    int HiddenAtLeft(int room) const;          // of a line that may be wider, so that its beginning is seen

    int Hotkey = -1; // a character that is underlined when the line is drawn

private:
    int BeginOf(int index) const { return IsFromRight(index) ? RightOf(index) : LeftOf(index); }
    int EndOf(int index) const { return IsFromRight(index) ? LeftOf(index) : RightOf(index); }
    int FirstBehind(int x) const; // the number from the left of the first character that ends behind x
    int WidthOf(int index) const { return Begins_[size_t(index) + 1] - Begins_[size_t(index)]; }
    int NthFromLeft(int n) const { return Order_.empty() ? n : Order_[size_t(n)]; }

    QString Text_;
    std::vector<int> Begins_;
    bool ReadsFromRight_;

    // Of each character; empty when all are read from left to right
    std::vector<int> Lefts_;
    std::vector<bool> FromRight_;
    std::vector<int> Order_; // the characters from left to right
};
