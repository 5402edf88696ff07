#pragma once

#include "Colors.h"
#include "Geometry.h"
#include "u_cards.h"

#include <QString>

// Where everything on the table lies, in pixels of the table panel, and what it looks like.
struct TCardTable {
    QString LabelFontName = "Tahoma";
    int LabelFontSize = 11;
    int ActionFontSize = 9;
    int SmallFontSize = 8; // of many side pots
    int MarkerFontSize = 7;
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

    TRect Felt; // empty: all of the panel
    int CardHeight = 64;
    int CardWidth = 52;
    int CardGap = 6;
    int NameWidth = 128;     // at most
    int SidePotsWidth = 350; // in one line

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
};

void InitCardTable(TCardTable& table);
void InitCardTable(TCardTable& table, TSize room); // scaled to the room
