#include "Clock.h"
#include "FileNames.h"
#include "Program.h"

#include <QDateTime>
#include <QDir>
#include <gtest/gtest.h>

TEST(FileNames, TakeBothSeparators) {
    struct {
        QString Name, Path, Extension, Changed;
    } const cases[] = {
        {"a\\b.c/d.txt", "a\\b.c/", ".txt", "a\\b.c/d.dat"},
        {"a.b\\c", "a.b\\", "", "a.b\\c.dat"},
        {"c.tar.gz", "", ".gz", "c.tar.dat"},
    };
    for (const auto& [name, path, extension, changed] : cases) {
        EXPECT_EQ(ExtractFilePath(name), path);
        EXPECT_EQ(ExtractFileExt(name), extension);
        EXPECT_EQ(ChangeFileExt(name, ".dat"), changed);
    }
    EXPECT_EQ(ExpandFileName("/a\\.\\b/../c.txt"), "/a/c.txt");
    EXPECT_EQ(ExpandFileName("x\\y"), QDir::currentPath() + "/x/y");
    EXPECT_TRUE(FileExists(ProgramFileName().replace('/', '\\')));
    EXPECT_FALSE(FileExists(ProgramFolder()));
}

TEST(Clock, AgreesWithTheMachine) {
    const qint64 start = Clock().Milliseconds();
    Clock().Sleep(20);
    EXPECT_GE(Clock().Milliseconds() - start, 20);
    const double unixDays = QDateTime::currentDateTime().toSecsSinceEpoch() / 86400.0;
    const double offset = QDateTime::currentDateTime().offsetFromUtc() / 86400.0;
    EXPECT_NEAR(Now(), 25569 + unixDays + offset, 0.001);
}

TEST(Clock, ATestBringsItsOwn) {
    class TStillClock : public TClock {
        qint64 Milliseconds() const override { return 0x1'0000'0005; }
        TDateTime Now() const override { return 45417.75; }
    } clock;
    SetClock(&clock);
    EXPECT_EQ(Date(), 45417);
    EXPECT_EQ(GetTickCount(), 5u);
    SetClock(nullptr);
}

TEST(Program, OnlyItsOwnFileHasAVersion) {
    int error = 0;
    EXPECT_FALSE(ReadVersionBlock(ProgramFileName(), error));
    EXPECT_EQ(error, ResourceTypeNotFound);

    TVersionBlock own;
    own.Texts["FileVersion"] = "1.3.2.40";
    SetVersionBlock(own);
    const auto block = ReadVersionBlock(ProgramFileName(), error);
    ASSERT_TRUE(block);
    EXPECT_EQ(error, 0);
    EXPECT_EQ(block->Texts["FileVersion"], "1.3.2.40");
    EXPECT_FALSE(ReadVersionBlock("/etc/passwd", error));
    EXPECT_EQ(error, ResourceTypeNotFound);
}
