#pragma once

#include <QByteArray>
#include <QString>

#include <vector>

// Bytes of a text run, each with its place in the source.
class TCharCollection {
public:
    void Add(char byte, int position);
    void Append(const TCharCollection& other);
    void Clear();

    int Count() const { return int(Bytes_.size()); }
    const QByteArray& Bytes() const { return Bytes_; }
    const std::vector<int>& Positions() const { return Positions_; }

private:
    QByteArray Bytes_;
    std::vector<int> Positions_;
};

// Characters of a text run, each with the place in the source where it began.
class TokenObj {
public:
    void AddUnicodeChar(char16_t character, int position);
    void AddString(const TCharCollection& bytes, int codePage); // no character is dropped
    void Clear();

    int Count() const { return int(Text_.size()); }
    const QString& Text() const { return Text_; }
    const std::vector<int>& Positions() const { return Positions_; } // one for each character

private:
    QString Text_;
    std::vector<int> Positions_;
};
