#pragma once

#include "Events.h"
#include "Exceptions.h"
#include "Streams.h"

#include <memory>

class EZLibError : public Exception {
public:
    using Exception::Exception;
};
class EZCompressionError : public EZLibError {
public:
    using EZLibError::EZLibError;
};
class EZDecompressionError : public EZLibError {
public:
    using EZLibError::EZLibError;
};

enum class TCompressionLevel { None, Fastest, Default, Max };

// Compresses what is written to it into another stream.
class TZCompressionStream final : public TStream {
public:
    TZCompressionStream(TStream& destination, TCompressionLevel level);
    ~TZCompressionStream() override;

    qint64 Read(void* buffer, qint64 count) override; // raises, as all but asking for the position
    qint64 Write(const void* buffer, qint64 count) override;
    qint64 Position() const override; // how many bytes went in
    void SetPosition(qint64 position) override;
    qint64 Size() const override { return Position(); }
    void SetSize(qint64 size) override;

    void Finish(); // writes what is left; without it the result is incomplete

    TNotifyEvent OnProgress; // for each full buffer

private:
    void WriteBuffered();

    struct TData;
    std::unique_ptr<TData> Data_;
};

// Decompresses another stream while it is read.
class TZDecompressionStream final : public TStream {
public:
    explicit TZDecompressionStream(TStream& source); // from where it stands
    ~TZDecompressionStream() override;

    qint64 Read(void* buffer, qint64 count) override; // fewer when the data end
    qint64 Write(const void* buffer, qint64 count) override;
    qint64 Position() const override;
    void SetPosition(qint64 position) override; // forward, or back to the beginning
    qint64 Size() const override { return Position(); }
    void SetSize(qint64 size) override;

    TNotifyEvent OnProgress;

private:
    struct TData;
    std::unique_ptr<TData> Data_;
};
