#include "../core/CoreFixture.h"
#include "cxExtendedPainting.h"
#include "cxTrackBarThumbs.h"
#include "cxWholeNumbers.h"

namespace {

TEST(WholeNumbersTest, ComeFromTexts) {
    const struct {
        const char* Text;
        std::optional<int> Whole;
        int Extracted;
        int UpToOther;
    } cases[] = {
        {"  ", {}, 0, 0},   {" 42 ", 42, 42, 0}, {"12ab3", {}, 123, 12}, {"abc", {}, 0, 0},
        {"$FF", 255, 0, 0}, {"a-b", {}, 0, 0},   {"1-2", {}, 0, 0},      {"-7", -7, -7, -7},
    };
    for (const auto& [text, whole, extracted, upToOther] : cases) {
        SCOPED_TRACE(text);
        EXPECT_EQ(IntegerOfText(text), whole);
        EXPECT_EQ(ExtractInteger(text), extracted);
        EXPECT_EQ(ExtractInteger(text, /*stopAtOther*/ true), upToOther);
    }
    EXPECT_EQ(ParseColorIdent("clRed"), clRed);
    EXPECT_EQ(ParseColorIdent("$00FF8000"), TColor(0xFF8000));
    EXPECT_FALSE(ParseColorIdent("reddish"));
}

class ExtendedPaintingTest : public CoreTest {};

TEST_F(ExtendedPaintingTest, ColorBoxShowsItsColorInAFrame) {
    TPaper paper(10, 6);
    DrawColorBox(paper.Canvas, {1, 1, 1, 5}, clBlack, TcxColorBoxContent::Color, clYellow, clRed);
    DrawColorBox(paper.Canvas, {1, 0, 8, 6}, clBlack, TcxColorBoxContent::Color, clYellow, clRed);
    EXPECT_EQ(paper.Rows({0, 0, 9, 6}, {{clWhite, ' '}, {clBlack, 'b'}, {clYellow, 'y'}, {clRed, 'r'}}),
              (QStringList{" yyyyyyy ", " ybbbbby ", " ybrrrby ", " ybrrrby ", " ybbbbby ", " yyyyyyy "}));
}

// No background is seen between face and frame, and none reaches the face.
TEST_F(ExtendedPaintingTest, ThumbsAreWhole) {
    using enum TcxThumbTip;
    for (const TcxThumbTip tip : {Down, Right, Up, Left})
        for (const TcxLookAndFeelKind kind : {lfFlat, lfStandard, lfUltraFlat}) {
            TPaper paper(30, 30);
            paper.Canvas.FillColor({0, 0, 30, 30}, clLime);
            const bool upright = tip == Down || tip == Up;
            const TSize size = upright ? TSize{10, 19} : TSize{19, 10};
            DrawPointedThumb(paper.Canvas, TRect::Bounds(5, 5, size.Width, size.Height), tip, 10, kind,
                             clRed);
            const QImage image = paper.Bitmap->Image();
            const auto is = [&](int x, int y, TColor color) {
                return FromQColor(image.pixel(x, y)) == color;
            };
            int open = 0;
            for (int y = 1; y < 29; ++y)
                for (int x = 1; x < 29; ++x)
                    open += is(x, y, clRed) && (is(x - 1, y, clLime) || is(x + 1, y, clLime) ||
                                                is(x, y - 1, clLime) || is(x, y + 1, clLime));
            EXPECT_EQ(open, 0) << int(tip) << " " << kind;
        }
}

TEST_F(ExtendedPaintingTest, FontTurnsByWholeTurnsNotAtAll) {
    TPaper paper;
    const Owned<TFont> font = NewOwned<TFont>();
    const std::pair<int, int> cases[] = {{-90, 2700}, {360, 0}, {45, 450}, {765, 450}};
    for (const auto& [angle, orientation] : cases) {
        EXPECT_TRUE(SetRotatedFont(paper.Canvas, *font, angle));
        EXPECT_EQ(paper.Canvas.WrappedFont().Orientation(), orientation) << angle;
    }
}

} // namespace
