#include "Streams.h"
#include "Exceptions.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <limits>

namespace {

// Both kinds of stream behave alike.
void TestStream(TStream& stream) {
    stream.WriteValue<quint32>(0x04030201);
    stream.WriteValue<qint16>(-2);
    stream.SetPosition(8);
    stream.WriteBytes("end");
    EXPECT_EQ(stream.Size(), 11);

    stream.SetPosition(0);
    EXPECT_EQ(stream.ReadBytes(11), QByteArray("\1\2\3\4\xFE\xFF\0\0end", 11));
    char rest[4];
    EXPECT_EQ(stream.Read(rest, 4), 0);
    stream.SetPosition(9);
    EXPECT_EQ(stream.Read(rest, 4), 2);

    stream.SetPosition(9);
    EXPECT_THROW(stream.ReadValue<quint32>(), EReadError);
    stream.SetPosition(9);
    EXPECT_THROW(stream.ReadBytes(std::numeric_limits<qint64>::max()), EReadError);
    EXPECT_THROW(stream.ReadBytes(-1), EReadError);
    EXPECT_THROW(stream.SetPosition(-1), EStreamError);
    EXPECT_EQ(stream.Position(), 9);

    stream.SetSize(2);
    EXPECT_EQ(stream.Position(), 2);
    stream.SetSize(3);
    EXPECT_FALSE(stream.ReadValue<bool>());
}

} // namespace

TEST(Streams, Memory) {
    TMemoryStream stream;
    TestStream(stream);
}

TEST(Streams, File) {
    const QTemporaryDir folder;
    const QString fileName = folder.path() + "\\stream.bin";
    EXPECT_THROW(TFileStream(fileName, TFileMode::OpenRead), EInOutError);
    EXPECT_THROW(TFileStream(fileName, TFileMode::OpenWrite), EInOutError);
    {
        TFileStream stream(fileName, TFileMode::Create);
        TestStream(stream);
    }
    TFileStream(fileName, TFileMode::OpenWrite).WriteBytes("x");
    TFileStream stream(fileName, TFileMode::OpenRead);
    EXPECT_EQ(stream.ReadBytes(3), QByteArray("x\2\0", 3));
    EXPECT_THROW(stream.WriteBytes("x"), EWriteError);
}
