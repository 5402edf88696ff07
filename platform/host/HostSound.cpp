#include "HostSound.h"

#include <QAudioDevice>
#include <QAudioSink>
#include <QBuffer>
#include <QMediaDevices>
#include <QTimer>
#include <QtEndian>

#include <chrono>
#include <mutex>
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
            const int channels = qFromLittleEndian<quint16>(format + 2);
            wave.Format.setChannelCount(channels);
            // Else some sound services send one channel to the left speaker alone.
            wave.Format.setChannelConfig(QAudioFormat::defaultChannelConfigForChannelCount(channels));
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
thread_local bool quietThread = false;

void SilenceThisThread() {
    static QtMessageHandler others = nullptr;
    static std::once_flag installed;
    std::call_once(installed, [] {
        others = qInstallMessageHandler(
            [](QtMsgType type, const QMessageLogContext& context, const QString& text) {
                if (!quietThread)
                    others(type, context, text);
            });
    });
    quietThread = true;
}

} // namespace

// Lives in the sound's thread.
class TSpeaker : public QObject {
public:
    TSpeaker() {
        Rest_.setSingleShot(true);
        Rest_.callOnTimeout([this] { ChangeSink(); });
    }
    ~TSpeaker() override {
        Changing_ = true;
        Sink_.reset();
    }

    void Play(const QByteArray& bytes) {
        Next_ = bytes;
        ChangeSink();
    }

private:
    // To one for the next sound, if there is any. Freeing a sink handles messages, and another sound may be
    // among them: it waits until the sink is gone.
    void ChangeSink() {
        if (std::exchange(Changing_, true))
            return;
        do {
            Sink_.reset();
            Rest_.stop();
            Samples_.close();
            if (Next_)
                Start(*std::exchange(Next_, std::nullopt));
        } while (Next_);
        Changing_ = false;
    }

    void Start(const QByteArray& bytes) {
        const auto wave = ReadWave(bytes);
        if (!wave)
            return;
        const QAudioDevice device = QMediaDevices::defaultAudioOutput();
        if (device.isNull())
            return;
        Samples_.setData(wave->Samples);
        Samples_.open(QIODevice::ReadOnly);
        Sink_ = std::make_unique<QAudioSink>(device, wave->Format);
        connect(Sink_.get(), &QAudioSink::stateChanged, this, [this](QAudio::State state) {
            if (state == QAudio::IdleState)
                Rest_.start(TimeToPlayOut);
            else
                Rest_.stop();
        });
        Sink_->start(&Samples_);
    }

    // An open sink keeps the sound card awake, but one that is idle has still to play what it was given.
    static constexpr std::chrono::milliseconds TimeToPlayOut{1000};

    QBuffer Samples_{this};
    QTimer Rest_{this};
    std::unique_ptr<QAudioSink> Sink_;
    std::optional<QByteArray> Next_;
    bool Changing_ = false;
};

THostSound::~THostSound() {
    Thread_.quit();
    Thread_.wait();
}

void THostSound::Play(const QByteArray& wave) {
    if (!Speaker_) {
        // Qt would look for hardware that decodes videos, and the drivers tell the terminal what they lack.
        qputenv("QT_FFMPEG_DECODING_HW_DEVICE_TYPES", ",");
        qputenv("QT_FFMPEG_ENCODING_HW_DEVICE_TYPES", ",");
        Speaker_ = new TSpeaker;
        Speaker_->moveToThread(&Thread_);
        QObject::connect(&Thread_, &QThread::started, Speaker_, &SilenceThisThread);
        QObject::connect(&Thread_, &QThread::finished, Speaker_, &QObject::deleteLater);
        Thread_.start();
    }
    QMetaObject::invokeMethod(Speaker_, [speaker = Speaker_, wave] { speaker->Play(wave); });
}
