#include "cxControlRoutines.h"

#include "Menus.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "MouseSelection.h"
#include "Screen.h"
#include "cxControls.h"

bool IsWithinDragThreshold(TPoint start, int x, int y) {
    return IsTremble(start, {x, y});
}

TRect MapRectBetweenWindows(HWND from, HWND to, const TRect& rect) {
    const TPoint way = MapWindowPoint(from, to, {0, 0});
    return rect.Moved(way.X, way.Y);
}

TRect GetMonitorWorkArea(TPoint screenPoint) {
    return MonitorFromPoint(screenPoint).WorkArea;
}

TPoint GetMousePosition() {
    return GetCursorPos();
}

bool CopyKeyPressed() {
    return GetKeyState(VK_CONTROL);
}

QString StripAccelChar(const QString& caption) {
    QString text;
    for (qsizetype i = 0; i < caption.size(); ++i) {
        const bool isPrefix = caption[i] == '&';
        if (isPrefix && ++i == caption.size())
            return text + '_'; // a "&" at the end shows as "_"
        text += caption[i];
    }
    return text;
}

// The hourglass

namespace {

int WaitCursors = 0;
TCursor CursorBefore = crDefault;

} // namespace

TcxWaitCursor::TcxWaitCursor() {
    if (WaitCursors++ > 0)
        return;
    CursorBefore = Screen().Cursor();
    Screen().SetCursor(crHourGlass);
}

TcxWaitCursor::~TcxWaitCursor() {
    if (--WaitCursors == 0)
        Screen().SetCursor(CursorBefore);
}

bool ShowPopupMenuFor(TControl* caller, TComponent* component, int x, int y) {
    if (auto* popup = dynamic_cast<IcxPopupCapableMenu*>(component)) {
        popup->Popup(x, y);
        return true;
    }
    auto* menu = qobject_cast<TPopupMenu*>(component);
    if (!menu || !menu->AutoPopup)
        return false;
    menu->PopupComponent = caller;
    menu->Popup(x, y);
    return true;
}

// Windows

TRect GetControlLocalRect(const TControl* control) {
    return {0, 0, control->Width(), control->Height()};
}

TRect DeflateRectBy(const TRect& rect, const TInsets& margins) {
    return {rect.Left + margins.Left, rect.Top + margins.Top, rect.Right - margins.Right,
            rect.Bottom - margins.Bottom};
}

bool IsControlWindow(TWinControl* control, HWND window) {
    return control && control->HandleAllocated() && control->Handle() == window;
}

void InvalidateControlRect(TWinControl* control, const TRect& rect, bool erase) {
    if (control->HandleAllocated())
        Invalidate(control->Handle(), &rect, erase);
}

void FillFrameArea(TcxCanvas& canvas, const TRect& rect, const TRect& inner, TColor color) {
    for (const QRect& strip : QRegion(rect).subtracted(QRect(inner)))
        canvas.FillColor(TRect::From(strip), color);
}

void InvalidateFrameArea(HWND window, const TRect& rect, const TRect& inner, bool erase) {
    for (const QRect& strip : QRegion(rect).subtracted(QRect(inner))) {
        const TRect area = TRect::From(strip);
        Invalidate(window, &area, erase);
    }
}
