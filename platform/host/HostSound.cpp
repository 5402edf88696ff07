#include "HostSound.h"

#include <QAudioDevice>
#include <QAudioSink>
#include <QBuffer>
#include <QMediaDevices>
#include <QtEndian>

#include <optional>

namespace {

struct TWave {
    QAudioFormat Format;
    QByteArray Samples;
};

// None when the bytes are no wave of uncompressed samples.
std::optional<TWave> ReadWave(const QByteArray& bytes) {
    if (!bytes.startsWith("RIFF") || bytes.mid(8, 4) != "WAVE")
        return std::nullopt;
    TWave wave;
    for (qint64 at = 12; at + 8 <= bytes.size();) {
        const QByteArray name = bytes.mid(at, 4);
        const qint64 size = qFromLittleEndian<quint32>(bytes.constData() + at + 4);
        const QByteArray content = bytes.mid(at + 8, size);
        if (name == "fmt " && content.size() >= 16) {
            const char* format = content.constData();
            const bool pcm = qFromLittleEndian<quint16>(format) == 1;
            const int bits = qFromLittleEndian<quint16>(format + 14);
            if (!pcm || (bits != 8 && bits != 16))
                return std::nullopt;
            wave.Format.setChannelCount(qFromLittleEndian<quint16>(format + 2));
            wave.Format.setSampleRate(int(qFromLittleEndian<quint32>(format + 4)));
            wave.Format.setSampleFormat(bits == 8 ? QAudioFormat::UInt8 : QAudioFormat::Int16);
        } else if (name == "data") {
            wave.Samples = content;
        }
        at += 8 + size + size % 2;
    }
    if (!wave.Format.isValid() || wave.Samples.isEmpty())
        return std::nullopt;
    return wave;
}

// Qt complains when there is no sound service. That is no news for who plays without sound.
class TQuiet {
public:
    TQuiet() {
        Quiet = true;
        Previous = qInstallMessageHandler(
            [](QtMsgType type, const QMessageLogContext& context, const QString& text) {
                if (!Quiet)
                    Previous(type, context, text);
            });
    }
    ~TQuiet() {
        qInstallMessageHandler(Previous);
        Quiet = false;
    }
    TQuiet(const TQuiet&) = delete;
    TQuiet& operator=(const TQuiet&) = delete;

private:
    static inline thread_local bool Quiet = false;
    static inline QtMessageHandler Previous = nullptr;
};

} // namespace

// Lives in the sound's thread.
class TSpeaker : public QObject {
public:
    void Play(const QByteArray& bytes) {
        Sink_.reset();
        Samples_.close();
        const auto wave = ReadWave(bytes);
        if (!wave)
            return;
        const TQuiet quiet;
        const QAudioDevice device = QMediaDevices::defaultAudioOutput();
        if (device.isNull())
            return;
        Samples_.setData(wave->Samples);
        Samples_.open(QIODevice::ReadOnly);
        Sink_ = std::make_unique<QAudioSink>(device, wave->Format);
        Sink_->start(&Samples_);
    }
    void Stop() { Sink_.reset(); }

private:
    QBuffer Samples_{this};
    std::unique_ptr<QAudioSink> Sink_;
};

THostSound::THostSound() = default;

THostSound::~THostSound() {
    if (!Speaker_)
        return;
    QMetaObject::invokeMethod(Speaker_.get(), &TSpeaker::Stop, Qt::BlockingQueuedConnection);
    Thread_.quit();
    Thread_.wait();
}

void THostSound::Play(const QByteArray& wave) {
    if (!Speaker_) {
        Speaker_ = std::make_unique<TSpeaker>();
        Speaker_->moveToThread(&Thread_);
        Thread_.start();
    }
    QMetaObject::invokeMethod(Speaker_.get(), [speaker = Speaker_.get(), wave] { speaker->Play(wave); });
}
