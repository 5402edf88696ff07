#include "Handlers.h"
#include "PageControlFixture.h"

namespace {

class DockingTest : public PageControlTest {
protected:
    DockingTest() {
        AddPage("A");
        Form->Show();
        Tool->SetPosition(poDesigned);
        Tool->SetBounds(600, 100, 150, 120);
        Tool->SetText("Tool\r\nsecond line");
        Tool->Show();
    }

    Owned<TForm> Tool = NewOwned<TForm>(nullptr);
};

TEST_F(DockingTest, AFormIsAPageWhileItIsDocked) {
    Pages->DockClient(Tool.get());
    Pages->DockClient(Tool.get());
    EXPECT_EQ(Pages->PageCount(), 2);
    EXPECT_EQ(Shown(), "Tool");
    EXPECT_EQ(Tool->BoundsRect().Size(), Pages->GetPageRect().Size());
    Tool->SetText("Other");
    EXPECT_EQ(Pages->Tabs()->Get(1), "Other");
    Pages->Pages(1)->SetText("Mine"); // until the form's title changes
    Tool->Hide();
    EXPECT_EQ(Shown(), "A");
    EXPECT_EQ(Pages->Tabs()->VisibleTabCount(), 1);
    Tool->Show();
    EXPECT_EQ(Pages->Tabs()->VisibleTabCount(), 2);
    EXPECT_EQ(Pages->Tabs()->Get(1), "Mine");
    Pages->UndockClient(Tool.get());
    EXPECT_EQ(Pages->PageCount(), 1);
    EXPECT_EQ(Shown(), "A");
    EXPECT_EQ(Tool->Parent(), nullptr);
    EXPECT_TRUE(Tool->Visible());
}

TEST_F(DockingTest, TheUserTakesAFormByItsTab) {
    auto* others = New<TcxPageControl>(Form.get());
    others->SetBounds(0, 210, 300, 90);
    others->SetParent(Form.get());
    others->DockSite = true;
    const auto tab = [&](int index) {
        const TRect rect = Pages->Tabs()->GetTab(index)->GetVisibleRect();
        return Pages->ClientToScreen({rect.Left + 10, rect.Top + 10});
    };
    Pages->DockClient(Tool.get());
    desktop.Drag(NoWindow, tab(1), others->ClientToScreen({50, 50}));
    EXPECT_EQ(Pages->PageCount(), 1);
    EXPECT_TRUE(others->FindDockedPage(Tool.get()));

    others->UndockClient(Tool.get());
    Pages->DockClient(Tool.get());
    desktop.Drag(NoWindow, tab(1), {700, 500});
    EXPECT_EQ(Tool->Parent(), nullptr);
    EXPECT_EQ(Tool->BoundsRect().TopLeft(), (TPoint{700, 500}));

    Pages->DockClient(Tool.get());
    desktop.Click(NoWindow, tab(1)); // nothing but a click
    EXPECT_EQ(Pages->PageCount(), 2);
    desktop.DoubleClick(NoWindow, tab(1));
    EXPECT_EQ(Pages->PageCount(), 1);
    EXPECT_EQ(Tool->Parent(), nullptr);
}

// The last tab that is seen, which is cut off, so that a press scrolls it.
TEST_F(DockingTest, TheUserTakesTheFormThatWasPressed) {
    Pages->SetOptions(pcoGoDialog);
    for (const bool twice : {false, true}) {
        while (Pages->Layout().LastShownTab == Pages->PageCount() - 1)
            AddPage("Page");
        Pages->SetTabIndex(0);
        const int cutOff = Pages->Layout().LastShownTab;
        Pages->DockClient(Tool.get());
        Pages->FindDockedPage(Tool.get())->SetPageIndex(cutOff);
        Pages->SetTabIndex(0);
        desktop.Process();
        const TRect tab = Pages->Tabs()->GetTab(cutOff)->GetVisibleRect();
        const TPoint place = Pages->ClientToScreen({tab.Right - 3, tab.Top + 10});
        if (twice)
            desktop.DoubleClick(NoWindow, place);
        else
            desktop.Drag(NoWindow, place, {700, 500});
        EXPECT_EQ(Tool->Parent(), nullptr) << twice;
        EXPECT_GT(Pages->Layout().FirstShownTab, 0);
    }
}

// Though its page may not show.
TEST_F(DockingTest, ADoubleClickFreesNoOtherFormThanThePressedOne) {
    const auto pressed = NewOwned<TForm>(nullptr);
    pressed->SetText("Pressed");
    pressed->Show();
    Pages->DockClient(pressed.get());
    Pages->DockClient(Tool.get());
    Pages->OnPageChanging = [](QObject*, TcxTabSheet*, bool& allow) { allow = false; };
    const TRect tab = Pages->Tabs()->GetTab(1)->GetVisibleRect();
    desktop.DoubleClick(Pages->Handle(), tab.TopLeft() + TPoint{10, 10});
    EXPECT_TRUE(Pages->FindDockedPage(Tool.get()));
    EXPECT_FALSE(Pages->FindDockedPage(pressed.get()));
}

TEST_F(DockingTest, AFormIsAPageOfOneControl) {
    auto* others = Add<TcxPageControl>({0, 210, 300, 90});
    Pages->DockClient(Tool.get());
    others->DockClient(Tool.get());
    EXPECT_EQ(Pages->PageCount(), 1);
    EXPECT_EQ(others->FindDockedPage(Tool.get()), others->ActivePage());
}

TEST_F(DockingTest, ItsEventsTellAndRefuse) {
    Pages->DockSite = true;
    Tool->DragKind = dkDock;
    QStringList told;
    QString refused;
    const auto tell = [&](const char* name, bool& allowed) {
        told << name;
        allowed = refused != name;
    };
    bool unused = true;
    Tool->OnStartDock = [&](QObject*, TDockDragObject*&) { tell("start", unused); };
    Tool->OnEndDock = [&](QObject*, QObject* target, int, int) {
        told << (target ? "docked" : "not docked");
    };
    Pages->OnGetSiteInfo = [&](QObject*, TControl*, TRect&, TPoint, bool& can) { tell("site", can); };
    Pages->OnDockOver = [&](QObject*, TDockDragObject*, int, int, TDragState, bool& accept) {
        tell("over", accept);
    };
    Pages->OnDockDrop = [&](QObject*, TDockDragObject* dock, int, int) {
        told << (Pages->FindDockedPage(dock->Control()) ? "drop" : "nothing dropped");
    };
    Pages->OnUnDock = [&](QObject*, TControl*, TWinControl*, bool& allow) { tell("undock", allow); };
    const auto drag = [&](TPoint from, TPoint to) {
        told.clear();
        desktop.Press(NoWindow, from);
        Tool->BeginDrag(/*immediate*/ true);
        desktop.MoveTo(NoWindow, to);
        desktop.Release(NoWindow, to);
        told.removeDuplicates();
        return told.join(' ');
    };
    const TPoint pages = Pages->ClientToScreen({100, 100});
    refused = "site";
    EXPECT_EQ(drag({610, 110}, pages), "start site not docked");
    Tool->SetBounds(600, 100, 150, 120);
    refused = "over";
    EXPECT_EQ(drag({610, 110}, pages), "start site over not docked");
    Tool->SetBounds(600, 100, 150, 120);
    refused = "undock";
    EXPECT_EQ(drag({610, 110}, pages), "start site over drop docked");
    EXPECT_EQ(drag(pages, {700, 500}), "start undock not docked");
    EXPECT_TRUE(Pages->FindDockedPage(Tool.get()));
    refused = "";
    EXPECT_EQ(drag(pages, {700, 500}), "start undock not docked");
    EXPECT_EQ(Tool->BoundsRect().TopLeft(), (TPoint{700, 500}));
}

TEST_F(DockingTest, HandlersMayDoAnything) {
    auto* other = Add<TCustomControl>({300, 0, 400, 300});
    other->SetTabStop(true);
    QPointer<TcxPageControl> site;
    QPointer<TForm> tool;
    const std::vector<THandledEvent> events = {
        EventOf(tool, "OnStartDock", &TForm::OnStartDock),
        EventOf(tool, "OnEndDock", &TForm::OnEndDock),
        EventOf(site, "OnGetSiteInfo", &TcxPageControl::OnGetSiteInfo),
        EventOf(site, "OnDockOver", &TcxPageControl::OnDockOver),
        EventOf(site, "OnDockDrop", &TcxPageControl::OnDockDrop),
        EventOf(site, "OnUnDock", &TcxPageControl::OnUnDock),
    };
    const TDeeds more = {{"frees the form", [&] { Free(tool); }}, {"ends the drag", [] { CancelDrag(); }}};
    TryHandlers(events, DeedsTo(site, other, more), [&](TBadHandler& handler) {
        Form->Show();
        site = Add<TcxPageControl>({0, 0, 250, 200});
        site->DockSite = true;
        tool = New<TForm>(nullptr);
        tool->SetPosition(poDesigned);
        tool->SetBounds(600, 300, 150, 120);
        tool->Show();
        handler.Bind();
        const auto drag = [&](TPoint from, TPoint to) {
            desktop.Press(NoWindow, from);
            Attempt([&] {
                if (tool) {
                    tool->DragKind = dkDock;
                    tool->BeginDrag(/*immediate*/ true);
                }
            });
            desktop.MoveTo(NoWindow, to);
            desktop.Release(NoWindow, to);
        };
        drag({650, 350}, {200, 200});
        drag({200, 200}, {700, 500});
        EXPECT_EQ(GetCapture(), NoWindow);
        Free(tool);
        Free(site);
    });
}

TEST_F(DockingTest, TheClientMayDieAsAPage) {
    Pages->DockClient(Tool.get());
    Tool.reset();
    EXPECT_EQ(Pages->FindDockedPage(nullptr), nullptr);
    EXPECT_EQ(Pages->PageCount(), 1);
    EXPECT_EQ(Shown(), "A");

    auto* client = Add<TCustomControl>({0, 0, 10, 10});
    client->OnResize = [client](QObject*) { Free(client->Parent()); };
    Pages->DockClient(client);
    EXPECT_EQ(Shown(), "A");
}

} // namespace
