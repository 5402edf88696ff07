#include "Edges.h"

#include "Bitmap.h"

#include <gtest/gtest.h>

TEST(Edges, KeepToTheChosenSides) {
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(10, 10);
    TRect rect{0, 0, 10, 10};
    DrawEdge(bitmap->Canvas(), rect, EDGE_SUNKEN, BF_LEFT | BF_TOP | BF_BOTTOM | BF_ADJUST);
    EXPECT_EQ(rect, (TRect{2, 2, 10, 8}));
    const QImage image = bitmap->Image();
    const auto isColor = [&](int x, int y, TColor color) {
        return image.pixelColor(x, y) == ToQColor(color);
    };
    EXPECT_TRUE(isColor(0, 0, clBtnShadow));
    EXPECT_TRUE(isColor(9, 0, clBtnShadow));
    EXPECT_TRUE(isColor(1, 1, cl3DDkShadow));
    EXPECT_TRUE(isColor(9, 5, clWhite));
    EXPECT_TRUE(isColor(1, 8, cl3DLight));
    EXPECT_TRUE(isColor(0, 9, clBtnHighlight));
}

TEST(Edges, RadioButtonsAreWhereLayoutsExpectThem) {
    const QImage cells = CheckCells();
    EXPECT_EQ(cells.size(), QSize(52, 39));
    QRegion disc;
    QRegion dot;
    for (int y = 0; y < CheckCellSize; y++)
        for (int x = 0; x < CheckCellSize; x++) {
            const QRgb unchecked = cells.pixel(x, CheckCellSize + y);
            if (qAlpha(unchecked) != 0)
                disc += QRect(x, y, 1, 1);
            if (unchecked != cells.pixel(CheckCellSize + x, CheckCellSize + y))
                dot += QRect(x, y, 1, 1);
        }
    EXPECT_EQ(disc.boundingRect(), QRect(RadioDisc));
    EXPECT_EQ(dot.boundingRect(), QRect(RadioDot));
}
