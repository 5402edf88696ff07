#include "IndentManager.h"

#include <algorithm>

void IndentManager::Reset(int width) {
    Width_ = width;
    Openings_.clear();
    for (TSideFloats& side : Sides_)
        side = {};
    LastTop_ = INT_MIN;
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
    return std::min(edges ? edges->Right : Width_, RightOfFloatsAt(y));
}

int IndentManager::LeftOfFloatsAt(int y) const {
    return std::max(0, Sides_[size_t(TMargin::Left)].ReachAt(y));
}

int IndentManager::RightOfFloatsAt(int y) const {
    const int reach = Sides_[size_t(TMargin::Right)].ReachAt(y);
    return reach == TSideFloats::None ? INT_MAX : -reach;
}

int IndentManager::FloatBottom() const {
    return std::max(FloatBottom(TMargin::Left), FloatBottom(TMargin::Right));
}

int IndentManager::ClearedY(int y, TClearSide side) const {
    if (side == csLeft || side == csBoth)
        y = std::max(y, FloatBottom(TMargin::Left));
    if (side == csRight || side == csBoth)
        y = std::max(y, FloatBottom(TMargin::Right));
    return y;
}

int IndentManager::NextWiderAt(int y) const {
    const int next = std::min(Sides_[0].NextShorterAt(y), Sides_[1].NextShorterAt(y));
    return next == INT_MAX ? y : next;
}

int IndentManager::NextWithRoom(int y, int left, int right, int width) const {
    const auto room = [&] { return std::min(right, RightOfFloatsAt(y)) - std::max(left, LeftOfFloatsAt(y)); };
    if (room() < width && LastTop_ > y)
        y = LastTop_; // what comes later never stands higher; and the way is short
    while (room() < width && NextWiderAt(y) > y)
        y = NextWiderAt(y);
    return y;
}

void IndentManager::AddFloat(TMargin margin, int x, int top, int height) {
    Sides_[size_t(margin)].Add(top, top + height, margin == TMargin::Left ? x : -x);
    LastTop_ = top;
}

int IndentManager::TSideFloats::NextShorterAt(int y) const {
    const auto below = Steps.upper_bound(y);
    const int reach = std::prev(below)->second;
    const auto shorter =
        std::find_if(below, Steps.end(), [reach](const auto& step) { return step.second < reach; });
    return shorter == Steps.end() ? INT_MAX : shorter->first;
}

void IndentManager::TSideFloats::Add(int top, int bottom, int reach) {
    Bottom = std::max(Bottom, bottom);
    if (top >= bottom)
        return;
    const auto stepAt = [this](int y) {
        const auto below = Steps.upper_bound(y);
        const auto here = std::prev(below);
        return here->first == y ? here : Steps.emplace_hint(below, y, here->second);
    };
    const auto joinWithPrevious = [this](auto step) {
        if (std::prev(step)->second == step->second)
            Steps.erase(step);
    };
    const auto first = stepAt(top);
    const auto end = stepAt(bottom);
    for (auto step = first; step != end; ++step)
        step->second = std::max(step->second, reach);
    joinWithPrevious(end);
    joinWithPrevious(first);
}
