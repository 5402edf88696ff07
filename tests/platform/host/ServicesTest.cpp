#include "RealUser.h"

#include "Exceptions.h"

#include <QAudioDevice>
#include <QClipboard>
#include <QDir>
#include <QMediaDevices>
#include <QProcess>
#include <QTemporaryDir>
#include <QThread>
#include <QtEndian>
#include <gtest/gtest.h>

TEST(Clipboard, KeepsTextImageAndOurPicture) {
    QImage image(3, 2, QImage::Format_RGB32);
    image.fill(Qt::red);
    image.setPixelColor(1, 1, Qt::blue);
    RealDesktop().SetClipboard({"two\r\nlines", image, "our bytes"});
    const TClipboardContent content = RealDesktop().Clipboard();
    EXPECT_EQ(content.Text, "two\r\nlines");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "two\nlines"); // what other programs get
    EXPECT_EQ(content.Image.convertToFormat(QImage::Format_RGB32), image);
    EXPECT_EQ(content.Picture, "our bytes");
}

TEST(Links, OnlyWebAddressesAndFiles) {
    const QString folder = QDir::tempPath();
    const struct {
        QString Link;
        QString Url; // empty: refused
    } cases[] = {
        {"http://example.com/a?b=c", "http://example.com/a?b=c"},
        {"https://example.com", "https://example.com"},
        {" www.example.com ", "http://www.example.com"},
        {folder, "file://" + folder},
        {"file://" + folder, "file://" + folder},
        {"mailto:a@example.com?subject=Poker%20night", "mailto:a@example.com?subject=Poker night"},
        {"mailto:", ""},
        {"", ""},
        {"/no/such/file", ""},
        {"file:///no/such/file", ""},
        {"http:///path", ""},
        {"ls -l /", ""},
        {"http://example.com\n--help", ""},
        {"javascript:alert(1)", ""},
        {"--version", ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(CheckedLink(c.Link).value_or(QUrl()).toString().toStdString(), c.Url.toStdString());
}

TEST(Links, ToldWhenNothingOpensThem) {
    const QByteArray path = qgetenv("PATH");
    for (const char* variable : {"PATH", "BROWSER"})
        qputenv(variable, "");
    EXPECT_THROW(RealDesktop().OpenLink("https://example.org/"), EInvalidOperation);
    qputenv("PATH", path);
    EXPECT_NO_THROW(RealDesktop().OpenLink("no link"));
}

// A sound service whose only device is heard by nobody.
class TSoundService {
public:
    TSoundService() {
        const QString socket = Folder_.filePath("socket");
        qputenv("PULSE_SERVER", "unix:" + socket.toUtf8());
        QProcessEnvironment surroundings = QProcessEnvironment::systemEnvironment();
        surroundings.insert("HOME", Folder_.path());
        surroundings.insert("XDG_RUNTIME_DIR", Folder_.path());
        Process_.setProcessEnvironment(surroundings);
        Process_.setStandardErrorFile(QProcess::nullDevice());
        Process_.start("pulseaudio", {"-n", "--daemonize=no", "--exit-idle-time=-1", "-L", "module-null-sink",
                                      "-L", "module-native-protocol-unix auth-anonymous=1 socket=" + socket});
        Process_.waitForStarted();
        while (Process_.state() == QProcess::Running && !QFile::exists(socket))
            QThread::msleep(10);
    }
    ~TSoundService() {
        Process_.terminate();
        Process_.waitForFinished();
    }
    bool Running() const { return Process_.state() == QProcess::Running; }

    // What programs send to it now.
    static int Streams() {
        QProcess asked;
        asked.start("pactl", {"list", "short", "sink-inputs"});
        asked.waitForFinished();
        return int(asked.readAllStandardOutput().count('\n'));
    }

private:
    QTemporaryDir Folder_;
    QProcess Process_;
};

QByteArray Wave(int samples) {
    QByteArray size(4, 0);
    qToLittleEndian<quint32>(2 * samples, size.data());
    const QByteArray format("\x10\0\0\0\1\0\1\0\x22\x56\0\0\x44\xAC\0\0\2\0\x10\0", 20);
    return QByteArray("RIFF\0\0\0\0WAVEfmt ", 16) + format + "data" + size + QByteArray(2 * samples, '\0');
}

// Qt connects to the first sound service that it finds, and to no other.
class PlayedSound : public testing::Test {
protected:
    static void SetUpTestSuite() { Service = std::make_unique<TSoundService>(); }
    static void TearDownTestSuite() { Service.reset(); }
    void SetUp() override {
        if (!Service->Running())
            GTEST_SKIP() << "there is no pulseaudio here";
    }
    static inline std::unique_ptr<TSoundService> Service;
};

TEST_F(PlayedSound, EndsWhateverPlays) {
    ASSERT_FALSE(QMediaDevices::defaultAudioOutput().isNull());
    const QByteArray second = Wave(22050);
    for (int sounds = 1; sounds <= 30; ++sounds) {
        THostSound sound;
        for (int i = 0; i < sounds; ++i) {
            sound.Play(second);
            QThread::msleep(1);
        }
    }
}

TEST_F(PlayedSound, LetsTheSoundCardSleepWhenItIsOver) {
    THostSound sound;
    for (int i = 0; i < 2; ++i) {
        sound.Play(Wave(2205));
        const auto streamsBecome = [](int count) { return TSoundService::Streams() == count; };
        EXPECT_TRUE(RunUntil([&] { return streamsBecome(1); }));
        EXPECT_TRUE(RunUntil([&] { return streamsBecome(0); }));
    }
}

TEST(Sound, WithoutDeviceOrDataIsSilent) {
    const QByteArray wave = Wave(8);
    testing::internal::CaptureStderr();
    {
        THostSound sound;
        for (const QByteArray& bytes : {QByteArray(), QByteArray("RIFF"), wave.left(30), wave, wave})
            sound.Play(bytes);
    }
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}
