#pragma once

#include "cxPCPainters.h"

// Tabs are filled boxes, 20 high, 10 wider than their text, with a gap of 2. Navigator buttons are 10 long.
class TPlainPainter : public TcxPCCustomPainter {
public:
    static inline TcxPCPainterClass Kind{.StyleID = 100,
                                         .StyleName = "Plain",
                                         .SuitsLookAndFeel = [](const TcxLookAndFeel&) { return true; },
                                         .Create = MakePCPainter<TPlainPainter>};

    using TcxPCCustomPainter::TcxPCCustomPainter;

    int CalculateTabNormalHeight() const override { return 20; }
    int CalculateTabNormalWidth(const TcxTab& tab) const override {
        return Canvas().MeasureTextWidth(tab.DisplayCaption()) + 10;
    }
    int GetMinRotatedTabWidth() const override { return 10; }
    TPoint GetTabsSpacing() const override { return {2, 2}; }
    TPoint GetTabMinVisibleExtent() const override { return {4, 4}; }

    TcxPCTabsLayoutData CalculateLayoutData(TcxPCNavigatorButtons buttons) const override {
        TcxPCTabsLayoutData data;
        data.TabsRect = ParentInfo().ClientRect();
        ParentInfo().Along().End(data.TabsRect) -= 10 * std::popcount(buttons.toInt());
        data.RowsRect = data.TabsRect;
        data.AvailableLength = ParentInfo().Along().Length(data.TabsRect);
        return data;
    }
    TRect GetPageFrameRect() const override {
        TRect rect = ParentInfo().ClientRect();
        const TcxPCAxis across = ParentInfo().Across();
        if (ParentInfo().HideTabs())
            return rect;
        if (ParentInfo().NearSideRowCount() > 0)
            across.Start(rect) = across.End(ParentInfo().TopLeftTabsArea());
        if (ParentInfo().NearSideRowCount() < ParentInfo().RowCount())
            across.End(rect) = across.Start(ParentInfo().BottomRightTabsArea());
        return rect;
    }
    TRect GetPageClientRect() const override { return GetPageFrameRect(); }
    TRect GetGoDialogButtonBounds() const override { return ButtonRect(nbGoDialog); }
    TcxPCNavigatorButton GetButtonAt(TPoint point) const override {
        for (const TcxPCNavigatorButton button : AllButtons)
            if (ButtonRect(button).Contains(point))
                return button;
        return nbNone;
    }

    TRect ButtonRect(TcxPCNavigatorButton wanted) const {
        const TcxPCAxis along = ParentInfo().Along();
        int start =
            along.End(ParentInfo().ClientRect()) - 10 * std::popcount(ParentInfo().NavButtons().toInt());
        for (const TcxPCNavigatorButton button : AllButtons) {
            if (!ParentInfo().NavButtons().testFlag(button))
                continue;
            if (button == wanted)
                return along.Rect(start, start + 10, 0, 10);
            start += 10;
        }
        return {};
    }

    void ButtonStateChanged(TcxPCNavigatorButton button) override { InvalidateRect(ButtonRect(button)); }
    void TabChanged(int visibleIndex, TcxTabChange) override {
        InvalidateRect(ParentInfo().VisibleTab(visibleIndex).GetFullRect());
    }

protected:
    void PaintButtons() override {
        for (const TcxPCNavigatorButton button : AllButtons)
            Canvas().FillColor(ButtonRect(button), clBtnShadow);
    }
    void PaintTabs() override {
        for (int i = ParentControl().GetShownTabRange().First;
             !Gone() && i <= ParentControl().GetShownTabRange().Last; ++i) {
            if (DoCustomDraw(i))
                continue;
            TcxTab& tab = ParentInfo().VisibleTab(i);
            const TColor color = tab.IsMainTab() ? clBtnFace : clBtnHighlight;
            const TRect rect = tab.GetVisibleRect();
            const QString caption = tab.Caption();
            const int image = tab.GetImageIndex();
            const Owned<TFont> font = Gone() ? nullptr : PrepareTabFont(i);
            if (Gone())
                continue;
            Canvas().FillColor(rect, color);
            DrawTabContent({.Tab = i,
                            .ImageIndex = image,
                            .ImagePlace = rect.TopLeft(),
                            .TextRect = rect.Inflated(-5, -2),
                            .Text = caption},
                           *font);
        }
    }
    void PaintFrame() override { Canvas().FillColor(GetPageFrameRect(), ParentInfo().Color()); }

private:
    static constexpr TcxPCNavigatorButton AllButtons[] = {nbBack, nbForward, nbGoDialog};
};
