#pragma once

#include "Colors.h"
#include "u_cards.h"

#include <QString>

// Where everything on the table lies, in pixels of the table panel, and what it looks like.
struct TCardTable {
    QString LabelFontName = "Tahoma";
    int LabelFontSize = 11;
    QString RankFontName = "Arial";
    int RankFontSize = 14;
    QString SuitFontName = "Symbol";
    int SuitFontSize = 18;

    TColor SpadeColor = clBlack;
    TColor ClubColor = clBlack;
    TColor HeartColor = clRed;
    TColor DiamondColor = clRed;
    int SpadeChar = 170; // codes of the suit font
    int ClubChar = 167;
    int HeartChar = 169;
    int DiamondChar = 168;

    int CardHeight = 64;
    int CardWidth = 52;

    TSeatArray<TColor> SeatColor;
    TSeatArray<int> NameX, NameY;
    TSeatArray<int> ChipsX, ChipsY;
    TSeatArray<int> Card1X, Card1Y;
    TSeatArray<int> Card2X, Card2Y;
    TSeatArray<int> ActionX, ActionY;
    TSeatArray<int> RemarkX, RemarkY;
    TSeatArray<int> MarkerX, MarkerY;
    TRangeArray<int, 1, 5> BoardX, BoardY;
    TPotArray<int> PotX, PotY;

    int SeatWidth() const { return 2 * CardWidth + CardGap; }

    static constexpr int CardGap = 6;
};

void InitCardTable(TCardTable& table);
