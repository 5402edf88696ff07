#include "IniFile.h"

#include "Exceptions.h"
#include "FileNames.h"
#include "Numbers.h"
#include "Text.h"

#include <QScopeGuard>

#include <vector>

namespace {

bool IsSameName(const QString& a, const QString& b) {
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

// One line of the file. Its bytes are written back as they were read unless the line itself changes.
struct TLine {
    QByteArray Bytes; // with the line's end
    QString Section;
    QString Key; // empty for headers, comments and blank lines
    QString Value;

    bool IsKey(const QString& section, const QString& key) const {
        return !Key.isEmpty() && IsSameName(Section, section) && IsSameName(Key, key);
    }
};

using TLines = std::vector<TLine>;

QByteArray LineEnd(const QByteArray& line) {
    return line.endsWith("\r\n") ? "\r\n" : line.endsWith('\n') ? "\n" : "";
}

bool IsQuote(QChar c) {
    return c == '"' || c == '\'';
}

QString WithoutQuotes(const QString& value) {
    const bool quoted = value.size() >= 2 && IsQuote(value.front()) && value.front() == value.back();
    return quoted ? value.mid(1, value.size() - 2) : value;
}

// The value in a form that reads back as it was.
QString ValueText(const QString& value) {
    const QString line = SplitAtLineBreaks(value).join(' ');
    const bool plain =
        line.isEmpty() || (line == line.trimmed() && !IsQuote(line.front()) && !IsQuote(line.back()));
    return plain ? line : '"' + line + '"';
}

TLine ParseLine(const QByteArray& bytes, const QString& section) {
    const QString text = QString::fromUtf8(bytes).trimmed();
    if (text.startsWith('['))
        return {bytes, text.mid(1, text.indexOf(']') - 1).trimmed(), {}, {}};
    const qsizetype equals = text.indexOf('=');
    if (text.startsWith(';') || equals < 0)
        return {bytes, section, {}, {}};
    return {bytes, section, text.left(equals).trimmed(), WithoutQuotes(text.mid(equals + 1).trimmed())};
}

TLines SplitLines(const QByteArray& content) {
    TLines lines;
    for (qsizetype start = 0; start < content.size(); start += lines.back().Bytes.size()) {
        const qsizetype lineFeed = content.indexOf('\n', start);
        const QByteArray bytes = content.mid(start, lineFeed < 0 ? -1 : lineFeed + 1 - start);
        lines.push_back(ParseLine(bytes, lines.empty() ? QString() : lines.back().Section));
    }
    return lines;
}

QByteArray JoinLines(const TLines& lines) {
    QByteArray content;
    for (const TLine& line : lines)
        content += line.Bytes;
    return content;
}

// Puts a line of its own at the index, ended like the file's first.
void InsertLine(TLines& lines, size_t index, const QString& text) {
    QByteArray end = lines.empty() ? QByteArray() : LineEnd(lines.front().Bytes);
    if (end.isEmpty())
        end = "\n";
    if (index > 0 && LineEnd(lines[index - 1].Bytes).isEmpty())
        lines[index - 1].Bytes += end;
    lines.insert(lines.begin() + index, {text.toUtf8() + end, {}, {}, {}});
}

// The name without outer blanks. Raises when it would not read back, such as "a=b" for a key.
QString CheckedName(const QString& name, QChar terminator) {
    const QString trimmed = name.trimmed();
    if (trimmed.isEmpty() || trimmed.startsWith('[') || trimmed.startsWith(';') ||
        trimmed.contains(terminator) || SplitAtLineBreaks(trimmed).size() > 1)
        throw EInOutError(
            QStringLiteral("\"%1\" cannot be the name of a section or key in a settings file").arg(trimmed));
    return trimmed;
}

} // namespace

TIniFile::TIniFile(const QString& fileName) : FileName_(ExpandFileName(fileName)) {}

TIniFile TIniFile::InMemory(const QByteArray& content) {
    TIniFile file;
    file.Held_ = content;
    return file;
}

QByteArray TIniFile::Content() const {
    if (Held_)
        return *Held_;
    return FileExists(FileName_) ? ReadWholeFile(FileName_) : QByteArray();
}

void TIniFile::SetContent(const QByteArray& content) {
    if (Held_)
        Held_ = content;
    else
        WriteWholeFile(FileName_, content);
}

void TIniFile::WriteTogether(const std::function<void()>& writes) {
    if (Held_)
        return writes();
    Held_ = Content();
    const auto ended = qScopeGuard([this] { Held_.reset(); });
    writes();
    WriteWholeFile(FileName_, *Held_);
}

QString TIniFile::ReadString(const QString& section, const QString& key, const QString& defaultValue) const {
    for (const TLine& line : SplitLines(Content()))
        if (line.IsKey(section.trimmed(), key.trimmed()))
            return line.Value;
    return defaultValue;
}

int TIniFile::ReadInteger(const QString& section, const QString& key, int defaultValue) const {
    return StrToIntDef(ReadString(section, key, {}), defaultValue);
}

bool TIniFile::ReadBool(const QString& section, const QString& key, bool defaultValue) const {
    return ReadInteger(section, key, defaultValue) != 0;
}

QStringList TIniFile::ReadSection(const QString& section) const {
    QStringList keys;
    for (const TLine& line : SplitLines(Content()))
        if (!line.Key.isEmpty() && IsSameName(line.Section, section.trimmed()))
            keys += line.Key;
    return keys;
}

void TIniFile::WriteString(const QString& section, const QString& key, const QString& value) {
    const QString sectionName = CheckedName(section, ']');
    const QString keyName = CheckedName(key, '=');
    TLines lines = SplitLines(Content());

    size_t sectionEnd = 0; // behind the last line of the section that is not blank
    for (size_t i = 0; i < lines.size(); ++i) {
        TLine& line = lines[i];
        if (line.IsKey(sectionName, keyName)) {
            line.Bytes = (line.Key + '=' + ValueText(value)).toUtf8() + LineEnd(line.Bytes);
            SetContent(JoinLines(lines));
            return;
        }
        if (IsSameName(line.Section, sectionName) && !line.Bytes.trimmed().isEmpty())
            sectionEnd = i + 1;
    }

    if (sectionEnd == 0) {
        InsertLine(lines, lines.size(), '[' + sectionName + ']');
        sectionEnd = lines.size();
    }
    InsertLine(lines, sectionEnd, keyName + '=' + ValueText(value));
    SetContent(JoinLines(lines));
}

void TIniFile::WriteInteger(const QString& section, const QString& key, int value) {
    WriteString(section, key, QString::number(value));
}

void TIniFile::WriteBool(const QString& section, const QString& key, bool value) {
    WriteInteger(section, key, value);
}

void TIniFile::EraseSection(const QString& section) {
    const QString name = CheckedName(section, ']');
    TLines lines = SplitLines(Content());
    if (std::erase_if(lines, [&](const TLine& line) { return IsSameName(line.Section, name); }) > 0)
        SetContent(JoinLines(lines));
}
