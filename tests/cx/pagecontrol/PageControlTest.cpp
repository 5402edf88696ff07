#include "Exceptions.h"
#include "FormText.h"
#include "InputControls.h"
#include "PageControlFixture.h"
#include "Panels.h"

namespace {

// A form that hears when its pages turn.
class TPagesForm : public TForm {
    Q_OBJECT

public:
    Q_INVOKABLE TPagesForm() = default;
    Q_INVOKABLE void PagesChange(QObject*) { ++Told; }
    Q_INVOKABLE void PagesPageChanging(QObject*, TcxTabSheet*, bool&) { ++Told; }

    int Told = 0;
};

QString ErrorOf(const std::function<void()>& act) {
    try {
        act();
    } catch (const std::exception& error) {
        return QString::fromUtf8(error.what());
    }
    return {};
}

void NoteShowing(TcxPageControl& pages, QStringList& log) {
    for (int i = 0; i < pages.PageCount(); ++i) {
        TcxTabSheet* page = pages.Pages(i);
        page->OnShow = [&log, page](QObject*) { log << page->Caption() + " shown"; };
        page->OnHide = [&log, page](QObject*) { log << page->Caption() + " hidden"; };
    }
}

TEST_F(PageControlTest, AClickOnATabTurnsToItsPage) {
    AddPages({"Game Settings", "Players", "Blinds"});
    Form->Show();
    EXPECT_EQ(Shown(), "Game Settings");
    QStringList log;
    const auto shown = [&] { return Pages->ActivePage()->Caption(); };
    Pages->OnChanging = [&](QObject*, bool&) { log << "changing from " + shown(); };
    Pages->OnPageChanging = [&](QObject*, TcxTabSheet* page, bool&) { log << "to " + page->Caption(); };
    Pages->OnChange = [&](QObject*) { log << "changed to " + shown(); };
    Pages->Pages(0)->OnHide = [&](QObject*) { log << "hidden " + shown(); };
    Pages->Pages(1)->OnShow = [&](QObject*) { log << "shown"; };
    ClickTab(1);
    EXPECT_EQ(Shown(), "Players");
    EXPECT_EQ(log.join(", "),
              "changing from Game Settings, to Players, shown, hidden Game Settings, changed to Players");
    log.clear();
    ClickTab(1);
    EXPECT_EQ(log.join(", "), "");
}

TEST_F(PageControlTest, TheFirstPageHearsThatItIsShownToo) {
    AddPages({"A", "B"});
    QStringList log;
    NoteShowing(*Pages, log);
    Form->Show();
    EXPECT_EQ(log.join(", "), "A shown");
}

TEST_F(PageControlTest, PagesInAPageHearWhatShowsWhenThatAppears) {
    AddPages({"A", "B"});
    TcxPageControl* outer = Pages;
    Pages = New<TcxPageControl>(Form.get());
    Pages->SetParent(outer->Pages(1));
    AddPages({"C", "D"});
    QStringList log;
    NoteShowing(*Pages, log);
    Form->Show();
    Pages->SetActivePage(Pages->Pages(1));
    EXPECT_EQ(log.join(", "), "");
    outer->SetActivePage(outer->Pages(1));
    EXPECT_EQ(log.join(", "), "D shown");
    Pages->SetActivePage(Pages->Pages(0));
    EXPECT_EQ(log.join(", "), "D shown, C shown, D hidden");
}

TEST_F(PageControlTest, APageHearsThatItIsHiddenBeforeItLeaves) {
    auto* other = Add<TcxPageControl>({300, 0, 400, 200});
    Form->Show();
    QStringList log;
    const std::pair<std::function<void(TcxTabSheet*)>, QString> ways[] = {
        {[](TcxTabSheet* page) { page->SetPageControl(nullptr); }, "B shown, A hidden, changed"},
        {[=](TcxTabSheet* page) { page->SetPageControl(other); }, "B shown, A hidden, changed, A shown"},
        {[](TcxTabSheet* page) { Free(page); }, "B shown, changed"},
    };
    for (const auto& [leave, expected] : ways) {
        while (Pages->PageCount() > 0)
            Free(Pages->Pages(0));
        AddPages({"A", "B"});
        NoteShowing(*Pages, log);
        TcxTabSheet* page = Pages->Pages(0);
        page->OnHide = [&, page](QObject*) {
            const bool isHere = page->PageControl() == Pages && Pages->ActivePage() == page;
            log << (isHere ? "A hidden" : "A gone");
        };
        Pages->OnChange = [&](QObject*) { log << "changed"; };
        leave(page);
        Pages->OnChange = nullptr;
        EXPECT_EQ(std::exchange(log, {}).join(", "), expected);
    }
}

TEST_F(PageControlTest, AHandlerMayMoveAPageThatLeaves) {
    auto* other = Add<TcxPageControl>({300, 0, 400, 200});
    Form->Show();
    TcxTabSheet* page = nullptr;
    const std::pair<const char*, std::function<TNotifyEvent&()>> events[] = {
        {"its OnHide", [&]() -> TNotifyEvent& { return page->OnHide; }},
        {"the next page's OnShow", [&]() -> TNotifyEvent& { return Pages->Pages(1)->OnShow; }},
        {"OnChange", [&]() -> TNotifyEvent& { return Pages->OnChange; }},
    };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"taken out", [&] { page->SetPageControl(nullptr); }},
        {"turned away from", [&] { Pages->SetActivePage(Pages->Pages(1)); }},
    };
    for (const auto& [event, find] : events)
        for (const auto& [way, leave] : ways)
            for (const bool comesBack : {false, true}) {
                SCOPED_TRACE(QString("%1, %2, %3").arg(event, way).arg(comesBack).toStdString());
                AddPages({"A", "B"});
                page = Pages->Pages(0);
                find() = [&](QObject*) {
                    Pages->OnChange = page->OnHide = Pages->Pages(Pages->PageCount() - 1)->OnShow = nullptr;
                    page->SetPageControl(other);
                    if (comesBack)
                        page->SetPageControl(Pages);
                };
                leave();
                TcxPageControl* place = comesBack ? Pages : other;
                EXPECT_EQ(page->PageControl(), place);
                EXPECT_EQ(page->PageIndex(), place->PageCount() - 1);
                EXPECT_EQ(page->Visible(), place->ActivePage() == page);
                EXPECT_EQ(other->ActivePage(), comesBack ? nullptr : page);
                EXPECT_EQ(Shown(), "B");
                Free(page);
                EXPECT_EQ(other->PageCount(), 0);
                while (Pages->PageCount() > 0)
                    Free(Pages->Pages(0));
            }
}

TEST_F(PageControlTest, TellsThatNoTabIsCurrentAnyMore) {
    AddPage("A");
    QStringList tabs;
    Pages->OnChange = [&](QObject*) { tabs << QString::number(Pages->TabIndex()); };
    for (const bool visible : {false, true})
        Pages->Pages(0)->SetTabVisible(visible);
    EXPECT_EQ(tabs.join(' '), "-1 0");
    EXPECT_EQ(Shown(), "A");
}

TEST_F(PageControlTest, ARefusalLeavesPageAndTab) {
    AddPages({"A", "B"});
    Form->Show();
    int changes = 0;
    Pages->OnChange = [&](QObject*) { ++changes; };
    Pages->OnPageChanging = [](QObject*, TcxTabSheet*, bool& allowed) { allowed = false; };
    ClickTab(1);
    Pages->SetActivePage(Pages->Pages(1));
    EXPECT_EQ(Shown(), "A");
    Pages->OnPageChanging = nullptr;

    // The edit on the page wants to be left in order.
    auto* edit = New<TCustomControl>(Form.get());
    edit->SetParent(Pages->Pages(0));
    edit->SetFocus();
    edit->OnExit = [](QObject*) { throw Exception(QStringLiteral("not yet")); };
    desktop.Answer(IDOK);
    ClickTab(1);
    EXPECT_EQ(Shown(), "A");
    EXPECT_EQ(ErrorOf([&] { Pages->SetActivePage(Pages->Pages(1)); }), "not yet");
    EXPECT_EQ(Shown(), "A");
    EXPECT_TRUE(edit->Focused());
    EXPECT_EQ(changes, 0);
    edit->OnExit = nullptr;
}

TEST_F(PageControlTest, TheRowOfTheCurrentTabIsInFrontWhateverHandlersRaise) {
    Pages->SetMultiLine(true);
    AddPages({"Game Settings", "Players", "Blinds and Antes", "Sounds"});
    Form->Show();
    const auto bottom = [&](int tab) { return Pages->Tabs()->GetVisibleTab(tab)->GetVisibleRect().Bottom; };
    EXPECT_GT(bottom(0), bottom(3));
    Pages->OnChange = [](QObject*) { throw Exception(QStringLiteral("no")); };
    EXPECT_EQ(ErrorOf([&] { Pages->SetTabIndex(3); }), "no");
    EXPECT_LT(bottom(0), bottom(3));
}

TEST_F(PageControlTest, TheFocusFollowsThePage) {
    AddPages({"A", "B", "C"});
    TWinControl* edits[2];
    for (int i = 0; i < 2; ++i) {
        edits[i] = New<TCustomControl>(Form.get());
        edits[i]->SetTabStop(true);
        edits[i]->SetParent(Pages->Pages(i));
    }
    Form->Show();
    edits[0]->SetFocus();
    Pages->SelectNextPage(true);
    EXPECT_TRUE(edits[1]->Focused());
    edits[0]->Show(); // a control asks to be seen: its page comes
    EXPECT_EQ(Shown(), "A");
    EXPECT_TRUE(edits[0]->Focused());
    Pages->SelectNextPage(false);
    EXPECT_EQ(Shown(), "C");
}

TEST_F(PageControlTest, TheFocusGoesOnFromAPageThatGoes) {
    auto* button = Add<TCustomControl>({300, 0, 400, 300});
    button->SetTabStop(true);
    QStringList log;
    button->OnEnter = [&](QObject*) { log << "button"; };
    Form->Show();
    for (const bool isFreed : {true, false}) {
        while (Pages->PageCount() > 0)
            Free(Pages->Pages(0));
        AddPages({"A", "B"});
        TWinControl* edits[2];
        for (int i = 0; i < 2; ++i) {
            edits[i] = New<TCustomControl>(Form.get());
            edits[i]->SetTabStop(true);
            edits[i]->SetParent(Pages->Pages(i));
        }
        Pages->SetActivePage(Pages->Pages(1)); // behind which the button is the next one
        edits[1]->SetFocus();
        log.clear();
        edits[1]->OnExit = [&](QObject*) { log << "left"; };
        if (isFreed)
            Free(Pages->Pages(1));
        else
            Pages->Pages(1)->SetPageControl(nullptr);
        EXPECT_TRUE(edits[0]->Focused()) << isFreed;
        EXPECT_EQ(log.join(", "), "left") << isFreed;
    }
}

TEST_F(PageControlTest, NeedNotTakeTheFocusItself) {
    AddPages({"A", "B"});
    auto* edit = New<TCustomControl>(Form.get());
    edit->SetTabStop(true);
    edit->SetParent(Pages->Pages(1));
    auto* other = Add<TCustomControl>({300, 0, 400, 300});
    other->SetTabStop(true);
    Form->Show();
    other->SetFocus();
    desktop.Key(VK_TAB);
    EXPECT_TRUE(Pages->Focused());
    Pages->SetFocusable(false);
    EXPECT_FALSE(Pages->Focused());
    other->SetFocus();
    ClickTab(1);
    EXPECT_EQ(Shown(), "B");
    EXPECT_TRUE(other->Focused());
    desktop.Key(VK_TAB);
    EXPECT_TRUE(edit->Focused());
}

TEST_F(PageControlTest, APageWithoutItsTabGivesWay) {
    const struct {
        const char* Name;
        int Active;
        std::function<void(TcxPageControl&)> Act;
        const char* Expected;
    } cases[] = {
        {"hide the tab in the middle", 1, [](auto& pages) { pages.Pages(1)->SetTabVisible(false); }, "C"},
        {"hide the last tab", 2, [](auto& pages) { pages.Pages(2)->SetTabVisible(false); }, "B"},
        {"hide another tab", 1, [](auto& pages) { pages.Pages(0)->SetTabVisible(false); }, "B"},
        {"free the active page", 1, [](auto& pages) { Free(pages.Pages(1)); }, "C"},
        {"free the last page", 2, [](auto& pages) { Free(pages.Pages(2)); }, "A"},
        {"free the page whose tab is being hidden", 1,
         [](auto& pages) {
             TcxTabSheet* page = pages.Pages(1);
             pages.SetMultiLine(true);
             page->SetCaption("A tab that fills its row alone"); // the page grows without it
             page->OnResize = [page](QObject*) { Free(page); };
             page->SetTabVisible(false);
         },
         "C"},
        {"free a page before", 1, [](auto& pages) { Free(pages.Pages(0)); }, "B"},
        {"free a page behind", 1, [](auto& pages) { Free(pages.Pages(2)); }, "B"},
        {"move a page before the active one", 1, [](auto& pages) { pages.Pages(2)->SetPageIndex(0); }, "C"},
        {"move the first page to where the active one was", 1,
         [](auto& pages) { pages.Pages(0)->SetPageIndex(1); }, "A"},
        {"move a page whose tab is hidden", 1,
         [](auto& pages) {
             pages.Pages(2)->SetTabVisible(false);
             pages.Pages(2)->SetPageIndex(0);
         },
         "B"},
        {"disable the active page", 1, [](auto& pages) { pages.Pages(1)->SetEnabled(false); }, "B"},
    };
    Form->Show();
    for (const auto& test : cases) {
        while (Pages->PageCount() > 0)
            Free(Pages->Pages(0));
        EXPECT_EQ(Shown(), "");
        AddPages({"A", "B", "C"});
        Pages->SetActivePage(Pages->Pages(test.Active));
        test.Act(*Pages);
        EXPECT_EQ(Shown(), test.Expected) << test.Name;
    }
}

TEST_F(PageControlTest, TheTabThatGoesMayBeScrolledAway) {
    for (int i = 0; i < 10; ++i)
        AddPage("Page " + QString::number(i));
    Form->Show();
    Pages->SetActivePage(Pages->Pages(9));
    Pages->ScrollTo(0);
    ASSERT_FALSE(Pages->Tabs()->GetTab(9)->IsShown());
    Pages->Pages(9)->SetTabVisible(false);
    EXPECT_EQ(Shown(), "Page 8");
}

TEST_F(PageControlTest, TheCurrentTabStaysInSightWhenTheRoomShrinks) {
    for (int i = 0; i < 6; ++i)
        AddPage("P" + QString::number(i));
    Pages->SetWidth(380);
    Form->Show();
    Pages->SetActivePage(Pages->Pages(5));
    for (const int width : {300, 200, 120}) {
        Pages->SetWidth(width);
        EXPECT_TRUE(Pages->Tabs()->GetTab(5)->IsShown()) << width;
    }
}

TEST_F(PageControlTest, TheCurrentTabStaysWhereTheUserHasScrolledIt) {
    const Owned<TImageList> images = NewOwned<TImageList>(nullptr);
    const Owned<TBitmap> image = NewOwned<TBitmap>();
    image->SetSize(16, 16);
    images->Add(*image);
    Pages->SetImages(images.get());
    for (int i = 0; i < 20; ++i)
        AddPage("Page " + QString::number(i));
    Form->Show();
    Pages->ScrollTo(10);
    images->ReplaceMasked(0, *image, clNone); // as an image that moves
    Pages->Font()->SetColor(clRed);
    Pages->SetHeight(150);
    EXPECT_EQ(Pages->Layout().FirstShownTab, 10);
    for (const int width : {0, 300})
        Pages->SetWidth(width);
    EXPECT_EQ(Pages->Layout().FirstShownTab, 0);
    Pages->SetActivePage(Pages->Pages(19));
    for (const int width : {0, 300})
        Pages->SetWidth(width);
    EXPECT_TRUE(Pages->Tabs()->GetTab(19)->IsShown());
}

TEST_F(PageControlTest, TheCurrentTabStaysInSightWhenOthersComeAndGo) {
    for (int i = 0; i < 10; ++i)
        AddPage("Page " + QString::number(i));
    Form->Show();
    Pages->ScrollTo(6);
    ClickTab(6);
    const TcxTab* current = Pages->Tabs()->GetTab(6);
    Free(Pages->Pages(0));
    EXPECT_TRUE(current->IsShown());
    for (const bool visible : {false, true}) {
        for (int i = 0; i < 3; ++i)
            Pages->Pages(i)->SetTabVisible(visible);
        EXPECT_TRUE(current->IsShown()) << visible;
        Pages->ScrollTo(0);
    }
}

TEST_F(PageControlTest, TheCurrentTabComesIntoSightWithItsPage) {
    Pages->SetHeight(100);
    Form->Show();
    const auto isSeen = [&] { return Pages->Tabs()->GetTab(Pages->TabIndex())->IsShown(); };
    Pages->Tabs()->BeginUpdate();
    for (int i = 0; i < 10; ++i)
        AddPage("Page " + QString::number(i));
    Pages->SetActivePage(Pages->Pages(9));
    Pages->Tabs()->EndUpdate();
    EXPECT_TRUE(isSeen());
    Pages->ActivePage()->SetPageIndex(0);
    EXPECT_TRUE(isSeen());
    Pages->SetActivePage(Pages->Pages(9));
    Pages->SetTabPosition(tpLeft);
    EXPECT_TRUE(isSeen());
}

TEST_F(PageControlTest, APageThatIsFreedIsNotAskedFor) {
    AddPages({"A", "B"});
    Pages->OnPageChanging = [](QObject*, TcxTabSheet*, bool& allowed) { allowed = false; };
    Form->Show();
    Free(Pages->Pages(0));
    EXPECT_EQ(Shown(), "B");

    int events = 0;
    Pages->OnPageChanging = [&](QObject*, TcxTabSheet*, bool&) { ++events; };
    Pages->OnChange = [&](QObject*) { ++events; };
    Form.reset();
    EXPECT_EQ(events, 0);
}

TEST_F(PageControlTest, ABorderMovesAllThatLiesOnItsPage) {
    TcxTabSheet* page = AddPage("A");
    auto* edit = New<TCustomControl>(Form.get());
    edit->SetParent(page);
    Form->Show();
    const TPoint place = edit->ClientOrigin();
    page->SetBorderWidth(5);
    EXPECT_EQ(edit->ClientOrigin(), place + (TPoint{5, 5}));
}

TEST_F(PageControlTest, RefusesPlacesThatDoNotExist) {
    AddPages({"A", "B", "C"});
    EXPECT_EQ(ErrorOf([&] { Pages->Pages(0)->SetPageIndex(5); }),
              "5 is an invalid PageIndex value.  PageIndex must be between 0 and 2");
    EXPECT_EQ(ErrorOf([&] { Pages->Pages(0)->SetPageIndex(-1); }), "List index out of bounds (-1)");
    EXPECT_EQ(ErrorOf([&] { Pages->Pages(3); }), "List index out of bounds (3)");
    EXPECT_EQ(Pages->Pages(0)->Caption(), "A");
}

constexpr const char* FormText = R"(object Form: TPagesForm
  object Pages: TcxPageControl
    Left = 0
    Top = 0
    Width = 632
    Height = 415
    ActivePage = Players
    Align = alClient
    LookAndFeel.NativeStyle = False
    Style = 100
    TabOrder = 0
    OnChange = PagesChange
    OnPageChanging = PagesPageChanging
    ClientRectBottom = 415
    ClientRectRight = 632
    ClientRectTop = 23
    object Settings: TcxTabSheet
      Caption = 'Game Settings'
      ImageIndex = 0
      object Reset: TPanel
        Left = 522
        Top = 352
        Width = 100
        Height = 30
        Anchors = [akRight, akBottom]
      end
    end
    object Players: TcxTabSheet
      Caption = 'Players'
      ImageIndex = 1
      object Invite: TPanel
        Left = 522
        Top = 352
        Width = 100
        Height = 30
        Anchors = [akRight, akBottom]
      end
    end
    object Blinds: TcxTabSheet
      Caption = 'Tourney Blinds'
      Enabled = False
      ImageIndex = 2
      TabVisible = False
    end
  end
end
)";

TEST_F(PageControlTest, ComesFromAForm) {
    RegisterClasses<TPanel>();
    const Owned<TPagesForm> form = NewOwned<TPagesForm>(nullptr);
    ReadFormText(FormText, form.get());
    Pages = qobject_cast<TcxPageControl*>(form->FindComponent("Pages"));
    ASSERT_TRUE(Pages);
    EXPECT_EQ(form->Told, 0); // that is no change
    EXPECT_EQ(Shown(), "Players");
    EXPECT_EQ(Pages->TabIndex(), 1);
    EXPECT_EQ(Pages->Tabs()->VisibleTabCount(), 2);
    EXPECT_EQ(Pages->Tabs()->GetTab(2)->ImageIndex(), 2);
    EXPECT_EQ(Pages->ActivePage()->BoundsRect(), Pages->GetPageRect());

    const QString text = WriteFormText(form.get());
    EXPECT_TRUE(text.contains("ClientRectTop = 20")) << text.toStdString();
    const Owned<TPagesForm> copy = NewOwned<TPagesForm>(nullptr);
    ReadFormText(text, copy.get());
    EXPECT_EQ(WriteFormText(copy.get()), text);
}

// Whatever room the tabs take here.
TEST_F(PageControlTest, KeepsControlsAtTheEdgesForWhichAFormHasPlacedThem) {
    RegisterClasses<TPanel>();
    const Owned<TPagesForm> form = NewOwned<TPagesForm>(nullptr);
    ReadFormText(FormText, form.get());
    form->Show();
    Pages = qobject_cast<TcxPageControl*>(form->FindComponent("Pages"));
    for (const char* name : {"Invite", "Reset"}) {
        const auto* panel = qobject_cast<TPanel*>(form->FindComponent(name));
        ASSERT_TRUE(panel);
        auto* page = static_cast<TcxTabSheet*>(panel->Parent());
        Pages->SetActivePage(page);
        EXPECT_EQ(page->BoundsRect(), Pages->GetPageRect());
        EXPECT_EQ(page->Width() - panel->BoundsRect().Right, 10) << name;
        EXPECT_EQ(page->Height() - panel->BoundsRect().Bottom, 10) << name;
    }

    auto* added = New<TcxTabSheet>(form.get());
    added->OnResize = [](QObject*) { ADD_FAILURE(); }; // it isn't shown yet
    added->SetPageControl(Pages);
}

} // namespace

#include "PageControlTest.moc"
