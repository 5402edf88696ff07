#include "MainWindow.h"

#include "FileNames.h"
#include "Screen.h"
#include "WebPage.h"

static const QByteArray Callers = "[GamePlayers]\n"
                                  "Ann & Bob=Computer,AlwaysCall,1,1000\n"
                                  "<Carl>=Computer,AlwaysCall,2,1000\n";

class TResultsTest : public TMainWindowTest {
protected:
    void PlayHands(int count) {
        for (int i = 0; i < count; ++i)
            Click("cmdStartHand");
    }

    THTMLViewer& Pane() { return *Find<THTMLViewer>("htmlResults"); }

    // Where the pointer becomes a hand, seen from one end of the pane.
    void ClickLink(bool fromBottom) {
        const int height = Pane().Height();
        for (int y = 0; y < height; y += 4) {
            const TPoint point{15, fromBottom ? height - y : y};
            desktop.MoveTo(Pane().Handle(), point);
            if (desktop.Pointer == crHandPoint)
                return desktop.Click(Pane().Handle(), point);
        }
        ADD_FAILURE() << "no link";
    }

    bool FollowLink(const QString& link) {
        bool handled = false;
        Pane().OnHotSpotClick(nullptr, link, handled);
        return handled;
    }

    QByteArray SaveLog() {
        const QString fileName = FileName("hand.log");
        desktop.AnswerFile({fileName});
        desktop.ChooseMenu(frmMain->Handle(), {"Game", "Save Hand Log File..."});
        return ReadWholeFile(fileName);
    }
};

TEST_F(TResultsTest, HandViewBetweenTwoBackLinks) {
    Open(Callers);
    PlayHands(9);
    EXPECT_TRUE(frmMain->ResultLines().at(4).startsWith("<A HREF=\"1\">1</A> - "));

    const int end = Pane().VerticalPosition();
    EXPECT_GT(end, 0);
    ClickLink(/*fromBottom*/ true);
    const QStringList view = frmMain->HandViewLines();
    EXPECT_EQ(view.mid(0, 3), QStringList({"<PRE>", "<A HREF=\"back\">Back</A><BR>", "Hand No: 9<BR>"}));
    EXPECT_EQ(view.mid(view.size() - 2), QStringList({"</PRE>", "<A HREF=\"back\">Back</A>"}));
    EXPECT_FALSE(view.filter("Ann &amp; Bob").isEmpty());
    EXPECT_TRUE(view.filter("<Carl>").isEmpty());

    for (const char* link : {"0", "-1", "10"})
        EXPECT_TRUE(FollowLink(link));
    EXPECT_EQ(frmMain->HandViewLines(), view) << "no such hand";

    ClickLink(/*fromBottom*/ false);
    EXPECT_EQ(Pane().VerticalPosition(), end) << "back at the end of the results";
}

TEST_F(TResultsTest, NamesOfGamesAreText) {
    Open("[Game]\nGameName=<B>Big</B>\nGameDesc=You & me\n");
    EXPECT_EQ(frmMain->ResultLines().first(),
              "Starting new Ring Game, &lt;B&gt;Big&lt;/B&gt; \"You &amp; me\"");
}

TEST_F(TResultsTest, LogFileHoldsAllHands) {
    Open(Callers);
    PlayHands(2);
    const QByteArray log = SaveLog();
    EXPECT_EQ(log.count('\n'), log.count("\r\n"));
    const QStringList lines = QString::fromUtf8(log).split("\r\n");
    EXPECT_EQ(lines.mid(0, 5),
              QStringList({"Vantrel Vadov Iver'id - " + WebPage(), "Version: 1.3.2.40",
                           "Log File Generated: " + DateTimeToStr(Now()), "", "Hand No: 1"}));
    EXPECT_EQ(lines.filter("Hand No: ").size(), 2);
    EXPECT_FALSE(lines.filter("<Carl>").isEmpty());
    EXPECT_FALSE(lines.at(lines.size() - 2).isEmpty()) << "the closing line";
    EXPECT_EQ(Find<TPanel>("pnlStatus")->Caption(), "Log file saved.");
}

TEST_F(TResultsTest, LogLeavesOutTheHandInPlay) {
    Open("[GamePlayers]\nMe=Human,Human,1,1000\nAnn=Computer,AlwaysCall,2,1000\n");
    PlayHands(1);
    ASSERT_TRUE(HumansTurn());
    EXPECT_EQ(SaveLog().count("Hand No: "), 0);
    Click("cmdFoldHand");
    PlayHands(1);
    EXPECT_EQ(SaveLog().count("Hand No: "), 1);
}

TEST_F(TResultsTest, FailedSaveIsToldAndOver) {
    Open(Callers);
    desktop.AnswerFile({FileName("missing/hand.log")});
    desktop.Answer(IDOK);
    desktop.ChooseMenu(frmMain->Handle(), {"Game", "Save Hand Log File..."});
    EXPECT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_EQ(Screen().Cursor(), crDefault);
}
