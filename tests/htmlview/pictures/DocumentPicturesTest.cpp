#include "Backgrounds.h"
#include "Bitmap.h"
#include "BorderDrawing.h"
#include "FileNames.h"
#include "ImageMaps.h"
#include "ViewerForm.h"

#include <QBuffer>
#include <QTemporaryDir>

namespace {

QByteArray FileOf(const QImage& image, const char* format) {
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    image.save(&file, format, 100);
    return file.data();
}

QImage Plain(int width, int height, QRgb color) {
    QImage image(width, height, QImage::Format_RGB32);
    image.fill(color);
    return image;
}

// Two frames of one pixel, red and green. Each code has three bits: clear, the colour, end.
const QByteArray Blinking = QByteArray::fromHex("474946383961010001008100"
                                                "00ff000000ff000000ffffffff"
                                                "21f90400050000"
                                                "00"
                                                "2c0000000001000100000202440100"
                                                "21f90400050000"
                                                "00"
                                                "2c00000000010001000002024c0100"
                                                "3b");

class Pictures : public ViewerTest {
protected:
    Pictures() {
        View.OnImageRequest = [this](QObject*, const QString& src, TMemoryStream*& stream) {
            Asked << src;
            Stream = TMemoryStream(Files.value(src));
            stream = &Stream;
        };
        View.MarginWidth = View.MarginHeight = 0;
        View.SetDefBackground(clWhite);
    }

    void Show(const QString& source) {
        View.LoadFromString(source, {});
        desktop.Process();
    }
    QColor Pixel(int x, int y) { // of the document's top
        return desktop.Picture(Form->Handle()).pixelColor(x + 1, y + 1);
    }

    QMap<QString, QByteArray> Files;
    QStringList Asked;
    TMemoryStream Stream;
};

} // namespace

TEST_F(Pictures, StayForSomeLoadsAfterTheirLastUse) {
    View.SetImageCacheCount(2);
    Files["a.png"] = FileOf(Plain(5, 5, qRgb(0, 0, 255)), "png");
    Show("<IMG SRC=a.png><IMG SRC=' a.png '>");
    EXPECT_EQ(QStringList({"a.png"}), Asked);
    for (const int loads : {1, 2}) { // the one that asks again counts, too
        for (int i = 0; i < loads; ++i)
            Show("none");
        Show("<IMG SRC=a.png>");
        EXPECT_EQ(loads, Asked.size());
    }
}

// The same picture is asked for with its corner's colour as transparent and without, in both orders.
TEST_F(Pictures, AreTransparentOnlyWhereThatIsAskedFor) {
    QImage image = Plain(10, 10, qRgb(255, 0, 0));
    image.setPixel(9, 0, qRgb(0, 0, 255));
    Files["a.png"] = FileOf(image, "png");
    Files["a.jpg"] = FileOf(Plain(10, 10, qRgb(255, 0, 0)), "jpeg");
    for (int i = 0; i < 2; ++i) {
        Show("<IMG SRC=a.png TRANSP>");
        EXPECT_EQ(QColor(Qt::white), Pixel(2, 5)) << i;
        EXPECT_EQ(QColor(Qt::blue), Pixel(9, 0)) << i;
        Show("<IMG SRC=a.png>");
        EXPECT_EQ(QColor(Qt::red), Pixel(2, 5)) << i;
        Show("<IMG SRC=a.jpg TRANSP>"); // which can't have such places
        EXPECT_GT(Pixel(2, 5).red(), 250) << i;
        EXPECT_LT(Pixel(2, 5).green(), 5) << i;
    }
}

TEST_F(Pictures, ShowWhatLiesBehind) {
    QImage image(10, 10, QImage::Format_ARGB32);
    image.fill(qRgba(255, 0, 0, 128));
    Files["a.png"] = FileOf(image, "png");
    Files["small.gif"] = QByteArray::fromHex("47494638396109000900810000ff000000ff000000ffffffff" // 9 x 9
                                             "2c0000000001000100000202440100" // of which it has one pixel
                                             "3b");
    Show("<IMG SRC=a.png>");
    EXPECT_EQ(QColor(255, 127, 127), Pixel(5, 5));
    Show("<IMG SRC=small.gif>");
    EXPECT_EQ(QColor(Qt::red), Pixel(0, 0));
    EXPECT_EQ(QColor(Qt::white), Pixel(5, 5));
}

TEST_F(Pictures, AreThoseInTheirFiles) {
    const QTemporaryDir folder;
    View.OnImageRequest = nullptr;
    const auto write = [&](const char* name, QRgb color, int age) {
        Plain(10, 10, color).save(folder.filePath(name));
        QFile file(folder.filePath(name));
        ASSERT_TRUE(file.open(QFile::ReadWrite));
        file.setFileTime(QDateTime::currentDateTime().addDays(-age), QFile::FileModificationTime);
    };
    const QString page = QStringLiteral("<IMG SRC='%1'><IMG SRC='%2'>")
                             .arg(folder.filePath("ah.png"), folder.filePath("Ah.png"));
    write("ah.png", qRgb(255, 0, 0), 3);
    write("Ah.png", qRgb(0, 0, 255), 3);
    Show(page);
    EXPECT_EQ(QColor(Qt::red), Pixel(5, 5));
    EXPECT_EQ(QColor(Qt::blue), Pixel(15, 5));
    write("ah.png", qRgb(255, 255, 0), 2);
    Show(page);
    EXPECT_EQ(QColor(Qt::yellow), Pixel(5, 5));
    EXPECT_EQ(QColor(Qt::blue), Pixel(15, 5));
}

TEST_F(Pictures, ComeFromTheFolderThatStandsForTheServer) {
    const QTemporaryDir folder;
    View.OnImageRequest = nullptr;
    View.SetServerRoot(folder.path());
    Plain(10, 10, qRgb(0, 0, 255)).save(folder.filePath("a.png"));
    WriteWholeFile(folder.filePath("s.css"),
                   ".near {background: url(a.png)} .root {background: url(/a.png)}");
    for (const char* html : {"<IMG SRC=/a.png>", "<DIV CLASS=near>x</DIV>", "<DIV CLASS=root>x</DIV>"}) {
        Show(QStringLiteral("<LINK REL=stylesheet HREF=/s.css>") + html);
        EXPECT_EQ(QColor(Qt::blue), Pixel(0, 0)) << html;
    }
}

TEST_F(Pictures, MoveWhileTheyAreSeen) {
    Files["a.gif"] = Blinking;
    Show("<IMG SRC=a.gif WIDTH=10 HEIGHT=10><IMG SRC=a.gif WIDTH=10 HEIGHT=10>" +
         QStringLiteral("<BR>x").repeated(20));
    EXPECT_EQ(QColor(Qt::red), Pixel(5, 5));
    desktop.Wait(100);
    EXPECT_EQ(QColor(Qt::green).green() > 0, Pixel(5, 5).green() > 200);
    EXPECT_EQ(Pixel(5, 5), Pixel(15, 5)) << "both go on";

    Show("<IMG SRC=a.gif WIDTH=10 HEIGHT=10>" + QStringLiteral("<BR>x").repeated(20));
    View.ScrollTo(150);
    desktop.Wait(500);
    View.ScrollTo(0);
    desktop.Process();
    EXPECT_EQ(QColor(Qt::red), Pixel(5, 5)) << "it waited";
}

TEST_F(Pictures, MayMoveOnlyUnderTheMouse) {
    const QByteArray frames = Blinking.sliced(25).chopped(1);
    Files["a.gif"] = Blinking.first(25) + frames + frames + ";";
    Show("<IMG SRC=a.gif ACTIVE WIDTH=20 HEIGHT=20>");
    desktop.Wait(1000);
    EXPECT_EQ(QColor(Qt::red), Pixel(5, 5));
    desktop.MoveTo(View.Handle(), {5, 5});
    desktop.Wait(1000);
    EXPECT_EQ(QColor(0, 255, 0), Pixel(5, 5)) << "the last frame";
}

TEST_F(Pictures, HaveTheSizesThatPagesGiveThem) {
    Files["a.png"] = FileOf(Plain(40, 40, qRgb(0, 0, 255)), "png");
    Files["empty.gif"] = QByteArray::fromHex("47494638396100000000810000ff000000ff000000ffffffff"
                                             "2c00000000010001000002024401003b");
    const struct {
        const char* Attributes;
        int Height;
    } cases[] = {
        {"SRC=a.png", 40},
        {"SRC=a.png WIDTH=80", 80},
        {"SRC=a.png WIDTH=80 HEIGHT=30", 30},
        {"SRC=a.png WIDTH=20%", 59}, // of 298
        {"SRC=a.png WIDTH=150%", 40},
        {"SRC=a.png HEIGHT=150%", 40},
        {"SRC=a.png WIDTH=100px HEIGHT='100px'", 40},
        {"SRC=a.png VSPACE=-60", 120},
        {"SRC=empty.gif WIDTH=50", 24},
        {"SRC=broken.png", 24},
        {"SRC=broken.png WIDTH=60 HEIGHT=60", 60},
        {"SRC=a.png WIDTH=2147483647 HEIGHT=50", 50},
    };
    Show("<IMG SRC=a.png HEIGHT=100>");
    const int extra = View.MaxVertical() - 100;
    for (const auto& [attributes, height] : cases) {
        Show(QStringLiteral("<IMG %1>").arg(attributes));
        EXPECT_EQ(height + extra, View.MaxVertical()) << attributes;
    }
}

TEST_F(Pictures, LieBehindThePage) {
    QImage image = Plain(32, 32, qRgb(0, 0, 255));
    image.setPixel(0, 0, qRgb(255, 0, 0));
    Files["a.png"] = FileOf(image, "png");
    Show("<BODY BACKGROUND=a.png>" + QStringLiteral("<BR>").repeated(20));
    View.ScrollTo(50);
    desktop.Process();
    EXPECT_EQ(QColor(Qt::red), Pixel(32, 14));
    EXPECT_EQ(QColor(Qt::red), Pixel(64, 46));
    EXPECT_EQ(QColor(Qt::blue), Pixel(32, 15));
}

TEST(ImageMaps, TheFirstAreaThatHoldsAPointCounts) {
    const auto area = [](const QString& shape, const QString& coords, const QString& href) {
        TAttributeList attributes;
        attributes.Add({SymShape, QStringLiteral("SHAPE"), shape, 0});
        attributes.Add({SymCoords, QStringLiteral("COORDS"), coords, 0});
        if (!href.isEmpty())
            attributes.Add({SymHref, QStringLiteral("HREF"), href, 0});
        return attributes;
    };
    TMapItem map(QStringLiteral("m"));
    map.AddArea(area("circle", "5,5", "dropped"));
    map.AddArea(area("rect", "0,0,5,", "dropped, too"));
    map.AddArea(area("rect", "12,22,14,24", {})); // hides what lies below
    map.AddArea(area("Rectangle", "10, 20 30,40", "rect"));
    map.AddArea(area("CIRC", "100,100,10", "circle"));
    map.AddArea(area("poly", "200,0 220,0 200,20 7", "poly"));
    map.AddArea(area("rect", "60,60,50,50", "turned"));
    map.AddArea(area("rect", "300,0,2147483647,2147483647", "large"));
    const struct {
        TPoint Point;
        const char* Href;
    } cases[] = {{{10, 20}, "rect"}, {{30, 40}, "rect"},     {{31, 40}, ""},      {{13, 23}, ""},
                 {{5, 5}, ""},       {{100, 108}, "circle"}, {{92, 92}, ""},      {{205, 5}, "poly"},
                 {{215, 15}, ""},    {{400, 400}, "large"},  {{60, 50}, "turned"}};
    for (const auto& [point, href] : cases) {
        const auto hit = map.LinkAt(point);
        EXPECT_EQ(href, hit ? hit->Link.Url : QString()) << point.X << ", " << point.Y;
    }
    // The page isn't painted anew while the mouse stays in an area.
    EXPECT_EQ(map.LinkAt({10, 20})->Link.LinkNumber, map.LinkAt({30, 40})->Link.LinkNumber);
}

// Every pixel of the ring is painted, and none beside it, whatever the widths.
TEST(Borders, FillTheirRing) {
    const TRect outer{3, 3, 40, 30};
    for (const TBorderLine line : {blSolid, blInset, blOutset, blGroove, blRidge})
        for (const TRect& inner : {TRect{4, 4, 39, 29}, TRect{5, 5, 38, 28}, TRect{4, 6, 30, 29}}) {
            const auto sheet = NewOwned<TBitmap>();
            sheet->SetSize(50, 40);
            sheet->Canvas().Brush.SetColor(clWhite);
            sheet->Canvas().FillRect({0, 0, 50, 40});
            DrawBorder(sheet->Canvas(), outer, inner, TransparentColor,
                       {{line, line, line, line}, {clRed, clRed, clRed, clRed}});
            const QImage picture = sheet->Image();
            int wrong = 0;
            for (int y = 0; y < 40; ++y)
                for (int x = 0; x < 50; ++x)
                    wrong += (picture.pixelColor(x, y) != Qt::white) !=
                             (outer.Contains({x, y}) && !inner.Contains({x, y}));
            EXPECT_EQ(0, wrong) << line << ", " << inner.Left << ", " << inner.Right;
        }
}

TEST(Borders, DarkerColoursAreRounded) {
    EXPECT_EQ(RGB(144, 2, 4), DarkerColor(RGB(192, 2, 6)));
    EXPECT_EQ(RGB(8, 0, 0), DarkerColor(RGB(10, 0, 0)));
}

TEST(Backgrounds, ARegionHoldsAllOtherColours) {
    QImage image = Plain(5, 4, qRgb(255, 0, 0));
    EXPECT_TRUE(RegionFromBitmap(image, {}, clRed).isEmpty());
    for (const QPoint point : {QPoint(1, 1), QPoint(2, 1), QPoint(4, 3)})
        image.setPixel(point, qRgb(0, 0, 255));
    EXPECT_EQ(QRegion(1, 1, 2, 1) + QRegion(4, 3, 1, 1), RegionFromBitmap(image, {}, clRed));
    EXPECT_EQ(QRegion(12, 2, 4, 2) + QRegion(18, 6, 2, 2),
              RegionFromBitmap(image, QTransform(2, 0, 0, 2, 10, 0), clRed));
}
