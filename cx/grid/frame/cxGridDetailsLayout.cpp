#include "cxGridDetails.h"

namespace {

constexpr int TabMargin = 2;      // before the first tab
constexpr int StripThickness = 4; // along the page; the tabs reach into it by a pixel
constexpr int AcrossMargins = TabMargin + StripThickness - 1;
constexpr int TextRoom = 4;      // around a tab's text
constexpr int MoreTextRoom = 10; // along the line that it is written in

// Tabs in a row at the top are those in a column at the left, mirrored along the diagonal: "along" goes from
// tab to tab, "across" to the page.
class TTabsBuilder {
public:
    TTabsBuilder(const TcxGridDetailsSettings& settings, const TRect& bounds)
        : From_(settings), Column_(settings.TabsPosition == dtpLeft), Bounds_(bounds) {}

    int Length() const {
        int length = 2 * TabMargin;
        for (size_t i = 0; i < From_.Tabs.size(); ++i)
            length += LengthOf(i);
        return length;
    }

    int Thickness() const {
        int thickness = 0;
        for (const auto& tab : From_.Tabs)
            thickness = std::max(thickness, ThicknessOf(tab));
        return thickness + AcrossMargins + (From_.Tabs.size() > 1 ? InactiveOffset() : 0);
    }

    std::vector<TcxGridLevelTab> Build() const {
        std::vector<TcxGridLevelTab> tabs;
        const int outer = (Column_ ? Bounds_.Left : Bounds_.Top) + TabMargin;
        const int inner = outer + Thickness() - AcrossMargins;
        int start = (Column_ ? Bounds_.Top : Bounds_.Left) + TabMargin;
        if (From_.Tabs.front().Active)
            start -= From_.TabEdgeWidth;
        for (size_t i = 0; i < From_.Tabs.size(); ++i) {
            const bool active = From_.Tabs[i].Active;
            const int end = start + LengthOf(i);
            const int near = outer + (active ? 0 : InactiveOffset());
            tabs.push_back(
                {.Level = From_.Tabs[i].Level,
                 .Bounds = Column_ ? TRect{near, start, inner, end} : TRect{start, near, end, inner},
                 .Borders = BordersOf(i),
                 .Active = active});
            start = end;
        }
        return tabs;
    }

private:
    int InactiveOffset() const { return Column_ ? 3 : 2; }

    // The active tab covers the nearest edge of each neighbour, so those don't draw that edge.
    bool HasStartEdge(size_t i) const { return From_.Tabs[i].Active || i == 0 || !From_.Tabs[i - 1].Active; }
    bool HasEndEdge(size_t i) const {
        return From_.Tabs[i].Active || i + 1 == From_.Tabs.size() || !From_.Tabs[i + 1].Active;
    }
    TcxBorders BordersOf(size_t i) const {
        TcxBorders borders = Column_ ? bLeft : bTop;
        if (!From_.Tabs[i].Active)
            borders |= Column_ ? bRight : bBottom;
        if (HasStartEdge(i))
            borders |= Column_ ? bTop : bLeft;
        if (HasEndEdge(i))
            borders |= Column_ ? bBottom : bRight;
        return borders;
    }

    int LengthOf(size_t i) const {
        const TSize text = From_.Tabs[i].Text;
        const int edges = HasStartEdge(i) + HasEndEdge(i) + (From_.Tabs[i].Active ? 2 : 0);
        return TextRoom + (Column_ ? text.Height : text.Width + MoreTextRoom) + edges * From_.TabEdgeWidth;
    }
    int ThicknessOf(const TcxGridDetailsSettings::TTab& tab) const {
        return TextRoom + (Column_ ? tab.Text.Width + MoreTextRoom : tab.Text.Height) +
               2 * From_.TabEdgeWidth;
    }

    const TcxGridDetailsSettings& From_;
    const bool Column_;
    const TRect Bounds_;
};

} // namespace

int HeightOfTabColumn(const TcxGridDetailsSettings& settings) {
    return settings.TabsPosition == dtpLeft && !settings.Tabs.empty() ? TTabsBuilder(settings, {}).Length()
                                                                      : 0;
}

TcxGridDetailsLayout BuildDetailsLayout(const TcxGridDetailsSettings& settings, const TRect& bounds) {
    TcxGridDetailsLayout layout;
    layout.Bounds = layout.Frame = bounds;
    if (settings.TabsPosition != dtpNone && !settings.Tabs.empty()) {
        const TTabsBuilder tabs(settings, bounds);
        layout.Tabs = layout.Strip = bounds;
        if (settings.TabsPosition == dtpLeft) {
            layout.Frame.Left = layout.Tabs.Right = layout.Strip.Right = bounds.Left + tabs.Thickness();
            layout.Strip.Left = layout.Strip.Right - StripThickness;
        } else {
            layout.Frame.Top = layout.Tabs.Bottom = layout.Strip.Bottom = bounds.Top + tabs.Thickness();
            layout.Strip.Top = layout.Strip.Bottom - StripThickness;
        }
        layout.LevelTabs = tabs.Build();
    }
    layout.View = layout.Frame.Inflated(-settings.FrameWidth, -settings.FrameWidth);
    return layout;
}
