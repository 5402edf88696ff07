#pragma once

#include <QStringList>

// Lays out all pages below the folders at several widths and prints what a reader would miss. With a page and
// a width instead, saves how it looks.
int CheckPages(const QStringList& folders);
int SavePage(const QString& fileName, int width, const QString& picture);
