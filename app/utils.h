#pragma once

// The pace of a hand, and its sounds.

void SetDeadline(int milliseconds); // from now; less than 0 counts as 0
void WaitUntilDeadline();           // handles messages meanwhile

void PlayBlindSound();
void PlayCallSound();
void PlayCheckSound();
void PlayRaiseSound();
void PlayShuffleSound();
void PlayDealSound();
void PlayFoldSound();
