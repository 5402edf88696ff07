#pragma once

#include "cxGridTableItem.h"

#include <QPointer>

#include <functional>
#include <vector>

// The places that a stored layout gives items among each other, read one by one. As long as some are missing,
// each new one may push the others aside: all that are known are taken again then.
class TcxStoredPlaces {
public:
    using TPlaceOf = int (TcxCustomGridTableItem::*)() const;
    using TMoveTo = void (TcxCustomGridTableItem::*)(int place);

    TcxStoredPlaces(TPlaceOf placeOf, TMoveTo moveTo) : PlaceOf_(placeOf), MoveTo_(moveTo) {}

    void Put(TcxCustomGridTableItem* item, int place); // -1: among the others no more

private:
    struct TPlace {
        QPointer<TcxCustomGridTableItem> Item;
        int Place;
    };

    bool WereMovedSince() const;

    const TPlaceOf PlaceOf_;
    const TMoveTo MoveTo_;
    std::vector<TPlace> Places_; // in their order
};
