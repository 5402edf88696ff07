#include "cxCursors.h"

#include "ClearImage.h"
#include "Colors.h"
#include "cxDragAndDrop.h"

#include <QPainter>
#include <QPainterPath>

namespace {

enum TWay { Left, Right, Up, Down };

// An arrow head that points away from the centre, with its tip at the distance.
QPainterPath ArrowHead(QPointF centre, TWay way, double distance, double size) {
    static constexpr int angles[] = {180, 0, 270, 90};
    QPainterPath head;
    head.addPolygon(QPolygonF({{distance, 0}, {distance - size, -size}, {distance - size, size}}));
    head.closeSubpath();
    return QTransform().translate(centre.x(), centre.y()).rotate(angles[way]).map(head);
}

QPainterPath ScrollArrows(QPointF centre, std::initializer_list<TWay> ways) {
    QPainterPath path;
    path.addEllipse(centre, 1.5, 1.5);
    for (const TWay way : ways)
        path.addPath(ArrowHead(centre, way, 10, 4));
    return path;
}

// Black with a white edge, to be seen on any ground.
QImage Picture(const QPainterPath& path) {
    QImage image = ClearImage(32, 32);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.strokePath(path, QPen(Qt::white, 3, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.fillPath(path, Qt::black);
    return image;
}

QPainterPath Outline(const QPainterPath& path, double width) {
    QPainterPathStroker stroker;
    stroker.setWidth(width);
    return stroker.createStroke(path);
}

QPainterPath Lines(std::initializer_list<QLineF> lines, double width) {
    QPainterPath path;
    for (const QLineF& line : lines) {
        path.moveTo(line.p1());
        path.lineTo(line.p2());
    }
    return Outline(path, width);
}

QPainterPath Pointer() {
    QPainterPath path;
    path.addPolygon(QPolygonF({{1, 1}, {1, 17}, {5, 13}, {8, 20}, {11, 19}, {8, 12}, {13, 12}}));
    path.closeSubpath();
    return path;
}

QPainterPath Sheet(double left, double top) {
    QPainterPath path;
    path.addRect(left, top, 11, 8);
    return Outline(path, 1.5);
}

// Two bars that arrows push apart.
QPainterPath SizeArrows(bool vertical) {
    const QPointF centre(16, 16);
    QPainterPath path = Lines({{14, 6, 14, 26}, {18, 6, 18, 26}}, 1.5);
    path |= Lines({{6, 16, 13, 16}, {19, 16, 26, 16}}, 1.5);
    path |= ArrowHead(centre, Left, 12, 4);
    path |= ArrowHead(centre, Right, 12, 4);
    return vertical ? QTransform().translate(32, 0).rotate(90).map(path) : path;
}

} // namespace

void RegisterControlCursors() {
    const QPointF centre(16, 16);
    const std::pair<TCursor, QPainterPath> centred[] = {
        {crcxFullScroll, ScrollArrows(centre, {Left, Right, Up, Down})},
        {crcxHorScroll, ScrollArrows(centre, {Left, Right})},
        {crcxVerScroll, ScrollArrows(centre, {Up, Down})},
        {crcxUpScroll, ScrollArrows(centre, {Up})},
        {crcxRightScroll, ScrollArrows(centre, {Right})},
        {crcxDownScroll, ScrollArrows(centre, {Down})},
        {crcxLeftScroll, ScrollArrows(centre, {Left})},
        {crcxRemove, Lines({{9, 9, 23, 23}, {23, 9, 9, 23}}, 4)},
        {crcxVertSize, SizeArrows(true)},
        {crcxHorzSize, SizeArrows(false)},
    };
    for (const auto& [cursor, path] : centred)
        AddCursor(cursor, Picture(path), {16, 16});

    QPainterPath ring;
    ring.addEllipse(QPointF(21, 21), 7, 7);
    const std::pair<TCursor, QPainterPath> pointers[] = {
        {crcxDrag, Sheet(14, 18)},
        {crcxMultiDrag, Sheet(14, 18) + Sheet(17, 21)},
        {crcxDragCopy, Sheet(14, 18) + Lines({{25, 8, 25, 16}, {21, 12, 29, 12}}, 2)},
        {crcxNoDrop, Outline(ring, 2.5) + Lines({{16, 16, 26, 26}}, 2.5)},
    };
    for (const auto& [cursor, path] : pointers)
        AddCursor(cursor, Picture(Pointer() + path), {1, 1});
}

QImage AutoScrollPicture(bool horizontal, bool vertical) {
    constexpr int size = AutoScrollPictureSize;
    QImage image = ClearImage(size, size);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    const QColor ink = ToQColor(clWindowText);
    painter.setPen(ink);
    painter.setBrush(ToQColor(clWindow));
    painter.drawEllipse(QRectF(0.5, 0.5, size - 1, size - 1));
    const QPointF centre(size / 2.0, size / 2.0);
    if (horizontal)
        painter.fillPath(ScrollArrows(centre, {Left, Right}), ink);
    if (vertical)
        painter.fillPath(ScrollArrows(centre, {Up, Down}), ink);
    return image;
}
