#include "Timers.h"
#include "Application.h"
#include "Dialogs.h"
#include "Exceptions.h"
#include "ScriptDesktop.h"

#include <gtest/gtest.h>

TEST(Timers, TickByTheClockAndMayChangeInTheirTick) {
    const Owned<TTimer> timer(New<TTimer>(nullptr));
    QStringList ticks;
    timer->OnTimer = [&](QObject*) {
        ticks << QString::number(desktop.Clock.Milliseconds());
        timer->SetInterval(100);
    };
    desktop.Clock.Advance(-desktop.Clock.Milliseconds());
    timer->SetInterval(400);
    desktop.Wait(650);
    EXPECT_EQ(ticks, QStringList({"400", "500", "600"}));
    timer->SetEnabled(false);
    desktop.Wait(500);
    EXPECT_EQ(ticks.size(), 3);
}

TEST(Timers, FreedInItsOwnTick) {
    auto* timer = New<TTimer>(nullptr);
    int ticks = 0;
    timer->OnTimer = [&](QObject* sender) {
        ++ticks;
        Free(static_cast<TTimer*>(sender));
    };
    desktop.Wait(3000);
    EXPECT_EQ(ticks, 1);
}

// Nobody is there to answer.
TEST(Timers, TellAnErrorOnceUntilItIsAnswered) {
    const Owned<TTimer> timer(New<TTimer>(nullptr));
    int ticks = 0;
    timer->OnTimer = [&](QObject*) { throw Exception(QStringLiteral("No answer, try %1").arg(++ticks)); };
    desktop.MessageBoxes.clear();
    desktop.Answer(0, [] { desktop.Wait(5000); });
    desktop.Wait(1500);
    EXPECT_EQ(desktop.MessageBoxes.size(), 1);
    desktop.Answer(0, [&] { timer->SetEnabled(false); });
    desktop.Wait(5000);
    EXPECT_EQ(desktop.MessageBoxes.size(), 2); // it went on after the first answer
}

// Nothing else would catch them, and the program would end.
TEST(Idle, ErrorsAreToldAsThoseOfMessages) {
    Application().OnIdle = [](QObject*) { throw Exception("Nothing to count"); };
    desktop.MessageBoxes.clear();
    desktop.Answer(0);
    const Owned<TTimer> timer(New<TTimer>(nullptr)); // the message that comes then
    EXPECT_NO_THROW(Application().HandleMessage());
    Application().OnIdle = nullptr;
    EXPECT_EQ(desktop.MessageBoxes.size(), 1);
}

TEST(Dialogs, KeepTheirNameWhenCancelled) {
    const Owned<TSaveDialog> dialog(New<TSaveDialog>(nullptr));
    dialog->FileName = "hand.log";
    dialog->Options |= ofOverwritePrompt;
    desktop.AnswerFile({});
    EXPECT_FALSE(dialog->Execute());
    EXPECT_EQ(dialog->FileName, "hand.log");
    desktop.AnswerFile({"/tmp/other.log"}, 2);
    EXPECT_TRUE(dialog->Execute());
    EXPECT_EQ(dialog->FileName, "/tmp/other.log");
    EXPECT_EQ(dialog->FilterIndex, 2);
    EXPECT_EQ(desktop.FileDialogs.back().Kind, TFileDialogRequest::TKind::Save);
    EXPECT_TRUE(desktop.FileDialogs.back().OverwritePrompt);
}
