#include "cxBrushCache.h"

static TBrush SolidBrush(TColor color) {
    TBrush brush;
    brush.SetColor(color);
    return brush;
}

// Null when it is no system colour.
static const TBrush* SystemBrush(TColor color) {
    static const std::vector<TBrush> brushes = [] {
        std::vector<TBrush> all;
        for (int i = 0; i < SystemColorCount; ++i)
            all.push_back(SolidBrush(TColor(clScrollBar + i)));
        return all;
    }();
    const quint32 index = quint32(color) - clScrollBar;
    return index < brushes.size() ? &brushes[index] : nullptr;
}

const TBrush& TcxSolidBrushCache::Brush(TColor color) {
    if (const TBrush* brush = SystemBrush(color))
        return *brush;
    const auto place = [&] { return std::ranges::lower_bound(Entries_, color, {}, &TEntry::Color); };
    if (const auto found = place(); found != Entries_.end() && found->Color == color) {
        ++found->UseCount;
        return found->Brush;
    }
    if (Depth() == MaxDepth_)
        Entries_.erase(std::ranges::min_element(Entries_, {}, &TEntry::UseCount));
    return Entries_.insert(place(), {color, SolidBrush(color)})->Brush;
}

bool TcxSolidBrushCache::Holds(TColor color) const {
    return std::ranges::binary_search(Entries_, color, {}, &TEntry::Color);
}

const TBrush& SharedSolidBrush(TColor color) {
    static TcxSolidBrushCache cache;
    return cache.Brush(color);
}
