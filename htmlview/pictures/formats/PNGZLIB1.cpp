#include "PNGZLIB1.h"

#include <zlib.h>

namespace {

constexpr qint64 BufferSize = 65536;

template <class T>
[[noreturn]] void RefuseOperation() {
    throw T(QStringLiteral("Invalid ZStream operation!"));
}

template <class T>
int Check(int code) {
    if (code == Z_NEED_DICT)
        code = Z_DATA_ERROR;
    if (code < 0)
        throw T(QString::fromLatin1(zError(code)));
    return code;
}

} // namespace

// What both directions share. OtherPosition is kept since others may move the compressed stream between two
// calls.
struct TZStreamData {
    explicit TZStreamData(TStream& other) : Other(other), Start(other.Position()), OtherPosition(Start) {}

    TStream& Other;
    qint64 Start;
    qint64 OtherPosition;
    z_stream Stream{};
    std::array<uchar, BufferSize> Buffer;

    void ReturnToPosition() {
        if (Other.Position() != OtherPosition)
            Other.SetPosition(OtherPosition);
    }
};

struct TZCompressionStream::TData : TZStreamData {
    using TZStreamData::TZStreamData;

    bool Finished = false;
};

TZCompressionStream::TZCompressionStream(TStream& destination, TCompressionLevel level)
    : Data_(std::make_unique<TData>(destination)) {
    constexpr int levels[] = {Z_NO_COMPRESSION, Z_BEST_SPEED, Z_DEFAULT_COMPRESSION, Z_BEST_COMPRESSION};
    Data_->Stream.next_out = Data_->Buffer.data();
    Data_->Stream.avail_out = BufferSize;
    Check<EZCompressionError>(deflateInit(&Data_->Stream, levels[int(level)]));
}

TZCompressionStream::~TZCompressionStream() {
    deflateEnd(&Data_->Stream);
}

void TZCompressionStream::WriteBuffered() {
    const qint64 count = BufferSize - Data_->Stream.avail_out;
    Data_->ReturnToPosition();
    Data_->Other.WriteBuffer(Data_->Buffer.data(), count);
    Data_->OtherPosition = Data_->Other.Position();
    Data_->Stream.next_out = Data_->Buffer.data();
    Data_->Stream.avail_out = BufferSize;
}

qint64 TZCompressionStream::Write(const void* buffer, qint64 count) {
    const auto* bytes = static_cast<const uchar*>(buffer);
    for (qint64 done = 0; done < count;) {
        const qint64 part = std::min<qint64>(count - done, INT_MAX);
        Data_->Stream.next_in = const_cast<uchar*>(bytes + done);
        Data_->Stream.avail_in = uint(part);
        while (Data_->Stream.avail_in > 0) {
            Check<EZCompressionError>(deflate(&Data_->Stream, Z_NO_FLUSH));
            if (Data_->Stream.avail_out == 0) {
                WriteBuffered();
                OnProgress(nullptr);
            }
        }
        done += part;
    }
    return count;
}

void TZCompressionStream::Finish() {
    if (std::exchange(Data_->Finished, true))
        return;
    Data_->Stream.avail_in = 0;
    while (Check<EZCompressionError>(deflate(&Data_->Stream, Z_FINISH)) != Z_STREAM_END)
        WriteBuffered();
    WriteBuffered();
}

qint64 TZCompressionStream::Position() const {
    return qint64(Data_->Stream.total_in);
}

qint64 TZCompressionStream::Read(void*, qint64) {
    RefuseOperation<EZCompressionError>();
}

void TZCompressionStream::SetPosition(qint64 position) {
    if (position != Position())
        RefuseOperation<EZCompressionError>();
}

void TZCompressionStream::SetSize(qint64) {
    RefuseOperation<EZCompressionError>();
}

struct TZDecompressionStream::TData : TZStreamData {
    using TZStreamData::TZStreamData;

    bool Ended = false;
};

TZDecompressionStream::TZDecompressionStream(TStream& source) : Data_(std::make_unique<TData>(source)) {
    Check<EZDecompressionError>(inflateInit(&Data_->Stream));
}

TZDecompressionStream::~TZDecompressionStream() {
    inflateEnd(&Data_->Stream);
}

qint64 TZDecompressionStream::Read(void* buffer, qint64 count) {
    count = std::min<qint64>(count, INT_MAX);
    Data_->Stream.next_out = static_cast<uchar*>(buffer);
    Data_->Stream.avail_out = uint(count);
    while (Data_->Stream.avail_out > 0 && !Data_->Ended) {
        if (Data_->Stream.avail_in == 0) {
            Data_->ReturnToPosition();
            const qint64 read = Data_->Other.Read(Data_->Buffer.data(), BufferSize);
            if (read == 0)
                break;
            Data_->OtherPosition = Data_->Other.Position();
            Data_->Stream.next_in = Data_->Buffer.data();
            Data_->Stream.avail_in = uint(read);
            OnProgress(nullptr);
        }
        Data_->Ended = Check<EZDecompressionError>(inflate(&Data_->Stream, Z_NO_FLUSH)) == Z_STREAM_END;
    }
    return count - Data_->Stream.avail_out;
}

qint64 TZDecompressionStream::Position() const {
    return qint64(Data_->Stream.total_out);
}

void TZDecompressionStream::SetPosition(qint64 position) {
    if (position == 0 && Position() > 0) {
        Check<EZDecompressionError>(inflateReset(&Data_->Stream));
        Data_->Stream.avail_in = 0;
        Data_->Ended = false;
        Data_->OtherPosition = Data_->Start;
        return;
    }
    if (position < Position())
        RefuseOperation<EZDecompressionError>();
    std::array<char, 4096> skipped;
    while (Position() < position)
        if (Read(skipped.data(), std::min<qint64>(position - Position(), skipped.size())) == 0)
            return;
}

qint64 TZDecompressionStream::Write(const void*, qint64) {
    RefuseOperation<EZDecompressionError>();
}

void TZDecompressionStream::SetSize(qint64) {
    RefuseOperation<EZDecompressionError>();
}
