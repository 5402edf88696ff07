#pragma once

#include "DeviceContext.h"
#include "Messages.h"

#include <vector>

// How the desktop frames a top-level window.
enum class TWindowFrame { None, Single, Sizeable, Dialog, ToolWindow, SizeToolWin };

struct TWindowParams {
    HWND Parent = NoWindow; // none: a top-level window
    HWND Owner = NoWindow;  // of a top-level window: it stays in front of its owner and hides with it
    TRect Bounds;           // in the parent, or on the screen; with the frame
    QString Text;
    bool Visible = false;
    bool Enabled = true;

    // Top-level windows only.
    TWindowFrame Frame = TWindowFrame::None;
    bool SystemMenu = true;
    bool MinimizeBox = true;
    bool MaximizeBox = true;
    bool StayOnTop = false;
    bool NoActivate = false; // showing or pressing it leaves the active window active
};

HWND CreateWindow(const TWindowParams& params, IMessageHandler& handler);
void DestroyWindow(HWND window); // and all in it, and what it owns
bool IsWindow(HWND window);
IMessageHandler* WindowHandler(HWND window);

// The tree
HWND GetParent(HWND window);
HWND GetOwner(HWND window);
HWND TopLevelWindow(HWND window); // the window itself or the one it lies in
void SetParent(HWND window, HWND parent);
bool IsChild(HWND parent, HWND window);      // at any depth
std::vector<HWND> ChildWindows(HWND parent); // back to front; of NoWindow: the top-level windows
const TWindowParams& WindowParams(HWND window);

// Place. Window numbers start above these. InsertAfter: HWND_TOP, HWND_BOTTOM or the sibling that is to lie
// just in front of it.
inline constexpr HWND HWND_TOP = NoWindow;
inline constexpr HWND HWND_BOTTOM = HWND(1);
enum TSetWindowPosFlag : quint32 {
    SWP_NOSIZE = 0x1,
    SWP_NOMOVE = 0x2,
    SWP_NOZORDER = 0x4,
    SWP_NOREDRAW = 0x8,
    SWP_NOACTIVATE = 0x10,
    SWP_FRAMECHANGED = 0x20, // asks for the client area's insets again
    SWP_SHOWWINDOW = 0x40,
    SWP_HIDEWINDOW = 0x80,
};
void SetWindowPos(HWND window, HWND insertAfter, const TRect& bounds, quint32 flags);
TRect GetWindowRect(HWND window);   // on the screen, with the frame
TRect GetWindowBounds(HWND window); // in the parent
TRect GetClientRect(HWND window);   // from 0, 0
TPoint ClientToScreen(HWND window, TPoint point);
TPoint ScreenToClient(HWND window, TPoint point);
TPoint MapWindowPoint(HWND from, HWND to, TPoint point); // NoWindow: the screen
HWND WindowFromPoint(TPoint screenPoint);                // the deepest visible, enabled one
HWND ChildWindowFromPoint(HWND parent, TPoint point);

// State
enum class TShowState { Hide, Show, ShowNoActivate, Minimize, Maximize, Restore };
void ShowWindow(HWND window, TShowState state);
bool IsWindowVisible(HWND window); // with all its parents
bool WindowShown(HWND window);     // its own flag
TSizeState WindowState(HWND window);
void EnableWindow(HWND window, bool enable);
bool IsWindowEnabled(HWND window);
void SetWindowText(HWND window, const QString& text);
void SetWindowIcon(HWND window, const QImage& icon);

// Where the window is, in its own coordinates; outside, the parent shows through and gets the mouse. Null:
// everywhere.
void SetWindowRegion(HWND window, const QRegion* region);

// Painting. A top-level window has one surface; every window draws into its part of it, less what lies over
// it.
void Invalidate(HWND window, const TRect* rect = nullptr, bool erase = true);
void Validate(HWND window, const TRect* rect = nullptr);
QRegion UpdateRegion(HWND window);
void UpdateWindow(
    HWND window); // paints what waits in it and in all inside it, and shows it before it returns
void ScrollWindowEx(HWND window, int dx, int dy, const TRect* scrolled,
                    const TRect* clip); // moves its children not
const TSurface& WindowSurface(HWND topLevel);

// The context of a window's client area. It lives until the message that is being dispatched has been
// handled; a paint message has one of its own.
TDeviceContext& WindowContext(HWND window);

// Pictures and inverted frames over all windows, at places on the screen: drag images, insertion arrows.
int ShowOverlay(TPoint screenPoint, const QImage& image);
int ShowInvertedFrame(const TRect& screenRect, int thickness);
void MoveOverlay(int overlay, TPoint screenPoint);
void HideOverlay(int overlay);
QImage ComposedPicture(HWND topLevel); // the surface with the overlays on it
