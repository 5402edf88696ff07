#include "CoreFixture.h"
#include "cxLookAndFeelPainters.h"
#include "cxPlainStyles.h"

namespace {

const std::map<quint32, char> Ink = {{clBlack, '#'}, {clWhite, '.'}};

const std::map<const char*, TcxPainter> Painters = {
    {"flat", &TcxFlatLookAndFeelPainter::Instance()},
    {"standard", &TcxStandardLookAndFeelPainter::Instance()},
    {"ultra-flat", &TcxUltraFlatLookAndFeelPainter::Instance()},
    {"native", &TcxWinXPLookAndFeelPainter::Instance()},
};

// With visual styles for the native painter.
class PaintersTest : public testing::Test {
protected:
    PaintersTest() {
        SetVisualStyles(&Styles);
        Core.emplace();
    }
    ~PaintersTest() override {
        Core.reset();
        SetVisualStyles(nullptr);
    }

    TcxPlainStyles Styles;
    std::optional<TcxCore> Core;
};

} // namespace

TEST_F(PaintersTest, Arrows) {
    const TcxPainter painter = &TcxFlatLookAndFeelPainter::Instance();
    TPaper paper(20, 16);
    painter->PaintArrow(paper.Canvas, {0, 0, 16, 16}, arDown, clBlack);
    EXPECT_EQ(paper.Rows({3, 5, 12, 11}, Ink),
              (QStringList{".........", ".#######.", "..#####..", "...###...", "....#....", "........."}));

    const struct {
        TRect Rect;
        TcxArrowDir Direction;
        TRect Place;
        QStringList Rows;
    } cases[] = {
        {{0, 0, 20, 10}, arDown, {7, 4, 12, 7}, {"#####", ".###.", "..#.."}},
        {{0, 0, 9, 9}, arUp, {2, 3, 7, 6}, {"..#..", ".###.", "#####"}},
        {{0, 0, 9, 9}, arLeft, {3, 2, 6, 7}, {"..#", ".##", "###", ".##", "..#"}},
        {{0, 0, 9, 9}, arRight, {3, 2, 6, 7}, {"#..", "##.", "###", "##.", "#.."}},
    };
    for (const auto& test : cases) {
        TPaper arrow(20, 16);
        painter->PaintArrow(arrow.Canvas, test.Rect, test.Direction, clBlack);
        EXPECT_EQ(arrow.Rows(test.Place, Ink), test.Rows);
        arrow.Canvas.FillColor(test.Place, clWhite);
        EXPECT_EQ(arrow.Bitmap->Image(), TPaper(20, 16).Bitmap->Image()) << "it is larger";
    }
}

TEST_F(PaintersTest, ExpandBoxesAreSafeFromWhatIsPaintedNext) {
    for (const auto& [name, painter] : Painters) {
        SCOPED_TRACE(name);
        const int size = painter->ExpandBoxSize();
        const TRect box = TRect::Bounds(2, 2, size, size);
        TPaper paper(20, 20);
        painter->PaintExpandBox(paper.Canvas, box, false, clDefault);
        const QImage before = paper.Bitmap->Image().copy(QRect(box));
        paper.Canvas.FillColor({0, 0, 20, 20}, clRed);
        EXPECT_EQ(paper.Bitmap->Image().copy(QRect(box)), before);
        EXPECT_EQ(paper.Bitmap->Image().pixelColor(1, 1), QColor(Qt::red));
    }
}

// Whatever is drawn for a rectangle stays in it, in each look and state.
TEST_F(PaintersTest, NothingLeavesItsRectangle) {
    const TRect rect{10, 10, 40, 30};
    for (const auto& [name, painter] : Painters)
        for (const TcxButtonState state : {cxbsDefault, cxbsNormal, cxbsHot, cxbsPressed, cxbsDisabled}) {
            SCOPED_TRACE(QString("%1 %2").arg(name).arg(state).toStdString());
            TPaper paper(50, 40);
            TcxCanvas& canvas = paper.Canvas;
            const std::function<void()> parts[] = {
                [&] { painter->PaintButton(canvas, rect, "A wide caption", state); },
                [&] { painter->PaintPlainButton(canvas, rect, state, 3, 1, clBtnText); },
                [&] { painter->PaintSlimButtonFrame(canvas, rect, true, true); },
                [&] { painter->PaintGroupExpandButton(canvas, rect, true, state); },
                [&] {
                    painter->PaintCheckBox(canvas, {10, 10, 23, 23}, state, true);
                },
                [&] { painter->PaintRadioGlyph(canvas, 10, 10, state, true); },
                [&] { painter->PaintFrame(canvas, rect); },
                [&] { painter->PaintCloseButton(canvas, rect, state); },
                [&] { painter->PaintCrossButton(canvas, rect, state); },
                [&] { painter->PaintPinButton(canvas, rect, state, true, clBtnFace); },
                [&] { painter->PaintFilterDropButton(canvas, rect, state, true); },
                [&] {
                    painter->PaintTab(canvas, {rect, bTop, "Tab", state, false});
                },
                [&] {
                    painter->PaintTab(canvas, {rect, bLeft, "Tab", state, true});
                },
                [&] { painter->PaintTabStrip(canvas, rect, AllBorders, false); },
                [&] { painter->PaintSortArrow(canvas, rect, true); },
                [&] { painter->PaintSortArrow(canvas, rect, false); },
                [&] { painter->PaintIndicatorItem(canvas, rect, igMultiArrow, clBtnFace); },
                [&] { painter->PaintScrollBarPart(canvas, true, rect, spLineDown, state); },
                [&] { painter->PaintScrollBarPart(canvas, false, rect, spThumb, state); },
                [&] { painter->PaintScrollBarPart(canvas, false, rect, spPageUp, state); },
                [&] {
                    painter->PaintArrowHeader(canvas, rect, "x", {}, {},
                                              TcxCustomLookAndFeelPainter::TArrows::Both, 7);
                },
            };
            for (size_t part = 0; part < std::size(parts); ++part) {
                parts[part]();
                const TcxClipScope scope(canvas);
                canvas.FillColor(rect, clWhite);
                ASSERT_EQ(paper.Bitmap->Image(), TPaper(50, 40).Bitmap->Image()) << "part " << part;
            }
        }
}

// Marks stay in the middle also when half of their column has been scrolled away.
TEST_F(PaintersTest, MarksScrollWithTheirRectangle) {
    for (const auto& [name, painter] : Painters) {
        const std::function<void(TcxCanvas & canvas, const TRect& rect)> marks[] = {
            [=](auto& canvas, auto& rect) { painter->PaintExpandBox(canvas, rect, false, clDefault); },
            [=](auto& canvas, auto& rect) {
                painter->PaintGroupExpandButton(canvas, rect, true, cxbsNormal);
            },
            [=](auto& canvas, auto& rect) { painter->PaintFilterDropButton(canvas, rect, cxbsNormal, true); },
            [=](auto& canvas, auto& rect) { painter->PaintCheckBox(canvas, rect, cxbsNormal, true); },
            [=](auto& canvas, auto& rect) { painter->PaintCloseButton(canvas, rect, cxbsNormal); },
            [=](auto& canvas, auto& rect) { painter->PaintSortArrow(canvas, rect, true); },
        };
        for (size_t mark = 0; mark < std::size(marks); ++mark)
            for (const int hidden : {6, 7, 8, 9}) {
                SCOPED_TRACE(QString("%1 %2 %3").arg(name).arg(mark).arg(hidden).toStdString());
                TPaper whole(13, 13), rest(13, 13);
                marks[mark](whole.Canvas, {0, 0, 13, 13});
                marks[mark](rest.Canvas, {-hidden, 0, 13 - hidden, 13});
                EXPECT_EQ(rest.Bitmap->Image().copy(0, 0, 13 - hidden, 13),
                          whole.Bitmap->Image().copy(hidden, 0, 13 - hidden, 13));
            }
    }
}

TEST_F(PaintersTest, HeadersOverlapWhereTheyShareALine) {
    const TcxPainter ultraFlat = &TcxUltraFlatLookAndFeelPainter::Instance();
    const TRect rect{10, 10, 50, 30};
    EXPECT_EQ(ultraFlat->HeaderSides(nLeft | nRight), TcxBorders(bTop | bRight | bBottom));
    EXPECT_EQ(ultraFlat->HeaderOverlapRect(rect, nLeft, AllBorders), (TRect{9, 10, 50, 30}));
    EXPECT_EQ(ultraFlat->HeaderInnerRect(rect, bRight | bBottom), (TRect{10, 10, 49, 29}));
}

TEST_F(PaintersTest, HeadersAlignTextThatMayHaveSeveralLines) {
    const Owned<TFont> font = NewOwned<TFont>();
    for (const auto& [name, painter] : Painters) {
        const auto firstRow = [&](TcxAlignmentVert alignment) {
            TcxHeaderParams header;
            header.Bounds = {0, 0, 60, 70};
            header.Content.TextRect = {5, 5, 55, 65};
            header.Content.Text = "A";
            header.Content.Font = font.get();
            header.Content.TextColor = clRed;
            header.Content.AlignVert = alignment;
            header.Content.MultiLine = true;
            TPaper paper(60, 70);
            painter->PaintHeader(paper.Canvas, header);
            const QImage image = paper.Bitmap->Image();
            int row = 0;
            while (row < 70 && image.pixelColor(10, row) != QColor(Qt::red))
                ++row;
            return row;
        };
        const int top = firstRow(vaTop);
        EXPECT_EQ(firstRow(vaCenter), top + 20) << name;
        EXPECT_EQ(firstRow(vaBottom), top + 40) << name;
    }
}

TEST_F(PaintersTest, AHeaderIsWideEnoughForItsCaption) {
    const Owned<TFont> font = NewOwned<TFont>();
    const TcxPainter painter = &TcxStandardLookAndFeelPainter::Instance();
    TcxScreenCanvas& screen = *Core->SharedScreenCanvas;
    EXPECT_EQ(painter->HeaderWidthFor(screen, AllBorders, "Name", *font), 40 + 4 + 2);
    EXPECT_EQ(painter->HeaderWidthFor(screen, bRight | bBottom, "Name", *font), 40 + 4 + 1);
    EXPECT_EQ(painter->HeaderHeightFor(20), 26);
}

TEST_F(PaintersTest, RadioGlyphsTakeTheNewSystemColors) {
    const TcxPainter painter = &TcxUltraFlatLookAndFeelPainter::Instance();
    TPaper paper(12, 12);
    const auto inside = [&] {
        painter->PaintRadioGlyph(paper.Canvas, 0, 0, cxbsNormal, false);
        return paper.Bitmap->Image().pixelColor(5, 5);
    };
    EXPECT_EQ(inside(), QColor(Qt::white));
    const int index = clWindow & 0xFF;
    SetSysColor(index, clRed);
    EXPECT_EQ(inside(), QColor(Qt::red));
    SetSysColor(index, clWhite);
}

TEST_F(PaintersTest, RadioGlyphsAreLitFromTheUpperLeft) {
    TPaper paper(12, 12);
    TcxStandardLookAndFeelPainter::Instance().PaintRadioGlyph(paper.Canvas, 0, 0, cxbsNormal, false);
    const QImage image = paper.Bitmap->Image();
    EXPECT_EQ(image.pixelColor(2, 9), ToQColor(cl3DDkShadow));
    EXPECT_EQ(image.pixelColor(9, 2), ToQColor(cl3DLight));
}

TEST_F(PaintersTest, ButtonsOfAGroup) {
    const TcxPainter ultraFlat = &TcxUltraFlatLookAndFeelPainter::Instance();
    EXPECT_EQ(ultraFlat->ButtonGroupBorders(1, 0), (TInsets{2, 2, 1, 2}));
    EXPECT_EQ(ultraFlat->ButtonGroupBorders(3, 1), (TInsets{1, 2, 1, 2}));
    EXPECT_EQ(ultraFlat->ButtonGroupBorders(3, 2), (TInsets{1, 2, 2, 2}));
}
