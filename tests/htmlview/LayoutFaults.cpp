#include "LayoutFaults.h"

#include "Blocks.h"
#include "Tables.h"

namespace {

constexpr int Tolerance = 2; // slanted letters and rounded percentages

struct TSeen {
    TRect Box; // in the document
    QString Name;
};

// Goes through all cells and gathers what is seen of them.
class TInspector {
public:
    void Visit(const TCellBasic& cell, TPoint origin, const TRect& clip);
    void FindCovered();

    QStringList Faults;

private:
    void VisitText(const TSection& text, TPoint origin, const TRect& clip);
    void VisitWords(const TSection& text, const LineRec& line, int first, int end, TPoint origin,
                    const TRect& clip);
    void VisitTable(const ThtmlTable& table, TPoint origin, const TRect& clip);
    void Add(const TRect& box, const QString& name, const TRect& clip);

    std::vector<TSeen> Seen_;
};

QString Where(const TRect& box) {
    return QStringLiteral("%1,%2-%3,%4").arg(box.Left).arg(box.Top).arg(box.Right).arg(box.Bottom);
}

bool IsLetter(QChar c) {
    return c > QChar(' ') && c != QChar::Nbsp;
}

void TInspector::Visit(const TCellBasic& cell, TPoint origin, const TRect& clip) {
    for (const auto& section : cell.Sections()) {
        if (TBlock* block = section->AsBlock()) {
            const bool isNowhere = block->Absolute() || (block->OuterBottom == 0 && block->Height == 0);
            if (!isNowhere)
                Visit(block->Content(), origin, clip);
        } else if (const auto* text = dynamic_cast<const TSection*>(section.get())) {
            VisitText(*text, origin, clip);
        } else if (const auto* table = dynamic_cast<const ThtmlTable*>(section.get())) {
            VisitTable(*table, origin, clip);
        }
    }
}

void TInspector::VisitTable(const ThtmlTable& table, TPoint origin, const TRect& clip) {
    for (const auto& row : table.Rows())
        for (const auto& cell : row->Cells())
            Visit(cell->Content(), {origin.X + cell->ContentPlace().X, origin.Y},
                  cell->Place().Moved(origin.X, origin.Y).Intersected(clip));
}

void TInspector::VisitText(const TSection& text, TPoint origin, const TRect& clip) {
    for (const auto& object : text.Objects())
        Add(TRect::Bounds(object->DrawnX, object->DrawnY, object->ObjWidth, object->ObjHeight)
                .Moved(origin.X, origin.Y),
            QStringLiteral("picture ") + object->AltText, clip);
    if (text.CharCount > 0 && text.Lines().empty())
        Faults << QStringLiteral("lost: ") + text.Text().left(60);
    for (const LineRec& line : text.Lines()) {
        const int end = line.Start + line.Count;
        for (int first = line.Start; first < end; ++first) {
            int last = first; // up to a picture or control
            while (last < end && text.Text()[last] >= QChar(' '))
                ++last;
            VisitWords(text, line, first, last, origin, clip);
            first = last;
        }
    }
}

void TInspector::VisitWords(const TSection& text, const LineRec& line, int first, int end, TPoint origin,
                            const TRect& clip) {
    while (first < end && !IsLetter(text.Text()[first]))
        ++first;
    while (first < end && !IsLetter(text.Text()[end - 1]))
        --end;
    if (first == end)
        return;
    for (const auto& [left, right] : text.PlacesOf(line).Spans({first - line.Start, end - line.Start}))
        Add(TRect{left, line.TextTop(), right, line.TextBottom()}.Moved(origin.X, origin.Y),
            text.Text().mid(first, end - first), clip);
}

void TInspector::Add(const TRect& box, const QString& name, const TRect& clip) {
    if (box.Width() <= Tolerance || box.Height() <= Tolerance)
        return;
    if (box.Left < clip.Left - Tolerance || box.Right > clip.Right + Tolerance ||
        box.Top < clip.Top - Tolerance || box.Bottom > clip.Bottom + Tolerance)
        Faults << QStringLiteral("cut: %1 at %2 by %3").arg(name.left(60), Where(box), Where(clip));
    Seen_.push_back({box, name});
}

void TInspector::FindCovered() {
    std::sort(Seen_.begin(), Seen_.end(),
              [](const TSeen& a, const TSeen& b) { return a.Box.Top < b.Box.Top; });
    std::vector<const TSeen*> above;
    for (const TSeen& item : Seen_) {
        std::erase_if(above, [&](const TSeen* other) { return other->Box.Bottom <= item.Box.Top; });
        for (const TSeen* other : above) {
            const TRect both = other->Box.Intersected(item.Box);
            const int lower = std::min(other->Box.Height(), item.Box.Height());
            if (both.Width() > Tolerance && both.Height() > lower / 3) // lines may stand close
                Faults << QStringLiteral("covered: %1 and %2 at %3")
                              .arg(other->Name.left(60), item.Name.left(60), Where(both));
        }
        above.push_back(&item);
    }
}

} // namespace

QStringList LayoutFaults(const TSectionList& document, TExtent size) {
    TInspector inspector;
    inspector.Visit(document, {}, {0, 0, size.Width, size.Height});
    inspector.FindCovered();
    return inspector.Faults;
}
