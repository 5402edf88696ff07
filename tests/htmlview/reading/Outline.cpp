#include "Outline.h"

#include "BlockKinds.h"
#include "Tables.h"

namespace {

QString OutlineOf(TCellBasic& cell);

QString OutlineOf(TSectionBase& section) {
    if (TBlock* block = section.AsBlock())
        return block->Content().ClassName + QLatin1Char('(') + OutlineOf(block->Content()) + QLatin1Char(')');
    if (const auto* text = dynamic_cast<TSection*>(&section))
        return text->Text();
    const auto* table = dynamic_cast<ThtmlTable*>(&section);
    if (!table)
        return QStringLiteral("-");
    QStringList rows;
    for (const auto& row : table->Rows()) {
        QStringList cells;
        for (const auto& cell : row->Cells())
            if (cell)
                cells << QStringLiteral("td(%1)").arg(OutlineOf(cell->Content()));
        rows << QStringLiteral("tr(%1)").arg(cells.join(QLatin1Char(' ')));
    }
    return rows.join(QLatin1Char(' '));
}

QString OutlineOf(TCellBasic& cell) {
    QStringList items;
    for (const auto& section : cell.Sections())
        items << OutlineOf(*section);
    return items.join(QLatin1Char(' '));
}

} // namespace

std::string Outline(TSectionList& document) {
    return OutlineOf(document.Sections().front()->AsBlock()->Content()).toStdString();
}

std::string Runs(const TSection& text) {
    QStringList runs;
    const auto& fonts = text.Fonts();
    for (size_t i = 0; i < fonts.size(); ++i) {
        const int end = i + 1 < fonts.size() ? fonts[i + 1]->StartPos : int(text.Text().size());
        const TFontStyles style = fonts[i]->RunFont().Style();
        QString look;
        for (const auto& [flag, mark] : {std::pair(fsBold, 'b'), std::pair(fsItalic, 'i'),
                                         std::pair(fsUnderline, 'u'), std::pair(fsStrikeOut, 's')})
            if (style.testFlag(flag))
                look += QLatin1Char(mark);
        if (fonts[i]->IsLink())
            look += QLatin1Char('@');
        if (end > fonts[i]->StartPos)
            runs << look + QLatin1Char(':') + text.Text().mid(fonts[i]->StartPos, end - fonts[i]->StartPos);
    }
    return runs.join(QLatin1Char(' ')).toStdString();
}
