#include "Bitmap.h"
#include "cxBrushCache.h"
#include "cxTextRows.h"

#include <QPainter>

#include <gtest/gtest.h>

namespace {

// Each character is 10 pixels wide and 20 high.
std::string RowsOf(const QString& text, quint32 flags, const TRect& rect, int maxLineCount = 0) {
    TCanvas& canvas = ScreenCanvas();
    const TcxTextParams params = PrepareTextParams(canvas, flags);
    TcxTextRows rows;
    const bool isWhole = MakeTextRows(canvas, text, rect, maxLineCount, params, rows);
    PlaceTextRows(rect, params, rows);
    QStringList result;
    for (const TcxTextRow& row : rows)
        result += QString("%1+%2 at %3,%4").arg(row.Offset).arg(row.Width).arg(row.Left).arg(row.Top);
    return (result.join("; ") + (isWhole ? "" : "; more")).toStdString();
}

TEST(TextRows, BreakAndPlaceTexts) {
    const TRect narrow{0, 0, 50, 100};
    const struct {
        const char* Text;
        quint32 Flags;
        const char* Rows;
        TRect Rect;
        int MaxLineCount = 0;
    } cases[] = {
        {"aaa bbb ccc", etfWordBreak, "0+40 at 0,0; 4+40 at 0,20; 8+30 at 0,40", narrow},
        {"aaa bbb ccc", etfWordBreak, "0+40 at 0,0; 4+40 at 0,20; more", narrow, 2},
        {"aaa bbb ccc", etfWordBreak | etfEditControl, "0+40 at 0,0; 4+40 at 0,20", {0, 0, 50, 50}},
        {"aaa bbb ccc", etfWordBreak, "0+40 at 0,0; 4+40 at 0,20; 8+30 at 0,40", {0, 0, 50, 50}},
        {"A\r\n\r\nB", 0, "0+10 at 0,0; 3+0 at 0,20; 5+10 at 0,40", narrow},
        {"abcdefgh", etfWordBreak, "0+80 at 0,0", narrow},
        {"abcdefgh", etfWordBreak | etfCharBreak, "0+50 at 0,0; 5+30 at 0,20", narrow},
        {"ภาษาไทย", etfWordBreak, "0+40 at 0,0; 4+30 at 0,20", narrow},
        {"ภาษาไทย", etfWordBreak, "0+40 at 0,0; 4+30 at 0,20", {0, 0, 20, 100}},
        {"a 日本語日，日", etfWordBreak, "0+50 at 0,0; 5+30 at 0,20", {0, 0, 60, 100}},
        {"abcdefgh ij", 0, "0+110 at 0,0", narrow},
        {"a\tb", etfExpandTabs, "0+90 at 0,0", narrow},
        {"a\nb\nc", etfSpread | etfRight, "0+10 at 40,0; 2+10 at 40,41; 4+10 at 40,81", {0, 0, 50, 101}},
        {"a\nb", etfMiddle | etfCenter, "0+10 at 20,30; 2+10 at 20,50", narrow},
        {"abcdefgh", etfCenter | etfNoLeftExceed, "0+80 at 0,0", narrow},
        {"a\nb\nc", etfBottom, "0+10 at 0,-10; 2+10 at 0,10; 4+10 at 0,30", {0, 0, 50, 50}},
        {"a\nb\nc", etfBottom | etfNoTopExceed, "0+10 at 0,0; 2+10 at 0,20; 4+10 at 0,40", {0, 0, 50, 50}},
        {"", etfWordBreak, "", narrow},
    };
    for (const auto& c : cases)
        EXPECT_EQ(RowsOf(c.Text, c.Flags, c.Rect, c.MaxLineCount), c.Rows) << c.Text << ' ' << c.Flags;
}

TEST(TextRows, MeasureTexts) {
    const struct {
        const char* Text;
        quint32 Flags;
        int MaxLineCount, Result;
        TRect Rect;
    } cases[] = {
        {"aaa bbb ccc", etfWordBreak, 0, 60, {5, 5, 50, 65}},
        {"aaa bbb ccc", etfWordBreak, 2, 40, {5, 5, 50, 45}},
        {"aaa bbb ccc", etfWordBreak | etfCalcRowCount, 0, 3, {5, 5, 50, 65}},
        {"aaa bbb", etfSingleLine | etfMiddle, 0, 20, {5, 5, 80, 25}},
        {"", etfWordBreak, 0, 0, {5, 5, 60, 5}},
    };
    for (const auto& c : cases) {
        TRect rect{5, 5, 60, 5};
        EXPECT_EQ(DrawTextEx(ScreenCanvas(), c.Text, rect, c.Flags | etfCalcRect, c.MaxLineCount, 2, 3),
                  c.Result);
        EXPECT_EQ(rect, c.Rect) << c.Text << ' ' << c.Flags;
    }
    TRect endless{0, 0, INT_MAX, INT_MAX};
    DrawTextEx(ScreenCanvas(), "a\nbcd", endless, etfCalcRect | etfRight | etfBottom);
    EXPECT_EQ(endless, (TRect{0, 0, 30, 40}));
}

// What is drawn, next to the same in single pieces.
TEST(TextRows, DrawTexts) {
    const TcxTextSelection selection{1, 2, clWhite, clNavy};
    const struct {
        const char* Text;
        quint32 Flags;
        TRect Rect;
        int MaxLineCount;
        TcxTextSelection Selection;
        std::vector<std::pair<TPoint, const char*>> Pieces;
    } cases[] = {
        {"abcdefghijklm", etfSingleLine | etfEndEllipsis, {0, 0, 100, 20}, 0, {}, {{{0, 0}, "abcdefg..."}}},
        {"abcdefghijklm", etfSingleLine | etfEndEllipsis, {0, 0, 20, 20}, 0, {}, {{{0, 0}, "a."}}},
        {"aaa bbb ccc",
         etfWordBreak | etfEndEllipsis | etfEditControl,
         {0, 0, 50, 60},
         2,
         {},
         {{{0, 0}, "aaa"}, {{0, 20}, "bb..."}}},
        {"a b c dddd",
         etfJustify,
         {0, 0, 60, 60},
         0,
         {},
         {{{0, 0}, "a"}, {{25, 0}, "b"}, {{50, 0}, "c"}, {{0, 20}, "dddd"}}},
        {"\u05d0\u05d1\u05d2\u05d3 12 \u05d4", // Hebrew: the number goes on with the first row
         etfWordBreak,
         {0, 0, 60, 60},
         0,
         {},
         {{{0, 0}, "abcd"}, {{0, 20}, "e"}, {{20, 20}, "12"}}},
        // A row that is too wide is clipped at the edges, as in an edit that shows its beginning.
        {"אבגד", etfSingleLine | etfNoLeftExceed, {0, 0, 25, 20}, 0, {}, {{{-15, 0}, "abcd"}}},
        {"a אבגד ה",
         etfSingleLine | etfNoLeftExceed,
         {0, 0, 50, 20},
         0,
         {},
         {{{0, 0}, "a"}, {{20, 0}, "h"}, {{40, 0}, "cdef"}}},
        {"a אבגד ה",
         etfSingleLine | etfNoLeftExceed | etfRtlReading,
         {0, 0, 50, 20},
         0,
         {},
         {{{-10, 0}, "cdef"}, {{40, 0}, "a"}}},
        {"ab cd",
         etfSingleLine | etfNoLeftExceed | etfRtlReading,
         {0, 0, 35, 20},
         0,
         {},
         {{{0, 0}, "ab cd"}}},
        {"abcd", etfRight, {0, 0, 60, 20}, 0, selection, {{{20, 0}, "abcd"}}},
    };
    for (const auto& c : cases) {
        const auto actual = NewOwned<TBitmap>();
        const auto expected = NewOwned<TBitmap>();
        actual->SetSize(112, 60);
        expected->SetSize(112, 60);
        TRect rect = c.Rect;
        DrawTextEx(actual->Canvas(), c.Text, rect, c.Flags, c.MaxLineCount, 0, 0, c.Selection);
        TCanvas& canvas = expected->Canvas();
        for (const auto& [place, text] : c.Pieces)
            canvas.ExtTextOut(place.X, place.Y, false, &c.Rect, QString(text));
        if (c.Selection.Length > 0) {
            const TRect selected{30, 0, 50, 20};
            canvas.Brush = SharedSolidBrush(clNavy);
            canvas.FillRect(selected);
            canvas.Font().SetColor(clWhite);
            canvas.ExtTextOut(30, 0, false, &selected, QString("bc"));
        }
        EXPECT_EQ(actual->SaveToBytes(), expected->SaveToBytes()) << c.Text;
    }
}

TEST(TextRows, HighlightAllBehindAPlace) {
    const auto painted = [](int length) {
        const auto bitmap = NewOwned<TBitmap>();
        bitmap->SetSize(60, 20);
        TRect rect{0, 0, 60, 20};
        DrawTextEx(bitmap->Canvas(), "abcd", rect, etfSingleLine, 0, 0, 0, {1, length, clWhite, clNavy});
        return bitmap->Image();
    };
    EXPECT_EQ(painted(INT_MAX), painted(3));
}

// The found part looks as in a text of its colours, the rest as before: the letters go on joining.
TEST(TextRows, HighlightPartsOfWordsInAnyScript) {
    UseTestFont(false);
    const struct {
        const char* Text;
        int Length;
        bool IsAtRight;
    } cases[] = {
        {"Anna", 2, false},
        {"e\u0301te\u0301", 1, false},                  // with its accent
        {"\u0645\u0631\u062d\u0628\u0627", 3, true},    // Arabic
        {"\u05e9\u05dc\u05d5\u05dd (\u05d0)", 2, true}, // Hebrew
    };
    const auto painted = [](const QString& text, TColor color, TColor background, int found) {
        const auto bitmap = NewOwned<TBitmap>();
        bitmap->SetSize(100, 20);
        TCanvas& canvas = bitmap->Canvas();
        canvas.Font().SetName("DejaVu Sans");
        canvas.Font().SetColor(color);
        canvas.Brush.SetColor(background);
        TRect rect{0, 0, 100, 20};
        canvas.FillRect(rect);
        DrawTextEx(canvas, text, rect, etfSingleLine, 0, 0, 0, {0, found, clWhite, clNavy});
        return bitmap->Image();
    };
    for (const auto& c : cases) {
        const QString text = c.Text;
        TCanvas canvas;
        canvas.Font().SetName("DejaVu Sans");
        TCharWidths widths = canvas.CharWidths(text);
        int width = 0;
        for (int i = 0; i < c.Length; ++i)
            width += widths[i];
        const int left = c.IsAtRight ? canvas.TextWidth(text) - width : 0;
        QImage expected = painted(text, clBlack, clWhite, 0);
        QPainter(&expected).drawImage(left, 0, painted(text, clWhite, clNavy, 0), left, 0, width,
                                      canvas.TextHeight(text));
        EXPECT_EQ(painted(text, clBlack, clWhite, c.Length), expected) << c.Text;
    }
    UseTestFont(true);
}

TEST(BrushCache, KeepsWhatIsUsed) {
    TcxSolidBrushCache cache;
    EXPECT_EQ(cache.Brush(clBtnFace).Color(), clBtnFace);
    EXPECT_EQ(cache.Depth(), 0);
    for (int color = 0; color < 128; ++color)
        cache.Brush(TColor(color));
    cache.Brush(TColor(0));
    EXPECT_EQ(cache.Brush(TColor(500)).Color(), TColor(500));
    EXPECT_EQ(cache.Depth(), 128);
    EXPECT_TRUE(cache.Holds(TColor(0)));
    EXPECT_FALSE(cache.Holds(TColor(1)));
    EXPECT_TRUE(cache.Holds(TColor(2)));
}

} // namespace
