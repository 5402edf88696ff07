#pragma once

#include <QByteArrayView>
#include <QCryptographicHash>

#include <array>

// The MD5 digest of what is added to a context piece by piece.
using TMD5Digest = std::array<quint8, 16>;

struct TMD5Context {
    QCryptographicHash Hash{QCryptographicHash::Md5};
};

void BeginMd5Context(TMD5Context& context);
void AddToMd5Context(TMD5Context& context, const void* buffer, qsizetype size);
void EndMd5Context(TMD5Context& context, TMD5Digest& digest);

void Md5OfBuffer(TMD5Digest& digest, const void* buffer, qsizetype size);
void Md5OfText(TMD5Digest& digest, const QString& text); // in UTF-8
