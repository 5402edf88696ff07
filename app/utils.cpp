#include "utils.h"

#include "Application.h"
#include "Clock.h"
#include "Desktop.h"
#include "MessageQueue.h"
#include "Program.h"
#include "StRandom.h"

#include <algorithm>
#include <initializer_list>

namespace {

quint32 Start = 0; // when the deadline was set
quint32 Deadline = 0;

// Every call draws once, so that the players' own random choices don't depend on which sounds exist.
void PlayOneOf(std::initializer_list<const char*> names) {
    const char* name = names.begin()[RuntimeRandomBelow(quint32(names.size()))];
    if (const auto wave = FindResource("waves", name))
        Desktop().PlayWave(*wave);
}

} // namespace

void SetDeadline(int milliseconds) {
    Start = GetTickCount();
    Deadline = Start + quint32(std::max(milliseconds, 0));
}

// Returns at once when the user has quit the program.
void WaitUntilDeadline() {
    // When the tick count is below Start, it has wrapped around: the deadline would be weeks away.
    for (quint32 now = GetTickCount(); now >= Start && now < Deadline; now = GetTickCount()) {
        if (Application().Terminated())
            return;
        WaitMessage(int(Deadline - now));
        Application().ProcessMessages();
    }
}

void PlayBlindSound() {
    PlayOneOf({"bet1", "bet2"});
}

void PlayCallSound() {
    PlayOneOf({"bet3", "bet4"});
}

void PlayCheckSound() {
    PlayOneOf({"check1", "check2"});
}

void PlayRaiseSound() {
    PlayOneOf({"bet4", "raise2", "raise3", "raise1"});
}

void PlayShuffleSound() {
    PlayOneOf({"suffle1", "suffle2"});
}

void PlayDealSound() {
    PlayOneOf({"deal1", "deal2", "deal3", "deal4"});
}

void PlayFoldSound() {
    PlayOneOf({"fold1", "fold2", "fold3", "fold4"});
}
