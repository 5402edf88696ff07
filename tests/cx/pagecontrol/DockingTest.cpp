#include "PageControlFixture.h"

namespace {

class DockingTest : public PageControlTest {
protected:
    DockingTest() {
        AddPage("A");
        Form->Show();
        Tool->SetPosition(poDesigned);
        Tool->SetBounds(600, 100, 150, 120);
        Tool->SetText("Tool\r\nsecond line");
        Tool->Show();
    }

    Owned<TForm> Tool = NewOwned<TForm>(nullptr);
};

TEST_F(DockingTest, AFormIsAPageWhileItIsDocked) {
    Pages->DockClient(Tool.get());
    Pages->DockClient(Tool.get());
    EXPECT_EQ(Pages->PageCount(), 2);
    EXPECT_EQ(Shown(), "Tool");
    EXPECT_EQ(Tool->BoundsRect().Size(), Pages->GetPageRect().Size());
    Tool->SetText("Other");
    EXPECT_EQ(Pages->Tabs()->Get(1), "Other");
    Tool->Hide();
    EXPECT_EQ(Shown(), "A");
    EXPECT_EQ(Pages->Tabs()->VisibleTabCount(), 1);
    Tool->Show();
    EXPECT_EQ(Pages->Tabs()->VisibleTabCount(), 2);
    Pages->UndockClient(Tool.get());
    EXPECT_EQ(Pages->PageCount(), 1);
    EXPECT_EQ(Shown(), "A");
    EXPECT_EQ(Tool->Parent(), nullptr);
    EXPECT_TRUE(Tool->Visible());
}

TEST_F(DockingTest, TheUserTakesAFormByItsTab) {
    auto* others = New<TcxPageControl>(Form.get());
    others->SetBounds(0, 210, 300, 90);
    others->SetParent(Form.get());
    others->DockSite = true;
    const auto tab = [&](int index) {
        const TRect rect = Pages->Tabs()->GetTab(index)->GetVisibleRect();
        return Pages->ClientToScreen({rect.Left + 10, rect.Top + 10});
    };
    Pages->DockClient(Tool.get());
    desktop.Drag(NoWindow, tab(1), others->ClientToScreen({50, 50}));
    EXPECT_EQ(Pages->PageCount(), 1);
    EXPECT_TRUE(others->FindDockedPage(Tool.get()));

    others->UndockClient(Tool.get());
    Pages->DockClient(Tool.get());
    desktop.Drag(NoWindow, tab(1), {700, 500});
    EXPECT_EQ(Tool->Parent(), nullptr);
    EXPECT_EQ(Tool->BoundsRect().TopLeft(), (TPoint{700, 500}));

    Pages->DockClient(Tool.get());
    desktop.Click(NoWindow, tab(1)); // nothing but a click
    EXPECT_EQ(Pages->PageCount(), 2);
    desktop.DoubleClick(NoWindow, tab(1));
    EXPECT_EQ(Pages->PageCount(), 1);
    EXPECT_EQ(Tool->Parent(), nullptr);
}

TEST_F(DockingTest, AFormIsAPageOfOneControl) {
    auto* others = Add<TcxPageControl>({0, 210, 300, 90});
    Pages->DockClient(Tool.get());
    others->DockClient(Tool.get());
    EXPECT_EQ(Pages->PageCount(), 1);
    EXPECT_EQ(others->FindDockedPage(Tool.get()), others->ActivePage());
}

TEST_F(DockingTest, TheClientMayDieAsAPage) {
    Pages->DockClient(Tool.get());
    Tool.reset();
    EXPECT_EQ(Pages->FindDockedPage(nullptr), nullptr);
    EXPECT_EQ(Pages->PageCount(), 1);
    EXPECT_EQ(Shown(), "A");
}

} // namespace
