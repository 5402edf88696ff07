#pragma once

#include <QString>

// File names may be written with "\" as well as "/". These functions, and everything here that opens a file,
// take both.

QString NativeFileName(const QString& name);  // with "/" only
QString ExpandFileName(const QString& name);  // absolute, without "." and ".."
QString ExtractFilePath(const QString& name); // up to and including the last separator
QString ExtractFileExt(const QString& name);  // with its dot, or empty
QString ChangeFileExt(const QString& name, const QString& extension);
bool FileExists(const QString& name);

QByteArray ReadWholeFile(const QString& name); // raises EInOutError

// Replaces the whole file or nothing: writes beside it, then renames. Raises EInOutError.
void WriteWholeFile(const QString& name, const QByteArray& content);
