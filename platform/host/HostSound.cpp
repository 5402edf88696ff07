#include "HostSound.h"

#include <QCoreApplication>

THostSound::~THostSound() {
    Player_.kill();
    Player_.waitForFinished();
}

void THostSound::Play(const QByteArray& wave) {
    if (Player_.state() == QProcess::NotRunning) {
        // Hides Qt's complaints when there is no sound service.
        Player_.setStandardOutputFile(QProcess::nullDevice());
        Player_.setStandardErrorFile(QProcess::nullDevice());
        Player_.start(QCoreApplication::applicationDirPath() + "/play_sounds", {}, QIODevice::WriteOnly);
    }
    const quint32 size = quint32(wave.size());
    Player_.write(reinterpret_cast<const char*>(&size), sizeof size);
    Player_.write(wave);
    // Written at once, as this program may be busy for a while.
    while (Player_.bytesToWrite() > 0 && Player_.waitForBytesWritten(100)) {
    }
}
