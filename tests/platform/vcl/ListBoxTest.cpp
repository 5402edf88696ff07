#include "Exceptions.h"
#include "FormText.h"
#include "ListBoxes.h"
#include "TestControls.h"
#include "WindowScrollBars.h"

#include <gtest/gtest.h>

#include <functional>
#include <set>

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

// Accents and vowel signs reach over the edges of their row, selected or not.
TEST_F(ListBox, ShowsAccentsInTheColorsOfTheNeighbors) {
    UseTestFont(false);
    Form->SetActiveControl(nullptr);
    List->Font()->SetName("DejaVu Sans");
    List->Font()->SetHeight(-20);
    List->Items()->SetText("\r\nẪ\u0302 جٍ");
    const auto writtenIn = [&](int row) {
        const TRect rect = List->ItemRect(row);
        const QColor background = desktop.Pixel(List->Handle(), {rect.Right - 1, rect.Top});
        int count = 0;
        for (int y = rect.Top; y < rect.Bottom; ++y)
            for (int x = rect.Left; x < rect.Right; ++x)
                count += desktop.Pixel(List->Handle(), {x, y}) != background;
        return count;
    };
    std::set<int> above, below;
    for (const int selected : {-1, 0, 1})
        for (const int painted : {0, 1, 2}) {
            List->SetItemIndex(selected);
            desktop.Process();
            const TRect row = List->ItemRect(painted);
            Invalidate(List->Handle(), &row);
            desktop.Process();
            above.insert(writtenIn(0));
            below.insert(writtenIn(2)); // where no item is
        }
    EXPECT_EQ(above.size(), 1u);
    EXPECT_EQ(below.size(), 1u);
    EXPECT_GT(*above.begin(), 0);
    EXPECT_GT(*below.begin(), 0);
}

TEST_F(ListBox, ScrollsFromWhereItsTextsBegin) {
    List->SetScrollWidth(220);
    const auto show = [&](TBiDiMode mode) {
        List->SetBiDiMode(mode);
        desktop.Process();
        return List->ItemRect(0);
    };
    EXPECT_EQ(show(bdRightToLeft), (TRect{List->ClientWidth() - 220, 0, List->ClientWidth(), 20}));
    desktop.Click(List->Handle(), {5, List->ClientHeight() + 5}); // the bar's left arrow
    EXPECT_EQ(List->ItemRect(0).Left, List->ClientWidth() - 200);
    EXPECT_EQ(show(bdLeftToRight).Left, -20);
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
    List->Items()->Add("İzmir");
    desktop.Wait(501);
    desktop.Type("iz");
    EXPECT_EQ(List->ItemIndex(), List->Count() - 1);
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

// Sixteen pixels of the list's last row are in sight.
TEST_F(ListBox, APressMeansOneItemWhateverTheMouseTrembles) {
    List->SetHeight(100);
    const struct {
        TPoint Press;
        TPoint Moves[2];
        int Item;
    } steps[] = {
        {{5, 85}, {{6, 86}, {5, 84}}, 4}, {{5, 95}, {{5, 91}, {5, 95}}, 4}, {{5, 21}, {{6, 19}, {5, 17}}, 1},
        {{5, 21}, {{5, 18}, {5, 15}}, 0}, {{5, 30}, {{5, 50}, {5, 30}}, 1}, {{5, 30}, {{5, 70}, {5, 85}}, 4},
    };
    for (const auto& step : steps) {
        List->SetItemIndex(-1);
        desktop.Wait(1000);
        desktop.Press(List->Handle(), step.Press);
        for (const TPoint move : step.Moves)
            desktop.MoveTo(List->Handle(), move);
        desktop.Release(List->Handle(), step.Moves[1]);
        EXPECT_EQ(List->ItemIndex(), step.Item) << "step " << &step - steps;
        EXPECT_EQ(List->TopIndex(), 0);
    }
    desktop.DoubleClick(List->Handle(), {5, 90});
    EXPECT_EQ(List->ItemIndex(), 4);
    desktop.Click(List->Handle(), {5, 38});
    desktop.Press(List->Handle(), {5, 41}); // soon enough for a double click
    desktop.Release(List->Handle(), {5, 41});
    EXPECT_EQ(List->ItemIndex(), 1);
}

TEST_F(ListBox, APressMeansWhatWasSeen) {
    auto* field = Add(Form.get(), "field", TRect::Bounds(200, 10, 50, 20));
    field->SetFocus();
    field->OnExit = [&](QObject*) { List->Items()->Insert(0, "First"); };
    desktop.Click(List->Handle(), {5, 25});
    EXPECT_EQ(List->Items()->Get(List->ItemIndex()), "Green");
}

// What the handler begins, DragMode does by itself.
TEST_F(ListBox, DragsWhatWasPressedWithAllThatIsMarked) {
    enum { Automatic, Waits, AtOnce };
    const struct {
        bool MultiSelect;
        TPoint Press;
        TShiftState Shift;
        const char* Dragged;
        const char* Clicked; // by a click instead
    } cases[] = {
        {false, {5, 39}, {}, "1", "1"},         {true, {5, 39}, {}, "123", "1"},
        {true, {5, 81}, {}, "4", "4"},          {true, {5, 39}, ssCtrl, "123", "23"},
        {true, {5, 1}, ssCtrl, "0123", "0123"},
    };
    QString dragged;
    List->OnStartDrag = [&](QObject*, TDragObject*&) { dragged = Selection(); };
    QString clicked;
    List->OnClick = [&](QObject*) { clicked = Selection(); };
    for (const auto& test : cases) {
        for (const int way : {Automatic, Waits, AtOnce}) {
            SCOPED_TRACE(testing::Message() << "case " << &test - cases << " way " << way);
            List->SetDragMode(way == Automatic ? dmAutomatic : dmManual);
            List->OnMouseDown = [&](QObject*, TMouseButton, TShiftState, int, int) {
                if (way != Automatic)
                    List->BeginDrag(/*immediate*/ way == AtOnce);
            };
            List->SetMultiSelect(test.MultiSelect);
            const auto mark = [&] {
                List->SetItemIndex(2);
                for (int i = 0; test.MultiSelect && i < List->Count(); ++i)
                    List->SetSelected(i, i >= 1 && i <= 3);
                desktop.Wait(1000);
            };
            mark();
            desktop.Press(List->Handle(), test.Press, mbLeft, test.Shift);
            desktop.MoveTo(List->Handle(), test.Press + TPoint{1, 2}, test.Shift);
            desktop.MoveTo(List->Handle(), test.Press + TPoint{1, 50}, test.Shift);
            desktop.Release(List->Handle(), test.Press + TPoint{1, 50}, mbLeft, test.Shift);
            EXPECT_EQ(dragged, test.Dragged);
            EXPECT_EQ(Selection(), test.Dragged);
            if (way == AtOnce)
                continue;
            mark();
            desktop.Click(List->Handle(), test.Press, mbLeft, test.Shift);
            EXPECT_EQ(clicked, test.Clicked);
        }
    }
}

TEST_F(ListBox, SortedKeepsEqualTexts) {
    List->SetSorted(true);
    List->Items()->Add("Green");
    EXPECT_EQ(List->Items()->ToStringList().mid(4, 3), QStringList({"Green", "Green", "Grey"}));
}

TEST_F(ListBox, ColumnsScrollSideways) {
    List->SetColumns(2);
    EXPECT_EQ(List->ClientHeight(), 100);
    List->Items()->Add("Last"); // needs a bar, which leaves four rows
    List->Items()->Delete(10);
    EXPECT_EQ(List->ClientHeight(), 100);
    List->Items()->Add("Last");
    EXPECT_EQ(List->ItemRect(5), (TRect{60, 20, 120, 40}));
    desktop.Key(VK_END);
    EXPECT_EQ(List->TopIndex(), 4);
    EXPECT_EQ(List->ItemAtPos({65, 25}, true), 9);
    desktop.Key(VK_LEFT);
    EXPECT_EQ(List->ItemIndex(), 6);

    List->SetTopIndex(0);
    desktop.Press(List->Handle(), {5, 25});
    desktop.MoveTo(List->Handle(), {130, 25});
    EXPECT_EQ(List->ItemIndex(), 9);
    EXPECT_EQ(List->TopIndex(), 4);
    desktop.Release(List->Handle(), {130, 25});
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

TEST_F(ListBox, VirtualItemsCanBeFoundButNotChanged) {
    List->SetStyle(lbVirtual);
    List->SetCount(1000);
    List->OnData = [](QObject*, int index, QString& text) { text = QString::number(index); };
    for (const int index : {500, 7})
        EXPECT_EQ(List->Items()->IndexOf(QString::number(index)), index);
    TStrings& items = *List->Items();
    const std::function<void()> changes[] = {
        [&] { items.Add("new"); },      [&] { items.Insert(500, "new"); },
        [&] { items.Put(500, "new"); }, [&] { items.PutObject(500, List); },
        [&] { items.Delete(500); },
    };
    for (const auto& change : changes)
        EXPECT_THROW(change(), EListError);

    const auto others = NewOwned<TStringList>();
    others->Add("new");
    List->SetItemIndex(500);
    EXPECT_THROW(List->SetItems(others.get()), EListError);
    List->Clear();
    EXPECT_EQ(List->ItemIndex(), 500);
    EXPECT_FALSE(WriteFormText(Form.get()).contains("Items"));
}

TEST_F(ListBox, ItemsOfManyHeights) {
    List->SetStyle(lbOwnerDrawVariable);
    List->OnMeasureItem = [](QObject*, int index, int& height) { height = index == 9 ? 70 : 20; };
    List->SetTopIndex(9);
    EXPECT_EQ(List->TopIndex(), 8);
    EXPECT_EQ(List->ItemAtPos({5, 85}, true), 9);
}

TEST_F(ListBox, ShowsTheFocusBeforeAnythingIsChosen) {
    desktop.Process();
    const QImage focused = desktop.Picture(Form->Handle());
    Form->SetActiveControl(nullptr);
    desktop.Process();
    EXPECT_NE(desktop.Picture(Form->Handle()), focused);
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
