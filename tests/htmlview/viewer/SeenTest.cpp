#include "Bitmap.h"
#include "ViewerForm.h"

#include <gtest/gtest.h>

namespace {

// Pages, and colours that must be seen or must not be.
class Seen : public ViewerTest {
protected:
    Seen() {
        Form->SetClientHeight(202);
        View.SetDefBackground(clWhite);
        View.OnBitmapRequest = [](QObject*, const QString& source, TBitmap*& bitmap, TColor&) {
            if (source != QLatin1String("lime"))
                return;
            bitmap = New<TBitmap>();
            bitmap->SetSize(21, 21);
            bitmap->Canvas().Brush.SetColor(clLime);
            bitmap->Canvas().FillRect({0, 0, 21, 21});
        };
    }

    // The box around all pixels of that colour, in the document
    TRect BoxOf(TColor color) {
        desktop.Process();
        const QImage picture = desktop.Picture(Form->Handle());
        const QRgb wanted = qRgb(color & 0xFF, color >> 8 & 0xFF, color >> 16 & 0xFF);
        TRect box{INT_MAX, INT_MAX, 0, 0};
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                if ((picture.pixel(x, y) | 0xFF000000) == wanted)
                    box = {std::min(box.Left, x), std::min(box.Top, y), std::max(box.Right, x + 1),
                           std::max(box.Bottom, y + 1)};
        return box.Empty() ? TRect() : box.Moved(-1, -1);
    }

    void ExpectNoSeams(int step, const char* what) {
        View.ScrollTo(100);
        PaintedAnew();
        for (int y = 150; y < 400; y += step) {
            View.ScrollTo(y);
            desktop.Process();
            const QImage moved = desktop.Picture(Form->Handle()).copy();
            ASSERT_TRUE(moved == PaintedAnew()) << what << " at " << y;
        }
    }
};

} // namespace

// In the test font a line is 20 pixels high, and the page begins at 10, 5.
TEST_F(Seen, ColoursStayWhereTheyBelong) {
    const struct {
        const char* Html;
        TRect Lime;
    } cases[] = {
        {"<input style='border: none; background-color: lime; width: 50px'><br>text", {12, 7, 58, 31}},
        {"<img width=30 height=30 style='border: 2px solid lime; margin: 10px'>", {18, 13, 52, 47}},
        {"<input type=image width=30 height=30 style='border: 2px solid lime'>", {8, 3, 42, 37}},
        {"<input type=file style='border: 2px solid lime'>", {8, 3, 182, 35}}, // without its button
        {"<table cellspacing=0 cellpadding=20><td bgcolor=lime><input type=radio>", {10, 5, 63, 59}},
        {"<?xml version='1.0'?><body bgcolor=lime>text", {-1, -1, 299, 201}}, // with the viewer's border
        {"<table background=lime cellspacing=0 cellpadding=0><td>text", {10, 5, 50, 25}},
        {"<table background=lime style='background-image: none'><td>text", {}},
        {"<table><td background=lime style='background-image: none'>text", {}},
        {"<table><tr background=lime style='background-image: none'><td>text", {}},
        {"<div style='width: 50px; height: 30px; background: url(lime) center no-repeat'>", {24, 9, 45, 30}},
        {"<table cellspacing=0 cellpadding=5><td><span style='border: 1px solid lime'>a<td>b</table>c<p>d",
         {14, 10, 26, 31}},
        {"<pre><span style='border: 1px solid lime'>a</pre>b<p>c", {9, 5, 21, 26}},
        {"<font style='background: lime'><b style='border: 6px double red'>a</b></font>", {6, 2, 24, 29}},
        {"<ul><li style='display: none; color: lime'>a<li>b</ul>", {}},
        {"<ul><li style='visibility: hidden; color: lime'>a<li>b</ul>", {}},
    };
    for (const auto& c : cases) {
        View.LoadFromString(c.Html, {});
        const TRect box = BoxOf(clLime);
        EXPECT_EQ(c.Lime.Left, box.Left) << c.Html;
        EXPECT_EQ(c.Lime.Top, box.Top) << c.Html;
        EXPECT_EQ(c.Lime.Right, box.Right) << c.Html;
        EXPECT_EQ(c.Lime.Bottom, box.Bottom) << c.Html;
    }
}

TEST_F(Seen, ARadioButtonHasTheColourAroundIt) {
    for (const char* html :
         {"<body bgcolor=lime><input type=radio>", "<div style='background: lime'><input type=radio></div>",
          "<table cellspacing=0 cellpadding=0><td bgcolor=lime><input type=radio>",
          "<table cellspacing=0 cellpadding=0><tr bgcolor=red><td background=lime><input type=radio>"}) {
        View.LoadFromString(html, {});
        desktop.Process();
        EXPECT_EQ(QColor(Qt::green), desktop.Pixel(View.Handle(), {1 + 10, 1 + 5})) << html;
    }
}

TEST_F(Seen, ScrolledBordersFitTogether) {
    for (const char* style : {"1px dotted", "2px dotted", "3px dashed", "5px dotted", "1px solid"}) {
        View.LoadFromString(
            QStringLiteral("<div style='height: 3000px; border: %1 red'>a</div>").arg(QLatin1String(style)),
            {});
        ExpectNoSeams(7, style);
    }
}

TEST_F(Seen, TheFrameAroundACheckBoxIsScrolledAsAWhole) {
    View.LoadFromString(QStringLiteral("a<br>").repeated(15) + "<input type=checkbox>" +
                            QStringLiteral("<br>a").repeated(30),
                        {});
    desktop.Key(VK_TAB);
    ExpectNoSeams(6, "focus"); // an even step, as every other pixel of the frame is a dot
}

TEST_F(Seen, TextStaysWhenPicturesAreSwitchedOff) {
    for (const char* html : {"<img src=lime>a<p>b", "<img src=lime width=50>a<p>b",
                             "<img src=none alt=x>a<p>b", "<img src=none width=50 height=30>a<p>b"}) {
        View.SetViewImages(true);
        View.LoadFromString(QString::fromLatin1(html) + "<font color=fuchsia>c", {});
        const TRect before = BoxOf(clFuchsia);
        for (const bool shown : {false, true}) {
            View.SetViewImages(shown);
            EXPECT_EQ(before.Left, BoxOf(clFuchsia).Left) << html;
            EXPECT_EQ(before.Top, BoxOf(clFuchsia).Top) << html;
        }
    }
}

// Hebrew words run from right to left with all that stands among them.
TEST_F(Seen, ThingsAreHitWhereALineOfTwoDirectionsShowsThem) {
    View.LoadFromString("ab \u05d0<a href=x style='color: fuchsia'>\u05d1\u05d2</a> <img src=lime> \u05d3 cd",
                        {});
    const TRect link = BoxOf(clFuchsia), picture = BoxOf(clLime);
    EXPECT_EQ(91, link.Left);
    EXPECT_EQ(111, link.Right);
    EXPECT_EQ(60, picture.Left);

    QStringList clicked;
    View.OnHotSpotClick = [&](QObject*, const QString& target, bool& handled) {
        clicked << target;
        handled = true;
    };
    for (int x = 15; x < 150; x += 10)
        desktop.Click(View.Handle(), {x, 20});
    EXPECT_EQ(QStringList({"x", "x"}), clicked);
}

TEST_F(Seen, PagesAreReadFromTheLeftInEveryForm) {
    View.LoadFromString("<input value=ab> <select size=2><option>cd</select> <input type=checkbox> ef", {});
    const QImage before = PaintedAnew();
    Form->SetBiDiMode(bdRightToLeft);
    EXPECT_TRUE(PaintedAnew() == before);
}
