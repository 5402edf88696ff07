#include "CardFaces.h"

namespace {

struct TSuitLook {
    TColor Color;
    int Char;
};

TSuitLook LookOf(int suit, const TCardTable& table) {
    switch (suit) {
    case 1:
        return {table.ClubColor, table.ClubChar};
    case 2:
        return {table.DiamondColor, table.DiamondChar};
    case 3:
        return {table.HeartColor, table.HeartChar};
    default:
        return {table.SpadeColor, table.SpadeChar};
    }
}

// Converts a size on a card of the usual width to the table's cards. Rounded up, so that the outline doesn't
// become too thin to reach the card's edge.
int Scaled(int size, const TCardTable& table) {
    const int usualWidth = TCardTable().CardWidth;
    return (size * table.CardWidth + usualWidth - 1) / usualWidth;
}

void DrawOutline(TCanvas& canvas, const TCardTable& table) {
    canvas.Rectangle({1, 1, table.CardWidth, table.CardHeight});
}

void DrawFace(TCanvas& canvas, const TCard& card, const TCardTable& table) {
    const int left = Scaled(5, table);
    const int top = Scaled(3, table);
    const QString rank = QString::fromStdString(RankToText(card.Rank));
    const TSuitLook suit = LookOf(card.Suit, table);

    DrawOutline(canvas, table);
    canvas.Font().SetColor(suit.Color);
    canvas.Font().SetStyle(fsBold);
    canvas.Font().SetName(table.RankFontName);
    canvas.Font().SetSize(table.RankFontSize);
    canvas.TextOut(left, top, rank);
    const int rankWidth = canvas.TextWidth(rank);
    canvas.Font().SetName(table.SuitFontName);
    canvas.Font().SetSize(table.SuitFontSize);
    canvas.TextOut(left + rankWidth, top, QChar(suit.Char));
}

} // namespace

TCardFaces::TCardFaces(const TCardTable& table) {
    TCanvas& blank = Add("blank", table);
    blank.Brush.SetColor(clGreen);
    blank.FillRect({0, 0, table.CardWidth, table.CardHeight}); // also what the outline leaves out
    DrawOutline(blank, table);

    TCanvas& back = Add("background", table);
    back.Brush.SetColor(clBlue);
    back.Brush.SetStyle(bsDiagCross);
    back.Pen.Width = Scaled(4, table);
    DrawOutline(back, table);

    TDeck deck;
    BuildDeck(deck);
    for (const TCard& card : deck) {
        TCanvas& face = Add(QString::fromStdString(CardToText(card)), table);
        face.Pen.Width = Scaled(4, table);
        DrawFace(face, card, table);
    }
}

TCanvas& TCardFaces::Add(const QString& name, const TCardTable& table) {
    Owned<TBitmap>& face = Faces_[name];
    face = NewOwned<TBitmap>();
    face->SetSizeToPaint(table.CardWidth, table.CardHeight);
    return face->Canvas();
}

const TBitmap* TCardFaces::Find(const QString& name) const {
    const auto face = Faces_.find(name);
    return face == Faces_.end() ? nullptr : face->second.get();
}
