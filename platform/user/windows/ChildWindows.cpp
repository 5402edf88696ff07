#include "ChildWindows.h"

#include "WindowNode.h"

#include <algorithm>

namespace {

constexpr int CellSize = 128;
constexpr int ManyCells = 32; // for larger areas it is cheaper to look at all children
constexpr size_t Few = 16;    // and for so few children

TRect CellsOf(const TRect& area) {
    const auto cell = [](int coordinate) { return coordinate >> 7; }; // rounds down also below 0
    static_assert(CellSize == 1 << 7);
    return {cell(area.Left), cell(area.Top), cell(area.Right - 1) + 1, cell(area.Bottom - 1) + 1};
}

bool CoversMany(const TRect& cells) {
    return qint64(cells.Width()) * cells.Height() > ManyCells;
}

quint64 Key(int x, int y) {
    return quint64(quint32(x)) << 32 | quint32(y);
}

bool Touch(const TRect& a, const TRect& b) {
    return !a.Intersected(b).Empty();
}

} // namespace

std::vector<TWindow*>::iterator TChildWindows::Find(const TWindow& child) {
    return std::ranges::lower_bound(InOrder_, child.Order, {}, &TWindow::Order);
}

void TChildWindows::Add(TWindow& child) {
    child.Order = InOrder_.empty() ? 0 : InOrder_.back()->Order + 1;
    InOrder_.push_back(&child);
    EnterCells(child);
}

void TChildWindows::Remove(TWindow& child) {
    LeaveCells(child);
    InOrder_.erase(Find(child));
}

void TChildWindows::Moved(TWindow& child) {
    if (CellsOf(child.Params.Bounds) == child.Cells)
        return;
    LeaveCells(child);
    EnterCells(child);
}

bool TChildWindows::PutBehind(TWindow& child, const TWindow* other) {
    const auto next = Find(child) + 1;
    if (other == &child || other == (next == InOrder_.end() ? nullptr : *next))
        return false;
    InOrder_.erase(next - 1);
    InOrder_.insert(other ? Find(*other) : InOrder_.end(), &child);
    for (size_t i = 0; i < InOrder_.size(); ++i)
        InOrder_[i]->Order = qint64(i);
    return true;
}

void TChildWindows::EnterCells(TWindow& child) {
    const TRect cells = child.Cells = CellsOf(child.Params.Bounds);
    if (CoversMany(cells)) {
        Large_.push_back(&child);
        return;
    }
    for (int y = cells.Top; y < cells.Bottom; ++y)
        for (int x = cells.Left; x < cells.Right; ++x)
            Cells_[Key(x, y)].push_back(&child);
}

void TChildWindows::LeaveCells(TWindow& child) {
    const TRect& cells = child.Cells;
    if (CoversMany(cells)) {
        std::erase(Large_, &child);
        return;
    }
    for (int y = cells.Top; y < cells.Bottom; ++y)
        for (int x = cells.Left; x < cells.Right; ++x) {
            const auto cell = Cells_.find(Key(x, y));
            std::erase(cell->second, &child);
            if (cell->second.empty())
                Cells_.erase(cell);
        }
}

std::vector<TWindow*> TChildWindows::Touching(const TRect& area) const {
    std::vector<TWindow*> found;
    const auto addFrom = [&](const std::vector<TWindow*>& some) {
        std::ranges::copy_if(some, std::back_inserter(found),
                             [&](const TWindow* w) { return Touch(w->Params.Bounds, area); });
    };
    const TRect cells = CellsOf(area);
    if (InOrder_.size() <= Few || CoversMany(cells)) {
        addFrom(InOrder_);
        return found;
    }
    addFrom(Large_);
    for (int y = cells.Top; y < cells.Bottom; ++y)
        for (int x = cells.Left; x < cells.Right; ++x) {
            const auto cell = Cells_.find(Key(x, y));
            if (cell == Cells_.end())
                continue;
            for (TWindow* child : cell->second) { // a child in several cells is added only at the first one
                const bool first = x == std::max(child->Cells.Left, cells.Left) &&
                                   y == std::max(child->Cells.Top, cells.Top);
                if (first && Touch(child->Params.Bounds, area))
                    found.push_back(child);
            }
        }
    return found;
}
