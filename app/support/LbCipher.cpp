#include "LbCipher.h"

#include <QString>

#include <algorithm>

void BeginMd5Context(TMD5Context& context) {
    context.Hash.reset();
}

void AddToMd5Context(TMD5Context& context, const void* buffer, qsizetype size) {
    context.Hash.addData(QByteArrayView(static_cast<const char*>(buffer), size));
}

void EndMd5Context(TMD5Context& context, TMD5Digest& digest) {
    std::ranges::copy(context.Hash.result(), digest.begin());
}

void Md5OfBuffer(TMD5Digest& digest, const void* buffer, qsizetype size) {
    TMD5Context context;
    AddToMd5Context(context, buffer, size);
    EndMd5Context(context, digest);
}

void Md5OfText(TMD5Digest& digest, const QString& text) {
    const QByteArray bytes = text.toUtf8();
    Md5OfBuffer(digest, bytes.constData(), bytes.size());
}
