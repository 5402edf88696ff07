#pragma once

#include "Canvas.h"

// Solid brushes for code that fills small areas in few colours. When there are too many, the least used one
// is dropped. Brushes of system colours are kept for ever, as they look their colour up when they draw.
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
