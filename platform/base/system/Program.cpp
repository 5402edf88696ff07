#include "Program.h"

#include "FileNames.h"

#include <QCoreApplication>
#include <QFile>
#include <QFileInfo>

namespace {

QString OtherFileName;
QStringList OtherArguments;
std::optional<TVersionBlock> VersionBlock;

} // namespace

QString ProgramFileName() {
    return OtherFileName.isEmpty() ? QCoreApplication::applicationFilePath() : OtherFileName;
}

QString ProgramFolder() {
    return ExtractFilePath(ProgramFileName());
}

QStringList ProgramArguments() {
    return OtherFileName.isEmpty() ? QCoreApplication::arguments().mid(1) : OtherArguments;
}

void SetProgram(const QString& fileName, const QStringList& arguments) {
    OtherFileName = fileName;
    OtherArguments = arguments;
}

std::optional<QByteArray> FindResource(const QString& type, const QString& name) {
    QFile file(":/" + type + '/' + name);
    if (!file.open(QIODevice::ReadOnly))
        return std::nullopt;
    return file.readAll();
}

void SetVersionBlock(const TVersionBlock& block) {
    VersionBlock = block;
}

std::optional<TVersionBlock> ReadVersionBlock(const QString& fileName, int& error) {
    const bool own = ExpandFileName(fileName) == ExpandFileName(ProgramFileName());
    error = own && VersionBlock ? 0 : ResourceTypeNotFound;
    return error == 0 ? VersionBlock : std::nullopt;
}
