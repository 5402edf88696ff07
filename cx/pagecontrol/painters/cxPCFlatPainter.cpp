#include "cxPCFlatPainter.h"

const TcxPCPainterClass TcxPCFlatPainter::Kind{
    .StyleID = 5,
    .StyleName = "Flat",
    .AllowsTabsHotTrack = true,
    .SuitsLookAndFeel =
        [](const TcxLookAndFeel& look) { return look.Kind() == lfUltraFlat && !DrawsNativeTabs(look); },
    .Create = MakePCPainter<TcxPCFlatPainter>};

const TcxPCPainterMetrics& TcxPCFlatPainter::Metrics() const {
    static constexpr TcxPCPainterMetrics metrics{
        .MinTabHeight = 17,
        .MinTabWidth = 12,
        .TextPadding = 4,
        .ImagePadding = 2,
        .ImageWidthPadding = 4,
        .HeightBeyondTab = 4,
        .TakesAnyWidth = false,
        .Spacing = {1, 6},
        .Margins = {.Image = {2, 0, 0, 0}, .Text = {5, 2, 3, -1}, .TextIndentWithImages = 2},
        .DownMargins = {.Image = {3, 0, 0, 0}, .Text = {6, 2, 3, -1}, .TextIndentWithImages = 1},
        .Rows = {6, 3, -6, 0},
        .TabsArea = {-1, -1, 1, 0},
        .PageOverlap = 1,
        .TabsDistance = 2,
        .OppositeTabsDistance = 5,
        .Navigator = {.Thickness = 13,
                      .ArrowLength = 13,
                      .GoLength = 13,
                      .VerticalGoLength = 13,
                      .Gap = 4,
                      .Margin = 1,
                      .Distance = 6}};
    return metrics;
}

TPoint TcxPCFlatPainter::GetTabsSpacing() const {
    const TPoint spacing = Metrics().Spacing;
    return ParentInfo().Rotate() ? TPoint{spacing.Y, spacing.X} : spacing;
}

TInsets TcxPCFlatPainter::GetTabRectCorrection(int visibleIndex) const {
    return ParentInfo().VisibleTab(visibleIndex).IsMainTab() ? TInsets{-1, -1, 1, 1} : TInsets();
}

// Colours

static TColor LightColor() {
    constexpr int more = 20;
    const QColor face = ToQColor(clBtnFace);
    return RGB(std::min(face.red() + more, 255), std::min(face.green() + more, 255),
               std::min(face.blue() + more, 255));
}

TColor TcxPCFlatPainter::GetTabColor(const TcxTab& tab) const {
    if (tab.Highlighted())
        return clHighlight;
    return tab.IsMainTab() ? TColor(clBtnFace) : LightColor();
}

// Painting

void TcxPCFlatPainter::BeforePaintTabs() {
    for (const auto& [first, last] : ParentControl().BuildLineIndexBounds()) {
        if (first < 0)
            continue;
        DrawBand(ParentInfo().VisibleTab(first).GetNormalRect());
        for (int i = first; i < last; ++i)
            DrawSeparator(ParentInfo().VisibleTab(i), ParentInfo().VisibleTab(i + 1));
    }
}

// Fills what lies behind a row of tabs, over the whole length of the control, with a line towards the page.
void TcxPCFlatPainter::DrawBand(const TRect& row) {
    constexpr int margin = 3;
    const TcxTabPosition side = ParentInfo().TabPosition();
    const TcxPCAxis across = ParentInfo().Across();
    const int length = ParentInfo().Along().Length(ParentInfo().ClientRect());
    const TcxPCSideFrame band(ParentInfo().Along().Rect(0, length, across.Start(row), across.End(row)), side);
    const int depth = band.Depth();
    Canvas().FillColor(band.Part(0, length, -margin, depth), LightColor());
    Canvas().FillColor(band.Part(0, length, depth, depth + 1), IsNearSide(side) ? clWhite : clBtnText);
    Canvas().FillColor(band.Part(0, length, depth + 1, depth + margin), clBtnFace);
}

void TcxPCFlatPainter::DrawSeparator(const TcxTab& tab, const TcxTab& next) {
    if (tab.IsMainTab() || next.IsMainTab())
        return;
    const TcxPCSideFrame frame(tab.GetNormalRect(), ParentInfo().TabPosition());
    const int place = ParentInfo().Arrangement().IsReverseLayout() ? -1 : frame.Length();
    Canvas().FillColor(frame.Part(place, place + 1, -1, frame.Depth() - 1), clBtnFace);
}

void TcxPCFlatPainter::DrawTabFrame(const TcxTab& tab) {
    static constexpr TInsets focusPlaces[] = {{1, 1, -2, 0}, {2, 1, -2, -2}, {1, 1, 0, -2}, {0, 2, -2, -2}};
    TRect rect = tab.GetFullRect();
    if (tab.IsMainTab()) {
        DrawOutline(rect, tab.GetSide(), GetTabColor(tab));
        rect = rect.Inflated(-1, -1);
    } else {
        Canvas().FillColor(rect, GetTabColor(tab));
    }
    DrawFocus(tab, OffsetRectByCorrection(rect, focusPlaces[ParentInfo().TabPosition()]));
}

// Light comes from the top left. The tab is open towards the page, whose line it interrupts.
void TcxPCFlatPainter::DrawOutline(const TRect& rect, TcxTabPosition side, TColor color) {
    const TcxPCSideFrame frame(rect, side);
    const int length = frame.Length();
    const int depth = frame.Depth();
    Canvas().PaintTwoToneFrame(rect, clWhite, clBtnText);
    Canvas().PutPixel(rect.Right - 1, rect.Top, clWhite);
    Canvas().PutPixel(rect.Left, rect.Bottom - 1, clWhite);
    if (!IsNearSide(side))
        Canvas().FillColor(frame.Part(0, length, depth - 1, depth), clBtnText);
    Canvas().FillColor(frame.Part(1, length - 1, 1, depth), color);
}

// Navigator buttons

void TcxPCFlatPainter::DrawNavigatorButton(TcxPCNavigatorButton button, const TRect& rect) {
    static constexpr TGlyphPlaces places{.Up = {2, 5},
                                         .Down = {2, 3},
                                         .Left = {5, 2},
                                         .Right = {3, 2},
                                         .Go = {3, 4},
                                         .VerticalGo = {3, 4},
                                         .ArrowShift = {},
                                         .GoShift = {0, 1}};
    const TcxPCNavigatorButtonState state = ParentInfo().NavButtonState(button);
    const bool isPressed = state == nbsPressed;
    if (isPressed || state == nbsHot) {
        const TColor lit = isPressed ? cl3DDkShadow : cl3DLight;
        const TColor unlit = isPressed ? cl3DLight : cl3DDkShadow;
        Canvas().PaintTwoToneFrame(rect, lit, unlit);
        Canvas().FillColor(rect.Inflated(-1, -1), clBtnFace);
    } else {
        Canvas().FillColor(rect, LightColor());
    }
    DrawNavigatorGlyph(button, rect, places, isPressed ? clBtnHighlight : clBtnText,
                       state == nbsDisabled ? TGlyphLook::Engraved : TGlyphLook::Plain);
}
