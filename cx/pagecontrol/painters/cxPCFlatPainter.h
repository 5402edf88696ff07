#pragma once

#include "cxPCStandardPainter.h"

// One light band for each row of tabs, on which only the current tab has a frame.
class TcxPCFlatPainter : public TcxPCStandardPainter {
public:
    static const TcxPCPainterClass Kind;
    using TcxPCStandardPainter::TcxPCStandardPainter;

    TPoint GetTabsSpacing() const override;
    TInsets GetTabRectCorrection(int visibleIndex) const override;

protected:
    const TcxPCPainterMetrics& Metrics() const override;
    TColor GetTabColor(const TcxTab& tab) const override;
    bool HasFrame() const override { return false; }

    void BeforePaintTabs() override;
    void DrawTabFrame(const TcxTab& tab) override;
    void DrawNavigatorButton(TcxPCNavigatorButton button, const TRect& rect) override;

private:
    void DrawBand(const TRect& row);
    void DrawSeparator(const TcxTab& tab, const TcxTab& next);
    void DrawOutline(const TRect& rect, TcxTabPosition side, TColor color);
};
