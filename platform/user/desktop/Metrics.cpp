#include "Metrics.h"

#include "MessageQueue.h"
#include "WindowNode.h"

#include <algorithm>

static TSystemMetrics& Current() {
    static TSystemMetrics metrics;
    return metrics;
}

const TSystemMetrics& Metrics() {
    return Current();
}

void SetMetrics(const TSystemMetrics& metrics) {
    Current() = metrics;
    RefreshFrames();
    SendToAllWindows({.Msg = WM_SETTINGCHANGE, .Value = 42});
}

const TMonitor& MonitorFromPoint(TPoint point) {
    const auto distance = [point](const TMonitor& monitor) {
        const TRect& r = monitor.Bounds;
        const qint64 dx = std::max({r.Left - point.X, 0, point.X - (r.Right - 1)});
        const qint64 dy = std::max({r.Top - point.Y, 0, point.Y - (r.Bottom - 1)});
        return dx * dx + dy * dy;
    };
    const auto& monitors = Metrics().Monitors;
    return *std::min_element(monitors.begin(), monitors.end(),
                             [&](const TMonitor& a, const TMonitor& b) { return distance(a) < distance(b); });
}

TInsets FrameInsets(const TWindowParams& params, bool menuBar) {
    if (params.Frame == TWindowFrame::None)
        return {};
    const bool sizeable = params.Frame == TWindowFrame::Sizeable || params.Frame == TWindowFrame::SizeToolWin;
    const int edge = sizeable ? Metrics().SizeFrame : Metrics().DialogFrame;
    const int top = edge + Metrics().CaptionHeight + (menuBar ? Metrics().MenuBarHeight : 0);
    return {edge, top, edge, edge};
}
