#include "Application.h"
#include "PageControlFixture.h"
#include "cxPCPainters.h"

#include <random>

namespace {

class TPages : public TcxPageControl {
public:
    void LayOutAnew() { RequestLayout(); }
};

// What pages there are and which one is active, worked out by walking over all of them.
struct TPageModel {
    struct TPage {
        TcxTabSheet* Sheet = nullptr;
        bool TabVisible = true;
        bool Enabled = true;
    };
    std::vector<TPage> Pages;
    TcxTabSheet* Active = nullptr;
    bool Refuses = false; // to turn to another page

    int Count() const { return int(Pages.size()); }
    int IndexOf(const TcxTabSheet* sheet) const {
        return int(std::ranges::find(Pages, sheet, &TPage::Sheet) - Pages.begin());
    }
    void TurnTo(int index) {
        if (!Refuses)
            Active = Pages[size_t(index)].Sheet;
    }
    void Add(TcxTabSheet* sheet) {
        Pages.push_back({sheet});
        if (!Active)
            TurnTo(Count() - 1);
    }
    void Remove(int index) {
        const TcxTabSheet* sheet = Pages[size_t(index)].Sheet;
        std::ranges::rotate(Pages, Pages.begin() + index); // the next ones come first
        if (sheet == Active) {
            const auto next = std::ranges::find_if(Pages.begin() + 1, Pages.end(), &TPage::TabVisible);
            Active = next == Pages.end() ? nullptr : next->Sheet;
        }
        std::ranges::rotate(Pages, Pages.end() - index);
        Pages.erase(Pages.begin() + index);
    }
    void ShowTab(int index, bool visible) {
        TPage& page = Pages[size_t(index)];
        if (!std::exchange(page.TabVisible, visible) || visible || page.Sheet != Active)
            return;
        for (int i = index + 1; i < Count(); ++i)
            if (Pages[size_t(i)].TabVisible)
                return TurnTo(i);
        for (int i = index - 1; i >= 0; --i)
            if (Pages[size_t(i)].TabVisible)
                return TurnTo(i);
    }
    void Move(int from, int to) {
        if (from == to)
            return;
        const TPage page = Pages[size_t(from)];
        Pages.erase(Pages.begin() + from);
        Pages.insert(Pages.begin() + to, page);
        if (page.TabVisible)
            TurnTo(to);
    }
    void Walk(int step, bool wraps) {
        std::vector<int> tabs;
        int place = -1;
        for (int i = 0; i < Count(); ++i) {
            if (!Pages[size_t(i)].TabVisible)
                continue;
            if (Pages[size_t(i)].Sheet == Active)
                place = int(tabs.size());
            tabs.push_back(i);
        }
        const int count = int(tabs.size());
        if (place < 0)
            place = step > 0 ? -1 : count;
        for (int i = 0; i < count; ++i) {
            place += step;
            if (wraps)
                place = (place + count) % count;
            if (place < 0 || place >= count)
                return;
            if (Pages[size_t(tabs[size_t(place)])].Enabled)
                return TurnTo(tabs[size_t(place)]);
        }
    }
};

class RandomPagesTest : public PageControlTest {
protected:
    int Below(int end) { return int(Random() % unsigned(end)); }
    bool Flip() { return Below(2) == 0; }

    RandomPagesTest() { PaintersFactory().UnregisterPCPainterClass(TPlainPainter::Kind); }

    void Build(unsigned seed) {
        Random.seed(seed);
        desktop.LeaveWithMouse();
        Form = NewOwned<TForm>(nullptr);
        Form->SetBounds(100, 100, 400, 300);
        Probe = Add<TPages>({0, 0, 300, 200});
        Pages = Probe;
        Images = New<TImageList>(Form.get());
        const auto picture = NewOwned<TBitmap>();
        picture->SetSize(3 * Images->Width(), Images->Height());
        Images->Add(*picture);
        Form->Show();
    }

    TcxTabSheet* NewPage() {
        auto* page = New<TcxTabSheet>(Form.get());
        page->SetImageIndex(Below(5) - 1);
        page->SetCaption(QString("&Page with a long name").left(2 + Below(20)));
        auto* inside = New<TCustomControl>(Form.get());
        inside->SetTabStop(true);
        inside->SetParent(page);
        return page;
    }

    // What changes the looks, but not the pages.
    void ChangeLook() {
        switch (Below(21)) {
        case 0:
            return Pages->SetBounds(0, 0, Below(400), Below(300));
        case 1:
            return Pages->SetStyle(Below(6));
        case 2:
            return Pages->SetTabPosition(TcxTabPosition(Below(4)));
        case 3:
            return Pages->SetMultiLine(Flip());
        case 4:
            return Pages->SetRotate(Flip());
        case 5:
            return Pages->SetOptions(TcxPCOptions::fromInt(Below(16)));
        case 6:
            return Pages->SetNavigatorPosition(TcxPCNavigatorPosition(Below(4)));
        case 7:
            return Pages->SetScrollOpposite(Flip());
        case 8:
            return Pages->SetRaggedRight(Flip());
        case 9:
            return Pages->SetTabWidth(Below(3) * 40);
        case 10:
            return Pages->SetTabHeight(Below(3) * 20);
        case 11:
            return Pages->SetMaxRotatedTabWidth(Below(3) * 50);
        case 12:
            return Pages->SetShowFrame(Flip());
        case 13:
            return Pages->SetHideTabs(Below(4) == 0);
        case 14:
            return Pages->SetHotTrack(Flip());
        case 15:
            return Pages->ScrollTabsBy(Below(5) - 2);
        case 16:
            if (Pages->PageCount() > 0)
                Pages->Pages(Below(Pages->PageCount()))->SetHighlighted(Flip());
            return;
        case 17:
            if (Pages->PageCount() > 0)
                Pages->Pages(Below(Pages->PageCount()))->SetCaption(QString(Below(12), 'x'));
            return;
        case 18:
            return Pages->SetImages(Flip() ? Images : nullptr);
        case 19:
            return Pages->SetImageBorder(Below(4));
        case 20:
            return desktop.Wheel(Pages->Handle(), {Below(100), Below(40)}, Flip() ? 120 : -120);
        }
    }

    // Handlers that change something now and then
    void Interfere() {
        if (ChangesLeft > 0 && Below(8) == 0) {
            --ChangesLeft;
            Change();
        }
    }
    void WatchPages() {
        for (TNotifyEvent* event : {&Pages->OnChange, &Pages->OnResize, &Pages->OnEnter, &Pages->OnExit,
                                    &Pages->OnClick, &Pages->OnFocusSwitched})
            *event = [this](QObject*) { Interfere(); };
        Pages->OnChanging = [this](QObject*, bool& allowed) {
            allowed = Below(8) != 0;
            Interfere();
        };
        Pages->OnPageChanging = [this](QObject*, TcxTabSheet*, bool&) { Interfere(); };
        Pages->OnGetImageIndex = [this](QObject*, int, int&) { Interfere(); };
        Pages->OnDrawTab = [this](TcxCustomTabControl*, TcxTab*, bool&) { Interfere(); };
        Pages->OnDrawTabEx = [this](TcxCustomTabControl*, TcxTab*, TFont*) { Interfere(); };
        Pages->SetOwnerDraw(Flip());
    }
    TcxTabSheet* NewWatchedPage() {
        TcxTabSheet* page = NewPage();
        for (TNotifyEvent* event :
             {&page->OnShow, &page->OnHide, &page->OnResize, &page->OnEnter, &page->OnExit})
            *event = [this](QObject*) { Interfere(); };
        return page;
    }

    void Change() {
        if (!Pages)
            return;
        const int count = Pages->PageCount();
        const int action = Below(20);
        if (action < 3 || count == 0)
            return NewWatchedPage()->SetPageControl(Pages);
        TcxTabSheet* page = Pages->Pages(Below(count));
        switch (action) {
        case 3:
            return Free(page);
        case 4:
            return ReleaseLater(page);
        case 5:
            return page->SetPageControl(Flip() ? Elsewhere.get() : nullptr);
        case 6:
        case 7:
            return page->SetTabVisible(Flip());
        case 8:
            return page->SetEnabled(Flip());
        case 9:
            return Pages->SetActivePage(Below(5) == 0 ? nullptr : page);
        case 10:
            return page->SetPageIndex(Below(count));
        case 11: {
            const TPoint point{Below(Pages->Width() + 1), Below(40)};
            if (Pages->Painter()->GetButtonAt(point) != nbGoDialog)
                desktop.Click(Pages->Handle(), point);
            return;
        }
        case 12:
            if (Pages->CanFocus())
                Pages->SetFocus();
            return desktop.Key(VK_TAB, ssCtrl);
        case 13:
            return page->SelectFirst();
        case 14:
            throw EInvalidOperation("No");
        case 15:
            if (Elsewhere->PageCount() > 0)
                return Elsewhere->Pages(0)->SetPageControl(Pages);
            if (Below(5) == 0)
                Free(std::exchange(Pages, nullptr));
            return;
        default:
            return ChangeLook();
        }
    }

    // One page shows at its place, its tab is the current one, and the focus is in none of the others.
    void ExpectOrder() {
        for (const TcxPageControl* pages : {Pages, Elsewhere.get()}) {
            const TcxTabSheet* active = pages->ActivePage();
            for (int i = 0; i < pages->PageCount(); ++i)
                ASSERT_EQ(pages->Pages(i)->Visible(), pages->Pages(i) == active) << i;
            ASSERT_EQ(pages->Tabs()->Count(), pages->PageCount());
            ASSERT_EQ(pages->TabIndex(), active && active->TabVisible() ? active->PageIndex() : -1);
        }
        const TcxTabSheet* active = Pages->ActivePage();
        if (active) {
            ASSERT_EQ(active->BoundsRect(), Pages->GetPageRect());
        }
        const TWinControl* focused = Form->ActiveControl();
        if (focused && focused != Pages) {
            ASSERT_TRUE(active && active->ContainsControl(focused));
        }
    }

    // All places and pixels are those of a control that has been laid out and painted anew.
    void ExpectNothingOld() {
        desktop.Process();
        const auto places = [&] {
            std::vector<TRect> rects{Pages->GetPageRect()};
            for (int i = 0; i < Pages->Tabs()->VisibleTabCount(); ++i)
                rects.push_back(Pages->Tabs()->GetVisibleTab(i)->GetVisibleRect());
            return rects;
        };
        const QImage picture = desktop.Picture(Form->Handle()).copy();
        const auto before = places();
        Probe->LayOutAnew();
        ASSERT_EQ(before, places());
        Pages->Repaint();
        desktop.Process();
        ASSERT_EQ(picture, desktop.Picture(Form->Handle()));
    }

    std::mt19937 Random;
    TPages* Probe = nullptr;
    const Owned<TcxPageControl> Elsewhere = NewOwned<TcxPageControl>(nullptr); // takes pages from Pages
    TImageList* Images = nullptr;
    int ChangesLeft = 0; // that handlers may make
};

} // namespace

TEST_F(RandomPagesTest, FollowAPlainModel) {
    for (unsigned seed = 1; seed <= 60; ++seed) {
        Build(seed);
        TPageModel model;
        Pages->OnPageChanging = [&](QObject*, TcxTabSheet*, bool& allowed) { allowed = !model.Refuses; };
        for (int step = 0; step < 60; ++step) {
            SCOPED_TRACE("seed " + std::to_string(seed) + ", step " + std::to_string(step));
            const int any = model.Count() > 0 ? Below(model.Count()) : -1;
            const int action = Below(14);
            model.Refuses = Below(6) == 0;
            if (action < 2 || any < 0) {
                TcxTabSheet* page = NewPage();
                model.Add(page);
                page->SetPageControl(Pages);
            } else if (action == 2) {
                TcxTabSheet* page = Pages->Pages(any);
                model.Remove(any);
                Free(page);
            } else if (action == 3) {
                const bool visible = Flip();
                model.ShowTab(any, visible);
                Pages->Pages(any)->SetTabVisible(visible);
            } else if (action == 4) {
                const bool enabled = Flip();
                model.Pages[size_t(any)].Enabled = enabled;
                Pages->Pages(any)->SetEnabled(enabled);
            } else if (action == 5) {
                model.TurnTo(any);
                Pages->SetActivePage(Pages->Pages(any));
            } else if (action == 6) {
                const int to = Below(model.Count());
                model.Move(any, to);
                Pages->Pages(any)->SetPageIndex(to);
            } else if (action == 7) {
                const TPoint point{Below(Pages->Width() + 1), Below(Pages->Height() + 1)};
                const int tab = Pages->HideTabs() ? -1 : Pages->TabAtPos(point);
                if (tab >= 0 && Pages->Painter()->GetButtonAt(point) == nbNone) {
                    const int index = Pages->Tabs()->GetVisibleTab(tab)->Index();
                    if (model.Pages[size_t(index)].Enabled)
                        model.TurnTo(index);
                    desktop.Click(Pages->Handle(), point);
                }
            } else if (action == 8) {
                if (Pages->CanFocus())
                    Pages->SetFocus();
                if (Pages->Focused()) {
                    const bool forward = Flip();
                    const int step = forward != Pages->Arrangement().IsReverseLayout() ? 1 : -1;
                    model.Walk(step, /*wraps*/ true);
                    desktop.Key(VK_TAB, forward ? ssCtrl : ssCtrl | ssShift);
                }
            } else if (action == 9 && Pages->ActivePage()) {
                Pages->ActivePage()->SelectFirst();
            } else {
                ChangeLook();
            }
            ASSERT_EQ(Pages->PageCount(), model.Count());
            for (int i = 0; i < model.Count(); ++i)
                ASSERT_EQ(Pages->Pages(i), model.Pages[size_t(i)].Sheet);
            ASSERT_EQ(Pages->ActivePage(), model.Active) << "action " << action;
            ExpectOrder();
            ExpectNothingOld();
            if (HasFatalFailure())
                return;
        }
    }
}

// Whatever happens in an event, also while a tab is painted: one page is left at its place, with its tab.
TEST_F(RandomPagesTest, OutliveTheirHandlers) {
    const auto onException = std::exchange(Application().OnException, [](QObject*, const Exception&) {});
    for (unsigned seed = 1; seed <= 60 && !HasFatalFailure(); ++seed) {
        Build(seed);
        WatchPages();
        for (int step = 0; step < 40 && Pages && !HasFatalFailure(); ++step) {
            SCOPED_TRACE("seed " + std::to_string(seed) + ", step " + std::to_string(step));
            ChangesLeft = 4;
            try {
                Change();
                desktop.Process();
            } catch (const Exception&) { // of a handler
            }
            ChangesLeft = 0;
            desktop.Process();
            if (!Pages)
                break;
            ExpectOrder();
            Pages->Invalidate(); // a handler may have raised while a tab was painted
            ExpectNothingOld();
        }
        Form.reset();
    }
    Application().OnException = onException;
}
