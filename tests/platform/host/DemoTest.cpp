#include "Application.h"
#include "DemoForm.h"
#include "Metrics.h"
#include "RealUser.h"
#include "ScriptDesktop.h"

#include <gtest/gtest.h>

namespace {

class Demo : public testing::Test {
protected:
    Demo() {
        InitVcl();
        InitDemo();
    }
    ~Demo() override { DoneVcl(); }
};

TPoint MiddleOf(const TForm& form, const QString& name) {
    const auto* control = qobject_cast<TControl*>(form.FindComponent(name));
    return control->ClientToScreen({control->Width() / 2, control->Height() / 2});
}

} // namespace

TEST_F(Demo, WorksByHand) {
    auto form = NewOwned<TDemoForm>(&Application());
    form->Show();
    RunUntilActive(form->Handle());
    const TPoint corner = SurfaceRect(form->Handle()).TopLeft();
    const auto told = [&](const QString& text) {
        return RunUntil([&] { return form->pnlStatus->Text() == text; });
    };

    Click(corner + TPoint{20, -8}); // the first menu
    EXPECT_TRUE(RunUntil(MenuOrDialogWaits));
    Click(corner + TPoint{30, 12}); // its first item
    EXPECT_TRUE(told("mnuNew clicked"));

    Click(MiddleOf(*form, "btnOk"));
    EXPECT_TRUE(told("btnOk clicked"));

    Click(MiddleOf(*form, "editName"));
    Key("End");
    Type(" 2");
    EXPECT_TRUE(told("editName changed"));
    EXPECT_TRUE(RunUntil([&] { return form->editName->Text() == "Anna 2"; }));

    form->pages->SetActivePage(form->pages->Pages(1));
    const TPoint combo = MiddleOf(*form, "comboPlace");
    Click(combo);
    EXPECT_TRUE(RunUntil([] { return ChildWindows(NoWindow).size() == 2; }));
    RunUntilShown(ChildWindows(NoWindow).back()); // the list that has dropped down
    Click(combo + TPoint{0, 30});                 // its second item
    EXPECT_TRUE(told("comboPlace clicked"));
}

TEST_F(Demo, LooksAsInTheTestDesktop) {
    TSystemMetrics steadyCaret = Metrics();
    steadyCaret.CaretBlinkTime = 0;
    SetMetrics(steadyCaret);

    std::vector<QImage> onScreen;
    auto form = NewOwned<TDemoForm>(&Application());
    form->Show();
    for (int page = 0; page < form->pages->PageCount(); ++page) {
        form->pages->SetActivePage(form->pages->Pages(page));
        RunUntilShown(form->Handle());
        onScreen.push_back(Screenshot().copy(SurfaceRect(form->Handle())));
    }
    form.reset();

    SetDesktop(&desktop);
    form = NewOwned<TDemoForm>(&Application());
    form->Show();
    for (int page = 0; page < form->pages->PageCount(); ++page) {
        form->pages->SetActivePage(form->pages->Pages(page));
        desktop.Process();
        const QString name = form->pages->Pages(page)->Name();
        desktop.Save(form->Handle(), "Demo-" + name + ".png"); // to be looked at
        EXPECT_EQ(onScreen[page], desktop.Picture(form->Handle())) << name.toStdString();
    }
    form.reset();
    SetDesktop(&RealDesktop());
}

// The program is busy, or he is quick: the letter is that of an item, and no text for the edit behind.
TEST_F(Demo, LettersTypedAheadChooseFromTheMenu) {
    auto form = NewOwned<TDemoForm>(&Application());
    form->Show();
    RunUntilActive(form->Handle());
    Key("alt+g");
    Key("n");
    EXPECT_TRUE(RunUntil([&] { return MenuOrDialogWaits() || form->pnlStatus->Text() == "mnuNew clicked"; }));
    RunFor(100);
    EXPECT_EQ(form->pnlStatus->Text(), "mnuNew clicked");
    EXPECT_EQ(form->editName->Text(), "Anna");
    if (MenuOrDialogWaits())
        Key("Escape");
    RunUntil([] { return !MenuOrDialogWaits(); });
}
