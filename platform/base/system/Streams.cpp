#include "Streams.h"

#include "Exceptions.h"
#include "FileNames.h"

#include <algorithm>
#include <cstring>

void TStream::ReadBuffer(void* buffer, qint64 count) {
    for (auto* target = static_cast<char*>(buffer); count > 0;) {
        const qint64 got = Read(target, count);
        if (got <= 0)
            throw EReadError();
        target += got;
        count -= got;
    }
}

void TStream::WriteBuffer(const void* buffer, qint64 count) {
    if (Write(buffer, count) != count)
        throw EWriteError();
}

QByteArray TStream::ReadBytes(qint64 count) {
    if (count < 0 || count > Size() - Position())
        throw EReadError();
    QByteArray bytes(count, Qt::Uninitialized);
    ReadBuffer(bytes.data(), count);
    return bytes;
}

qint64 TMemoryStream::Read(void* buffer, qint64 count) {
    const qint64 length = std::clamp<qint64>(Size() - Position_, 0, std::max<qint64>(count, 0));
    if (length > 0)
        std::memcpy(buffer, Content_.constData() + Position_, length);
    Position_ += length;
    return length;
}

qint64 TMemoryStream::Write(const void* buffer, qint64 count) {
    if (count <= 0)
        return 0;
    if (Position_ > Size())
        Content_.append(Position_ - Size(), '\0');
    Content_.replace(Position_, count, QByteArrayView(static_cast<const char*>(buffer), count));
    Position_ += count;
    return count;
}

void TMemoryStream::SetPosition(qint64 position) {
    if (position < 0)
        throw EStreamError(QStringLiteral("Invalid stream position"));
    Position_ = position;
}

void TMemoryStream::SetSize(qint64 size) {
    if (size > Size())
        Content_.append(size - Size(), '\0');
    else
        Content_.truncate(size);
    Position_ = std::min(Position_, size);
}

namespace {

// Writing isn't buffered, so that each write that fails raises at once.
QIODevice::OpenMode OpenMode(TFileMode mode) {
    switch (mode) {
    case TFileMode::Create:
        return QIODevice::ReadWrite | QIODevice::Truncate | QIODevice::Unbuffered;
    case TFileMode::OpenRead:
        return QIODevice::ReadOnly;
    default: // with WriteOnly, Qt would empty the file
        return QIODevice::ReadWrite | QIODevice::ExistingOnly | QIODevice::Unbuffered;
    }
}

} // namespace

TFileStream::TFileStream(const QString& fileName, TFileMode mode) : File_(NativeFileName(fileName)) {
    if (!File_.open(OpenMode(mode)))
        throw EInOutError(QStringLiteral("Cannot open file \"%1\". %2").arg(fileName, File_.errorString()));
}

qint64 TFileStream::Read(void* buffer, qint64 count) {
    const qint64 length = File_.read(static_cast<char*>(buffer), count);
    if (length < 0)
        throw EReadError();
    return length;
}

qint64 TFileStream::Write(const void* buffer, qint64 count) {
    const qint64 length = File_.write(static_cast<const char*>(buffer), count);
    if (length < 0)
        throw EWriteError();
    return length;
}

qint64 TFileStream::Position() const {
    return File_.pos();
}

void TFileStream::SetPosition(qint64 position) {
    if (!File_.seek(position))
        throw EStreamError(QStringLiteral("Invalid stream position"));
}

qint64 TFileStream::Size() const {
    return File_.size();
}

void TFileStream::SetSize(qint64 size) {
    if (!File_.resize(size))
        throw EWriteError();
}
