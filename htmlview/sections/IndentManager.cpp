#include "IndentManager.h"

#include <algorithm>

void IndentManager::Reset(int width) {
    Width_ = width;
    Openings_.clear();
    Floats_.clear();
}

const IndentManager::TEdges* IndentManager::EdgesAt(int y) const {
    return !Openings_.empty() && y >= Openings_.back().Top ? &Openings_.back() : nullptr;
}

int IndentManager::LeftEdgeAt(int y) const {
    const TEdges* edges = EdgesAt(y);
    return edges ? std::max(edges->Left, LeftOfFloatsAt(y)) : LeftOfFloatsAt(y);
}

int IndentManager::RightEdgeAt(int y) const {
    const TEdges* edges = EdgesAt(y);
    const int floats = RightOfFloatsAt(y);
    if (!edges)
        return floats;
    return floats < Width_ ? std::min(edges->Right, floats) : edges->Right;
}

int IndentManager::LeftOfFloatsAt(int y) const {
    int x = 0;
    for (const TFloat& item : Floats_)
        if (item.Margin == TMargin::Left && y >= item.Top && y < item.Bottom)
            x = std::max(x, item.X);
    return x;
}

int IndentManager::RightOfFloatsAt(int y) const {
    int x = Width_;
    for (const TFloat& item : Floats_)
        if (item.Margin == TMargin::Right && y >= item.Top && y < item.Bottom)
            x = std::min(x, item.X);
    return x;
}

int IndentManager::FloatBottom() const {
    return std::max(FloatBottom(TMargin::Left), FloatBottom(TMargin::Right));
}

int IndentManager::FloatBottom(TMargin margin) const {
    int bottom = 0;
    for (const TFloat& item : Floats_)
        if (item.Margin == margin)
            bottom = std::max(bottom, item.Bottom);
    return bottom;
}

int IndentManager::ClearedY(int y, TClearSide side) const {
    if (side == csLeft || side == csBoth)
        y = std::max(y, FloatBottom(TMargin::Left));
    if (side == csRight || side == csBoth)
        y = std::max(y, FloatBottom(TMargin::Right));
    return y;
}

int IndentManager::NextWiderAt(int y) const {
    int next = y;
    for (const TFloat& item : Floats_)
        if (item.Bottom > y && (next == y || item.Bottom < next))
            next = item.Bottom;
    return next;
}

int IndentManager::NextWithRoom(int y, int left, int right, int width) const {
    const auto room = [&] { return std::min(right, RightOfFloatsAt(y)) - std::max(left, LeftOfFloatsAt(y)); };
    if (room() < width && !Floats_.empty())
        y = std::max(y, Floats_.back().Top); // what comes later never stands higher; and the way is short
    while (room() < width && NextWiderAt(y) > y)
        y = NextWiderAt(y);
    return y;
}

void IndentManager::AddFloat(TMargin margin, int x, int top, int height) {
    Floats_.push_back({margin, x, top, top + height});
}
