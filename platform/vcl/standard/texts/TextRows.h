#pragma once

#include "Fonts.h"
#include "PlacedLine.h"
#include "TextDifference.h"

#include <optional>
#include <vector>

// How an edit breaks its text into rows.
struct TRowFormat {
    const TFontFace* Face = nullptr;
    bool Lines = false;     // rows end at line breaks (CR LF); else all the text is in one
    int WrapWidth = 0;      // longer rows go on in the next one; 0: never
    bool FromRight = false; // each line as a whole is read from right to left

    bool operator==(const TRowFormat&) const = default;
};

struct TTextRow {
    int Start = 0;
    int End = 0; // without the line break
    int Width = 0;
};

// Where the characters of a text are, in rows and pixels from the start of the row.
class TTextRows {
public:
    static constexpr QLatin1String LineBreak{"\r\n"};

    // Only lines that differ from those of the last text are measured.
    void Lay(const QString& text, const TRowFormat& format);

    const QString& Text() const { return Text_; }
    const TRowFormat& Format() const { return Format_; }
    int RowHeight() const { return Format_.Face->Metrics().Height; }
    int Count() const { return int(Rows_.size()); } // at least one
    const TTextRow& operator[](int row) const { return Rows_[row]; }
    bool GoesOn(int row) const { return row + 1 < Count() && Rows_[row + 1].Start == Rows_[row].End; }
    int Width() const; // of the widest

    const TPlacedLine& Line(int row) const;
    bool GoesFromRight() const; // as a whole: where all words are read one way, that way
    int RowOf(int index) const;
    int PlaceOf(int index, bool isBeforeNext) const; // of a caret in its row
    int IndexAt(int row, int place) const;           // of the gap between two characters that is nearest
    int LastIndex(int row) const;                    // where a caret still shows in this row

private:
    TCharWidths WidthsOf(QStringView text) const;
    void AddLine(int start, int end);
    void AddLines(int start, int end);
    void ReplaceLines(const TTextDifference& difference);
    QStringView TextOf(int start, int end) const { return QStringView(Text_).mid(start, end - start); }

    QString Text_;
    TRowFormat Format_;
    std::vector<TTextRow> Rows_;
    struct TPlacedRow {
        int Row;
        TPlacedLine Line;
    };
    mutable std::optional<TPlacedRow> Placed_; // the last one: a key asks for it many times
};
