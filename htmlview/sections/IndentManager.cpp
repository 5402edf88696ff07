#include "IndentManager.h"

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

int IndentManager::LeftEdgeAt(int y, int height) const {
    const TEdges* edges = EdgesAt(y);
    const int left = LeftOfFloatsAt(y, height);
    return edges ? std::max(edges->Left, left) : left;
}

int IndentManager::RightEdgeAt(int y, int height) const {
    const TEdges* edges = EdgesAt(y);
    return std::min(edges ? edges->Right : Width_, RightOfFloatsAt(y, height));
}

int IndentManager::LeftOfFloatsAt(int y, int height) const {
    return std::max(0, Sides_[size_t(TMargin::Left)].ReachAt(y, height));
}

int IndentManager::RightOfFloatsAt(int y, int height) const {
    const int reach = Sides_[size_t(TMargin::Right)].ReachAt(y, height);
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

int IndentManager::NextWiderAt(int y, int height) const {
    const int next = std::min(Sides_[0].NextShorterAt(y, height), Sides_[1].NextShorterAt(y, height));
    return next == INT_MAX ? y : next;
}

int IndentManager::NextWithRoom(int y, int left, int right, int width, int height) const {
    for (;;) {
        const int room =
            std::min(right, RightOfFloatsAt(y, height)) - std::max(left, LeftOfFloatsAt(y, height));
        const int next = room < width ? NextWiderAt(y, height) : y;
        if (next == y)
            return y;
        y = next;
    }
}

void IndentManager::AddFloat(TMargin margin, int x, int top, int height) {
    Sides_[size_t(margin)].Add(top, top + height, margin == TMargin::Left ? x : -x);
    LastTop_ = top;
}

int IndentManager::TSideFloats::ReachAt(int y, int height) const {
    auto step = std::prev(Steps.upper_bound(y));
    int reach = step->second;
    while (++step != Steps.end() && step->first < y + height)
        reach = std::max(reach, step->second);
    return reach;
}

int IndentManager::TSideFloats::NextShorterAt(int y, int height) const {
    const int reach = ReachAt(y, height);
    const auto shorter = std::find_if(Steps.upper_bound(y), Steps.end(), [&](const auto& step) {
        return step.second < reach && ReachAt(step.first, height) < reach;
    });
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
