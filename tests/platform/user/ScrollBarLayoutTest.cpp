#include "ScrollBarLayout.h"

#include <gtest/gtest.h>

static TScrollBarLayout Bar(int length, const TScrollRange& range, int position) {
    TScrollBarLayout bar;
    bar.Kind = sbVertical;
    bar.Rect = TRect::Bounds(5, 10, 16, length);
    bar.Range = range;
    bar.Position = position;
    return bar;
}

TEST(ScrollBarLayout, EachPointBelongsToOnePart) {
    using enum TScrollBarPart;
    for (const int length : {0, 5, 20, 32, 39, 40, 60, 200})
        for (const int page : {0, 1, 50, 99}) {
            const TScrollBarLayout bar = Bar(length, {0, 99, page}, 40);
            for (int y = bar.Rect.Top; y < bar.Rect.Bottom; ++y) {
                int parts = 0;
                for (const TScrollBarPart part : {LineUp, PageUp, Thumb, PageDown, LineDown})
                    parts += bar.PartRect(part).Contains({5, y});
                ASSERT_EQ(parts, 1) << "length " << length << ", page " << page << ", y " << y;
            }
        }
}

TEST(ScrollBarLayout, WhereTheThumbLiesStandsForItsPosition) {
    const int least = std::numeric_limits<int>::min();
    const int most = std::numeric_limits<int>::max();
    for (const TScrollRange& range : {TScrollRange{0, 99, 10}, {-20, 20, 0}, {least, most, most}})
        for (const int position : {range.Min, range.LastPosition()}) {
            const TScrollBarLayout bar = Bar(400, range, position);
            EXPECT_EQ(bar.PositionAt(bar.ThumbStart()), position);
        }
    EXPECT_EQ(Bar(132, {0, 100, 0}, 50).PartRect(TScrollBarPart::Thumb), (TRect{5, 68, 21, 84}));
}
