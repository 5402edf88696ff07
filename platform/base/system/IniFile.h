#pragma once

#include <QString>
#include <QStringList>

#include <functional>
#include <optional>

// A file of sections with lines "key=value". Names ignore case. Each write is in the file when the call
// returns and leaves all other lines as they are; a write that fails raises and changes nothing.
class TIniFile {
public:
    explicit TIniFile(const QString& fileName);
    static TIniFile InMemory(const QByteArray& content = {}); // no file is read or written

    QString ReadString(const QString& section, const QString& key, const QString& defaultValue) const;
    int ReadInteger(const QString& section, const QString& key, int defaultValue) const;
    bool ReadBool(const QString& section, const QString& key, bool defaultValue) const;
    QStringList ReadSection(const QString& section) const; // the keys, in the file's order

    void WriteString(const QString& section, const QString& key, const QString& value);
    void WriteInteger(const QString& section, const QString& key, int value);
    void WriteBool(const QString& section, const QString& key, bool value);
    void EraseSection(const QString& section);
    // Either all these writes are in the file afterwards, or none.
    void WriteTogether(const std::function<void()>& writes);

private:
    TIniFile() = default;
    QByteArray Content() const;
    void SetContent(const QByteArray& content);

    QString FileName_;
    std::optional<QByteArray> Held_; // the content of a file in memory, or during WriteTogether()
};
