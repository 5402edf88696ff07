#pragma once

#include <QByteArray>
#include <QDateTime>
#include <QHash>
#include <QLocale>
#include <QStringList>

#include <optional>

// The running program: its file, its arguments and what is compiled into it.

QString ProgramFileName();      // whole path of the executable
QString ProgramFolder();        // with a separator at its end
QStringList ProgramArguments(); // without the program's own name

// For tests. An empty file name sets both back to the real ones.
void SetProgram(const QString& fileName, const QStringList& arguments);

// The bytes of a built-in resource, such as ("waves", "bet1"), ("forms", "TfrmMain") or ("pictures",
// "table.png").
std::optional<QByteArray> FindResource(const QString& type, const QString& name);

// What the program tells about its version: the fixed part, the languages of the texts, and the texts of the
// first one by key ("FileVersion", "ProductName").
struct TVersionBlock {
    quint64 FileVersion = 0;    // four numbers of 16 bits
    quint64 ProductVersion = 0; // likewise
    quint32 FileFlagsMask = 0;  // which of the flags count
    quint32 FileFlags = 0;
    quint32 FileOS = 0;
    quint32 FileType = 0;
    quint32 FileSubtype = 0;
    QDateTime FileDate;

    struct TTranslation {
        quint32 Code = 0; // the language below, the code page above
        QLocale Language;
    };
    QList<TTranslation> Translations;
    QHash<QString, QString> Texts;
};

inline constexpr int ResourceTypeNotFound = 1813;

// Called once, when the program starts.
void SetVersionBlock(const TVersionBlock& block);

// The version block of a file. Only the running program has one; for any other file `error` is
// ResourceTypeNotFound.
std::optional<TVersionBlock> ReadVersionBlock(const QString& fileName, int& error);
