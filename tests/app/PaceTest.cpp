#include "Program.h"
#include "ScriptDesktop.h"
#include "StRandom.h"
#include "utils.h"

#include <gtest/gtest.h>

#include <set>

TEST(Pace, WaitHandlesWhatComesAndEndsInTime) {
    const qint64 start = desktop.Clock.Milliseconds();
    qint64 handled = 0;
    desktop.ThenWait(100);
    desktop.Then([&] { handled = desktop.Clock.Milliseconds() - start; });
    SetDeadline(250);
    WaitUntilDeadline();
    EXPECT_EQ(handled, 100);
    EXPECT_EQ(desktop.Clock.Milliseconds() - start, 250);

    SetDeadline(-1000);
    WaitUntilDeadline();
    EXPECT_EQ(desktop.Clock.Milliseconds() - start, 250);
}

TEST(Pace, WaitEndsWhenTheTickCountBeginsAnew) {
    constexpr qint64 AllTicks = qint64(1) << 32;
    desktop.Clock.Advance(AllTicks - GetTickCount() - 100);
    const qint64 start = desktop.Clock.Milliseconds();
    desktop.Then([] { desktop.Clock.Advance(200); }); // past both the deadline and the last tick
    SetDeadline(50);
    WaitUntilDeadline();
    EXPECT_EQ(desktop.Clock.Milliseconds() - start, 200);
}

TEST(Pace, SoundsVary) {
    const struct {
        void (*Play)();
        std::set<QString> Waves;
    } sounds[] = {
        {PlayBlindSound, {"bet1", "bet2"}},
        {PlayCallSound, {"bet3", "bet4"}},
        {PlayCheckSound, {"check1", "check2"}},
        {PlayRaiseSound, {"bet4", "raise1", "raise2", "raise3"}},
        {PlayShuffleSound, {"suffle1", "suffle2"}},
        {PlayDealSound, {"deal1", "deal2", "deal3", "deal4"}},
        {PlayFoldSound, {"fold1", "fold2", "fold3", "fold4"}},
    };
    SetRuntimeRandomSeed(0);
    for (const auto& sound : sounds) {
        std::set<QByteArray> expected;
        for (const QString& wave : sound.Waves)
            expected.insert(FindResource("waves", wave).value());
        desktop.Sounds.clear();
        for (int i = 0; i < 50; ++i)
            sound.Play();
        EXPECT_EQ(std::set(desktop.Sounds.begin(), desktop.Sounds.end()), expected);
    }
}
