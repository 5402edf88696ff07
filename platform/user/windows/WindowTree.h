#pragma once

#include "DeviceContext.h"
#include "Messages.h"

#include <optional>
#include <vector>

struct TMenuEntry;

// How the desktop frames a top-level window.
enum class TWindowFrame { None, Single, Sizeable, Dialog, ToolWindow, SizeToolWin };

struct TWindowParams {
    HWND Parent = NoWindow; // none: a top-level window
    HWND Owner = NoWindow;  // of a top-level window: see below
    TRect Bounds;           // in the parent, or on the screen; with the frame
    QString Text;
    bool Visible = false;
    bool Enabled = true;
    std::optional<QRegion> Region; // see SetWindowRegion

    // Top-level windows only.
    TWindowFrame Frame = TWindowFrame::None;
    bool SystemMenu = true;
    bool MinimizeBox = true;
    bool MaximizeBox = true;
    bool StayOnTop = false;
    bool NoActivate = false;       // showing or pressing it leaves the active window active
    bool DropsDown = false;        // from its owner, whose frame goes on looking active
    bool ShownInactive = false;    // the last ShowWindow() did not activate it
    bool MouseTransparent = false; // the mouse reaches what lies behind it
    QImage Icon;
};

// Each heading names the file that defines what follows.

// WindowTree: a window's life, its place in the tree and what it looks like.
// The number is set before the first message arrives: WM_NCCALCSIZE, WM_CREATE, and WM_SHOWWINDOW when
// visible.
void CreateWindow(HWND& number, const TWindowParams& params, IMessageHandler& handler);
void DestroyWindow(HWND window); // and all in it, and what it owns
bool IsWindow(HWND window);
IMessageHandler* WindowHandler(HWND window);
const TWindowParams& WindowParams(HWND window);
void SendToAllWindows(const TMessage& message); // children too

HWND GetParent(HWND window);
HWND TopLevelWindow(HWND window);            // the window itself or the one it lies in
void SetParent(HWND window, HWND parent);    // keeps its bounds; none: it becomes a top-level window
bool IsChild(HWND parent, HWND window);      // at any depth
std::vector<HWND> ChildWindows(HWND parent); // back to front; of NoWindow: the top-level windows

bool IsWindowVisible(HWND window); // with all its parents
bool WindowShown(HWND window);     // its own flag
TSizeState WindowState(HWND window);
void EnableWindow(HWND window, bool enable);
bool IsWindowEnabled(HWND window);
void SetWindowText(HWND window, const QString& text);
void SetWindowIcon(HWND window, const QImage& icon);
void SetWindowMenu(HWND topLevel, const std::vector<TMenuEntry>& items); // none: no menu bar

// Where the window is, counted from its top left corner; outside, the parent shows through and gets the
// mouse. None: everywhere.
void SetWindowRegion(HWND window, const std::optional<QRegion>& region);
std::optional<QRegion> WindowRegion(HWND window);

// TopLevelWindows: owners and frames.
// What a window owns lies in front of it and is destroyed with it. So a control that makes its window anew
// first sets the owner of these to NoWindow, and then to the new window. When a child window is named as the
// owner, its top-level window becomes it.
HWND GetOwner(HWND topLevel);
std::vector<HWND> OwnedWindows(HWND owner); // back to front
HWND FramedWindow(HWND topLevel);           // the window itself, or the one from which it drops down
void SetOwner(HWND topLevel, HWND owner);

// Takes Frame, the buttons of the frame and StayOnTop from the params. The window is not made anew for that.
void SetWindowFrame(HWND topLevel, const TWindowParams& params);

// WindowPlace: where windows lie, and which lies at a point.
// Window numbers start above these. InsertAfter: HWND_TOP, HWND_BOTTOM or the sibling that is to lie just in
// front of it.
inline constexpr HWND HWND_TOP = NoWindow;
inline constexpr HWND HWND_BOTTOM = HWND(1);
inline constexpr HWND HWND_TOPMOST = HWND(0xFFFFFFFF); // top-level windows: from now on above the others
enum TSetWindowPosFlag : quint32 {
    SWP_NOSIZE = 0x1,
    SWP_NOMOVE = 0x2,
    SWP_NOZORDER = 0x4,
    SWP_NOACTIVATE = 0x10,
    SWP_FRAMECHANGED = 0x20, // asks for the client area's insets again
    SWP_SHOWWINDOW = 0x40,
    SWP_HIDEWINDOW = 0x80,
};
void SetWindowPos(HWND window, HWND insertAfter, const TRect& bounds, quint32 flags);
TRect GetWindowRect(HWND window);   // on the screen, with the frame
TRect GetWindowBounds(HWND window); // in the parent
TRect GetClientRect(HWND window);   // from 0, 0
TRect SurfaceRect(HWND topLevel);   // on the screen, without the frame: what the desktop's window shows
TPoint ClientToScreen(HWND window, TPoint point);
TPoint ScreenToClient(HWND window, TPoint point);
TPoint MapWindowPoint(HWND from, HWND to, TPoint point); // NoWindow: the screen
HWND WindowFromPoint(TPoint screenPoint);                // the deepest visible, enabled one
HWND ChildWindowFromPoint(HWND parent, TPoint point);

enum class TShowState { Hide, Show, ShowNoActivate, Minimize, Maximize, Restore };
void ShowWindow(HWND window, TShowState state);

// WindowDefaults: what happens with a message that a window does not handle otherwise.
void DefaultWindowProc(HWND window, TMessage& message);

// WindowPainting. A top-level window has one surface; every window draws into its part of it, less what lies
// over it.
void Invalidate(HWND window, const TRect* rect = nullptr, bool erase = true);
void Validate(HWND window, const TRect* rect = nullptr);
QRegion UpdateRegion(HWND window);
void UpdateWindow(HWND window); // paints what waits in it and in all in it, and shows it before it returns

// Moves the pixels and the waiting region of the client area, or a part of it, and asks for what is
// uncovered. Nothing outside of `clip` changes. Children stay where they are.
void ScrollWindowEx(HWND window, int dx, int dy, const TRect* scrolled = nullptr,
                    const TRect* clip = nullptr);

// For all windows: the finest screen has so many pixels for each point now.
void ChangeScreenDensity(int density);

// The context of a window's client area. It lives until the message that is being dispatched has been
// handled; a paint message has one of its own.
TDeviceContext& WindowContext(HWND window);
