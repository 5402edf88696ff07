#include "IniFile.h"
#include "Exceptions.h"
#include "FileNames.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <csignal>
#include <sys/resource.h>
#include <unistd.h>

namespace {

class IniFile : public testing::Test {
protected:
    QByteArray Content() const { return ReadWholeFile(FileName); }
    void SetContent(const QByteArray& content) { WriteWholeFile(FileName, content); }
    TIniFile Ini() const { return TIniFile(FileName); } // nothing is kept from one call to the next

    QTemporaryDir Folder;
    QString FileName = Folder.filePath("game.dat");
};

TEST_F(IniFile, ReadsAndChangesOneLine) {
    SetContent("; keep\n[Speed]\ndelaynormal=0x64\nOther=1\n\n[Game]\nName=\"  Big \"\nEmpty=\n");
    EXPECT_EQ(Ini().ReadInteger("speed", "DelayNormal", 200), 100);
    EXPECT_EQ(Ini().ReadString("Game", "Name", ""), "  Big ");
    EXPECT_EQ(Ini().ReadString("Game", "Empty", "x"), "");
    EXPECT_EQ(Ini().ReadString("Game", "Nothing", "x"), "x");
    EXPECT_EQ(Ini().ReadInteger("Game", "Name", 7), 7);
    EXPECT_TRUE(Ini().ReadBool("Speed", "DelayNormal", false));

    Ini().WriteInteger("Speed", "DelayNormal", 75);
    Ini().WriteBool("Speed", "New", true);
    EXPECT_EQ(Content(),
              "; keep\n[Speed]\ndelaynormal=75\nOther=1\nNew=1\n\n[Game]\nName=\"  Big \"\nEmpty=\n");
    EXPECT_EQ(Ini().ReadSection("SPEED"), QStringList({"delaynormal", "Other", "New"}));
    Ini().EraseSection("speed");
    EXPECT_EQ(Content(), "; keep\n[Game]\nName=\"  Big \"\nEmpty=\n");
}

TEST_F(IniFile, ValuesReadBackAsWritten) {
    for (const QString value : {"'q'", " b", "\"", "a\"", "\"a\" and \"b\"", "", "a=b;c", "♠", "\t"}) {
        Ini().WriteString("Game", "Name", value);
        EXPECT_EQ(Ini().ReadString("Game", "Name", "none"), value) << value.toStdString();
    }
    Ini().WriteString(" Game ", " Name ", "two\r\nlines");
    EXPECT_EQ(Content(), "[Game]\nName=two lines\n");
}

TEST_F(IniFile, KeepsWhatTheFileIsMadeOf) {
    // A leading mark, CR LF, bytes that are no UTF-8, and no end of the last line.
    SetContent("\xEF\xBB\xBF[A]\r\nOld=\xE9\r\n[B]\r\nx=1");
    Ini().WriteString("A", "New", "é");
    Ini().WriteString("B", "y", "2");
    Ini().WriteString("C", "z", "3");
    EXPECT_EQ(Content(), "\xEF\xBB\xBF[A]\r\nOld=\xE9\r\nNew=é\r\n[B]\r\nx=1\r\ny=2\r\n[C]\r\nz=3\r\n");
}

TEST_F(IniFile, RefusesNamesThatWouldNotReadBack) {
    SetContent("[A]\nx=1\n");
    for (const QString key : {"", " ", "a=b", "[a", ";a", "a\nb"})
        EXPECT_THROW(Ini().WriteString("A", key, "1"), EInOutError) << key.toStdString();
    for (const QString section : {"", "a]", "a\r[b"})
        EXPECT_THROW(Ini().WriteString(section, "x", "1"), EInOutError) << section.toStdString();
    EXPECT_EQ(Content(), "[A]\nx=1\n");
}

TEST_F(IniFile, SeveralWritesAreMadeTogetherOrNotAtAll) {
    SetContent("[A]\nx=1\n");
    TIniFile file = Ini();
    const auto writes = [&](const QString& name) {
        file.WriteTogether([&] {
            file.EraseSection("A");
            file.WriteString("B", "y", "2");
            EXPECT_EQ(file.ReadString("B", "y", {}), "2");
            EXPECT_EQ(Content(), "[A]\nx=1\n");
            file.WriteString("B", name, "3");
        });
    };
    EXPECT_THROW(writes("a=b"), EInOutError);
    EXPECT_EQ(Content(), "[A]\nx=1\n");
    writes("z");
    EXPECT_EQ(Content(), "[B]\ny=2\nz=3\n");
}

TEST_F(IniFile, AFailedWriteRaisesAndChangesNothing) {
    SetContent("[A]\nx=1\n");
    const auto permissions = QFile::permissions(Folder.path());
    const auto readOnly = QFile::ReadOwner | QFile::ExeOwner | QFile::ReadOther | QFile::ExeOther;
    QFile::setPermissions(Folder.path(), readOnly);
    const uid_t user = geteuid();
    constexpr uid_t nobody = 65534;
    if (user == 0 && seteuid(nobody) != 0) // nothing is read-only for root
        GTEST_SKIP() << "cannot stop being root";
    EXPECT_THROW(Ini().WriteString("A", "x", "2"), EInOutError);
    ASSERT_EQ(seteuid(user), 0);
    EXPECT_EQ(Content(), "[A]\nx=1\n");
    QFile::setPermissions(Folder.path(), permissions);
}

TEST_F(IniFile, AFullDiskRaisesAndChangesNothing) {
    const QByteArray content = "[A]\nx=1\n";
    SetContent(content);

    // A limit on the size of files ends writing halfway, as a full disk does.
    rlimit usual{};
    ASSERT_EQ(getrlimit(RLIMIT_FSIZE, &usual), 0);
    const rlimit full{.rlim_cur = rlim_t(content.size() / 2), .rlim_max = usual.rlim_max};
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    bool raised = false;
    try {
        Ini().WriteString("A", "y", "2");
    } catch (const EInOutError&) {
        raised = true;
    }
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, handler);
    EXPECT_TRUE(raised);
    EXPECT_EQ(Content(), content);
}

} // namespace
