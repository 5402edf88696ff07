// Plays the waves that it is given on its input, each at once, in place of the one still playing.
//
// It is a program of its own because a sound service that stops may stop the programs that use it: Qt then
// waits for ever, or ends the program.

#include <QAudioDevice>
#include <QAudioSink>
#include <QBuffer>
#include <QCoreApplication>
#include <QMediaDevices>
#include <QTimer>
#include <QtEndian>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <thread>
#include <utility>

#include <unistd.h>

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

class TSpeaker : public QObject {
public:
    TSpeaker() {
        Rest_.setSingleShot(true);
        Rest_.callOnTimeout([this] { ChangeSink(); });
    }

    void Play(const QByteArray& bytes) {
        Next_ = bytes;
        ChangeSink();
    }

private:
    // Replaces the sink by one for the next sound, if there is any. Freeing a sink handles messages, and
    // another sound may be among them: it waits until the sink is gone.
    void ChangeSink() {
        if (std::exchange(Changing_, true))
            return;
        do {
            if (Sink_)
                Sink_->stop(); // else it plays on while it is being freed, without a stream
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

// Ends the program when Qt waits for a service that has gone; the next sound then starts another one.
class TWatch {
public:
    TWatch() {
        Beat_.callOnTimeout([] { alarm(Patience); });
        Beat_.start(std::chrono::seconds(Patience / 2));
        alarm(Patience);
    }

private:
    static constexpr int Patience = 10; // seconds
    QTimer Beat_;
};

// Reads a wave, which follows its size. None: the game has ended.
std::optional<QByteArray> NextWave() {
    quint32 size = 0;
    if (std::fread(&size, sizeof size, 1, stdin) != 1)
        return std::nullopt;
    QByteArray wave(size, Qt::Uninitialized);
    if (std::fread(wave.data(), 1, size, stdin) != size)
        return std::nullopt;
    return wave;
}

} // namespace

int main(int argc, char** argv) {
    // Keeps Qt from looking for hardware that decodes videos.
    qputenv("QT_FFMPEG_DECODING_HW_DEVICE_TYPES", ",");
    qputenv("QT_FFMPEG_ENCODING_HW_DEVICE_TYPES", ",");
    QCoreApplication application(argc, argv);
    const TWatch watch;
    TSpeaker speaker;
    std::thread([&speaker] {
        while (const auto wave = NextWave())
            QMetaObject::invokeMethod(&speaker, [&speaker, wave] { speaker.Play(*wave); });
        std::_Exit(0); // whatever the service does
    }).detach();
    return QCoreApplication::exec();
}
