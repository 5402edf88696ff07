#pragma once

#include "Canvas.h"

// Solid brushes for all who fill small areas in few colours. The least used one goes when there are too many.
// Brushes of system colours are kept apart, and for ever: their colour is looked up when they draw.
class TcxSolidBrushCache {
public:
    explicit TcxSolidBrushCache(int maxDepth = 128) : MaxDepth_(maxDepth) {}

    const TBrush& Brush(TColor color); // until the next call
    bool Holds(TColor color) const;
    int Depth() const { return int(Entries_.size()); }
    void Clear() { Entries_.clear(); }

private:
    struct TEntry {
        TColor Color;
        TBrush Brush;
        quint32 UseCount = 0;
    };

    std::vector<TEntry> Entries_; // by colour
    int MaxDepth_;
};

const TBrush& SharedSolidBrush(TColor color);
