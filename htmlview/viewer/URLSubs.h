#pragma once

#include <QString>

// Addresses that name their scheme
QString GetUrlBase(const QString& url); // the folder, with its "/"
QString CombineUrl(const QString& base, const QString& reference);
bool IsFullUrl(const QString& url);
QString UrlProtocol(const QString& url); // in lower case, or empty

// "name#place", as a link has it
struct TReference {
    QString Name;
    QString Place;

    static TReference From(const QString& text);
    QString ToText() const { return Place.isEmpty() ? Name : Name + QLatin1Char('#') + Place; }
};

QString WithoutEscapes(const QString& url); // "%41" is "A", and "%" without two digits is itself

// File names, with "\" and a drive letter when they have one
QString UrlToFileName(const QString& url);
QString ServerFileName(const QString& url, const QString& serverRoot);
