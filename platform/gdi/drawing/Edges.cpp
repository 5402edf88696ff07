#include "Edges.h"

#include "Numbers.h"

#include <QPainter>

namespace {

void Fill(TCanvas& canvas, const TRect& rect, TColor color) {
    FillPoints(canvas.Context(), QRect(rect), {ToQColor(color).rgb(), {}}, TRasterOp::Copy);
}

struct TRing {
    TColor LeftTop;
    TColor RightBottom;
};

TRing RingOf(bool outer, bool sunken, quint32 flags) {
    if (flags & BF_MONO)
        return outer ? TRing{clWindowFrame, clWindowFrame} : TRing{clWindow, clWindow};
    if (flags & BF_FLAT)
        return outer ? TRing{clBtnShadow, clBtnShadow} : TRing{clBtnFace, clBtnFace};
    const bool soft = flags & BF_SOFT; // swaps the two colours of the lit side
    if (sunken)
        return outer != soft ? TRing{clBtnShadow, outer ? clBtnHighlight : cl3DLight}
                             : TRing{cl3DDkShadow, outer ? clBtnHighlight : cl3DLight};
    return outer != soft ? TRing{cl3DLight, outer ? cl3DDkShadow : clBtnShadow}
                         : TRing{clBtnHighlight, outer ? cl3DDkShadow : clBtnShadow};
}

// The right side draws the upper right corner, the bottom side both lower ones.
void DrawRing(TCanvas& canvas, TRect& rect, const TRing& ring, quint32 sides) {
    const TRect r = rect;
    if (sides & BF_LEFT)
        Fill(canvas, {r.Left, r.Top, ++rect.Left, r.Bottom}, ring.LeftTop);
    if (sides & BF_TOP)
        Fill(canvas, {r.Left, r.Top, r.Right, ++rect.Top}, ring.LeftTop);
    if (sides & BF_RIGHT)
        Fill(canvas, {--rect.Right, r.Top, r.Right, r.Bottom}, ring.RightBottom);
    if (sides & BF_BOTTOM)
        Fill(canvas, {r.Left, --rect.Bottom, r.Right, r.Bottom}, ring.RightBottom);
}

// The pictures of check boxes and radio buttons. s and h: the outer ring in shadow and light, d and l: the
// inner one, w: the inside, x: the mark, a point: nothing.
constexpr const char* CheckBoxPixels[CheckCellSize] = {
    "ssssssssssssh", //
    "sddddddddddlh", //
    "sdwwwwwwwwwlh", //
    "sdwwwwwwwxwlh", //
    "sdwwwwwwxxwlh", //
    "sdwxwwwxxxwlh", //
    "sdwxxwxxxwwlh", //
    "sdwxxxxxwwwlh", //
    "sdwwxxxwwwwlh", //
    "sdwwwxwwwwwlh", //
    "sdwwwwwwwwwlh", //
    "slllllllllllh", //
    "hhhhhhhhhhhhh", //
};
constexpr const char* RadioPixels[CheckCellSize] = {
    "....ssss.....", //
    "..ssddddss...", //
    ".sddwwwwllh..", //
    ".sdwwwwwwlh..", //
    "sdwwwxxwwwlh.", //
    "sdwwxxxxwwlh.", //
    "sdwwxxxxwwlh.", //
    "sdwwwxxwwwlh.", //
    ".sdwwwwwwlh..", //
    ".sllwwwwllh..", //
    "..hhllllhh...", //
    "....hhhh.....", //
    ".............", //
};

QImage CheckCell(const char* const* pixels, const TFrameState& state) {
    const bool dimmed = state.Pushed || state.Inactive;
    const bool dithered = state.Grayed && !dimmed;
    const TColor mark = state.Grayed || state.Inactive ? clBtnShadow : clWindowText;

    const auto colorOf = [&](char pixel, bool even) {
        const TColor inside = dimmed || (dithered && even) ? clBtnFace : clWindow;
        switch (pixel) {
        case 's':
            return clBtnShadow;
        case 'h':
            return state.Flat ? clBtnShadow : clBtnHighlight;
        case 'd':
            return state.Flat ? inside : cl3DDkShadow;
        case 'l':
            return state.Flat ? inside : cl3DLight;
        case 'x':
            return state.Checked ? mark : inside;
        default:
            return inside;
        }
    };
    QImage image(CheckCellSize, CheckCellSize, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < CheckCellSize; ++y)
        for (int x = 0; x < CheckCellSize; ++x) {
            const char pixel = pixels[y][x];
            image.setPixel(x, y, pixel == '.' ? 0 : ToQColor(colorOf(pixel, (x + y) % 2 == 0)).rgb());
        }
    return image;
}

void DrawCheckCell(TCanvas& canvas, const TRect& rect, const char* const* pixels, const TFrameState& state) {
    const TRect cell =
        TRect::Bounds(rect.Left + (rect.Width() - CheckCellSize) / 2,
                      rect.Top + (rect.Height() - CheckCellSize) / 2, CheckCellSize, CheckCellSize);
    const QImage image = CheckCell(pixels, state);
    canvas.DrawImage(cell, image, image.rect(), TRasterOp::Copy);
}

void DrawPushButton(TCanvas& canvas, TRect rect, const TFrameState& state) {
    const bool down = state.Pushed || state.Checked;
    DrawEdge(canvas, rect, down ? EDGE_SUNKEN : EDGE_RAISED,
             BF_RECT | BF_MIDDLE | (state.Flat ? quint32(BF_FLAT) : 0));
}

void DrawTriangle(TCanvas& canvas, const TRect& rect, TFrameControl direction, TColor color) {
    const bool vertical = direction == TFrameControl::ScrollUp || direction == TFrameControl::ScrollDown;
    const bool tipFirst = direction == TFrameControl::ScrollUp || direction == TFrameControl::ScrollLeft;
    const int length = std::max(1, std::min(rect.Width(), rect.Height()) / 4);
    const int along =
        vertical ? HalfDown(rect.Top + rect.Bottom - length) : HalfDown(rect.Left + rect.Right - length);
    const int middle = vertical ? HalfDown(rect.Left + rect.Right - 1) : HalfDown(rect.Top + rect.Bottom - 1);
    const int tip = tipFirst ? along : along + length - 1;
    const int base = tipFirst ? along + length - 1 : along;
    const auto corner = [vertical](int at, int across) {
        return vertical ? TPoint{across, at} : TPoint{at, across};
    };
    TCanvas plain(canvas.Context());
    plain.Pen.Color = color;
    plain.Brush.SetColor(color);
    plain.Polygon(
        {corner(tip, middle), corner(base, middle - length + 1), corner(base, middle + length - 1)});
}

void DrawArrowButton(TCanvas& canvas, const TRect& rect, TFrameControl direction, const TFrameState& state) {
    TRect face = rect;
    DrawEdge(canvas, face, EDGE_RAISED,
             BF_RECT | BF_MIDDLE | (state.Flat || state.Pushed ? quint32(BF_FLAT) : 0));
    const int shift = state.Pushed ? 1 : 0;
    const TRect place = rect.Moved(shift, shift);
    if (state.Inactive)
        DrawTriangle(canvas, place.Moved(1, 1), direction, clBtnHighlight);
    DrawTriangle(canvas, place, direction, state.Inactive ? clBtnShadow : clBtnText);
}

// Three ridges across the lower right corner, each lit on its upper side.
void DrawSizeGrip(TCanvas& canvas, const TRect& rect) {
    constexpr int Ridges = 3;
    constexpr TColor Ridge[] = {clBtnFace, clBtnShadow, clBtnShadow, clBtnHighlight};
    Fill(canvas, rect, clBtnFace);
    const int size = std::min({rect.Width(), rect.Height(), Ridges * int(std::size(Ridge))});
    if (size <= 0)
        return;
    QImage corner(size, size, QImage::Format_RGB32);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const int beyond = 2 * size - 2 - x - y; // how far the pixel is from the corner
            corner.setPixel(x, y,
                            ToQColor(beyond < size ? Ridge[beyond % std::size(Ridge)] : clBtnFace).rgb());
        }
    canvas.DrawImage({rect.Right - size, rect.Bottom - size, rect.Right, rect.Bottom}, corner, corner.rect(),
                     TRasterOp::Copy);
}

} // namespace

void DrawEdge(TCanvas& canvas, TRect& rect, quint32 edge, quint32 flags) {
    TRect inside = rect;
    if (edge & (BDR_RAISEDOUTER | BDR_SUNKENOUTER))
        DrawRing(canvas, inside, RingOf(true, edge & BDR_SUNKENOUTER, flags), flags);
    if (edge & (BDR_RAISEDINNER | BDR_SUNKENINNER))
        DrawRing(canvas, inside, RingOf(false, edge & BDR_SUNKENINNER, flags), flags);
    if (flags & BF_MIDDLE)
        Fill(canvas, inside, flags & BF_MONO ? clWindow : clBtnFace);
    if (flags & BF_ADJUST)
        rect = inside;
}

void DrawFrameControl(TCanvas& canvas, const TRect& rect, TFrameControl control, const TFrameState& state) {
    switch (control) {
    case TFrameControl::CheckBox:
        return DrawCheckCell(canvas, rect, CheckBoxPixels, state);
    case TFrameControl::Radio:
        return DrawCheckCell(canvas, rect, RadioPixels, state);
    case TFrameControl::PushButton:
        return DrawPushButton(canvas, rect, state);
    case TFrameControl::SizeGrip:
        return DrawSizeGrip(canvas, rect);
    case TFrameControl::ComboBox:
        return DrawArrowButton(canvas, rect, TFrameControl::ScrollDown, state);
    default:
        return DrawArrowButton(canvas, rect, control, state);
    }
}

QImage CheckCells() {
    QImage cells(4 * CheckCellSize, 3 * CheckCellSize, QImage::Format_ARGB32_Premultiplied);
    cells.fill(0);
    QPainter painter(&cells);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column) {
            const TFrameState state{.Checked = column % 2 == 1,
                                    .Grayed = row == 2,
                                    .Pushed = column >= 2,
                                    .Inactive = false,
                                    .Flat = false};
            painter.drawImage(column * CheckCellSize, row * CheckCellSize,
                              CheckCell(row == 1 ? RadioPixels : CheckBoxPixels, state));
        }
    return cells;
}
