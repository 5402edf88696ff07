#pragma once

#include "cxPCStandardPainter.h"

// Tabs that are buttons: one is chosen when it is released, and several can be selected.
class TcxPCButtonedPainter : public TcxPCStandardPainter {
public:
    using TcxPCStandardPainter::TcxPCStandardPainter;

    TRect GetPageFrameRect() const override;

protected:
    TColor GetTabColor(const TcxTab& tab) const override;
    bool IsTabDown(const TcxTab& tab) const override;
    bool HasFrame() const override { return ParentInfo().ShowFrame(); }
};

class TcxPCButtonsPainter : public TcxPCButtonedPainter {
public:
    static const TcxPCPainterClass Kind;
    using TcxPCButtonedPainter::TcxPCButtonedPainter;

protected:
    const TcxPCPainterMetrics& Metrics() const override;
    void DrawTabFrame(const TcxTab& tab) override;
};

// Buttons without a frame until the mouse is over them, with lines between them.
class TcxPCFlatButtonsPainter : public TcxPCButtonedPainter {
public:
    static const TcxPCPainterClass Kind;
    using TcxPCButtonedPainter::TcxPCButtonedPainter;

protected:
    const TcxPCPainterMetrics& Metrics() const override;
    void BeforePaintTabs() override;
    void DrawTabFrame(const TcxTab& tab) override;

private:
    void DrawSeparator(int visibleIndex); // behind the tab
};
