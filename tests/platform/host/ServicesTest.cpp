#include "RealUser.h"

#include "Exceptions.h"

#include <QClipboard>
#include <QDeadlineTimer>
#include <QMimeData>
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

// As a spreadsheet does, which would have to draw its cells.
TEST(Clipboard, AsksForNoPictureBesideTheText) {
    struct TCells : QMimeData {
        QStringList& Asked;
        explicit TCells(QStringList& asked) : Asked(asked) {}
        QStringList formats() const override { return {"text/plain", "image/png"}; }
        QVariant retrieveData(const QString& format, QMetaType) const override {
            Asked << format;
            return format == "text/plain" ? QVariant("12") : QVariant();
        }
    };
    QStringList asked;
    QGuiApplication::clipboard()->setMimeData(new TCells(asked));
    EXPECT_EQ(RealDesktop().ClipboardText(), "12");
    EXPECT_EQ(asked.filter("image").join(' '), "");
    QGuiApplication::clipboard()->clear();
}

TEST(Links, OnlyWebAddressesAndFiles) {
    const QString folder = "/etc";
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
        qputenv("PULSE_SERVER", "unix:" + Socket_.toUtf8());
        QProcessEnvironment surroundings = QProcessEnvironment::systemEnvironment();
        surroundings.insert("HOME", Folder_.path());
        surroundings.insert("XDG_RUNTIME_DIR", Folder_.path());
        Process_.setProcessEnvironment(surroundings);
        Process_.setStandardErrorFile(QProcess::nullDevice());
        Start();
    }
    ~TSoundService() { Stop(); }
    void Start() {
        Process_.start("pulseaudio",
                       {"-n", "--daemonize=no", "--exit-idle-time=-1", "-L", "module-null-sink", "-L",
                        "module-native-protocol-unix auth-anonymous=1 socket=" + Socket_});
        Process_.waitForStarted();
        while (Running() && !QFile::exists(Socket_))
            QThread::msleep(10);
    }
    void Stop() {
        Process_.kill();
        Process_.waitForFinished();
        QFile::remove(Socket_);
    }
    bool Running() const { return Process_.state() == QProcess::Running; }

    // The numbers of the programs that play now.
    static QStringList Players() {
        QProcess asked;
        asked.start("pactl", {"list", "sink-inputs"});
        asked.waitForFinished();
        return QString(asked.readAllStandardOutput()).split('\n').filter("application.process.id");
    }

private:
    QTemporaryDir Folder_;
    const QString Socket_ = Folder_.filePath("socket");
    QProcess Process_;
};

QByteArray Wave(int samples) {
    QByteArray size(4, 0);
    qToLittleEndian<quint32>(2 * samples, size.data());
    const QByteArray format("\x10\0\0\0\1\0\1\0\x22\x56\0\0\x44\xAC\0\0\2\0\x10\0", 20);
    return QByteArray("RIFF\0\0\0\0WAVEfmt ", 16) + format + "data" + size + QByteArray(2 * samples, '\0');
}

class PlayedSound : public testing::Test {
protected:
    void SetUp() override {
        if (!Service.Running())
            GTEST_SKIP() << "there is no pulseaudio here";
    }
    bool RunUntilPlayersAre(int count) {
        return RunUntil([&] { return Service.Players().size() == count; });
    }

    TSoundService Service;
    THostSound Sound;
    const QByteArray Seconds = Wave(44100);
    const QByteArray Minute = Wave(60 * 22050); // plays on until even a busy machine has told who plays
};

TEST_F(PlayedSound, GoesOnWhateverIsCutOff) {
    Sound.Play(Minute);
    ASSERT_TRUE(RunUntilPlayersAre(1));
    const QStringList players = Service.Players();
    for (int i = 0; i < 500; ++i) {
        Sound.Play(Seconds);
        QThread::usleep(15'000 + i * 1'237 % 15'000); // the last one is just being sent to the service
    }
    Sound.Play(Minute);
    EXPECT_TRUE(RunUntilPlayersAre(1));
    EXPECT_EQ(Service.Players(), players) << "another program had to take over";
}

TEST_F(PlayedSound, ComesBackWithTheService) {
    Sound.Play(Minute);
    ASSERT_TRUE(RunUntilPlayersAre(1));
    Service.Stop();
    Sound.Play(Minute);
    Service.Start();
    const QDeadlineTimer end(60'000);
    do {
        Sound.Play(Seconds);
        RunFor(200);
    } while (Service.Players().isEmpty() && !end.hasExpired());
    EXPECT_FALSE(end.hasExpired());
}

TEST_F(PlayedSound, LetsTheSoundCardSleepWhenItIsOver) {
    for (int i = 0; i < 2; ++i) {
        Sound.Play(Seconds);
        EXPECT_TRUE(RunUntilPlayersAre(1));
        EXPECT_TRUE(RunUntilPlayersAre(0));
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
