#pragma once

#include <QByteArray>

class TSectionList;

struct TDocumentSource {
    QByteArray Bytes;       // up to the first 0
    bool IsUnicode = false; // UTF-8 for certain, whatever the document says: it was a text of this program
};

// What the document says about itself.
struct TDocumentInfo {
    QString Title;
    QString Base;
    QString BaseTarget;
};

// Both fill the document, whose defaults have been set. They can run inside of each other: events that are
// fired while reading may load another document. An HTML text never fails: where it cannot be read on, what
// has been read so far is shown. The document's host hears of what is found on the way.
TDocumentInfo ReadHtmlDocument(const TDocumentSource& source, TSectionList& document);
void ReadTextDocument(const TDocumentSource& source, TSectionList& document);
void ReadImageDocument(const QString& fileName, TSectionList& document); // nothing but this picture
