#include "CoreFixture.h"
#include "cxLookAndFeelPainters.h"

namespace {

constexpr quint32 White = 0xFFFFFF;

// System colours as a test sets them, until it ends.
class TSysColor {
public:
    TSysColor(TColor color, TColor value) : Index_(color & 0xFF), Old_(GetSysColor(Index_)) {
        SetSysColor(Index_, value);
    }
    ~TSysColor() { SetSysColor(Index_, Old_); }

private:
    int Index_;
    TColor Old_;
};

} // namespace

using CanvasTest = CoreTest;

TEST_F(CanvasTest, TextFlags) {
    EXPECT_EQ(ConvertTextFlags(tfHCenter | tfVCenter | tfSingleLine | tfShowPrefix), 0x25u);
    EXPECT_EQ(ConvertTextFlags(tfRight | tfBottom | tfWordBreak | tfEndEllipsis), 0xA81Au);
}

// Characters of the test font are 10 x 20.
TEST_F(CanvasTest, TextLiesWhereItsFlagsSay) {
    const struct {
        const char* What;
        QString Text;
        quint32 Flags;
        TRect Place;
    } cases[] = {
        {"left and top", "ab", tfSingleLine, {10, 10, 30, 30}},
        {"right and bottom", "ab", tfSingleLine | tfRight | tfBottom, {70, 70, 90, 90}},
        {"centred", "ab", tfSingleLine | tfHCenter | tfVCenter, {40, 40, 60, 60}},
        {"centred lines", "ab\ncd", tfWordBreak | tfHCenter | tfVCenter, {40, 30, 60, 70}},
        {"lines at the bottom", "ab\ncd", tfWordBreak | tfBottom, {10, 50, 30, 90}},
        {"more lines than fit, centred", "ab\ncd\nef\ngh\nij", tfWordBreak | tfVCenter, {10, 10, 30, 90}},
        {"with a prefix", "a&b", tfSingleLine | tfShowPrefix | tfRight, {70, 10, 90, 30}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.What);
        TPaper paper;
        const TRect area{10, 10, 90, 90};
        paper.Canvas.WrappedFont().SetColor(clRed);
        paper.Canvas.WrappedBrush().SetStyle(bsClear);
        paper.Canvas.PaintText(test.Text, area, test.Flags);
        QRegion inked;
        const QImage image = paper.Bitmap->Image();
        for (int y = 0; y < 100; ++y)
            for (int x = 0; x < 100; ++x)
                if (image.pixelColor(x, y) != Qt::white)
                    inked += QRect(x, y, 1, 1);
        EXPECT_TRUE(QRect(test.Place).contains(inked.boundingRect()));
        EXPECT_GE(inked.boundingRect().height(), test.Place.Height() - 10);
        EXPECT_GE(inked.boundingRect().width(), test.Place.Width() - 6);
    }
}

TEST_F(CanvasTest, TooManyLinesStayInTheirRectangle) {
    TPaper paper;
    const TRect area{0, 30, 100, 60};
    paper.Canvas.WrappedBrush().SetStyle(bsClear);
    for (const quint32 vertical : {tfTop, tfVCenter, tfBottom})
        paper.Canvas.PaintText("a\nb\nc\nd\ne", area, tfWordBreak | vertical);
    paper.Canvas.FillColor(area, clWhite);
    const QImage image = paper.Bitmap->Image();
    for (int y = 0; y < 100; ++y)
        for (int x = 0; x < 100; ++x)
            ASSERT_EQ(image.pixelColor(x, y), QColor(Qt::white)) << x << ", " << y;
}

// Also those that are wider than their place.
TEST_F(CanvasTest, HebrewTextsStandAsTheMirrorImageOfLatinOnes) {
    const auto painted = [](const QString& text, bool isHebrew, TAlignment alignment, quint32 flags,
                            int width) {
        TPaper paper(120, 50);
        paper.Canvas.WrappedBrush().SetStyle(bsClear);
        paper.Canvas.PaintText(text, {60 - width / 2, 5, 60 + width / 2, 45},
                               DirectionFlags({isHebrew, isHebrew}, alignment) | flags);
        return paper.Bitmap->Image();
    };
    for (const TAlignment alignment : {taLeftJustify, taRightJustify, taCenter})
        for (const quint32 flags : {tfSingleLine | tfVCenter, tfSingleLine | tfNoClip,
                                    tfSingleLine | tfEndEllipsis, tfWordBreak | tfVCenter})
            for (const int width : {34, 80})
                EXPECT_EQ(painted("אבגד הו", true, alignment, flags, width),
                          painted("abcd ef", false, alignment, flags, width).mirrored(true, false))
                    << alignment << ", " << flags << ", " << width;
    // A text shows how it begins, whatever way its place is read.
    for (const char* text : {"אבגד הו", "abcd ef"})
        EXPECT_EQ(painted(text, true, taLeftJustify, tfSingleLine, 34),
                  painted(text, false, taLeftJustify, tfSingleLine, 34))
            << text;
}

TEST_F(CanvasTest, DisabledTextIsEmbossed) {
    TPaper paper(30, 30);
    TcxCanvas& canvas = paper.Canvas;
    canvas.FillColor({0, 0, 30, 30}, clBtnFace);
    canvas.WrappedFont().SetColor(clRed);
    canvas.PaintText("a", {5, 5, 25, 27}, tfSingleLine, false);
    EXPECT_EQ(canvas.WrappedFont().Color(), clRed);
    EXPECT_EQ(canvas.WrappedBrush().Style(), bsSolid);

    TPaper plain(30, 30);
    plain.Canvas.FillColor({0, 0, 30, 30}, clBtnFace);
    plain.Canvas.WrappedBrush().SetStyle(bsClear);
    plain.Canvas.WrappedFont().SetColor(clBtnHighlight);
    plain.Canvas.PaintText("a", {6, 6, 26, 28}, tfSingleLine);
    plain.Canvas.WrappedFont().SetColor(clBtnShadow);
    plain.Canvas.PaintText("a", {5, 5, 25, 27}, tfSingleLine);
    EXPECT_EQ(paper.Bitmap->Image(), plain.Bitmap->Image());
}

TEST_F(CanvasTest, InvertingTwiceLeavesNothing) {
    TPaper paper;
    paper.Canvas.FillColor({10, 10, 50, 50}, clBtnFace);
    const QImage before = paper.Bitmap->Image().copy();
    paper.Canvas.InvertArea({5, 5, 60, 30});
    paper.Canvas.PaintFocusFrame({5, 20, 60, 41});
    EXPECT_NE(paper.Bitmap->Image(), before);
    paper.Canvas.PaintFocusFrame({5, 20, 60, 41});
    paper.Canvas.InvertArea({5, 5, 60, 30});
    EXPECT_EQ(paper.Bitmap->Image(), before);
}

TEST_F(CanvasTest, TilesLieOnOneGrid) {
    const Owned<TBitmap> tile = NewOwned<TBitmap>();
    tile->SetSize(3, 2);
    tile->Canvas().SetPixel(0, 0, clRed);
    TPaper paper(8, 5);
    paper.Canvas.FillArea({1, 1, 8, 5}, tile.get());
    EXPECT_EQ(paper.Rows({0, 0, 8, 5}, {{clRed, 'x'}, {White, '.'}}),
              (QStringList{"........", "........", "...x..x.", "........", "...x..x."}));
}

TEST_F(CanvasTest, FramesShareTheirCorners) {
    TPaper paper(4, 4);
    paper.Canvas.PaintTwoToneFrame({0, 0, 4, 4}, clRed, clBlue);
    EXPECT_EQ(paper.Rows({0, 0, 4, 4}, {{clRed, 'r'}, {clBlue, 'b'}, {White, '.'}}),
              (QStringList{"rrrb", "r..b", "r..b", "bbbb"}));
}

TEST_F(CanvasTest, ClipRegionsCombineInTheCoordinatesOfTheOrigin) {
    TPaper paper(10, 1);
    TcxCanvas& canvas = paper.Canvas;
    {
        const TcxClipScope scope(canvas);
        canvas.DeviceContext().SetWindowOrigin({-2, 0});
        const QRegion part(0, 0, 4, 1);
        canvas.ApplyClipRegion(part, TcxRegionOperation::Intersection);
        canvas.ApplyClipRegion(part, TcxRegionOperation::Intersection); // twice changes nothing
        canvas.ApplyClipRegion(QRect(1, 0, 1, 1), TcxRegionOperation::Difference);
        canvas.ApplyClipRegion(QRect(6, 0, 1, 1), TcxRegionOperation::Union);
        canvas.FillColor({-5, 0, 20, 1}, clRed);
    }
    EXPECT_EQ(paper.Rows({0, 0, 10, 1}, {{clRed, 'x'}, {White, '.'}}), QStringList("..x.xx..x."));
    EXPECT_TRUE(canvas.IsAreaVisible({0, 0, 1, 1}));
}

TEST_F(CanvasTest, GlyphsLeaveOutTheirTransparentColor) {
    const Owned<TBitmap> glyph = NewOwned<TBitmap>();
    glyph->SetSize(3, 1);
    glyph->Canvas().SetPixel(1, 0, clRed);
    TPaper paper(8, 1);
    paper.Canvas.FillColor({0, 0, 8, 1}, clBlack);
    paper.Canvas.PaintGlyph(0, 0, *glyph);
    paper.Canvas.PaintGlyph(4, 0, *glyph, true, clBlue);
    EXPECT_EQ(paper.Rows({0, 0, 8, 1}, {{clRed, 'x'}, {clBlue, 'b'}, {clBlack, '.'}}),
              QStringList(".x..bxb."));
}

TEST_F(CanvasTest, TintsFollowTheSystemColors) {
    EXPECT_EQ(UltraFlatHotColor(), TColor(0xD4BFB7));
    EXPECT_EQ(UltraFlatPressedColor(), TColor(0xB19388));
    const TSysColor face(clBtnFace, clWhite);
    EXPECT_EQ(UltraFlatHotColor(), TColor(ColorToRGB(clHighlight)));
    EXPECT_EQ(UltraFlatPressedColor(), TColor(ColorToRGB(clHighlight)));
}
