#include "FileNames.h"

#include "Exceptions.h"

#include <QDir>
#include <QFileInfo>
#include <QSaveFile>

#include <algorithm>

namespace {

// Where the name without its folder begins.
qsizetype NameStart(const QString& name) {
    return std::max(name.lastIndexOf('/'), name.lastIndexOf('\\')) + 1;
}

// Where the extension begins, or the end of the name.
qsizetype ExtensionStart(const QString& name) {
    const qsizetype dot = name.lastIndexOf('.');
    return dot >= NameStart(name) ? dot : name.size();
}

} // namespace

QString NativeFileName(const QString& name) {
    return QString(name).replace('\\', '/');
}

QString ExpandFileName(const QString& name) {
    return QDir::cleanPath(QDir::current().absoluteFilePath(NativeFileName(name)));
}

QString ExtractFilePath(const QString& name) {
    return name.left(NameStart(name));
}

QString ExtractFileExt(const QString& name) {
    return name.mid(ExtensionStart(name));
}

QString ChangeFileExt(const QString& name, const QString& extension) {
    return name.left(ExtensionStart(name)) + extension;
}

bool FileExists(const QString& name) {
    return QFileInfo(NativeFileName(name)).isFile();
}

QByteArray ReadWholeFile(const QString& name) {
    QFile file(NativeFileName(name));
    QByteArray content;
    if (file.open(QIODevice::ReadOnly))
        content = file.readAll();
    if (file.error() != QFile::NoError)
        throw EInOutError(QStringLiteral("Cannot read file \"%1\". %2").arg(name, file.errorString()));
    return content;
}

void WriteWholeFile(const QString& name, const QByteArray& content) {
    QSaveFile file(NativeFileName(name));
    // flush() first, as commit() renames the new file even when its end can't be written, say on a full disk.
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size() || !file.flush() ||
        !file.commit())
        throw EInOutError(QStringLiteral("Cannot write file \"%1\". %2").arg(name, file.errorString()));
}
