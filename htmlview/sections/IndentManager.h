#pragma once

#include "StyleValues.h"

#include <algorithm>
#include <climits>
#include <map>
#include <vector>

enum class TMargin { Left, Right };

// How far the lines of a cell may reach at each y: between the edges of their block and beside the floating
// objects. All numbers are pixels of the cell. With a `height`, the room is what all floats from y to y +
// height leave.
class IndentManager {
public:
    void Reset(int width); // nothing but the cell's own edges

    int Width() const { return Width_; }

    int LeftEdgeAt(int y, int height = 1) const;
    int RightEdgeAt(int y, int height = 1) const;

    // The same without the edges of the block
    int LeftOfFloatsAt(int y, int height = 1) const;  // 0 without any
    int RightOfFloatsAt(int y, int height = 1) const; // INT_MAX without any

    int FloatBottom() const; // of the lowest one; 0 without any
    int FloatBottom(TMargin margin) const { return Sides_[size_t(margin)].Bottom; }
    int ClearedY(int y, TClearSide side) const;   // below the floats of that side
    int NextWiderAt(int y, int height = 1) const; // the first y below where the floats leave more room, or y

    // The first place from y on where the floats leave `width` between the two edges, or don't reach between
    // them.
    int NextWithRoom(int y, int left, int right, int width, int height = 1) const;

    // A float never stands higher than those before it.
    int FloatTopFrom(int y) const { return std::max(y, LastTop_); }
    void AddFloat(TMargin margin, int x, int top, int height);

    // While it lives, the lines lie between these edges, from the top on.
    class TOpening {
    public:
        TOpening(IndentManager& indents, int left, int right, int top) : Indents_(indents) {
            Indents_.Openings_.push_back({left, right, top});
        }
        ~TOpening() { Indents_.Openings_.pop_back(); }
        TOpening(const TOpening&) = delete;
        TOpening& operator=(const TOpening&) = delete;

    private:
        IndentManager& Indents_;
    };

private:
    friend class TOpening;

    struct TEdges {
        int Left;
        int Right;
        int Top;
    };
    // How far the floats of one side reach inwards, from the top to the bottom.
    struct TSideFloats {
        static constexpr int None = INT_MIN;

        std::map<int, int> Steps{{INT_MIN, None}}; // from this y on, the floats reach so far
        int Bottom = 0;

        int ReachAt(int y, int height) const;
        int NextShorterAt(int y, int height) const; // INT_MAX: nowhere below
        void Add(int top, int bottom, int reach);
    };

    const TEdges* EdgesAt(int y) const;

    int Width_ = 0;
    std::vector<TEdges> Openings_; // only the innermost counts
    TSideFloats Sides_[2];         // by margin; what reaches in from the right counts negative
    int LastTop_ = INT_MIN;        // of the float that came last
};
