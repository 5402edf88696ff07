#pragma once

#include <QProcess>

// Plays waves in a program of its own: they don't stop while this one is busy, and nothing that happens to
// the sound service stops this one.
class THostSound {
public:
    ~THostSound();

    void Play(const QByteArray& wave); // cuts off the one still playing

private:
    QProcess Player_; // starts with the first sound
};
