#include "Bitmap.h"
#include "Exceptions.h"

#include <QBuffer>
#include <gtest/gtest.h>

#include <ctime>

namespace {

QByteArray FileOf(const QImage& image, const char* format) {
    QBuffer buffer;
    image.save(&buffer, format);
    return buffer.data();
}

// Five pixels to a row, so that rows end in the middle of a byte and need filling up.
void DrawFlag(TBitmap& bitmap) {
    bitmap.SetSize(5, 3);
    bitmap.Canvas().SetPixel(0, 0, clBlack);
    bitmap.Canvas().SetPixel(4, 0, clRed);
    bitmap.Canvas().SetPixel(3, 2, clBlue);
}

} // namespace

TEST(Bitmap, SavesAndReadsEveryPixelFormat) {
    for (const TPixelFormat format :
         {TPixelFormat::Device, TPixelFormat::Bits1, TPixelFormat::Bits4, TPixelFormat::Bits8,
          TPixelFormat::Bits15, TPixelFormat::Bits16, TPixelFormat::Bits24, TPixelFormat::Bits32}) {
        SCOPED_TRACE(int(format));
        const auto bitmap = NewOwned<TBitmap>();
        bitmap->SetPixelFormat(format);
        DrawFlag(*bitmap);

        QImage(16, 16, QImage::Format_RGB32).fill(Qt::white); // leaves its traces in the memory
        const auto same = NewOwned<TBitmap>();
        same->SetPixelFormat(format);
        DrawFlag(*same);
        EXPECT_EQ(same->SaveToBytes(), bitmap->SaveToBytes());

        const auto copy = NewOwned<TBitmap>();
        copy->LoadFromBytes(bitmap->SaveToBytes());
        EXPECT_EQ(copy->PixelFormat(), format == TPixelFormat::Device ? TPixelFormat::Bits24 : format);
        EXPECT_EQ(copy->Image().convertToFormat(QImage::Format_RGB32),
                  bitmap->Image().convertToFormat(QImage::Format_RGB32));
        EXPECT_EQ(copy->Canvas().Pixel(0, 0), clBlack);
        EXPECT_EQ(copy->Canvas().Pixel(1, 0), clWhite);
        if (format != TPixelFormat::Bits1) {
            EXPECT_EQ(copy->Canvas().Pixel(4, 0), clRed);
            EXPECT_EQ(copy->Canvas().Pixel(3, 2), clBlue);
        }
    }
}

TEST(Bitmap, ShowsWhatIsWrittenToItsScanLines) {
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(3, 2);
    bitmap->SetPixelFormat(TPixelFormat::Bits24);
    uchar* row = bitmap->ScanLine(1);
    row[3] = 0xFF; // blue comes first
    row[4] = row[5] = 0;
    EXPECT_EQ(bitmap->Canvas().Pixel(1, 1), clBlue);

    bitmap->SetPixelFormat(TPixelFormat::Bits4);
    bitmap->SetPalette({qRgb(0, 0, 0), qRgb(255, 0, 0), qRgb(255, 255, 255)});
    bitmap->ScanLine(0)[0] = 0x12;
    bitmap->ScanLine(0)[1] = 0xF0; // an index without a colour
    EXPECT_EQ(bitmap->Canvas().Pixel(0, 0), clRed);
    EXPECT_EQ(bitmap->Canvas().Pixel(1, 0), clWhite);
    EXPECT_EQ(bitmap->Canvas().Pixel(2, 0), clBlack);

    bitmap->SetPalette({qRgb(0, 0, 0), qRgb(0, 0, 255), qRgb(255, 255, 255)});
    EXPECT_EQ(bitmap->Canvas().Pixel(0, 0), clBlue);
    EXPECT_THROW(bitmap->ScanLine(2), EInvalidGraphicOperation);
}

TEST(Bitmap, SavesTheBytesItWasReadFromUntilItIsChanged) {
    QImage image(4, 4, QImage::Format_ARGB32);
    image.fill(qRgba(255, 0, 0, 128));
    const QByteArray file = FileOf(image, "png");
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->LoadFromBytes(file);
    bitmap->SetTransparent(true);
    EXPECT_EQ(bitmap->SaveToBytes(), file);

    const auto copy = NewOwned<TBitmap>();
    copy->Assign(bitmap.get());
    copy->Canvas().SetPixel(0, 0, clBlue);
    EXPECT_EQ(bitmap->SaveToBytes(), file);
    const auto changed = NewOwned<TBitmap>();
    changed->LoadFromBytes(copy->SaveToBytes());
    EXPECT_EQ(changed->Image().pixel(0, 0), qRgb(0, 0, 255));
    EXPECT_EQ(qAlpha(changed->Image().pixel(1, 0)), 128);
}

TEST(Bitmap, SavesItsFileThoughItIsShownInMorePixels) {
    QImage image(4, 4, QImage::Format_RGB32);
    image.fill(Qt::red);
    const QByteArray file = FileOf(image, "png");
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->LoadFromBytes(file);
    bitmap->SetFineImage(image.scaled(8, 8));
    EXPECT_EQ(bitmap->FineImage().width(), 8);
    EXPECT_EQ(bitmap->SaveToBytes(), file);
    EXPECT_EQ(bitmap->Image().width(), 4); // from now on it has no more
    EXPECT_EQ(bitmap->SaveToBytes(), file);
    bitmap->Canvas().SetPixel(0, 0, clBlue);
    EXPECT_NE(bitmap->SaveToBytes(), file);
}

TEST(Bitmap, KeepsTheOldPictureWhenAFileIsDamaged) {
    QImage image(100, 100, QImage::Format_RGB32);
    for (int i = 0; i < 100 * 100; ++i)
        image.setPixel(i % 100, i / 100, qRgb(i, i / 3, i * 7)); // does not compress to nothing
    const QByteArray bmp = FileOf(image, "bmp"), png = FileOf(image, "png");
    const auto with = [](QByteArray file, int place, const QByteArray& bytes) {
        return file.replace(place, bytes.size(), bytes);
    };
    const QByteArray hugeSide("\xFF\xFF\xFF\x7F", 4);
    const struct {
        const char* What;
        QByteArray File;
    } cases[] = {
        {"empty", {}},
        {"text", "no picture at all"},
        {"bmp, cut in its header", bmp.first(20)},
        {"bmp, cut in its last row", bmp.chopped(10)},
        {"bmp, more rows than bytes", with(bmp, 22, QByteArray("\xE8\x03\0\0", 4))},
        {"bmp, lowest height", with(bmp, 22, QByteArray("\0\0\0\x80", 4))},
        {"bmp, huge", with(with(bmp, 18, hugeSide), 22, hugeSide)},
        {"bmp, 7 bits", with(bmp, 28, QByteArray("\7\0", 2))},
        {"png, cut", png.first(png.size() / 2)},
        {"png, huge", FileOf(QImage(8001, 8000, QImage::Format_Mono), "png")},
        {"png, a text of 2 GB", QByteArray(png).insert(33, "\x7F\xFF\xFF\xFFiTXt")},
    };
    for (const auto& [what, file] : cases) {
        SCOPED_TRACE(what);
        const auto bitmap = NewOwned<TBitmap>();
        DrawFlag(*bitmap);
        int changes = 0;
        bitmap->OnChange = [&changes](QObject*) { ++changes; };
        const std::clock_t start = std::clock(); // of the processor's time, whatever else the machine does
        EXPECT_THROW(bitmap->LoadFromBytes(file), EInvalidGraphic);
        EXPECT_LT(std::clock() - start, 5 * CLOCKS_PER_SEC); // none is spent on what isn't there
        EXPECT_EQ(bitmap->Width(), 5);
        EXPECT_EQ(bitmap->Canvas().Pixel(4, 0), clRed);
        EXPECT_EQ(changes, 0);
    }
}

TEST(Bitmap, GrowsInWhiteAndRefusesWhatIsTooLarge) {
    const auto bitmap = NewOwned<TBitmap>();
    DrawFlag(*bitmap);
    bitmap->SetSize(6, 2);
    EXPECT_EQ(bitmap->Canvas().Pixel(4, 0), clRed);
    EXPECT_EQ(bitmap->Canvas().Pixel(5, 1), clWhite);
    EXPECT_THROW(bitmap->SetSize(8001, 8000), EOutOfResources);
    EXPECT_THROW(bitmap->SetSize(-1, 1), EInvalidGraphicOperation);
    EXPECT_EQ(bitmap->Width(), 6);
    bitmap->SetSize(0, 0);
    EXPECT_TRUE(bitmap->Empty());
    EXPECT_THROW(bitmap->SaveToBytes(), EInvalidGraphicOperation);
}

TEST(Bitmap, LeavesOutItsTransparentColourAndBlendsItsAlpha) {
    const auto target = NewOwned<TBitmap>();
    const auto drawnOnGreen = [&target](const TBitmap& bitmap, int x, int y) {
        target->SetSize(5, 3);
        target->Canvas().Brush.SetColor(clLime);
        target->Canvas().FillRect({0, 0, 5, 3});
        target->Canvas().Draw(0, 0, bitmap);
        return target->Canvas().Pixel(x, y);
    };

    const auto flag = NewOwned<TBitmap>();
    DrawFlag(*flag);
    EXPECT_EQ(drawnOnGreen(*flag, 1, 0), clWhite);
    flag->SetTransparent(true); // white, as at the bottom left
    EXPECT_EQ(drawnOnGreen(*flag, 1, 0), clLime);
    EXPECT_EQ(drawnOnGreen(*flag, 4, 0), clRed);
    flag->Canvas().SetPixel(2, 0, clBlue);
    EXPECT_EQ(drawnOnGreen(*flag, 2, 0), clBlue);
    flag->ScanLine(0)[2 * 4 + 1] = 0xFF; // green
    EXPECT_EQ(drawnOnGreen(*flag, 2, 0), clAqua);
    flag->SetTransparentColor(clRed);
    EXPECT_EQ(drawnOnGreen(*flag, 1, 0), clWhite);
    EXPECT_EQ(drawnOnGreen(*flag, 4, 0), clLime);
    const auto mask = NewOwned<TBitmap>();
    mask->SetImage(flag->Mask());
    EXPECT_TRUE(mask->Monochrome());
    EXPECT_EQ(mask->Canvas().Pixel(4, 0), clWhite);
    EXPECT_EQ(mask->Canvas().Pixel(1, 0), clBlack);

    QImage glass(5, 3, QImage::Format_ARGB32);
    glass.fill(qRgba(255, 0, 0, 128));
    glass.setPixel(0, 2, 0);
    glass.setPixel(1, 0, qRgb(0, 0, 0));
    flag->LoadFromBytes(FileOf(glass, "png"));
    flag->SetTransparentColor(clDefault);
    EXPECT_EQ(drawnOnGreen(*flag, 0, 0), RGB(128, 127, 0));
    EXPECT_EQ(drawnOnGreen(*flag, 0, 2), clLime);
    EXPECT_EQ(drawnOnGreen(*flag, 1, 0), clBlack); // though the clear corner has no colour either
}

TEST(Bitmap, StretchesByTheNearestPixelOrSmoothly) {
    const auto bitmap = NewOwned<TBitmap>(), target = NewOwned<TBitmap>();
    bitmap->SetSize(2, 1);
    bitmap->Canvas().SetPixel(0, 0, clBlack);
    target->SetSize(8, 1);
    target->Canvas().StretchDraw({0, 0, 8, 1}, *bitmap);
    EXPECT_EQ(target->Canvas().Pixel(3, 0), clBlack);
    EXPECT_EQ(target->Canvas().Pixel(4, 0), clWhite);
    bitmap->SmoothStretch = true;
    target->Canvas().StretchDraw({0, 0, 8, 1}, *bitmap);
    EXPECT_LT(target->Canvas().Pixel(3, 0), target->Canvas().Pixel(4, 0));
    EXPECT_NE(target->Canvas().Pixel(4, 0), clWhite);
}

TEST(Bitmap, TurnsMonochromeByTheColourOfItsBrush) {
    const auto bitmap = NewOwned<TBitmap>();
    DrawFlag(*bitmap);
    bitmap->Canvas().Brush.SetColor(clRed);
    bitmap->SetMonochrome(true);
    EXPECT_EQ(bitmap->Image().depth(), 1);
    EXPECT_EQ(bitmap->Canvas().Pixel(4, 0), clWhite);
    EXPECT_EQ(bitmap->Canvas().Pixel(1, 0), clBlack);
}
