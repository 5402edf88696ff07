#pragma once

#include <QThread>

#include <memory>

class TSpeaker;

// Plays waves in a thread of its own: a sound must not stop while the program is busy, and looking for the
// audio device may take a while.
class THostSound {
public:
    THostSound();
    ~THostSound();

    void Play(const QByteArray& wave); // cuts off the one still playing

private:
    QThread Thread_; // starts with the first sound
    std::unique_ptr<TSpeaker> Speaker_;
};
