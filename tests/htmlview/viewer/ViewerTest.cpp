#include "FormText.h"
#include "ViewerForm.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <set>

namespace {

class Viewer : public ViewerTest {
protected:
    QStringList Results(int count) const { // as the game writes them
        QStringList lines;
        for (int i = 1; i <= count; ++i)
            lines << QStringLiteral("<A HREF=\"%1\">%1</A> - Bob wins 30").arg(i) << "<BR>";
        return lines << "<A NAME=\"end\"></A><BR>";
    }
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

    const QImage unselected = desktop.Picture(Form->Handle()).copy();
    desktop.Press(window, {15, 35}); // a press that goes on to the text selects
    desktop.MoveTo(window, {95, 35});
    desktop.Release(window, {95, 35});
    EXPECT_EQ(QStringList({"1"}), clicked);
    desktop.MoveTo(window, {95, 35});
    EXPECT_NE(crHandPoint, desktop.Pointer);
    desktop.Process();
    const QImage selected = desktop.Picture(Form->Handle());
    for (const int x : {12, 55, 85, 115})
        EXPECT_EQ(x < 95, selected.pixel(x, 27) != unselected.pixel(x, 27)) << x;
}

TEST_F(Viewer, ThePointerIsAHandOverLinksOnly) {
    View.LoadFromLines(Results(60), {});
    desktop.MoveTo(View.Handle(), {15, 15});
    EXPECT_EQ(crHandPoint, desktop.Pointer);
    desktop.MoveTo(View.Handle(), {295, 50}); // the scroll bar
    EXPECT_NE(crHandPoint, desktop.Pointer);
}

TEST_F(Viewer, ALinkStaysCoveredWhileItsMenuIsOpen) {
    View.LoadFromLines(Results(3), {});
    QStringList covered;
    View.OnHotSpotCovered = [&](QObject*, const QString& link) { covered << link; };
    View.OnRightClick = [&](QObject*, const TRightClickParameters& clicked) {
        EXPECT_EQ("2", clicked.URL);
        EXPECT_EQ("2", clicked.ClickWord);
        desktop.LeaveWithMouse();
        desktop.Wait(1000);
        EXPECT_EQ(QStringList({"2"}), covered);
    };
    desktop.Click(View.Handle(), {15, 35}, mbRight);
    desktop.Wait(1000);
    EXPECT_EQ(QStringList({"2", ""}), covered);
}

TEST_F(Viewer, ScrollsWhileTheMiddleButtonPulls) {
    View.LoadFromLines(Results(60), {});
    const HWND window = View.Handle();
    desktop.Click(window, {150, 30}, mbMiddle);
    const int waiting = desktop.Pointer;
    desktop.MoveTo(window, {150, 60});
    desktop.Wait(1000);
    const int lowest = View.VerticalPosition();
    EXPECT_GT(lowest, 50);
    const int down = desktop.Pointer;
    desktop.MoveTo(window, {150, 5});
    desktop.Wait(500);
    EXPECT_LT(View.VerticalPosition(), lowest);
    EXPECT_EQ(3u, std::set({waiting, down, desktop.Pointer}).size());
    desktop.MoveTo(window, {150, 35});
    desktop.Wait(200);
    EXPECT_EQ(waiting, desktop.Pointer);
    desktop.Click(window, {150, 35});
    EXPECT_NE(waiting, desktop.Pointer);
}

TEST_F(Viewer, VisitedLinksHaveTheirColour) {
    View.SetDefVisitedLinkColor(clLime);
    const auto isVisited = [&] {
        desktop.Process();
        const QImage picture = desktop.Picture(Form->Handle());
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                if (picture.pixelColor(x, y) == QColor(Qt::green))
                    return true;
        return false;
    };
    View.LoadFromString("<A HREF='#x'>link</A> <A NAME=x>text</A>", {});
    EXPECT_FALSE(isVisited());
    desktop.Click(View.Handle(), {15, 15});
    desktop.LeaveWithMouse();
    desktop.Wait(500);
    EXPECT_TRUE(isVisited());
    View.SetVisitedMaxCount(0);
    EXPECT_FALSE(isVisited());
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

TEST_F(Viewer, TheTabKeyBringsLinksIntoView) {
    View.LoadFromLines(Results(60), {});
    desktop.Key(VK_TAB);
    EXPECT_EQ(0, View.VerticalPosition()) << "the first is seen already";
    for (int i = 1; i < 30; ++i)
        desktop.Key(VK_TAB);
    const int top = 5 + 29 * 20 - View.VerticalPosition();
    EXPECT_GE(top, 0);
    EXPECT_LE(top, 80);
}

// What scrolling moves must look as if it had been painted anew.
TEST_F(Viewer, ScrolledPixelsAreTheRightOnes) {
    View.LoadFromLines(Results(60), {});
    for (const int y : {16, 40, 300, 290, 0}) {
        View.ScrollTo(y);
        desktop.Process();
        const QImage scrolled = desktop.Picture(Form->Handle()).copy();
        EXPECT_TRUE(scrolled == PaintedAnew()) << y;
    }
}

TEST_F(Viewer, FitsTheWindowAfterAnyNumberOfChanges) {
    const QString page = QStringLiteral("word ").repeated(60);
    View.OnProgress = [&](QObject*, TProgressStage stage, int) {
        if (stage == psEnding && Form->ClientWidth() > 150)
            Form->SetClientWidth(Form->ClientWidth() - 20);
    };
    View.LoadFromString(page, {});
    View.OnProgress = {};
    const int height = View.MaxVertical();
    View.LoadFromString(page, {});
    EXPECT_EQ(140, Form->ClientWidth());
    EXPECT_EQ(View.MaxVertical(), height);
}

TEST_F(Viewer, AMissingFileLeavesTheDocument) {
    View.LoadFromString("old", {});
    int ended = 0;
    View.OnProgress = [&](QObject*, TProgressStage stage, int percent) {
        ended += stage == psEnding && percent == 100;
    };
    try {
        View.LoadFromFile("no.htm");
        ADD_FAILURE();
    } catch (const EInOutError& e) {
        EXPECT_EQ("Can't locate file: no.htm", e.Message());
    }
    EXPECT_EQ(25 + 5, View.MaxVertical());
    EXPECT_FALSE(View.Processing());
    EXPECT_EQ(1, ended);
}

TEST_F(Viewer, AHandlerMayFreeIt) {
    for (const int event : {0, 1, 2}) {
        Form = NewOwned<TViewerForm>(nullptr);
        THTMLViewer* viewer = Form->Viewer;
        const auto free = [&] { Free(std::exchange(Form->Viewer, nullptr)); };
        viewer->LoadFromString("<A HREF=x>link</A>", {});
        if (event == 0)
            viewer->OnHotSpotClick = [&](QObject*, const QString&, bool&) { free(); };
        else if (event == 1)
            viewer->OnMouseDown = [&](QObject*, TMouseButton, TShiftState, int, int) { free(); };
        else
            viewer->OnParseEnd = [&](QObject*) { free(); };
        if (event == 2)
            viewer->LoadFromString("<INPUT><A HREF=x>new</A>", {});
        else
            desktop.Click(viewer->Handle(), {15, 15});
        EXPECT_FALSE(Form->Viewer) << event;
    }
}

TEST_F(Viewer, KeepsItsReadingPositionWhenTheWidthChanges) {
    QStringList lines;
    for (int i = 0; i < 100; ++i)
        lines << QStringLiteral("Paragraph %1 has some words that wrap<P>").arg(i);
    View.LoadFromLines(lines, {});
    View.ScrollTo(1234);
    const int position = View.DocumentPosition();
    Form->SetClientWidth(500);
    EXPECT_NE(1234, View.VerticalPosition());
    EXPECT_NEAR(position >> 16, View.DocumentPosition() >> 16, 1) << "the same paragraph, or the end of it";
}

TEST_F(Viewer, PropertiesStayWithinTheirRange) {
    View.SetPrintScale(10);
    EXPECT_EQ(4, View.PrintScale());
    View.SetPrintScale(0.1);
    EXPECT_EQ(0.25, View.PrintScale());
    View.SetImageCacheCount(50);
    EXPECT_EQ(20, View.ImageCacheCount());
    View.SetImageCacheCount(-5);
    EXPECT_EQ(0, View.ImageCacheCount());
    View.SetServerRoot(" c:\\w\\ ");
    EXPECT_EQ("c:\\w", View.ServerRoot());
}

// One bar must never be there only because of the other.
TEST_F(Viewer, ADocumentThatJustFitsHasNoBars) {
    const auto barsOf = [&](const QString& html) {
        View.LoadFromLines({html}, {});
        int count = 0;
        for (int i = 0; i < View.ControlCount(); ++i)
            count += qobject_cast<TScrollBar*>(View.Controls(i)) && View.Controls(i)->Visible();
        return count;
    };
    const QString line = QStringLiteral("<TR><TD>a</TD></TR>");
    const QString table = QStringLiteral("<TABLE CELLPADDING=0 CELLSPACING=0>%1</TABLE>");
    EXPECT_EQ(barsOf(table.arg(line.repeated(4))), 0); // 90 of 100 pixels
    EXPECT_EQ(barsOf(table.arg(line.repeated(5))), 1);
    EXPECT_EQ(barsOf(table.arg(line.repeated(4)) + "<PRE>" + QString(60, 'w') + "</PRE>"), 2);
}

TEST_F(Viewer, GoesOnWithoutAPanelThatTheProgramFrees) {
    for (const bool atOnce : {true, false}) {
        QPointer<TPanel> panel;
        View.OnPanelCreate = [&](QObject*, const QString&, const QString&, const QString&, ThvPanel* made) {
            panel = made;
            if (atOnce)
                Free(made);
        };
        View.LoadFromString("<PANEL NAME=p>text", {});
        Free(panel);
        View.Repaint();
        View.Clear();
        EXPECT_EQ(View.MaxVertical(), 0);
    }
    View.OnPanelCreate = nullptr;
}

// Whatever a page tells of, its handler may free the viewer, or want to load something else.
TEST_F(Viewer, HandlersMayDoAnythingWhileItLoads) {
    const QString page = "<BODY BACKGROUND=b><BGSOUND SRC=s><META NAME=a CONTENT=b><IMG SRC=p><INPUT VALUE=i>"
                         "<DIV STYLE='background:url(d)'>text</DIV><PANEL NAME=p>";
    using TDo = std::function<void()>;
    const std::function<void(THTMLViewer&, const TDo&)> events[] = {
        [](THTMLViewer& v, const TDo& act) { v.OnProcessing = [=](QObject*, bool) { act(); }; },
        [](THTMLViewer& v, const TDo& act) { v.OnProgress = [=](QObject*, TProgressStage, int) { act(); }; },
        [](THTMLViewer& v, const TDo& act) {
            v.OnSoundRequest = [=](QObject*, const QString&, int, bool) { act(); };
        },
        [](THTMLViewer& v, const TDo& act) { v.OnParseBegin = [=](QObject*, QString&) { act(); }; },
        [](THTMLViewer& v, const TDo& act) {
            v.OnMeta = [=](QObject*, const QString&, const QString&, const QString&) { act(); };
        },
        [](THTMLViewer& v, const TDo& act) {
            v.OnImageRequest = [=](QObject*, const QString&, TMemoryStream*&) { act(); };
        },
        [](THTMLViewer& v, const TDo& act) {
            v.OnBitmapRequest = [=](QObject*, const QString&, TBitmap*&, TColor&) { act(); };
        },
        [](THTMLViewer& v, const TDo& act) {
            v.OnPanelCreate = [=](QObject*, const QString&, const QString&, const QString&, ThvPanel*) {
                act();
            };
        },
        [](THTMLViewer& v, const TDo& act) { v.OnPanelDestroy = [=](QObject*, ThvPanel*) { act(); }; },
    };
    for (size_t event = 0; event < std::size(events); ++event) {
        Form = NewOwned<TViewerForm>(nullptr);
        THTMLViewer* viewer = Form->Viewer;
        int calls = 0;
        events[event](*viewer, [&] {
            if (++calls < 5) // when all is done it does load
                Form->Viewer->LoadFromString("another", {});
        });
        viewer->LoadFromString(page, {});
        viewer->LoadFromString(page, {});
        EXPECT_GT(calls, 0) << event;
        EXPECT_FALSE(viewer->Processing()) << event;

        events[event](*viewer, [&] {
            if (Form->Viewer)
                Free(std::exchange(Form->Viewer, nullptr));
        });
        viewer->LoadFromString(page, {});
        EXPECT_FALSE(Form->Viewer) << event;
    }
}

TEST_F(Viewer, RemembersWhatWasShown) {
    TDocumentHistory history;
    history.SetMaxCount(2);
    const auto shown = [](const char* file, int position) {
        return TDocumentHistory::PositionObj{file, {}, 0, position, {}};
    };
    EXPECT_TRUE(history.Push(shown("", 0), shown("a", 0)));
    EXPECT_TRUE(history.Push(shown("a", 7), shown("b", 0)));
    EXPECT_TRUE(history.Push(shown("b", 0), shown("c", 0)));
    EXPECT_FALSE(history.Push(shown("c", 0), shown("c", 0)));
    ASSERT_EQ(2u, history.Entries().size());
    EXPECT_EQ("c", history.Entries()[0].FileName);
    EXPECT_EQ("b", history.Entries()[1].FileName);

    TVisitedLinks visited;
    for (const char* target : {"c", "b", "a", "B"})
        visited.Add(target);
    EXPECT_EQ(QStringList({"B", "a", "c"}), visited.Targets());
    visited.SetMaxCount(1);
    EXPECT_EQ(QStringList({"B"}), visited.Targets());
}

TEST_F(Viewer, SelectsWordsByDoubleClick) {
    View.LoadFromString("one two3, four", {});
    desktop.DoubleClick(View.Handle(), {10 + 55, 15});
    desktop.Process();
    const QImage selected = desktop.Picture(Form->Handle()).copy();
    EXPECT_NE(selected.pixel(11 + 41, 7), selected.pixel(11 + 81, 7)) << "the word and what follows";
    View.SetNoSelect(true);
    desktop.Process();
    EXPECT_FALSE(selected == desktop.Picture(Form->Handle()));
}

TEST_F(Viewer, APressInOnePageFollowsNothingInTheNext) {
    View.LoadFromString("text", {});
    int clicks = 0;
    View.OnHotSpotClick = [&](QObject*, const QString&, bool&) { ++clicks; };
    desktop.Press(View.Handle(), {15, 15});
    View.LoadFromString("<A HREF=x>link</A>", {});
    desktop.Release(View.Handle(), {15, 15});
    EXPECT_EQ(0, clicks);
    desktop.Click(View.Handle(), {15, 15});
    EXPECT_EQ(1, clicks);
}

TEST_F(Viewer, StopsScrollingWhenTheButtonIsReleased) {
    for (const TShiftState modifiers : {TShiftState(), TShiftState(ssShift)}) {
        View.LoadFromLines(Results(60), {});
        desktop.Press(View.Handle(), {150, 50}, mbLeft, modifiers);
        desktop.MoveTo(View.Handle(), {150, 110}, modifiers);
        desktop.Wait(300);
        EXPECT_GT(View.VerticalPosition(), 0);
        desktop.Release(View.Handle(), {150, 110}, mbLeft, modifiers);
        const int reached = View.VerticalPosition();
        desktop.Wait(500);
        EXPECT_EQ(reached, View.VerticalPosition());
    }
}

TEST_F(Viewer, FindsLinksFromWhereThePageStands) {
    const struct {
        const char* Html;
        const char* Link;
        const char* Name;
    } cases[] = {
        {"a", "x.html", "/w/x.html"},
        {"a", "file:///home/x.html", "/home/x.html"},
        {"a", "http://host/x.html", "http://host/x.html"},
        {"<BASE HREF='file:///w/sub/index.html'>", "x.html", "/w/sub/x.html"},
        {"<BASE HREF='file:///w/sub/'>", "../x.html", "/w/x.html"},
    };
    for (const auto& c : cases) {
        View.LoadFromString(c.Html, "/w/page.html");
        EXPECT_EQ(c.Name, View.ExpandLinkName(c.Link)) << c.Html;
    }
}

TEST_F(Viewer, IsLaidOutForTheWidthThatItHasInTheEnd) {
    const QString page = "<IMG SRC=x WIDTH=10 HEIGHT=10>" + QStringLiteral(" words").repeated(100);
    Form->SetClientWidth(500);
    View.LoadFromString(page, {});
    const int height = View.MaxVertical();
    Form->SetClientWidth(300);
    View.OnImageRequest = [&](QObject*, const QString&, TMemoryStream*&) { Form->SetClientWidth(500); };
    View.LoadFromString(page, {});
    EXPECT_EQ(height, View.MaxVertical());
}

TEST_F(Viewer, ThePointerOverTextIsThatOfTheViewer) {
    View.SetCursor(crIBeam);
    View.LoadFromString("text<P><A HREF=x>link</A>", {});
    const std::pair<TPoint, int> pointers[] = {
        {{15, 15}, crIBeam}, {{200, 90}, crArrow}, {{15, 49}, crHandPoint}, {{15, 15}, crIBeam}};
    for (const auto& [point, pointer] : pointers) {
        desktop.MoveTo(View.Handle(), point);
        EXPECT_EQ(pointer, desktop.Pointer) << point.X << ", " << point.Y;
    }
}

TEST_F(Viewer, EachPageEndsTheSoundOfTheLast) {
    int ends = 0;
    View.OnSoundRequest = [&](QObject*, const QString&, int, bool terminate) { ends += terminate; };
    View.LoadFromString("a", {});
    EXPECT_EQ(1, ends);
    View.Clear();
    EXPECT_EQ(2, ends);
    const QTemporaryDir folder;
    QImage(5, 5, QImage::Format_RGB32).save(folder.filePath("a.png"));
    View.LoadImageFile(folder.filePath("a.png"));
    EXPECT_EQ(2, ends) << "a picture goes with it";
}

TEST_F(Viewer, ComesFromFormsThatKnowMore) {
    RegisterClasses<THTMLViewer>();
    const Owned<TForm> form = NewOwned<TForm>(nullptr);
    ReadFormText(R"(object Form: TForm
  object Viewer: THTMLViewer
    AutoSize = True
    Height = 90
    ImeMode = imDontCare
    OnPrintHTMLHeader = Printed
    OnPrintHTMLFooter = Printed
    OnPanelPrint = Printed
  end
end)",
                 form.get());
    form->Show();
    EXPECT_EQ(qobject_cast<THTMLViewer*>(form->FindComponent("Viewer"))->Height(), 90);
}
