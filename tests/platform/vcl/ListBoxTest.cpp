#include "ListBoxes.h"
#include "TestControls.h"
#include "WindowScrollBars.h"

#include <gtest/gtest.h>

namespace {

class ListBox : public testing::Test {
protected:
    void SetUp() override {
        Form = NewOwned<TTestForm>(nullptr);
        List = Add<TListBox>(Form.get(), "list", TRect::Bounds(10, 10, 124, 104)); // 100 high inside
        List->Items()->AddStrings(
            QStringList{"Red", "Green", "Blue", "Grey", "Black", "White", "Brown", "Pink", "Lilac", "Gold"});
        List->OnClick = [this](QObject*) { ++Clicks; };
        Form->Show();
        List->SetFocus();
    }
    QString Selection() const {
        QString selection;
        for (int i = 0; i < List->Count(); ++i)
            if (List->Selected(i))
                selection += QString::number(i);
        return selection;
    }

    Owned<TTestForm> Form;
    TListBox* List = nullptr;
    int Clicks = 0;
};

} // namespace

TEST_F(ListBox, ScrollsAsFarAsThereAreItems) {
    List->SetTopIndex(9);
    EXPECT_EQ(List->TopIndex(), 5);
    EXPECT_EQ(List->ItemRect(9), (TRect{0, 80, List->ClientWidth(), 100}));
    List->SetTopIndex(0);
    desktop.Key(VK_END);
    EXPECT_EQ(List->ItemIndex(), 9);
    EXPECT_EQ(List->TopIndex(), 5);
    desktop.Key(VK_UP);
    EXPECT_EQ(List->TopIndex(), 5);
    EXPECT_EQ(Clicks, 2);

    while (List->Count() > 4)
        List->Items()->Delete(4);
    EXPECT_EQ(List->TopIndex(), 0);
    EXPECT_EQ(List->ItemIndex(), -1);
    EXPECT_EQ(List->ItemAtPos({5, 25}, true), 1);
    EXPECT_EQ(List->ItemAtPos({5, 85}, true), -1);
    EXPECT_EQ(List->ItemAtPos({5, 85}, false), 4);
}

TEST_F(ListBox, TypingFinds) {
    desktop.Type("g");
    EXPECT_EQ(List->ItemIndex(), 1);
    desktop.Type("re");
    EXPECT_EQ(List->ItemIndex(), 1);
    desktop.Type("y");
    EXPECT_EQ(List->ItemIndex(), 3);
    desktop.Wait(501);
    desktop.Type("g");
    EXPECT_EQ(List->ItemIndex(), 9);
    desktop.Type("x");
    EXPECT_EQ(List->ItemIndex(), 9);
    EXPECT_EQ(Clicks, 3);
}

TEST_F(ListBox, SelectsManyItems) {
    const struct {
        bool Extended;
        int Item; // clicked; -1: a key
        int Key;
        TShiftState Shift;
        const char* Selection;
    } steps[] = {
        {true, 1, 0, {}, "1"},       {true, 3, 0, ssShift, "123"},       {true, 0, 0, ssCtrl, "0123"},
        {true, 2, 0, ssCtrl, "013"}, {true, -1, VK_DOWN, ssShift, "23"}, {true, -1, VK_DOWN, {}, "4"},
        {false, 1, 0, {}, "14"},     {false, -1, VK_DOWN, {}, "14"},     {false, -1, VK_SPACE, {}, "124"},
        {false, 4, 0, {}, "12"},
    };
    List->SetMultiSelect(true);
    for (const auto& step : steps) {
        List->ExtendedSelect = step.Extended;
        if (step.Item >= 0)
            desktop.Click(List->Handle(), {5, step.Item * 20 + 5}, mbLeft, step.Shift);
        else
            desktop.Key(step.Key, step.Shift);
        EXPECT_EQ(Selection(), step.Selection) << "step " << &step - steps;
    }
    List->Items()->Insert(0, "First");
    EXPECT_EQ(Selection(), "23");
}

TEST_F(ListBox, DraggingOutScrolls) {
    desktop.Press(List->Handle(), {5, 5});
    desktop.MoveTo(List->Handle(), {5, 110});
    EXPECT_EQ(List->ItemIndex(), 5);
    EXPECT_EQ(List->TopIndex(), 1);
    desktop.Wait(500);
    EXPECT_EQ(List->ItemIndex(), List->Count() - 1);
    desktop.Release(List->Handle(), {5, 111});
    EXPECT_EQ(Clicks, 1);
}

TEST_F(ListBox, SortedKeepsEqualTexts) {
    List->SetSorted(true);
    List->Items()->Add("Green");
    EXPECT_EQ(List->Items()->ToStringList().mid(4, 3), QStringList({"Green", "Green", "Grey"}));
}

TEST_F(ListBox, ColumnsScrollSideways) {
    List->SetColumns(2);
    List->Items()->Add("Last"); // needs a bar, which leaves four rows
    EXPECT_EQ(List->ItemRect(5), (TRect{60, 20, 120, 40}));
    desktop.Key(VK_END);
    EXPECT_EQ(List->TopIndex(), 4);
    EXPECT_EQ(List->ItemAtPos({65, 25}, true), 9);
    desktop.Key(VK_LEFT);
    EXPECT_EQ(List->ItemIndex(), 6);
}

TEST_F(ListBox, OwnerDrawsVirtualItems) {
    List->SetStyle(lbVirtualOwnerDraw);
    List->SetItemHeight(30);
    List->SetCount(1000000);
    List->OnData = [](QObject*, int index, QString& text) { text = QString::number(index); };
    QStringList drawn;
    List->OnDrawItem = [&](QObject*, int index, const TRect&, TOwnerDrawState) {
        drawn << List->Items()->Get(index);
    };
    List->SetItemIndex(999999);
    desktop.Process();
    EXPECT_EQ(drawn, QStringList({"999997", "999998", "999999"}));
}

TEST_F(ListBox, ItemsOfManyHeights) {
    List->SetStyle(lbOwnerDrawVariable);
    List->OnMeasureItem = [](QObject*, int index, int& height) { height = index == 9 ? 70 : 20; };
    List->SetTopIndex(9);
    EXPECT_EQ(List->TopIndex(), 8);
    EXPECT_EQ(List->ItemAtPos({5, 85}, true), 9);
}

TEST_F(ListBox, WheelScrollsTheFocusedListOrTheOneBelow) {
    auto* button = Add(Form.get(), "button", TRect::Bounds(200, 10, 50, 20));
    for (int i = 0; i < 8; ++i)
        desktop.Wheel(button->Handle(), {5, 5}, -15);
    EXPECT_EQ(List->TopIndex(), 3);
    button->SetFocus();
    desktop.Wheel(List->Handle(), {5, 5}, 120);
    EXPECT_EQ(List->TopIndex(), 0);
}
