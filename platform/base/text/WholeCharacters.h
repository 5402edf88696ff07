#pragma once

#include <QString>
#include <QTextBoundaryFinder>

#include <optional>

// Where the characters of a line begin, as its reader sees them. A caret stands and a text is cut only there,
// never in a character of several units, nor between a letter and its accents, nor within CR LF.
class TWholeCharacters {
public:
    explicit TWholeCharacters(QStringView line) : Line_(line) {}

    int StartAt(int index); // the place itself, or the last one before it where a character begins
    int EndAt(int index);   // or the first one behind it
    int Next(int index) { return EndAt(index + 1); }
    int Previous(int index) { return StartAt(index - 1); }
    int PreviousTyped(int index); // where Backspace leads: it takes back accents and vowel signs one by one

private:
    bool IsBetween(int index);

    QStringView Line_;
    // Reads a part of the line, without emoji, digits and signs or of them alone: it would split them beside
    // Hindi or Thai.
    std::optional<QTextBoundaryFinder> Finder_;
    int Start_ = 0;
    int End_ = 0;
};

// The start of a text: as many whole characters as fit into `units` code units.
QString CutText(const QString& text, int units);

QString WithoutLastTyped(const QString& text); // as Backspace leaves it

// A character of two units is typed in two messages.
class TTypedCharacter {
public:
    QString Take(QChar unit); // empty while the other half is to come

private:
    QChar FirstHalf_;
};
