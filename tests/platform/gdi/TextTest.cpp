#include "Bitmap.h"
#include "TextLayout.h"

#include <QFontDatabase>
#include <QPainter>

#include <functional>
#include <gtest/gtest.h>

namespace {

QImage Painted(int width, int height, const std::function<void(TCanvas&)>& paint) {
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(width, height);
    bitmap->Canvas().Brush.SetStyle(bsClear);
    paint(bitmap->Canvas());
    return bitmap->Image();
}

struct TRealFonts {
    TRealFonts() { UseTestFont(false); }
    ~TRealFonts() { UseTestFont(true); }
};

QRect InkOf(const QImage& image) {
    QRegion ink;
    for (int y = 0; y < image.height(); y++)
        for (int x = 0; x < image.width(); x++)
            if (image.pixel(x, y) != 0xFFFFFFFF)
                ink += QRect(x, y, 1, 1);
    return ink.boundingRect();
}

} // namespace

TEST(Text, IsAsWideAsItsCharactersAndDrawnAtTheirPlaces) {
    const TRealFonts realFonts;
    const QString text = QString::fromUtf8("AVAWA fi \u2665\u4e2d \u0905\u0d05\u1780 \U0001F600 To.");
    for (const char* name : {"MS Sans Serif", "arial", "Times New Roman", "Courier New", "no such font"})
        for (const TFontStyles style :
             {TFontStyles(), TFontStyles(fsBold | fsItalic), TFontStyles(fsUnderline)}) {
            const auto setUp = [&](TCanvas& canvas) {
                canvas.Font().SetName(name);
                canvas.Font().SetSize(8);
                canvas.Font().SetStyle(style);
            };
            int width = 0;
            const QImage letters = Painted(200, 30, [&](TCanvas& canvas) {
                setUp(canvas);
                for (int i = 0; i < text.size(); i++) {
                    const int length = text[i].isHighSurrogate() ? 2 : 1;
                    const QString letter = text.mid(i, length);
                    canvas.TextOut(5 + width, 5, letter);
                    width += canvas.TextWidth(letter);
                    i += length - 1;
                }
            });
            const QImage whole = Painted(200, 30, [&](TCanvas& canvas) {
                setUp(canvas);
                EXPECT_EQ(canvas.TextWidth(text), width) << name;
                canvas.TextOut(5, 5, text);
            });
            EXPECT_EQ(whole, letters) << name;
            EXPECT_TRUE(whole.allGray()) << name;
        }
}

TEST(Text, OfAnyScriptLooksAsItsReadersWriteIt) {
    const TRealFonts realFonts;
    const auto compare = [](const char* text, bool fromRight) {
        const QImage ours = Painted(150, 30, [&](TCanvas& canvas) {
            canvas.Font().SetName("DejaVu Sans");
            canvas.Font().SetHeight(-16);
            DrawText(canvas, text, {5, 5, 150, 30}, fromRight ? DT_RTLREADING : DT_LEFT);
        });
        QImage theirs(150, 30, ours.format());
        theirs.fill(Qt::white);
        QPainter painter(&theirs);
        QFont font("DejaVu Sans");
        font.setPixelSize(16);
        font.setHintingPreference(QFont::PreferFullHinting);
        font.setStyleStrategy(QFont::NoSubpixelAntialias);
        painter.setFont(font);
        painter.drawText(QRect(5, 5, 150, 30),
                         Qt::AlignLeft | Qt::AlignAbsolute |
                             (fromRight ? Qt::TextForceRightToLeft : Qt::TextForceLeftToRight),
                         text);
        EXPECT_EQ(ours, theirs) << text;
    };
    for (const char* text :
         {"\u0645\u0631\u062d\u0628\u0627 \u0644\u0627 12", // letters join, some two to one
          "\u05e9\u05dc (\u05d5\u05dd) 12.5, ab!",          // brackets turn, numbers don't
          "e\u0301 n\u0303\u0303\u0303.",                   // accents stand on their letters
          "n\u0303\u0628\u0650\u0645\u064e",                // also beside those of other scripts
          "\u0628\u0640\u0640\u0645 \u200d\u0647",          // strokes join letters, and joiners do unseen
          "\u0661\u0662 \u0663\U0001F600\U0001F601\u0664",  // numbers follow each other from the right
          "\u202b\U0001F600\U0001F601!\u202c a",            // marks tell how signs are read
          "\u202b\u200e<"})                                 // also at the end of the text
        for (const bool fromRight : {false, true})
            compare(text, fromRight);
}

TEST(Text, IsReadOnBehindNewEmoji) {
    const QString text = "\u05d0 \U0001F970 \u05d1";
    const TPlacedLine line(text, TCanvas().CharWidths(text).Begins());
    EXPECT_EQ(line.LeftOf(0), 40);
    EXPECT_EQ(line.LeftOf(2), 20);
}

TEST(Text, IsWrittenInWhateverFontHasItsLetters) {
    const TRealFonts realFonts;
    const QStringList families = QFontDatabase::families(QFontDatabase::Japanese);
    if (families.isEmpty())
        GTEST_SKIP() << "no font here has Japanese letters";
    const auto picture = [](const QString& text) {
        return Painted(30, 30, [&](TCanvas& canvas) { canvas.TextOut(5, 5, text); });
    };
    const auto differ = [&](char16_t a, char16_t b) { return picture(QChar(a)) != picture(QChar(b)); };
    picture(QStringLiteral(u"\U0001F9C4")); // signs are of one script, but of many fonts
    EXPECT_TRUE(differ(0x3001, 0x300C)) << "two boxes look alike";
    EXPECT_TRUE(differ(0x65E5, 0x672C));
}

TEST(Text, IsSeenAlsoWhereNoFontHasItsLetters) {
    const TRealFonts realFonts;
    for (const char* font : {"Tahoma", "Times New Roman"})
        for (const char* letter :
             {"\u0915", "\u0d05", "\u1780", "\u0e01", "\U0001F44D"}) { // of Hindi, Malayalam ...
            const QImage image = Painted(30, 30, [&](TCanvas& canvas) {
                canvas.Font().SetName(font);
                canvas.TextOut(5, 5, letter);
            });
            EXPECT_FALSE(InkOf(image).isEmpty()) << font << letter;
        }
}

TEST(Text, OfEightPointsIsThirteenPixelsHigh) {
    const TRealFonts realFonts;
    TCanvas canvas;
    canvas.Font().SetName("MS Sans Serif");
    canvas.Font().SetSize(8);
    EXPECT_EQ(canvas.Font().Height(), -11);
    EXPECT_EQ(canvas.TextHeight(u"A"), 13);
    EXPECT_EQ(canvas.TextMetrics().InternalLeading, 2);
    canvas.Font().SetHeight(13); // of the whole line
    EXPECT_EQ(canvas.TextHeight(u"A"), 13);
}

TEST(Text, ExtraPixelsCountInMeasuringAndFitting) {
    TCanvas canvas;
    canvas.CharacterExtra = 1;
    EXPECT_EQ(canvas.TextWidth(u"a b\u00a0c"), 5 * 11);
    EXPECT_EQ(canvas.FitText(u"a bc", 22), 2);
    EXPECT_EQ(canvas.FitText(u"a bc", 21), 1);
    EXPECT_EQ(canvas.FitText(u"a bc", 0), 0);
}

TEST(Text, FitsAlsoWhereItsLastLetterNoLongerJoinsTheNext) {
    const TRealFonts realFonts;
    TCanvas canvas;
    const QString text(8, QChar(0x633)); // wider at the end of a word
    for (int room = canvas.TextWidth(text.left(1)); room < canvas.TextWidth(text); ++room) {
        const int count = canvas.FitText(text, room);
        EXPECT_LE(canvas.TextWidth(text.left(count)), room);
        EXPECT_GT(canvas.TextWidth(text.left(count + 1)), room);
    }
}

// Else a long one would take minutes.
TEST(Text, WithoutBlanksIsDrawnInShortParts) {
    for (const char* letters : {"\u0633", "\u0e01\u0e31", "\u0915\u094d\u0937", "\u0301"}) {
        const QString text = QString(letters).repeated(10'000);
        for (int i = 0, end; i < text.size(); i = end) {
            const TJoinedPart part = JoinedPartAt(text, i);
            end = int(part.End);
            ASSERT_EQ(part.Start, i);
            ASSERT_LT(part.End - part.Start, 1000);
            EXPECT_FALSE(end < text.size() && text[end].isMark() && !text[0].isMark());
        }
    }
}

TEST(DrawText, MeasuresWhatTheFlagsAskFor) {
    const struct {
        const char* Text;
        int Width;
        quint32 Flags;
        TSize Extent;
    } cases[] = {
        {"aaa bbb ccc", 70, DT_WORDBREAK, {70, 40}},
        {"aaa bbb ccc", 69, DT_WORDBREAK, {30, 60}},
        {"aaa bbb ccc", 70, DT_SINGLELINE, {110, 20}},
        {"aaaaaa bb", 40, DT_WORDBREAK, {60, 40}},
        {"ภาษาไทย", 60, DT_WORDBREAK, {40, 40}},
        {"ภาษาไทย", 10, DT_WORDBREAK, {40, 40}},
        {"aaaaaa bb", 40, DT_WORDBREAK | DT_EDITCONTROL, {40, 60}},
        {"a\r\nbb\n\nccc\r", 500, 0, {30, 80}},
        {"a\tb", 500, DT_EXPANDTABS, {90, 20}},
        {"\tab", 30, DT_EXPANDTABS | DT_WORDBREAK, {20, 40}},
        {"Aa && &Bb", 500, DT_SINGLELINE, {70, 20}},
        {"Aa && &Bb", 500, DT_SINGLELINE | DT_NOPREFIX, {90, 20}},
        {"abcdefghijkl", 100, DT_SINGLELINE | DT_END_ELLIPSIS, {120, 20}},
        {"", 100, DT_WORDBREAK, {0, 0}},
    };
    TCanvas canvas;
    for (const auto& [text, width, flags, extent] : cases) {
        TRect rect{7, 8, 7 + width, 8};
        EXPECT_EQ(DrawText(canvas, text, rect, flags | DT_CALCRECT), extent.Height) << text;
        EXPECT_EQ(rect.TopLeft(), (TPoint{7, 8})) << text;
        EXPECT_EQ(rect.Size(), extent) << text << " " << flags;
    }
}

TEST(DrawText, ShowsTheLinesThatFit) {
    const TRealFonts realFonts; // tells the characters apart
    const struct {
        const char* Text;
        quint32 Flags;
        std::vector<const char*> Lines; // as drawn in "Courier New" 10, where 12 characters fit
    } cases[] = {
        {"one two three four", DT_WORDBREAK, {"one two", "three four"}},
        {"incomprehensible", DT_WORDBREAK | DT_EDITCONTROL, {"incomprehens", "ible"}},
        {"one\r\n two", 0, {"one", " two"}},
        {"incomprehensible", DT_SINGLELINE | DT_END_ELLIPSIS, {"incompreh..."}},
        {"one two three four five six",
         DT_WORDBREAK | DT_END_ELLIPSIS | DT_EDITCONTROL,
         {"one two", "three fou..."}},
        {"a:\\folder\\b.txt", DT_SINGLELINE | DT_PATH_ELLIPSIS, {"a:\\...\\b.txt"}},
        {"a:\\folder\\a long name", DT_SINGLELINE | DT_PATH_ELLIPSIS, {"a...\\a lo..."}},
    };
    const auto setUp = [](TCanvas& canvas) {
        canvas.Font().SetName("Courier New");
        canvas.Font().SetSize(10);
    };
    TCanvas measure;
    setUp(measure);
    const auto [width, height] = measure.TextExtent(u"twelve chars");
    for (const auto& [text, flags, lines] : cases) {
        const QImage expected = Painted(width, 2 * height + 5, [&](TCanvas& canvas) {
            setUp(canvas);
            for (size_t i = 0; i < lines.size(); i++)
                canvas.TextOut(0, int(i) * height, lines[i]);
        });
        const QImage drawn = Painted(width, 2 * height + 5, [&](TCanvas& canvas) {
            setUp(canvas);
            DrawText(canvas, text, TRect{0, 0, width, 2 * height + 5}, flags);
        });
        EXPECT_EQ(drawn, expected) << text;
    }
}

TEST(DrawText, AlignsAndClips) {
    const auto ink = [](quint32 flags) {
        return InkOf(Painted(100, 100, [&](TCanvas& canvas) {
            DrawText(canvas, "abcd", TRect{30, 30, 60, 80}, flags);
        }));
    };
    EXPECT_EQ(ink(0), QRect(31, 34, 28, 12));
    EXPECT_EQ(ink(DT_NOCLIP), QRect(31, 34, 38, 12));
    EXPECT_EQ(ink(DT_NOCLIP | DT_RIGHT), QRect(21, 34, 38, 12));
    EXPECT_EQ(ink(DT_NOCLIP | DT_CENTER | DT_VCENTER | DT_SINGLELINE), QRect(26, 49, 38, 12));
    EXPECT_EQ(ink(DT_NOCLIP | DT_BOTTOM | DT_SINGLELINE), QRect(31, 64, 38, 12));
    EXPECT_EQ(ink(DT_NOCLIP | DT_BOTTOM), QRect(31, 34, 38, 12));
}

TEST(DrawText, CentersAlsoWhatIsHalfOutside) {
    const auto end = [](int left) {
        return InkOf(Painted(100, 20,
                             [&](TCanvas& canvas) {
                                 DrawText(canvas, "abcd", TRect{left, 0, left + 51, 20}, DT_CENTER);
                             }))
            .right();
    };
    EXPECT_EQ(end(-20), end(0) - 20);
    EXPECT_EQ(end(-21), end(0) - 21);
}

TEST(Text, LooksTheSameHoweverLittleOfItIsSeen) {
    const TRealFonts realFonts;
    QString text;
    for (int i = 0; i < 60; ++i)
        text += QString::fromUtf8(i % 3 ? "Word " : "\U0001F600f\t");
    const auto paint = [&text](int left, int width) {
        return Painted(width, 30, [&](TCanvas& canvas) {
            canvas.Brush.SetColor(clYellow);
            canvas.Font().SetStyle(fsItalic | fsStrikeOut);
            DrawText(canvas, '&' + text, TRect{-left, 0, 5000, 15}, DT_SINGLELINE);
            canvas.Font().SetStyle(fsUnderline);
            canvas.ExtTextOut(-left, 15, true, nullptr, text);
        });
    };
    const QImage whole = paint(0, 2000);
    for (int left = 0; left < 1950; left += 37)
        ASSERT_EQ(paint(left, 50), whole.copy(left, 0, 50, 30)) << left;
}

TEST(DrawText, ReadsItsRowsAsPartsOfOneText) {
    const auto painted = [](const char* text) {
        return Painted(60, 40, [&](TCanvas& canvas) {
            DrawText(canvas, text, TRect{0, 0, 60, 40}, DT_WORDBREAK);
        });
    };
    // The number goes on with the Hebrew words before it, so it is to their right.
    EXPECT_EQ(painted("\u05d0\u05d1\u05d2\u05d3 12 \u05d4"), painted("abcd\ne 12"));
    // Signs between Hebrew words and a number do so, too, also where they have a row of their own.
    EXPECT_EQ(painted("\u05d0\u05d1 - 123456"), painted("a bc\n123456"));
    EXPECT_EQ(painted("\u05d0\u05d1\u05d2\u05d3\u05d4\u05d5 ! -- 123456"), painted("abcdef\nab c"));
}

TEST(DrawText, ReadsItsRowsAlikeHoweverLittleOfThemIsSeen) {
    const TRealFonts realFonts;
    const auto painted = [](int width) {
        return Painted(width, 40, [](TCanvas& canvas) {
            DrawText(canvas, "\u05d0\u05d1\u05d2\u05d3 1!2!3!4!5", TRect{0, 0, 60, 40}, DT_WORDBREAK);
        });
    };
    EXPECT_EQ(painted(10), painted(60).copy(0, 0, 10, 40));
}

TEST(PlacedLine, IsReadAsPartOfItsParagraph) {
    const struct {
        const char16_t *Before, *Text, *Behind;
        int Sign, Left;
    } cases[] = {
        {u"\u05d0\u05d1 \U0001F600 ", u"- \u05d0\u05d1", u"", 0, 30},
        {u"\u05d0\u05d1 (", u"\u05d0\u05d1)", u" a", 2, 0},
        {u"\u05d0\u05d1\n", u"- \u05d0\u05d1", u"", 0, 0},
    };
    for (const auto& [before, text, behind, sign, left] : cases) {
        const QString line = QString::fromUtf16(text);
        std::vector<int> begins;
        for (int i = 0; i <= line.size(); ++i)
            begins.push_back(10 * i);
        EXPECT_EQ(TPlacedLine(line, begins, before, behind).LeftOf(sign), left) << line.toStdString();
    }
}

TEST(DrawText, FillsNoGapsOfTabs) {
    const QImage image = Painted(100, 20, [](TCanvas& canvas) {
        canvas.Brush.SetColor(clYellow);
        DrawText(canvas, "a\tb", TRect{0, 0, 100, 20}, DT_EXPANDTABS);
    });
    EXPECT_EQ(InkOf(image), QRect(0, 0, 90, 20));
    EXPECT_TRUE(InkOf(image.copy(10, 0, 70, 20)).isEmpty());
}

TEST(DrawText, UnderlinesTheHotkey) {
    const QImage image = Painted(100, 20, [](TCanvas& canvas) {
        DrawText(canvas, "a && &Bb", TRect{0, 0, 100, 20}, DT_SINGLELINE);
    });
    const QImage plain = Painted(100, 20, [](TCanvas& canvas) { canvas.TextOut(0, 0, "a & Bb"); });
    EXPECT_EQ(image.copy(0, 0, 100, 16), plain.copy(0, 0, 100, 16));
    EXPECT_EQ(InkOf(image.copy(0, 16, 100, 4)), QRect(40, 1, 10, 1));

    const auto path = [](const char* text) {
        return Painted(100, 20, [&](TCanvas& canvas) {
            DrawText(canvas, text, TRect{0, 0, 100, 20}, DT_SINGLELINE | DT_PATH_ELLIPSIS);
        });
    };
    EXPECT_EQ(path("a\\b&c\\defghijkl"), path("a\\bc\\defghijkl")) << "it isn't seen";

    EXPECT_EQ(HotkeyOf("a && &Bb"), QChar('B'));
    EXPECT_EQ(HotkeyOf("a && b&"), QChar());
    EXPECT_EQ(StripHotkey("a && &Bb&"), "a & Bb");
}

TEST(TextOut, FillsTheCellAndGoesOnAtThePen) {
    const QImage image = Painted(60, 40, [](TCanvas& canvas) {
        canvas.Brush.SetColor(clRed);
        canvas.Font().SetColor(clRed);
        canvas.MoveTo(10, 30);
        canvas.AlignToBaseline = true;
        canvas.UpdatePenPos = true;
        canvas.TextOut(0, 0, "a");
        canvas.TextOut(0, 0, "bc");
        EXPECT_EQ(canvas.PenPos, (TPoint{40, 30}));
    });
    EXPECT_EQ(InkOf(image), QRect(10, 14, 30, 20));
}

TEST(TextOut, TurnsAroundItsPlace) {
    const QImage image = Painted(60, 60, [](TCanvas& canvas) {
        canvas.Font().SetOrientation(900);
        canvas.TextOut(20, 50, "ab");
    });
    EXPECT_EQ(InkOf(image), QRect(24, 31, 12, 18));
}

TEST(TextOut, FillsTheOutlineOfTheText) {
    const TRealFonts realFonts;
    const QString text = "Ag\u2665";
    QPainterPath outline;
    const QImage image = Painted(100, 100, [&](TCanvas& canvas) {
        canvas.Font().SetSize(24);
        canvas.Font().SetOrientation(450);
        canvas.TextOut(20, 50, text);
        outline = canvas.TextOutline(20, 50, {text, canvas.CharWidths(text).Begins()});
    });
    const QRect ink = InkOf(image);
    const QRect outer = outline.boundingRect().toAlignedRect();
    EXPECT_TRUE(outer.adjusted(-1, -1, 1, 1).contains(ink));
    EXPECT_TRUE(ink.adjusted(-1, -1, 1, 1).contains(outer));
}

TEST(Font, TellsOnceOfEachRealChange) {
    int changes = 0;
    const auto font = NewOwned<TFont>();
    font->OnChange = [&](QObject*) { changes++; };
    const auto other = NewOwned<TFont>();
    EXPECT_TRUE(font->SameAs(*other));

    other->SetSize(12);
    other->SetStyle(fsBold);
    font->Assign(other.get());
    EXPECT_EQ(changes, 1);
    EXPECT_TRUE(font->SameAs(*other));
    EXPECT_EQ(font->Height(), -16);

    font->Assign(other.get());
    font->SetSize(12);
    font->SetStyle(fsBold);
    EXPECT_EQ(changes, 1);
}

TEST(Font, DrawsACardsRankAndSuitInsideItsBorder) {
    const TRealFonts realFonts;
    for (const int suit : {167, 168, 169, 170}) {
        const auto paint = [suit](bool withText) {
            return Painted(52, 64, [&](TCanvas& canvas) {
                canvas.Brush.SetColor(clWhite);
                canvas.Pen.Width = 4;
                canvas.Rectangle({1, 1, 52, 64});
                if (!withText)
                    return;
                canvas.Font().SetColor(clRed);
                canvas.Font().SetStyle(fsBold);
                canvas.Font().SetName("Arial");
                canvas.Font().SetSize(14);
                canvas.TextOut(5, 3, "10");
                const int width = canvas.TextWidth(u"10");
                canvas.Font().SetName("Symbol");
                canvas.Font().SetSize(18);
                canvas.TextOut(5 + width, 3, QString(QChar(suit)));
            });
        };
        QImage card = paint(true);
        const QImage inside = card.copy(3, 3, 46, 58);
        EXPECT_EQ(InkOf(inside).top(), 4);
        EXPECT_GT(InkOf(inside).right(), 40);
        EXPECT_EQ(inside.pixel(35, 12), 0xFFFF0000);
        QPainter(&card).drawImage(3, 3, paint(false).copy(3, 3, 46, 58));
        EXPECT_EQ(card, paint(false)) << "the border of suit " << suit;
    }
}
