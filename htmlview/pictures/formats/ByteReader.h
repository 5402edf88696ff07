#pragma once

#include <QByteArray>

// Reads numbers from the bytes of a file. Past the end everything is 0; AtEnd and Has tell how much is left.
class TByteReader {
public:
    explicit TByteReader(const QByteArray& bytes) : Bytes_(bytes) {}

    bool AtEnd() const { return Position_ >= Bytes_.size(); }
    bool Has(qint64 count) const { return count <= Bytes_.size() - Position_; }
    qsizetype Position() const { return Position_; }
    void Skip(qsizetype count) { Position_ = std::min(Position_ + count, Bytes_.size()); }

    int Byte() { return AtEnd() ? 0 : uchar(Bytes_[Position_++]); }
    int LittleWord() {
        const int low = Byte();
        return low | Byte() << 8;
    }
    quint32 BigLong() {
        quint32 number = 0;
        for (int i = 0; i < 4; ++i)
            number = number << 8 | quint32(Byte());
        return number;
    }
    QByteArray Take(qsizetype count) { // fewer when there are no more
        const QByteArray taken = Bytes_.mid(Position_, count);
        Position_ += taken.size();
        return taken;
    }

private:
    QByteArray Bytes_;
    qsizetype Position_ = 0;
};
