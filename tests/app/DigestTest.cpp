#include "LbClass.h"

#include "Streams.h"

#include <QByteArray>
#include <QTemporaryDir>
#include <gtest/gtest.h>

static QByteArray Hex(const TMD5Digest& digest) {
    return QByteArray(reinterpret_cast<const char*>(digest.data()), digest.size()).toHex();
}

TEST(Digest, OfTexts) {
    const auto md5 = NewOwned<TLbMD5>(nullptr);
    md5->DigestText("abc");
    EXPECT_EQ(Hex(md5->GetDigest()), "900150983cd24fb0d6963f7d28e17f72");
    md5->DigestText("");
    EXPECT_EQ(Hex(md5->GetDigest()), "d41d8cd98f00b204e9800998ecf8427e");
}

TEST(Digest, OfFileIsThatOfItsBytes) {
    const QTemporaryDir folder;
    const QString fileName = folder.filePath("file");
    const QByteArray bytes(5000, 'x'); // several pieces, the last one not full
    TFileStream(fileName, TFileMode::Create).WriteBytes(bytes);

    const auto ofFile = NewOwned<TLbMD5>(nullptr);
    const auto ofBuffer = NewOwned<TLbMD5>(nullptr);
    ofFile->DigestFile(fileName);
    ofBuffer->DigestBuffer(bytes.constData(), int(bytes.size()));
    EXPECT_EQ(ofFile->GetDigest(), ofBuffer->GetDigest());
}
