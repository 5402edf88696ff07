#include "Application.h"
#include "CoreFixture.h"
#include "RecordedStyles.h"
#include "cxLookAndFeelPainters.h"

namespace {

class LookAndFeelTest : public CoreTest {
protected:
    // A look-and-feel that writes down its events.
    Owned<TcxLookAndFeel> NewLook(const char* name, TcxLookAndFeel* master = nullptr) {
        Owned<TcxLookAndFeel> look = NewOwned<TcxLookAndFeel>();
        look->AttachMaster(master);
        look->OnChanged = [this, name](TcxLookAndFeel*, TcxLookAndFeelValues changed) {
            Events << QString("%1 %2").arg(name).arg(int(changed));
        };
        return look;
    }
    QStringList TakeEvents() { return std::exchange(Events, {}); }

    QStringList Events;
};

} // namespace

TEST_F(LookAndFeelTest, BeginsUltraFlat) {
    const auto look = NewLook("look");
    EXPECT_EQ(look->Kind(), lfUltraFlat);
    EXPECT_FALSE(look->NativeStyle());
    EXPECT_EQ(look->ActivePainterClass(), &TcxUltraFlatLookAndFeelPainter::Instance());
    look->SetKind(lfFlat);
    EXPECT_EQ(look->ActivePainterClass(), &TcxFlatLookAndFeelPainter::Instance());
    look->SetKind(lfStandard);
    EXPECT_EQ(look->ActivePainterClass(), &TcxStandardLookAndFeelPainter::Instance());
}

TEST_F(LookAndFeelTest, FollowsItsMasterExceptWhereAssigned) {
    auto master = NewLook("master");
    const auto child = NewLook("child", master.get());
    master->SetKind(lfFlat);
    EXPECT_EQ(child->Kind(), lfFlat);
    EXPECT_EQ(TakeEvents(), QStringList({"child 1", "master 1"}));

    child->SetKind(lfFlat); // what it has already
    EXPECT_EQ(child->AssignedValues(), lfvKind);
    EXPECT_EQ(TakeEvents(), QStringList());
    master->SetKind(lfStandard);
    EXPECT_EQ(TakeEvents(), QStringList({"master 1"}));
    master->SetNativeStyle(true);
    EXPECT_EQ(TakeEvents(), QStringList({"child 2", "master 2"}));

    master.reset(); // the root is not native
    EXPECT_EQ(TakeEvents(), QStringList({"child 2"}));
    EXPECT_EQ(child->MasterLookAndFeel(), nullptr);
    RootLookAndFeel()->SetNativeStyle(true);
    EXPECT_EQ(TakeEvents(), QStringList({"child 2"}));
    child->Reset();
    EXPECT_EQ(child->Kind(), lfUltraFlat);
}

TEST_F(LookAndFeelTest, AssigningFollowsTheMasterOfTheSource) {
    const auto master = NewLook("master");
    master->SetNativeStyle(true);
    const auto source = NewLook("source", master.get());
    source->SetKind(lfFlat);
    const auto copy = NewLook("copy");
    TakeEvents();
    copy->Assign(source.get());
    EXPECT_EQ(TakeEvents(), QStringList({"copy 3"}));
    EXPECT_EQ(copy->MasterLookAndFeel(), master.get());
    EXPECT_TRUE(copy->NativeStyle());
}

// A listener that makes new ones, frees others, and at last the master itself.
TEST_F(LookAndFeelTest, ListenersChangeTheListWhileTheyAreTold) {
    std::vector<Owned<TcxLookAndFeel>> others;
    const auto first = NewOwned<TcxLookAndFeel>();
    Owned<TcxLookAndFeel> second = NewLook("second");
    first->OnChanged = [&](TcxLookAndFeel*, TcxLookAndFeelValues) {
        others.push_back(NewLook("new"));
        second.reset();
    };
    RootLookAndFeel()->SetKind(lfFlat);
    EXPECT_EQ(others.size(), 1u);
    EXPECT_EQ(TakeEvents(), QStringList());
    EXPECT_EQ(others[0]->Kind(), lfFlat);

    Owned<TcxLookAndFeel> master = NewLook("master");
    first->AttachMaster(master.get());
    first->OnChanged = [&](TcxLookAndFeel*, TcxLookAndFeelValues) { master.reset(); };
    master->SetKind(lfStandard);
    EXPECT_EQ(first->Kind(), lfFlat);
}

TEST_F(LookAndFeelTest, TheLastControllerResetsTheRoot) {
    const auto look = NewLook("look");
    Owned<TcxLookAndFeelController> first = NewOwned<TcxLookAndFeelController>(nullptr);
    Owned<TcxLookAndFeelController> second = NewOwned<TcxLookAndFeelController>(nullptr);
    first->SetKind(lfStandard);
    EXPECT_EQ(second->Kind(), lfStandard);
    first.reset();
    EXPECT_EQ(look->Kind(), lfStandard);
    second.reset();
    EXPECT_EQ(look->Kind(), lfUltraFlat);
    EXPECT_EQ(TakeEvents(), QStringList({"look 1", "look 1"}));
}

TEST_F(LookAndFeelTest, SystemColorsReachThoseWhoKeepPicturesFirst) {
    const auto look = NewLook("look");
    const TcxSystemPaletteChangedNotifier late(false, [&] { Events << "late"; });
    const TcxSystemPaletteChangedNotifier primary(true, [&] { Events << "primary"; });
    const int index = clWindow & 0xFF;
    const TColor old = GetSysColor(index);
    SetSysColor(index, clRed);
    EXPECT_EQ(TakeEvents(), QStringList({"primary", "look 2", "late"}));
    SetSysColor(index, old);
}

// Themes

namespace {

class ThemeTest : public LookAndFeelTest {
protected:
    void ChangeTheme(bool active) {
        Styles.Active = active;
        TMessage message;
        message.Msg = WM_THEMECHANGED;
        SendToAllWindows(message);
    }

    TRecordedStyles Styles;
};

} // namespace

TEST_F(ThemeTest, NativeStyleNeedsAThemeForWhatIsDrawn) {
    Styles.Missing = {"ExplorerBar"};
    ChangeTheme(false);
    const auto look = NewLook("look");
    look->SetNativeStyle(true);
    EXPECT_EQ(look->ActivePainterClass(), &TcxUltraFlatLookAndFeelPainter::Instance());
    ChangeTheme(true);
    const TcxPainter native = &TcxWinXPLookAndFeelPainter::Instance();
    EXPECT_EQ(look->ActivePainterClass(), native);
    EXPECT_EQ(look->ActivePainterClassFor(ThemeObjectBit(totButton)), native);
    EXPECT_NE(look->ActivePainterClassFor(ThemeObjectBit(totButton) | ThemeObjectBit(totExplorerBar)),
              native);
    ChangeTheme(false);
    EXPECT_NE(look->ActivePainterClass(), native);
    EXPECT_EQ(AcquireThemeHandle(totButton), NoTheme);
}

TEST_F(ThemeTest, HandlesAreKeptUntilTheThemeChanges) {
    ChangeTheme(true);
    int told = 0;
    const TdxThemeChangedNotificator faulty([] { throw Exception("no"); });
    const TdxThemeChangedNotificator notificator([&] { ++told; });
    Application().OnException = [&](QObject*, const Exception&) { told += 10; };
    const HTHEME tab = AcquireThemeHandle(totTab);
    EXPECT_NE(tab, NoTheme);
    EXPECT_EQ(AcquireThemeHandle(totTab), tab);
    EXPECT_EQ(AcquireThemeHandle(totTab, "TAB"), tab);
    EXPECT_NE(AcquireThemeHandle(totTab, "Explorer::Tab"), tab);
    EXPECT_EQ(Styles.Open, QStringList({"Explorer::Tab"}));

    ChangeTheme(true);
    EXPECT_EQ(told, 11);
    Application().OnException = nullptr;
    EXPECT_EQ(Styles.Open, QStringList());
    EXPECT_EQ(ReleaseThemeHandle(totTab), 0); // it is closed already
    EXPECT_NE(AcquireThemeHandle(totTab), NoTheme);
    EXPECT_EQ(Styles.Open, QStringList({"Explorer::Tab"})); // the one used last
    EXPECT_EQ(ReleaseThemeHandle(totTab), 0);
    EXPECT_EQ(Styles.Open, QStringList());
}

TEST_F(ThemeTest, TheNativePainterDrawsWithTheTheme) {
    Styles.Missing = {"ExplorerBar"};
    ChangeTheme(true);
    const TcxPainter painter = &TcxWinXPLookAndFeelPainter::Instance();
    TPaper paper;
    const TRect rect{0, 0, 40, 20};
    TcxHeaderParams header;
    header.Bounds = rect;
    header.State = cxbsPressed;
    header.Content.TextRect = rect;
    header.Content.Text = "Name";

    const struct {
        std::function<void()> Paint;
        QStringList Drawn;
    } cases[] = {
        {[&] { painter->PaintButton(paper.Canvas, rect, "Go", cxbsPressed); },
         {"background Button 1/3 0,0,40,20", "text Button 1/3 0,0,40,20 Go"}},
        {[&] { painter->PaintCheckBox(paper.Canvas, rect, cxbsHot, true); },
         {"background Button 3/6 0,0,40,20"}},
        {[&] { painter->PaintRadioGlyph(paper.Canvas, 3, 4, cxbsDisabled, false); },
         {"background Button 2/4 3,4,16,17"}},
        {[&] { painter->PaintHeader(paper.Canvas, header); },
         {"background Header 1/3 0,0,40,20", "text Header 1/3 1,1,41,21 Name"}},
        {[&] { painter->PaintScrollBarPart(paper.Canvas, true, rect, spLineDown, cxbsHot); },
         {"background ScrollBar 1/14 0,0,40,20"}},
        {[&] { painter->PaintScrollBarPart(paper.Canvas, false, rect, spThumb, cxbsDisabled); },
         {"background ScrollBar 3/4 0,0,40,20", "background ScrollBar 9/0 0,0,40,20"}},
        {[&] { painter->PaintScrollBarPart(paper.Canvas, false, rect, spPageDown, cxbsNormal); },
         {"background ScrollBar 7/1 0,0,40,20"}},
        {[&] {
             painter->PaintTab(paper.Canvas, {rect, bLeft, "Tab", cxbsPressed});
         },
         {"background Tab 1/3 0,0,42,21", "text Tab 1/3 0,0,40,18 Tab"}},
        {[&] {
             painter->PaintTab(paper.Canvas, {rect, bTop, "Tab", cxbsNormal, true});
         },
         {"background Tab 1/1 0,0,22,40", "text Tab 1/1 0,0,40,20 Tab"}},
        {[&] { painter->PaintTabStrip(paper.Canvas, rect, AllBorders, false); },
         {"background Tab 9/0 0,0,44,30"}},
        {[&] { painter->PaintFooterFrame(paper.Canvas, rect); }, {"edge Edit 0/0 0,0,40,20"}},
        {[&] {
             painter->PaintArrowHeader(paper.Canvas, rect, "May", {}, {},
                                       TcxCustomLookAndFeelPainter::TArrows::Both, 7);
         },
         {}}, // it has a colour of its own
    };
    for (const auto& test : cases) {
        Styles.Drawn.clear();
        test.Paint();
        EXPECT_EQ(Styles.Drawn, test.Drawn);
    }
    EXPECT_EQ(painter->ButtonFrameSize(cxbsDefault), 2);
    EXPECT_EQ(painter->CloseButtonSize(), (TSize{17, 17}));
}

TEST_F(ThemeTest, WhatTheThemeLacksIsDrawnInTheStandardLook) {
    Styles.Missing = {"ExplorerBar", "Header", "TreeView", "Button"};
    ChangeTheme(true);
    const auto paint = [](TcxPainter painter) {
        TPaper paper;
        painter->PaintGroupExpandButton(paper.Canvas, {0, 0, 15, 15}, true, cxbsHot);
        painter->PaintExpandBox(paper.Canvas, {20, 0, 32, 12}, true, clDefault);
        painter->PaintRadioGlyph(paper.Canvas, 40, 0, cxbsNormal, true);
        painter->PaintButton(paper.Canvas, {0, 40, 60, 60}, "Go", cxbsPressed);
        TcxHeaderParams header;
        header.Bounds = {0, 20, 60, 40};
        painter->PaintHeader(paper.Canvas, header);
        return paper.Bitmap->Image();
    };
    const QImage native = paint(&TcxWinXPLookAndFeelPainter::Instance());
    EXPECT_EQ(native.copy(0, 0, 100, 40),
              paint(&TcxStandardLookAndFeelPainter::Instance()).copy(0, 0, 100, 40));
    EXPECT_EQ(Styles.Drawn, QStringList());
    EXPECT_EQ(TcxWinXPLookAndFeelPainter::Instance().ButtonFrameSize(cxbsDefault), 2);
}

TEST_F(ThemeTest, SizesThatTheThemeRefusesAreThoseOfTheStandardLook) {
    struct TRefusingStyles : TRecordedStyles {
        int GetThemeBackgroundContentRect(HTHEME, TCanvas&, int, int, const TRect&, TRect&) override {
            return 1;
        }
        int GetThemePartSize(HTHEME, TCanvas&, int, int, const TRect*, TThemeSize, TSize&) override {
            return 1;
        }
    } refusing;
    ChangeTheme(true);
    const TcxPainter native = &TcxWinXPLookAndFeelPainter::Instance();
    const TcxPainter standard = &TcxStandardLookAndFeelPainter::Instance();
    EXPECT_EQ(native->ButtonFrameSize(cxbsNormal), standard->ButtonFrameSize(cxbsNormal));
    EXPECT_EQ(native->HeaderFrameWidth(), standard->HeaderFrameWidth());
    EXPECT_EQ(native->FooterCellInset(), standard->FooterCellInset());
    EXPECT_EQ(native->CloseButtonSize(), standard->CloseButtonSize());
}
