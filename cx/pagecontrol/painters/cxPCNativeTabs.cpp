#include "cxPCTabsPainter.h"
#include "dxThemeConsts.h"

namespace {

TdxThemePart PagePart() {
    return {AcquireThemeHandle(totTab), TABP_PANE, 0};
}

} // namespace

bool TcxPCTabsPainter::IsNativePainting() const {
    return DrawsNativeTabs(*ParentControl().LookAndFeel());
}

// Sizes

TcxPCNavigatorMetrics TcxPCTabsPainter::NavigatorMetrics() const {
    TcxPCNavigatorMetrics metrics = TcxPCStandardPainter::NavigatorMetrics();
    if (!IsNativePainting())
        return metrics;
    metrics.Thickness = metrics.ArrowLength = 17;
    metrics.Distance = 2; // as the tabs beside the current one
    const TdxThemePart goButton{AcquireThemeHandle(totSpin), SPNP_DOWN, 1};
    if (goButton.Theme != NoTheme)
        metrics.GoLength = CallGetThemePartSize(goButton, Canvas(), TS_TRUE, {metrics.GoLength, 0}).Width;
    return metrics;
}

TRect TcxPCTabsPainter::GetPageClientRect() const {
    const TRect rect = GetPageFrameRect();
    if (!IsNativePainting())
        return rect;
    return NormalizeRect(CallGetThemeBackgroundContentRect(PagePart(), Canvas(), rect.Inflated(2, 2), rect));
}

// Painting

void TcxPCTabsPainter::PaintFrame() {
    if (!IsNativePainting())
        return TcxPCStandardPainter::PaintFrame();
    const TRect client = ParentInfo().ClientRect();
    CallDrawThemeParentBackground(ParentControl().Handle(), Canvas(), &client);
    if (const TRect page = GetPageFrameRect(); !page.Empty())
        CallDrawThemeBackground(PagePart(), Canvas(), page.Inflated(2, 2));
}

// The first and the last tab of a row may look different on their outer sides.
TdxThemePart TcxPCTabsPainter::GetTabThemePartAndState(const TcxTab& tab) const {
    enum TPlace { First, Inner, Last };
    static constexpr int parts[2][3] = {{TABP_TABITEMLEFTEDGE, TABP_TABITEM, TABP_TABITEMRIGHTEDGE},
                                        {TABP_TOPTABITEMLEFTEDGE, TABP_TOPTABITEM, TABP_TOPTABITEMRIGHTEDGE}};
    enum TState { Normal = 1, Hot, Selected };
    const int index = tab.GetVisibleIndex();
    const auto [first, last] = ParentControl().BuildLineIndexBounds().at(size_t(tab.Row()));
    const bool fillsRows = ParentInfo().MultiLine() && !ParentInfo().Arrangement().RaggedRight;
    TPlace place = Inner;
    if (index == first)
        place = First;
    else if (fillsRows ? index == last : index == ParentControl().Tabs()->VisibleTabCount() - 1)
        place = fillsRows || !tab.IsMainTab() ? Last : Inner;
    const TState state = tab.IsMainTab() ? Selected : tab.IsHot() ? Hot : Normal;
    return {AcquireThemeHandle(totTab), parts[tab.IsMainTab()][place], state};
}

TColor TcxPCTabsPainter::HighlightColor(int visibleIndex) const {
    if (!IsNativePainting())
        return TcxPCStandardPainter::HighlightColor(visibleIndex);
    return CallGetThemeColor(GetTabThemePartAndState(ParentInfo().VisibleTab(visibleIndex)), TMT_TEXTCOLOR,
                             ParentInfo().TextColor());
}

// Visual styles only have tabs above a page: those at other sides are drawn like these and rotated.
void TcxPCTabsPainter::DrawNativeTab(const TcxTab& tab) {
    const TcxTabPosition side = tab.GetSide();
    TRect rect = tab.GetFullRect();
    if (tab.IsMainTab())
        rect = OffsetRectByCorrection(rect, TurnedToSide({0, 0, 0, 1}, side));
    const TdxThemePart part = GetTabThemePartAndState(tab);
    if (side == tpTop)
        return CallDrawThemeBackground(part, Canvas(), rect);

    static constexpr TcxPCRotation rotations[] = {TcxPCRotation::None, TcxPCRotation::Half,
                                                  TcxPCRotation::CounterClockwise, TcxPCRotation::Clockwise};
    const TcxPCSideFrame frame(rect, side);
    const TRect upright{0, 0, frame.Length(), frame.Depth()};
    const auto picture = NewOwned<TBitmap>();
    picture->SetSizeToPaint(upright.Right, upright.Bottom);
    TcxCanvas canvas(picture->Canvas());
    canvas.FillColor(upright, ParentControl().Parent()->Color());
    CallDrawThemeBackground(part, canvas, upright);
    RotateBitmap(*picture, rotations[side]);
    Canvas().PlaceGraphic(rect.Left, rect.Top, *picture);
}

void TcxPCTabsPainter::DrawNavigatorButton(TcxPCNavigatorButton button, const TRect& rect) {
    const HTHEME theme = IsNativePainting() ? AcquireThemeHandle(totSpin) : NoTheme;
    if (theme == NoTheme)
        return TcxPCStandardPainter::DrawNavigatorButton(button, rect);
    static constexpr int parts[] = {SPNP_UP, SPNP_DOWN, SPNP_DOWNHORZ, SPNP_UPHORZ}; // by TGlyphWay
    static constexpr int states[] = {1, 3, 2, 4}; // by TcxPCNavigatorButtonState
    CallDrawThemeBackground(
        {theme, parts[int(GlyphWay(button))], states[ParentInfo().NavButtonState(button)]}, Canvas(), rect);
}
