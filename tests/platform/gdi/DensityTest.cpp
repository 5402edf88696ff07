#include "Bitmap.h"
#include "Canvas.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

constexpr int Size = 40;

using TDrawing = std::function<void(TCanvas&)>;

QImage Drawn(const TDrawing& draw, int density) {
    TSurface surface{QImage(Size * density, Size * density, QImage::Format_RGB32), {}, density};
    surface.Image.fill(Qt::white);
    TDeviceContext context(surface, {3, 2}, QRegion(0, 0, Size - 5, Size - 4));
    TCanvas canvas(context);
    draw(canvas);
    EXPECT_FALSE(surface.Touched.isEmpty());
    EXPECT_TRUE((surface.Touched - surface.Area()).isEmpty());
    return surface.Image;
}

bool LiesInside(const QImage& picture, int x, int y) { // of one colour
    for (int dy = -1; dy <= 1; ++dy)
        for (int dx = -1; dx <= 1; ++dx)
            if (!picture.valid(x + dx, y + dy) || picture.pixel(x + dx, y + dy) != picture.pixel(x, y))
                return false;
    return true;
}

QImage Dots() {
    QImage dots(4, 4, QImage::Format_RGB32);
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 4; ++x)
            dots.setPixel(x, y, 0xFF000000u | QRgb(x * 60) << 16 | QRgb(y * 60));
    return dots;
}

const struct {
    const char* Name;
    TDrawing Draw;
    bool Straight = true; // else only what lies inside is the same
} Drawings[] = {
    {"areas",
     [](TCanvas& c) {
         c.Brush.SetColor(clRed), c.FillRect({3, 3, 20, 9}), c.SetPixel(30, 30, clBlue);
     }},
    {"frames",
     [](TCanvas& c) {
         c.Brush.SetColor(clRed), c.FrameRect({3, 3, 20, 9}), c.DrawFocusRect({5, 12, 25, 30});
     }},
    {"inverted",
     [](TCanvas& c) {
         c.InvertRect({-5, 3, 20, 90});
     }},
    {"lines",
     [](TCanvas& c) {
         c.Polyline({{2, 2}, {20, 2}, {20, 25}, {5, 25}, {5, 9}});
     }},
    {"wide lines",
     [](TCanvas& c) {
         c.Pen.Width = 3, c.Polyline({{4, 4}, {20, 4}, {20, 25}, {5, 25}});
     }},
    {"even lines",
     [](TCanvas& c) {
         c.Pen.Width = 4, c.Polyline({{4, 4}, {20, 4}, {20, 25}, {5, 25}});
     }},
    {"dashes",
     [](TCanvas& c) {
         c.Pen.Style = psDashDot, c.Polyline({{1, 1}, {30, 1}, {30, 30}});
     }},
    {"rectangles",
     [](TCanvas& c) {
         c.Pen.Width = 3, c.Pen.Mode = pmXor, c.Pen.Color = clRed, c.Rectangle({4, 4, 30, 20});
     }},
    {"hatches",
     [](TCanvas& c) {
         c.Brush.SetStyle(bsCross), c.FillRect({0, 0, 30, 30});
     }},
    {"patterns",
     [](TCanvas& c) {
         c.Brush.SetPattern(Dots()), c.FillRect({1, 1, 30, 30});
     }},
    {"text", [](TCanvas& c) { c.Font().SetStyle(fsUnderline), c.TextOut(3, 3, "ab"); }},
    {"stretched pictures",
     [](TCanvas& c) {
         c.DrawImage({1, 1, 29, 17}, Dots(), {0, 0, 4, 4}, TRasterOp::Copy);
     }},
    {"mixed pictures",
     [](TCanvas& c) {
         c.DrawImage({9, 9, 5, 13}, Dots(), {0, 0, 4, 4}, TRasterOp::Xor);
     }},
    {"copies",
     [](TCanvas& c) {
         c.InvertRect({2, 2, 9, 9}), c.CopyRect({5, 5, 25, 25}, c, {0, 0, 20, 20});
     }},
    {"ellipses",
     [](TCanvas& c) {
         c.Pen.Width = 3, c.Brush.SetColor(clRed), c.Ellipse({2, 2, 30, 25});
     },
     false},
    {"corners",
     [](TCanvas& c) {
         c.Brush.SetColor(clRed), c.RoundRect({2, 2, 30, 25}, 9, 9);
     },
     false},
    {"slopes",
     [](TCanvas& c) {
         c.Pen.Width = 6, c.Polyline({{3, 3}, {30, 14}, {9, 30}});
     },
     false},
    {"polygons",
     [](TCanvas& c) {
         c.Brush.SetColor(clRed), c.Polygon({{3, 3}, {30, 14}, {9, 30}});
     },
     false},
};

} // namespace

TEST(Density, ShapesCoverThePixelsOfTheirPoints) {
    for (const auto& drawing : Drawings) {
        const QImage plain = Drawn(drawing.Draw, 1);
        for (const int density : {2, 3}) {
            const QImage fine = Drawn(drawing.Draw, density);
            int wrong = 0;
            for (int y = 0; y < fine.height(); ++y)
                for (int x = 0; x < fine.width(); ++x)
                    if (drawing.Straight || LiesInside(plain, x / density, y / density))
                        wrong += fine.pixel(x, y) != plain.pixel(x / density, y / density);
            EXPECT_EQ(wrong, 0) << drawing.Name << " with " << density;
        }
    }
}

TEST(Density, SlopesAndCurvesShowFinerSteps) {
    const QImage fine = Drawn([](TCanvas& c) { c.Polygon({{0, 0}, {30, 0}, {0, 30}}); }, 2);
    int halves = 0;
    for (int point = 0; point < 30; ++point)
        halves += fine.pixel(2 * point, 40) != fine.pixel(2 * point + 1, 40);
    EXPECT_GT(halves, 0);
}

// A picture that is larger than what is kept is made only where it is seen, and nobody can tell.
TEST(Density, PicturesAreSmoothedWithoutSeams) {
    const auto shades = [](int width) {
        QImage image(width, 40, QImage::Format_RGB32);
        for (int y = 0; y < 40; ++y)
            for (int x = 0; x < width; ++x)
                image.setPixel(x, y, qRgb(x % 256, 0, 6 * y));
        return image;
    };
    const auto drawn = [](const QImage& image) {
        return Drawn(
            [&](TCanvas& c) {
                c.DrawImage(TRect::Bounds(-300, 0, image.width(), 40), image, image.rect(), TRasterOp::Copy);
            },
            2);
    };
    const QImage small = drawn(shades(1000)), large = drawn(shades(100'000));
    int difference = 0;
    for (int y = 4; y < small.height() - 4; ++y)
        for (int x = 6; x < small.width() - 4; ++x) {
            difference = std::max(difference, std::abs(qRed(small.pixel(x, y)) - qRed(large.pixel(x, y))));
            difference = std::max(difference, std::abs(qBlue(small.pixel(x, y)) - qBlue(large.pixel(x, y))));
        }
    EXPECT_LE(difference, 1);
}

TEST(Density, BitmapsToPaintAreFineUntilTheirPixelsAreAskedFor) {
    SetScreenDensity(2);
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSizeToPaint(20, 10);
    SetScreenDensity(1);
    bitmap->Canvas().Polygon({{0, 0}, {20, 0}, {0, 10}});
    EXPECT_EQ(QSize(bitmap->Width(), bitmap->Height()), QSize(20, 10));
    EXPECT_EQ(bitmap->FineImage().size(), QSize(40, 20));

    const auto show = [&](TCanvas& c) { c.Draw(0, 0, *bitmap); };
    const QImage shown = Drawn(show, 2);
    EXPECT_EQ(shown.copy(6, 4, 40, 20), bitmap->FineImage().convertToFormat(QImage::Format_RGB32));
    EXPECT_EQ(bitmap->Image().size(), QSize(20, 10));
    EXPECT_EQ(bitmap->FineImage().size(), QSize(20, 10));
    EXPECT_NE(Drawn(show, 2), shown);
}

TEST(Density, DrawingsKeepTheirColoursAndGetFinerSteps) {
    QImage arrow(6, 6, QImage::Format_RGB32);
    for (int y = 0; y < 6; ++y)
        for (int x = 0; x < 6; ++x)
            arrow.setPixel(x, y, x <= y ? 0xFF000000 : 0xFFFFFFFF);
    const QImage fine = Drawn(
                            [&](TCanvas& c) {
                                c.DrawImage({0, 0, 6, 6}, arrow, arrow.rect(), TRasterOp::Copy);
                            },
                            2)
                            .copy(6, 4, 12, 12);
    for (int y = 2; y < 10; ++y)
        for (int x = 2; x < 10; ++x)
            EXPECT_EQ(fine.pixel(x, y), x <= y + 1 ? 0xFF000000 : 0xFFFFFFFF) << x << ", " << y;
}
