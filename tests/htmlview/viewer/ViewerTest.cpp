#include "Htmlview.h"

#include "Forms.h"
#include "Input.h"
#include "ScriptDesktop.h"

#include <gtest/gtest.h>

namespace {

class TViewerForm : public TForm {
public:
    void Create(TComponent* owner) override {
        CreateNew(owner);
        SetClientWidth(300);
        SetClientHeight(102);
        Viewer = New<THTMLViewer>(this);
        Viewer->SetAlign(alClient);
        Viewer->SetParent(this);
        SetVisible(true);
    }

    THTMLViewer* Viewer = nullptr;
};

class Viewer : public testing::Test {
protected:
    QStringList Results(int count) const { // as the game writes them
        QStringList lines;
        for (int i = 1; i <= count; ++i)
            lines << QStringLiteral("<A HREF=\"%1\">%1</A> - Bob wins 30").arg(i) << "<BR>";
        return lines << "<A NAME=\"end\"></A><BR>";
    }

    Owned<TViewerForm> Form = NewOwned<TViewerForm>(nullptr);
    THTMLViewer& View = *Form->Viewer;
};

} // namespace

TEST_F(Viewer, ShowsTheEndOfTheResults) {
    View.LoadFromLines(Results(60), {});
    EXPECT_EQ(0, View.VerticalPosition());
    const int last = View.MaxVertical() - 100; // the panel's height
    EXPECT_TRUE(View.ScrollToAnchor("END"));
    EXPECT_EQ(last, View.VerticalPosition());
    EXPECT_FALSE(View.ScrollToAnchor(""));
    EXPECT_FALSE(View.ScrollToAnchor("#nope"));
    EXPECT_EQ(last, View.VerticalPosition());

    View.LoadFromLines(Results(61), {});
    EXPECT_TRUE(View.ScrollToAnchor("end"));
    EXPECT_EQ(last + 20, View.VerticalPosition());
}

TEST_F(Viewer, TellsOfAClickedLinkOnce) {
    View.LoadFromLines(Results(3), {});
    QStringList clicked;
    View.OnHotSpotClick = [&](QObject*, const QString& link, bool& handled) {
        clicked << link;
        handled = true;
    };
    const HWND window = View.Handle();
    desktop.MoveTo(window, {15, 15});
    EXPECT_EQ(crHandPoint, desktop.Pointer);
    desktop.Click(window, {15, 15});
    EXPECT_EQ(QStringList({"1"}), clicked);

    desktop.Press(window, {15, 35}); // a press that goes on to the text selects
    desktop.MoveTo(window, {95, 35});
    desktop.Release(window, {95, 35});
    EXPECT_EQ(QStringList({"1"}), clicked);
    desktop.MoveTo(window, {95, 35});
    EXPECT_NE(crHandPoint, desktop.Pointer);
}

TEST_F(Viewer, ScrollsByWheelAndKeys) {
    View.LoadFromLines(Results(60), {});
    desktop.Wheel(View.Handle(), {50, 50}, -120);
    EXPECT_EQ(48, View.VerticalPosition());
    for (int i = 0; i < 8; ++i)
        desktop.Wheel(View.Handle(), {50, 50}, -15);
    EXPECT_EQ(96, View.VerticalPosition());
    View.SetFocus();
    desktop.Key(VK_UP);
    EXPECT_EQ(80, View.VerticalPosition());
    desktop.Key(VK_NEXT);
    EXPECT_EQ(80 + 84, View.VerticalPosition());
    desktop.Key(VK_END);
    desktop.Key(VK_NEXT);
    EXPECT_EQ(View.MaxVertical() - 100, View.VerticalPosition());
    desktop.Key(VK_HOME);
    EXPECT_EQ(0, View.VerticalPosition());
}

// What scrolling moves must look as if it had been painted anew.
TEST_F(Viewer, ScrolledPixelsAreTheRightOnes) {
    View.LoadFromLines(Results(60), {});
    for (const int y : {16, 40, 300, 290, 0}) {
        View.ScrollTo(y);
        desktop.Process();
        const QImage scrolled = desktop.Picture(Form->Handle()).copy();
        View.Repaint();
        EXPECT_TRUE(scrolled == desktop.Picture(Form->Handle())) << y;
    }
}
