#pragma once

#include "Tables.h"

#include "DocumentRoot.h"

#include <QStringList>

// A document that nobody shows, in the font whose characters are 10 pixels wide and 20 high. Its margins are
// those of the viewer: 10 beside, 5 above and below.
class TTestDocument {
public:
    explicit TTestDocument(const QString& html, int width = 600);

    IDocumentHost Host;
    TSectionList Document;
    int Width;
    TExtent Size;

    void Layout();

    std::vector<TSection*> Texts();
    std::vector<ThtmlTable*> Tables(); // without those in others
    TSection& Text(int index) { return *Texts().at(size_t(index)); }
    QStringList Lines(int text = 0); // as they are broken
    int TextTop(int text) { return Text(text).Lines().at(0).TextTop(); }
};
