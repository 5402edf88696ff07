#include "PainterSheet.h"

namespace {

constexpr TcxButtonState States[] = {cxbsNormal, cxbsHot, cxbsPressed, cxbsDisabled, cxbsDefault};
constexpr const char* StateNames[] = {"Normal", "Hot", "Pressed", "Disabled", "Default"};

constexpr int Margin = 12;
constexpr int LabelWidth = 80;
constexpr int ColumnWidth = 90;
constexpr int Right = Margin + LabelWidth + 5 * ColumnWidth + 20; // where the second half begins

void Label(TcxCanvas& canvas, int x, int y, const char* text) {
    canvas.WrappedBrush().SetStyle(bsClear);
    canvas.WrappedFont().SetColor(clWindowText);
    canvas.PaintText(text, TRect::Bounds(x, y, LabelWidth, 18), tfVCenter | tfSingleLine);
    canvas.WrappedBrush().SetStyle(bsSolid);
}

TRect RectOf(int x, int y, TSize size) {
    return TRect::Bounds(x, y, size.Width, size.Height);
}

// Of three tabs with the second one active: it opens to the page, the others end at it.
TcxBorders TabBorders(int index, bool vertical) {
    if (index == 1)
        return vertical ? bLeft | bTop | bBottom : bLeft | bTop | bRight;
    if (vertical)
        return bLeft | bRight | (index == 0 ? bTop : bBottom);
    return bTop | bBottom | (index == 0 ? bLeft : bRight);
}

} // namespace

void TPainterSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetBounds(0, 0, SheetSize.Width, SheetSize.Height);
}

void TPainterSheet::PaintSheet(TcxCanvas& canvas) {
    canvas.FillColor({0, 0, SheetSize.Width, SheetSize.Height}, clBtnFace);
    PaintStates(canvas);
    PaintScrollBars(canvas);
    PaintHeaders(canvas);
    PaintFooters(canvas);
    PaintTabs(canvas, {Right, 200}, false);
    PaintTabs(canvas, {Right + 240, 200}, true);
    PaintBoxes(canvas);
}

// A row for each part, a column for each state.
void TPainterSheet::PaintStates(TcxCanvas& canvas) {
    using TPart = std::function<void(int x, int y, TcxButtonState state)>;
    const struct {
        const char* Name;
        int Height;
        TPart Paint;
    } parts[] = {
        {"Button", 25,
         [&](int x, int y, TcxButtonState state) {
             Painter->PaintButton(canvas, TRect::Bounds(x, y, 75, 25), "&Start", state);
         }},
        {"Low button", 17,
         [&](int x, int y, TcxButtonState state) {
             Painter->PaintButton(canvas, TRect::Bounds(x, y, 75, 17), "Start", state);
         }},
        {"Group", 21,
         [&](int x, int y, TcxButtonState state) {
             for (int i = 0; i < 3; ++i) {
                 const TRect button = TRect::Bounds(x + i * 19, y, 19, 21);
                 Painter->PaintPlainButton(canvas, button, i == 1 ? state : cxbsNormal, 3, i, clBtnShadow);
                 Painter->PaintStateArrow(canvas, button.Inflated(-2, -2), i == 1 ? state : cxbsNormal,
                                          i == 1 ? arDown : arLeft);
             }
         }},
        {"Arrows", 17,
         [&](int x, int y, TcxButtonState state) {
             for (int i = 0; i < 4; ++i)
                 Painter->PaintArrowButton(canvas, TRect::Bounds(x + i * 19, y, 17, 17), state,
                                           TcxArrowDir(i));
         }},
        {"Checks", 15,
         [&](int x, int y, TcxButtonState state) {
             const TSize size = Painter->FilterCheckSize();
             Painter->PaintCheckBox(canvas, RectOf(x, y, size), state, false);
             Painter->PaintCheckBox(canvas, RectOf(x + 18, y, size), state, true);
             Painter->PaintRadioGlyph(canvas, x + 36, y, state, false);
             Painter->PaintRadioGlyph(canvas, x + 54, y, state, true);
         }},
        {"Filters", 19,
         [&](int x, int y, TcxButtonState state) {
             const int width = Painter->FilterDropButtonExtent().Width;
             Painter->PaintFilterDropButton(canvas, TRect::Bounds(x, y, width, 17), state, false);
             Painter->PaintFilterDropButton(canvas, TRect::Bounds(x + 18, y, width, 17), state, true);
             Painter->PaintCloseButton(canvas, RectOf(x + 36, y, Painter->CloseButtonSize()), state);
         }},
        {"Docked", 19,
         [&](int x, int y, TcxButtonState state) {
             Painter->PaintCrossButton(canvas, RectOf(x, y, Painter->SquareButtonSize()), state);
             Painter->PaintPinButton(canvas, RectOf(x + 18, y, Painter->PinButtonSize()), state, false,
                                     clBtnFace);
             Painter->PaintPinButton(canvas, RectOf(x + 38, y, Painter->PinButtonSize()), state, true,
                                     clBtnFace);
         }},
        {"Groups", 21,
         [&](int x, int y, TcxButtonState state) {
             const int size = Painter->GroupExpandButtonSize();
             Painter->PaintGroupExpandButton(canvas, RectOf(x, y, {size, size}), false, state);
             Painter->PaintGroupExpandButton(canvas, RectOf(x + 24, y, {size, size}), true, state);
         }},
    };

    int y = Margin;
    for (size_t i = 0; i < std::size(States); ++i)
        Label(canvas, Margin + LabelWidth + int(i) * ColumnWidth, y, StateNames[i]);
    y += 22;
    for (const auto& part : parts) {
        Label(canvas, Margin, y, part.Name);
        int x = Margin + LabelWidth;
        for (const TcxButtonState state : States) {
            part.Paint(x, y, state);
            x += ColumnWidth;
        }
        y += part.Height + 8;
    }
}

void TPainterSheet::PaintScrollBars(TcxCanvas& canvas) {
    constexpr int Top = 280;
    constexpr int Size = 16;
    constexpr struct {
        TcxScrollPart Part;
        int Length;
    } Parts[] = {{spLineUp, Size}, {spPageUp, 20}, {spThumb, 28}, {spPageDown, 20}, {spLineDown, Size}};
    Label(canvas, Margin, Top, "Scroll bars");
    for (int i = 0; i < 4; ++i) { // there is no default one
        int along = 0;
        for (const auto& [part, length] : Parts) {
            const int x = Margin + LabelWidth + i * 2 * 62;
            Painter->PaintScrollBarPart(canvas, true, TRect::Bounds(x + along, Top, length, Size), part,
                                        States[i]);
            Painter->PaintScrollBarPart(canvas, false, TRect::Bounds(x, Top + 24 + along, Size, length), part,
                                        States[i]);
            along += length;
        }
    }
}

void TPainterSheet::PaintHeaders(TcxCanvas& canvas) {
    const struct {
        const char* Text;
        int Width;
        TcxButtonState State;
    } headers[] = {{"Player", 90, cxbsNormal}, {"Chips", 80, cxbsPressed}, {"Last bet", 100, cxbsHot}};
    Label(canvas, Right, Margin, "Headers");
    const int height = Painter->HeaderHeightFor(canvas.MeasureTextHeight("Qq"));
    int x = Right;
    for (int i = 0; i < 3; ++i) {
        TcxHeaderParams header;
        header.Bounds = TRect::Bounds(x, Margin + 22, headers[i].Width, height);
        header.Neighbors = i == 0 ? TcxNeighbors(nRight) : i == 2 ? TcxNeighbors(nLeft) : nLeft | nRight;
        header.Borders = Painter->HeaderSides(header.Neighbors);
        header.State = headers[i].State;
        const TRect inside = Painter->HeaderInnerRect(header.Bounds, header.Borders);
        header.Content.TextRect = inside.Inflated(-2, 0);
        header.Content.Text = headers[i].Text;
        Painter->PaintHeader(canvas, header);
        if (i > 0) {
            const int width = Painter->SortMarkArea().Width;
            Painter->PaintSortArrow(canvas, {inside.Right - width, inside.Top, inside.Right, inside.Bottom},
                                    i == 1);
        }
        x += headers[i].Width;
    }
    Painter->PaintArrowHeader(canvas, TRect::Bounds(x + 20, Margin + 22, 110, height), "May 2024", {},
                              {.Color = clBtnFace, .TextColor = clBtnText},
                              TcxCustomLookAndFeelPainter::TArrows::Both, 8);
    x = Right;
    for (const TcxIndicatorGlyph glyph : {igNone, igArrow, igEdit, igInsert, igMultiDot, igMultiArrow}) {
        Painter->PaintIndicatorItem(canvas, TRect::Bounds(x, Margin + 60, 14, 18), glyph, clBtnFace);
        x += 20;
    }
}

void TPainterSheet::PaintFooters(TcxCanvas& canvas) {
    constexpr int Top = 108;
    Label(canvas, Right, Top, "Footers");
    const TRect footer = TRect::Bounds(Right, Top + 22, 270, 24);
    canvas.FillColor(footer, Painter->StdFooterColor());
    Painter->PaintFooterFrame(canvas, footer);
    const TRect inside = footer.Inflated(-2, -2);
    TcxContentParams content;
    content.AlignHorz = taRightJustify;
    content.Text = "SUM = 12,500";
    Painter->PaintFooterCell(canvas, {inside.Left + 88, inside.Top, inside.Right - 80, inside.Bottom},
                             content);
    Painter->PaintFrame(canvas, TRect::Bounds(Right + 290, Top + 22, 100, 24));
}

// As the levels of a grid show them: the second one is active.
void TPainterSheet::PaintTabs(TcxCanvas& canvas, TPoint place, bool vertical) {
    Label(canvas, place.X, place.Y, vertical ? "Side tabs" : "Tabs");
    constexpr int Length[] = {60, 60, 60};
    constexpr int Height = 20;
    const int inset = vertical ? 3 : 2;
    const TRect strip = vertical ? TRect::Bounds(place.X + 62, place.Y + 20, 4, 84)
                                 : TRect::Bounds(place.X, place.Y + 44, 200, 4);
    Painter->PaintTabStrip(canvas, strip, vertical ? bLeft | bTop | bBottom : bLeft | bTop | bRight,
                           vertical);
    int at = 2;
    for (int i = 0; i < 3; ++i) {
        const bool active = i == 1;
        const int move = active ? 0 : inset;
        TcxTabParams tab;
        tab.Vertical = vertical;
        tab.Text = QString("Level %1").arg(i + 1);
        tab.State = active ? cxbsPressed : i == 2 ? cxbsHot : cxbsNormal;
        tab.Bounds =
            vertical ? TRect{place.X + 2 + move, place.Y + 22 + at, place.X + 63, place.Y + 22 + at + Height}
                     : TRect{place.X + at, place.Y + 22 + move, place.X + at + Length[i], place.Y + 45};
        tab.Borders = TabBorders(i, vertical);
        const TRect r = tab.Bounds;
        if (Painter->NativeTabInset(vertical)) {
            Painter->PaintTab(canvas, tab);
        } else {
            TcxContentParams content;
            content.TextRect = r;
            content.AlignHorz = taCenter;
            content.Text = tab.Text;
            Painter->PaintContent(canvas, r, content);
        }
        const int edge = Painter->TabEdgeWidth(vertical);
        const std::pair<TcxSide, TRect> sides[] = {
            {TcxSide::Left, {r.Left, r.Top, r.Left + edge, r.Bottom}},
            {TcxSide::Top, {r.Left, r.Top, r.Right, r.Top + edge}},
            {TcxSide::Right, {r.Right - edge, r.Top, r.Right, r.Bottom}},
            {TcxSide::Bottom, {r.Left, r.Bottom - edge, r.Right, r.Bottom}},
        };
        for (const auto& [side, strip] : sides)
            if (tab.Borders & TcxBorder(1 << int(side)))
                Painter->PaintTabEdge(canvas, strip, side, tab.Borders, vertical);
        at += vertical ? Height : Length[i];
    }
}

void TPainterSheet::PaintBoxes(TcxCanvas& canvas) {
    constexpr int Top = 330;
    Label(canvas, Right, Top, "Expand boxes");
    const int size = Painter->ExpandBoxSize();
    const int smallSize = Painter->SmallExpandBoxSize();
    int x = Right + LabelWidth + 10;
    const TcxClipScope scope(canvas);
    for (const bool expanded : {false, true}) {
        Painter->PaintExpandBox(canvas, RectOf(x, Top, {size, size}), expanded, clWindow);
        Painter->PaintSmallExpandBox(canvas, RectOf(x + 40, Top, {smallSize, smallSize}), expanded,
                                     clBtnShadow, clWindow);
        x += 18;
    }
}
