#pragma once

#include <QStringView>

#include <vector>

class TFontFace;

bool IsReadFromRight(QChar c); // as the letters of Arabic and Hebrew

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
    TCharWidths(const TFontFace& face, QStringView text, int extra = 0)
        : Face_(face), Text_(text), Extra_(extra) {}

    int operator[](qsizetype index);
    int Sum();

private:
    const TFontFace& Face_;
    QStringView Text_;
    int Extra_;
    TJoinedPart Part_;
    const TJoinedText* Joined_ = nullptr; // of the part
};
