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

// These fill the document, whose defaults must have been set. A handler that they call may load another
// document meanwhile. HTML text never fails: what has been read before a problem is shown. The document's
// host is told of links, scripts and the like.
TDocumentInfo ReadHtmlDocument(const TDocumentSource& source, TSectionList& document);
void ReadTextDocument(const TDocumentSource& source, TSectionList& document);
void ReadImageDocument(const QString& fileName, TSectionList& document); // nothing but this picture
