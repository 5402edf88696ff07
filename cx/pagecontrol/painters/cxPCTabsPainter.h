#pragma once

#include "cxPCStandardPainter.h"

// Tabs as of a card index: the current one lies in front of the others and is one with its page. The visual
// styles of the desktop draw them when the look-and-feel wants it.
class TcxPCTabsPainter : public TcxPCStandardPainter {
public:
    static const TcxPCPainterClass Kind;
    using TcxPCStandardPainter::TcxPCStandardPainter;

    TInsets GetTabRectCorrection(int visibleIndex) const override;

protected:
    const TcxPCPainterMetrics& Metrics() const override;
    TColor GetTabColor(const TcxTab& tab) const override;
    TRect GetTabDrawRect(const TcxTab& tab) const override;
    bool HasFrame() const override { return true; }

    void DrawTabFrame(const TcxTab& tab) override;
};
