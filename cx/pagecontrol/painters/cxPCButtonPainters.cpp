#include "cxPCButtonPainters.h"

namespace {

constexpr TcxPCTabMargins RaisedMargins{.Image = {6, -1, 0, 1}, .Text = {6, 0, 4, 1}};
constexpr TcxPCTabMargins SunkenMargins{.Image = {7, 0, 0, 0}, .Text = {6, 0, 4, -1}};

constexpr TcxPCPainterMetrics ButtonMetrics(TPoint spacing) {
    return {.MinTabHeight = 20,
            .MinTabWidth = 42,
            .TextPadding = 8,
            .ImagePadding = 6,
            .ImageWidthPadding = 6,
            .Spacing = spacing,
            .Margins = RaisedMargins,
            .DownMargins = SunkenMargins,
            .TabsDistance = 2};
}

} // namespace

// What both share

TRect TcxPCButtonedPainter::GetPageFrameRect() const {
    const TRect rect = TcxPCStandardPainter::GetPageFrameRect();
    return ParentInfo().ShowFrame() ? NormalizeRect(rect.Inflated(-2, -2)) : rect;
}

TColor TcxPCButtonedPainter::GetTabColor(const TcxTab& tab) const {
    if (tab.Highlighted())
        return clHighlight;
    return tab.IsMainTab() ? TColor(clBtnHighlight) : ParentInfo().Color();
}

bool TcxPCButtonedPainter::IsTabDown(const TcxTab& tab) const {
    return !tab.IsFocused() && (tab.IsPressed() || tab.Selected() || tab.IsMainTab());
}

// Buttons

const TcxPCPainterClass TcxPCButtonsPainter::Kind{.StyleID = 2,
                                                  .StyleName = "Buttons",
                                                  .AllowsRowReordering = false,
                                                  .AllowsMultiSelect = true,
                                                  .AllowsTabsHotTrack = true,
                                                  .PressesTabs = true,
                                                  .Create = MakePCPainter<TcxPCButtonsPainter>};

const TcxPCPainterMetrics& TcxPCButtonsPainter::Metrics() const {
    static constexpr TcxPCPainterMetrics metrics = ButtonMetrics({3, 3});
    return metrics;
}

void TcxPCButtonsPainter::DrawTabFrame(const TcxTab& tab) {
    const TRect rect = tab.GetFullRect();
    if (IsTabDown(tab) || tab.IsFocused()) {
        Canvas().PaintTwoToneFrame(rect, cl3DDkShadow, clBtnHighlight);
        Canvas().PaintTwoToneFrame(rect.Inflated(-1, -1), clBtnShadow, cl3DLight);
    } else {
        DrawRaisedFrame(rect);
    }
    const TRect inside = rect.Inflated(-2, -2);
    Canvas().FillColor(inside, GetTabColor(tab));
    DrawFocus(tab, inside);
}

// Flat buttons

const TcxPCPainterClass TcxPCFlatButtonsPainter::Kind{
    .StyleID = 3,
    .StyleName = "FlatButtons",
    .AllowsRowReordering = false,
    .AllowsMultiSelect = true,
    .AllowsTabsHotTrack = true,
    .PressesTabs = true,
    .SuitsLookAndFeel =
        [](const TcxLookAndFeel& look) { return look.Kind() == lfFlat && !DrawsNativeTabs(look); },
    .Create = MakePCPainter<TcxPCFlatButtonsPainter>};

const TcxPCPainterMetrics& TcxPCFlatButtonsPainter::Metrics() const {
    static constexpr TcxPCPainterMetrics metrics = ButtonMetrics({10, 3});
    return metrics;
}

void TcxPCFlatButtonsPainter::DrawTabFrame(const TcxTab& tab) {
    TRect rect = tab.GetFullRect();
    if (IsTabDown(tab)) {
        Canvas().Paint3DEdgeRing(rect, /*sunken*/ true, /*outer*/ true);
        Canvas().Paint3DEdgeRing(rect.Inflated(-1, -1), /*sunken*/ true, /*outer*/ false);
        rect = rect.Inflated(-2, -2);
    } else if (tab.IsHot() || tab.IsFocused()) {
        Canvas().PaintTwoToneFrame(rect, clBtnHighlight, clBtnShadow);
        rect = rect.Inflated(-1, -1);
    }
    Canvas().FillColor(rect, GetTabColor(tab));
    DrawFocus(tab, rect);
}

// The lines lie between tabs as their text reads: beside the next one, which may be scrolled away, or, with
// Rotate, between two rows.
void TcxPCFlatButtonsPainter::BeforePaintTabs() {
    const auto rows = ParentControl().BuildLineIndexBounds();
    const int lastTab = ParentControl().Tabs()->VisibleTabCount() - 1;
    for (size_t i = 0; i < rows.size(); ++i) {
        const auto row = rows[i];
        const auto hasNext = [&](int tab) {
            if (ParentInfo().Rotate())
                return i + 1 < rows.size() && tab - row.First <= rows[i + 1].Last - rows[i + 1].First;
            return tab < (ParentInfo().MultiLine() ? row.Last : lastTab);
        };
        for (int tab = std::max(row.First, 0); tab <= row.Last; ++tab)
            if (hasNext(tab))
                DrawSeparator(tab);
    }
}

void TcxPCFlatButtonsPainter::DrawSeparator(int visibleIndex) {
    const TRect tab = ParentInfo().VisibleTab(visibleIndex).GetNormalRect();
    const TRect area = ParentControl().GetTabsAreaOfTab(visibleIndex);
    const TcxPCArrangement& arrangement = ParentInfo().Arrangement();
    const TcxPCAxis axis = arrangement.IsVerticalTab() ? TcxPCAxis::Vertical() : TcxPCAxis::Horizontal();
    const bool nextIsBefore = !arrangement.Rotate && arrangement.IsReverseLayout();
    const int gap = Metrics().Spacing.X;
    const int line = (nextIsBefore ? axis.Start(tab) - gap : axis.End(tab)) + (gap - 2) / 2;
    const int start = axis.Other().Start(tab) + 1;
    const int end = axis.Other().End(tab) - 1;
    Canvas().FillColor(axis.Rect(line, line + 1, start, end).Intersected(area), clBtnShadow);
    Canvas().FillColor(axis.Rect(line + 1, line + 2, start, end).Intersected(area), clBtnHighlight);
}
