#include "LbClass.h"

#include "Streams.h"

void TLbMD5::DigestBuffer(const void* buffer, int size) {
    Md5OfBuffer(Digest_, buffer, size);
}

void TLbMD5::DigestFile(const QString& fileName) {
    TFileStream file(fileName, TFileMode::OpenRead);
    DigestStream(file);
}

void TLbMD5::DigestStream(TStream& stream) {
    TMD5Context context;
    char buffer[1024];
    while (const qint64 count = stream.Read(buffer, sizeof buffer))
        AddToMd5Context(context, buffer, count);
    EndMd5Context(context, Digest_);
}

void TLbMD5::DigestText(const QString& text) {
    Md5OfText(Digest_, text);
}
