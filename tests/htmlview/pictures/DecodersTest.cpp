#include "DitherUnit.h"
#include "HTMLGif2.h"
#include "HtmlGif1.h"
#include "ImageLoading.h"
#include "Pictures.h"
#include "PngImage1.h"

#include <QBuffer>
#include <gtest/gtest.h>

namespace {

QByteArray Hex(const char* digits) {
    return QByteArray::fromHex(digits);
}

// Red, green, blue, red: two bits for each pixel and three colours.
const char SmallPng[] = "89504e470d0a1a0a0000000d49484452000000040000000102030000008452e75e00000009504c5445ff"
                        "000000ff000000ff2d4acd8a"
                        "0000000a49444154789c63900000001a00192d88f4360000000049454e44ae426082";

QByteArray PngOf(const QImage& image) {
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    image.save(&file, "png");
    return file.data();
}

QString GifError(const char* hex) {
    try {
        TGif().LoadGif(Hex(hex));
    } catch (const EInvalidGraphicOperation& e) {
        return e.Message();
    }
    return {};
}

} // namespace

TEST(Decoders, PngOfTwoBitsKeepsItsColours) {
    const TPictureRef picture = ReadImageBytes(Hex(SmallPng));
    ASSERT_TRUE(picture);
    const QRgb expected[] = {qRgb(255, 0, 0), qRgb(0, 255, 0), qRgb(0, 0, 255), qRgb(255, 0, 0)};
    for (int x = 0; x < 4; ++x)
        EXPECT_EQ(expected[x], picture->Image.pixel(x, 0)) << x;
}

TEST(Decoders, HostilePicturesAreBroken) {
    const char* files[] = {
        "474946383961ffffffff810000ff000000ff000000ffffffff2c00000000010001000002024401003b",
        "47494638396100000000810000ff000000ff000000ffffffff2c00000000010001000002024401003b",
        "89504e470d0a1a0a0000000d494844527fffffff7fffffff08020000009bab9c310000000949444154789c63000000010001"
        "5eff7df"
        "90000000049454e44ae426082",
        // 4294967295 x 2147483649 pixels
        "89504e470d0a1a0a0000000d49484452ffffffff800000010802000000e96b81d20000000c49444154789c63606462060000"
        "0e0007d76fe4780000000049454e44ae426082",
    };
    for (const char* file : files)
        EXPECT_FALSE(ReadImageBytes(Hex(file))) << file;
}

TEST(Decoders, GifTellsWhatIsWrong) {
    EXPECT_EQ("TGif: Invalid GIF Signature Code", GifError("47494638386101000100000000"));
    EXPECT_EQ("TGif: No Image Description", GifError("47494638396101000100000000"));
    EXPECT_EQ("TGif: unknown extension: 00AB", GifError("4749463839610100010000000021ab"));
    EXPECT_EQ("TGif: Unknown Graphics Operation Code", GifError("4749463839610100010000000041"));
}

// What Qt writes, we read, in all its forms.
TEST(Decoders, ReadWhatOthersWrite) {
    QImage image(37, 23, QImage::Format_ARGB32);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            image.setPixel(x, y, qRgba(x * 6, y * 11, (x * y) % 256, 255 - x * 6));
    QImage palette(37, 23, QImage::Format_Indexed8); // each colour with its own opacity
    palette.setColorTable({qRgba(0, 200, 0, 255), qRgba(0, 200, 0, 100), qRgba(0, 200, 0, 0)});
    for (int y = 0; y < palette.height(); ++y)
        for (int x = 0; x < palette.width(); ++x)
            palette.setPixel(x, y, uint(x + y) % 3);
    QList<QImage> images{palette};
    for (const QImage::Format format :
         {QImage::Format_RGB32, QImage::Format_Indexed8, QImage::Format_Mono, QImage::Format_Grayscale8,
          QImage::Format_Grayscale16, QImage::Format_ARGB32, QImage::Format_RGBA64})
        images << image.convertToFormat(format);
    for (const QImage& written : images) {
        const QImage pixels = written.convertToFormat(QImage::Format_ARGB32_Premultiplied);
        const QImage read = ReadPng(PngOf(written)).convertToFormat(QImage::Format_ARGB32_Premultiplied);
        int farthest = 0;
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x)
                for (const int shift : {8, 24}) // green, and how much of it there is
                    farthest = std::max(farthest, std::abs(int(pixels.pixel(x, y) >> shift & 255) -
                                                           int(read.pixel(x, y) >> shift & 255)));
        EXPECT_LE(farthest, 2) << written.format(); // the file's gamma is not quite the screen's
    }
}

TEST(Decoders, PngComesBackAsItWasSaved) {
    TPNGImage image;
    image.LoadFromBytes(Hex(SmallPng));
    EXPECT_EQ(TPixelFormat::Bits4, image.PixelFormat());
    TPNGImage copy;
    copy.LoadFromBytes(image.SaveToBytes());
    EXPECT_EQ(image.Image().convertToFormat(QImage::Format_RGB32),
              copy.Image().convertToFormat(QImage::Format_RGB32));
}

TEST(Decoders, PngTellsOfEachPictureWhenItIsWhole) {
    TPNGImage image;
    QList<QRgb> told;
    image.OnChange = [&](QObject*) { told << image.Image().pixel(1, 1); };
    const QList<QRgb> colors{qRgb(255, 0, 0), qRgb(0, 0, 255)};
    for (const QRgb color : colors) {
        QImage written(2, 2, QImage::Format_RGB32);
        written.fill(color);
        image.LoadFromBytes(PngOf(written));
    }
    EXPECT_EQ(colors, told);
}

// 3 x 3, interlaced: the rows come as 0, 2, 1.
TEST(Decoders, InterlacedGifHasItsRowsInOrder) {
    QByteArray data = Hex("474946383961030003008100000000000000ffffffffff0000");
    data += Hex("2c00000000030003004002");
    // Codes of three bits: clear, 0 0 0, clear, 1 1 1, clear, 2 2 2, end
    const int codes[] = {4, 0, 0, 4, 0, 4, 1, 1, 4, 1, 4, 2, 2, 4, 2, 5};
    quint64 bits = 0;
    int count = 0;
    for (const int code : codes) {
        bits |= quint64(code) << count;
        count += 3;
    }
    QByteArray packed;
    for (int i = 0; i < (count + 7) / 8; ++i)
        packed += char(bits >> 8 * i);
    data += char(packed.size());
    data += packed + QByteArray(1, '\0') + ";";
    const auto gif = TGIFImage::Load(data);
    ASSERT_TRUE(gif);
    const QImage frame = gif->Frame(1);
    EXPECT_EQ(qRgb(0, 0, 0), frame.pixel(0, 0));
    EXPECT_EQ(qRgb(255, 255, 255), frame.pixel(0, 1));
    EXPECT_EQ(qRgb(0, 0, 255), frame.pixel(0, 2));
}

TEST(Decoders, PngTellsHowFarItIs) {
    RegisterPngPictures();
    const Owned<TGraphic> graphic(GraphicClassFor("PNG").New());
    auto* png = qobject_cast<TPNGImage*>(graphic.get());
    ASSERT_TRUE(png);
    QList<int> told;
    png->OnProgress = [&](QObject*, int percent, const TRect& added, const QString& text) {
        told << percent;
        EXPECT_EQ(QRect(0, 0, 4, 1), QRect(added));
        EXPECT_EQ("Drawing...", text);
    };
    png->LoadFromBytes(Hex(SmallPng));
    EXPECT_EQ(QList<int>({100}), told);
}

TEST(Dithering, TakesTheColoursOfThePalette) {
    QImage gray(40, 40, QImage::Format_RGB32);
    gray.fill(qRgb(128, 128, 128));
    EXPECT_EQ(qRgb(102, 102, 102), ReduceColors(gray, rmCube, TDitherMode::Nearest).pixel(7, 7));
    for (const TColorReduction reduction : {rmStock, rmCube, rmViewer, rmOptimized}) {
        const QImage dithered = ReduceColors(gray, reduction, TDitherMode::FloydSteinberg);
        int sum = 0;
        for (int y = 0; y < 40; ++y)
            for (int x = 0; x < 40; ++x)
                sum += qGreen(dithered.pixel(x, y));
        EXPECT_NEAR(128, sum / (40 * 40), 3) << reduction;
        EXPECT_EQ(40, ReduceColors(gray.copy(0, 0, 1, 40), reduction, TDitherMode::FloydSteinberg).height());
    }
    EXPECT_EQ(24, ReduceColors(gray, rmNone, TDitherMode::Nearest).depth());
    EXPECT_EQ(qRgb(255, 255, 255), ReduceColors(gray, TColorReduction(2), TDitherMode::Nearest).pixel(0, 0));
    EXPECT_TRUE(ReduceToScreenPalette({}, 8).isNull());
}

TEST(Dithering, HasThePaletteOfTheViewer) {
    const std::vector<QRgb> palette = MakeViewerPalette();
    ASSERT_EQ(256u, palette.size());
    const std::pair<size_t, QRgb> entries[] = {{10, qRgb(55, 55, 55)},     {11, qRgb(115, 55, 55)},
                                               {224, qRgb(235, 255, 255)}, {225, qRgb(135, 135, 135)},
                                               {244, qRgb(245, 245, 245)}, {245, qRgb(255, 255, 254)}};
    for (const auto& [index, color] : entries)
        EXPECT_EQ(color, palette[index]) << index;
}

TEST(Dithering, FindsTheColoursThatArePresent) {
    QImage image(3, 1, QImage::Format_RGB32);
    const QRgb colors[] = {qRgb(10, 20, 30), qRgb(200, 0, 0), qRgb(0, 0, 250)};
    for (int x = 0; x < 3; ++x)
        image.setPixel(x, 0, colors[x]);
    const std::vector<QRgb> three = OptimizedPalette(image, 3, 8, false);
    for (const QRgb color : colors)
        EXPECT_NE(three.end(), std::find(three.begin(), three.end(), color)) << color;
    EXPECT_EQ(std::vector<QRgb>({qRgb(70, 6, 93)}), OptimizedPalette(image, 1, 8, false));
}
