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
        {"OnDrawTab", &TcxPageControl::OnDrawTab},
        {"OnDrawTabEx", &TcxPageControl::OnDrawTabEx},
        {"OnFocusSwitched", &TcxPageControl::OnFocusSwitched},
        {"OnGetImageIndex", &TcxPageControl::OnGetImageIndex},
        {"OnPageChanging", &TcxPageControl::OnPageChanging},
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
        try {
            if (withMouse)
                ClickTab(1);
            else
                Pages->SelectNextPage(true);
            if (Pages)
                Pages->SetWidth(290);
        } catch (const Exception&) { // of a handler
        }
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
    using TDo = std::function<void()>;
    const std::pair<const char*, std::function<void(const TDo&)>> events[] = {
        {"OnChanging", [&](const TDo& act) { ActIn(Pages->OnChanging, act); }},
        {"OnPageChanging", [&](const TDo& act) { ActIn(Pages->OnPageChanging, act); }},
        {"OnChange", [&](const TDo& act) { ActIn(Pages->OnChange, act); }},
        {"OnGetImageIndex", [&](const TDo& act) { ActIn(Pages->OnGetImageIndex, act); }},
        {"the old page's OnHide", [&](const TDo& act) { ActIn(Pages->Pages(0)->OnHide, act); }},
        {"the new page's OnShow", [&](const TDo& act) { ActIn(Pages->Pages(1)->OnShow, act); }},
        {"the new page's OnResize", [&](const TDo& act) { ActIn(Pages->Pages(1)->OnResize, act); }},
        {"the old page's OnExit", [&](const TDo& act) { ActIn(Pages->Pages(0)->OnExit, act); }},
        {"the new page's OnEnter", [&](const TDo& act) { ActIn(Pages->Pages(1)->OnEnter, act); }},
    };
    const auto page = [&](int index) {
        return index < Pages->PageCount() ? Pages->Pages(index) : Pages->ActivePage();
    };
    const std::pair<const char*, TDo> actions[] = {
        {"free the first page", [&] { Free(page(0)); }},
        {"free the second page", [&] { Free(page(1)); }},
        {"free all pages",
         [&] {
             while (Pages->PageCount() > 0)
                 Free(Pages->Pages(0));
         }},
        {"free the page control", [&] { Free(std::exchange(Pages, nullptr)); }},
        {"release the second page", [&] { ReleaseLater(page(1)); }},
        {"hide the first tab", [&] { page(0)->SetTabVisible(false); }},
        {"hide the second tab", [&] { page(1)->SetTabVisible(false); }},
        {"turn to the third page", [&] { Pages->SetActivePage(page(2)); }},
        {"turn to no page", [&] { Pages->SetActivePage(nullptr); }},
        {"move the second page", [&] { page(1)->SetPageIndex(2); }},
        {"add a page", [&] { AddPage("New"); }},
        {"disable the second page", [&] { page(1)->SetEnabled(false); }},
        {"move the focus", [&] { Form->SetActiveControl(nullptr); }},
        {"choose another style", [&] { Pages->SetTabPosition(tpBottom); }},
        {"raise", [] { throw EInvalidOperation("No"); }},
    };
    const TSilentErrors silent;
    for (const auto& [event, assign] : events)
        for (const auto& [action, act] : actions) {
            int calls = 0;
            for (const bool withMouse : {false, true}) {
                SCOPED_TRACE(std::string(action) + " in " + event + (withMouse ? ", by the mouse" : ""));
                Build();
                bool acted = false;
                assign([&, act = act] {
                    ++calls;
                    if (!std::exchange(acted, true))
                        act();
                });
                TurnPage(withMouse);
                acted = true;
                ExpectOrder();
            }
            EXPECT_GT(calls, 0) << event;
        }
}
