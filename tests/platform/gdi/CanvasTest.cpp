#include "Canvas.h"
#include "Bitmap.h"

#include <QPainter>
#include <gtest/gtest.h>

#include <random>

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

TEST(Canvas, DashesRunOnAroundCorners) {
    TSheet sheet(8, 4);
    sheet.Canvas.Pen.Style = psDot;
    sheet.Canvas.Brush.SetStyle(bsClear);
    sheet.Canvas.Rectangle({0, 0, 8, 4});
    EXPECT_EQ(sheet.Text(), "#.#.#.#.\n"
                            ".......#\n"
                            "#.......\n"
                            ".#.#.#.#\n");
}

TEST(Canvas, DrawnTwiceIsGone) {
    TSheet sheet(30, 20);
    sheet.Canvas.Brush.SetColor(clSkyBlue);
    sheet.Canvas.FillRect({5, 0, 20, 15});
    const QImage before = sheet.Surface.Image.copy();
    const auto draw = [&] {
        sheet.Canvas.DrawFocusRect({2, 2, 25, 18});
        sheet.Canvas.InvertRect({3, 1, 12, 9});
        sheet.Canvas.Pen = {clLime, 3, psSolid, pmXor};
        sheet.Canvas.Polyline({{1, 1}, {20, 12}, {1, 12}, {12, 1}});
        sheet.Canvas.Pen = {clLime, 2, psSolid, pmNot};
        sheet.Canvas.Ellipse({2, 3, 17, 19});
    };
    draw();
    EXPECT_NE(sheet.Surface.Image, before);
    draw();
    EXPECT_EQ(sheet.Surface.Image, before);
}

TEST(Canvas, FocusRectangleInvertsEverySecondPixel) {
    TSheet sheet(7, 4);
    sheet.Canvas.DrawFocusRect({1, 0, 6, 4});
    EXPECT_EQ(sheet.Text(), ".#.#.#.\n"
                            ".......\n"
                            ".#...#.\n"
                            "..#.#..\n");
}

TEST(Canvas, PatternsRepeatFromTheOriginAndHatchesLeaveGaps) {
    TSheet sheet(12, 4);
    sheet.Context.SetWindowOrigin({-1, 0}); // the canvas of a control that begins at column 1
    sheet.Canvas.Brush.SetColor(clRed);
    sheet.Canvas.FillRect({3, 0, 5, 4});
    sheet.Canvas.Brush.SetColor(clBlack);
    sheet.Canvas.Brush.SetStyle(bsFDiagonal);
    sheet.Canvas.FillRect({0, 0, 5, 4});

    QImage dots(2, 2, QImage::Format_Mono);
    dots.fill(1);
    dots.setPixel(0, 0, 0);
    dots.setPixel(1, 1, 0);
    sheet.Canvas.Font().SetColor(clBlue);
    sheet.Canvas.Brush.SetColor(clRed);
    sheet.Canvas.Brush.SetPattern(dots);
    sheet.Canvas.FillRect({6, 1, 11, 4});
    EXPECT_EQ(sheet.Text(), ".#..rr......\n"
                            "..#.rr.rbrbr\n"
                            "...#rr.brbrb\n"
                            "....#r.rbrbr\n");
}

TEST(Canvas, RasterOperations) {
    struct TCase {
        TRasterOp Operation;
        QRgb Black; // what becomes of the target where the source is black
        QRgb White;
    };
    const QRgb target = 0xFF336699;
    const QRgb brush = 0xFFFF0000;
    const TCase cases[] = {
        {TRasterOp::Copy, 0xFF000000, 0xFFFFFFFF},   {TRasterOp::And, 0xFF000000, target},
        {TRasterOp::Or, target, 0xFFFFFFFF},         {TRasterOp::Xor, target, 0xFFCC9966},
        {TRasterOp::Invert, 0xFFCC9966, 0xFFCC9966}, {TRasterOp::BrushWhereBlack, brush, target},
        {TRasterOp::BrushWhereWhite, target, brush},
    };
    TSheet mask(2, 1);
    mask.Canvas.SetPixel(0, 0, clBlack);
    for (const TCase& c : cases) {
        TSheet sheet(2, 1);
        sheet.Surface.Image.fill(target);
        sheet.Canvas.Brush.SetColor(clRed);
        sheet.Canvas.CopyMode = c.Operation;
        sheet.Canvas.CopyRect({0, 0, 2, 1}, mask.Canvas, {0, 0, 2, 1});
        EXPECT_EQ(sheet.Surface.Image.pixel(0, 0), c.Black) << std::hex << int(c.Operation);
        EXPECT_EQ(sheet.Surface.Image.pixel(1, 0), c.White) << std::hex << int(c.Operation);
    }
}

TEST(Canvas, CopiesStretchMirrorAndOverlap) {
    TSheet sheet(8, 3);
    sheet.Canvas.SetPixel(0, 0, clRed);
    sheet.Canvas.SetPixel(1, 0, clBlue);
    sheet.Canvas.CopyRect({2, 0, 6, 1}, sheet.Canvas, {0, 0, 2, 1});  // twice as wide
    sheet.Canvas.CopyRect({8, 1, 0, 2}, sheet.Canvas, {0, 0, 8, 1});  // from right to left
    sheet.Canvas.CopyRect({1, 1, 9, 2}, sheet.Canvas, {0, 1, 8, 2});  // onto itself
    sheet.Canvas.CopyRect({0, 2, 8, 3}, sheet.Canvas, {-3, 0, 5, 1}); // what is not there leaves the target
    EXPECT_EQ(sheet.Text(), "rbrrbb..\n"
                            "...bbrrb\n"
                            "...rbrrb\n");
}

TEST(Canvas, BlendsTransparentPictures) {
    QImage picture(3, 1, QImage::Format_ARGB32);
    picture.setPixel(0, 0, 0x00FF0000);
    picture.setPixel(1, 0, 0x80FF0000);
    picture.setPixel(2, 0, 0xFFFF0000);
    TSheet sheet(3, 1);
    sheet.Canvas.DrawImage({0, 0, 3, 1}, picture, picture.rect(), TRasterOp::Copy);
    EXPECT_EQ(sheet.Surface.Image.pixel(0, 0), 0xFFFFFFFF);
    EXPECT_EQ(sheet.Surface.Image.pixel(1, 0), 0xFFFF7F7F);
    EXPECT_EQ(sheet.Surface.Image.pixel(2, 0), 0xFFFF0000);
}

TEST(Canvas, BrushCopyPutsTheBrushInPlaceOfAColor) {
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(4, 1);
    bitmap->Canvas().SetPixel(1, 0, clFuchsia);
    bitmap->Canvas().SetPixel(2, 0, clBlack);
    TSheet sheet(4, 2);
    sheet.Canvas.Brush.SetColor(clRed);
    sheet.Canvas.BrushCopy({0, 0, 4, 1}, *bitmap, {0, 0, 4, 1}, clFuchsia);
    sheet.Canvas.Brush.SetStyle(bsClear);
    sheet.Canvas.BrushCopy({0, 1, 4, 2}, *bitmap, {0, 0, 4, 1}, clFuchsia);
    EXPECT_EQ(sheet.Text(), ".r#.\n"
                            "..#.\n");
}

TEST(Canvas, HugeShapesCostNothing) {
    TSheet sheet(4, 4);
    sheet.Canvas.Brush.SetColor(clRed);
    sheet.Canvas.Ellipse({-1000000000, -1000000000, 1000000000, 1000000000});
    EXPECT_EQ(sheet.Canvas.Pixel(2, 2), clRed);
    sheet.Canvas.Polygon({{-1000000000, 0}, {0, -1000000000}, {1000000000, 1000000000}});
    sheet.Canvas.DrawImage({-1000000000, 0, 1000000000, 4}, sheet.Surface.Image, {0, 0, 4, 4},
                           TRasterOp::Copy);
    EXPECT_FALSE(PolygonRegion({{0, 0}, {2000000000, 0}, {0, 2000000000}}).isEmpty());
}

TEST(Canvas, PolylinesAndPolygonsAreTheSumOfTheirLines) {
    std::mt19937 random(1);
    for (int round = 0; round < 50; round++) {
        std::vector<TPoint> points;
        for (int i = 0; i < 12; i++)
            points.push_back({int(random() % 60) - 5, int(random() % 60) - 5});
        TSheet together(50, 50), single(50, 50);
        for (TSheet* sheet : {&together, &single}) {
            sheet->Canvas.Pen.Width = 1 + round % 5;
            sheet->Canvas.Brush.SetColor(clRed);
        }
        together.Canvas.Polygon(points);

        // A pixel is inside when the sides that pass it on the left do not cancel each other out.
        for (int y = 0; y < 50; y++)
            for (int x = 0; x < 50; x++) {
                int winding = 0;
                for (size_t i = 0; i < points.size(); i++) {
                    const TPoint a = points[i], b = points[(i + 1) % points.size()];
                    if ((a.Y <= y) == (b.Y <= y))
                        continue;
                    const int up = a.Y < b.Y ? 1 : -1;
                    if (up * ((x - a.X) * (b.Y - a.Y) - (y - a.Y) * (b.X - a.X)) >= 0)
                        winding += up;
                }
                if (winding != 0)
                    single.Canvas.SetPixel(x, y, clRed);
            }
        for (size_t i = 0; i < points.size(); i++)
            single.Canvas.Polyline({points[i], points[(i + 1) % points.size()]});
        ASSERT_EQ(together.Text(), single.Text()) << round;
    }
}

TEST(Shapes, DrawnPixelsAreTheRegions) {
    const std::vector<TPoint> star{{10, 0}, {16, 19}, {0, 7}, {19, 7}, {4, 19}};
    const QRegion shapes[] = {EllipseRegion({1, 2, 18, 17}), PolygonRegion(star)};
    for (const QRegion& shape : shapes) {
        TSheet sheet(20, 20);
        sheet.Canvas.Brush.SetColor(clRed);
        sheet.Canvas.Pen.Color = clRed;
        if (&shape == shapes) {
            sheet.Canvas.Ellipse({1, 2, 18, 17});
        } else {
            sheet.Canvas.Pen.Style = psClear;
            sheet.Canvas.Polygon(star);
        }
        for (int y = 0; y < 20; y++)
            for (int x = 0; x < 20; x++)
                ASSERT_EQ(sheet.Canvas.Pixel(x, y) == clRed, shape.contains(QPoint(x, y))) << x << ", " << y;
    }
    EXPECT_TRUE(PolygonRegion(star).contains(QPoint(10, 10))); // the middle, too
}

TEST(DeviceContext, ClipRegionIsState) {
    TSheet sheet(50, 50);
    TDeviceContext child(sheet.Surface, {10, 10}, QRegion(0, 0, 30, 30));
    TCanvas canvas(child);
    EXPECT_EQ(child.ClipRegion(), QRegion(0, 0, 107374182, 107374182));

    child.ExcludeClipRect({10, 10, 20, 20});
    canvas.Brush.SetColor(clRed);
    canvas.FillRect({-10, -10, 100, 100});
    for (const auto& [x, y, color] : {std::tuple(9, 9, clWhite),
                                      {10, 10, clRed},
                                      {19, 19, clRed},
                                      {20, 20, clWhite},
                                      {29, 29, clWhite},
                                      {30, 30, clRed},
                                      {39, 39, clRed},
                                      {40, 40, clWhite}})
        EXPECT_EQ(sheet.Canvas.Pixel(x, y), color) << x << ", " << y;
    EXPECT_FALSE(child.RectVisible({10, 10, 20, 20}));
    EXPECT_TRUE(child.RectVisible({10, 10, 21, 20}));
}

TEST(DeviceContext, RectanglesMoveWithTheOriginAndRegionsDoNot) {
    TSheet sheet(50, 50);
    TDeviceContext& context = sheet.Context;
    const int saved = context.Save();
    context.SetWindowOrigin({-20, -20});
    context.IntersectClipRect({0, 0, 10, 10});
    EXPECT_EQ(context.ClipRegion(), QRegion(20, 20, 10, 10));
    context.Save();
    context.SelectClipRegion(QRegion(0, 0, 1, 1));
    EXPECT_FALSE(context.RectVisible({0, 0, 10, 10}));
    context.Restore(saved);
    EXPECT_EQ(context.WindowOrigin(), TPoint());
    EXPECT_TRUE(context.RectVisible({45, 45, 60, 60}));
}

TEST(DeviceContext, PainterKeepsTheLimits) {
    TSheet sheet(20, 20);
    TDeviceContext child(sheet.Surface, {5, 5}, QRegion(0, 0, 10, 10));
    child.ExcludeClipRect({0, 0, 10, 5});
    child.Painter({0, 0, 5, 10})->fillRect(0, 0, 20, 20, Qt::red);
    EXPECT_EQ(sheet.Surface.Touched, QRegion(5, 10, 5, 5));
    child.IntersectClipRect({0, 0, 0, 0});
    child.Painter()->fillRect(0, 0, 20, 20, Qt::red);
    for (int y = 0; y < 20; y++)
        for (int x = 0; x < 20; x++)
            ASSERT_EQ(sheet.Canvas.Pixel(x, y) == clRed, QRect(5, 10, 5, 5).contains(x, y)) << x << ", " << y;
    ScreenCanvas().FillRect({0, 0, 10, 10});
    ScreenCanvas().Context().Painter()->fillRect(0, 0, 1, 1, Qt::red);
}
