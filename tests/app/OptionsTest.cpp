#include "MainWindow.h"

#include "IniFile.h"
#include "Program.h"
#include "d_options.h"

#include <QFile>

class TOptionsTest : public TMainWindowTest {
protected:
    TOptionsTest() { Open("[Registration]\nNickname=Ann\n[Speed]\nDelayNormal=110\n"); }

    // Opens the dialog, renames the player and moves a slider, and ends with the key.
    void ChangeOptions(int key) {
        desktop.Then([] {
            EXPECT_EQ(dlgOptions->tbDelayNormal->Position(), 4);
            EXPECT_EQ(dlgOptions->lbDelayNormal->Text(), "Normal Delay = 100ms");
            EXPECT_EQ(dlgOptions->editNickName->Text(), "Ann");
            dlgOptions->editNickName->SetText(" Bea ");
            dlgOptions->tbDelayDeal->SetPosition(50);
        });
        desktop.Then([key] { desktop.Key(key); });
        Click("cmdOptions");
    }

    TIniFile Settings() const { return TIniFile(FileName("tovrin.dat")); }
};

TEST_F(TOptionsTest, BeginWithTheNickname) {
    for (const char* name : {"Bea", "Cid"}) {
        desktop.Then([name] { desktop.Type(name); });
        desktop.Then([] { dlgOptions->pageOptions->SetActivePageIndex(2); });
        desktop.Then([] { desktop.Key(VK_RETURN); });
        Click("cmdOptions");
        EXPECT_EQ(Settings().ReadString("Registration", "Nickname", {}), name);
    }
}

TEST_F(TOptionsTest, ClickBesideTheThumbMovesItByATenth) {
    desktop.Then([] { dlgOptions->pageOptions->SetActivePageIndex(1); });
    desktop.Then([] {
        TTrackBar& slider = *dlgOptions->tbDelayNormal;
        desktop.Click(slider.Handle(), {slider.Width() - 15, slider.Height() / 3});
    });
    desktop.Then([] { EXPECT_EQ(dlgOptions->tbDelayNormal->Position(), 4 + 5); });
    desktop.Then([] { desktop.Key(VK_ESCAPE); });
    Click("cmdOptions");
}

TEST_F(TOptionsTest, AreSaved) {
    ChangeOptions(VK_RETURN);
    EXPECT_EQ(Settings().ReadString("Registration", "Nickname", {}), "Bea");
    EXPECT_EQ(Settings().ReadInteger("Speed", "DelayNormal", 0), 100);
    EXPECT_EQ(Settings().ReadInteger("Speed", "DelayDeal", 0), 1250);
    EXPECT_TRUE(Settings().ReadBool("Sound", "Play Sounds", false));
}

TEST_F(TOptionsTest, HoldForTheEveningWhenTheyCannotBeSaved) {
    SetProgram(FileName("missing/tovrin"), {});
    desktop.Then([] { dlgOptions->editNickName->SetText("Bea"); });
    desktop.Then([] { desktop.Key(VK_RETURN); });
    desktop.Answer(IDOK);
    Click("cmdOptions");
    ASSERT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_TRUE(desktop.MessageBoxes[0].Text.contains("weren't saved"));
    Click("cmdStartHand");
    EXPECT_EQ(TextAt(Table.NameX[1], Table.NameY[1]), "Bea");
}

TEST_F(TOptionsTest, CannotGiveTwoPlayersOneName) {
    for (const char* name : {"junna", "Tamsel"}) { // at seats 6 and 2
        desktop.Then([name] { dlgOptions->editNickName->SetText(name); });
        desktop.Then([] { desktop.Key(VK_RETURN); });
        Click("cmdOptions");
        Click("cmdStartHand");
        EXPECT_EQ(TextAt(Table.NameX[1], Table.NameY[1]), name);
        while (HumansTurn())
            Click("cmdFoldHand");
    }
    EXPECT_EQ(Poker().Player(6).Name(), "Junna 2");
    EXPECT_EQ(Poker().Player(2).Name(), "Tamsel 2");
}

TEST_F(TOptionsTest, AreTheUsualOnesWhenTheFileCannotBeRead) {
    CloseForms();
    const QString name = FileName("tovrin.dat");
    ASSERT_TRUE(QFile::remove(name) && QFile::link("/proc/self/mem", name)); // not even root can read it
    Open();
    EXPECT_TRUE(frmMain->ResultLines().first().contains("usual settings"));
    Click("cmdStartHand");
    EXPECT_EQ(TextAt(Table.NameX[1], Table.NameY[1]), "Me");
}

TEST_F(TOptionsTest, NeverLetTheGameWaitForWeeks) {
    CloseForms();
    Open("[Speed]\nDelayNormal=2147483647\nDelayDeal=-5\n");
    const qint64 start = desktop.Clock.Milliseconds();
    Click("cmdStartHand");
    EXPECT_TRUE(HumansTurn());
    EXPECT_LT(desktop.Clock.Milliseconds() - start, 60 * 60 * 1000);
}

TEST_F(TOptionsTest, StayWhenTheDialogIsCancelled) {
    ChangeOptions(VK_ESCAPE);
    EXPECT_EQ(Settings().ReadString("Registration", "Nickname", {}), "Ann");
    EXPECT_EQ(Settings().ReadInteger("Speed", "DelayNormal", 0), 110);
    EXPECT_EQ(Settings().ReadString("Speed", "DelayDeal", "none"), "none");
    ChangeOptions(VK_ESCAPE); // the window has the old values too
}
