#pragma once

#include <QByteArray>
#include <QFile>

#include <bit>
#include <type_traits>

static_assert(std::endian::native == std::endian::little, "numbers are stored as they lie in memory");

// Bytes to read and write in order, with a position. Numbers are little-endian.
class TStream {
public:
    virtual ~TStream() = default;

    virtual qint64 Read(void* buffer, qint64 count) = 0; // answers how many bytes were read
    virtual qint64 Write(const void* buffer, qint64 count) = 0;
    virtual qint64 Position() const = 0;
    virtual void SetPosition(qint64 position) = 0;
    virtual qint64 Size() const = 0;
    virtual void SetSize(qint64 size) = 0;

    void ReadBuffer(void* buffer, qint64 count);        // all of them, or EReadError
    void WriteBuffer(const void* buffer, qint64 count); // all of them, or EWriteError
    QByteArray ReadBytes(qint64 count); // all of them, or EReadError before anything is allocated
    void WriteBytes(const QByteArray& bytes) { WriteBuffer(bytes.constData(), bytes.size()); }

    template <class T>
    T ReadValue();
    template <class T>
    void WriteValue(T value);
};

class TMemoryStream : public TStream {
public:
    TMemoryStream() = default;
    explicit TMemoryStream(QByteArray content) : Content_(std::move(content)) {}

    qint64 Read(void* buffer, qint64 count) override;
    qint64 Write(const void* buffer, qint64 count) override;
    qint64 Position() const override { return Position_; }
    void SetPosition(qint64 position) override;
    qint64 Size() const override { return Content_.size(); }
    void SetSize(qint64 size) override;

    const QByteArray& Content() const { return Content_; }

private:
    QByteArray Content_;
    qint64 Position_ = 0;
};

enum class TFileMode { Create, OpenRead, OpenWrite, OpenReadWrite };

// Opening raises EInOutError.
class TFileStream : public TStream {
public:
    TFileStream(const QString& fileName, TFileMode mode);

    qint64 Read(void* buffer, qint64 count) override;
    qint64 Write(const void* buffer, qint64 count) override;
    qint64 Position() const override;
    void SetPosition(qint64 position) override;
    qint64 Size() const override;
    void SetSize(qint64 size) override;

private:
    QFile File_;
};

template <class T>
T TStream::ReadValue() {
    static_assert(std::is_arithmetic_v<T> || std::is_enum_v<T>);
    if constexpr (std::is_same_v<T, bool>) {
        return ReadValue<quint8>() != 0; // a bool holds nothing but 0 and 1
    } else {
        T value;
        ReadBuffer(&value, sizeof value);
        return value;
    }
}

template <class T>
void TStream::WriteValue(T value) {
    static_assert(std::is_arithmetic_v<T> || std::is_enum_v<T>);
    WriteBuffer(&value, sizeof value);
}
