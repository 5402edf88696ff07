#include "TestDocument.h"

#include "Blocks.h"
#include "Readhtml.h"

TTestDocument::TTestDocument(const QString& html, int width) : Document(Host), Width(width) {
    TDocumentDefaults defaults;
    defaults.FontName = "Test";
    defaults.PreFontName = "Test";
    defaults.MarginWidth = 10;
    defaults.MarginHeight = 5;
    Document.ApplyDefaults(defaults);
    ReadHtmlDocument({html.toUtf8(), true}, Document);
    Layout();
}

void TTestDocument::Layout() {
    Size = Document.LayoutDocument(Width, 300);
}

std::vector<TSection*> TTestDocument::Texts() {
    std::vector<TSection*> texts;
    Document.VisitTexts([&](TSection& text) { texts.push_back(&text); });
    return texts;
}

static void FindTables(const TCellBasic& cell, std::vector<ThtmlTable*>& tables) {
    for (const auto& section : cell.Sections())
        if (TBlock* block = section->AsBlock())
            FindTables(block->Content(), tables);
        else if (auto* table = dynamic_cast<ThtmlTable*>(section.get()))
            tables.push_back(table);
}

std::vector<ThtmlTable*> TTestDocument::Tables() {
    std::vector<ThtmlTable*> tables;
    FindTables(Document, tables);
    return tables;
}

QStringList TTestDocument::Lines(int text) {
    QStringList lines;
    for (const LineRec& line : Text(text).Lines())
        lines << Text(text).Text().mid(line.Start, line.Count);
    return lines;
}
