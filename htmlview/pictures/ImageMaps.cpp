#include "ImageMaps.h"

#include "Numbers.h"
#include "Shapes.h"

#include <QRegularExpression>

namespace {

constexpr int MostNumbers = 301;
constexpr int Farthest = 1 << 26; // from the corner of the picture

std::vector<int> NumbersFrom(const QString& coords) {
    static const QRegularExpression separators(QStringLiteral("[,\\s]+"));
    std::vector<int> numbers;
    QStringList items = coords.trimmed().split(separators);
    if (items.last().isEmpty()) // after a last comma
        items.removeLast();
    for (const QString& item : items) {
        if (numbers.size() == MostNumbers)
            break;
        numbers.push_back(std::clamp(StrToIntDef(item.left(20), 0), -Farthest, Farthest));
    }
    return numbers;
}

QRegion RegionOf(const QString& shape, const std::vector<int>& n) {
    if (shape == QLatin1String("circ"))
        return n.size() < 3 ? QRegion()
                            : EllipseRegion({n[0] - n[2], n[1] - n[2], n[0] + n[2] + 1, n[1] + n[2] + 1});
    if (shape != QLatin1String("poly")) {
        if (n.size() < 4)
            return {};
        const auto [left, right] = std::minmax(n[0], n[2]); // a page may name any two opposite corners
        const auto [top, bottom] = std::minmax(n[1], n[3]);
        return QRegion(TRect{left, top, right + 1, bottom + 1});
    }
    std::vector<TPoint> points;
    for (size_t i = 0; i + 1 < n.size(); i += 2)
        points.push_back({n[i], n[i + 1]});
    return points.size() < 3 ? QRegion() : PolygonRegion(points);
}

} // namespace

void TMapItem::AddArea(const TAttributeList& attributes) {
    const QString shape = attributes.ValueOf(SymShape).left(4).toLower();
    TArea area;
    area.Region = RegionOf(shape, NumbersFrom(attributes.ValueOf(SymCoords)));
    if (!attributes.Find(SymNoHref))
        area.Link.SetLink(attributes.ValueOf(SymHref), attributes.ValueOf(SymTarget));
    area.Title = attributes.TitleValue();
    if (!area.Region.isEmpty())
        Areas_.push_back(std::move(area));
}

const TMapItem::TArea* TMapItem::LinkAt(TPoint point) const {
    const auto area = std::find_if(Areas_.begin(), Areas_.end(),
                                   [&](const TArea& item) { return item.Region.contains(QPoint(point)); });
    return area != Areas_.end() && area->Link.IsLink() ? &*area : nullptr;
}
