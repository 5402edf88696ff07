#include "Canvas.h"

#include <QPainter>
#include <gtest/gtest.h>

namespace {

// A white surface that reads as text: "." white, "#" black, "r" red, "b" blue, "?" any other colour.
struct TSheet {
    TSheet(int width, int height)
        : Surface{QImage(width, height, QImage::Format_RGB32), {}},
          Context(Surface, {0, 0}, QRect(0, 0, width, height)), Canvas(Context) {
        Surface.Image.fill(Qt::white);
    }

    std::string Text() const {
        std::string text;
        for (int y = 0; y < Surface.Image.height(); y++) {
            for (int x = 0; x < Surface.Image.width(); x++)
                text += CharacterOf(Surface.Image.pixel(x, y));
            text += '\n';
        }
        return text;
    }

    static char CharacterOf(QRgb pixel) {
        switch (pixel) {
        case 0xFFFFFFFF:
            return '.';
        case 0xFF000000:
            return '#';
        case 0xFFFF0000:
            return 'r';
        case 0xFF0000FF:
            return 'b';
        default:
            return '?';
        }
    }

    TSurface Surface;
    TDeviceContext Context;
    TCanvas Canvas;
};

} // namespace

TEST(Canvas, DrawsLinesWithoutTheirLastPixel) {
    TSheet sheet(9, 7);
    sheet.Canvas.MoveTo(2, 1);
    sheet.Canvas.LineTo(6, 1);
    sheet.Canvas.LineTo(6, 4);
    sheet.Canvas.MoveTo(4, 6);
    sheet.Canvas.LineTo(0, 2);
    EXPECT_EQ(sheet.Text(), ".........\n"
                            "..#####..\n"
                            "......#..\n"
                            ".#....#..\n"
                            "..#......\n"
                            "...#.....\n"
                            "....#....\n");
    EXPECT_EQ(sheet.Surface.Touched.boundingRect(), QRect(1, 1, 6, 6));
}

TEST(Canvas, SlopesTakeTheSamePixelsBothWays) {
    for (const TPoint end : {TPoint{11, 4}, TPoint{4, 11}, TPoint{11, 1}, TPoint{7, 12}}) {
        TSheet there(14, 14);
        there.Canvas.Polyline({{1, 2}, end});
        there.Canvas.SetPixel(end.X, end.Y, clBlack);
        TSheet back(14, 14);
        back.Canvas.Polyline({end, {1, 2}});
        back.Canvas.SetPixel(1, 2, clBlack);
        EXPECT_EQ(there.Text(), back.Text());
    }
}

TEST(Canvas, WidePenLiesAroundTheLine) {
    TSheet card(52, 64);
    card.Canvas.Pen.Width = 4;
    card.Canvas.Brush.SetColor(clRed);
    card.Canvas.Rectangle({1, 1, 52, 64});
    for (int y = 0; y < 64; y++)
        for (int x = 0; x < 52; x++) {
            const bool border = x <= 2 || x >= 49 || y <= 2 || y >= 61;
            ASSERT_EQ(card.Canvas.Pixel(x, y), border ? clBlack : clRed) << x << ", " << y;
        }
}

TEST(Canvas, CurvesAndPolygonsAreClosedAndEven) {
    TSheet sheet(40, 13);
    sheet.Canvas.Brush.SetColor(clRed);
    sheet.Canvas.Ellipse({0, 0, 12, 12});
    sheet.Canvas.RoundRect({13, 0, 25, 12}, 11, 11);
    sheet.Canvas.Polygon({{26, 6}, {32, 0}, {38, 6}, {32, 12}});
    EXPECT_EQ(sheet.Text(), "....####........######..........#.......\n"
                            "..##rrrr##.....#rrrrrr#........#r#......\n"
                            ".#rrrrrrrr#...#rrrrrrrr#......#rrr#.....\n"
                            ".#rrrrrrrr#..#rrrrrrrrrr#....#rrrrr#....\n"
                            "#rrrrrrrrrr#.#rrrrrrrrrr#...#rrrrrrr#...\n"
                            "#rrrrrrrrrr#.#rrrrrrrrrr#..#rrrrrrrrr#..\n"
                            "#rrrrrrrrrr#.#rrrrrrrrrr#.#rrrrrrrrrrr#.\n"
                            "#rrrrrrrrrr#.#rrrrrrrrrr#..#rrrrrrrrr#..\n"
                            ".#rrrrrrrr#..#rrrrrrrrrr#...#rrrrrrr#...\n"
                            ".#rrrrrrrr#...#rrrrrrrr#.....#rrrrr#....\n"
                            "..##rrrr##.....#rrrrrr#.......#rrr#.....\n"
                            "....####........######.........#r#......\n"
                            "................................#.......\n");
}
