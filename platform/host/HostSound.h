#pragma once

#include <QThread>

class TSpeaker;

// Plays waves in a thread of its own: a sound must not stop while the program is busy, and looking for the
// audio device may take a while.
class THostSound {
public:
    ~THostSound();

    void Play(const QByteArray& wave); // cuts off the one still playing

private:
    QThread Thread_;              // starts with the first sound
    TSpeaker* Speaker_ = nullptr; // ends with the thread
};
