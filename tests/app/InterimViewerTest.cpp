#include "InterimViewer.h"

#include "Forms.h"
#include "ScriptDesktop.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

class TViewerForm : public TForm {
public:
    void Create(TComponent* owner) override {
        CreateNew(owner);
        SetClientWidth(300);
        SetClientHeight(100);
        Viewer = New<THTMLViewer>(this);
        Viewer->SetAlign(alClient);
        Viewer->SetParent(this);
        SetVisible(true);
    }

    THTMLViewer* Viewer = nullptr;
};

class Viewer : public testing::Test {
protected:
    // As a player looks for a link: until the pointer is a hand.
    bool ClickLink() {
        for (int y = 0; y < View.Height(); y += 5)
            for (int x = 0; x < View.Width() / 2; x += 5) {
                desktop.MoveTo(View.Handle(), {x, y});
                if (desktop.Pointer != crHandPoint)
                    continue;
                desktop.Click(View.Handle(), {x, y});
                return true;
            }
        return false;
    }

    QStringList LongText() const {
        QStringList lines{"<A HREF=\"#end\">Down</A><BR>"};
        for (int i = 1; i <= 50; ++i)
            lines << QStringLiteral("%1<BR>").arg(i);
        return lines << "<A NAME=\"end\"></A><BR>";
    }

    Owned<TViewerForm> Form = NewOwned<TViewerForm>(nullptr);
    THTMLViewer& View = *Form->Viewer;
};

} // namespace

TEST_F(Viewer, TellsOfAClickedLink) {
    View.LoadFromLines(LongText(), {});
    QString clicked;
    View.OnHotSpotClick = [&](QObject*, const QString& link, bool& handled) {
        clicked = link;
        handled = true;
    };
    ASSERT_TRUE(ClickLink());
    EXPECT_EQ(clicked, "#end");
    EXPECT_EQ(View.VerticalPosition(), 0);

    View.OnHotSpotClick = nullptr;
    ASSERT_TRUE(ClickLink());
    EXPECT_GT(View.VerticalPosition(), 500);
    EXPECT_FALSE(ClickLink()); // it is out of sight
}

TEST_F(Viewer, ScrollsToEveryEnd) {
    View.LoadFromLines(LongText(), {});
    EXPECT_FALSE(View.ScrollToAnchor("nowhere"));
    EXPECT_TRUE(View.ScrollToAnchor("end"));
    const int end = View.VerticalPosition();
    desktop.Wheel(View.Handle(), {50, 50}, 120);
    EXPECT_LT(View.VerticalPosition(), end);
    desktop.Wheel(View.Handle(), {50, 50}, -1200);
    EXPECT_EQ(View.VerticalPosition(), end);

    View.LoadFromLines({"short"}, {});
    EXPECT_EQ(View.VerticalPosition(), 0);
    desktop.Wheel(View.Handle(), {50, 50}, -120);
    EXPECT_EQ(View.VerticalPosition(), 0);
}

TEST_F(Viewer, BreaksPreformattedLinesOnce) {
    const auto height = [this](const QStringList& lines) {
        View.LoadFromLines(lines, {});
        View.ScrollTo(100000);
        return View.VerticalPosition();
    };
    const QStringList plain(40, "a");
    QStringList broken = plain;
    broken.replaceInStrings("a", "a<BR>");
    EXPECT_EQ(height(QStringList("<PRE>") + broken + QStringList("</PRE>")),
              height(QStringList("<PRE>") + plain + QStringList({"", "</PRE>"})));
}

TEST_F(Viewer, LoadsNothingThatTheTextNames) {
    const QTemporaryDir folder;
    const QString fileName = folder.filePath("red.png");
    QImage picture(100, 100, QImage::Format_RGB32);
    picture.fill(Qt::red);
    ASSERT_TRUE(picture.save(fileName));
    for (const QString& source : {fileName, "file://" + fileName}) {
        View.LoadFromLines({QStringLiteral("<IMG SRC=\"%1\">").arg(source)}, {});
        desktop.Process();
        EXPECT_NE(desktop.Pixel(View.Handle(), {50, 50}), QColor(Qt::red));
    }
}
