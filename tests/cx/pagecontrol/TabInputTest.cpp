#include "ListBoxes.h"
#include "PageControlFixture.h"
#include "Screen.h"
#include "cxPCGoDialog.h"

namespace {

constexpr int ButtonsStyle = 2;

// The buttons of the plain painter are the last 30 pixels of the strip.
class TabInputTest : public PageControlTest {
protected:
    TabInputTest() { Form->Show(); }

    void AddScrolledPages(int count) {
        Pages->SetOptions(pcoGoDialog);
        for (int i = 0; i < count; ++i)
            AddPage("Page" + QString::number(i)); // 60 wide
        desktop.Process();
    }
    TPoint ButtonPlace(TcxPCNavigatorButton button) const {
        return {Pages->Width() - (button == nbBack ? 25 : button == nbForward ? 15 : 5), 5};
    }
    int FirstShown() const { return Pages->Layout().FirstShownTab; }
    TcxPCGoDialog* OpenDialog() const { return qobject_cast<TcxPCGoDialog*>(Screen().ActiveForm()); }
};

TEST_F(TabInputTest, AHeldArrowScrollsOn) {
    AddScrolledPages(9); // four fit
    const TPoint arrow = ButtonPlace(nbForward);
    desktop.Press(Pages->Handle(), arrow);
    EXPECT_EQ(FirstShown(), 1);
    desktop.Wait(299);
    EXPECT_EQ(FirstShown(), 1);
    desktop.Wait(2);
    EXPECT_EQ(FirstShown(), 2);
    desktop.Wait(150);
    EXPECT_EQ(FirstShown(), 3);
    desktop.MoveTo(Pages->Handle(), {5, 100}, ssLeft);
    desktop.Wait(1000);
    EXPECT_EQ(FirstShown(), 3);
    EXPECT_EQ(Pages->NavButtonState(nbForward), nbsNormal);
    desktop.Release(Pages->Handle(), {5, 100});

    desktop.Press(Pages->Handle(), arrow);
    desktop.Wait(3000);
    EXPECT_EQ(Pages->NavButtonState(nbForward), nbsDisabled);
    EXPECT_EQ(Pages->Layout().LastShownTab, 8);
    desktop.Release(Pages->Handle(), arrow);
    desktop.Click(Pages->Handle(), ButtonPlace(nbBack));
    EXPECT_EQ(Pages->NavButtonState(nbForward), nbsNormal);
    EXPECT_EQ(Pages->TabIndex(), 0);
}

TEST_F(TabInputTest, DoubleClickMeansOneTabThoughTheyScroll) {
    AddScrolledPages(9);
    const int cutOff = Pages->Layout().LastShownTab;
    const TPoint place = Pages->Tabs()->GetVisibleTab(cutOff)->GetVisibleRect().TopLeft() + TPoint{3, 5};
    desktop.DoubleClick(Pages->Handle(), place);
    EXPECT_EQ(Pages->TabIndex(), cutOff);
    EXPECT_GT(FirstShown(), 0);
}

TEST_F(TabInputTest, WhoDesignsAFormTurnsPagesToo) {
    AddScrolledPages(9);
    const std::pair<TPoint, bool> places[] = {{{5, 5}, false}, // the current tab
                                              {{70, 5}, true},
                                              {{70, 100}, false},
                                              {ButtonPlace(nbForward), true},
                                              {ButtonPlace(nbGoDialog), false}};
    for (const auto& [place, isTaken] : places)
        EXPECT_EQ(Pages->Perform({.Msg = CM_DESIGNHITTEST, .Point = place}), isTaken) << place.X;
}

TEST_F(TabInputTest, TheWheelScrollsOverTheTabs) {
    AddScrolledPages(9);
    desktop.Wheel(Pages->Handle(), {50, 10}, -120);
    EXPECT_EQ(FirstShown(), 1);
    desktop.Wheel(Pages->Handle(), {50, 100}, -120);
    EXPECT_EQ(FirstShown(), 1);
    desktop.Wheel(Pages->Handle(), {50, 10}, 120);
    EXPECT_EQ(FirstShown(), 0);
}

TEST_F(TabInputTest, KeysWalkOverTheTabs) {
    AddPages({"a", "b", "c", "d"});
    Pages->Pages(1)->SetEnabled(false);
    Pages->SetFocus();
    const struct {
        int Key;
        TShiftState Shift;
        int Tab;
    } keys[] = {
        {VK_RIGHT, {}, 2},
        {VK_DOWN, {}, 3},
        {VK_RIGHT, {}, 3},
        {VK_TAB, ssCtrl, 0},
        {VK_UP, {}, 0},
        {VK_TAB, ssCtrl, 2},
        {VK_TAB, ssCtrl | ssShift, 0},
        {VK_END, {}, 3},
        {VK_LEFT, {}, 2},
        {VK_HOME, {}, 0},
        {VK_SPACE, {}, 0},
    };
    for (const auto& [key, shift, tab] : keys) {
        desktop.Key(key, shift);
        EXPECT_EQ(Pages->TabIndex(), tab) << key;
    }
    Pages->SetTabPosition(tpLeft); // reads upwards, and runs so
    desktop.Key(VK_UP);
    EXPECT_EQ(Pages->TabIndex(), 2);
    desktop.Key(VK_HOME);
    EXPECT_EQ(Pages->TabIndex(), 3);
    EXPECT_TRUE(Pages->Focused());
}

// Arrows belong to what has the focus there.
TEST_F(TabInputTest, FromInsideAPageOnlyCtrlTabTurnsIt) {
    AddPages({"a", "b"});
    auto* inside = New<TCustomControl>(Form.get());
    inside->SetParent(Pages->Pages(0));
    inside->SetFocus();
    desktop.Key(VK_RIGHT);
    desktop.Key(VK_END);
    EXPECT_EQ(Pages->TabIndex(), 0);
    desktop.Key(VK_TAB, ssCtrl);
    EXPECT_EQ(Pages->TabIndex(), 1);
}

TEST_F(TabInputTest, AcceleratorsChooseTabs) {
    AddPages({"&Game", "&Players", "&Blinds"});
    Pages->Pages(2)->SetEnabled(false);
    desktop.Key('P', ssAlt);
    EXPECT_EQ(Pages->TabIndex(), 1);
    EXPECT_TRUE(Pages->Focused());
    desktop.Key('B', ssAlt);
    EXPECT_EQ(Pages->TabIndex(), 1);
}

TEST_F(TabInputTest, TabsLikeButtonsAreChosenOnRelease) {
    AddPages({"One", "Two", "Six"});
    Pages->SetStyle(ButtonsStyle);
    const auto middle = [&](int tab) {
        return Pages->Tabs()->GetVisibleTab(tab)->GetVisibleRect().TopLeft() + TPoint{9, 9};
    };
    desktop.Press(Pages->Handle(), middle(1));
    EXPECT_EQ(Pages->PressedTab(), 1);
    desktop.MoveTo(Pages->Handle(), middle(2), ssLeft);
    desktop.Release(Pages->Handle(), middle(2));
    EXPECT_EQ(Pages->TabIndex(), 0);
    desktop.Click(Pages->Handle(), middle(1));
    EXPECT_EQ(Pages->TabIndex(), 1);

    desktop.Key(VK_RIGHT); // goes there, and Enter chooses
    EXPECT_EQ(Pages->FocusedTab(), 2);
    EXPECT_EQ(Pages->TabIndex(), 1);
    Pages->Pages(2)->SetTabVisible(false);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Pages->TabIndex(), 1);
    Pages->Pages(2)->SetTabVisible(true);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Pages->TabIndex(), 2);

    Pages->SetMultiSelect(true);
    desktop.Click(Pages->Handle(), middle(0), mbLeft, ssCtrl);
    EXPECT_TRUE(Pages->Tabs()->GetTab(0)->Selected());
    EXPECT_EQ(Pages->TabIndex(), 2);
    desktop.Click(Pages->Handle(), middle(2), mbLeft, ssCtrl);
    EXPECT_EQ(Pages->TabIndex(), -1);
}

TEST_F(TabInputTest, TheMouseHeatsWhatCanBeChosen) {
    AddScrolledPages(9);
    Pages->Pages(1)->SetEnabled(false);
    Pages->SetHotTrack(true);
    desktop.MoveTo(Pages->Handle(), {5, 5});
    EXPECT_EQ(Pages->HotTab(), 0);
    desktop.MoveTo(Pages->Handle(), {70, 5});
    EXPECT_EQ(Pages->HotTab(), -1);
    desktop.MoveTo(Pages->Handle(), ButtonPlace(nbBack));
    EXPECT_EQ(Pages->NavButtonState(nbBack), nbsDisabled);
    desktop.MoveTo(Pages->Handle(), ButtonPlace(nbForward));
    EXPECT_EQ(Pages->NavButtonState(nbForward), nbsHot);
    desktop.LeaveWithMouse();
    EXPECT_EQ(Pages->NavButtonState(nbForward), nbsNormal);
    Pages->SetEnabled(false);
    EXPECT_EQ(Pages->NavButtonState(nbForward), nbsDisabled);
}

TEST_F(TabInputTest, TheGoButtonDropsAListOfTabs) {
    AddScrolledPages(10);
    Pages->Pages(1)->SetEnabled(false);
    const auto open = [&](std::function<void(TcxPCGoDialog&)> act) {
        desktop.Then([=, this] {
            TcxPCGoDialog* dialog = OpenDialog();
            ASSERT_TRUE(dialog);
            const int height = 7 * dialog->List()->ItemHeight() + 4;
            EXPECT_EQ(dialog->BoundsRect(), TRect::Bounds(400 - 129, 110, 129, height));
            act(*dialog);
        });
        desktop.Click(Pages->Handle(), ButtonPlace(nbGoDialog));
        EXPECT_EQ(OpenDialog(), nullptr);
        EXPECT_EQ(Pages->NavButtonState(nbGoDialog), nbsNormal);
    };
    open([&](TcxPCGoDialog& dialog) {
        TcxPCGoDialogListBox& list = *dialog.List();
        EXPECT_EQ(list.Count(), 9);
        EXPECT_EQ(list.Height(), 7 * list.ItemHeight());
        EXPECT_EQ(list.ItemIndex(), 0);
        desktop.Key(VK_DOWN);
        desktop.Key(VK_ESCAPE);
    });
    EXPECT_EQ(Pages->TabIndex(), 0);
    open([](TcxPCGoDialog&) {
        desktop.Key(VK_DOWN);
        desktop.Key(VK_RETURN);
    });
    EXPECT_EQ(Pages->TabIndex(), 2);
    open([](TcxPCGoDialog& dialog) {
        TcxPCGoDialogListBox& list = *dialog.List();
        const TPoint item{5, 3 * list.ItemHeight() + 2};
        desktop.MoveTo(list.Handle(), item);
        desktop.Then([&list, item] {
            EXPECT_EQ(list.ItemIndex(), 3);
            desktop.Click(list.Handle(), item);
        });
    });
    EXPECT_EQ(Pages->TabIndex(), 4);
    open([this](TcxPCGoDialog&) { desktop.Click(Pages->Handle(), ButtonPlace(nbGoDialog)); }); // closes it
    desktop.Process();
    EXPECT_EQ(OpenDialog(), nullptr);
}

TEST_F(TabInputTest, TheListOpensWhereCaptionsBegin) {
    AddScrolledPages(10);
    Pages->Pages(9)->SetCaption("A caption that is wider than the list of tabs");
    for (int i = 0; i < 2; ++i) {
        desktop.Then([this] {
            ASSERT_TRUE(OpenDialog());
            TcxPCGoDialogListBox& list = *OpenDialog()->List();
            EXPECT_EQ(list.ItemRect(0).Left, 0);
            desktop.Click(list.HMirrorBar()->Handle(), {list.HMirrorBar()->Width() - 5, 5});
            desktop.Key(VK_ESCAPE);
        });
        desktop.Click(Pages->Handle(), ButtonPlace(nbGoDialog));
    }
}

TEST_F(TabInputTest, NoListOpensWithoutATabToChoose) {
    AddScrolledPages(10);
    for (int i = 0; i < 10; ++i)
        Pages->Pages(i)->SetEnabled(false);
    desktop.Click(Pages->Handle(), ButtonPlace(nbGoDialog));
    EXPECT_EQ(OpenDialog(), nullptr);
    EXPECT_NE(Pages->NavButtonState(nbGoDialog), nbsPressed);
}

TEST_F(TabInputTest, AListOutlivesNeitherItsControlNorItsTabs) {
    AddScrolledPages(10);
    desktop.Then([this] {
        Free(Pages->Pages(1));
        desktop.Key(VK_DOWN);
        desktop.Key(VK_RETURN); // it has gone
    });
    desktop.Click(Pages->Handle(), ButtonPlace(nbGoDialog));
    EXPECT_EQ(Pages->TabIndex(), 0);
    desktop.Then([this] { Free(Pages); });
    desktop.Click(Pages->Handle(), ButtonPlace(nbGoDialog));
    EXPECT_EQ(Form->ControlCount(), 0);
}

} // namespace
