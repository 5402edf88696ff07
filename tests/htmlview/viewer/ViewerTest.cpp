#include "Application.h"
#include "Bitmap.h"
#include "FileNames.h"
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
    int BarCount() const { return BarCount(View); }
    static int BarCount(const THTMLViewer& viewer) { // of the scroll bars that are there
        int count = 0;
        for (int i = 0; i < viewer.ControlCount(); ++i)
            count += qobject_cast<TScrollBar*>(viewer.Controls(i)) && viewer.Controls(i)->Visible();
        return count;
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

TEST_F(Viewer, AClickWithShiftExtendsTheSelection) {
    View.LoadFromString("one two three", {});
    desktop.Process();
    const QImage unselected = desktop.Picture(Form->Handle()).copy();
    desktop.Drag(View.Handle(), {32, 15}, {52, 15});
    for (const int end : {112, 82}) {
        desktop.Click(View.Handle(), {end, 15}, mbLeft, ssShift);
        desktop.Process();
        const QImage selected = desktop.Picture(Form->Handle());
        for (const int x : {25, 35, 55, 75, 85, 105, 115})
            EXPECT_EQ(x > 30 && x < end, selected.pixel(x, 7) != unselected.pixel(x, 7)) << x;
    }
}

TEST_F(Viewer, APictureBesideSelectedTextIsALinkAllTheSame) {
    View.OnBitmapRequest = [](QObject*, const QString&, TBitmap*& bitmap, TColor&) {
        bitmap = New<TBitmap>();
        bitmap->SetSize(40, 40);
    };
    int clicks = 0;
    View.OnHotSpotClick = [&](QObject*, const QString&, bool& handled) { handled = ++clicks > 0; };
    View.LoadFromString("<A HREF=x><IMG SRC=y ALIGN=right></A>word", {});
    desktop.DoubleClick(View.Handle(), {15, 15});
    desktop.Click(View.Handle(), {270, 20});
    EXPECT_EQ(clicks, 1);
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
        throw Exception("no menu");
    };
    desktop.Answer(IDOK);
    desktop.Click(View.Handle(), {15, 35}, mbRight);
    desktop.Wait(1000);
    EXPECT_EQ(QStringList({"2", ""}), covered);
}

TEST_F(Viewer, ALinkThatIsClearedUnderTheMouseIsLeftWithIt) {
    View.LoadFromLines(Results(3), {});
    QStringList covered;
    View.OnHotSpotCovered = [&](QObject*, const QString& link) { covered << link; };
    desktop.MoveTo(View.Handle(), {15, 35});
    View.Clear();
    desktop.LeaveWithMouse();
    desktop.Wait(1000);
    EXPECT_EQ(QStringList({"2", ""}), covered);
}

TEST_F(Viewer, ShowsNothingOfAPageThatIsCleared) {
    desktop.Process();
    const QImage before = desktop.Picture(Form->Handle()).copy();
    View.LoadFromString("text", {});
    desktop.Process();
    EXPECT_NE(desktop.Picture(Form->Handle()), before);
    View.Clear();
    desktop.Process();
    EXPECT_EQ(desktop.Picture(Form->Handle()), before);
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

    View.LoadFromString("<A HREF='#y'>link</A> <A NAME=y>text</A>", {});
    EXPECT_FALSE(isVisited());
    View.ScrollToAnchor("y");
    EXPECT_TRUE(isVisited());

    const QTemporaryDir folder;
    WriteWholeFile(folder.filePath("b.html"), "<A HREF='#'>to the top</A>");
    View.LoadFromString("<A HREF=b.html>b</A>", folder.filePath("a.html"));
    desktop.Click(View.Handle(), {15, 15});
    desktop.LeaveWithMouse();
    desktop.Wait(500);
    EXPECT_EQ(folder.filePath("b.html"), View.CurrentFile());
    EXPECT_FALSE(isVisited());
    View.SetVisitedMaxCount(0);
    EXPECT_FALSE(isVisited());
}

TEST_F(Viewer, VisitedLinksHaveRoomForTheirLetters) {
    const QTemporaryDir folder;
    const QString page = folder.filePath("b.html");
    WriteWholeFile(page, "<STYLE>a:visited {letter-spacing: 20px}</STYLE><A HREF=b.html>one two three</A>");
    View.LoadFromFile(page);
    const int height = View.MaxVertical();
    View.LoadFromString("<A HREF=b.html>b</A>", folder.filePath("a.html"));
    desktop.Click(View.Handle(), {15, 15});
    EXPECT_EQ(height + 20, View.MaxVertical()) << "one line more";
    View.LoadFromFile(page);
    EXPECT_EQ(height + 20, View.MaxVertical());
}

TEST_F(Viewer, ALinkToAMissingPageIsNotVisited) {
    const auto onException = std::exchange(Application().OnException, [](QObject*, const Exception&) {});
    const QString page = "<STYLE>a:visited {letter-spacing: 20px}</STYLE><A HREF=no.html>one two three</A>";
    View.LoadFromString(page, {});
    const int height = View.MaxVertical();
    desktop.Click(View.Handle(), {15, 15});
    View.LoadFromString(page, {});
    EXPECT_EQ(height, View.MaxVertical());
    Application().OnException = onException;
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

    const int before = View.VerticalPosition();
    while (View.VerticalPosition() == before)
        desktop.Key(VK_TAB, ssShift);
    EXPECT_GE(View.VerticalPosition(), before - 20) << "by one line";
}

TEST_F(Viewer, TheTabKeyFindsWhatStandsBesideAPicture) {
    View.LoadFromString("a<P><IMG SRC=x WIDTH=20 HEIGHT=500><INPUT><A HREF=y>link</A>", {});
    for (int stop = 0; stop < 2; ++stop) {
        View.ScrollTo(0);
        desktop.Key(VK_TAB);
        EXPECT_GT(View.VerticalPosition(), 400) << stop;
    }
}

TEST_F(Viewer, TheTabKeyGoesOnFromWhatIsInView) {
    View.LoadFromLines(Results(60), {});
    int link = 0;
    View.OnHotSpotClick = [&](QObject*, const QString& name, bool& handled) {
        link = name.toInt();
        handled = true;
    };
    const std::pair<const char*, std::function<void()>> scrolls[] = {
        {"page", [&] { desktop.Key(VK_NEXT); }},
        {"wheel",
         [&] {
             desktop.Wheel(View.Handle(), {50, 50}, -960);
         }},
        {"end", [&] { View.ScrollToAnchor("end"); }},
        {"click",
         [&] {
             desktop.Click(View.Handle(), {150, 50});
         }}, // the viewer has the focus
        {"back", [&] { View.ScrollTo(123); }},
        {"top", [&] { desktop.Key(VK_HOME); }},
    };
    for (const TShiftState shift : {TShiftState(), TShiftState(ssShift)})
        for (const auto& [name, scroll] : scrolls) {
            scroll();
            const int y = View.VerticalPosition();
            desktop.Key(VK_TAB, shift);
            desktop.Key(VK_RETURN);
            EXPECT_EQ(View.VerticalPosition(), y) << name;
            const int first = (y + 14) / 20 + 1, last = std::min((y + 95) / 20, 60);
            EXPECT_EQ(link, shift ? last : first) << name;
        }
}

TEST_F(Viewer, TheTabKeyFindsControlsInView) {
    const QString gap = QStringLiteral("<BR>").repeated(20);
    View.LoadFromString("<INPUT VALUE=1>" + gap + "<INPUT VALUE=2>" + gap + "<INPUT VALUE=3>" + gap, {});
    const auto next = [&](int y, TShiftState shift = {}) {
        View.ScrollTo(y);
        desktop.Key(VK_TAB, shift);
        return Form->ActiveControl()->Text();
    };
    EXPECT_EQ(next(0), "1");
    EXPECT_EQ(next(780), "3");
    EXPECT_EQ(next(380, ssShift), "2");
    EXPECT_EQ(next(500), "3") << "none is in view, so the next one below";
    EXPECT_EQ(next(500, ssShift), "2");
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

// A bar that shows how far a page is takes room from it meanwhile.
TEST_F(Viewer, FitsTheRoomThatABarHasLeft) {
    const QString page = QStringLiteral("word ").repeated(60);
    View.LoadFromString(page, {});
    const int height = View.MaxVertical();
    auto* bar = New<TPanel>(Form.get());
    bar->SetVisible(false);
    bar->SetAlign(alRight);
    bar->SetWidth(100);
    bar->SetParent(Form.get());
    int shown = 0;
    View.OnProgress = [&](QObject*, TProgressStage stage, int) {
        shown += stage == psStarting;
        bar->SetVisible(stage != psEnding);
    };
    View.LoadFromString(page, {});
    EXPECT_EQ(1, shown);
    EXPECT_EQ(height, View.MaxVertical());
}

TEST_F(Viewer, TellsHowMuchOfAPageIsRead) {
    std::vector<int> told;
    View.OnProgress = [&](QObject*, TProgressStage, int percent) { told.push_back(percent); };
    View.LoadFromString(QString(3 * 4096, 'a'), {});
    EXPECT_EQ(std::vector({0, 25, 50, 75, 100}), told);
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

TEST_F(Viewer, WhatIsReadStaysWhenTheWidthChanges) {
    const QString words = QStringLiteral("Some words that wrap more often in a narrow window ");
    const QString pages[] = {
        (words + "<P>").repeated(100),
        words.repeated(100),
        "<TABLE>" + ("<TR><TD>x<TD>" + words).repeated(100) + "</TABLE>",
    };
    const auto firstCharacter = [&] { return int(View.DocumentPosition() >> 32); };
    for (const QString& page : pages) {
        Form->SetClientWidth(500);
        View.LoadFromString(page, {});
        View.ScrollTo(1234);
        const int read = firstCharacter();
        for (int width = 490; width >= 200; width -= 10) {
            Form->SetClientWidth(width);
            EXPECT_NEAR(read, firstCharacter(), width / 10) << width << page.left(20).toStdString();
        }
        EXPECT_NE(1234, View.VerticalPosition());
        Form->SetClientWidth(500);
        EXPECT_EQ(1234, View.VerticalPosition());
    }
}

TEST_F(Viewer, FindsPlacesInAnyLengthOfText) {
    View.LoadFromString(QStringLiteral("word ").repeated(20'000), {});
    ASSERT_GT(View.MaxVertical(), 0xFFFF + 1000);
    View.ScrollTo(0xFFFF + 505);
    const qint64 position = View.DocumentPosition();
    View.ScrollTo(0);
    View.SetDocumentPosition(position);
    EXPECT_EQ(0xFFFF + 505, View.VerticalPosition());
}

TEST_F(Viewer, TheHorizontalBarEndsWhereTheTextEnds) {
    const QString line = "<DIV><PRE>" + QString(900, 'w') + "</PRE></DIV>";
    for (const QString& page : {line, "<TABLE><TR><TD>" + line + "</TABLE>"}) {
        View.LoadFromString(page, {});
        int reach = 0;
        for (int i = 0; i < View.ControlCount(); ++i)
            if (const auto* bar = qobject_cast<TScrollBar*>(View.Controls(i)))
                reach = std::max(reach, bar->Max());
        EXPECT_GE(reach, 9000) << page.left(10).toStdString();
    }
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
        return BarCount();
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

TEST_F(Viewer, LeavesAPanelTheSizeThatTheProgramGivesItLater) {
    TPanel* panel = nullptr;
    View.OnPanelCreate = [&](QObject*, const QString&, const QString&, const QString&, ThvPanel* made) {
        panel = made;
    };
    View.LoadFromString("<PANEL NAME=p>text", {});
    EXPECT_EQ(panel, panel->Owner()->FindComponent("P"));
    panel->SetHeight(60);
    Form->SetClientWidth(250);
    EXPECT_EQ(panel->Height(), 60);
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

TEST_F(Viewer, ShowsTheFocusWhenTheUserComesBackFromAnotherProgram) {
    View.LoadFromString("<INPUT TYPE=checkbox>", {});
    desktop.Key(VK_TAB);
    desktop.Process();
    const QImage before = desktop.Picture(Form->Handle()).copy();
    desktop.Activate(NoWindow);
    View.Repaint();
    PaintedAnew();
    desktop.Activate(Form->Handle());
    EXPECT_TRUE(desktop.Picture(Form->Handle()) == before);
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

TEST_F(Viewer, AWordReachesFromItsFirstLetterToItsLast) {
    View.LoadFromString("a two3, b", {});
    QString word;
    View.OnRightClick = [&](QObject*, const TRightClickParameters& clicked) { word = clicked.ClickWord; };
    const std::pair<int, const char*> cases[] = {{29, ""}, {32, "two3"}, {69, "two3"}, {72, ""}};
    for (const auto& [x, expected] : cases) {
        desktop.Click(View.Handle(), {x, 15}, mbRight);
        EXPECT_EQ(word, expected) << x;
    }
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

TEST_F(Viewer, AClickCountsWhereItWasPressed) {
    const struct {
        TPoint From, To;
        QStringList Clicked;
    } cases[] = {
        {{14, 15}, {17, 16}, {"1"}}, // a tremble over the middle of the character
        {{14, 23}, {14, 26}, {"1"}}, // and on to the next link
        {{22, 15}, {18, 15}, {}},    // from the text beside it
        {{14, 15}, {14, 35}, {}},
    };
    QStringList clicked;
    View.OnHotSpotClick = [&](QObject*, const QString& link, bool& handled) {
        clicked << link;
        handled = true;
    };
    for (const bool noSelect : {false, true})
        for (const auto& [from, to, links] : cases) {
            View.SetNoSelect(noSelect);
            View.LoadFromLines(Results(3), {});
            clicked.clear();
            desktop.Wait(1000); // else it is a double click
            desktop.Press(View.Handle(), from);
            desktop.MoveTo(View.Handle(), to);
            desktop.Release(View.Handle(), to);
            EXPECT_EQ(links, clicked) << from.X << ", " << from.Y;
        }
}

TEST_F(Viewer, ASlipOnAPictureThatTellsThePointIsAClick) {
    QStringList clicked;
    View.OnHotSpotClick = [&](QObject*, const QString& link, bool& handled) {
        clicked << link;
        handled = true;
    };
    View.LoadFromString("<A HREF=go><IMG SRC=x WIDTH=40 HEIGHT=40 BORDER=0 ISMAP></A>", {});
    desktop.Press(View.Handle(), {20, 20});
    desktop.Release(View.Handle(), {30, 20});
    EXPECT_EQ(QStringList("go?9,14"), clicked);
}

TEST_F(Viewer, AllButtonsCountWhereTheyWerePressed) {
    QStringList told;
    View.OnRightClick = [&](QObject*, const TRightClickParameters& clicked) { told << clicked.URL; };
    View.OnImageClick = [&](QObject*, TImageObj* image, TMouseButton, TShiftState, int x, int) {
        told << image->Url().section('/', -1) << QString::number(x);
    };
    View.OnPanelCreate = [](QObject*, const QString&, const QString&, const QString&, ThvPanel* panel) {
        panel->ShowPanel = false;
    };
    const QString page = "<IMG SRC=x WIDTH=30 HEIGHT=30> <A HREF=a>aaa</A><A HREF=b>bbb</A>"
                         "<PANEL NAME=p WIDTH=30 HEIGHT=30>";
    const struct {
        TMouseButton Button;
        int From, To;
        bool LoadsPage;
        QStringList Told;
    } cases[] = {
        {mbLeft, 20, 22, false, {"x", "9"}}, {mbLeft, 60, 20, false, {}},     {mbLeft, 20, 60, false, {}},
        {mbLeft, 20, 20, true, {}},          {mbRight, 78, 82, false, {"a"}}, {mbRight, 78, 78, true, {}},
        {mbRight, 82, 78, false, {"b"}},     {mbLeft, 120, 120, false, {}},
    };
    for (const auto& c : cases) {
        told.clear();
        View.LoadFromString(page, {});
        desktop.Press(View.Handle(), {c.From, 25}, c.Button);
        if (c.LoadsPage)
            View.LoadFromString(page, {});
        desktop.Release(View.Handle(), {c.To, 25}, c.Button);
        EXPECT_EQ(c.Told, told) << c.Button << ": " << c.From << " to " << c.To;
    }
}

// What takes the focus away from the field loads another page.
TEST_F(Viewer, AClickFollowsNothingInThePageThatComesMeanwhile) {
    View.LoadFromString("<INPUT VALUE=a ONCHANGE=c><BR><A HREF=help>help</A>", {});
    QStringList clicked;
    View.OnHotSpotClick = [&](QObject*, const QString& link, bool&) { clicked << link; };
    View.OnObjectChange = [&](QObject*, TFormControlObj*, const QString&) {
        View.LoadFromString("<BR><A HREF=delete>delete</A><BR><A HREF=delete>delete</A>", {});
    };
    desktop.Process();
    desktop.Click(View.Handle(), {15, 15});
    desktop.Type("x");
    desktop.Click(View.Handle(), {15, 35});
    EXPECT_EQ(QStringList(), clicked);
    desktop.Click(View.Handle(), {15, 35});
    EXPECT_EQ(QStringList({"delete"}), clicked);
}

TEST_F(Viewer, EachQuickClickTurnsAPage) {
    int page = 0;
    const auto show = [&] { View.LoadFromString(QStringLiteral("<A HREF=next>next</A> %1").arg(page), {}); };
    View.OnHotSpotClick = [&](QObject*, const QString&, bool&) {
        ++page;
        show();
    };
    show();
    for (int i = 0; i < 6; ++i) {
        desktop.Press(View.Handle(), {15, 15});
        desktop.Release(View.Handle(), {15, 15});
    }
    EXPECT_EQ(6, page);
}

TEST_F(Viewer, ADoubleClickFollowsOneLink) {
    QStringList followed;
    View.OnHotSpotClick = [&](QObject*, const QString& url, bool&) {
        followed << url;
        View.LoadFromString("<A HREF=back>Back</A>", {});
    };
    View.LoadFromString("<A HREF=hand>Hand</A>", {});
    desktop.DoubleClick(View.Handle(), {15, 15});
    EXPECT_EQ(followed, QStringList("hand"));
    desktop.Click(View.Handle(), {15, 15});
    EXPECT_EQ(followed.size(), 2);
}

TEST_F(Viewer, ADoubleClickOnAPictureFollowsNothingInTheNextPage) {
    int followed = 0;
    View.OnHotSpotClick = [&](QObject*, const QString&, bool&) { ++followed; };
    View.OnImageClick = [&](auto&&...) { View.LoadFromString("<A HREF=next>next</A>", {}); };
    View.LoadFromString("<IMG SRC=x WIDTH=30 HEIGHT=30>", {});
    desktop.DoubleClick(View.Handle(), {15, 15});
    EXPECT_EQ(followed, 0);
    desktop.Click(View.Handle(), {15, 15});
    EXPECT_EQ(followed, 1);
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

TEST_F(Viewer, StaysWhereItIsWhenADoubleClickEndsBelowIt) {
    View.LoadFromLines(Results(60), {});
    desktop.Click(View.Handle(), {150, 50});
    desktop.Press(View.Handle(), {150, 50});
    desktop.MoveTo(View.Handle(), {150, 110});
    desktop.Wait(500);
    EXPECT_EQ(0, View.VerticalPosition());
    desktop.Release(View.Handle(), {150, 110});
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

TEST_F(Viewer, FindsAStyleSheetBesideThePageThatNamesIt) {
    const QTemporaryDir folder;
    WriteWholeFile(folder.filePath("s.css"), "p {text-align: right}");
    View.LoadFromString("<BASE HREF='http://host/'>a", {});
    View.LoadFromString("<LINK REL=stylesheet HREF=s.css><P><A HREF=x>a</A>", folder.filePath("a.html"));
    desktop.MoveTo(View.Handle(), {285, 15});
    EXPECT_EQ(crHandPoint, desktop.Pointer);
}

TEST_F(Viewer, ShowsAPageWithoutTheStyleSheetThatAHandlerFailsToGive) {
    View.OnhtStreamRequest = [](QObject*, const QString&, TMemoryStream*&) { throw Exception("offline"); };
    EXPECT_NO_THROW(View.LoadFromString("<LINK REL=stylesheet HREF=x><TITLE>all of it</TITLE>", {}));
    EXPECT_EQ("all of it", View.DocumentTitle());
}

TEST_F(Viewer, FollowsLinksWithEscapes) {
    const QTemporaryDir folder;
    const std::pair<const char*, const char*> links[] = {
        {"%C3%BCber.html", "\u00FCber.html"}, {"a%20b.html", "a b.html"},   {"50%.html", "50%.html"},
        {"c%23.html#x", "c#.html"},           {"100%25.html", "100%.html"}, {"x%41y.html", "x%41y.html"},
    };
    for (const auto& [link, file] : links)
        WriteWholeFile(folder.filePath(file), "<A NAME=x>there</A>");
    for (const auto& [link, file] : links) {
        WriteWholeFile(folder.filePath("index.html"), QByteArray("<A HREF='") + link + "'>link</A>");
        View.LoadFromFile(folder.filePath("index.html"));
        desktop.Click(View.Handle(), {15, 15});
        EXPECT_EQ(folder.filePath(file), View.CurrentFile()) << link;
    }
    View.LoadFromString("<A NAME='cmp($a,_$b)'>a</A><A NAME='%24b'>b</A>", {});
    EXPECT_TRUE(View.ScrollToAnchor("#cmp(%24a%2C_%24b)"));
    EXPECT_TRUE(View.ScrollToAnchor("#%24b"));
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

TEST_F(Viewer, HandlersMayChangeFilesInAnyCharacterSet) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("a.html");
    View.OnParseBegin = [](QObject*, QString& source) { source.replace('?', '!'); };
    const struct {
        QByteArray Head;
        QByteArray Title;
        int Charset = 1;
    } cases[] = {{"<META CHARSET=windows-1251>", "\xCC\xE8\xF0"},
                 {"<SCRIPT CHARSET=utf-8></SCRIPT><META CHARSET=windows-1251>", "\xCC\xE8\xF0"},
                 {"<META CHARSET=utf-8>\xE8", "\xD0\x9C\xD0\xB8\xD1\x80"},
                 {"<META CHARSET=utf-8><META CHARSET=windows-1251>", "\xCC\xE8\xF0"},
                 {"<!-- <META CHARSET=windows-1251> -->", "\xD0\x9C\xD0\xB8\xD1\x80"},
                 {"\xEF\xBB\xBF", "\xD0\x9C\xD0\xB8\xD1\x80", 204},
                 {"", "\x1B$B'.'Z'b\x1B(B"},
                 {"", "\xCC\xE8\xF0", 204}};
    for (const auto& c : cases) {
        WriteWholeFile(file, c.Head + "<TITLE>" + c.Title + "?</TITLE>");
        View.CharSet = c.Charset;
        View.LoadFromFile(file);
        EXPECT_EQ("\u041C\u0438\u0440!", View.DocumentTitle()) << c.Head.constData();
    }
}

TEST_F(Viewer, OptionsCountBeforeTheFormIsShown) {
    const auto viewer = NewOwned<THTMLViewer>(nullptr);
    viewer->SetBounds(0, 0, 100, 50);
    viewer->LoadFromLines(Results(60), {});
    EXPECT_EQ(1, BarCount(*viewer));
    viewer->SetScrollBars(ssNone);
    EXPECT_EQ(0, BarCount(*viewer));
    viewer->SetScrollBars(ssBoth);
    viewer->LoadFromString("a", {});
    EXPECT_EQ(0, BarCount(*viewer));
    viewer->SethtOptions(htShowVScroll);
    EXPECT_EQ(1, BarCount(*viewer));
}

TEST_F(Viewer, OptionsCountAtOnce) {
    View.SethtOptions(htShowVScroll);
    EXPECT_EQ(1, BarCount()) << "without a page";

    View.SetDefOverLinkColor(clLime);
    View.SethtOptions({});
    View.LoadFromString("<A HREF=x>link</A>", {});
    desktop.Process();
    const QImage plain = desktop.Picture(Form->Handle()).copy();
    View.SethtOptions(htOverLinksActive);
    desktop.MoveTo(View.Handle(), {15, 15});
    desktop.Process();
    EXPECT_FALSE(desktop.Picture(Form->Handle()) == plain);
    View.SethtOptions({});
    desktop.Process();
    EXPECT_TRUE(desktop.Picture(Form->Handle()) == plain);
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
