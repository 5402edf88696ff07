#include "cxStoredPlaces.h"

#include <algorithm>

void TcxStoredPlaces::Put(TcxCustomGridTableItem* item, int place) {
    std::erase_if(Places_, [&](const TPlace& each) { return !each.Item || each.Item == item; });
    if (place < 0)
        return (item->*MoveTo_)(place);
    const auto next = std::ranges::lower_bound(Places_, place, {}, &TPlace::Place);
    const bool isTaken = next != Places_.end() && next->Place == place;
    if (isTaken || WereMovedSince()) // those belong to an earlier layout
        Places_ = {{item, place}};
    else
        Places_.insert(next, {item, place});
    for (const TPlace& each : std::vector(Places_))
        if (each.Item)
            (each.Item->*MoveTo_)(each.Place);
}

bool TcxStoredPlaces::WereMovedSince() const {
    return !std::ranges::is_sorted(Places_, {},
                                   [this](const TPlace& each) { return (each.Item->*PlaceOf_)(); });
}
