#include "cxPCTabsPainter.h"

const TcxPCPainterClass TcxPCTabsPainter::Kind{
    .StyleID = 1,
    .StyleName = "Tabs",
    .AllowsTabsHotTrack = true,
    .SuitsLookAndFeel = [](const TcxLookAndFeel& look) { return look.Kind() == lfStandard; },
    .IsDefaultForLookAndFeel = [](const TcxLookAndFeel& look) { return look.NativeStyle(); },
    .Create = MakePCPainter<TcxPCTabsPainter>};

const TcxPCPainterMetrics& TcxPCTabsPainter::Metrics() const {
    static constexpr TcxPCPainterMetrics metrics{
        .MinTabHeight = 18,
        .MinTabWidth = 42,
        .TextPadding = 5,
        .ImagePadding = 3,
        .ImageWidthPadding = 6,
        .Margins = {.Image = {6, 1, 0, 0}, .Text = {5, 1, 5, -1}},
        .DownMargins = {.Image = {8, 1, 0, 3}, .Text = {7, 1, 5, 2}, .TextIndentWithImages = -2},
        .Rows = {2, 2, -2, 0},
        .TabsArea = {-2, -2, 2, 0},
        .PageOverlap = 1,
        .FrameInset = 2,
        .TabsDistance = 1,
        .OppositeTabsDistance = 2};
    return metrics;
}

// The current tab covers some of its neighbours.
TInsets TcxPCTabsPainter::GetTabRectCorrection(int visibleIndex) const {
    const TcxTab& tab = ParentInfo().VisibleTab(visibleIndex);
    return tab.IsMainTab() ? TurnedToSide({-2, -2, 2, 1}, tab.GetSide()) : TInsets();
}

// It also covers both lines of the page's frame.
TRect TcxPCTabsPainter::GetTabDrawRect(const TcxTab& tab) const {
    const TRect rect = tab.GetVisibleRect();
    return tab.IsMainTab() ? OffsetRectByCorrection(rect, TurnedToSide({0, 0, 0, 1}, tab.GetSide())) : rect;
}

// In a single line, the current tab reaches beyond the tab areas.
void TcxPCTabsPainter::InvalidateTabAreas() {
    TcxPCStandardPainter::InvalidateTabAreas();
    const TRect& area = IsNearSide(ParentInfo().TabPosition()) ? ParentInfo().TopLeftTabsArea()
                                                               : ParentInfo().BottomRightTabsArea();
    if (!ParentInfo().MultiLine())
        InvalidateRect(OffsetRectByCorrection(area, TurnedToSide({0, 0, 0, 1}, ParentInfo().TabPosition())));
}

TColor TcxPCTabsPainter::GetTabColor(const TcxTab& tab) const {
    return tab.Highlighted() && tab.IsEffectivelyEnabled() ? clHighlight : clBtnFace;
}

void TcxPCTabsPainter::DrawTabFrame(const TcxTab& tab) {
    if (IsNativePainting())
        DrawNativeTab(tab);
    else
        DrawClassicTab(tab);
    const TcxPCSideFrame frame(tab.GetFullRect(), tab.GetSide());
    DrawFocus(tab, frame.Part(3, frame.Length() - 3, 3, frame.Depth() - 1));
}

// Two lines around three sides, with corners cut off. Those at the left and the top are light.
void TcxPCTabsPainter::DrawClassicTab(const TcxTab& tab) {
    constexpr int corner = 2;
    const TcxTabPosition side = tab.GetSide();
    const TcxPCSideFrame frame(tab.GetFullRect(), side);
    const int length = frame.Length();
    const int depth = frame.Depth();
    const auto fill = [&](int alongStart, int alongEnd, int depthStart, int depthEnd, TColor color) {
        Canvas().FillColor(frame.Part(alongStart, alongEnd, depthStart, depthEnd), color);
    };
    const TColor outer = IsNearSide(side) ? clBtnHighlight : cl3DDkShadow;
    const TColor inner = IsNearSide(side) ? cl3DLight : clBtnShadow;
    fill(1, length - 1, 1, depth, clBtnFace);
    fill(0, 1, corner, depth, clBtnHighlight);
    fill(1, 2, 1, corner, clBtnHighlight);
    fill(1, 2, corner, depth, cl3DLight);
    fill(corner, length - corner, 0, 1, outer);
    fill(corner, length - corner, 1, 2, inner);
    fill(length - 2, length - 1, 1, corner, cl3DDkShadow);
    fill(length - 2, length - 1, corner, depth, clBtnShadow);
    fill(length - 1, length, corner, depth, cl3DDkShadow);
    fill(2, length - 2, 2, tab.IsMainTab() ? depth + 1 : depth, GetTabColor(tab));
}
