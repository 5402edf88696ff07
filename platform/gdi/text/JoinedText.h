#pragma once

#include <QStringView>

#include <climits>
#include <memory>
#include <vector>

class TFontFace;

// Characters that are drawn as one: letters that join their neighbours, as those of Arabic and Hindi do, or a
// letter and its accents. All others are drawn alone.
struct TJoinedPart {
    qsizetype Start = 0;
    qsizetype End = 0; // Start when the character is drawn alone
};
TJoinedPart JoinedPartAt(QStringView text, qsizetype index);

// How a font draws them.
struct TJoinedText {
    struct TGlyph {
        quint32 Index;
        quint8 Font;
        qsizetype Character; // the first of those that it stands for
        float X;             // from the left of that character
        float Y;             // from the baseline
    };
    std::vector<int> Widths; // of each character; 0: it stands on the one before
    std::vector<TGlyph> Glyphs;
};

// The widths of a text's characters, with extra pixels after each that doesn't join its neighbours. They are
// found fastest from the first to the last.
class TCharWidths {
public:
    TCharWidths(const TFontFace& face, QStringView text, int extra = 0, int tabWidth = 0)
        : Face_(face), Text_(text), Extra_(extra), TabWidth_(tabWidth) {}

    int operator[](qsizetype index);
    int Sum();
    int CountWithin(int width); // how many characters end there or before

    // Where each character begins, and where the last one ends. What begins behind `end` is left out, but for
    // the rest of what is drawn as one.
    std::vector<int> Begins(int end = INT_MAX);

    // Where the character ends that begins at x. A tab reaches to the next stop.
    int EndOf(qsizetype index, int x) {
        return TabWidth_ > 0 && Text_[index] == '\t' ? (x / TabWidth_ + 1) * TabWidth_ : x + (*this)[index];
    }

private:
    int WidthInPart(qsizetype index);

    const TFontFace& Face_;
    QStringView Text_;
    int Extra_;
    int TabWidth_; // 0: a tab is a blank
    TJoinedPart Part_;
    std::shared_ptr<const TJoinedText> Joined_; // of the part
};
