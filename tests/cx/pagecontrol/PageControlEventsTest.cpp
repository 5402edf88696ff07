#include "Application.h"
#include "ControlDeaths.h"
#include "Handlers.h"
#include "PageControlFixture.h"

namespace {

void FillPages(TcxPageControl& pages) {
    for (const char* caption : {"&a", "&b", "c", "d", "e", "f", "g", "h", "i", "j", "k"}) {
        auto* page = New<TcxTabSheet>(&pages);
        page->SetCaption(caption);
        page->SetPageControl(&pages);
    }
    pages.SetOptions(pcoGoDialog);
    pages.SetOwnerDraw(true);
}

} // namespace

TEST_F(PageControlTest, MayDieInEachOfItsEvents) {
    const std::vector<TUnpublishedEvent> events = {
        {"OnChanging", &TcxPageControl::OnChanging},
        {"OnDockDrop", &TcxPageControl::OnDockDrop},
        {"OnDockOver", &TcxPageControl::OnDockOver},
        {"OnDrawTab", &TcxPageControl::OnDrawTab},
        {"OnDrawTabEx", &TcxPageControl::OnDrawTabEx},
        {"OnFocusSwitched", &TcxPageControl::OnFocusSwitched},
        {"OnGetImageIndex", &TcxPageControl::OnGetImageIndex},
        {"OnGetSiteInfo", &TcxPageControl::OnGetSiteInfo},
        {"OnPageChanging", &TcxPageControl::OnPageChanging},
        {"OnUnDock", &TcxPageControl::OnUnDock},
    };
    FreeInEachEvent<TcxPageControl>(FillPages, events);
    FreeInEachEvent<TcxPageControl>(
        [](TcxPageControl& pages) {
            FillPages(pages);
            pages.SetMultiLine(true);
            pages.SetTabPosition(tpLeft);
            pages.SetStyle(2); // its tabs are chosen on release
        },
        events);
}

namespace {

class PageControlEventsTest : public PageControlTest {
protected:
    // Three pages, each with a control, of which the first has the focus.
    void Build() {
        Form = NewOwned<TForm>(nullptr);
        Form->SetBounds(100, 100, 400, 300);
        Pages = Add<TcxPageControl>({0, 0, 300, 200});
        AddPages({"A", "B", "C"});
        for (int i = 0; i < 3; ++i) {
            auto* edit = New<TCustomControl>(Form.get());
            edit->SetTabStop(true);
            edit->SetParent(Pages->Pages(i));
        }
        Form->Show();
        Pages->ActivePage()->SelectFirst();
    }

    void TurnPage(bool withMouse) {
        Attempt([&] {
            if (withMouse)
                ClickTab(1);
            else
                Pages->SelectNextPage(true);
            if (Pages)
                Pages->SetWidth(290);
        });
        desktop.Process();
    }

    // One page shows, its tab is the current one, and the user can go on.
    void ExpectOrder() {
        if (!Pages)
            return;
        const TcxTabSheet* active = Pages->ActivePage();
        const QString caption = active ? active->Caption() : QString();
        EXPECT_EQ(Shown(), active && !active->TabVisible() ? '(' + caption + ')' : caption);
        EXPECT_EQ(Pages->Tabs()->Count(), Pages->PageCount());
        const int last = Pages->Tabs()->VisibleTabCount() - 1;
        if (last < 0)
            return;
        ClickTab(last);
        EXPECT_EQ(Pages->TabIndex(), Pages->Tabs()->GetVisibleTab(last)->Index());
        EXPECT_EQ(Shown(), Pages->ActivePage()->Caption());
    }
};

} // namespace

TEST_F(PageControlEventsTest, HandlersMayDoAnything) {
    const auto page = [&](int index) {
        return index < Pages->PageCount() ? Pages->Pages(index) : Pages->ActivePage();
    };
    const auto first = [&] { return Pages->Pages(0); };
    const auto second = [&] { return Pages->Pages(1); };
    const std::vector<THandledEvent> events = {
        EventOf(Pages, "OnChanging", &TcxPageControl::OnChanging),
        EventOf(Pages, "OnPageChanging", &TcxPageControl::OnPageChanging),
        EventOf(Pages, "OnChange", &TcxPageControl::OnChange),
        EventOf(Pages, "OnGetImageIndex", &TcxPageControl::OnGetImageIndex),
        EventOf(first, "the old page's OnHide", &TcxTabSheet::OnHide),
        EventOf(second, "the new page's OnShow", &TcxTabSheet::OnShow),
        EventOf(second, "the new page's OnResize", &TControl::OnResize),
        EventOf(first, "the old page's OnExit", &TWinControl::OnExit),
        EventOf(second, "the new page's OnEnter", &TWinControl::OnEnter),
    };
    const TDeeds deeds = {
        {"frees the first page", [&] { Free(page(0)); }},
        {"frees the second page", [&] { Free(page(1)); }},
        {"frees all pages",
         [&] {
             while (Pages->PageCount() > 0)
                 Free(Pages->Pages(0));
         }},
        {"frees the page control", [&] { Free(std::exchange(Pages, nullptr)); }},
        {"releases the second page", [&] { ReleaseLater(page(1)); }},
        {"hides the first tab", [&] { page(0)->SetTabVisible(false); }},
        {"hides the second tab", [&] { page(1)->SetTabVisible(false); }},
        {"turns to the third page", [&] { Pages->SetActivePage(page(2)); }},
        {"turns to no page", [&] { Pages->SetActivePage(nullptr); }},
        {"moves the second page", [&] { page(1)->SetPageIndex(2); }},
        {"adds a page", [&] { AddPage("New"); }},
        {"disables the second page", [&] { page(1)->SetEnabled(false); }},
        {"moves the focus", [&] { Form->SetActiveControl(nullptr); }},
        {"chooses another style", [&] { Pages->SetTabPosition(tpBottom); }},
        {"lets the program go on", [] { Application().ProcessMessages(); }},
        {"raises", [] { throw EInvalidOperation("No"); }},
    };
    TryHandlers(events, deeds, [&](TBadHandler& handler) {
        for (const bool withMouse : {false, true}) {
            SCOPED_TRACE(withMouse ? "by the mouse" : "by code");
            Build();
            handler.Bind();
            TurnPage(withMouse);
            handler.Rest();
            ExpectOrder();
        }
    });
}
