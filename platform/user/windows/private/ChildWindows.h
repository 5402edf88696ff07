#pragma once

#include "Geometry.h"

#include <unordered_map>
#include <vector>

struct TWindow;

// The children of a window, in their order and by their place: those that touch an area are found without a
// look at the others.
class TChildWindows {
public:
    const std::vector<TWindow*>& InOrder() const { return InOrder_; } // back to front
    bool Empty() const { return InOrder_.empty(); }

    void Add(TWindow& child); // in front of the others
    void Remove(TWindow& child);
    void Moved(TWindow& child);                           // its bounds have changed
    bool PutBehind(TWindow& child, const TWindow* other); // none: to the front. False: it lies there already

    std::vector<TWindow*> Touching(const TRect& area) const; // in no order

private:
    std::vector<TWindow*>::iterator Find(const TWindow& child);
    void EnterCells(TWindow& child);
    void LeaveCells(TWindow& child);

    std::vector<TWindow*> InOrder_;
    std::unordered_map<quint64, std::vector<TWindow*>> Cells_; // those that touch a square of the client area
    std::vector<TWindow*> Large_;                              // those that touch many squares
};
