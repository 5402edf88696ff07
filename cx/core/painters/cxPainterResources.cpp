#include "cxPainterResources.h"

#include "Edges.h"
#include "Shapes.h"
#include "cxCore.h"

namespace {

constexpr int IndicatorHeight = 9;
constexpr const char* IndicatorRows[][IndicatorHeight] = {
    {"#....", "##...", "###..", "####.", "#####", "####.", "###..", "##...", "#...."}, // the focused record
    {"##.##", "..#..", "..#..", "..#..", "..#..", "..#..", "..#..", "..#..", "##.##"}, // being edited
    {".....", "..#..", "#.#.#", ".###.", "#####", ".###.", "#.#.#", "..#..", "....."}, // a new one
    {".....", ".....", ".###.", "#####", "#####", "#####", ".###.", ".....", "....."}, // selected
    {"#....", "##...", "#.#..", "#..#.", "#...#", "#..#.", "#.#..", "##...", "#...."}, // selected and focused
};

constexpr const char* PinRows[] = {
    "............", //
    "............", //
    "...######...", //
    "....#.+#....", //
    "....#.+#....", //
    "....#.+#....", //
    "..########..", //
    ".....#......", //
    ".....#......", //
    ".....#......", //
    "............", //
    "............", //
};

template <class Key, class F>
const QImage& Kept(std::map<Key, QImage>& pictures, const Key& key, F draw) {
    const auto [place, isNew] = pictures.try_emplace(key);
    if (isNew)
        place->second = draw();
    return place->second;
}

QImage PageTile(TColor odd, TColor even) {
    QImage tile(8, 8, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < tile.height(); ++y)
        for (int x = 0; x < tile.width(); ++x)
            tile.setPixel(x, y, ToQColor((x + y) % 2 ? odd : even).rgb());
    return tile;
}

// Radio buttons: an outer and an inner ring, each lit from the upper left, the inside and the dot.

struct TRadioColors {
    TColor OuterLeftTop;
    TColor OuterRightBottom;
    TColor InnerLeftTop;
    TColor InnerRightBottom;
    TColor Interior;
    TColor Dot;
};

TColor RadioInterior(const TcxPainterResources::TRadio& radio) {
    const bool ultraFlat = radio.Style == TcxPainterStyle::UltraFlat;
    switch (radio.State) {
    case cxbsDisabled:
        return clBtnFace;
    case cxbsPressed:
        return ultraFlat ? UltraFlatPressedColor() : TColor(clBtnFace);
    case cxbsHot:
        return ultraFlat ? UltraFlatHotColor() : TColor(clWindow);
    default:
        return clWindow;
    }
}

TRadioColors RadioColors(const TcxPainterResources::TRadio& radio) {
    const TColor interior = RadioInterior(radio);
    const TColor mark = radio.State == cxbsDisabled ? clBtnShadow : clBtnText;
    const TColor dot = radio.Checked ? mark : interior;
    if (radio.Style == TcxPainterStyle::Flat)
        return {clBtnShadow, clBtnHighlight, cl3DLight, cl3DLight, interior, dot};
    if (radio.Style == TcxPainterStyle::Standard)
        return {clBtnShadow, clBtnHighlight, cl3DDkShadow, cl3DLight, interior, dot};
    const bool lit = radio.Emphasized || radio.State == cxbsHot || radio.State == cxbsPressed;
    const TColor ring = lit ? clHighlight : clBtnShadow;
    return {ring, ring, interior, interior, interior, dot};
}

QRegion WithoutOutline(const QRegion& region) {
    return region & region.translated(1, 0) & region.translated(-1, 0) & region.translated(0, 1) &
           region.translated(0, -1);
}

QImage RadioPicture(const TRadioColors& colors) {
    const QRegion disc = EllipseRegion(RadioDisc);
    const QRegion inside = WithoutOutline(disc);
    const QRegion interior = WithoutOutline(inside);
    const QRegion dot = EllipseRegion(RadioDot);

    const auto colorAt = [&](QPoint pixel) {
        const int beyond = pixel.x() + pixel.y() - (RadioDisc.Width() - 1); // the diagonal between the halves
        const bool rightBottom = beyond > 0 || (beyond == 0 && pixel.x() > pixel.y());
        if (dot.contains(pixel))
            return colors.Dot;
        if (interior.contains(pixel))
            return colors.Interior;
        if (inside.contains(pixel))
            return rightBottom ? colors.InnerRightBottom : colors.InnerLeftTop;
        return rightBottom ? colors.OuterRightBottom : colors.OuterLeftTop;
    };
    QImage picture(RadioDisc.Width(), RadioDisc.Height(), QImage::Format_ARGB32_Premultiplied);
    picture.fill(0);
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (disc.contains(QPoint(x, y)))
                picture.setPixel(x, y, ToQColor(colorAt({x, y})).rgb());
    return picture;
}

} // namespace

QImage PictureFromRows(std::span<const char* const> rows, TColor color) {
    QImage picture(int(qstrlen(rows[0])), int(rows.size()), QImage::Format_ARGB32_Premultiplied);
    picture.fill(0);
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (rows[y][x] != '.')
                picture.setPixel(x, y, ToQColor(rows[y][x] == '#' ? color : clBtnShadow).rgb());
    return picture;
}

TcxPainterResources& PainterResources() {
    return *TcxCore::Current().PainterResources;
}

const QImage& TcxPainterResources::Indicator(TcxIndicatorGlyph glyph) {
    return Kept(Indicators_, glyph,
                [&] { return PictureFromRows(IndicatorRows[glyph - igArrow], clBtnText); });
}

const QImage& TcxPainterResources::Pin(bool off) {
    return Kept(Pins_, off, [&] {
        const QImage standing = PictureFromRows(PinRows, clBtnText);
        return off ? standing.transformed(QTransform().rotate(90))
                   : standing; // it lies, its point to the left
    });
}

const QImage& TcxPainterResources::ScrollBarPage(bool pressed) {
    return Kept(Pages_, pressed, [&] {
        return pressed ? PageTile(cl3DDkShadow, clBlack) : PageTile(clBtnHighlight, clBtnFace);
    });
}

const QImage& TcxPainterResources::Radio(const TRadio& radio) {
    return Kept(Radios_, radio, [&] { return RadioPicture(RadioColors(radio)); });
}
