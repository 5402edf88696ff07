#pragma once

#include <QByteArray>
#include <QString>

// Text in the character sets that documents name by number: 65001 (UTF-8), 1 and 2 (those of old IBM and
// Apple machines), 866, 874, 932, 936, 949, 950, 1250 to 1258, 1361, 20866, 21866, and from 28592 on those
// parts of ISO 8859 that none of the others covers. Any other number counts as UTF-8.

// Bytes that mean nothing become U+FFFD.
QString TextFromBytes(int codePage, const QByteArray& bytes);

// Characters that the page does not have become "?".
QByteArray BytesFromText(int codePage, const QString& text);

// How many bytes the character at the position takes: 1 to 4, and never more than there are.
int CharacterLength(int codePage, const QByteArray& bytes, qsizetype position);
