#include "cxScrollBarLayout.h"

#include <gtest/gtest.h>

#include <random>

using TThumb = TcxScrollBarLayout::TThumb;

namespace {

// The whole number from `first` to `last` that comes nearest to a/b, the greater one when two are as near.
int Nearest(int first, int last, int a, int b) {
    int best = first;
    for (int i = first; i <= last; ++i)
        if (std::abs(i * b - a) <= std::abs(best * b - a))
            best = i;
    return best;
}

// A scroll bar as a row of letters, one for each pixel: arrows, pages and thumb.
std::string Drawn(const TcxScrollBarLayout& bar, int position) {
    const int length = bar.Kind == sbHorizontal ? bar.Size.Width : bar.Size.Height;
    const int arrow = std::min(bar.ArrowLength, length / 2);
    const int track = length - 2 * arrow;
    const int range = bar.Max - bar.Min + 1;
    std::string middle(track, '.');
    int thumb = bar.FixedThumbLength;
    int last = bar.Max;
    if (bar.PageSize > 0) {
        thumb = std::max(Nearest(0, track, std::min(bar.PageSize, range) * track, range), bar.MinThumbLength);
        last = std::max(bar.Max - bar.PageSize + 1, bar.Min);
    }
    if (bar.Enabled && track >= thumb && !(bar.PageSize > 0 && bar.Max == bar.Min)) {
        const int way = std::min(position, last) - bar.Min;
        const int start = last == bar.Min
                              ? 0
                              : Nearest(0, track - thumb, way * (track - thumb), std::max(last - bar.Min, 1));
        middle = std::string(start, '-') + std::string(thumb, '#') + std::string(track - thumb - start, '+');
    }
    return std::string(arrow, '<') + middle + std::string(arrow, '>');
}

std::string LaidOut(const TcxScrollBarLayout& bar, int position) {
    static constexpr char letters[] = {'.', '<', '>', '#', '-', '+'};
    const bool horizontal = bar.Kind == sbHorizontal;
    const TThumb thumb = bar.PlaceThumb(position);
    std::string text;
    for (int i = 0; i < (horizontal ? bar.Size.Width : bar.Size.Height); ++i)
        text += letters[bar.PartAt(horizontal ? TPoint{i, bar.Size.Height - 1} : TPoint{0, i}, thumb)];
    return text;
}

} // namespace

TEST(ScrollBarLayout, IsAsDrawnPixelByPixel) {
    std::mt19937 random(4);
    const auto any = [&](int first, int last) { return std::uniform_int_distribution(first, last)(random); };
    for (int i = 0; i < 20000; ++i) {
        TcxScrollBarLayout bar;
        bar.Kind = any(0, 1) ? sbVertical : sbHorizontal;
        bar.Size = bar.Kind == sbVertical ? TSize{16, any(0, 120)} : TSize{any(0, 120), 16};
        bar.Min = any(-20, 20);
        bar.Max = bar.Min + any(0, any(0, 1) ? 3 : 150);
        bar.PageSize = any(0, std::max(bar.Max, 0));
        bar.FixedThumbLength = any(5, 20);
        bar.Enabled = any(0, 9) > 0;
        const int position = any(bar.Min, bar.Max);
        const std::string expected = Drawn(bar, position);
        ASSERT_EQ(LaidOut(bar, position), expected)
            << bar.Min << ".." << bar.Max << " page " << bar.PageSize << " position " << position;

        // A thumb that was dragged stands for the nearest position.
        const TThumb thumb = bar.MoveThumb(bar.PlaceThumb(position), any(-200, 200));
        if (thumb.Length == 0)
            continue;
        const int last = bar.PageSize > 0 ? std::max(bar.Max - bar.PageSize + 1, bar.Min) : bar.Max;
        const int travel = bar.TrackLength() - thumb.Length;
        const int way = (last - bar.Min) * (thumb.Start - bar.TrackStart());
        ASSERT_EQ(bar.PositionOf(thumb),
                  travel == 0 ? bar.Min : bar.Min + Nearest(0, last - bar.Min, way, travel));
    }
}

TEST(ScrollBarLayout, HoldsTheWidestRange) {
    TcxScrollBarLayout bar;
    bar.Size = {200, 16};
    bar.Min = std::numeric_limits<int>::min();
    bar.Max = std::numeric_limits<int>::max();
    EXPECT_EQ(bar.PlaceThumb(bar.Max), (TThumb{168, 16}));
    EXPECT_EQ(bar.PositionOf({168, 16}), bar.Max);
    EXPECT_EQ(bar.PositionOf({16, 16}), bar.Min);
}
