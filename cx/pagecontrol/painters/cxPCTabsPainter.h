#pragma once

#include "cxPCStandardPainter.h"

// Tabs as of a card index: the current one lies in front of the others and is one with its page. The visual
// styles of the desktop draw them when the look-and-feel wants it.
//
//   cxPCTabsPainter.cpp   sizes, and tabs in system colours
//   cxPCNativeTabs.cpp    the parts that the visual styles draw
class TcxPCTabsPainter : public TcxPCStandardPainter {
public:
    static const TcxPCPainterClass Kind;
    using TcxPCStandardPainter::TcxPCStandardPainter;

    bool IsNativePainting() const override;
    TInsets GetTabRectCorrection(int visibleIndex) const override;
    TRect GetPageClientRect() const override;
    void InvalidateTabAreas() override;

protected:
    const TcxPCPainterMetrics& Metrics() const override;
    TcxPCNavigatorMetrics NavigatorMetrics() const override;
    TColor GetTabColor(const TcxTab& tab) const override;
    TColor HighlightColor(int visibleIndex) const override;
    TRect GetTabDrawRect(const TcxTab& tab) const override;
    bool HasFrame() const override { return true; }

    void PaintFrame() override;
    void DrawTabFrame(const TcxTab& tab) override;
    void DrawNavigatorButton(TcxPCNavigatorButton button, const TRect& rect) override;

private:
    TdxThemePart GetTabThemePartAndState(const TcxTab& tab) const;
    void DrawClassicTab(const TcxTab& tab);
    void DrawNativeTab(const TcxTab& tab);
};
