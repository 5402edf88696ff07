#include "ComboBoxes.h"
#include "Screen.h"
#include "TestControls.h"

#include <gtest/gtest.h>

namespace {

class ComboBox : public testing::Test {
protected:
    void SetUp() override {
        Form = NewOwned<TTestForm>(nullptr);
        Combo = Add<TComboBox>(Form.get(), "combo", TRect::Bounds(10, 10, 120, 24));
        Combo->Items()->AddStrings(QStringList{"Red", "Green", "Blue", "Grey"});
        Combo->OnClick = [this](QObject*) { Clicks << Combo->Text(); };
        Below = Add(Form.get(), "below", TRect::Bounds(10, 34, 120, 100));
        Form->Show();
        Combo->SetFocus();
    }
    static HWND List() { return desktop.Windows.back(); } // while it is dropped down

    Owned<TTestForm> Form;
    TComboBox* Combo = nullptr;
    TTestControl* Below = nullptr;
    QStringList Clicks;
};

} // namespace

TEST_F(ComboBox, ChoosesWithTheMouse) {
    desktop.Click(Combo->Handle(), {5, 5});
    ASSERT_TRUE(Combo->DroppedDown());
    desktop.Click(List(), {5, 45});
    EXPECT_FALSE(Combo->DroppedDown());
    EXPECT_EQ(Clicks, QStringList("Blue"));
    EXPECT_TRUE(Combo->Focused());

    desktop.Press(Combo->Handle(), {5, 5}); // in one go
    desktop.Release(List(), {5, 5});
    EXPECT_EQ(Clicks, QStringList({"Blue", "Red"}));

    desktop.Click(Combo->Handle(), {5, 5});
    desktop.Press(List(), {5, 78});
    desktop.Release(List(), {5, 82}); // it has trembled out of the list
    EXPECT_FALSE(Combo->DroppedDown());
    EXPECT_EQ(Clicks.back(), "Grey");

    desktop.DoubleClick(Combo->Handle(), {5, 5}); // opens and closes
    EXPECT_FALSE(Combo->DroppedDown());
}

TEST_F(ComboBox, PressOutsideOnlyClosesTheList) {
    TLog log;
    Below->Log = &log;
    desktop.Click(Combo->Handle(), {5, 5});
    const QImage before = desktop.Picture(Form->Handle());
    desktop.MoveTo(List(), {5, 30});
    EXPECT_NE(desktop.Picture(Form->Handle()), before); // the combo box shows what the mouse is over
    desktop.Click(Below->Handle(), {5, 95});
    EXPECT_FALSE(Combo->DroppedDown());
    EXPECT_EQ(Combo->ItemIndex(), -1);
    EXPECT_FALSE(log.contains("below down"));
    EXPECT_EQ(Clicks, QStringList());
}

TEST_F(ComboBox, ShowsItsTextTheSameBeforeItsListWasOpen) {
    UseTestFont(false);
    Combo->Font()->SetHeight(-30);
    Combo->SetItemIndex(1);
    desktop.Process();
    const QImage before = desktop.Picture(Form->Handle()).copy();
    Combo->DropDown();
    Combo->CloseUp(/*accept*/ false);
    desktop.Process();
    EXPECT_EQ(desktop.Picture(Form->Handle()), before);
}

TEST_F(ComboBox, ListStaysOnTheScreen) {
    for (int i = 0; i < 100; ++i)
        Combo->Items()->Add("more");
    Combo->DropDownCount = 20;
    const TRect screen = Screen().WorkAreaRect();
    for (const auto& [top, count] : {std::pair{500, 20}, {800, 20}, {300, 1000}, {800, 1000}}) {
        Form->SetTop(top);
        Combo->DropDownCount = count;
        Combo->DropDown();
        const TRect list = GetWindowRect(List());
        EXPECT_EQ(list.Intersected(screen), list) << top;
        EXPECT_GE(list.Height(), 20 * 20) << top;
        EXPECT_TRUE(list.Intersected(Combo->BoundsRect().Moved(Form->Left(), Form->Top())).Empty()) << top;
        Combo->CloseUp(/*accept*/ false);
    }
}

TEST_F(ComboBox, ChoosesByKey) {
    desktop.Key(VK_DOWN);
    desktop.Type("b");
    EXPECT_EQ(Clicks, QStringList({"Red", "Blue"}));
    desktop.Key(VK_DOWN, ssAlt);
    desktop.Key(VK_DOWN);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Combo->Text(), "Blue");
    desktop.Key(VK_F4);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Clicks.size(), 2);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Clicks, QStringList({"Red", "Blue", "Grey"}));
    desktop.Key(VK_F4);
    desktop.Key(VK_HOME);
    desktop.Key(VK_TAB);
    EXPECT_TRUE(Below->Focused());
    EXPECT_EQ(Clicks.last(), "Red");
}
