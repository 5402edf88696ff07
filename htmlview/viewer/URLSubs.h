#pragma once

#include <QString>

// Addresses that name their scheme
QString GetUrlBase(const QString& url); // the folder, with its "/"
QString CombineUrl(const QString& base, const QString& reference);
bool IsFullUrl(const QString& url);
QString UrlProtocol(const QString& url); // in lower case, or empty

// File names, with "\" and a drive letter when they have one
QString UrlToFileName(const QString& url);
QString ServerFileName(const QString& url, const QString& serverRoot);
