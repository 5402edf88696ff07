#include "CardTable.h"

namespace {

constexpr int SeatDistance = 150;
constexpr int FirstSeatX = 20;
constexpr int LineHeight = 18;       // of a name or an amount
constexpr TSize WholeSize{760, 402}; // of the table panel; all numbers here are made for it

// The outer seats of a row are nearer to the middle, as the table is round.
bool IsOuterSeat(int seat) {
    return seat == 1 || seat == 5 || seat == 6 || seat == 10;
}

// Seats 1 to 5, from left to right: the name above, the cards below it, the action below them.
void PlaceTopSeat(TCardTable& table, int seat) {
    table.NameX[seat] = FirstSeatX + SeatDistance * (seat - 1);
    table.NameY[seat] = IsOuterSeat(seat) ? 34 : 4;
    table.ChipsY[seat] = table.NameY[seat] + LineHeight;
    table.Card1Y[seat] = table.ChipsY[seat] + LineHeight;
    table.ActionY[seat] = table.Card1Y[seat] + table.CardHeight + 4;
    table.MarkerX[seat] = table.NameX[seat] + 100;
}

// Seats 6 to 10, from right to left, are built upwards from the name.
void PlaceBottomSeat(TCardTable& table, int seat) {
    table.NameX[seat] = FirstSeatX + SeatDistance * (SeatCount - seat);
    table.NameY[seat] = IsOuterSeat(seat) ? 320 : 350;
    table.ChipsY[seat] = table.NameY[seat] - LineHeight;
    table.Card1Y[seat] = table.NameY[seat] - table.CardHeight - 16;
    table.ActionY[seat] = table.Card1Y[seat] - LineHeight;
    table.MarkerX[seat] = table.NameX[seat];
}

void PlaceSeat(TCardTable& table, int seat) {
    if (seat <= 5)
        PlaceTopSeat(table, seat);
    else
        PlaceBottomSeat(table, seat);

    const int left = table.NameX[seat];
    table.ChipsX[seat] = left;
    table.Card1X[seat] = left;
    table.Card2X[seat] = left + table.CardWidth + table.CardGap;
    table.Card2Y[seat] = table.Card1Y[seat];
    table.ActionX[seat] = left;
    table.RemarkX[seat] = left;
    table.RemarkY[seat] = table.Card1Y[seat] + table.CardHeight / 2;
    table.MarkerY[seat] = table.NameY[seat];
}

// The main pot lies to the left of the board, the side pots below it.
void PlaceBoardAndPots(TCardTable& table) {
    for (int card = 1; card <= 5; ++card) {
        table.BoardX[card] = 180 + card * (table.CardWidth + table.CardGap);
        table.BoardY[card] = 150;
        table.PotX[card + 1] = table.BoardX[card];
        table.PotY[card + 1] = table.BoardY[card] + table.CardHeight + 4;
    }
    table.PotX[1] = table.BoardX[1] - table.CardWidth;
    table.PotY[1] = table.BoardY[1] + table.CardHeight / 2;
    for (int pot = 7; pot <= PotCount; ++pot) {
        table.PotX[pot] = table.PotX[pot - 5];
        table.PotY[pot] = table.PotY[pot - 5] + 20;
    }
}

} // namespace

void InitCardTable(TCardTable& table) {
    for (int seat = 1; seat <= SeatCount; ++seat) {
        table.SeatColor[seat] = clWhite;
        PlaceSeat(table, seat);
    }
    PlaceBoardAndPots(table);
}

void InitCardTable(TCardTable& table, TSize room) {
    table = {};
    InitCardTable(table);
    const double scale = std::clamp(
        std::min(double(room.Width) / WholeSize.Width, double(room.Height) / WholeSize.Height), 0.1, 4.0);
    if (scale == 1)
        return;
    const auto resize = [scale](int& size) { size = std::max(int(size * scale), 1); };
    for (int* size : {&table.LabelFontSize, &table.ActionFontSize, &table.SmallFontSize,
                      &table.MarkerFontSize, &table.RankFontSize, &table.SuitFontSize, &table.CardHeight,
                      &table.CardWidth, &table.CardGap, &table.NameWidth, &table.SidePotsWidth})
        resize(*size);
    for (int* size :
         {&table.LabelFontSize, &table.ActionFontSize, &table.SmallFontSize, &table.MarkerFontSize})
        *size = std::max(*size, 5); // smaller texts can't be read

    const int width = int(WholeSize.Width * scale), height = int(WholeSize.Height * scale);
    const int left = (room.Width - width) / 2, top = 0; // the far side of the table lies above the picture

    // The panel's frame stays in sight.
    table.Felt = TRect::Bounds(left, top, width, height).Inflated(-1, -1);
    const auto place = [scale](int corner, auto&... places) {
        (std::ranges::for_each(places, [&](int& place) { place = corner + int(place * scale); }), ...);
    };
    place(left, table.NameX, table.ChipsX, table.Card1X, table.Card2X, table.ActionX, table.RemarkX,
          table.MarkerX, table.BoardX, table.PotX);
    place(top, table.NameY, table.ChipsY, table.Card1Y, table.Card2Y, table.ActionY, table.RemarkY,
          table.MarkerY, table.BoardY, table.PotY);
}
