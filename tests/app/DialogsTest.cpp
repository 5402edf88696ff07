#include "Application.h"
#include "Published.h"
#include "Screen.h"
#include "ScriptDesktop.h"
#include "SourceFolder.h"
#include "WebPage.h"
#include "d_options.h"
#include "d_splash.h"
#include "f_help.h"

#include <gtest/gtest.h>

namespace {

QString HelpFile() {
    return QString(SourceFolder) + "/resources/help/tovrin.hlp";
}

void ClickControl(const TWinControl& control) {
    desktop.Click(const_cast<TWinControl&>(control).Handle(), {control.Width() / 2, control.Height() / 2});
}

TfrmHelp* HelpWindow() {
    desktop.Process(); // windows that were closed go now
    for (TForm* form : Screen().Forms())
        if (auto* help = qobject_cast<TfrmHelp*>(form); help && help->Visible())
            return help;
    return nullptr;
}

class TSoundOptions : public TdlgOptions {
    Q_OBJECT
    PUBLISHED(TTrackBar*, tbVolume);
};

} // namespace

TEST(Dialogs, TellWhichControlTheirTextLacks) {
    try {
        NewOwned<TSoundOptions>(nullptr);
        FAIL();
    } catch (const EReadError& error) {
        EXPECT_EQ(error.Message(), "Error reading dlgOptions.tbVolume: Component tbVolume not found");
    }
}

TEST(Dialogs, AboutBoxTellsTheVersionAndLeadsToTheWebPage) {
    const auto splash = NewOwned<TdlgSplash>(nullptr);
    EXPECT_EQ(splash->lbVersion->Text(), "Version: 1.3.2.40");
    desktop.Then([&] {
        EXPECT_TRUE(splash->cmdClose->Showing());
        desktop.Click(splash->Handle(), {100, 100});
    });
    desktop.Then([&] { ClickControl(*splash->cmdClose); });
    EXPECT_EQ(splash->ShowAsAboutBox(), mrOk);
    EXPECT_EQ(desktop.Links, QStringList(WebPage()));
}

TEST(Dialogs, HelpOpensAtTheFocusedControl) {
    Application().HelpFile = HelpFile();
    const auto options = NewOwned<TdlgOptions>(nullptr);
    int shownAt = 0;
    desktop.Then([&] { ClickControl(*options->editNickName); });
    desktop.Then([] { desktop.Key(VK_F1); });
    desktop.Then([&] {
        TfrmHelp* help = HelpWindow();
        ASSERT_TRUE(help);
        shownAt = help->pnlHTML->VerticalPosition();
        help->pnlHTML->ScrollToAnchor("3100");
        EXPECT_EQ(help->pnlHTML->VerticalPosition(), shownAt);
        desktop.CloseWindow(help->Handle());
    });
    desktop.Then([&] { desktop.Activate(options->Handle()); });
    desktop.Then([] { desktop.Key(VK_ESCAPE); });
    options->ShowModal();
    EXPECT_GT(shownAt, 0);
    EXPECT_FALSE(HelpWindow());
}

TEST(Dialogs, EscapeClosesTheHelp) {
    Application().HelpFile = HelpFile();
    Application().HelpCommand(1, 100);
    ASSERT_TRUE(HelpWindow());
    desktop.Key(VK_ESCAPE);
    EXPECT_FALSE(HelpWindow());
}

TEST(Dialogs, HelpWithoutSectionOrFile) {
    static constexpr int Context = 1;
    Application().HelpFile = HelpFile();
    Application().HelpCommand(Context, 12345);
    ASSERT_TRUE(HelpWindow());
    EXPECT_EQ(HelpWindow()->pnlHTML->VerticalPosition(), 0);
    desktop.CloseWindow(HelpWindow()->Handle());

    Application().HelpFile = "/no/such/file.hlp";
    desktop.Answer(IDOK);
    Application().HelpCommand(Context, 100);
    EXPECT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_FALSE(HelpWindow());
}

#include "DialogsTest.moc"
