#include "cxMirrorBars.h"

#include "MessageQueue.h"
#include "WindowScrollBars.h"
#include "cxControlRoutines.h"

void MirrorSystemBar(TWinControl& window, TcxScrollBar& bar, TWinControl& holder) {
    const DestroyGuard guard(&bar);
    const DestroyGuard windowGuard(&window);
    TScrollBarInfo info;
    TRect place;
    const HWND handle = window.HandleAllocated() ? window.Handle() : NoWindow;
    // Hidden parents don't count: the bar isn't updated when they are shown.
    if (GetScrollBarInfo(handle, bar.Kind(), info) && !(info.State & STATE_SYSTEM_INVISIBLE) &&
        WindowShown(handle))
        place = MapRectBetweenWindows(NoWindow, holder.Handle(), info.Rect);
    const bool fits = place.Left >= 0 && place.Top >= 0 && place.Width() <= holder.Width() &&
                      place.Height() <= holder.Height();
    const bool shown = fits && !place.Empty();
    if (bar.BoundsRect() != place || !shown)
        bar.SetBoundsRect(shown ? place : TRect());
    if (shown && !guard.Fired() && !windowGuard.Fired()) {
        const TScrollInfo scroll = GetScrollInfo(window.Handle(), bar.Kind());
        const TScrollRange& range = scroll.Range;
        bar.LargeChange = std::max(range.Page, 1);
        const int max = std::max(range.Max, range.Min); // Max is below Min when there is nothing to scroll
        bar.SetRangeAndPosition(range.Min, max, scroll.Position, std::min(range.Page, max));
        if (!guard.Fired())
            bar.SetEnabled(holder.Enabled() && !(info.State & STATE_SYSTEM_UNAVAILABLE));
    }
    if (guard.Fired() || bar.Visible() == shown)
        return;
    bar.SetVisible(shown);
    if (shown && !guard.Fired())
        bar.BringToFront();
}

void ScrollAsSystemBar(TWinControl& window, TScrollBarKind kind, TScrollCode code, int& position) {
    if (!window.HandleAllocated())
        return;
    const HWND handle = window.Handle();
    TMessage message;
    message.Msg = kind == sbHorizontal ? WM_HSCROLL : WM_VSCROLL;
    message.Value = code;
    message.Delta = position;
    SendMessage(handle, message);
    position = GetScrollInfo(handle, kind).Position;
}
