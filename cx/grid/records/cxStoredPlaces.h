#pragma once

#include "cxGridTableItem.h"

#include <QPointer>

#include <functional>
#include <vector>

// The order that a stored layout gives to items, say by their indexes, which are read one by one. An item
// that is moved to its place may push others aside, so all that have been read are then moved again.
class TcxStoredPlaces {
public:
    using TPlaceOf = int (TcxCustomGridTableItem::*)() const;
    using TMoveTo = void (TcxCustomGridTableItem::*)(int place);

    TcxStoredPlaces(TPlaceOf placeOf, TMoveTo moveTo) : PlaceOf_(placeOf), MoveTo_(moveTo) {}

    void Put(TcxCustomGridTableItem* item, int place); // -1: the item leaves the order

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
