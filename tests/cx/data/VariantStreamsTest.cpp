#include "TestVariants.h"
#include "cxVariantStreams.h"
#include "cxVariants.h"

#include "Exceptions.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

TEST(VariantStreams, HaveTheirBytes) {
    const struct {
        TVariant Value;
        const char* Bytes;
        TVarKind ReadAs;
    } cases[] = {
        {Null, "00", TVarKind::Null},
        {TVariant(), "0D", TVarKind::Empty},
        {false, "08", TVarKind::Boolean},
        {true, "09", TVarKind::Boolean},
        {127, "027F", TVarKind::ShortInt},
        {128, "038000", TVarKind::SmallInt},
        {-128, "0280", TVarKind::ShortInt},
        {-129, "037FFF", TVarKind::SmallInt},
        {32768, "0400800000", TVarKind::Integer},
        {quint8(200), "03C800", TVarKind::SmallInt},
        {1.5, "0500000000000000C0FF3F", TVarKind::Double},
        {-0.0, "0500000000000000000080", TVarKind::Double},
        {0.1, "0500D0CCCCCCCCCCCCFB3F", TVarKind::Double},
        {5e-324, "050000000000000080CD3B", TVarKind::Double},
        {std::numeric_limits<double>::infinity(), "050000000000000080FF7F", TVarKind::Double},
        {TVariant::Currency(12345000), "10A85EBC0000000000", TVarKind::Currency},
        {TVariant::Date(EncodeDate(2000, 1, 1) + 0.5), "1100000000D0D5E140", TVarKind::Date},
        {1.5f, "0F0000C03F", TVarKind::Single},
        {"€", "0603E282AC", TVarKind::String},
        {TVariant::OleStr("€"), "1201000000AC20", TVarKind::OleStr},
        {qint64(5), "060135", TVarKind::String},
        {List({Null, "a"}), "01020200060161", TVarKind::Variant},
    };
    for (const auto& [value, bytes, readAs] : cases) {
        TMemoryStream stream;
        WriteTaggedVariant(stream, value);
        EXPECT_EQ(stream.Content().toHex().toUpper(), bytes);
        stream.SetPosition(0);
        const TVariant read = ReadTaggedVariant(stream);
        EXPECT_EQ(read.Kind(), readAs) << bytes;
        EXPECT_EQ(CompareVariants(read, value), 0) << bytes;
        EXPECT_EQ(stream.Position(), stream.Size());
    }
}

TEST(VariantStreams, KeepTextsOfAnyLength) {
    for (const int length : {0, 255, 256, 70'000}) {
        TMemoryStream stream;
        WriteTaggedVariant(stream, QString(length, 'x'));
        EXPECT_EQ(stream.Size(), length + (length > 255 ? 5 : 2));
        stream.SetPosition(0);
        EXPECT_EQ(ReadTaggedVariant(stream).ToText(), QString(length, 'x'));
    }
}

TEST(VariantStreams, RefuseWhatHasNoForm) {
    TMemoryStream stream;
    EXPECT_THROW(WriteTaggedVariant(stream, QByteArray("x")), EWriteError);
    for (const int tag : {7, 10, 11, 14, 19, 255}) {
        TMemoryStream unknown(QByteArray(1, char(tag)) + QByteArray(20, 0));
        EXPECT_THROW(ReadTaggedVariant(unknown), EReadError);
        EXPECT_EQ(unknown.Position(), 1);
    }
}

} // namespace
