#include "ControlFixture.h"
#include "LinesControl.h"
#include "ListContainer.h"

class InnerListTest : public ControlTest {
protected:
    InnerListTest() {
        Before = Add<TLinesControl>({0, 0, 50, 50});
        Control = Add<TListContainer>({60, 0, 164, 104}); // 100 x 100 inside: 5 rows
        After = Add<TLinesControl>({200, 0, 250, 50});
        Form->Font()->SetName("Test");
        Form->Show();
    }

    void AddItems(int count) {
        for (int i = 0; i < count; ++i)
            Control->List()->Items()->Add(QString("Item %1").arg(i));
    }

    TLinesControl* Before = nullptr;
    TListContainer* Control = nullptr;
    TLinesControl* After = nullptr;
};

TEST_F(InnerListTest, DrawnScrollBarsLieOverItsOwn) {
    TcxScrollBar* bar = Control->List()->VMirrorBar();
    AddItems(5);
    EXPECT_FALSE(bar->Visible());
    Form->Hide();
    AddItems(15);
    Form->Show();
    ASSERT_TRUE(bar->Visible());
    EXPECT_EQ(bar->BoundsRect(), (TRect{86, 2, 102, 102}));
    EXPECT_TRUE(bar->Enabled());
    EXPECT_EQ(WindowFromPoint(bar->ClientToScreen({8, 50})), bar->Handle());
    desktop.Click(NoWindow, bar->ClientToScreen({8, 95}));
    EXPECT_EQ(Control->List()->TopIndex(), 1);
    desktop.Drag(bar->Handle(), {8, 20}, {8, 60});
    EXPECT_GT(Control->List()->TopIndex(), 5);
    EXPECT_EQ(bar->Position(), Control->List()->TopIndex());
    Control->List()->SetTopIndex(3);
    EXPECT_EQ(bar->Position(), 3);
    Before->SetScrollBarMode(ssNone); // it has the focus
    desktop.Wheel(bar->Handle(), {8, 50}, -120);
    EXPECT_EQ(Control->List()->TopIndex(), 6);

    Control->List()->SetScrollWidth(300);
    EXPECT_TRUE(Control->List()->HMirrorBar()->Visible());
    EXPECT_EQ(bar->BoundsRect(), (TRect{86, 2, 102, 86}));
    Control->List()->SetScrollWidth(0);
    Control->SetEnabled(false);
    EXPECT_FALSE(bar->Enabled());
    Control->List()->Clear();
    EXPECT_FALSE(bar->Visible());
}

TEST_F(InnerListTest, TheContainerGetsKeysFirst) {
    AddItems(3);
    Control->List()->SetFocus();
    int changes = 0;
    QString typed;
    Control->OnFocusSwitched = [&](QObject*) { ++changes; };
    Control->OnKeyPress = [&](QObject*, QChar& key) { typed += key == '\r' ? '!' : key; };
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Control->List()->ItemIndex(), 0);
    desktop.Type("i\r");
    EXPECT_EQ(typed, "i!");
    desktop.Key(VK_TAB);
    EXPECT_TRUE(After->Focused());
    desktop.Key(VK_TAB, ssShift);
    EXPECT_TRUE(Control->List()->Focused());
    desktop.Key(VK_TAB, ssShift);
    EXPECT_TRUE(Before->Focused());
    EXPECT_EQ(changes, 3);
    Control->OnFocusSwitched = nullptr;
}

TEST_F(InnerListTest, ManySelectedItemsAreDraggedTogether) {
    AddItems(5);
    TListBox* list = Control->List();
    list->SetMultiSelect(true);
    Control->SetDragMode(dmAutomatic);
    int drags = 0;
    Control->OnStartDrag = [&](QObject*, TDragObject*&) { ++drags; };
    const auto drag = [&](int item, TShiftState modifiers) {
        const TPoint from{5, item * 20 + 5};
        desktop.Press(list->Handle(), from, mbLeft, modifiers);
        desktop.MoveTo(list->Handle(), {30, from.Y}, modifiers);
        desktop.Release(list->Handle(), {30, from.Y}, mbLeft, modifiers);
        QString selected;
        for (int i = 0; i < list->Count(); ++i)
            selected += list->Selected(i) ? 'x' : '-';
        return selected;
    };
    list->SetSelected(1, true);
    list->SetSelected(2, true);
    EXPECT_EQ(drag(1, {}), "-xx--");
    EXPECT_TRUE(list->Focused());
    EXPECT_EQ(drags, 1);
    EXPECT_EQ(drag(3, ssCtrl), "-xxx-");
    EXPECT_EQ(drag(2, ssCtrl), "-x-x-");
    EXPECT_EQ(drags, 1);
    EXPECT_EQ(drag(4, {}), "----x");
    EXPECT_EQ(drags, 2);

    list->SetSelected(1, true);
    QStringList clicks;
    Control->OnClick = [&](QObject*) { clicks << (list->Selected(4) ? "both" : "one"); };
    desktop.Wait(1000);
    desktop.Click(list->Handle(), {5, 25}); // no drag
    EXPECT_EQ(clicks.join(' '), "one");
}
