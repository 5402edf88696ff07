#pragma once

#include <QByteArray>
#include <QHash>
#include <QStringList>

#include <optional>

// The running program: its file, its arguments and what is compiled into it.

QString ProgramFileName();      // whole path of the executable
QString ProgramFolder();        // with a separator at its end
QStringList ProgramArguments(); // without the program's own name

// For tests. An empty name gives the real ones again.
void SetProgram(const QString& fileName, const QStringList& arguments);

// The bytes of a built-in resource, such as ("waves", "bet1"), ("forms", "TfrmMain") or ("pictures",
// "table.png").
std::optional<QByteArray> FindResource(const QString& type, const QString& name);

// The version block that the program carries: the fixed part and the texts by key ("FileVersion",
// "ProductName").
struct TVersionBlock {
    quint64 FileVersion = 0;    // four numbers of 16 bits
    quint64 ProductVersion = 0; // likewise
    QHash<QString, QString> Texts;
};

inline constexpr int ResourceTypeNotFound = 1813;

// The program's main block hands in its own at the start.
void SetVersionBlock(const TVersionBlock& block);

// The block of a file. Only the running program has one; for any other file `error` is ResourceTypeNotFound.
std::optional<TVersionBlock> ReadVersionBlock(const QString& fileName, int& error);
