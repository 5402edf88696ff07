#include "Pictures.h"
#include "Exceptions.h"
#include "FileNames.h"
#include "Icons.h"
#include "ImageLists.h"
#include "Jpeg.h"
#include "Metafile.h"

#include <QBuffer>
#include <QImageReader>
#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <optional>

namespace {

QByteArray FileOf(int width, int height, const char* format) {
    QImage image(width, height, QImage::Format_RGB32);
    image.fill(qRgb(200, 40, 40));
    QBuffer buffer;
    image.save(&buffer, format);
    return buffer.data();
}

// Two pictures, the larger one second.
QByteArray IconFile() {
    const QByteArray small = FileOf(16, 16, "png"), large = FileOf(32, 32, "png");
    TMemoryStream file;
    file.WriteBytes(QByteArray("\0\0\1\0\2\0", 6));
    for (const auto& [side, size, start] :
         {std::tuple(16, small.size(), 38), {32, large.size(), 38 + small.size()}}) {
        file.WriteBytes(QByteArray(2, char(side)));
        file.WriteBytes(QByteArray("\0\0\1\0\x20\0", 6));
        file.WriteValue(quint32(size));
        file.WriteValue(quint32(start));
    }
    file.WriteBytes(small);
    file.WriteBytes(large);
    return file.Content();
}

QByteArray MetafileFile() {
    TMemoryStream file;
    file.WriteBytes(QByteArray("\xD7\xCD\xC6\x9A\0\0", 6));
    for (const int value : {-720, 0, 720, 1440, 1440})
        file.WriteValue(quint16(value));
    return file.Content();
}

} // namespace

TEST(Picture, TellsTheKindByTheContentAndSavesTheSameBytes) {
    const struct {
        QByteArray File;
        ClassOf<TGraphic> GraphicClass;
        int Width, Height;
    } cases[] = {
        {FileOf(7, 5, "bmp"), ClassOf<TGraphic>::Of<TBitmap>(), 7, 5},
        {FileOf(7, 5, "png"), ClassOf<TGraphic>::Of<TBitmap>(), 7, 5},
        {FileOf(7, 5, "jpeg"), ClassOf<TGraphic>::Of<TJPEGImage>(), 7, 5},
        {IconFile(), ClassOf<TGraphic>::Of<TIcon>(), 32, 32},
        {MetafileFile(), ClassOf<TGraphic>::Of<TMetafile>(), 96, 96},
    };
    for (const auto& [file, graphicClass, width, height] : cases) {
        SCOPED_TRACE(graphicClass.Name().toStdString());
        const auto first = NewOwned<TPicture>(), picture = NewOwned<TPicture>();
        first->LoadFromBytes(file);
        picture->Assign(first.get());
        EXPECT_NE(picture->Graphic(), first->Graphic());
        EXPECT_EQ(ClassOf<TGraphic>::Of(picture->Graphic()), graphicClass);
        EXPECT_EQ(picture->Width(), width);
        EXPECT_EQ(picture->Height(), height);
        EXPECT_EQ(picture->Graphic()->SaveToBytes(), file);
        EXPECT_THROW(picture->LoadFromBytes(file.first(8)), EInvalidGraphic);
        EXPECT_EQ(picture->Width(), width);
    }
}

TEST(Picture, ReadsAndWritesFilesByTheirExtension) {
    RegisterStandardPictures();
    const QTemporaryDir folder;
    const auto picture = NewOwned<TPicture>();
    int changes = 0;
    picture->OnChange = [&changes](QObject*) { ++changes; };
    picture->Bitmap()->SetSize(3, 2);
    EXPECT_EQ(changes, 2);
    picture->SaveToFile(folder.filePath("a.BMP"));

    const auto copy = NewOwned<TPicture>();
    copy->LoadFromFile(folder.filePath("a.BMP"));
    EXPECT_EQ(copy->Width(), 3);
    EXPECT_THROW(copy->LoadFromFile(folder.filePath("a.xyz")), EInvalidGraphic);
    EXPECT_EQ(copy->Width(), 3);
    copy->SaveToFile(folder.filePath("b.png"));
    picture->LoadFromFile(folder.filePath("b.png"));
    picture->SaveToFile(folder.filePath("c.bmp"));
    EXPECT_EQ(QImageReader::imageFormat(folder.filePath("b.png")), "png");
    EXPECT_EQ(QImageReader::imageFormat(folder.filePath("c.bmp")), "bmp");
    copy->Assign(nullptr);
    EXPECT_TRUE(copy->Empty());

    EXPECT_EQ(GraphicFilter(ClassOf<TGraphic>::Of<TIcon>()), "Icons (*.ico)|*.ico");
    EXPECT_TRUE(GraphicFilter().startsWith("All (*.bmp;*.png;*.ico;*.jpg;*.jpeg;*.emf;*.wmf)|*.bmp;*.png;"));
    EXPECT_EQ(GraphicExtension(ClassOf<TGraphic>::Of<TJPEGImage>()), "jpg");
}

TEST(Picture, ReadsFilesAsWhatTheyAre) {
    RegisterStandardPictures();
    const QTemporaryDir folder;
    const QString name = folder.filePath("cat.jpg");
    const std::pair<QByteArray, ClassOf<TGraphic>> files[] = {
        {FileOf(7, 5, "png"), GraphicClassFor("png")},  {FileOf(7, 5, "bmp"), GraphicClassFor("bmp")},
        {FileOf(7, 5, "jpeg"), GraphicClassFor("jpg")}, {IconFile(), GraphicClassFor("ico")},
        {MetafileFile(), GraphicClassFor("wmf")},
    };
    const auto picture = NewOwned<TPicture>();
    for (const auto& [file, graphicClass] : files) {
        WriteWholeFile(name, file);
        picture->LoadFromFile(name);
        EXPECT_EQ(ClassOf<TGraphic>::Of(picture->Graphic()).Name(), graphicClass.Name());
    }
    WriteWholeFile(name, "Miau");
    EXPECT_THROW(picture->LoadFromFile(name), EInvalidGraphic);
}

TEST(Picture, ReadsPhotographsOfAnySizeThatIsAllowed) {
    const auto photograph = NewOwned<TJPEGImage>();
    photograph->LoadFromBytes(FileOf(8000, 4500, "jpeg"));
    EXPECT_EQ(photograph->Width(), 8000);
}

TEST(Picture, ConvertsBetweenBitmapsAndPhotographs) {
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->LoadFromBytes(FileOf(16, 16, "png"));
    const auto photograph = NewOwned<TJPEGImage>();
    photograph->Assign(bitmap.get());
    EXPECT_TRUE(photograph->SaveToBytes().startsWith("\xFF\xD8"));

    const auto back = NewOwned<TBitmap>();
    back->Assign(photograph.get());
    EXPECT_NEAR(qRed(back->Image().pixel(8, 8)), 200, 3);
    QImage clear(8, 8, QImage::Format_ARGB32);
    clear.fill(Qt::transparent);
    bitmap->SetImage(clear);
    photograph->Assign(bitmap.get());
    back->Assign(photograph.get());
    EXPECT_GT(qRed(back->Image().pixel(4, 4)), 250); // white paper
    const auto metafile = NewOwned<TMetafile>();
    metafile->LoadFromBytes(MetafileFile());
    EXPECT_THROW(back->Assign(metafile.get()), EConvertError);
}

TEST(ImageList, CutsAStripIntoImagesAndDrawsThemThroughTheirMask) {
    const auto strip = NewOwned<TBitmap>(), target = NewOwned<TBitmap>();
    strip->SetSize(8, 4);
    TCanvas& drawing = strip->Canvas();
    drawing.Brush.SetColor(clOlive);
    drawing.FillRect({0, 0, 8, 4});
    drawing.SetPixel(5, 1, clRed);
    drawing.SetPixel(6, 1, clWhite);

    TCustomImageList images(4, 4);
    EXPECT_EQ(images.AddMasked(*strip, clOlive), 0);
    EXPECT_EQ(images.Count(), 2);
    EXPECT_THROW(images.ReplaceMasked(2, *strip, clDefault), EListError);

    target->SetSize(5, 5);
    TCanvas& canvas = target->Canvas();
    canvas.Brush.SetColor(clBlue);
    canvas.FillRect({0, 0, 5, 5});
    images.Draw(canvas, 0, 0, 1);
    images.Draw(canvas, 0, 0, 2);
    EXPECT_EQ(canvas.Pixel(0, 0), clBlue);
    EXPECT_EQ(canvas.Pixel(1, 1), clRed);
    EXPECT_EQ(canvas.Pixel(2, 1), clWhite);

    canvas.FillRect({0, 0, 5, 5});
    images.Draw(canvas, 0, 0, 1, false);
    EXPECT_EQ(quint32(canvas.Pixel(1, 1)), ColorToRGB(clBtnShadow));
    EXPECT_EQ(quint32(canvas.Pixel(2, 2)), ColorToRGB(clBtnHighlight));
    EXPECT_EQ(canvas.Pixel(2, 1), clBlue);
}

TEST(ImageList, TellsItsLinksWhicheverGoesFirst) {
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(16, 16);
    TChangeLink first;
    std::optional<TChangeLink> second(std::in_place);
    int calls = 0;
    {
        auto images = std::make_unique<TCustomImageList>();
        first.SetList(images.get());
        second->SetList(images.get());
        first.OnChange = [&] {
            ++calls;
            second.reset();
        };
        second->OnChange = [&] { calls += 100; };
        images->Add(*bitmap);
        EXPECT_EQ(calls, 1);
        first.OnChange = [&] { images.reset(); };
        images->Clear();
    }
    EXPECT_EQ(first.List(), nullptr);
}
