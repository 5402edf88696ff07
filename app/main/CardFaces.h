#pragma once

#include "Bitmap.h"
#include "CardTable.h"

#include <map>

// The pictures of the cards, painted once: "blank" is the empty felt, "background" the back of a card, and
// each face goes by the card's text, such as "10h".
class TCardFaces {
public:
    explicit TCardFaces(const TCardTable& table);

    const TBitmap* Find(const QString& name) const; // null when there is none of that name

private:
    TCanvas& Add(const QString& name, const TCardTable& table);

    std::map<QString, Owned<TBitmap>> Faces_;
};
