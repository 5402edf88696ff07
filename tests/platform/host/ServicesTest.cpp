#include "RealUser.h"

#include <QDir>
#include <gtest/gtest.h>

TEST(Clipboard, KeepsTextImageAndOurPicture) {
    QImage image(3, 2, QImage::Format_RGB32);
    image.fill(Qt::red);
    image.setPixelColor(1, 1, Qt::blue);
    RealDesktop().SetClipboard({"text", image, "our bytes"});
    const TClipboardContent content = RealDesktop().Clipboard();
    EXPECT_EQ(content.Text, "text");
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

TEST(Sound, WithoutDeviceOrDataIsSilent) {
    const QByteArray format("\x10\0\0\0\1\0\1\0\x22\x56\0\0\x44\xAC\0\0\2\0\x10\0", 20);
    const QByteArray wave = QByteArray("RIFF\0\0\0\0WAVEfmt ", 16) + format +
                            QByteArray("data\x10\0\0\0", 8) + QByteArray(16, '\0');
    testing::internal::CaptureStderr();
    {
        THostSound sound;
        for (const QByteArray& bytes : {QByteArray(), QByteArray("RIFF"), wave.left(30), wave, wave})
            sound.Play(bytes);
    }
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}
